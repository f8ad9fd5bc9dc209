"""Bodies: the shapes that all outfits share, and what only some wear. Left sides are made and mirrored."""
from kit import *
import rig as R

HIPS, SPINE, CHEST = {'hips': 1}, {'spine': 1}, {'chest': 1}
SHIN, FOOT, UPPER, FORE = {'shin.L': 1}, {'foot.L': 1}, {'upper_arm.L': 1}, {'forearm.L': 1}
SHOULDER = V(.15, 0, .795)

def on_arm(d):
    return SHOULDER + R.ARM * d

def both(objs):
    return objs + mirror(objs)

def right(objs):
    """Only on its right side."""
    out = mirror(objs)
    for o in objs:
        bpy.data.objects.remove(o)
    return out

def pants(color='char'):
    return [sweep(
        [(0, .004, .335), (0, .004, .39), (0, .002, .46), (0, 0, .50)],
        [(.085, .075), (.146, .112), (.150, .118), (.146, .114)],
        color, 12, n=2.3, w=[HIPS]*4, caps=(1, 0),
    )]

def belt(color='brown', buckle='brass', pouches=True):
    parts = [
        sweep(
            [(0, 0, .487), (0, 0, .488), (0, 0, .528), (0, 0, .529)],
            [(.148, .116), (.160, .128), (.160, .128), (.148, .116)],
            color, 16, n=2.4, bone='hips', caps=(0, 0),
        ),
        box((0, -.130, .508), (.062, .022, .050), buckle, .008, 1, bone='hips'),
    ]
    for x, y, r in ((.155, .020, -1.6), (-.155, .020, 1.6)) if pouches else ():
        parts += [
            box((x, y, .478), (.075, .050, .082), 'tan', .012, 1, rot=(0, 0, r), bone='hips'),
            box((x*1.02, y*1.02, .508), (.082, .058, .030), color, .010, 1, rot=(0, 0, r), bone='hips'),
        ]
    return parts

def legs(colors='char', wide=1.0):
    """wide: loose trousers"""
    return both([sweep(
        [(.080, 0, .43), (.088, -.004, .34), (.096, -.012, .26), (.102, -.004, .205), (.102, 0, .165)],
        [(.074, .088), (.083*wide, .090*wide), (.074*wide, .080*wide), (.077*wide, .081*wide), (.062, .066)],
        colors, 10, n=2.3, caps=(0, 0),
        w=[{'hips': .5, 'thigh.L': .5}, {'hips': .1, 'thigh.L': .9}, {'thigh.L': .5, 'shin.L': .5}, SHIN, SHIN],
    )])

def knees(color='slate', size=1.0):
    pad = ball(
        (.098, -.078, .262), (.052*size, .030*size, .056*size), color, 10, 7,
        fn=lambda v: v * (abs(v[0])**3 + abs(v[1])**3 + abs(v[2])**3) ** (-1/3), cut=lambda p: p[1] > -.070,
    )
    n = range(len(pad.data.vertices))
    pad.vertex_groups.new(name='shin.L').add(n, .6, 'REPLACE')
    pad.vertex_groups.new(name='thigh.L').add(n, .4, 'REPLACE')
    return both([pad])

def boots(shaft='brown', toe='tan', sole='cream', heel='brown_dk', cuff='orange', high=True):
    cap = lambda a: toe if math.sin(a) < -.55 else shaft
    round_toe = lambda a, t: 1 + .10 * max(0, -math.sin(a)) * (1 - t)
    path = [
        (.108, -.045, 0), (.108, -.045, .040), (.108, -.045, .041), (.108, -.045, .085), (.106, -.026, .120),
        (.103, .002, .145), (.102, .004, .172),
    ]
    size = [(.078, .130), (.081, .134), (.074, .126), (.072, .120), (.064, .094), (.062, .072), (.068, .076)]
    w = [FOOT]*4 + [{'foot.L': .7, 'shin.L': .3}, SHIN, SHIN]
    if high:
        path += [(.102, .004, .174), (.102, .004, .206), (.102, .004, .210)]
        size += [(.087, .093), (.087, .093), (.070, .076)]
        w += [SHIN]*3
    return both([sweep(
        path, size, [sole, heel, cap, cap, shaft, shaft] + [cuff]*3*high, 12, n=2.6, w=w, caps=(2, 2), shape=round_toe
    )])

