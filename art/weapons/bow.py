# makes models/weapons/bow*.glb
# makes models/projectiles/arrow.glb
"""Bows, held in the left fist: the arrow flies along -y, the limbs stand along z.
Each half of the string is one unit long along its own -y and is stretched from its tip to the `String` node."""
from grades import *

TIP, REST = .455, .112      # height of the string's ends and how far behind the fist it rests

def below(parts):
    """The same parts upside down."""
    out = []
    for o in parts:
        c = o.copy()
        c.data = o.data.copy()
        bpy.context.collection.objects.link(c)
        c.data.transform(Matrix.Scale(-1, 4, (0, 0, 1)))
        c.data.flip_normals()
        out.append(c)
    return out

def hunter():
    """Wood with light blades."""
    return [
        plate(
            [
                (-.026, .062), (-.050, .120), (-.046, .200), (-.006, .290), (.062, .370), (.100, .440), (.098, .486),
                (.128, .440), (.112, .372), (.056, .290), (.014, .205), (.006, .130), (.022, .062),
            ],
            0, .034, 'wood', .009, 1, 'wood_lt',
        ),
        plate(
            [
                (-.034, .078), (-.076, .135), (-.080, .215), (-.040, .300), (.030, .372), (.014, .300), (-.016, .215),
                (-.014, .140), (.010, .078),
            ],
            0, .056, 'mint', .010, 2, 'mint_lt',
        ),
        plate(
            [(-.060, .150), (-.118, .232), (-.112, .300), (-.064, .372), (-.070, .300), (-.040, .235)], 0, .026,
            'yellow', .008, 1, 'cream',
        ),
        plate([(.034, .352), (.062, .390), (.128, .372), (.108, .330)], 0, .052, 'yellow', .008, 1, 'cream'),
    ] + bolts()

def practice_bow():
    """A bent stick."""
    parts = [sweep(
        [(0, -.004, .060), (0, -.030, .170), (0, -.010, .300), (0, .060, .400), (0, .112, .470)],
        [.021, .020, .017, .014, .011], 'wood', 7, (1, 0, 0), k=2,
    )]
    return (
        parts
        + [
            sweep([(0, y, z - .014), (0, y, z + .014)], [.024, .024], 'rope', 8, (1, 0, 0), caps=(2, 2))
            for y, z in ((-.022, .120), (-.020, .260))
        ]
        + [ball((0, .114, .470), .016, 'red', 7, 5)]
    )

def windsong():
    """A harp that hums in the wind."""
    parts = [sweep(
        [
            (0, -.010, .060), (0, -.070, .140), (0, -.090, .240), (0, -.040, .340), (0, .050, .400), (0, .112, .456),
            (0, .090, .520), (0, .030, .520), (0, .020, .474), (0, .052, .462),
        ],
        [
            (.022, .030), (.020, .036), (.018, .034), (.016, .028), (.014, .022), (.013, .019), (.012, .017),
            (.011, .015), (.010, .012), (.007, .008),
        ],
        'water', 7, (1, 0, 0), k=2,
    )]
    parts += (
        [sweep([(0, .004, .080), (0, .010, .190), (0, -.034, .334)], [.012, .012, .010], 'white', 6, (1, 0, 0), k=2)]
        + [
            sweep(
                [(0, -.084 + .008*i, .160 + .050*i), (0, .008 - .010*i, .140 + .050*i)], [.004, .004], 'cream', 4,
                (1, 0, 0), caps=(0, 0),
            ) for i in range(4)
        ]
    )
    return parts + [plate(
        [(-.060, .120), (-.150, .190), (-.130, .250), (-.084, .270)], 0, .016, 'sky', .004, 1, 'white'
    )]

def falcon():
    """Two wings, spread."""
    parts = [plate(
        [
            (.020, .060), (-.040, .070), (-.070, .160), (-.050, .260), (.020, .360), (.098, .470), (.124, .452),
            (.080, .350), (.030, .250), (.010, .160),
        ],
        0, .040, 'purple', .010, 1, 'purple_lt',
    )]
    for k, (z, l, a) in enumerate(((.130, .130, .30), (.190, .165, .55), (.255, .175, .80), (.325, .160, 1.05))):
        d, n = V(-math.cos(a), math.sin(a)), V(math.sin(a), math.cos(a))
        o = V(-.040 + .016*k*k, z)
        parts.append(plate(
            [
                tuple(o + d*x*l + n*w)
                for x, w in ((0, -.020), (.55, -.030), (.90, -.020), (1, .004), (.6, .028), (0, .024))
            ],
            0, .020 + .004*(k % 2), ('white', 'purple_lt')[k % 2], .004, 1, 'cream',
        ))
    return parts + [plate(
        [(-.030, .056), (-.086, .080), (-.060, .130), (-.010, .120)], 0, .060, 'brass', .009, 1, 'yellow'
    )]

