# makes models/weapons/sniper*.glb
"""Sniper rifles: the longest of all guns, each with something to look through."""
from grades import *

def long_tom():
    body = []
    body.append(plate(
        [(.110, .060), (.110, .130), (.085, .148), (-.150, .148), (-.200, .130), (-.200, .070), (-.170, .056)], 0, .072,
        'gun', .011, 2, 'gun_lt',
    ))
    body.append(plate(
        [(-.060, .046), (-.060, .104), (-.330, .110), (-.352, .094), (-.330, .056), (-.180, .040)], 0, .088, 'purple',
        .012, 2, 'purple_lt',
    ))
    # skeleton stock: one piece with a cheek rest, so that the hand is seen
    body.append(plate(
        [
            (.100, .132), (.300, .128), (.322, .114), (.322, -.040), (.286, -.046), (.262, .020), (.180, .058),
            (.100, .062),
        ],
        0, .058, 'purple', .012, 2, 'purple_lt',
    ))
    body += [
        plate([(.150, .122), (.160, .152), (.270, .150), (.282, .122)], 0, .066, 'char_dk', .010, 1, 'char'),
        plate([(.314, .124), (.340, .118), (.340, -.050), (.314, -.054)], 0, .066, 'char_dk', .009, 1, 'char'),
    ]
    body += [
        plate(
            [(-.028, .066), (.030, .066), (.054, -.078), (.042, -.092), (-.002, -.092), (-.012, -.078)], 0, .048,
            'char_dk', .010, 1, 'char',
        ),
        guard(-.028, -.092),
    ]
    body += [
        tube([(-.19, .028), (-.40, .026), (-.630, .022)], 'steel_dk', 10, caps=(0, 0)),
        tube(
            [(-.615, .030), (-.620, .040), (-.690, .040), (-.696, .034), (-.696, .022), (-.66, .020)],
            ['yellow', 'yellow', 'brass', 'brass', 'black'], 10,
        ),
    ]
    # scope: eyepiece and front glass are what one sees from behind and in front
    body.append(tube(
        [
            (.098, .030), (.100, .040), (.040, .040), (.020, .026), (-.100, .026), (-.125, .046), (-.190, .048),
            (-.194, .038),
        ],
        ['yellow', 'gun', 'gun', 'gun', 'gun', 'gun', 'yellow'], 12, z=.208, caps=(0, 0),
    ))
    body += (
        [
            tube([(.092, .033), (.091, .0325)], 'cyan', 10, z=.208),
            tube([(-.186, .0395), (-.187, .039)], 'cyan', 10, z=.208),
        ]
        + [box((0, y, .166), (.040, .024, .044), 'steel_dk', .006) for y in (.005, -.085)]
    )
    body += [
        rod([(-.030, .060, .120), (-.072, .066, .112)], .009, 'steel_lt'),
        ball((-.082, .067, .110), .018, 'yellow', 8, 6),
    ]
    magazine = [plate(
        [(-.096, .070), (-.150, .070), (-.160, -.030), (-.106, -.036)], 0, .050, 'steel', .009, 1, 'steel_lt'
    )]
    return parts(body, magazine, -.698)

def parts(body, magazine, muzzle, scope=(0, .10, .208)):
    return [
        held(body, 'Sniper'),
        held(magazine, 'Magazine', -.05, .08, at=(0, -.125, .055)),
        marker('Muzzle', (0, muzzle, BORE)),
        marker('Scope', scope), left_hand(),
    ]

def scope(color, rim, length=1, r=1, z=.208, glass='cyan'):
    """Looks through it from .10 behind the fist."""
    front = .10 - .29*length
    R = lambda k: k*r
    parts = [tube(
        [
            (.098, R(.030)), (.100, R(.038)), (.040, R(.038)), (.020, R(.026)), (front + .090, R(.026)),
            (front + .060, R(.042)), (front, R(.046)), (front - .004, R(.036)),
        ],
        [rim, color, color, color, color, color, rim], 10, z=z, caps=(0, 0),
    )]
    return parts + [
        tube([(.092, R(.032)), (.091, R(.0315))], glass, 8, z=z),
        tube([(front + .006, R(.040)), (front + .005, R(.0395))], glass, 8, z=z),
    ]

