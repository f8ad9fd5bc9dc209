# makes models/items/crate*.glb
"""Crates to open, one for each grade from 2 on, one for festivals and one for offers: `Body` and `Lid`, which turns
round its hinge at the back. crate.glb holds their clips."""
import gltf
from icons import chest
from model import *

LOOKS = {
    2: ('wood', 'wood_dk', 'brass', 'orange'), 3: ('sea', 'team_dk', 'steel_lt', 'gem'),
    4: ('purple', 'purple_dk', 'brass', 'cyan'), 5: ('red', 'wine', 'brass', 'cyan'),
    '_festival': ('foe', 'foe_dk', 'yellow', 'gem'), '_offer': ('mint', 'mint_dk', 'cream', 'orange'),
}
HINGE = (0, .36, .085)
LID = (2, 3, 5, 7, 8, 9)        # of the parts of a chest

def trim(grade):
    """What tells the grades apart from afar: (on the body, on the lid)."""
    corner = lambda r, c: [ball((x, y, -.36), r, c, 7, 5) for x in (-.47, .47) for y in (-.32, .32) ]
    if grade == 2:
        return (
            [box((0, -.335, z), (.80, .02, .018), 'wood_dk', .002) for z in (-.26, -.08)]
            + [box((s*.30, -.350, -.15), (.06, .03, .40), 'wood_dk', .006, rot=(0, s*.5, 0)) for s in (-1, 1)],
            [sweep([(x, -.01, .395) for x in (-.12, .12)], [.020, .020], 'rope', 6, (0, 0, 1))],
        )
    if grade == 3:
        return (
            corner(.075, 'steel_lt'),
            [ball((x, -.17, .335), .030, 'white', 7, 5) for x in (-.24, -.08, .08, .24)]
            + [plate([(-.06, .37), (0, .50), (.06, .37)], 0, .30, 'steel_lt', .010, 1, 'white', axis='y')],
        )
    if grade == '_festival':      # a bow with its ribbon, and lanterns at the corners
        loops = [
            sweep(
                [(0, -.04, .40), (s*.16, -.08, .56), (s*.34, -.06, .54), (s*.30, -.02, .42), (0, -.04, .39)],
                [.030, .050, .055, .050, .030], 'yellow', 8, (0, 1, 0),
            ) for s in (-1, 1)
        ]
        lanterns = [
            p for x in (-.56, .56)
            for p in (
                ball((x, -.30, -.06), (.085, .085, .10), 'orange', 8, 6),
                box((x, -.30, .05), (.07, .07, .03), 'brass', 0),
                box((x, -.30, -.17), (.07, .07, .03), 'brass', 0),
            )
        ]
        return (
            lanterns,
            loops + [
                ball((0, -.05, .41), .065, 'gem', 9, 6),
                move(
                    [plate(
                        [
                            (-.35, 0), (-.35, .07), (-.285, .21), (-.15, .30), (0, .325), (.15, .30), (.285, .21),
                            (.35, .07), (.35, 0),
                        ],
                        0, .14, 'yellow', .012, 1,
                    )],
                    (0, 0, .088),
                )[0],
            ],
        )
    if grade == '_offer':         # a large star
        star = [
            (
                math.sin(i*math.pi/5)*(.25 if i % 2 == 0 else .11),
                math.cos(i*math.pi/5)*(.25 if i % 2 == 0 else .11) + .50,
            ) for i in range(10)
        ]
        return corner(.085, 'yellow'), [plate(star, -.02, .09, 'yellow', .014, 1, 'white', axis='y')]
    wings = [
        plate(
            [
                (s*.44, .14), (s*.60, .40), (s*.80, .46), (s*.74, .32), (s*.66, .30), (s*.66, .20), (s*.58, .18),
                (s*.46, .04),
            ],
            0, .06, 'brass', .012, 1, 'yellow', axis='y',
        ) for s in (-1, 1)
    ]
    if grade == 4:
        return corner(.085, 'brass'), wings
    crown = (
        [
            plate([(x - .055, .36), (x, .36 + h), (x + .055, .36)], -.06, .07, 'yellow', 0, axis='y')
            for x, h in ((-.20, .16), (0, .26), (.20, .16))
        ]
        + [ball((x, -.06, .37 + h), .034, 'red', 7, 5) for x, h in ((-.20, .16), (0, .26), (.20, .16))]
    )
    return (
        [
            sweep([(x, y, -.38), (x, y, -.50)], [.080, .045], 'brass', 8, caps=(1, 2), axis=(0, 0, -1))
            for x in (-.40, .40) for y in (-.25, .25)
        ],
        crown + wings,
    )

