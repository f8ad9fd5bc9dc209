# makes models/weapons/rocket_launcher*.glb
# makes models/projectiles/rocket.glb
"""Rocket launchers: a tube on the shoulder; the rocket's nose looks out. The rocket flies alone, too."""
from grades import *

AXIS, NOSE = .145, -.470

def rocket(z=0, y=0, span=.092):
    """Nose at y, fins behind; span = how far they stand out."""
    parts = [tube(
        [(y + .300, .026), (y + .285, .040), (y + .200, .046), (y + .120, .048)], ['gun', 'cream', 'cream'], z=z,
        caps=(2, 0),
    )]
    parts.append(tube(
        [(y + .125, .048), (y + .118, .062), (y + .090, .064), (y + .030, .040), (y + .004, .014)],
        ['orange', 'orange', 'orange', 'yellow'], z=z, caps=(0, 1),
    ))
    for i in range(4):
        f = plate([(y + .200, .036), (y + .240, span), (y + .310, span), (y + .300, .030)], 0, .012, 'orange', .003, 1)
        parts += move([f], (0, 0, z), (0, math.pi/4 + i*math.pi/2, 0))
    return parts

def parts(body, hold=-.190):
    body += [
        plate(
            [(-.028, .090), (.032, .090), (.054, -.078), (.042, -.092), (-.002, -.092), (-.014, -.078)], 0, .050,
            'char_dk', .011, 1, 'char',
        ),
        guard(-.028, -.092, .086, .060),
        plate(
            [(hold + .025, .090), (hold - .025, .090), (hold - .020, -.010), (hold + .020, -.010)], 0, .046, 'char_dk',
            .011, 1, 'char',
        ),
    ]
    return [
        held(body, 'RocketLauncher'),
        held(rocket(AXIS, NOSE, .060), 'Rocket', 0, .1, at=(0, NOSE, AXIS)),
        marker('Muzzle', (0, -.350, AXIS)),
        marker('Exhaust', (0, .335, AXIS), (0, 1, 0)),
        left_hand(),
    ]

def pipe(rings, colors, seg=12):
    return tube(rings + [(-.344, .070), (-.28, .066)], colors + ['black'], seg, z=AXIS, caps=(2, 2))

def big_tube():
    body = []
    body.append(tube(
        [
            (.330, .072), (.325, .098), (.300, .100), (.235, .068), (-.290, .068), (-.300, .086), (-.340, .086),
            (-.344, .070), (-.28, .066),
        ],
        ['slate', 'slate', 'gun', 'cream', 'slate', 'slate', 'slate', 'black'], 14, z=AXIS, caps=(2, 2),
    ))
    for y, w in ((.195, .030), (-.045, .050), (-.235, .024)):
        body.append(tube(
            [(y + w/2, .068), (y + w/2 - .003, .074), (y - w/2 + .003, .074), (y - w/2, .068)], 'orange', 14, z=AXIS,
            caps=(0, 0),
        ))
    body.append(tube([(.3315, .069), (.331, .070)], 'black', 14, z=AXIS, caps=(2, 0)))
    body += [
        box((.078, -.090, .180), (.030, .110, .070), 'gun', .009, 1, 'gun_lt'),
        box((.080, -.147, .184), (.022, .006, .040), 'cyan', .002),
        box((0, .120, AXIS - .070), (.080, .130, .030), 'brown', .010, 1, 'tan'),
    ]
    return parts(body)

def drainpipe():
    """Straight from a wall, with its tap."""
    body = (
        [pipe([(.240, .060), (-.300, .066), (-.310, .088), (-.340, .088)], ['steel_dk', 'steel', 'steel', 'steel'], 10)]
        + [
            tube([(y, .066), (y - .002, .086), (y - .026, .086), (y - .028, .066)], 'steel', 10, z=AXIS, caps=(0, 0))
            for y in (.150, -.060)
        ]
    )
    body += [
        sweep(
            [(0, .225, AXIS), (0, .300, AXIS), (0, .345, AXIS + .030), (0, .350, AXIS + .110)],
            [.060, .060, .062, .060], 'steel_dk', 10, (1, 0, 0), caps=(0, 0),
        ),
        sweep(
            [(0, .350, AXIS + z) for z in (.090, .092, .118, .120)], [.060, .082, .082, .050],
            ['steel', 'steel', 'black'], 10, (1, 0, 0), axis=(0, 0, 1), caps=(2, 2),
        ),
    ]
    body += [
        sweep([(0, -.060, AXIS + .060), (0, -.060, AXIS + .130)], [.014, .014], 'brown', 6, (1, 0, 0)),
        sweep(
            [(.045*math.cos(a), -.060 + .045*math.sin(a), AXIS + .130) for a in np.linspace(0, 2*math.pi, 11)],
            [.012]*11, 'red', 6, (0, 0, 1), caps=(0, 0),
        ),
        box((0, -.060, AXIS + .130), (.090, .014, .012), 'red', .002),
        box((0, -.060, AXIS + .130), (.014, .090, .012), 'red', .002),
    ]
    body += [band(.060, .070, .070, 'rope', 10, z=AXIS), band(-.200, .050, .072, 'tan', 10, z=AXIS)]
    return parts(body)

