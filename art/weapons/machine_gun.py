# makes models/weapons/machine_gun*.glb
"""Machine guns: a bundle of barrels that turns, and much ammunition below it."""
from grades import *

AXIS = .100

def parts(body, barrels, magazine, muzzle=-.524):
    return [
        held(body, 'MachineGun'),
        held(barrels, 'Barrels', 0, .1, at=(0, -.150, AXIS)),
        held(magazine, 'Magazine', -.12, .03, at=(0, -.105, -.025)),
        marker('Muzzle', (0, muzzle, AXIS)),
        left_hand(), marker('RightHand'),
    ]

def bundle(n, r, away, length, color, seg=7):
    return [
        tube(
            [(-.150, r), (-.150 - length, r), (-.150 - length, r*.6)], [color, 'black'], seg, x=away*math.cos(a),
            z=AXIS + away*math.sin(a), caps=(0, 2),
        ) for a in 2*math.pi*np.arange(n)/n + .5
    ]

def saw(r, teeth, y, thick, color, depth=.75, edge=None):
    """A toothed disc round the axis."""
    outline = [
        ((r, r*depth)[k]*math.cos(2*math.pi*(i + k*.75)/teeth), (r, r*depth)[k]*math.sin(2*math.pi*(i + k*.75)/teeth))
        for i in range(teeth) for k in (0, 1)
    ]
    return move([plate(outline, y, thick, color, 0, axis='y')], (0, 0, AXIS))

def handle(color, edge='brown'):
    return [
        rod(
            [(0, .090, .160), (0, .080, .246), (0, .050, .258), (0, -.050, .258), (0, -.080, .246), (0, -.090, .160)],
            .014, color, 6,
        ),
        sweep([(0, .045, .258), (0, -.045, .258)], [.022, .022], edge, 8, (1, 0, 0), caps=(2, 2)),
    ]

def grinder():
    body = []
    body.append(plate(
        [
            (.170, .030), (.170, .150), (.130, .182), (-.110, .182), (-.150, .150), (-.150, .044), (-.120, .020),
            (.140, .020),
        ],
        0, .132, 'mint_dk', .016, 2, 'mint',
    ))
    body.append(plate(
        [(.120, .070), (.120, .128), (-.070, .128), (-.100, .098), (-.070, .070)], 0, .150, 'yellow', .009, 1, 'cream'
    ))
    body.append(tube([(.214, .056), (.205, .072), (.165, .072)], ['gun_lt', 'gun'], z=AXIS, caps=(2, 0)))
    body.append(rod(
        [(0, .090, .170), (0, .080, .246), (0, .050, .258), (0, -.050, .258), (0, -.080, .246), (0, -.090, .170)], .015,
        'gun', 8,
    ))
    body.append(sweep([(0, .045, .258), (0, -.045, .258)], [.023, .023], 'brown', 8, (1, 0, 0), caps=(2, 2)))
    body.append(plate(
        [(-.030, .030), (.036, .030), (.060, -.078), (.046, -.094), (-.004, -.094), (-.016, -.078)], 0, .054, 'char_dk',
        .011, 1, 'char',
    ))
    body.append(box((0, -.175, .040), (.060, .070, .050), 'char_dk', .012, 1, 'char'))
    barrels = [tube([(-.150, .030), (-.480, .030)], 'gun', 8, z=AXIS, caps=(0, 2))]
    for i in range(6):
        a = math.pi*i/3
        barrels.append(tube(
            [(-.150, .021), (-.520, .021), (-.520, .012)], ['steel', 'black'], 7, x=.050*math.cos(a),
            z=AXIS + .050*math.sin(a), caps=(0, 2),
        ))
    for y0, y1, c in ((-.145, -.190, 'gun_lt'), (-.330, -.362, 'yellow'), (-.462, -.500, 'yellow')):
        barrels.append(tube([(y0, .070), (y0 - .006, .078), (y1 + .006, .078), (y1, .070)], c, 14, z=AXIS))
    magazine = [sweep(
        [(x, -.020, -.045) for x in (-.085, -.078, .078, .085)][::-1], [.070, .084, .084, .070],
        ['yellow', 'mint_dk', 'yellow'], 14, (0, 0, 1), caps=(2, 2),
    )]
    magazine = move(magazine, (0, -.085, .020))
    return parts(body, barrels, magazine)