def sunstring():
    """Half a sun before the fist, flames above and below."""
    parts = [
        plate(
            [
                (.020, .060), (-.060, .070), (-.110, .180), (-.090, .260), (-.130, .350), (-.040, .330), (.010, .380),
                (.000, .470), (.070, .430), (.104, .486), (.126, .450), (.110, .370), (.050, .290), (.014, .190),
            ],
            0, .040, 'brass', .010, 1, 'yellow',
        ),
        plate(
            [
                (-.010, .080), (-.056, .100), (-.080, .190), (-.060, .280), (.020, .320), (.060, .360), (.030, .290),
                (-.004, .190),
            ],
            0, .056, 'red', .007, 1, 'orange',
        ),
    ]
    for a in (12, 42, 72):
        t = math.radians(a)
        d, n = V(-math.cos(t), math.sin(t)), V(math.sin(t), math.cos(t))
        parts.append(plate(
            [tuple(V(-.020, 0) + d*r + n*w) for r, w in ((.062, -.030), (.205, 0), (.062, .030))], 0, .026, 'orange',
            .004, 1, 'yellow',
        ))
    return parts

def handle(wood='brown', dark='brown_dk', ends='yellow'):
    parts = [sweep(
        [(0, -.010, -.082), (0, -.010, -.080), (0, -.004, -.04), (0, -.004, .04), (0, -.010, .080), (0, -.010, .082)],
        [(.022, .026), (.029, .034), (.025, .028), (.025, .028), (.029, .034), (.022, .026)],
        [ends, wood, wood, wood, ends], 10, (0, 1, 0), 2.4, caps=(0, 0),
    )]
    return parts + [
        sweep(
            [(0, -.004, z - .007), (0, -.004, z), (0, -.004, z + .007)], [(.025, .028), (.029, .032), (.025, .028)],
            dark, 8, (0, 1, 0), 2.4, caps=(0, 0),
        ) for z in (-.030, -.010, .010, .030)
    ]

def bolts(z=.172):
    parts = []
    for x in (-1, 1):
        parts += [
            sweep(
                [(0, -.045, z), (x*.030, -.045, z), (x*.036, -.045, z)], [.026, .026, .021], 'yellow', 8, (0, 0, 1),
                axis=(x, 0, 0), caps=(0, 2),
            ),
            ball((x*.034, -.045, z), (.012, .016, .016), 'cyan', 6, 4),
        ]
    return parts

def bow(upper, *colours):
    parts = upper()
    parts += below(parts)
    return held(parts + handle(*colours), 'Bow', -.45, .3)

def half_string(name, side):
    o = held([rod([(0, 0, 0), (0, -1, 0)], .0042, 'cream', 5, up=(0, 0, 1))], name)
    o.matrix_world = (
        Matrix.Translation((0, REST, side*TIP)) @ Matrix.Rotation(side*math.pi/2, 4, 'X')
        @ Matrix.Diagonal((1, TIP, 1, 1))
    )
    return o

def arrow(name='Arrow'):
    """Origin at the nock."""
    A = [
        sweep([(0, 0, 0), (0, -.40, 0)], [.0085, .0085], 'wood_lt', 6, (0, 0, 1), caps=(2, 0)),
        sweep(
            [(0, -.385, 0), (0, -.395, 0), (0, -.47, 0)], [(.012, .010), (.030, .014), (.002, .002)], 'cyan', 6,
            (0, 0, 1), caps=(2, 0),
        ),
    ]
    for i in range(3):
        A += move(
            [plate([(-.015, .006), (.012, .036), (-.060, .036), (-.095, .006)], 0, .006, 'orange', 0)],
            rot=(0, i*2*math.pi/3, 0),
        )
    return held(A, name, -.03, .02)

def strung(upper, *colours):
    def build():
        nocked = arrow()
        nocked.location = (0, REST, .045)
        return [
            bow(upper, *colours), half_string('StringUpper', 1), half_string('StringLower', -1), nocked,
            marker('String', (0, REST, 0)), marker('Muzzle', (0, -.36, .045)),
        ]
    return build

save_grades('bow', {
    1: (strung(practice_bow, 'rope', 'tan', 'rope'), 'wood'),
    2: (strung(hunter), 'mint', 'mint_lt'),
    3: (strung(windsong, 'slate', 'char', 'white'), 'water'),
    4: (strung(falcon, 'night', 'night_lt', 'brass'), 'purple', 'purple_lt'),
    5: (strung(sunstring, 'wine', 'red', 'yellow'), 'brass', 'yellow'),
})
reset()
save('models/projectiles/arrow', [arrow(), marker('Trail', (0, 0, 0), (0, 1, 0))])
