# makes models/weapons/shotgun*.glb
"""Shotguns: fat barrels, and a chunky pump below them."""
from grades import *

def parts(body, G, muzzle=-.474):
    return [
        held(body, 'Shotgun'),
        held(G, 'Pump', at=(0, -.235, .072)),
        marker('Muzzle', (0, muzzle, .116)),
        left_hand((0, -.205, .050)),
    ]

def pump(color, edge, ring, width=.120):
    return (
        [box((0, -.235, .072), (width, .170, .076), color, .018, 2, edge)]
        + [box((0, y, .072), (width + .010, .016, .060), ring, .005) for y in (-.185, -.218, -.251, -.284)]
    )

def stock(color, edge):
    return plate(
        [
            (.100, .130), (.150, .128), (.300, .096), (.300, -.030), (.262, -.036), (.150, .034), (.060, .060),
            (.072, .110),
        ],
        0, .060, color, .014, 2, edge,
    )

def door_knocker():
    body = []
    body.append(plate(
        [(.120, .050), (.120, .130), (.090, .156), (-.080, .156), (-.100, .140), (-.100, .056), (-.080, .046)], 0, .104,
        'gun', .012, 2, 'gun_lt',
    ))
    body.append(plate([(.070, .078), (.070, .126), (-.050, .126), (-.050, .078)], 0, .120, 'brass', .008, 1, 'yellow'))
    for x in (-.036, .036):
        body.append(tube(
            [(-.08, .036), (-.470, .036), (-.476, .027), (-.4765, .026)], ['steel_dk', 'gun', 'black'], 12, x=x, z=.116
        ))
    body += [
        box((0, -.440, .116), (.168, .040, .094), 'brass', .012, 1, 'yellow'),
        box((0, -.120, .116), (.160, .030, .090), 'gun', .012, 1, 'gun_lt'),
        box((0, -.452, .170), (.020, .022, .026), 'orange', .005),
    ]
    # stock and grip in one sweep of wood, rubber end
    body.append(stock('wood', 'wood_lt'))
    body.append(plate(
        [(-.030, .066), (.036, .066), (.058, -.078), (.044, -.092), (-.002, -.092), (-.014, -.078)], 0, .052, 'wood',
        .012, 1, 'wood_lt',
    ))
    body += [
        plate([(.292, .106), (.322, .100), (.322, -.040), (.292, -.044)], 0, .070, 'orange', .010, 1, 'yellow'),
        guard(-.028, -.096, .052),
    ]
    return parts(body, pump('wood', 'wood_lt', 'wood_dk'))

def old_boomer():
    """A trumpet that eats nails."""
    body = [
        plate([(.120, .062), (.110, .124), (-.100, .136), (-.110, .066)], 0, .070, 'wood', .012, 1, 'wood_lt'),
        tube(
            [
                (.020, .036), (-.300, .032), (-.400, .046), (-.450, .072), (-.470, .094), (-.480, .088), (-.440, .050),
                (-.400, .030),
            ],
            ['brown', 'brass', 'brass', 'brass', 'brass', 'brown_dk', 'black'], 12, z=.116,
        ),
    ]
    body += (
        [band(y, .028, .044, 'rope', 8, z=.116) for y in (-.060, -.150)]
        + [
            plate(
                [(.100, .122), (.200, .130), (.310, .130), (.322, .010), (.290, -.010), (.180, .040), (.060, .060)], 0,
                .058, 'wood', .012, 1, 'wood_lt',
            ),
            grip('wood', 'wood_lt', .052),
            guard(-.028, -.096, .058, color='brown'),
        ]
    )
    body += [
        plate([(.020, .140), (.040, .196), (.072, .190), (.060, .170), (.050, .136)], .034, .020, 'steel', .004),
        plate([(-.020, .140), (-.010, .170), (-.044, .180), (-.050, .140)], .034, .018, 'steel_dk', .003),
    ]
    return parts(
        body,
        [
            box((0, -.235, .070), (.070, .150, .046), 'wood', .012, 1, 'wood_lt'),
            box((0, -.200, .072), (.080, .024, .056), 'rope', .004),
            box((0, -.270, .072), (.080, .024, .056), 'rope', .004),
        ],
        -.482,
    )

def ironmaw():
    """Four barrels behind a ring of teeth."""
    body = (
        [
            plate(
                [(.130, .044), (.130, .136), (.090, .168), (-.100, .168), (-.110, .044)], 0, .120, 'slate', .014, 1,
                'steel',
            ),
            box((0, -.290, .134), (.130, .340, .104), 'water', .014, 1, 'sky'),
        ]
        + [box((0, y, .134), (.146, .024, .120), 'slate', .006) for y in (-.150, -.260, -.370)]
    )
    for x in (-.034, .034):
        body += [
            tube([(-.440, .030), (-.476, .030), (-.476, .022)], ['steel_lt', 'black'], 8, x=x, z=z)
            for z in (.100, .168)
        ]
    body += [box((0, -.440, .134), (.170, .040, .146), 'steel', .012, 1, 'steel_lt')]
    for i, (x, z, dx, dz) in enumerate([
        (-.060, .200, 0, -1), (0, .200, 0, -1), (.060, .200, 0, -1), (-.060, .068, 0, 1), (0, .068, 0, 1),
        (.060, .068, 0, 1), (-.084, .134, 1, 0), (.084, .134, -1, 0),
    ]):
        body.append(sweep(
            [(x, -.445, z), (x, -.480, z), (x + dx*.020, -.535, z + dz*.026)], [.022, .020, .002], 'white', 5,
            (0, 0, 1) if dz else (1, 0, 0), axis=(0, -1, 0), caps=(0, 1),
        ))
    body += [
        plate(
            [(.110, .060), (.110, .140), (.300, .140), (.320, .120), (.320, -.030), (.262, -.036), (.240, .060)], 0,
            .066, 'slate', .012, 1, 'steel',
        ),
        box((0, .318, .046), (.078, .020, .150), 'water', .006, 1, 'sky'),
        grip(), guard(-.028, -.096, .052),
    ]
    return parts(body, pump('char', 'slate', 'char_dk', .128), -.490)