def training_rifle():
    """One piece of wood; a cork keeps it harmless."""
    body = [
        plate(
            [
                (.322, .112), (.322, -.030), (.270, -.036), (.150, .036), (.060, .052), (-.330, .056), (-.350, .084),
                (-.330, .100), (.060, .124), (.140, .122),
            ],
            0, .066, 'wood', .014, 1, 'wood_lt',
        ),
        grip('wood', 'wood_lt'), guard(-.028, -.092, .058),
    ]
    body += (
        [
            tube([(.020, .024), (-.480, .020)], 'steel_dk', 8, caps=(2, 2)),
            tube([(-.465, .024), (-.490, .026), (-.535, .020)], ['sand', 'sand'], 8),
        ]
        + [band(y, .026, .034, 'rope', 8) for y in (-.140, -.300)]
    )
    body += [
        rod([(-.020, .040, .120), (-.066, .046, .112)], .009, 'steel', 5),
        ball((-.072, .047, .110), .015, 'steel', 6, 5),
        tube([(.080, .020), (-.060, .020)], 'brown', 8, z=.176, caps=(0, 0)),
        box((0, .045, .148), (.020, .020, .040), 'rope', .003),
        box((0, -.030, .148), (.020, .020, .040), 'rope', .003),
        box((0, -.440, .142), (.010, .020, .030), 'steel', .002),
    ]
    return parts(
        body, [plate([(-.100, .070), (-.150, .070), (-.150, .020), (-.100, .020)], 0, .044, 'steel_dk', .006)], -.540,
        (0, .10, .176),
    )

def needle():
    """A syringe that reaches across the yard."""
    body = [
        plate(
            [(.080, .078), (.080, .140), (-.160, .140), (-.190, .110), (-.160, .080)], 0, .056, 'plate', .010, 1,
            'white',
        ),
        tube([(-.180, .046), (-.190, .052), (-.400, .052), (-.410, .046)], ['plate', 'water', 'plate'], 12),
        band(-.230, .012, .057, 'white', 12),
        band(-.290, .012, .057, 'white', 12),
        band(-.350, .012, .057, 'white', 12),
    ]
    body += [
        tube([(-.400, .052), (-.450, .018), (-.470, .012)], ['plate', 'steel'], 10, caps=(0, 0)),
        tube([(-.460, .011), (-.820, .009), (-.870, .002)], ['steel_lt', 'white'], 6),
        box((0, -.205, .052), (.040, .080, .030), 'slate', .008, 1),
    ]
    body += [
        tube([(.070, .014), (.290, .014)], 'steel', 8, z=.118, caps=(0, 0)),
        plate([(.285, .160), (.315, .160), (.315, -.030), (.285, -.030)], 0, .070, 'water', .010, 1, 'sky'),
        rod([(0, .290, .010), (0, .080, .082)], .010, 'steel', 5),
        grip('slate', 'steel'), guard(-.028, -.092, .080),
    ]
    body += scope('plate', 'water', .70, .8, .196) + [box((0, -.010, .156), (.024, .030, .036), 'steel', .004)]
    return parts(
        body, [plate([(-.100, .084), (-.146, .084), (-.156, .010), (-.110, .010)], 0, .036, 'water', .007, 1, 'sky')],
        -.870, (0, .10, .196),
    )

