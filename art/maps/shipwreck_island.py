# makes maps/shipwreck_island*.glb
# makes maps/shipwreck_island_light.jpg
"""Shipwreck Island: a round island of 66 metres at sunset. Blue starts in the north (+y), red in the south.

A ship lies broken in two in the middle; its fallen mast is a bridge from deck to deck. Both halves of the island are
the same, turned by half a turn, but the blue one is green and the red one dry. Each team has a village, each side a
beach."""
from layout import *

SUN_HERE = (.74, .34, .50)
SHORE = 33
rows = read('shipwreck_island')
TOPS = {(round(p.at[0], 1), round(p.at[1], 1)): p for p in rows if p.kind == 'gable'}      # what closes a rock above
green = lambda p: p.at[1] > 0

# ------------------------------------------------------------------ ground
PATHS = [
    [(0, 29), (2, 23), (4, 18), (1, 10), (-.5, 4)],
    [(-9, 27), (-10, 20), (-9.5, 15), (-11, 9), (-20, 1)],
    [(9, 27), (15, 21), (17.6, 10), (21.4, 2)],
]

def trail(x, y):
    """Below 0 where people walk; the same for both halves."""
    best = 9
    for s in (1, -1):
        p = V(s*x, s*y)
        for line in PATHS:
            for a, b in zip(line, line[1:]):
                a, b = V(*a), V(*b)
                d = b - a
                best = min(best, np.linalg.norm(p - a - d*np.clip((p - a) @ d / (d @ d), 0, 1)) - 1.7)
    return best + .35*math.sin(x*.9)*math.cos(y*.8)

def lawn(x, y):
    """Above 0 on grass, mostly on the blue half."""
    wild = 1.5*math.sin(x*.31 + 1)*math.cos(y*.27) + .7*math.sin(x*.8 + y*.5)
    return min(
        trail(x, y), 27.5 - math.hypot(x, y) + wild, math.hypot(x, y) - 10.5, wild + (1.0 if y > 3 else -.55),
        math.hypot(x + 22, y + 1) - 4.6, math.hypot(x - 22, y - 1) - 4.6,
    )

def ground():
    n = 48
    floors = [
        flat([disc(24, n)], 0, 'path'),
        band(disc(24, n), disc(SHORE + .3, n, .1), 0, 0, 'path'),
        band(disc(SHORE + .3, n, .1), disc(38, n, .9), 0, -1.0, 'sand'),
        band(disc(38, n, .9), disc(46, n, 1.5), -1.0, -2.4, 'sand_dk'),
    ]
    floors.append(area(lawn, -SHORE, -SHORE, SHORE, SHORE, 1.0, .03, 'grass', 'grass_dk', .06))
    for piece in rows:      # a ring of stones around each flag
        if piece.kind.startswith('flag'):
            outlines, swatches = [], []
            c = {'flag_1': 'stone_lt', 'flag_4': 'stone_lt'}.get(piece.kind, 'cream')
            for i in range(26):
                at = lambda r, t: (piece.at[0] + r*math.cos(2*math.pi*t/26), piece.at[1] + r*math.sin(2*math.pi*t/26))
                outlines.append([at(3.2, i + .05), at(3.55, i + .05), at(3.55, i + .95), at(3.2, i + .95)])
                swatches.append(('orange', 'yellow')[i % 2])
            for i in range(10):
                at = lambda r, t: (piece.at[0] + r*math.cos(2*math.pi*t/10), piece.at[1] + r*math.sin(2*math.pi*t/10))
                outlines.append([at(.35, i + .05), at(1.15, i + .03), at(1.15, i + .97), at(.35, i + .95)])
                swatches.append((c, 'path_dk')[i % 2])
            floors.append(flat(outlines, .035, swatches))
    return [g for g in floors if g]