def rusty_crank():
    """Somebody has to turn it."""
    body = [
        box((0, .020, .100), (.130, .260, .120), 'wood', .012, 1, 'wood_lt'),
        box((0, .110, .100), (.142, .030, .132), 'brown', .006),
        box((0, -.080, .100), (.142, .030, .132), 'brown', .006),
        tube([(-.110, .068), (-.170, .068), (-.175, .060)], ['brown_dk', 'brown'], 10, z=AXIS, caps=(0, 2)),
    ]
    body += [
        rod(
            [(.060, .060, .110), (.100, .060, .110), (.104, .060, .190), (.150, .060, .194)], .011, 'steel', 6,
            up=(0, 1, 0),
        ),
        ball((.160, .060, .194), .024, 'red', 8, 6),
        tube([(.060, .034), (.050, .034)], 'steel', 8, x=.066, z=.110),
    ]
    body += [
        grip('wood', 'wood_lt', .054),
        box((0, -.175, .030), (.050, .060, .040), 'wood_dk', .008, 1),
        plate(
            [(.150, .070), (.150, .130), (.245, .120), (.245, .020), (.215, .020)], 0, .050, 'wood', .010, 1, 'wood_lt'
        ),
    ] + handle('brown_dk', 'rope')
    barrels = bundle(3, .030, .036, .300, 'steel_dk', 8) + [
        tube([(y, .060), (y - .005, .070), (y - .025, .070), (y - .030, .060)], 'brown', 10, z=AXIS, caps=(0, 0))
        for y in (-.250, -.400)
    ]
    magazine = (
        [
            box((0, -.105, -.055), (.110, .130, .110), 'wood_dk', .008, 1, 'wood'),
            box((0, -.105, .006), (.120, .140, .018), 'rope', .004),
        ]
        + [
            sweep([(x, -.105, .010), (x, -.105, .034), (x, -.105, .050)], [.014, .014, .004], 'brass', 6, (0, 1, 0))
            for x in (-.032, 0, .032)
        ]
    )
    return parts(body, barrels, magazine, -.454)

def thresher():
    """A reel of blades turns with the barrels."""
    body = [
        plate(
            [
                (.190, .070), (.150, .168), (.040, .196), (-.120, .160), (-.150, .130), (-.150, .060), (-.100, .020),
                (.120, .020),
            ],
            0, .126, 'water', .016, 2, 'sky',
        ),
        plate([(.080, .060), (.060, .140), (-.080, .120), (-.080, .070)], 0, .146, 'slate', .008, 1, 'steel'),
    ]
    body += (
        [box((0, .020 - .050*i, .190 - .010*i), (.060, .022, .030), 'yellow', .005) for i in range(3)]
        + [
            rod([(s*.052, .080, .165), (s*.052, .140, .250), (s*.052, .190, .252)], .012, 'steel_dk', 6)
            for s in (-1, 1)
        ]
        + [sweep([(-.062, .190, .252), (.062, .190, .252)], [.018, .018], 'yellow', 8, (0, 1, 0), caps=(2, 2))]
    )
    body += [grip(thick=.054), box((0, -.175, .036), (.060, .070, .050), 'char_dk', .010, 1)]
    barrels = bundle(4, .022, .040, .330, 'steel') + [
        tube([(y, .050), (y, .066), (y - .020, .066), (y - .020, .050)], 'slate', 10, z=AXIS, caps=(0, 0))
        for y in (-.190, -.430)
    ]
    for k in range(5):
        barrels += move(
            [plate(
                [(-.190, .064), (-.200, .128), (-.430, .128), (-.440, .064), (-.420, .100), (-.212, .100)], 0, .016,
                'yellow', .003, 1, 'cream',
            )],
            (0, 0, AXIS),
            (0, math.radians(72*k), 0),
        )
    magazine = [
        plate(
            [(-.060, .020), (-.150, .020), (-.176, -.060), (-.150, -.130), (-.070, -.130), (-.040, -.060)], 0, .096,
            'slate', .012, 1, 'steel',
        ),
        plate(
            [(-.080, -.010), (-.130, -.010), (-.146, -.060), (-.130, -.104), (-.084, -.104), (-.066, -.060)], 0, .112,
            'yellow', .008, 1, 'cream',
        ),
    ]
    return parts(body, barrels, magazine, -.484)

