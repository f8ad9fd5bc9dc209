# makes models/items/beam.glb
"""Three upright planes of 1 x 1 that cross: with a soft picture on them they are a beam of light."""
import os
import numpy as np
import gltf

def build():
    turns = np.radians([0, 60, 120])
    side = np.stack([np.cos(turns), np.zeros(3), np.sin(turns)], 1) / 2
    points = np.concatenate([[-s, s, s + (0, 1, 0), (0, 1, 0) - s] for s in side])
    normals = np.repeat(np.stack([-side[:, 2], side[:, 1], side[:, 0]], 1) * 2, 4, 0)
    corners = np.concatenate([[i, i + 1, i + 2, i, i + 2, i + 3] for i in (0, 4, 8)])
    w = gltf.Writer()
    shape = dict(
        POSITION=w.add(points, 'VEC3'), NORMAL=w.add(normals, 'VEC3'),
        TEXCOORD_0=w.add(np.tile([(0, 1), (1, 1), (1, 0), (0, 0)], (3, 1)), 'VEC2'),
        COLOR_0=w.add(np.ones((12, 4)), 'VEC4'),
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