def sleeves(color='team', band='team_dk', cuff='cream', size=1.0, cuff_size=1.0):
    """The round end at the joint keeps its volume in any rotation."""
    r = [.036, .064*size, .079*size, .074*size, .066*size, .072*size, .070, .080*cuff_size, .080*cuff_size, .05]
    return both([sweep(
        [on_arm(d) for d in (-.062, -.040, .005, .08, .148, .195, .222, .224, .262, .264)], r,
        [color]*5 + [band] + [cuff]*3, 10, (0, 1, 0), 2.1, caps=(1, 2),
        w=[UPPER]*4 + [{'upper_arm.L': .5, 'forearm.L': .5}] + [FORE]*5,
    )])

def fists(glove='brown', fingers='skin', k=1.32):
    """Gloved hand closed round a grip: one shape holds every weapon."""
    # a = along the arm, f = thumb side, inn = palm side
    a, f, inn = R.ARM, V(0, -1, 0), R.PALM
    parts = []
    w = -a * .035
    parts.append(sweep(
        [w - a*.022, w, w + a*.035 - inn*.012, w + a*.062 - inn*.012],
        [(.034, .034), (.046, .040), (.054, .038), (.046, .026)], glove, 10, tuple(inn), 2.6, bone='hand.L',
    ))
    for i in range(4):   # fingers curl from the knuckles to the palm
        q = a * (.036 if i in (1, 2) else .030) + f * (.036 - i * .024)
        r = .0155
        parts.append(sweep(
            [q - inn*.016, q + a*.014 + inn*.010, q + a*.004 + inn*.036, q - a*.022 + inn*.036], [r, r*1.05, r, r*.85],
            [glove, fingers, fingers], 6, tuple(f), caps=(0, 1), bone='hand.L',
        ))
    t = f * .040 - a * .012
    parts.append(sweep(
        [t - a*.02 - f*.01, t + f*.012 + inn*.012, t + a*.018 + f*.012 + inn*.030], [.018, .019, .014],
        [glove, fingers], 6, tuple(inn), bone='hand.L',
    ))
    return both(move(parts, tuple(R.GRIP), scale=k))

def torso(color='team', hem='team_dk', waist=1.0, bust=0):
    """From the belt to the throat; waist < 1 is slimmer there."""
    k = waist
    parts = sweep(
        [
            (0, 0, .515), (0, 0, .517), (0, 0, .555), (0, 0, .558), (0, -.004, .62), (0, -.006 - bust, .70),
            (0, 0, .79), (0, .004, .85), (0, .006, .88),
        ],
        [
            (.13, .10), (.166, .134), (.168, .136), (.180*k, .146*k), (.186*k, .152*k), (.190, .150 + bust),
            (.176, .132), (.12, .10), (.07, .07),
        ],
        [hem]*3 + [color]*5, 18, n=2.5, caps=(0, 0),
        w=[
            HIPS, {'hips': .8, 'spine': .2}, {'hips': .5, 'spine': .5}, {'hips': .5, 'spine': .5},
            {'spine': .8, 'chest': .2}, {'spine': .15, 'chest': .85}, CHEST, CHEST, {'chest': .6, 'neck': .4},
        ],
    )
    return parts

def around_chest(bv, path, size, color, seg=4, weights=True, up=None):
    """A strap laid round the body in the plane through e and the viewer; path gives its angles."""
    e = V(.25, 0, -.27)
    e /= np.linalg.norm(e)
    c = V(0, 0, .695)
    loop = []
    nor = []
    for f in path:
        d = e * math.cos(f) + V(0, -1, 0) * math.sin(f)
        h = bv.ray_cast(Vector(c + d), Vector(-d))
        loop.append(V(*h[0]) + d * .004)
        nor.append(V(*h[1]))
    q = [np.clip((p[2] - .58) / .08, 0, 1) for p in loop]
    return (
        sweep(loop, [size]*len(loop), color, seg, nor, 4, caps=(0, 0), w=[{'chest': x, 'spine': 1-x} for x in q]), loop,
        nor, np.cross(e, V(0, -1, 0)),
    )

def bandolier(bv, strap='brown', shell=('brass', 'orange', 'cream')):
    """A cross strap with five fat rounds."""
    o, *_ = around_chest(bv, np.linspace(0, 2*math.pi, 17), (.027, .012), strap)
    parts = [o]
    a, loop, nor, side = around_chest(bv, np.linspace(.70, 2.35, 5), (.01, .01), strap)
    bpy.data.objects.remove(a)
    for p, n in zip(loop, nor):
        p = p + n * .020
        q = side * .036
        parts.append(sweep(
            [p - q, p - q*.5, p + q*.45, p + q*1.15], [.0215, .020, .0195, .007], list(shell), 6, (0, 1, 0),
            caps=(2, 1), bone='chest',
        ))
    return parts

