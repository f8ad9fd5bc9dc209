# makes models/items/first_aid_kit.glb
# makes models/items/surgeon_kit.glb
# makes models/items/medicine.glb
# makes models/items/hot_soup.glb
# makes models/items/*_bolt.glb
# makes models/items/*_pack.glb
# makes models/items/*_set.glb
# makes models/items/gem_card.glb
"""What is eaten, used up or unpacked. All are about half a unit high and stand round the origin."""
from model import *

UP = dict(axis=(0, 0, 1))
CROSS = [
    (-.3, 1), (.3, 1), (.3, .3), (1, .3), (1, -.3), (.3, -.3), (.3, -1), (-.3, -1), (-.3, -.3), (-1, -.3), (-1, .3),
    (-.3, .3),
]

def cross(x, y, z, size, color='mint'):
    return plate([(x + a*size, z + b*size) for a, b in CROSS], y, .024, color, .005, 1, axis='y')

def star(points, r, inner):
    return [
        ((r, inner)[i % 2]*math.sin(math.pi*i/points), (r, inner)[i % 2]*math.cos(math.pi*i/points))
        for i in range(2*points)
    ]

def round_(profile, colors, seg=14, x=0, y=0, caps=(2, 2)):
    return sweep([(x, y, z) for _, z in profile], [r for r, _ in profile], colors, seg, caps=caps, **UP)

def arch(width, height, z, r, color, y=0):
    return rod(
        [(-width, y, z), (-width*.85, y, z + height), (width*.85, y, z + height), (width, y, z)], r, color, 6,
        up=(0, 1, 0),
    )

def first_aid_kit():
    parts = [
        box((0, 0, -.020), (.46, .20, .32), 'white', .030, 2, 'cream'),
        box((0, 0, -.020), (.475, .215, .030), 'mint', .006, 1),
        arch(.080, .060, .138, .016, 'mint_dk'),
    ]
    return parts + [cross(0, -.112, -.020, .100)] + [
        box((s*.150, -.106, .010), (.050, .024, .060), 'brass', .006, 1) for s in (-1, 1)
    ]

def surgeon_kit():
    """A pack for the back, with everything in it."""
    parts = [
        box((0, .02, -.030), (.40, .22, .40), 'mint_dk', .040, 2, 'mint'),
        box((0, -.105, -.110), (.30, .090, .20), 'mint', .030, 2, 'mint_lt'),
        box((0, .01, .160), (.42, .25, .080), 'mint', .030, 2, 'mint_lt'),
        cross(0, -.158, -.110, .066, 'white'),
    ]
    parts += (
        [sweep([(-.20, 0, .235), (.20, 0, .235)], [.052, .052], 'white', 12, (0, 0, 1), caps=(2, 2))]
        + [
            sweep([(x - .014, 0, .235), (x + .014, 0, .235)], [.057, .057], 'brown', 10, (0, 0, 1), caps=(0, 0))
            for x in (-.12, .12)
        ]
    )
    return (
        parts + [box((x, -.104, .110), (.034, .030, .13), 'brown', .006, 1) for x in (-.12, .12)]
        + [
            round_(
                [(.030, -.12), (.044, -.11), (.044, .00), (.020, .03), (.020, .06)], ['red', 'red', 'red', 'white'], 10,
                s*.225, .01,
            ) for s in (-1, 1)
        ]
    )

def medicine():
    parts = [
        round_(
            [(.100, -.24), (.150, -.225), (.165, -.10), (.140, .02), (.070, .09), (.060, .16)],
            ['red', 'red', 'foe_lt', 'foe_lt', 'white'],
        ),
        round_([(.074, .130), (.080, .135), (.080, .165), (.074, .170)], 'white', 12),
        round_([(.052, .165), (.060, .250)], 'wood', 10),
    ]
    return parts + [
        round_([(.168, -.150), (.170, -.145), (.168, -.055), (.160, -.050)], 'cream', 14, caps=(0, 0)),
        cross(0, -.170, -.100, .040, 'mint'),
    ]