def crate(grade):
    wood, dark, clip, gem = LOOKS[grade]
    reset()
    parts = chest(wood, dark, clip, gem=gem)
    below, above = trim(grade)
    body = (
        [p for i, p in enumerate(parts) if i not in LID]
        + [box((0, 0, .062), (.88, .58, .04), 'yellow', .01, 1), box((0, 0, .072), (.62, .36, .04), 'cream', .01, 1)]
        + below
    )
    save(f'models/items/crate{grade}', [
        held(body, 'Body', -.4, .1), held([parts[i] for i in LID] + above, 'Lid', 0, .4, at=HINGE)
    ])

def turn(x=0, z=0):
    """degrees round the axis of the hinge and round the way one looks"""
    a, b = math.radians(x)/2, math.radians(z)/2
    return (math.sin(a)*math.cos(b), -math.sin(a)*math.sin(b), math.cos(a)*math.sin(b), math.cos(a)*math.cos(b))

def clips():
    """Idle floats and shakes, as if something wanted out. Open is a squeeze, then, after half a second, the lid flies
    up."""
    up = (0, HINGE[2], -HINGE[1])
    w = gltf.Writer()
    flat = lambda *at: [(1 + (1 - y)*.5, y, 1 + (1 - y)*.5) for y in at]
    moves = dict(
        Idle=[
            (1, 'translation', (0, .51, 1.02, 1.53, 2.04), [(0, y, 0) for y in (0, .02, .03, .02, 0)]),
            (1, 'rotation', (0, 1.5, 1.6, 1.7, 1.8, 1.9, 2.04), [turn(z=z) for z in (0, 0, 3, -3, 3, -2, 0)]),
            (3, 'rotation', (0, 1.5, 1.65, 1.75, 1.85, 2.04), [turn(x) for x in (0, 0, -5, 0, -4, 0)]),
        ],
        Open=[
            (1, 'translation', (0, .45, .58, .72, 1.6), [(0, y, 0) for y in (0, -.02, .09, 0, 0)]),
            (
                1, 'rotation', (0, .06, .12, .18, .24, .3, .36, .42, .5, 1.6),
                [turn(z=z) for z in (0, 2, -2, 3, -3, 4, -4, 3, 0, 0)],
            ),
            (2, 'scale', (0, .45, .58, .72, 1.6), flat(1, .86, 1.08, 1, 1)),
            (3, 'scale', (0, .45, .58, .72, 1.6), flat(1, .86, 1.08, 1, 1)),
            (3, 'translation', (0, .45, .58, .72, 1.6), [(0, up[1] + y, up[2]) for y in (0, -.06, .03, 0, 0)]),
            (3, 'rotation', (0, .5, .68, .8, .95, 1.6), [turn(x) for x in (0, 0, -118, -98, -108, -108)]),
        ],
    )
    animations = []
    for name, channels in moves.items():
        a = dict(name=name, samplers=[], channels=[])
        animations.append(a)
        for node, path, times, values in channels:
            a['channels'].append(dict(sampler=len(a['samplers']), target=dict(node=node, path=path)))
            a['samplers'].append(dict(
                input=w.add(np.array(times), 'SCALAR', limits=True),
                output=w.add(np.array(values), 'VEC4' if path == 'rotation' else 'VEC3'),
            ))
    nodes = [
        dict(name='Crate', children=[1]),
        dict(name='Crate_Place', children=[2, 3]),
        dict(name='Body'),
        dict(name='Lid', translation=list(up)),
    ]
    skin = dict(joints=[1, 2, 3], inverseBindMatrices=w.add(np.tile(np.eye(4).ravel(), (3, 1)), 'MAT4'))
    gltf.write(
        os.path.join(CONTENT, 'models', 'items', 'crate.glb'),
        dict(
            asset=dict(version='2.0'), scene=0, scenes=[dict(nodes=[0])], nodes=nodes, skins=[skin],
            animations=animations, accessors=w.accessors, bufferViews=w.views(),
        ),
        w.blob,
    )

for grade in LOOKS:
    crate(grade)
clips()