def detail(X, Y):
    """Ripples of sand, wet at the shore, trodden on the trails."""
    r = np.hypot(X, Y)
    g = noise(X, Y, 9, 11)
    ripple = .5 + .5*np.sin(5.2*(X*.8 + Y*.5) + 2.2*np.sin(X*.7) + 1.7*np.sin(Y*.9))
    k = .87 + .08*g + .05*ripple*noise(X, Y, 6, 12)
    wet = np.clip((r - 31.6 - .7*np.sin(np.arctan2(Y, X)*7))/.8, 0, 1)
    return k[..., None]*(1 - .26*wet[..., None]*V(.8, 1, 1))

# ------------------------------------------------------------------ rocks and plants
def boulder(w, d, h, top, seed, mossy=False):
    """Fills a box and the pointed top above it: sides that lean inwards and corners broken off, each at its own height.
    Leaves grow over the top of mossy ones."""
    rng = random.Random(seed)
    n = 12
    cut = [rng.uniform(-.10, .06)*h for _ in range(n)]
    rings = [
        (1.10, 1.14, 0), (1.05, 1.08, h*.36), (1.0, 1.0, h*.74), (.93, .90, h + .04*top), (.72, .50, h + top*.58),
        (.36, .07, h + top),
    ]
    verts = []
    for k, (a, b, z) in enumerate(rings):
        for i in range(n):
            t = 2*math.pi*(i + .5)/n
            c, s = math.cos(t), math.sin(t)
            q = (.50, .46, .44, .55, .8, .9)[k]
            x, y = math.copysign(abs(c)**q, c), math.copysign(abs(s)**q, s)
            j = lambda m: rng.uniform(-m, m)
            verts.append((x*a*w/2 + j(.07), y*b*d/2 + j(.06), z + (cut[i] if 0 < k < 4 else 0)))
    m = len(rings)
    side = lambda j: [(j*n + i, j*n + (i+1) % n, (j+1)*n + (i+1) % n, (j+1)*n + i) for i in range(n)]
    low = 3 if mossy else m - 1
    faces = [f for j in range(low) for f in side(j)]
    cap = [f for j in range(low, m - 1) for f in side(j)] + [tuple((m - 1)*n + i for i in range(n))]
    parts = wearing([make(verts, faces if mossy else faces + cap[-1:], 'stone')], 'rock')
    if mossy:
        out = V(w, d, 0)/max(w, d)*.05
        parts += wearing(
            [make(
                [
                    V(*v)*V(1 + .08/w, 1 + .08/d, 1) + V(0, 0, .05 if k >= 4*n else -.05 - .25*(i % 3 == 0)*(k >= 3*n))
                    for k, v in enumerate(verts) for i in (k % n,)
                ],
                cap, 'leaf',
            )],
            'leaves',
        )
    return parts

def rock_of(piece):
    t = TOPS.get((round(piece.at[0], 1), round(piece.at[1], 1)))
    if t is None:
        return boulder(piece.w*.95, piece.w*.95, piece.h*.8, piece.h*.24, piece.at[0], green(piece))
    return move(
        boulder(t.w, t.d, piece.h, t.h, piece.at[0]*3 + piece.at[1], green(piece)), rot=(0, 0, t.turn - piece.turn)
    )

def palm_tree(s, seed, dry=False):
    """Leaning trunk in rings, broad leaves and nuts."""
    rng = random.Random(seed)
    lean = rng.uniform(.3, .9)
    path = [(0, 0, 0), (lean*.18, 0, 1.5), (lean*.55, 0, 3.2), (lean*1.1, 0, 4.9)]
    parts = [sweep(path, [.34, .24, .20, .17], ['bark', 'wood', 'bark'], 7, (0, 1, 0), caps=(0, 0))]
    heap = Heap()
    top = V(lean*1.1, 0, 4.9)
    for i in range(9):
        a = 2*math.pi*i/9 + rng.uniform(-.2, .2)
        d = V(math.cos(a), math.sin(a), 0)
        w = np.cross(V(0, 0, 1), d)
        L = rng.uniform(2.0, 2.7)
        up = rng.uniform(.25, .6)
        q = [top, top + d*L*.38 + V(0, 0, up), top + d*L*.75 + V(0, 0, up*.5), top + d*L + V(0, 0, -.75 + up*.3)]
        c = rng.choice(('leaf', 'leaf_lt', 'leaf_dk') if not dry else ('leaf_lt', 'grass_lt', 'sand'))
        for k, (u, v) in enumerate(((.08, .36), (.36, .30), (.30, .02))):
            for s2 in (1, -1):
                heap.add(
                    [q[k], q[k] + s2*w*u - V(0, 0, u*.5), q[k+1] + s2*w*v - V(0, 0, v*.5), q[k+1]],
                    [(0, 1, 2, 3), (3, 2, 1, 0)], c,
                )
    return move(
        parts + heap.done()
        + [ball(top + V(.2*math.cos(b), .2*math.sin(b), -.14), .15, 'bark', 5, 3) for b in (0, 2.1, 4.2)]
        + [solid_trunk(path, [.32, .23, .19, .16])],
        rot=(0, 0, seed*1.3), scale=s,
    )