def hot_soup():
    parts = [
        round_(
            [
                (.100, -.20), (.130, -.19), (.130, -.17), (.230, -.06), (.260, .05), (.268, .055), (.268, .080),
                (.235, .080), (.230, .050),
            ],
            ['water', 'water', 'water', 'water', 'white', 'white', 'white', 'white'],
            16, caps=(2, 0),
        ),
        round_([(.232, .050), (.230, .056)], 'orange', 16, caps=(0, 2)),
    ]
    parts += (
        [
            ball((x, y, .062), r, c, 8, 5)
            for x, y, r, c in (
                (.08, -.09, .034, 'leaf'), (-.10, -.06, .040, 'red'), (.02, .06, .036, 'yellow'),
                (-.04, -.13, .028, 'leaf'),
            )
        ]
        + [
            rod([(.10, .04, .05), (.24, .12, .24), (.30, .15, .28)], .015, 'wood', 6),
            box((.075, .025, .055), (.08, .06, .02), 'wood', .008),
        ]
    )
    for x, h in ((-.09, .0), (.04, .05)):
        parts.append(sweep(
            [(x, 0, .12 + h), (x + .035, 0, .18 + h), (x - .030, 0, .25 + h), (x + .010, 0, .31 + h)],
            [.012, .022, .020, .003], 'white', 6, (0, 1, 0), k=2,
        ))
    return parts

def bolt(head, metal, light, thread, extra=lambda: []):
    """A screw with a head of its own for each metal."""
    parts = [
        move([plate(head, 0, .090, metal, .014, 1, light, axis='z')], (0, 0, .150))[0],
        round_([(.040, -.250), (.064, -.210), (.064, .110)], metal, 10),
    ]
    return (
        parts
        + [
            round_([(.064, z - .016), (.080, z), (.064, z + .016)], thread, 10, caps=(0, 0))
            for z in (-.190, -.145, -.100, -.055)
        ]
        + extra()
    )

def ring(points, r):
    return [(r*math.cos(a), r*math.sin(a)) for a in 2*math.pi*np.arange(points)/points]

def nut(color, light, z=.020, r=.125):
    return move([plate(ring(6, r), 0, .070, color, .012, 1, light, axis='z')], (0, 0, z))

def iron_bolt():
    return bolt(ring(4, .150), 'steel_dk', 'slate', 'brown')

def steel_bolt():
    return bolt(ring(6, .160), 'steel', 'steel_lt', 'steel_dk', lambda: nut('steel', 'steel_lt'))

def titan_bolt():
    """With a wing nut."""
    wings = lambda: [
        plate(
            [(s*.080, -.010), (s*.200, .060), (s*.240, .010), (s*.200, -.050), (s*.080, -.050)], 0, .040, 'purple',
            .010, 1, 'purple_lt', axis='y',
        ) for s in (-1, 1)
    ]
    return bolt(
        ring(8, .165), 'purple', 'purple_lt', 'cyan',
        lambda: nut('purple', 'purple_lt', -.020, .105) + wings() + [round_([(.080, .190), (.070, .215)], 'cyan', 8)],
    )

def star_bolt():
    return bolt(
        star(5, .230, .110), 'brass', 'yellow', 'orange',
        lambda: nut('brass', 'yellow', .010, .120)
            + [round_([(.100, .192), (.070, .225), (.002, .240)], ['cream', 'white'], 10)]
            + [
                ball((.135*math.cos(a), .135*math.sin(a), .010), .022, 'red', 7, 5)
                for a in np.arange(6)*math.pi/3 + math.pi/6
            ],
    )

def small_bolts(places):
    """Bolts that stick out of a pack."""
    return [
        o for x, y, z, lean, c in places
        for o in move(
            [round_([(.020, -.10), (.020, .02)], 'steel_dk', 6), round_([(.044, .02), (.044, .055)], c, 6)],
            (x, y, z),
            (0, lean, 0),
        )
    ]

def small_pack():
    """A tin."""
    return (
        [
            round_([(.170, -.20), (.180, -.19), (.180, .08), (.170, .09)], ['steel', 'leaf', 'steel'], 16),
            round_([(.150, .088), (.148, .092)], 'char', 14),
        ]
        + [round_([(.183, -.10), (.186, -.095), (.186, .00), (.183, .005)], 'cream', 16, caps=(0, 0))]
        + move([plate(star(5, .040, .018), -.190, .012, 'orange', .002, axis='y')], (0, 0, -.048))
        + small_bolts([(-.07, -.05, .13, -.3, 'steel'), (.07, -.03, .14, .35, 'steel_dk'), (0, .06, .16, .05, 'brass')])
    )

def large_pack():
    """A tool box."""
    parts = [
        box((0, 0, -.090), (.54, .28, .24), 'water', .024, 2, 'sky'),
        box((0, 0, .040), (.56, .30, .030), 'slate', .006, 1),
        arch(.230, .170, .030, .018, 'slate'),
        sweep([(-.10, 0, .200), (.10, 0, .200)], [.030, .030], 'orange', 8, (0, 0, 1), caps=(2, 2)),
        box((0, -.146, -.050), (.10, .024, .08), 'yellow', .006, 1),
    ]
    return parts + small_bolts([
        (-.16, -.05, .10, -.3, 'steel'),
        (-.05, -.07, .09, .1, 'brass'),
        (.06, -.06, .10, -.1, 'purple'),
        (.17, -.05, .10, .3, 'steel'),
    ])

