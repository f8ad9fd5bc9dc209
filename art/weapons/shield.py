# makes models/weapons/shield*.glb
"""Shields for the left fist, each with what goes with it for the right one."""
from grades import *

# the face is flat between these lines, so that its layers keep their distance
FOLDS, DEPTH = (0, .13, .30), (0, .012, .075)

def bend(obj):
    """Bow a flat plate round the arm."""
    bm = bmesh.new()
    bm.from_mesh(obj.data)
    for x in (-FOLDS[1], 0, FOLDS[1]):
        bmesh.ops.bisect_plane(bm, geom=bm.verts[:] + bm.edges[:] + bm.faces[:], plane_co=(x, 0, 0), plane_no=(1, 0, 0))
    for v in bm.verts:
        v.co.y += np.interp(abs(v.co.x), FOLDS, DEPTH)
    bm.to_mesh(obj.data)
    bm.free()
    return obj

def back(outline, wood='wood', light='wood_lt'):
    """The side the player sees: planks inside the rim, straps across, a bar for the fist."""
    parts = (
        [bend(plate([(x*.86, z*.86) for x, z in outline], -.076, .030, wood, .010, 1, light, axis='y'))]
        + [bend(box((0, -.058, z), (w, .022, .050), 'brown', .008, 1, 'tan')) for z, w in ((.180, .40), (-.140, .36))]
    )
    return parts + [
        sweep([(0, 0, -.085), (0, 0, .085)], [.021, .021], 'char_dk', 8, (0, 1, 0)),
        rod([(0, -.066, -.095), (0, -.02, -.095), (0, 0, -.080)], .018, 'steel_dk'),
        rod([(0, -.066, .095), (0, -.02, .095), (0, 0, .080)], .018, 'steel_dk'),
    ]

def layers(outline, *looks):
    """Plates one on the other, each smaller: looks = [(size, colour, edge)...]."""
    return [
        bend(plate(
            [(x*k, z*k) for x, z in outline], -.105 - .020*i, (.052, .034, .022)[i], color, (.016, .010, .006)[i], 1,
            edge, axis='y',
        )) for i, (k, color, edge) in enumerate(looks)
    ]

def stick(length=.250, wood='wood', wrap='brown'):
    return [
        sweep(
            [(0, y, 0) for y in (.105, .100, -length)], [.020, .026, .022], wood, 8, (0, 0, 1), axis=(0, -1, 0),
            caps=(2, 0),
        ),
        sweep([(0, .060, 0), (0, -.055, 0)], [.030, .030], wrap, 8, (0, 0, 1), axis=(0, -1, 0), caps=(2, 2)),
    ]

BULWARK = [
    (-.270, .300), (-.140, .330), (0, .372), (.140, .330), (.270, .300), (.285, .060), (.235, -.130), (.130, -.280),
    (0, -.372), (-.130, -.280), (-.235, -.130), (-.285, .060),
]

def bulwark():
    bolt = [(.085, .200), (-.120, -.020), (-.020, -.020), (-.080, -.210), (.120, .040), (.020, .040)]
    parts = (
        layers(BULWARK, (1, 'brass', 'yellow'), (.84, 'mint', 'mint_lt'), (.62, 'mint_dk', 'mint'))
        + [bend(plate([(x*.92, z*.92) for x, z in bolt], -.166, .034, 'yellow', .008, 1, 'cream', axis='y'))]
    )
    return (
        parts
        + [
            bend(ball((x, -.136, z), (.024, .020, .024), 'white', 6, 4))
            for x, z in ((-.215, .235), (.215, .235), (-.225, .02), (.225, .02), (0, -.300), (0, .302))
        ]
        + back(BULWARK)
    )

def hammer():
    return stick() + [
        box((0, -.295, 0), (.105, .115, .180), 'steel', .022, 2, 'steel_lt'),
        box((0, -.295, .098), (.125, .135, .040), 'brass', .012, 1, 'yellow'),
        box((0, -.295, -.098), (.125, .135, .040), 'brass', .012, 1, 'yellow'),
    ]