def fern(x, y, s, colors):
    """Broad leaves that bend down; lower than a hero's knees."""
    heap = Heap()
    n = 7
    for i in range(n):
        a = 2*math.pi*i/n + some(-.25, .25)
        d = V(math.cos(a), math.sin(a), 0)
        w = np.cross(V(0, 0, 1), d)*.13*s
        b = V(x, y, 0)
        q = [
            b, b + d*.36*s + V(0, 0, .42*s) - w, b + d*some(.7, .95)*s + V(0, 0, .2*s), b + d*.36*s + V(0, 0, .42*s) + w
        ]
        heap.add(q, [(0, 1, 2, 3), (3, 2, 1, 0)], rnd.choice(colors))
    return heap.done()

def torch(x, y, z):
    """Leans out from a wall that looks along -y."""
    flame = sweep(
        [(x, y - .25, z + .42), (x + .02, y - .26, z + .58), (x - .03, y - .25, z + .8), (x + .03, y - .24, z + 1.05)],
        [.07, .14, .09, .01], ['yellow', 'orange', 'roof'], 5, axis=(0, 0, 1), caps=(0, 0),
    )
    return [sweep(
        [(x, y, z), (x, y - .24, z + .36), (x, y - .25, z + .46)], [.04, .05, .11], ['bark', 'gun'], 5, (0, 1, 0),
        caps=(0, 2),
    )] + shine([flame])

# ------------------------------------------------------------------ huts and stakes
def side(p):
    return ('team', 'team_dk', 'team_lt') if green(p) else ('foe', 'foe_dk', 'foe_lt')

def hut(piece):
    """Poles and mats; cloth in the colour of the village."""
    c = side(piece)
    sides = {}
    for k in range(4):
        length = piece.w if k % 2 == 0 else piece.d
        face = (
            [box((x*(length/2 - .08), 0, piece.h/2), (.2, .18, piece.h), 'bark', 0) for x in (-1, 1)]
            + fronts([(0, piece.h*.5, length, .12), (0, piece.h - .12, length, .16)], 'bark', -.03)
            + fronts([((i + .5)/6*length - length/2, piece.h/2, .05, piece.h) for i in range(6)], 'wood_dk', -.015)
        )
        sides[k] = face + (
            door(1.1, 2.0, c[0], 'bark') if k == 0
            else move(window_of(.8, .8, None, 'bark', 'char'), (0, 0, 1.1)) + fronts([(0, 2.02, 1.1, .3)], c[0], -.10)
        )
    return facade(piece.w, piece.d, piece.h - .02, sides, 1.5, 'sand')

def thatch(piece):
    return tiled_roof(
        piece.w, piece.d, piece.h, ('rope', 'sand', 'cream') if green(piece) else ('sand', 'sand_dk', 'rope'), 4, .45,
        'sand', .24, 'thatch',
    )

def house_roof(piece):
    return tiled_roof(
        piece.w, piece.d, piece.h, ('mint_dk', 'pine', 'mint') if piece.at[0] > 0 else ('orange', 'roof_dk', 'yellow'),
        3, .2, 'wood', .14,
    )