def zip_line(bv, color='cream'):
    o = ribbon(bv, [(0, .80), (0, .70), (0, .62), (0, .562)], [.009]*4, color, .004, 1, 'spine')
    o.vertex_groups.new(name='chest').add([0, 1, 4, 5], 1, 'REPLACE')
    o.vertex_groups['spine'].remove([0, 1, 4, 5])
    return [o]

BOLT = ((.012, .045), (-.030, -.006), (-.004, -.006), (-.014, -.045), (.030, .008), (.004, .008))

def badge(bv, shape=BOLT, color='yellow', at=(.108, .742), k=.9):
    return [decal(bv, [(at[0] + a*k, at[1] + b*k) for a, b in shape], color, .004, 1, 'chest', center=at)]

def collar(color='cream', thick=1.0, gap=.20):
    """Fleece, open at the throat."""
    ring = [
        (.128*math.sin(t), .010 - .118*math.cos(t), .872 - .030*math.cos(t)*(1 if math.cos(t) > 0 else .3))
        for t in np.linspace(gap, 2*math.pi - gap, 13)
    ]
    return [sweep(
        ring, [.022*thick, .043*thick] + [.047*thick]*9 + [.043*thick, .022*thick], color, 8, (0, 0, 1), bone='chest'
    )]

def shoulder_guard(color='orange', rim='cream', size=1.0):
    q, a = on_arm(.035), R.ARM
    r = [.040, .072, .092, .096, .102, .101, .085]
    return sweep(
        [q + a*d for d in (-.072, -.055, -.015, .035, .037, .056, .058)], [x*size for x in r], [color]*3 + [rim]*3, 12,
        (0, 1, 0), 2.3, caps=(1, 0), bone='upper_arm.L',
    )

def thigh_pouch(strap='brown', bag='tan', lid='orange'):
    """On its right leg."""
    return [
        sweep(
            [(-.087, -.003, .352), (-.087, -.003, .353), (-.090, -.004, .325), (-.090, -.004, .324)],
            [(.080, .086), (.087, .094), (.086, .093), (.078, .084)],
            strap, 9, n=2.3, caps=(0, 0), bone='thigh.R',
        ),
        box((-.176, -.004, .335), (.036, .078, .078), bag, .010, 1, bone='thigh.R', rot=(0, .06, 0)),
        box((-.180, -.004, .362), (.040, .086, .028), lid, .008, 1, bone='thigh.R', rot=(0, .06, 0)),
    ]

# ------------------------------------------------------------------ the guardian's armour
def pauldrons(color='plate', rim='brass', under='team'):
    """Two round plates over each shoulder."""
    c, a, out = V(.198, 0, .772), R.ARM, V(.56, 0, .83)
    ride = {'shoulder.L': .45, 'upper_arm.L': .55}
    r = [(.034, .036), (.078, .084), (.112, .120), (.124, .134), (.134, .144), (.132, .142), (.10, .11)]
    top = sweep(
        [c + out*h for h in (.098, .082, .046, .000, -.002, -.024, -.026)], r, [color]*3 + [rim]*3, 12, (0, 1, 0), 2.4,
        caps=(1, 0), w=[ride]*7, axis=tuple(-out),
    )
    low = sweep(
        [on_arm(d) for d in (.040, .075, .112, .114)], [.080, .096, .096, .070], under, 10, (0, 1, 0), 2.3, caps=(0, 0),
        bone='upper_arm.L',
    )
    return both([top, low])

def breastplate(color='plate', rim='brass', stone='cyan'):
    """A bent shield over the chest with a round stone."""
    parts = [sweep(
        [(0, 0, .585), (0, 0, .588), (0, -.004, .612), (0, -.010, .70), (0, -.004, .790), (0, 0, .828), (0, 0, .832)],
        [(.170, .140), (.192, .166), (.196, .172), (.206, .186), (.190, .160), (.150, .128), (.12, .10)],
        [rim, rim] + [color]*3 + [rim], 16, n=2.6, caps=(0, 0),
        w=[{'spine': .6, 'chest': .4}]*3 + [{'spine': .1, 'chest': .9}] + [CHEST]*3,
    )]
    bv = tree_of(parts)
    y = bv.ray_cast(Vector((0, -2, .725)), Vector((0, 1, 0)))[0].y
    d = V(0, -1, 0)
    parts += [
        sweep(
            [V(0, y, .725) - d*.02, V(0, y, .725) + d*.014, V(0, y, .725) + d*.020], [.056, .054, .042], rim, 10,
            (0, 0, 1), axis=d, caps=(0, 2), bone='chest',
        ),
        sweep(
            [V(0, y, .725) + d*.018, V(0, y, .725) + d*.028, V(0, y, .725) + d*.038], [.036, .032, .014], stone, 8,
            (0, 0, 1), axis=d, caps=(0, 2), bone='chest',
        ),
    ]
    for s in (1, -1):
        parts.append(ribbon(
            bv, [(s*.060, .735), (s*.105, .752), (s*.150, .800)], [.007, .011, .003], rim, .005, 2, 'chest'
        ))
    return parts

