"""What still models share: tubes, markers, finishing and saving. Held things have the fist at the origin."""
from kit import *

BORE = .11                  # height of a barrel above the fist
FORE = (0, -.185, .060)     # where the left hand holds every two-handed gun; the clips count on it

UPRIGHT = (-math.pi/2, 0, 0)  # turns what was built along -y upwards: a fist holds blades and sticks like this

def marker(name, loc=(0, 0, 0), forward=(0, -1, 0), up=(0, 0, 1)):
    """A named place without a shape, which the game finds by its name."""
    f = Vector(forward).normalized()
    x = Vector(up).cross(f).normalized()
    o = bpy.data.objects.new(name, None)
    bpy.context.collection.objects.link(o)
    o.matrix_world = Matrix.Translation(loc) @ Matrix((x, -f, f.cross(x))).transposed().to_4x4()
    return o

def left_hand(loc=FORE):
    return marker('LeftHand', loc, (-.80, -.50, .10), (0, -1, 0))

def tube(rings, colors, seg=12, x=0, z=BORE, caps=(2, 2), **k):
    """Round part along the barrel: rings = [(y, radius)...] from back to front."""
    return sweep(
        [(x, y, z) for y, _ in rings], [r for _, r in rings], colors, seg, (0, 0, 1), axis=(0, -1, 0), caps=caps, **k
    )

def rod(points, r, color, seg=6, k=1, up=(1, 0, 0), caps=(0, 0)):
    return sweep(points, [r] * len(points), color, seg, up, 2, k, caps=caps)

def guard(y0, y1, z=.062, drop=.055, color='steel_dk'):
    """Trigger guard between two places under the receiver."""
    return rod(
        [(0, y0, z), (0, y0 - .004, z - drop*.7), (0, (y0 + y1)/2, z - drop), (0, y1 + .004, z - drop*.7), (0, y1, z)],
        (.010, .007), color,
    )

def held(parts, name, low=-.1, high=.15, at=None):
    """Finish a thing one holds: fine shade, a little darker towards its lower end. at = origin of a part that moves."""
    obj = finish(
        parts, name, ao_dist=.12, rays=48, hidden=lambda c: True,
        paint=lambda p, swatch, normal: V(1, 1, 1) * (.86 + .14*np.clip((p[2] - low)/(high - low), 0, 1)),
    )
    if at is not None:
        obj.data.transform(Matrix.Translation(-Vector(at)))
        obj.location = at
    return obj

def save(path, objs):
    """Write a model to its place under content/."""
    folder, name = os.path.split(path)
    return export(name, objs, to=folder)

def facets(rings, sides, colors):
    """Cut stone: flat faces between rings = [(radius, height)...], in colours that take turns."""
    turn = [2*math.pi*(s + .5)/sides for s in range(sides)]
    verts = [(r*math.cos(a), r*math.sin(a), z) for r, z in rings for a in turn]
    faces = [
        (i*sides + s, i*sides + (s+1) % sides, (i+1)*sides + (s+1) % sides, (i+1)*sides + s)
        for i in range(len(rings) - 1) for s in range(sides)
    ]
    return make(
        verts,
        faces + [tuple(range(len(verts) - sides, len(verts)))],
        [colors[(k*3 + k//sides*2) % len(colors)] for k in range(len(faces))] + [colors[0]],
        smooth=False,
    )
