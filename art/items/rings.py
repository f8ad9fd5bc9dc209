# makes models/items/ring_*.glb
"""Rings for the middle finger: large for a finger, so that their signs are seen. The finger runs along y, the sign is
on top."""
from model import *

HEART = [(0, -.020), (.022, .004), (.022, .018), (.012, .025), (0, .017), (-.012, .025), (-.022, .018), (-.022, .004)]
CREST = [(0, -.023), (.016, -.009), (.020, .018), (.008, .020), (0, .026), (-.008, .020), (-.020, .018), (-.016, -.009)]
LEAF = [(0, -.022), (.014, -.010), (.019, .004), (.013, .018), (0, .030), (-.013, .018), (-.019, .004), (-.014, -.010)]
KINDS = dict(vigor=(HEART, 'red', 'foe_lt'), guard=(CREST, 'water', 'sky'), mending=(LEAF, 'mint', 'mint_lt'))

def hoop(width, color, r=.030, thick=.007, y=0):
    turn = np.linspace(math.pi/2, 2.5*math.pi, 17)
    return sweep(
        [(r*math.cos(a), y, r*math.sin(a)) for a in turn], [(thick, width)]*17, color, 6, (0, 1, 0), 2.6, caps=(0, 0)
    )

def sign(kind, size, metal, thick=.016):
    outline, color, edge = KINDS[kind]
    at = lambda k: [(x*k*size, .031 + .021*size + z*k*size) for x, z in outline]
    return [
        plate(at(1.24), 0, thick*.75, metal, .002, 1, axis='y'), plate(at(1), 0, thick, color, .003, 1, edge, axis='y')
    ]

def spray(angles, length, width, color):
    """Points that stand out round the sign."""
    out = []
    for a in angles:
        t = math.radians(a)
        d, n = V(math.sin(t), math.cos(t)), V(math.cos(t), -math.sin(t))
        o = V(0, .050)
        out.append(plate(
            [tuple(o + d*.010 + n*width), tuple(o + d*length), tuple(o + d*.010 - n*width)], 0, .008, color, .001,
            axis='y',
        ))
    return out

def second(kind):
    return [hoop(.010, 'steel')] + sign(kind, .72, 'steel_dk')

def third(kind):
    """Two hoops with beads between them."""
    return (
        [hoop(.006, 'steel_lt', y=s*.012) for s in (-1, 1)]
        + [
            ball((.031*math.cos(a), 0, .031*math.sin(a)), .0085, KINDS[kind][1], 7, 5)
            for a in np.radians([0, 36, 144, 180, 216, 252, 288, 324])
        ]
        + sign(kind, .92, 'steel')
    )

def fourth(kind):
    """Broad gold; the sign has wings."""
    return (
        [hoop(.017, 'brass'), hoop(.006, KINDS[kind][1], .0325)] + sign(kind, 1.05, 'brass')
        + spray((-100, -76, -52, 52, 76, 100), .062, .008, 'yellow')
    )

def fifth(kind):
    """A sun behind the sign, stones all round."""
    parts = [hoop(.018, 'yellow')] + [
        facets([(.002, -.011), (.009, 0), (.009, .002), (.005, .007)], 6, (KINDS[kind][1], KINDS[kind][2], 'white'))
        for _ in range(5)
    ]
    for o, a in zip(parts[1:], np.radians([-150, -110, -70, -30, 210 - 180])):
        o.data.transform(
            Matrix.Translation((.037*math.cos(a), 0, .037*math.sin(a))) @ Matrix.Rotation(math.pi/2 - a, 4, 'Y')
        )
    return parts + sign(kind, 1.25, 'brass', .020) + spray(range(-108, 109, 27), .072, .010, 'yellow')

for kind in KINDS:
    for grade, build in enumerate((second, third, fourth, fifth), 2):
        reset()
        save(f'models/items/ring_{kind}{grade}', [held(build(kind), 'Ring', -.1, .0)])