def iron_rain():
    """One stays dry behind it."""
    body = (
        [tube(
            [(.200, .050), (.190, .074), (.060, .086), (-.120, .080), (-.150, .066)],
            ['purple_dk', 'purple', 'purple', 'purple_dk'], 10, z=AXIS + .006, caps=(2, 2),
        )]
        + [band(y, .022, .094, 'purple_lt', 10, z=AXIS + .006) for y in (.110, .020)]
    )
    body.append(tube(
        [(-.140, .072), (-.160, .120), (-.206, .225), (-.215, .235), (-.222, .225), (-.176, .112), (-.156, .050)],
        ['purple_dk', 'purple', 'purple', 'purple_lt', 'night_lt', 'night_lt'], 16, z=AXIS, caps=(0, 0),
    ))
    body += [
        ball((.232*math.cos(a), -.212, AXIS + .232*math.sin(a)), .016, 'brass', 6, 4)
        for a in np.arange(8)*math.pi/4 + math.pi/8
    ]
    body += [
        grip('night', 'night_lt', .054), box((0, -.172, .030), (.054, .056, .050), 'night', .010, 1)
    ] + handle('night', 'purple')
    barrels = bundle(5, .018, .042, .420, 'steel_lt', 6) + [
        tube([(-.150, .026), (-.540, .026)], 'purple_dk', 6, z=AXIS, caps=(0, 2)),
        tube([(-.500, .054), (-.506, .066), (-.540, .066), (-.546, .054)], 'brass', 10, z=AXIS, caps=(0, 0)),
    ]
    magazine = [
        sweep(
            [(x, -.105, -.050) for x in (-.100, -.092, .092, .100)][::-1], [.066, .080, .080, .066],
            ['purple_lt', 'purple', 'purple_lt'], 8, (0, 0, 1), caps=(2, 2),
        ),
        sweep([(x, -.105, -.050) for x in (.106, -.106)], [.034, .034], 'cyan', 8, (0, 0, 1), caps=(2, 2)),
    ]
    return parts(body, barrels, magazine, -.574)

def doomsaw():
    """Its barrels carry a saw."""
    body = [
        plate(
            [
                (.210, .060), (.170, .130), (.210, .190), (.090, .176), (-.110, .186), (-.150, .150), (-.150, .050),
                (-.100, .020), (.140, .020),
            ],
            0, .130, 'brass', .016, 2, 'yellow',
        ),
        plate(
            [(.110, .070), (.110, .134), (-.060, .134), (-.100, .100), (-.060, .070)], 0, .150, 'red', .009, 1, 'orange'
        ),
    ]
    for s in (-1, 1):
        body.append(sweep(
            [(s*.050, -.060, .165), (s*.080, -.080, .215), (s*.080, -.150, .262), (s*.066, -.220, .268)],
            [.030, .026, .018, .003], ['red', 'cream', 'white'], 8, (1, 0, 0), k=2,
        ))
    body += handle('wine', 'red') + [
        grip('wine', 'red', .054), box((0, -.172, .036), (.060, .064, .050), 'wine', .010, 1)
    ]
    barrels = bundle(6, .021, .048, .370, 'gun') + [
        tube([(y, .066), (y - .006, .076), (y - .026, .076), (y - .032, .066)], 'brass', 12, z=AXIS, caps=(0, 0))
        for y in (-.160, -.480)
    ]
    barrels += (
        saw(.205, 12, -.300, .014, 'steel_lt') + saw(.120, 12, -.300, .030, 'red', .9)
        + saw(.130, 10, -.420, .012, 'steel_lt')
    )
    magazine = [
        sweep(
            [(x, -.105, -.050) for x in (-.085, -.078, .078, .085)][::-1], [.070, .084, .084, .070],
            ['yellow', 'red', 'yellow'], 12, (0, 0, 1), caps=(2, 2),
        ),
        sweep([(x, -.105, -.050) for x in (.092, -.092)], [.036, .036], 'brass', 8, (0, 0, 1), caps=(2, 2)),
    ]
    return parts(body, barrels, magazine)

save_grades('machine_gun', {
    1: (rusty_crank, 'wood', 'wood_lt'), 2: (grinder, 'mint_dk', 'mint'), 3: (thresher, 'water', 'sky'),
    4: (iron_rain, 'purple'), 5: (doomsaw, 'brass', 'yellow'),
})