def palisade(piece):
    t = TOPS[(round(piece.at[0], 1), round(piece.at[1], 1))]
    heap = Heap()
    n = round(piece.w/.48)
    c = side(piece)
    r = piece.w/n*.54
    posts = [(i, i % 2) for i in range(n)] + [(0, 1), (n - 1, n % 2)]   # both sides of an end are closed
    for i, back in posts:
        x = ((i + .5)/n - .5)*piece.w
        y = (back - .5)*piece.d*.3
        h = piece.h + t.h*some(.1, .5)
        q = [(x + r*math.cos(a), y + r*math.sin(a)) for a in np.arange(6)*1.0472]
        heap.add(
            [(*v, 0) for v in q] + [(*v, h - .1) for v in q] + [(x, y, h + .38)],
            [(k, (k+1) % 6, 6 + (k+1) % 6, 6 + k) for k in range(6)] + [(6 + k, 6 + (k+1) % 6, 12) for k in range(6)],
            [('wood', 'bark', 'wood_dk')[i % 3]]*6 + ['wood_lt']*6,
        )
    parts = (
        heap.done() + [box((0, s*piece.d*.42, z), (piece.w, .12, .16), 'rope', 0) for s in (-1, 1) for z in (.7, 1.9)]
        + [o for turn in (0, math.pi) for o in move(torch(piece.w*.34, -piece.d*.42 - .04, 1.45), rot=(0, 0, turn))]
    )
    return parts + (
        [o for s in (0, math.pi) for o in move(banner(0, -piece.d/2 - .06, 2.2, 0, c[0], c[2]), rot=(0, 0, s))]
        if abs(piece.at[1]) > 23 and piece.w > 5.5 else []
    )

def fence(piece):
    return (
        [box(((i - 2)*piece.w/5, 0, piece.h/2 - .03), (.2, piece.d*.6, piece.h - .06), 'bark', 0) for i in range(5)]
        + [
            box((0, 0, piece.h - .06), (piece.w, piece.d, .12), 'wood', 0),
            box((0, 0, .36), (piece.w, piece.d*.5, .2), 'wood_lt', 0),
        ]
    )

# ------------------------------------------------------------------ the wreck
def half_ship(piece):
    """Planked sides, a gilded stripe, gun ports; the break shows ribs."""
    parts = []
    heap = Heap()
    stern = piece.at[0] < 0
    for k in range(4):
        length, far = (piece.w, piece.d) if k % 2 == 0 else (piece.d, piece.w)
        face = []
        for j, (z0, z1, c) in enumerate((
            (0, .45, 'bark_dk'),
            (.45, .9, 'bark'),
            (.9, 1.35, 'wood_dk'),
            (1.35, 1.62, 'yellow' if stern else 'mint'),
            (1.62, 1.95, 'bark'),
        )):
            face.append(make(
                [
                    (x, -.10*min(1, z/1.0) + (.07 if z == z0 else 0), z)
                    for z in (z0, z1) for x in np.linspace(-length/2, length/2, 5)
                ],
                [(i, i + 1, i + 6, i + 5) for i in range(4)],
                c, smooth=False,
            ))
        if k % 2 == 0:
            face += [
                o for x in (-2.8, 0, 2.8)
                for o in fronts([(x, 1.12, .62, .5)], 'yellow', -.125) + fronts([(x, 1.12, .46, .36)], 'char_dk', -.14)
                    + [sweep(
                        [(x, 0, 1.1), (x, -.42, 1.1), (x, -.44, 1.1)], [.11, .13, .07], 'gun', 7, (0, 0, 1), caps=(0, 2)
                    )]
            ]
        parts += move(move(face, (0, -far/2 + .10, 0)), rot=(0, 0, k*math.pi/2))
    parts += (
        planks(piece.w, piece.d, piece.h, ('wood', 'wood_lt', 'wood'), .58, .08)
        + [box((0, 0, piece.h - .12), (piece.w - .02, piece.d - .02, .1), 'bark_dk', 0)]
    )
    return parts