ROUND = [(.290*math.cos(a), .290*math.sin(a)) for a in (np.arange(18) + .5)*math.pi/9]

def pan_lid():
    """Somebody's soup is getting cold."""
    parts = (
        layers(ROUND, (1, 'steel', 'steel_lt'), (.86, 'steel_dk', 'steel'), (.50, 'steel', 'steel_lt'))
        + [sweep(
            [(0, y, 0) for y in (-.130, -.160, -.170, -.205, -.214)], [.030, .026, .052, .056, .040],
            ['steel_dk', 'char_dk', 'char_dk', 'char_dk'], 10, (0, 0, 1), axis=(0, -1, 0), caps=(0, 2),
        )]
    )
    return parts + [bend(box((.150, -.150, .130), (.090, .012, .060), 'rope', .004, rot=(0, .6, 0)))] + back(ROUND)

def spoon():
    """A wooden one, for stirring."""
    return stick(.300) + [
        ball((0, -.340, 0), (.034, .078, .062), 'wood', 10, 8),
        ball((.018, -.342, 0), (.024, .060, .046), 'wood_dk', 8, 6),
    ]

TOWER = [
    (-.240, .290), (-.240, .372), (-.130, .372), (-.130, .300), (-.060, .300), (-.060, .372), (.060, .372),
    (.060, .300), (.130, .300), (.130, .372), (.240, .372), (.240, -.330), (.150, -.372), (-.150, -.372),
    (-.240, -.330),
]

def tower():
    """A piece of a wall."""
    wall = [(-.240, .290), (.240, .290), (.240, -.330), (.150, -.372), (-.150, -.372), (-.240, -.330)]
    parts = [
        bend(plate(TOWER, -.105, .052, 'slate', .012, 1, 'steel', axis='y')),
        bend(plate([(x*.84, z*.86) for x, z in wall], -.128, .034, 'water', .010, 1, 'sky', axis='y')),
    ]
    parts += (
        [
            bend(box((x, -.148, z), (w, .016, .070), 'sky', .004, 1, 'white'))
            for x, z, w in ((-.130, .190, .110), (.110, .080, .130), (-.100, -.100, .130), (.120, -.220, .110))
        ]
        + [plate(
            [(-.046, -.060), (-.046, .060), (0, .110), (.046, .060), (.046, -.060)], -.158, .026, 'night', .004, 1,
            'slate', axis='y',
        )]
    )
    return parts + back(wall)

def mallet():
    return stick(wood='slate', wrap='water') + [
        box((0, -.300, 0), (.120, .130, .240), 'steel', .018, 1, 'steel_lt'),
        box((0, -.300, 0), (.136, .146, .060), 'water', .010, 1, 'sky'),
    ]

RAMPART = [(r*math.sin(a), r*1.12*math.cos(a)) for i in range(12) for a, r in [(math.pi*i/6, (.330, .235)[i % 2])]]

def rampart():
    """Nobody comes near."""
    core = [(.235*math.sin(a), .262*math.cos(a)) for a in np.arange(12)*math.pi/6 + math.pi/12]
    parts = [
        bend(plate(RAMPART, -.100, .040, 'brass', .008, 1, 'yellow', axis='y')),
        bend(plate(core, -.124, .046, 'purple', .014, 1, 'purple_lt', axis='y')),
        bend(plate([(x*.68, z*.68) for x, z in core], -.146, .026, 'purple_dk', .006, 1, 'purple', axis='y')),
    ]
    parts += (
        [sweep(
            [(0, y, 0) for y in (-.150, -.190, -.280)], [.080, .064, .004], ['brass', 'yellow'], 8, (0, 0, 1),
            axis=(0, -1, 0), caps=(0, 1),
        )]
        + [
            bend(sweep(
                [(x, -.140, z), (x, -.205, z)], [.026, .003], 'cream', 6, (0, 0, 1), axis=(0, -1, 0), caps=(0, 1)
            )) for x, z in [(.165*math.sin(a), .185*math.cos(a)) for a in np.arange(6)*math.pi/3 + math.pi/6]
        ]
    )
    return parts + back(core, 'night', 'night_lt')