def thunderclap():
    """A cloud with a storm in it."""
    body = [
        ball((x, y, z), r, 'white' if k % 2 else 'cream', 8, 6)
        for k, (x, y, z, r) in enumerate([
            (0, .060, .140, .066), (0, -.010, .166, .074), (0, -.085, .146, .062), (.040, .020, .118, .054),
            (-.040, .020, .118, .054), (0, .112, .116, .046),
        ])
    ]
    body += (
        [tube(
            [(-.080, .040), (-.410, .040), (-.440, .064), (-.476, .068), (-.482, .060), (-.482, .040)],
            ['purple', 'purple', 'purple_lt', 'brass', 'black'], 12, z=.116,
        )]
        + [band(y, .020, .052, 'brass', 10, z=.116) for y in (-.340, -.380)]
    )
    bolt = [(.060, .110), (-.110, .000), (-.020, -.004), (-.070, -.096), (.110, .024), (.016, .028)]
    for s in (-1, 1):
        body.append(plate([(.010 + a*.9, .110 + b*.9) for a, b in bolt], s*.086, .018, 'yellow', .004, 1, 'honey_lt'))
    body += [
        plate(
            [
                (.110, .120), (.200, .150), (.180, .110), (.320, .130), (.260, .050), (.300, -.030), (.200, .030),
                (.100, .070),
            ],
            0, .050, 'purple', .012, 1, 'purple_lt',
        ),
        grip('purple_dk', 'purple', .052), guard(-.028, -.096, .060),
    ]
    return parts(
        body,
        [tube(
            [(-.160, .056), (-.170, .066), (-.300, .066), (-.310, .056)], ['purple_dk', 'purple', 'purple_dk'], 10,
            z=.096,
        )]
        + [tube([(y, .070), (y - .016, .070)], 'cyan', 10, z=.096) for y in (-.200, -.252)],
        -.484,
    )

def lionheart():
    """A lion's head with a mane, and the tail behind."""
    mane = lambda r, k, n=11: [
        ((r, r*k)[j]*math.cos(math.pi*(2*i + j)/n), (r, r*k)[j]*math.sin(math.pi*(2*i + j)/n))
        for i in range(n) for j in (0, 1)
    ]
    body = [
        plate(
            [(.120, .050), (.120, .134), (.080, .164), (-.090, .160), (-.100, .050)], 0, .108, 'red', .012, 1, 'orange'
        ),
        box((0, -.010, .108), (.122, .090, .050), 'brass', .010, 1, 'yellow'),
    ]
    body += [
        tube([(-.08, .035), (-.480, .035), (-.486, .026)], ['brass', 'black'], 10, x=x, z=.116) for x in (-.036, .036)
    ]
    body += (
        move(
            [
                plate(mane(.165, .76), -.395, .022, 'orange', 0, axis='y'),
                plate(mane(.130, .78), -.420, .024, 'yellow', 0, axis='y'),
            ],
            (0, 0, .122),
        )
        + [
            ball((0, -.430, .122), (.096, .040, .090), 'brass', 12, 8),
            ball((0, -.474, .166), (.026, .016, .018), 'brown_dk', 8, 5),
        ]
    )
    for s in (-1, 1):
        body += [
            ball((s*.044, -.462, .178), (.013, .010, .016), 'black', 6, 4),
            ball((s*.076, -.425, .200), (.026, .016, .030), 'brass', 8, 5),
        ]
    body += [
        plate(
            [(.100, .130), (.150, .130), (.260, .104), (.260, .010), (.150, .044), (.060, .060)], 0, .060, 'red', .012,
            1, 'orange',
        ),
        sweep(
            [(0, .250, .060), (0, .300, .050), (0, .330, .100), (0, .325, .150)], [.018, .014, .012, .012], 'brass', 6,
            (1, 0, 0), k=2,
        ),
        ball((0, .322, .176), (.026, .026, .040), 'orange', 8, 6),
    ]
    body += [grip('wine', 'red', .052), guard(-.028, -.096, .052, color='brass')]
    return parts(body, pump('red', 'orange', 'brass'), -.488)

save_grades('shotgun', {
    1: (old_boomer, 'wood', 'wood_lt'), 2: (door_knocker, 'wood', 'wood_lt'), 3: (ironmaw, 'water', 'sky'),
    4: (thunderclap, 'purple', 'purple_lt'), 5: (lionheart, 'red', 'orange'),
})