def giant_pack():
    """A barrow that can hardly be pushed."""
    parts = [
        box((0, .02, -.030), (.44, .34, .20), 'purple', .020, 1, 'purple_lt', taper=1.25),
        round_([(.060, -.02), (.060, .02)], 'char', 12),
    ]
    move([parts[-1]], (0, -.200, -.190), (0, math.pi/2, 0))
    parts += (
        [rod([(s*.160, -.200, -.190), (s*.190, .060, -.130), (s*.200, .330, .010)], .017, 'wood', 6) for s in (-1, 1)]
        + [box((s*.170, .140, -.190), (.030, .030, .120), 'wood_dk', .004) for s in (-1, 1)]
        + [ball((0, .02, .06), (.25, .19, .09), 'brass', 10, 6)]
    )
    return parts + small_bolts([
        (x, y, .17 + .03*math.cos(9*x), 2*x, c)
        for x, y, c in (
            (-.17, -.06, 'steel'), (-.09, -.11, 'brass'), (0, -.09, 'purple'), (.09, -.11, 'steel'),
            (.17, -.05, 'brass'), (-.08, .06, 'brass'), (.07, .06, 'red'),
        )
    ])

def case(body, light, emblem):
    """A travelling case in the colour of a class, with its sign."""
    parts = (
        [
            box((0, 0, -.030), (.54, .20, .38), body, .036, 2, light),
            box((0, 0, -.030), (.552, .060, .392), 'brown', .020, 1, 'tan'),
            arch(.090, .060, .155, .018, 'brown'),
        ]
        + [
            box((s*.235, -.090, z), (.080, .034, .080), 'brass', .012, 1, 'yellow')
            for s in (-1, 1) for z in (-.185, .125)
        ]
    )
    return parts + [round_([(.140, -.012), (.140, .012)], 'cream', 18)] + emblem()

def signed(body, light, emblem):
    parts = case(body, light, emblem)
    move([parts[7]], (0, -.106, -.030), (math.pi/2, 0, 0))
    return parts

def guardian_set():
    return signed(
        'mint_dk', 'mint',
        lambda: [plate(
            [(-.075, .045), (0, .070), (.075, .045), (.062, -.050), (0, -.115), (-.062, -.050)], -.124, .030, 'mint',
            .008, 1, 'mint_lt', axis='y',
        )],
    )

def gunner_set():
    return signed(
        'orange', 'yellow',
        lambda: [
            sweep(
                [(x, -.126, z) for z in (-.100, -.030, .000, .045)], [.020, .020, .018, .002],
                ['brass', 'orange', 'orange'], 8, caps=(2, 1), **UP,
            ) for x in (-.052, 0, .052)
        ],
    )

def assassin_set():
    return signed(
        'purple', 'purple_lt',
        lambda: [
            plate(
                [(-.020, -.050), (-.026, .030), (0, .075), (.026, .030), (.020, -.050)], -.126, .022, 'purple', .005, 1,
                'purple_lt', axis='y',
            ),
            box((0, -.126, -.060), (.100, .030, .022), 'brass', .004),
            box((0, -.126, -.095), (.026, .028, .050), 'night', .005),
        ],
    )

def gem_card():
    parts = [
        box((0, 0, 0), (.54, .034, .36), 'purple', .014, 2, 'purple_lt'),
        box((0, -.012, 0), (.48, .024, .30), 'night', .008, 1),
        box((.120, -.020, -.090), (.18, .020, .030), 'yellow', .003),
        box((.120, -.020, -.035), (.18, .020, .020), 'purple_lt', .003),
    ]
    o = facets([(.002, -.115), (.098, .010), (.098, .024), (.060, .066)], 8, ('gem', 'gem_lt', 'gem_dk', 'gem'))
    return (
        parts + move([o], (-.110, -.046, .020), (.3, 0, 0))
        + [plate(star(4, .040, .012), -.030, .012, 'white', 0, axis='y')]
    )

for build in (
    first_aid_kit, surgeon_kit, medicine, hot_soup, iron_bolt, steel_bolt, titan_bolt, star_bolt, small_pack,
    large_pack, giant_pack, guardian_set, gunner_set, assassin_set, gem_card,
):
    reset()
    save(f'models/items/{build.__name__}', [held(build(), 'Thing', -.25, .2)])
