# makes models/weapons/knife*.glb
"""Knives: broad blades, long enough to be seen from behind. Built along -y, then turned upright."""
from grades import *

def parts(body):
    return [held(move(body, rot=UPRIGHT), 'Knife', -.10, .45), marker('Muzzle', (0, 0, .42))]

def haft(color, dark, n=3):
    parts = [sweep(
        [(0, y, 0) for y in (-.055, -.030, .020, .070, .092)],
        [(.024, .030), (.027, .034), (.029, .037), (.026, .033), (.024, .030)],
        color, 10, (0, 0, 1), 2.6, axis=(0, 1, 0), caps=(2, 2),
    )]
    return parts + [
        sweep(
            [(0, y - .008, 0), (0, y, 0), (0, y + .008, 0)], [(.027, .034), (.032, .040), (.027, .034)], dark, 10,
            (0, 0, 1), 2.6, axis=(0, 1, 0), caps=(0, 0),
        ) for y in (-.020, .015, .050)[:n]
    ]

def shiv():
    body = []
    # the blade's flat carries a lighter ground edge
    body.append(plate(
        [
            (-.075, .046), (-.330, .062), (-.440, .040), (-.500, -.010), (-.400, -.052), (-.250, -.058), (-.150, -.040),
            (-.075, -.044),
        ],
        0, .030, 'steel', .013, 1, 'white',
    ))
    body.append(plate(
        [(-.105, .022), (-.330, .030), (-.345, .012), (-.330, .000), (-.105, .000)], 0, .040, 'purple', .005, 1,
        'purple_lt',
    ))
    body.append(plate(
        [(-.052, .078), (-.086, .066), (-.080, -.060), (-.100, -.092), (-.066, -.100), (-.046, -.064)], 0, .064,
        'brass', .010, 2, 'yellow',
    ))
    body += haft('purple', 'purple_dk')
    body += [
        ball((0, .112, 0), (.034, .030, .040), 'brass', 10, 7), ball((0, .132, 0), (.018, .018, .022), 'cyan', 8, 6)
    ]
    return parts(body)

def butter_knife():
    """Round, blunt, and missing from the kitchen."""
    body = [
        plate(
            [
                (-.060, .020), (-.180, .026), (-.240, .044), (-.380, .048), (-.440, .030), (-.456, .000),
                (-.436, -.026), (-.380, -.034), (-.060, -.020),
            ],
            0, .018, 'steel', .006, 1, 'steel_lt',
        ),
        plate(
            [
                (.110, .040), (.090, .046), (-.040, .032), (-.070, .016), (-.070, -.016), (-.040, -.032), (.090, -.046),
                (.110, -.040),
            ],
            0, .046, 'wood', .012, 1, 'wood_lt',
        ),
    ]
    return parts(
        body + [ball((s*.022, y, 0), (.006, .011, .011), 'brass', 6, 4) for s in (-1, 1) for y in (-.020, .050)]
    )

def fang():
    """The tooth of something large."""
    body = [sweep(
        [(0, -.060, 0), (0, -.180, .020), (0, -.310, .010), (0, -.420, -.050), (0, -.490, -.130)],
        [(.026, .066), (.026, .062), (.022, .050), (.014, .030), (.002, .003)],
        ['cream', 'white', 'white', 'white'], 8, (0, 0, 1), k=2, axis=(0, -1, 0), caps=(0, 1),
    )]
    body += [
        sweep(
            [(0, y, 0) for y in (-.090, -.084, -.050, -.044)],
            [(.040, .074), (.046, .082), (.046, .082), (.036, .070)],
            'water', 10, (0, 0, 1), axis=(0, 1, 0), caps=(2, 2),
        ),
        sweep([(0, -.070, .070), (0, -.110, .110), (0, -.150, .116)], [.020, .014, .003], 'cream', 6, (1, 0, 0), k=2),
    ]
    return parts(
        body + haft('water', 'sky') + [ball((0, .112, 0), (.034, .030, .040), 'cream', 8, 6)]
        + [
            sweep(
                [(0, .120, 0), (s*.020, .170, .030*s), (s*.030, .220, .020*s)],
                [(.006, .020), (.006, .024), (.003, .020)], 'sky', 4, (0, 0, 1), 4,
            ) for s in (-1, 1)
        ]
    )

def moonedge():
    """A new moon on a stick."""
    R, inward, horn = .215, .070, math.radians(46)
    r = math.hypot(R*math.cos(horn) - inward, R*math.sin(horn))
    hollow = math.atan2(R*math.sin(horn), R*math.cos(horn) - inward)
    edge = (
        [(R*math.cos(a), R*math.sin(a)) for a in np.linspace(horn, 2*math.pi - horn, 15)]
        + [(inward + r*math.cos(a), r*math.sin(a)) for a in np.linspace(2*math.pi - hollow, hollow, 11)[1:-1]]
    )
    lean = math.radians(24)
    moon = [(-.262 - x*math.cos(lean) + z*math.sin(lean), x*math.sin(lean) + z*math.cos(lean)) for x, z in edge]
    body = [
        plate(moon, 0, .028, 'purple_lt', .008, 1, 'white'),
        plate(
            [(-.040, .040), (-.100, .030), (-.130, .000), (-.100, -.050), (-.040, -.050)], 0, .052, 'brass', .010, 1,
            'yellow',
        ),
        ball((0, -.084, -.006), (.034, .018, .018), 'cyan', 8, 5),
    ]
    return parts(body + haft('night', 'purple') + [ball((0, .112, 0), (.030, .028, .034), 'brass', 8, 6)])

def silent_feather():
    """One hears nothing."""
    vane = [
        (-.060, .012), (-.120, .060), (-.220, .082), (-.236, .066), (-.330, .080), (-.345, .062), (-.440, .050),
        (-.520, .000), (-.450, -.042), (-.372, -.066), (-.356, -.050), (-.270, -.078), (-.254, -.058), (-.150, -.070),
        (-.060, -.012),
    ]
    body = [
        plate(vane, 0, .018, 'white', .005, 1, 'cream'),
        sweep([(0, .0, 0), (0, -.200, .006), (0, -.480, 0)], [.016, .014, .003], 'brass', 6, (0, 0, 1)),
    ]
    body += [
        plate(
            [(-.060 - .07*k, s*.004), (-.120 - .07*k, s*.046), (-.130 - .07*k, s*.040), (-.078 - .07*k, s*.004)], 0,
            .026, 'yellow', 0,
        ) for k in range(5) for s in (-1, 1)
    ]
    body += [
        plate(
            [(-.040, .060), (-.090, .110), (-.066, .040), (-.066, -.040), (-.090, -.110), (-.040, -.060)], 0, .050,
            'brass', .009, 1, 'yellow',
        ),
        ball((0, -.050, 0), (.034, .022, .022), 'red', 8, 5),
    ]
    return parts(body + haft('red', 'brass') + [ball((0, .116, 0), (.026, .034, .026), 'brass', 8, 6)])

save_grades('knife', {
    1: (butter_knife, 'steel', 'wood'), 2: (shiv, 'steel'), 3: (fang, 'cream', 'water'), 4: (moonedge, 'purple_lt'),
    5: (silent_feather, 'white', 'cream'),
})