def morning_star():
    parts = stick(wood='night', wrap='purple') + [ball((0, -.310, 0), .074, 'purple', 10, 8)]
    for d in [
        (0, -1, 0), (1, 0, 0), (-1, 0, 0), (0, 0, 1), (0, 0, -1), (.7, -.5, .5), (-.7, -.5, .5), (.7, -.5, -.5),
        (-.7, -.5, -.5),
    ]:
        d = V(*d)/np.linalg.norm(d)
        o = V(0, -.310, 0)
        parts.append(sweep(
            [o + d*.062, o + d*.130], [.026, .002], 'brass', 5, (0, 1, 0) if abs(d[1]) < .9 else (1, 0, 0), caps=(0, 1)
        ))
    return parts

CITADEL = [
    (-.285, .230), (-.235, .330), (-.185, .230), (-.185, .170), (-.095, .170), (-.095, .270), (0, .395), (.095, .270),
    (.095, .170), (.185, .170), (.185, .230), (.235, .330), (.285, .230), (.285, -.140), (.170, -.300), (0, -.372),
    (-.170, -.300), (-.285, -.140),
]

def citadel():
    """A castle with three towers and its gate shut."""
    parts = [
        bend(plate(CITADEL, -.105, .052, 'brass', .012, 1, 'yellow', axis='y')),
        bend(plate(
            [(-.240, .130), (.240, .130), (.240, -.120), (.145, -.250), (0, -.312), (-.145, -.250), (-.240, -.120)],
            -.128, .034, 'white', .010, 1, 'cream', axis='y',
        )),
    ]
    parts += [
        bend(plate([(x - w, z), (x, z + h), (x + w, z)], -.134, .034, 'red', .006, 1, 'orange', axis='y'))
        for x, z, w, h in ((-.235, .226, .062, .120), (.235, .226, .062, .120), (0, .266, .112, .150))
    ]
    parts += [
        plate(
            [(-.090, -.180), (-.090, .020), (-.050, .076), (0, .094), (.050, .076), (.090, .020), (.090, -.180)], -.150,
            .030, 'brown', .008, 1, 'wood', axis='y',
        ),
        box((0, -.168, -.050), (.190, .014, .024), 'brass', .003),
        box((0, -.168, -.130), (.190, .014, .024), 'brass', .003),
        ball((0, -.172, -.090), .022, 'yellow', 8, 5),
    ]
    parts += [
        bend(box((x, -.140, z), (.034, .020, .060), 'sea', .004))
        for x, z in ((-.235, .180), (.235, .180), (0, .220), (-.160, .050), (.160, .050))
    ]
    return parts + back(
        [(-.270, .180), (.270, .180), (.270, -.140), (.160, -.290), (0, -.360), (-.160, -.290), (-.270, -.140)], 'wine',
        'red',
    )

def sceptre():
    parts = (
        stick(wood='brass', wrap='red') + [box((0, -.300, 0), (.110, .120, .130), 'white', .012, 1, 'cream')]
        + [box((0, -.376, s*.044), (.100, .036, .034), 'white', .005) for s in (-1, 1)]
        + [box((0, -.250, 0), (.126, .030, .150), 'brass', .006, 1, 'yellow')]
    )
    return parts + [
        sweep([(0, -.300, s*.064), (0, -.300, s*.130)], [.040, .003], 'red', 6, (0, 1, 0), caps=(0, 1)) for s in (-1, 1)
    ]

def pair(front, weapon):
    return lambda: [held(front(), 'Shield', -.35, .3), held(move(weapon(), rot=UPRIGHT), 'Stick', -.2, .3)]

save_grades('shield', {
    1: (pair(pan_lid, spoon), 'steel', 'steel_dk'),
    2: (pair(bulwark, hammer), 'mint', 'mint_lt', 'mint_dk'),
    3: (pair(tower, mallet), 'water'),
    4: (pair(rampart, morning_star), 'purple', 'purple_lt', 'purple_dk'),
    5: (pair(citadel, sceptre), 'white', 'cream'),
})