def mast(piece):
    torn = 'sail' in piece.name
    h = piece.h
    parts = (
        [
            sweep(
                [(0, 0, 0), (0, 0, h*.55), (0, 0, h)], [.42, .34, .2], ['wood_dk', 'wood'], 9, axis=(0, 0, 1),
                caps=(0, 1),
            ),
            sweep(
                [(0, 0, h*.60), (0, 0, h*.62), (0, 0, h*.66), (0, 0, h*.67)], [.4, .95, 1.05, .4],
                ['wood_dk', 'yellow', 'wood'], 10, axis=(0, 0, 1), caps=(0, 0),
            ),
        ]
        + [sweep([(0, 0, z), (0, 0, z + .25)], [.44, .44], 'rope', 9, axis=(0, 0, 1), caps=(0, 0)) for z in (2.4, 4.6)]
    )
    a = -piece.turn + .5
    if torn:
        rigging = [box((0, 0, h - 1.2), (7.6, .2, .2), 'wood_dk', 0), box((0, 0, h*.42), (6.6, .18, .18), 'wood_dk', 0)]
        xs = np.linspace(-3.5, 3.5, 9)
        low = [6.9, 7.6, 6.7, 9.2, 7.4, 10.4, 7.0, 8.2, 6.8]
        verts = []
        for t in (0, .4, .8, 1):
            verts += [
                (x*(1 - .07*t), -1.15*math.sin(math.pi*min(t, .95))*(1 - (x/4.4)**2) - .12, (h - 1.3)*(1 - t) + z*t)
                for x, z in zip(xs, low)
            ]
        cells = [(r, i) for r in range(3) for i in range(8) if (r, i) not in ((1, 5), (2, 2))]
        faces = [f for r, i in cells for a in [r*9 + i] for f in ((a, a + 9, a + 10), (a, a + 10, a + 1))]
        colors = [('cream', 'stone_lt')[i % 3 > 0] for _, i in cells for _ in (0, 1)]
        rigging += [make(verts, faces, colors), make(verts, [f[::-1] for f in faces], colors)]
    else:
        rigging = (
            [box((0, 0, h*.72), (6.0, .2, .2), 'wood_dk', 0)]
            + [sweep(
                [(x, -.02, h*.72 - .16) for x in np.linspace(-2.7, 2.7, 7)], [.14, .25, .20, .26, .2, .25, .13],
                'cream', 7, (0, 0, 1),
            )]
        )
        heap = Heap()
        q = [(t*5.6, .35*math.sin(t*7)*t, h - .2 - .5*t) for t in np.linspace(0, 1, 9)]
        for i, (u, v) in enumerate(zip(q, q[1:])):
            wu, wv = .75*(1 - i/9.), .75*(1 - (i + 1)/9.)
            heap.add(
                [(u[0], u[1], u[2] - wu), (v[0], v[1], v[2] - wv), (v[0], v[1], v[2] + wv), (u[0], u[1], u[2] + wu)],
                [(0, 1, 2, 3), (3, 2, 1, 0)], 'red',
            )
        rigging += heap.done()
    return parts + move(rigging, rot=(0, 0, a))

def fallen(piece):
    """Spars side by side: heroes run upright below them."""
    z = piece.h - .27
    return (
        [
            sweep(
                [(-piece.w/2 - .8, y, z), (piece.w/2 + .3, y, z)], [.18, .15], 'wood_dk', 7, (0, 0, 1), caps=(2, 2)
            ) for y in (-.5, 0, .5)
        ]
        + planks(piece.w, piece.d, piece.h, ('wood_lt', 'wood'), .62, .1)
        + [box((x, 0, z), (.22, 1.44, .42), 'rope', 0) for x in (-3.4, 0, 3.4)]
    )

