# makes models/items/wings*.glb
"""Pairs of wings for the back. Each side is a part of its own that turns round its root. The plain name is grade 2."""
from model import *

ROOT_AT = (.045, .030, .020)
# direction in degrees above the side, length
LONG = [(84, .50), (64, .60), (45, .60), (26, .52), (6, .42), (-16, .30)]
SHORT = [(68, .31), (36, .33), (4, .24)]

def feather(angle, length, depth, color, edge, tip=None):
    """A broad blade; neighbours overlap by about a quarter."""
    t = math.radians(angle)
    along, across = V(math.cos(t), math.sin(t)), V(-math.sin(t), math.cos(t))
    start = V(.050, .010) - along*.02
    outline = lambda shape: [tuple(start + along*length*a + across*(.06 + length*.72)*w) for a, w in shape]
    parts = [plate(
        outline([(0, -.07), (.50, -.25), (.87, -.17), (1, .02), (.60, .19), (0, .07)]), depth, .022, color, .007, 1,
        edge, axis='y',
    )]
    return parts + (
        [plate(
            outline([(.70, -.12), (.86, -.12), (.945, .015), (.83, .08), (.70, .08)]), depth, .032, tip, 0, axis='y'
        )]
        if tip else []
    )

def sparrow():
    parts = [o for k, f in enumerate(LONG) for o in feather(*f, .010*k, ('white', 'water_lt')[k % 2], 'white', 'team')]
    return (
        parts + [o for k, f in enumerate(SHORT) for o in feather(*f, .070 + .004*k, 'cream', 'white')]
        + shoulder('brass', 'yellow', 'cyan')
    )

def shoulder(color, edge, stone):
    return [
        plate(
            [(0, -.12), (.050, -.10), (.105, .02), (.115, .13), (.060, .16), (.015, .06)], .010, .052, color, .010, 2,
            edge, axis='y',
        ),
        ball((.062, -.022, .035), (.020, .012, .028), stone, 6, 4),
    ]

def paper():
    """Folded from a page of a school book, tied on with string."""
    parts = [
        plate(f, .008*k, .010, c, .002, axis='y')
        for k, (f, c) in enumerate([
            ([(0, -.06), (.10, .30), (.34, .52), (.20, .12)], 'white'),
            ([(.02, -.08), (.22, .14), (.52, .40), (.40, .04)], 'cream'),
            ([(.03, -.10), (.40, .06), (.56, .10), (.30, -.16)], 'white'),
            ([(.03, -.12), (.30, -.14), (.36, -.26), (.10, -.24)], 'cream'),
        ])
    ]
    parts += [
        rod([(a, -.012, b), (c, -.012, d)], .003, 'water', 4)
        for a, b, c, d in ((.12, .24, .23, .30), (.10, .18, .25, .26), (.12, .06, .34, .20), (.14, .02, .36, .14))
    ]
    return parts + [
        box((.05, -.01, -.02), (.07, .05, .12), 'cream_dk', .006),
        rod([(.0, -.03, .02), (.10, -.035, -.04)], .008, 'rope', 5),
        rod([(.0, -.035, -.05), (.10, -.03, .01)], .008, 'rope', 5),
    ]

def falcon():
    """Long and narrow, for high speed."""
    parts = [
        o for k, f in enumerate([(76, .66), (66, .74), (55, .72), (43, .62), (29, .48), (10, .34)])
        for o in narrow(*f, .012*k, ('water', 'sky')[k % 2], 'white', 'slate')
    ]
    return (
        parts
        + [o for k, f in enumerate([(60, .34), (34, .30), (4, .22)]) for o in narrow(*f, .084 + .004*k, 'white', 'sky')]
        + shoulder('slate', 'steel', 'yellow')
    )

def narrow(angle, length, depth, color, edge, tip=None):
    t = math.radians(angle)
    along, across = V(math.cos(t), math.sin(t)), V(-math.sin(t), math.cos(t))
    start = V(.050, .010)
    at = lambda shape: [tuple(start + along*length*a + across*w) for a, w in shape]
    parts = [plate(
        at([(0, -.030), (.55, -.062), (.88, -.040), (1, .010), (.60, .046), (0, .030)]), depth, .020, color, .006, 1,
        edge, axis='y',
    )]
    return parts + (
        [plate(at([(.72, -.046), (.87, -.030), (.955, .006), (.72, .028)]), depth, .028, tip, 0, axis='y')] if tip
        else []
    )

def ember():
    """Skin between long fingers, with a glow along its edge."""
    fingers = [(82, .56), (56, .70), (28, .66), (0, .52), (-34, .34)]
    tips = [V(.05, .0) + l*V(math.cos(math.radians(a)), math.sin(math.radians(a))) for a, l in fingers]
    edge = []
    for p, q in zip(tips, tips[1:]):
        edge += [tuple(p), tuple((p + q)/2*.80 + V(.012, 0))]
    parts = [
        plate(
            [(.03, -.08)] + [tuple(V(*p)*1.035) for p in edge] + [tuple(tips[-1]*1.035)], .026, .010, 'orange', 0,
            axis='y',
        ),
        plate(
            [(.03, -.08)] + [tuple(V(*p)*.965) for p in edge] + [tuple(tips[-1]*.965)], .022, .024, 'purple', .004, 1,
            'purple_lt', axis='y',
        ),
    ]
    parts += [
        sweep(
            [(.05, .018, .0), (.020 + t[0]*.5, .014, t[1]*.5 + .030), (t[0], .018, t[1])], [.022, .017, .004], 'night',
            6, (0, 1, 0), k=2,
        ) for t in tips
    ]
    return (
        parts + [ball((t[0]*.99, .014, t[1]*.99), .020, 'orange', 6, 5) for t in tips[:4]]
        + shoulder('night', 'purple', 'orange')
    )

def phoenix():
    """Feathers of fire in three layers, and the tail's hang down."""
    parts = []
    for n, (row, color, edge) in enumerate([
        ([(86, .66), (64, .78), (40, .76), (12, .60), (-22, .42), (-64, .50)], 'red', 'orange'),
        ([(74, .50), (48, .54), (18, .42)], 'orange', 'yellow'),
        ([(56, .30)], 'yellow', 'cream'),
    ]):
        for k, (a, l) in enumerate(row):
            t = math.radians(a)
            along, across = V(math.cos(t), math.sin(t)), V(-math.sin(t), math.cos(t))
            start = V(.050, .010)
            w = .050 + .075*l
            parts.append(plate(
                [
                    tuple(start + along*l*x + across*w*y)
                    for x, y in (
                        (0, -.4), (.45, -.9), (.72, -.55), (.80, -.15), (1, .70), (.70, .62), (.42, .85), (0, .4)
                    )
                ],
                .040*n + .006*(k % 2), .020, color if n or k % 2 else 'orange', .005*(n < 2), 1,
                edge if n or k % 2 else 'yellow', axis='y',
            ))
    return parts + shoulder('brass', 'yellow', 'red')

def wing(name, side, build):
    parts = move(build(), ROOT_AT, (0, 0, .30))
    if side < 0:
        for o in parts:
            o.data.transform(Matrix.Scale(-1, 4, (1, 0, 0)))
            o.data.flip_normals()
    return held(parts, name, -.25, .2, at=(side*ROOT_AT[0], *ROOT_AT[1:]))

for grade, build in {1: paper, 2: sparrow, 3: falcon, 4: ember, 5: phoenix}.items():
    reset()
    save(f'models/items/wings{"" if grade == 2 else grade}', [wing('WingLeft', 1, build), wing('WingRight', -1, build)])