def skybreaker():
    """It would rather be an aeroplane."""
    body = (
        [pipe(
            [(.340, .040), (.300, .062), (.120, .082), (-.200, .084), (-.330, .076)],
            ['slate', 'water', 'water', 'water', 'sky'],
        )]
        + [band(-.240, .020, .092, 'white', 12, z=AXIS), band(.110, .020, .090, 'white', 12, z=AXIS)]
    )
    for s in (-1, 1):
        body.append(plate(
            [(s*.070, -.110), (s*.290, .030), (s*.300, .090), (s*.180, .070), (s*.070, .090)], AXIS - .010, .018,
            'water', .005, 1, 'white', axis='z',
        ))
        body.append(plate(
            [(s*.030, .240), (s*.140, .310), (s*.140, .345), (s*.030, .330)], AXIS, .014, 'white', .004, axis='z'
        ))
    body += [
        plate(
            [(.200, AXIS + .050), (.290, AXIS + .190), (.345, AXIS + .190), (.320, AXIS + .040)], 0, .018, 'water',
            .005, 1, 'white',
        ),
        ball((0, -.060, AXIS + .076), (.044, .080, .044), 'cyan', 10, 7),
        band(-.060, .026, .090, 'slate', 12, z=AXIS),
    ]
    return parts(body)

def meteor():
    """A rock that has not cooled down yet."""
    body = [
        pipe(
            [(.300, .050), (.200, .066), (-.280, .066), (-.300, .092), (-.338, .088)],
            ['night', 'night', 'night', 'purple', 'purple_lt'], 10,
        ),
        ball(
            (0, .070, AXIS + .020), (.132, .150, .128), 'purple', 9, 7,
            fn=lambda v: v*(1 + .07*math.sin(7*v[0] + 3)*math.cos(5*v[1] + 4*v[2])),
        ),
    ]
    body[-1].data.polygons.foreach_set('use_smooth', [False]*len(body[-1].data.polygons))
    for x, y, z, r in (
        (.110, .050, .070, .036), (-.112, .100, .050, .032), (.060, .110, .140, .030), (-.050, .020, .146, .034),
        (.100, .140, .010, .026), (-.110, .010, -.020, .028),
    ):
        body.append(ball((x, y, AXIS + z*.86), (r, r, r), 'orange', 8, 5))
    for a, l in ((0, .230), (72, .180), (144, .210), (216, .190), (288, .200)):
        body += move(
            [plate([(.150, .060), (.200, .110), (.170 + l, .070), (.240, .040)], 0, .024, 'orange', .005, 1, 'yellow')],
            (0, 0, AXIS),
            (0, math.radians(a), 0),
        )
    body += [
        tube([(y, .068), (y - .010, .078), (y - .030, .078), (y - .040, .068)], 'purple_lt', 10, z=AXIS, caps=(0, 0))
        for y in (-.110, -.190)
    ]
    return parts(body)

def dragons_cough():
    """The rocket is its tongue."""
    body = [pipe(
        [(.330, .040), (.240, .062), (.060, .080), (-.200, .074), (-.320, .076)], ['red', 'red', 'red', 'red', 'wine'],
        10,
    )]
    body += [
        plate(
            [
                (-.150, AXIS + .040), (-.180, AXIS + .126), (-.270, AXIS + .136), (-.340, AXIS + .096),
                (-.430, AXIS + .106), (-.460, AXIS + .076), (-.440, AXIS + .058), (-.300, AXIS + .060),
            ],
            0, .150, 'brass', .018, 1, 'yellow',
        ),
        plate(
            [
                (-.170, AXIS - .060), (-.300, AXIS - .064), (-.420, AXIS - .072), (-.430, AXIS - .092),
                (-.330, AXIS - .112), (-.180, AXIS - .096),
            ],
            0, .130, 'brass', .014, 1, 'yellow',
        ),
    ]
    for s in (-1, 1):
        body += [
            sweep(
                [(s*.050, -.200, AXIS + .110), (s*.072, -.150, AXIS + .170), (s*.080, -.060, AXIS + .190)],
                [.024, .018, .003], 'cream', 7, (1, 0, 0), k=2,
            ),
            ball((s*.074, -.268, AXIS + .100), (.016, .026, .022), 'mint', 8, 5),
            ball((s*.040, -.442, AXIS + .100), (.018, .020, .016), 'red', 6, 5),
        ]
        body += (
            [
                sweep([(s*.060, y, AXIS + .062), (s*.060, y, AXIS + .022)], [.014, .002], 'white', 4, (0, 1, 0))
                for y in (-.425,)
            ]
            + [sweep([(s*.054, -.410, AXIS - .076), (s*.054, -.410, AXIS - .040)], [.013, .002], 'white', 4, (0, 1, 0))]
        )
        body += move(
            [plate(
                [(.0, 0), (.120, .170), (.190, .130), (.200, .070), (.130, .000)], 0, .014, 'orange', .004, 1, 'yellow'
            )],
            (s*.066, .040, AXIS + .020),
            (0, s*.75, 0),
        )
    body += (
        [
            plate([(y + .036, AXIS + .066), (y + .030, AXIS + .122), (y - .030, AXIS + .070)], 0, .022, 'yellow', .004)
            for y in (-.070, .050, .170)
        ]
        + [band(y, .018, .088, 'brass', 10, z=AXIS) for y in (-.100, .030)]
    )
    body += [plate(
        [(.300, AXIS), (.330, AXIS + .070), (.400, AXIS), (.330, AXIS - .070)], 0, .026, 'brass', .006, 1, 'yellow'
    )]
    return parts(body)

save_grades('rocket_launcher', {
    1: (drainpipe, 'steel', 'steel_dk'), 2: (big_tube, 'cream'), 3: (skybreaker, 'water'),
    4: (meteor, 'purple', 'night'), 5: (dragons_cough, 'red'),
})
reset()
save('models/projectiles/rocket', [held(rocket(), 'Rocket', -.1, 0), marker('Trail', (0, .300, 0), (0, 1, 0))])