def gauntlets(color='plate', rim='brass'):
    return both([sweep(
        [on_arm(d) for d in (.176, .178, .215, .272, .274, .296, .297)], [.070, .090, .084, .090, .100, .100, .06],
        [color]*3 + [rim]*3, 10, (0, 1, 0), 2.5, caps=(0, 2), w=[FORE]*7,
    )])

def greaves(color='plate', rim='brass'):
    """Shin plates with a round knee."""
    o = sweep(
        [(.103, -.006, .138), (.103, -.004, .140), (.103, -.004, .205), (.102, -.006, .232), (.102, -.006, .234)],
        [(.06, .06), (.098, .106), (.096, .103), (.098, .105), (.07, .07)],
        [rim, color, rim, rim], 10, n=2.6, caps=(0, 0), w=[SHIN]*5,
    )
    return both([o]) + knees(color, 1.25)

def tabard(color='team', rim='brass', mark='cream'):
    """Cloth before the thighs and, longer, behind."""
    parts = []
    for y, back in ((-1, 0), (1, 1)):
        low = .255 if back else .300
        verts, faces, cs = [], [], []
        rows = (
            (.500, .090, .130),
            (.42, .100, .142),
            (low + .05, .112, .150),
            (low + .028, .112, .152),
            (low - .025*(not back), .085, .152),
        )
        w = []
        for z, x, d in rows:
            for s in (-1, 0, 1):
                verts.append((s*x, y*(d + (.012 if s == 0 else 0)), z - (.022 if s == 0 and z == rows[-1][0] else 0)))
                w.append(
                    {'hips': 1} if z > .45
                    else {'hips': .5, 'thigh.L': .25*(1+s), 'thigh.R': .25*(1-s)} if not back
                    else {'hips': .7, 'thigh.L': .15*(1+s), 'thigh.R': .15*(1-s)}
                )
        for r in range(len(rows) - 1):
            for s in range(2):
                a = r*3 + s
                faces.append((a, a+1, a+4, a+3) if y > 0 else (a+3, a+4, a+1, a))
                cs.append(rim if r >= 2 else color)
        obj = make(verts, faces, cs, w)
        m = obj.modifiers.new('t', 'SOLIDIFY')
        m.thickness = .014
        m.offset = 0
        parts.append(obj)
    return parts

# ------------------------------------------------------------------ the assassin's cloth
def scarf(color='team', dark='team_dk', ends=True):
    """Thick round the neck, two ends that blow behind."""
    ring = [
        (.135*math.sin(t), .006 - .130*math.cos(t), .880 - .022*math.cos(t))
        for t in np.linspace(math.pi, 3*math.pi, 13)
    ]
    low = [
        (.150*math.sin(t), .004 - .150*math.cos(t), .842 - .026*math.cos(t))
        for t in np.linspace(math.pi, 3*math.pi, 13)
    ]
    parts = [
        sweep(ring, [(.044, .046)]*13, color, 7, (0, 0, 1), 2.2, bone='chest', caps=(0, 0)),
        sweep(low, [(.036, .036)]*13, dark, 7, (0, 0, 1), 2.2, bone='chest', caps=(0, 0)),
    ]
    for x, dx, c, cut in ((.045, .05, color, 1.0), (-.035, -.045, dark, .82)) if ends else ():
        path = [
            (x, .14, .850),
            (x + dx*.5, .185, .78),
            (x + dx, .200, .66),
            (x + dx*1.4, .225, .54*1/cut*cut + (1-cut)*.25),
            (x + dx*1.9, .262, .40 + (1-cut)*.6),
        ]
        parts.append(sweep(
            path,
            [(.036, .016), (.046, .016), (.054, .013), (.062, .011), (.070, .004)],
            c, 6, (0, 1, 0), 3, 2,
            w=[CHEST, {'chest': .4, 'tail_1': .6}, {'tail_1': 1}, {'tail_1': .4, 'tail_2': .6}, {'tail_2': 1}],
            caps=(0, 1),
        ))
    return parts