def broken(piece):
    return (
        move(
            [
                o for i in range(8)
                for o in [box(
                    ((i + .5)/8*piece.w - piece.w/2, some(-.12, .12), 0),
                    (piece.w/8 - .05, math.hypot(piece.d, piece.h), .09),
                    ('wood', 'wood_lt', 'wood_dk')[i % 3], 0,
                )]
            ],
            (0, 0, piece.h/2 - .04),
            (math.atan2(piece.h, piece.d), 0, 0),
        )
        + [make(
            [
                (-piece.w/2 + .1, -piece.d/2, 0),
                (piece.w/2 - .1, -piece.d/2, 0),
                (piece.w/2 - .1, piece.d/2, 0),
                (-piece.w/2 + .1, piece.d/2, 0),
                (piece.w/2 - .1, piece.d/2, piece.h - .1),
                (-piece.w/2 + .1, piece.d/2, piece.h - .1),
            ],
            [(1, 2, 4), (0, 5, 3), (2, 3, 5, 4)], 'bark_dk', smooth=False,
        )]
    )

def cabin(piece):
    parts = []
    for k in range(4):
        length, far = (piece.w, piece.d) if k % 2 == 0 else (piece.d, piece.w)
        parts += move(
            move(
                fronts([((i/5 - .5)*length, piece.h/2, .05, piece.h) for i in range(1, 5)], 'bark', -.01)
                + fronts([(0, .2, length, .4), (0, piece.h - .1, length, .2)], 'bark_dk', -.02)
                + [box((length/2, 0, piece.h/2), (.2, .2, piece.h), 'wood', 0)],
                (0, -far/2, 0),
            ),
            rot=(0, 0, k*math.pi/2),
        )
    return parts + facade(
        piece.w, piece.d, piece.h - .02,
        {
            0: door(.9, 1.9, 'yellow' if piece.at[0] < 0 else 'mint', 'bark'),
            1: move(window_of(.7, .7, None, 'yellow', 'honey_lt'), (0, 0, 1.1)),
            2: move(window_of(.7, .7, None, 'yellow', 'honey_lt'), (0, 0, 1.1)),
            3: move(window_of(.7, .7, None, 'yellow', 'honey_lt'), (0, 0, 1.1)),
        },
        1.4, 'wood_dk',
    )

def ribs(piece):
    """Curved timbers of the hull with planks between them."""
    t = TOPS[(round(piece.at[0], 1), round(piece.at[1], 1))]
    parts = [
        box((0, 0, z), (piece.w, piece.d*.5, .50), c, 0)
        for z, c in ((.27, 'bark_dk'), (.82, 'bark'), (1.37, 'wood_dk'), (1.92, 'bark'), (2.4, 'wood_dk'))
    ]
    for i in range(5):
        x = (i/4 - .5)*(piece.w - .3)
        parts += [
            sweep(
                [
                    (x, -piece.d*.42, 0),
                    (x, -piece.d*.5, 1.4),
                    (x, -piece.d*.1, 2.7),
                    (x, piece.d*.2, piece.h + t.h*.95),
                ],
                [.15, .16, .14, .08], 'wood_lt', 5, (1, 0, 0), caps=(0, 1),
            ),
            box((x, piece.d*.36, 1.25), (.2, .24, 2.5), 'wood_dk', 0),
        ]
    return parts

def rail(piece):
    n = 6
    return (
        [box((0, 0, piece.h - .07), (piece.w, piece.d, .14), 'yellow' if piece.at[0] < 0 else 'mint', 0)]
        + [
            box((((i + .5)/n - .5)*piece.w, 0, piece.h/2 - .03), (.2, piece.d*.7, piece.h - .06), 'wood_dk', 0)
            for i in range(n)
        ]
        + [box((0, 0, piece.h*.42), (piece.w, piece.d*.3, piece.h*.6), 'bark', 0)]
    )

def timber(piece):
    length, t = max(piece.w, piece.d), min(piece.w, piece.d)
    return move(
        [box((0, s*t*.24, .2), (length, t*.5, .4), 'bark', 0) for s in (-1, 1)]
        + [box((0, 0, piece.h - .18), (length*.96, t*.9, .36), 'wood', 0)],
        rot=(0, 0, 0 if piece.w >= piece.d else math.pi/2),
    )

