# makes models/items/beam.glb
"""Three upright planes of 1 x 1 that cross: with a soft picture on them they are a beam of light. Above the middle
all of it comes nearer to the picture's clear edges, so that the beam fades instead of ending as if it were cut."""
import os
import numpy as np
import gltf

def build():
    turns = np.radians(np.arange(0, 360, 60))
    sides = np.stack([np.cos(turns), np.zeros(6), np.sin(turns)], 1) / 2    # half a plane each, from the middle outwards
    points = np.concatenate([[side * out + (0, up, 0) for up in (0, .5, 1) for out in (0, 1)] for side in sides])
    normals = np.repeat(np.stack([-sides[:, 2], sides[:, 1], sides[:, 0]], 1) * 2, 6, 0)
    corners = np.concatenate([np.array([0, 1, 3, 0, 3, 2, 2, 3, 5, 2, 5, 4]) + i for i in range(0, 36, 6)])
    picture = [(.5, 1), (1, 1), (.5, .5), (1, .5), (1, 0), (1, 0)]
    w = gltf.Writer()
    shape = dict(
        POSITION=w.add(points, 'VEC3'), NORMAL=w.add(normals, 'VEC3'),
        TEXCOORD_0=w.add(np.tile(picture, (6, 1)), 'VEC2'),
        COLOR_0=w.add(np.ones((36, 4)), 'VEC4'),
    )
    part = dict(attributes=shape, indices=w.add(corners, 'SCALAR', 5123))
    return (
        dict(
            asset=dict(version='2.0'), scene=0, scenes=[dict(nodes=[0])], nodes=[dict(name='Beam', mesh=0)],
            meshes=[dict(name='Beam', primitives=[part])], accessors=w.accessors, bufferViews=w.views(),
        ),
        w.blob,
    )

content = os.path.join(os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__)))), 'content')
gltf.write(os.path.join(content, 'models/items/beam.glb'), *build())