def wraps(color='wrap', where=(.186, .212, .238, .262)):
    """Strips of cloth round the forearms and shins."""
    parts = [
        sweep(
            [on_arm(d - .013), on_arm(d - .011), on_arm(d + .011), on_arm(d + .013)],
            [.060, .080 - i*.002, .079 - i*.002, .060], color, 9, (.18*(-1)**i, 1, .1), 2.2, caps=(0, 0), w=[FORE]*4,
        ) for i, d in enumerate(where)
    ]
    parts += [
        sweep(
            [(.103, 0, z - .014), (.103, 0, z - .012), (.103, .004*(-1)**i, z + .012), (.103, 0, z + .014)],
            [(.064, .068), (.093, .098), (.095, .100), (.066, .07)],
            color, 9, n=2.3, caps=(0, 0), w=[SHIN]*4,
        ) for i, z in enumerate((.150, .178, .206))
    ]
    return both(parts)

def sash(color='team', dark='team_dk'):
    """A wide cloth belt, knotted at its left."""
    parts = [
        sweep(
            [(0, 0, .472), (0, 0, .474), (0, 0, .535), (0, 0, .537)],
            [(.146, .114), (.172, .142), (.177, .147), (.150, .118)],
            color, 16, n=2.4, bone='hips', caps=(0, 0),
        ),
        ball((.115, -.112, .505), (.036, .030, .034), dark, 8, 6, 'hips'),
    ]
    for dx, l in ((.035, .17), (-.012, .13)):
        parts.append(sweep(
            [(.115, -.118, .50), (.115 + dx*.6, -.130, .50 - l*.5), (.115 + dx, -.128, .50 - l)],
            [(.020, .010), (.028, .009), (.034, .004)], dark, 5, (0, 1, 0), 3, 2,
            w=[HIPS, {'hips': .6, 'thigh.L': .4}, {'hips': .4, 'thigh.L': .6}], caps=(0, 1),
        ))
    return parts

def knife_belt(bv, strap='brown_dk'):
    """A strap over the chest with three throwing knives."""
    o, *_ = around_chest(bv, np.linspace(0, 2*math.pi, 17), (.022, .010), strap)
    parts = [o]
    a, loop, nor, side = around_chest(bv, np.linspace(.95, 2.05, 3), (.01, .01), strap)
    bpy.data.objects.remove(a)
    for p, n in zip(loop, nor):
        p = p + n*.014
        parts += [
            sweep([p + side*.052, p + side*.018], [(.010, .010)]*2, 'night_lt', 5, tuple(n), caps=(1, 0), bone='chest'),
            sweep(
                [p + side*.020, p + side*.008, p - side*.030, p - side*.066],
                [(.020, .008), (.018, .008), (.015, .007), (.002, .002)], ['brass', 'steel_lt', 'steel_lt'], 4,
                tuple(n), caps=(0, 0), bone='chest',
            ),
        ]
    return parts

def cape(color='team', dark='team_dk', clasp='brass'):
    """Hangs from the shoulders and swings."""
    rows = (
        (.845, .115, .105, {'chest': 1}),
        (.790, .165, .165, {'chest': 1}),
        (.680, .190, .205, {'chest': .35, 'tail_1': .65}),
        (.560, .205, .232, {'tail_1': .6, 'tail_2': .4}),
        (.440, .222, .262, {'tail_2': 1}),
        (.330, .240, .290, {'tail_2': 1}),
    )
    verts, faces, w = [], [], []
    n = 7
    for z, x, y, k in rows:
        for i in range(n):
            f = i/(n-1)*2 - 1
            verts.append((f*x, y - .045*f*f - .020*(i % 2)*(.85 - z), z + .012*(i % 2)))
            w.append(k)
    faces = [(r*n+i, (r+1)*n+i, (r+1)*n+i+1, r*n+i+1) for r in range(len(rows)-1) for i in range(n-1)]
    obj = make(verts, faces, [color if r < len(rows) - 2 else dark for r in range(len(rows)-1) for i in range(n-1)], w)
    m = obj.modifiers.new('t', 'SOLIDIFY')
    m.thickness = .014
    m.offset = 0
    return [obj] + [ball((s*.120, -.075, .845), (.030, .022, .030), clasp, 8, 5, 'chest') for s in (1, -1)]