def treasure(piece):
    parts = (
        [box((0, 0, .32), (piece.w, piece.d*.86, .64), 'bark', 0)]
        + [box((x, 0, .33), (.14, piece.d*.9, .66), 'brass', 0) for x in (-.42, 0, .42)]
        + [sweep([(-piece.w/2, 0, .86), (piece.w/2, 0, .86)], [piece.d*.40]*2, 'wood_dk', 10, (0, 0, 1), caps=(2, 2))]
    )
    return parts + [ball((some(-.9, .9), some(-.9, .9), .03), (.1, .1, .04), 'yellow', 5, 3) for _ in range(12)]

def nest(p):
    shell = (
        [
            ball((0, 0, .55), (.66, .60, .58), 'leaf_dk', 9, 6),
            ball((0, 0, .72), (.50, .44, .48), 'leaf', 6, 5),
            ball((.66, 0, .52), (.24, .2, .2), 'leaf_lt', 7, 5),
        ]
        + [ball((a*.42, b*.48, .16), (.26, .17, .12), 'leaf_lt', 6, 4) for a in (-1, 1) for b in (-1, 1)]
    )
    return shell + [ball((-.9 + i*.2, .75 + .12*(i % 2), .09), (.11, .11, .14), 'cream', 6, 4) for i in range(4)]

HOW = {
    'bow half of the wreck': half_ship, 'stern half of the wreck': half_ship, 'broken planks': broken,
    'deck house': cabin, 'steep roof': house_roof, 'mast with torn sail': mast, 'mast with red pennant': mast,
    'fallen mast to walk on': fallen, 'rail': rail, 'planks': timber, 'hut': hut, 'thatched roof': thatch,
    'fence': fence,
    'crate': lambda p: chest(p.w, p.d, p.h, side(p)[0]),
    'rock': rock_of, 'rock ridge': rock_of, 'washed-up beam': timber, 'treasure chest': treasure, 'turtle nest': nest,
    'palisade': palisade,
    'ribs of the hull': ribs,
}

def trimmings():
    parts = []
    # palms that lean over the rocks
    for i, (x, y) in enumerate((
        (15, 26.6), (-17.4, 21), (-2.4, 20.8), (17.5, 4.8), (-24, 17.5), (24.5, 12), (-5.6, 23.2), (29.5, -1.5),
        (28.6, 9.4), (-26, 16)
    )):
        for s in (1, -1):
            if not any(
                abs(s*x - p.at[0]) < 1.2 and abs(s*y - p.at[1]) < 1.2
                for p in rows if p.kind in ('patrol', 'spawn_a', 'spawn_b')
            ):
                parts += move(palm_tree(some(.8, 1.1), i*2 + s, s < 0), (s*x, s*y, -.05))
    for s, c in ((1, 'team'), (-1, 'foe')):
        parts += [
            sweep([(s*x, s*29, -.02), (s*x, s*29, .04)], [.74, .66], c, 14, caps=(0, 2)) for x in (-8, -5, 0, 5, 8)
        ]
    for s, c in ((1, ('team', 'team_lt', 'cream')), (-1, ('foe', 'foe_lt', 'cream'))):
        parts += (
            garland((-s*14.6, s*10.4, 6.0), (-s*3.6, s*12.4, 5.7), 1.2, c)
            + garland((-s*15.8, s*19.4, 6.3), (-s*3.6, s*12.4, 5.7), 1.4, c)
        )
    n = 0
    while n < 90:
        x, y = some(-31, 31), some(-31, 31)
        if lawn(x, y) < .4 or any(
            abs((x - p.at[0])*math.cos(p.turn) + (y - p.at[1])*math.sin(p.turn)) < p.w/2 + .2
            and abs((y - p.at[1])*math.cos(p.turn) - (x - p.at[0])*math.sin(p.turn)) < p.d/2 + .2
            for p in rows if p.kind in ('house', 'wall', 'boat', 'rock')
        ):
            continue
        parts += (
            grass(x, y, some(1.0, 1.7), ('leaf', 'grass_lt', 'leaf_lt') if y > 0 else ('sand', 'grass_lt', 'rope'))
            if n % 3 else bloom(x, y, rnd.choice(('gem', 'orange', 'white')), 1.2)
        )
        n += 1
    near = lambda x, y: any(
        math.hypot(x - p.at[0], y - p.at[1]) < 1
        for p in rows if p.kind.split('_')[0] in ('patrol', 'spawn', 'guard', 'back')
    )
    for p in rows:      # they grow at the foot of the rocks
        if p.name not in ('rock', 'rock ridge'):
            continue
        for i in range(4):
            a = some(0, 6.28)
            c, s = math.cos(a), math.sin(a)
            k = .5/max(abs(c), abs(s))
            u, v = c*(k*p.w + .25), s*(k*p.d + .25)
            x, y = p.at[0] + u*math.cos(p.turn) - v*math.sin(p.turn), p.at[1] + u*math.sin(p.turn) + v*math.cos(p.turn)
            if trail(x, y) > .1 and not near(x, y) and math.hypot(x, y) < 31:
                parts += (
                    fern(
                        x, y, some(.8, 1.15),
                        ('leaf', 'leaf_lt', 'leaf_dk') if y > 0 else ('grass_lt', 'sand', 'leaf_lt'),
                    )
                    + (bloom(x + .3, y, rnd.choice(('gem', 'orange')), 1.5) if i == 0 else [])
                )
    for i in range(16):
        # shells
        a = some(0, 6.28)
        parts += [ball(
            (31.6*math.cos(a), 31.6*math.sin(a), .03),
            (some(.12, .2), .14, .07),
            rnd.choice(('foe_lt', 'cream', 'purple_lt')),
            6, 3,
        )]
    return parts