def whisper():
    """Dark, and as quiet as its fat barrel is long."""
    body = [
        plate(
            [(.110, .056), (.120, .130), (.070, .156), (-.150, .150), (-.220, .128), (-.210, .060), (-.150, .050)], 0,
            .080, 'night', .013, 2, 'night_lt',
        ),
        tube([(-.200, .032), (-.340, .030)], 'char_dk', 8, caps=(0, 0)),
    ]
    body += (
        [tube(
            [(-.320, .040), (-.335, .066), (-.660, .066), (-.680, .052), (-.680, .024), (-.64, .022)],
            ['purple', 'night_lt', 'purple', 'purple', 'black'], 12,
        )]
        + [band(y, .022, .073, 'purple_lt', 12) for y in (-.390, -.470, -.550)]
    )
    for k in range(3):
        body.append(plate(
            [
                (.090 + .070*k, .118),
                (.330 + .030*k, .150 - .070*k),
                (.370 + .010*k, .120 - .080*k),
                (.300, .070 - .050*k),
                (.100 + .020*k, .070),
            ],
            .0, .056 - .012*k, ('purple', 'night_lt', 'night')[k], .009, 1, 'purple_lt',
        ))
    body += (
        [
            grip('night', 'night_lt'), guard(-.028, -.092),
            plate(
                [(-.100, .056), (-.330, .066), (-.320, .036), (-.150, .028)], 0, .070, 'purple_dk', .010, 1, 'purple'
            ),
        ]
        + scope('night', 'purple', 1.25, 1.25, .222, 'plum_lt')
        + [box((0, y, .168), (.030, .026, .044), 'char_dk', .005) for y in (.005, -.110)]
    )
    return parts(
        body,
        [plate(
            [(-.096, .070), (-.150, .070), (-.170, -.050), (-.116, -.056)], 0, .050, 'purple', .009, 1, 'purple_lt'
        )],
        -.682, (0, .10, .222),
    )

def northstar():
    """A star shows where it points."""
    star = lambda r, s: [
        (r*math.cos(a)*k, r*math.sin(a)*k) for i in range(8) for a, k in [(math.pi*i/4, 1 if i % 2 == 0 else s)]
    ]
    body = [
        plate(
            [(.120, .058), (.130, .130), (.060, .158), (-.150, .158), (-.230, .124), (-.200, .062)], 0, .078, 'white',
            .012, 1, 'cream',
        ),
        plate(
            [(-.060, .048), (-.060, .094), (-.360, .092), (-.420, .070), (-.330, .040), (-.160, .030)], 0, .078,
            'brass', .012, 1, 'yellow',
        ),
    ]
    body += (
        [tube([(-.200, .024), (-.640, .020)], 'brass', 8, caps=(0, 0))]
        + [
            plate(
                [
                    (-.210, .110 + s*.050), (-.560, .110 + s*.038), (-.600, .110 + s*.022), (-.560, .110 + s*.020),
                    (-.210, .110 + s*.028),
                ],
                0, .020, 'white', .004,
            ) for s in (-1, 1)
        ]
    )
    body += (
        move([plate(star(.135, .34), 0, .050, 'yellow', .010, 1, 'white', axis='y')], (0, -.640, BORE))
        + [tube([(-.655, .030), (-.690, .032), (-.700, .026), (-.700, .016)], ['sea', 'sea', 'black'], 8)]
    )
    body += [
        plate(
            [
                (.100, .130), (.240, .160), (.350, .130), (.290, .080), (.350, -.030), (.280, -.050), (.220, .030),
                (.100, .064),
            ],
            0, .058, 'brass', .012, 1, 'yellow',
        ),
        ball((0, .255, .098), (.038, .026, .026), 'sea', 8, 6),
        grip('sea', 'sea_lt'), guard(-.028, -.092, color='brass'),
    ]
    body += scope('white', 'brass', 1.05, 1.1, .218) + [
        box((0, y, .172), (.030, .024, .040), 'brass', .005) for y in (.005, -.085)
    ]
    return parts(
        body,
        [plate(
            [(-.096, .070), (-.150, .070), (-.166, -.040), (-.136, -.070), (-.106, -.046)], 0, .050, 'sea', .009, 1,
            'sea_lt',
        )],
        -.702, (0, .10, .218),
    )

save_grades('sniper', {
    1: (training_rifle, 'wood', 'wood_lt'), 2: (long_tom, 'purple', 'purple_lt'), 3: (needle, 'plate'),
    4: (whisper, 'night', 'night_lt'), 5: (northstar, 'white', 'cream'),
})
