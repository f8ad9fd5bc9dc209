# makes models/weapons/grenade*.glb
# makes models/projectiles/grenade*.glb
"""Grenades, as they lie in the hand, where the pin is a part of its own, and as they fly."""
from grades import *

def pineapple():
    """A round green fruit of a thing with a fat lever."""
    parts = [
        ball((0, 0, 0), (.086, .086, .096), 'leaf', 14, 10),
        sweep([(0, 0, z) for z in (-.016, -.012, .012, .016)], [.084, .092, .092, .084], 'yellow', 14, caps=(0, 0)),
    ]
    for a in np.arange(6)*math.pi/3 + .5:
        parts.append(box(
            (.074*math.cos(a), .074*math.sin(a), .045), (.024, .034, .028), 'leaf_dk', .006, 1, 'leaf', rot=(0, -.55, a)
        ))
    parts.append(sweep(
        [(0, 0, z) for z in (.080, .084, .120, .126)], [.034, .040, .040, .032], 'steel', 10, caps=(0, 2)
    ))
    return parts + [plate(
        [
            (.020, .118), (.020, .146), (-.050, .142), (-.104, .060), (-.108, .010), (-.090, .010), (-.084, .052),
            (-.042, .118),
        ],
        0, .042, 'orange', .007, 1, 'yellow',
    )]

def tin_can():
    """Beans, once."""
    parts = [sweep(
        [(0, 0, z) for z in (-.094, -.090, -.078, -.072, .068, .074, .086, .090)],
        [.064, .074, .074, .068, .068, .074, .074, .060],
        ['steel', 'steel', 'steel_dk', 'cream', 'steel_dk', 'steel', 'steel'], 14, axis=(0, 0, 1), caps=(2, 2),
    )]
    parts += [
        sweep(
            [(0, 0, z) for z in (-.030, -.026, .026, .030)], [.066, .072, .072, .066], 'red', 14, axis=(0, 0, 1),
            caps=(0, 0),
        ),
        move(
            [plate(
                [(.070*math.cos(a), .070*math.sin(a)) for a in np.arange(12)*math.pi/6], 0, .008, 'steel_lt', 0,
                axis='z',
            )],
            (0, .074, .136),
            (.95, 0, 0),
        )[0],
    ]
    return parts + [
        sweep([(0, 0, .080), (0, 0, .110), (.012, -.010, .140)], [.012, .011, .010], 'rope', 6, (0, 1, 0), k=2),
        ball((.014, -.012, .146), .015, 'orange', 6, 5),
    ]

def cherry_bomb():
    """Two on one stalk."""
    parts = (
        [
            ball((-.040, 0, -.014), (.076, .076, .074), 'red', 14, 9),
            ball((.062, .010, -.040), (.054, .054, .052), 'red', 12, 8),
        ]
        + [ball((-.066, -.052, .022), (.014, .008, .016), 'white', 6, 4)]
    )
    parts += [
        sweep([(-.040, 0, .050), (-.034, 0, .090), (.004, 0, .130)], [.010, .009, .011], 'leaf_dk', 6, (0, 1, 0), k=2),
        sweep(
            [(.062, .010, .006), (.050, .006, .080), (.006, 0, .130)], [.009, .008, .011], 'leaf_dk', 6, (0, 1, 0), k=2
        ),
        ball((.006, 0, .132), .018, 'brown', 8, 5),
    ]
    return parts + [
        move(
            [plate(
                [(0, -.012), (.040, -.046), (.100, -.034), (.130, .010), (.084, .034), (.030, .028)], 0, .014, 'leaf',
                .004, 1, 'leaf_lt', axis='y',
            )],
            (.006, 0, .134),
            (0, -.2, .5),
        )[0]
    ]

def firecracker():
    """Three at once, with one fuse."""
    parts = []
    for k, (x, y) in enumerate(((0, -.040), (.038, .026), (-.038, .026))):
        parts.append(sweep(
            [(x, y, z) for z in (-.104, -.100, .066 + .020*k, .070 + .020*k)], [.030, .037, .037, .030],
            ['purple_dk', 'purple', 'purple_lt'], 10, axis=(0, 0, 1), caps=(2, 2),
        ))
        parts.append(sweep(
            [(x, y, .066 + .020*k), (x*.8, y*.8, .100 + .010*k), (0, 0, .126)], [.006, .006, .006], 'rope', 5, (0, 1, 0)
        ))
    parts += [
        sweep(
            [(0, 0, z) for z in (h - .016, h - .012, h + .012, h + .016)], [.070, .078, .078, .070], 'yellow', 12,
            axis=(0, 0, 1), caps=(0, 0),
        ) for h in (-.060, .030)
    ]
    bolt = [(.030, .050), (-.044, -.006), (-.010, -.006), (-.030, -.050), (.044, .010), (.010, .010)]
    return parts + [
        plate([(a, b - .016) for a, b in bolt], -.080, .016, 'cyan', 0, axis='y'),
        ball((0, 0, .132), .017, 'orange', 8, 5),
    ]

def comet():
    """Its tail is always behind it."""
    parts = [
        ball((0, -.010, -.020), (.078, .078, .078), 'yellow', 12, 9),
        sweep(
            [(0, -.010, z) for z in (-.034, -.030, -.010, -.006)], [.076, .086, .086, .076], 'white', 12,
            axis=(0, 0, 1), caps=(0, 0),
        ),
    ]
    for a, l, w in ((0, .175, .060), (62, .130, .050), (-62, .130, .050), (180, .120, .046)):
        t = math.radians(a)
        parts.append(sweep(
            [
                (.040*math.sin(t), .040*math.cos(t)*.6, .020),
                (.062*math.sin(t), .062*math.cos(t), .060 + .1*l),
                (.050*math.sin(t), .060*math.cos(t) + .03, .040 + l),
            ],
            [(w*.8, .020), (w*.7, .018), (.003, .003)], ('orange', 'red')[a != 0], 6, (math.sin(t), math.cos(t), 0),
            k=3,
        ))
    star = [
        ((.046, .018)[i % 2]*math.cos(math.pi*(i/5 + .5)), -.020 + (.046, .018)[i % 2]*math.sin(math.pi*(i/5 + .5)))
        for i in range(10)
    ]
    return parts + [plate(star, -.092, .018, 'sea', 0, axis='y')]

def pin(loc):
    return [rod(
        [(loc[0] + .030*math.cos(t), loc[1], loc[2] + .030*math.sin(t)) for t in np.linspace(0, 2*math.pi, 11)], .007,
        'brass', 6, up=(0, 1, 0),
    )]

HAND = (0, -.020, .030)
LOOKS = {
    1: (tin_can, (.076, 0, .060), 'cream', 'steel_dk'), 2: (pineapple, (.052, 0, .104), 'leaf', 'leaf_dk'),
    3: (cherry_bomb, (.034, 0, .134), 'red'), 4: (firecracker, (.030, 0, .130), 'purple', 'purple_lt'),
    5: (comet, (0, -.030, -.114), 'yellow'),
}

def in_hand(body, loc):
    return lambda: [
        held(move(body(), HAND), 'Grenade', -.06, .1), held(pin(np.add(HAND, loc)), 'Pin', at=np.add(HAND, loc))
    ]

save_grades('grenade', {grade: (in_hand(body, loc), *paint) for grade, (body, loc, *paint) in LOOKS.items()})
for grade, (body, _, *paint) in LOOKS.items():
    reset()
    save(
        f'models/projectiles/grenade{"" if grade == 2 else grade}',
        painted([held(body(), 'Grenade', -.09, .07)], *paint),
    )