def beyond():
    parts = []
    for i in range(9):      # rocks in the surf close the view at the shore, with gaps for the sea
        a = i*.698 + .35
        r = some(40, 45)
        parts += move(
            boulder(some(3, 6), some(2, 3.5), some(1.4, 3.4), some(.8, 1.8), i + 40),
            (r*math.cos(a), r*math.sin(a), -1.2),
            (0, 0, a + 1.2),
        )
    for i, (a, r, s) in enumerate(((.5, 105, 15), (1.9, 96, 11), (3.1, 112, 18), (4.4, 100, 13), (5.5, 108, 12))):
        x, y = r*math.cos(a), r*math.sin(a)
        parts += far_hills((x, y, s, s*.55, 'hill'), (x + s*.8, y + 3, s*.6, s*.8, 'hill'))
        parts += [o for k in range(3) for o in move(palm_tree(2.0, i*3 + k), (x + (k - 1)*s*.3, y, s*.4))]
    for x, y, z, s in ((90, -30, 26, 9), (60, 90, 34, 10), (-80, 60, 30, 9), (-60, -85, 36, 10), (30, -110, 28, 9)):
        parts += cloud(x, y, z, s)
    sun = V(*SUN_HERE)*V(1, 1, .26)
    return parts + shine([ball(sun/np.linalg.norm(sun)*132, 10, 'honey_lt', 18, 10)])

def water():
    n = 48
    inner = disc(33.2, n, .25, 1)
    foam = disc(34.1, n, .35, 2)
    return tinted(
        [
            band(inner, foam, -.20, -.27, 'white'),
            band(foam, disc(41, n, .8), -.27, -.3, 'cyan'),
            band(disc(41, n, .8), disc(70, n), -.3, -.3, 'water'),
            band(disc(70, n), disc(150, n), -.3, -.3, 'sea_lt'),
        ],
        'Water',
    )

def evening(p, swatch, normal):
    """Rocks are warm, and a little brighter above."""
    return (
        V(.92, .70, .58)*(.78 + .20*np.clip(p[2]/4, 0, 1)) if swatch in ('stone', 'stone_dk')
        else sunlit(p, swatch, normal)
    )

if __name__ == '__main__':
    reset()
    floor = ground()
    seen = dress(rows, HOW) + trimmings() + beyond()
    build(
        'shipwreck_island',
        [o for o in seen if 'solid' not in o],
        floor,
        Light('shipwreck_island', -SHORE - 1, -SHORE - 1, SHORE + 1, SHORE + 1),
        SUN_HERE, (.52, .44, .66), (.46, .32, .44), detail=detail, paint=evening, extra=dict(water=water()),
    )
