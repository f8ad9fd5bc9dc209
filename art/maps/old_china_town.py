# makes maps/old_china_town*.glb
# makes maps/old_china_town_light.jpg
"""Old China Town at Night: 64 by 52 metres under the moon. Blue starts in the east (+x), red in the west.

The lantern stage in the middle is what teams hold; doors lead to it from three sides. The market lies in the south
(+y), the moon garden in the north behind the pagoda. Lanterns grow denser towards the stage, and the ground is
bright."""
from mural import *

MOON = (.42, -.42, .80)
X0, Y0, X1, Y1 = -32, -29, 32, 23
ROOF = ('pine', 'pine_dk', 'mint_dk', 'honey_lt')
rows = read('old_china_town')

# ------------------------------------------------------------------ lanterns and light
DEEPER = dict(orange='roof', honey_lt='orange', foe_lt='rose_lt', sea_lt='sea', yellow='orange')

def lantern(x, y, z, s=1.0, color='orange', strength=.55):
    """Paper between ribs, brighter below, with a tassel; hangs from z."""
    r, k = .30*s, 6 if s > .7 else 4
    rings = [(.45, -.14), (1, -.32), (.95, -.54), (.35, -.70)]
    heap = Heap()
    at = lambda q, h, i: (x + q*r*math.cos(i*2*math.pi/k), y + q*r*math.sin(i*2*math.pi/k), z + h*s)
    for i in range(k):
        heap.add(
            [at(*ring, i + e) for ring in rings for e in (0, 1)],
            [(2*j, 2*j + 2, 2*j + 3, 2*j + 1) for j in range(3)],
            [color, color, 'yellow'] if i % 2 else [color, DEEPER[color], color],
        )
    heap.add([at(.2, -.70, 0), at(.2, -.70, k//2), at(0, -1.05, 0)], [(0, 1, 2), (0, 2, 1)], 'roof')
    return shine([lamp(o, strength) for o in heap.done()])

def string(a, b, n, sag=.2, s=1.0, colors=('orange', 'foe_lt', 'honey_lt'), strength=.5):
    """Lanterns on a cord from one place to another."""
    a, b = V(*a), V(*b)
    at = lambda t: a + (b - a)*t - V(0, 0, 4*sag*t*(1 - t))
    parts = [sweep([at(t) for t in np.linspace(0, 1, 5)], [.018]*5, 'wood_dk', 3, (0, 0, 1), caps=(0, 0))]
    return parts + [o for i in range(n) for o in lantern(*at((i + .5)/n), s, colors[i % len(colors)], strength)]

def pane(w, h, at=(0, 0, 0), color='honey_lt', bars=2, strength=.30):
    """Lit paper between dark bars; looks along -y."""
    x, y, z = at
    parts = shine([lamp(
        make(
            [(x - w/2, y - .03, z), (x + w/2, y - .03, z), (x + w/2, y - .03, z + h), (x - w/2, y - .03, z + h)],
            [(0, 1, 2, 3)], color, smooth=False,
        ),
        strength,
    )])
    rects = (
        [(x + (i/(bars + 1) - .5)*w, z + h/2, .06, h) for i in range(1, bars + 1)] + [(x, z + h*.6, w, .06)]
        + [(x, z + k, w + .14, .11) for k in (0, h)] + [(x + s*w/2, z + h/2, .1, h) for s in (-1, 1)]
    )
    return parts + fronts(rects, 'wine_dk', y - .06)

# ------------------------------------------------------------------ ground
def covered(x, y, edge=-.3):
    for piece in rows:
        if (
            piece.kind in ('house', 'wall') and piece.at[2] < .1
            and abs((x - piece.at[0])*math.cos(piece.turn) + (y - piece.at[1])*math.sin(piece.turn)) < piece.w/2 + edge
            and abs((y - piece.at[1])*math.cos(piece.turn) - (x - piece.at[0])*math.sin(piece.turn)) < piece.d/2 + edge
        ):
            return True
    return False

def moon_garden(x, y):
    # above 0 on its moss
    return min(-16.9 - y + .5*math.sin(x*.6), 21 - abs(x), 1.1*abs(math.hypot(x, y + 21.5) - 6.5) - 1.2, 3)

def ground():
    floors = [sheet(X0, Y0, X1, Y1, -.03, 'path_dk')]
    for x0, y0, x1, y1 in ((-25, -16.8, 25, -7.4), (-25, -7.4, -9, 8), (9, -7.4, 25, 8), (-25, 8, 25, Y1)):
        floors.append(slabs(
            x0, y0, x1, y1, lambda x, y: not covered(x, y), 0, (1.0, 1.7), (1.0, 1.3),
            ('stone_lt', 'stone_lt', 'cream', 'stone'), .06,
        ))
    for s in (-1, 1):
        floors.append(slabs(
            min(s*25, s*32), -16.4, max(s*25, s*32), 18, lambda x, y: not covered(x, y), 0, (1.35, 1.45), (1.35, 1.4),
            ('cream', 'stone_lt'), .07,
        ))
    floors.append(slabs(
        X0, Y0, X1, -16.9, lambda x, y: not covered(x, y) and moon_garden(x, y) < -.35, 0, (.8, 1.5), (.8, 1.1),
        ('stone_lt', 'cream', 'stone_lt'), .1,
    ))
    floors.append(area(moon_garden, -22, Y0, 22, -16, .8, .03, 'grass', 'moss', .07))
    outlines, swatches = [], []       # rings around the stage
    for r0, r1, n, colors in (
        (4.9, 5.5, 30, ('cream',)),
        (5.56, 6.7, 26, ('stone_lt', 'cream')),
        (6.76, 8.0, 30, ('stone_lt', 'stone', 'stone_lt')),
    ):
        for i in range(n):
            stone_ = ring_stone(r0, r1, i, n, .03)
            if all(abs(x) < 8.9 and -7.3 < y < 7.7 for x, y in stone_):
                outlines.append(stone_)
                swatches.append(colors[i % len(colors)])
    floors += [
        flat(outlines, 0, swatches),
        slabs(
            -9, -7.4, 9, 8, lambda x, y: math.hypot(x, y) > 8.7, 0, (1.0, 1.5), (.9, 1.2), ('stone_lt', 'cream'), .06
        ),
    ]
    # the stage: a golden rim at the edge of what teams hold
    outlines, swatches = [[(.9*math.cos(a), .9*math.sin(a)) for a in np.arange(12)*math.pi/6]], ['stone']
    for r0, r1, n, colors in (
        (.95, 2.2, 12, ('cream', 'stone_lt')),
        (2.26, 3.7, 18, ('stone_lt', 'cream')),
        (3.76, 4.05, 28, ('yellow', 'orange')),
        (4.1, 4.66, 26, ('roof', 'roof_dk')),
    ):
        for i in range(n):
            outlines.append(ring_stone(r0, r1, i, n, .03))
            swatches.append(colors[i % len(colors)])
    return [
        g for g in floors + [
            flat([[(4.7*math.cos(a), 4.7*math.sin(a)) for a in np.arange(32)*math.pi/16]], .27, 'stone_dk'),
            flat(outlines, .30, swatches),
        ] if g
    ]

def sheet(x0, y0, x1, y1, z, color, step=3.0):
    return tiles(x0, y0, x1, y1, z, step, lambda x, y: color)

def detail(X, Y):
    g = noise(X, Y, 7, 7)
    f = noise(X, Y, 1.9, 8)
    return (.86 + .09*g + .07*f)[..., None]*V(1, 1, 1)

# ------------------------------------------------------------------ walls
def lengthwise(piece, make_):
    """Builds along x with length and thickness, whichever way the box lies."""
    return move(
        make_(max(piece.w, piece.d), min(piece.w, piece.d), piece.h), rot=(0, 0, 0 if piece.w >= piece.d else math.pi/2)
    )

def plaster(length, t, h, color='wall', foot='wine', lattice=True):
    parts = (
        [
            o for turn in (0, math.pi)
            for o in move(
                centred([panel(length - .58, h - .62, -t/2 + .06, .95, color, .44)], length - .58), rot=(0, 0, turn)
            )
        ]
        + [box((0, 0, .21), (length, t, .42), foot, 0, top='stone')]
    )
    parts += (
        [box((s*(length/2 - .14), 0, h/2), (.28, t, h), foot, 0) for s in (-1, 1)]
        + [box((0, 0, h - .08), (length, t + .04, .16), foot, 0)]
    )
    return parts

CRANE = (
    [(0, 0), (.5, .03), (.56, .09), (.46, .09), (.12, .12)],
    [(.06, .06), (.14, .1), (.02, .52), (-.2, .46)],
    [(0, 0), (.06, .1), (-.46, .06)],
)
PINE = [(-.26, 0), (.26, 0), (0, .46)], [(-.19, .3), (.19, .3), (0, .74)]
CLOUD = [(-.5, 0), (.5, 0), (.38, .12), (.12, .2), (-.2, .14)]
BLOSSOM = round_spot(0, 0, .1, 5)

def hills_wall(length, t, h):
    """The moon over two ranges of hills, painted; cranes fly there, or a plum tree is in bloom."""
    w = length - .6
    high = h - 1.2
    y = t/2 - .05
    far = [high*(.45 + .33*math.sin(i*1.9 + length) + .12*math.sin(i*4.1)) for i in range(9)]
    near = [high*(.22 + .16*math.sin(i*1.5 + length*2)) for i in range(8)]
    moon = [
        o for turn in (0, math.pi)
        for o in move(
            shine([lamp(o, .12) for o in cut_out(-y - .006, 'yellow', round_spot(w*.2, .5 + high*.74, .4, 12))]),
            rot=(0, 0, turn),
        )
    ]
    hills = [
        ('purple_lt', skyline(w, .46, far)),
        ('night_lt', skyline(w, .46, near)),
        ('pine', *[placed(p, x*w, .46 + high*.12, s) for x, s in ((-.42, 1.1), (-.33, .8), (.36, 1.0)) for p in PINE]),
    ]
    if length > 5:
        at = lambda x, z: (x*w, .46 + high*z)
        branch = [
            at(*q)
            for q in (
                (-.5, 1.1), (-.5, .95), (-.38, .82), (-.24, .84), (-.1, .72), (.05, .74), (-.1, .79), (-.23, .91),
                (-.37, .91),
            )
        ]
        twigs = [
            [at(*q) for q in t]
            for t in (
                ((-.37, .86), (-.34, .86), (-.3, .55)),
                ((-.24, .88), (-.2, .87), (-.14, 1.08)),
                ((-.14, .76), (-.11, .75), (-.05, .52)),
            )
        ]
        blooms = lambda *spots: [placed(BLOSSOM, *at(x, z), s) for x, z, s in spots]
        over = [
            ('wine_dk', branch, *twigs),
            ('gem_lt', *blooms(
                (-.3, .55, 1.4), (-.43, .9, 1.1), (-.14, 1.06, 1.5), (-.05, .52, 1.2), (.05, .74, 1.5), (-.19, .84, 1.0)
            )),
            ('gem', *blooms((-.34, .7, .9), (-.09, .65, .9), (-.17, .97, .8), (-.02, .8, .9))),
            ('white', *[placed(q, *at(x, z), s) for x, z, s in ((.36, .78, 1.2), (.42, .58, .8)) for q in CRANE]),
        ]
    else:
        over = [
            (
                'white',
                *[placed(p, x*w, .5 + high*z, s) for x, z, s in ((-.34, .66, 1.0), (-.08, .42, .7)) for p in CRANE],
            ),
            ('cream', *[placed(CLOUD, x*w, .5 + high*z, s) for x, z, s in ((.3, .6, 1.1), (-.3, 1.0, .9))]),
        ]
    return plaster(length, t, h) + moon + mural(y, hills[0], hills[1], hills[2], *over)

def camp_wall(length, t, h):
    """Lanterns under the eaves light the camps. They lean on the wall, where no camera comes."""
    return hills_wall(length, t, h) + [
        o for s in (-1, 1) for x in (-length*.27, length*.27)
        for o in lantern(x, s*t/2, h - .16, .72, 'honey_lt' if s > 0 else 'orange', .55)
    ]

def moon_wall(length, t, h, blooms=False):
    """A round window of lit paper on both sides; in the garden wisteria hangs over the wall."""
    parts = plaster(length, t, h, 'wrap', 'night')
    r, n = .74, 14
    at = lambda r, y: [(r*math.cos(i*2*math.pi/n), y, 1.5 + r*math.sin(i*2*math.pi/n)) for i in range(n)]
    for turn in (0, math.pi):
        y = -t/2 + .03
        frame = make(
            at(r*1.17, y) + at(r*1.15, y - .07) + at(r*1.04, y - .07) + at(r*.98, y),
            [(k*n + i, k*n + (i+1) % n, (k+1)*n + (i+1) % n, (k+1)*n + i) for k in range(3) for i in range(n)],
            ['night']*(2*n) + ['night_lt']*n, smooth=False,
        )
        parts += move(
            shine([lamp(make(at(r, y), [tuple(range(n))], 'honey_lt', smooth=False), .35)]) + [frame]
            + fronts(
                [(s*.25, 1.5, .06, 1.4) for s in (-1, 1)] + [(0, 1.5 + s*.25, 1.4, .06) for s in (-1, 1)], 'night',
                y - .03,
            ),
            rot=(0, 0, turn),
        )
        if blooms:
            parts += move(
                move(
                    wisteria(-length/2 + .1, -length/2 + .3 + length*.3, h - .25, (28, 22)[turn > 0]),
                    (0, -t/2 - .02, 0),
                ),
                rot=(0, 0, turn),
            )
    return parts

def wisteria(x0, x1, z, n):
    return ivy(x0, x1, z, n, ('purple_lt', 'plum_lt', 'gem_lt'), 1.0)

def paper(length, t, h):
    """A frame with lit paper."""
    n = round(length/1.25)
    parts = (
        [box((0, 0, .2), (length, t, .4), 'wine_dk', 0, top='wine'), box((0, 0, h - .1), (length, t, .2), 'wine_dk', 0)]
        + [box(((i/n - .5)*(length - .16), 0, h/2), (.16, t, h), 'wine_dk', 0) for i in range(n + 1)]
    )
    for turn in (0, math.pi):
        for i in range(n):
            x = ((i + .5)/n - .5)*(length - .16)
            parts += move(
                pane(
                    (length - .16)/n - .16, h - .7, (x, -t/2 + .12, .45), ('honey_lt', 'yellow', 'foe_lt')[i % 2], 1,
                    .16,
                ),
                rot=(0, 0, turn),
            )
    return parts

def bamboo(length, t, h):
    heap = Heap()
    n = round(length/.27)
    for i in range(n):
        x, y = ((i + .5)/n - .5)*length, (i % 2 - .5)*t*.45
        r = .125
        c = ('leaf', 'grass_lt', 'leaf_lt', 'leaf')[i % 4]
        q = [(x + r*math.cos(a), y + r*math.sin(a)) for a in np.arange(5)*1.2566]
        heap.add(
            [(*v, 0) for v in q] + [(*v, h - .02) for v in q],
            [(k, (k+1) % 5, 5 + (k+1) % 5, 5 + k) for k in range(5)],
            c,
        )
    return (
        heap.done() + [box((0, 0, z), (length + .1, t*.86, .12), 'wood_dk', 0) for z in (.5, 1.7, h - .05)]
        + [box((0, 0, h/2), (length - .1, .1, h), 'leaf_dk', 0)]
    )

def cloth(length, t, h):
    n = round(length/.9)
    parts = (
        [box((s*(length/2 - .08), 0, h/2), (.16, .16, h), 'wine_dk', 0) for s in (-1, 1)]
        + [box((0, 0, h - .1), (length, t*.8, .2), 'wine_dk', 0)]
    )
    heap = Heap()
    c = rnd.choice((('purple', 'purple_lt'), ('mint_dk', 'mint'), ('orange', 'yellow')))
    for s in (-1, 1):
        for i in range(n):
            x0, x1 = ((i/n) - .5)*(length - .3), ((i + 1)/n - .5)*(length - .3)
            y = [s*(.26 + .1*((i + k) % 2)) for k in (0, 1)]
            heap.add(
                [(x0, y[0], .14), (x1, y[1], .14), (x1, s*.3, h - .1), (x0, s*.3, h - .1)],
                [(0, 1, 2)[::-s], (0, 2, 3)[::-s]], c[i % 2],
            )
    return parts + heap.done()

def ridge(piece):
    return tiled_roof(piece.w, piece.d, piece.h, ROOF, 2, .12, 'wine', .12)

# ------------------------------------------------------------------ houses
def shop(piece, color='wall', timber='wine', boards='roof_dk', flat_=False, sign=None, front=None, under=9):
    """Timber frame with lit windows, boards below them and a painted band under the eaves. sign: what hangs at the
    doors; front(L): other things for the middle of the front."""
    sides = {}
    for k in range(4):
        length = piece.w if k % 2 == 0 else piece.d
        n = max(1, round(length/2.6))
        bay = (length - .4)/n
        top = piece.h - .34
        own = front if k == 0 else None
        middle = lambda i: own and i == n//2
        face = (
            [box((x*length/2*.985, 0, piece.h/2), (.24, .14, piece.h - .1), timber, 0) for x in (-1, 1)]
            + [
                box((0, 0, piece.h - .22), (length, .14, .24), timber, 0),
                box((0, 0, .22), (length, .16, .44), 'stone_dk', 0, top='stone'),
            ]
        )
        face += (
            fronts([(0, .68, length - .2, .5)], boards, -.02)
            + fronts(
                [(0, 2.36, length - .2, .1), (0, .95, length - .2, .09)]
                + [((i/n - .5)*(length - .4), (top + .44)/2, .15, top - .44) for i in range(1, n)],
                timber, -.05,
            )
        )
        if top > 2.6:
            face += (
                frieze(length - .4, 2.41, top) if top < 3
                else [
                    o for i in range(n) if not middle(i)
                    for o in pane(bay - .4, .62, (((i + .5)/n - .5)*(length - .4), 0, 2.62), 'orange', 2, .1)
                ]
            )
        for i in range(n):
            x = ((i + .5)/n - .5)*(length - .4)
            if middle(i):
                face += own(length)
            elif (i + k) % 3:
                face += pane(min(1.5, length/n - .7), 1.15, (x, -.02, 1.0), ('honey_lt', 'yellow')[(i + k) % 2], 2, .34)
            else:
                face += (
                    move(door(1.1, 2.0, timber, 'wine_dk'), (x, -.02, 0))
                    + (hanging(x + .5*bay, min(max(top, 2.5), 2.9, under), sign, under < 9) if sign else [])
                )
        sides[k] = face
    parts = facade(piece.w, piece.d, piece.h - .05, sides, 1.9, color)
    return parts + (
        [box((0, 0, piece.h - .08), (piece.w + .3, piece.d + .3, .16), timber, 0, top='wood')] if flat_ else []
    )

def frieze(length, z0, z1):
    """Golden diamonds on green."""
    n = round(length/.8)
    z, r = (z0 + z1)/2, (z1 - z0)*.42
    return (
        cut_out(-.03, 'pine', [(-length/2, z0), (length/2, z0), (length/2, z1), (-length/2, z1)])
        + cut_out(
            -.04, 'yellow',
            *[
                [(x - r*1.5, z), (x, z - r), (x + r*1.5, z), (x, z + r)]
                for x in ((i + .5)/n*length - length/2 for i in range(n))
            ],
        )
    )

SIGNS = dict(
    tea=(
        'mint_dk', [(-.16, .02), (-.1, -.14), (.1, -.14), (.16, .02)], [(.17, -.01), (.13, -.08), (.24, -.05)],
        [(-.06, .08), (-.02, .08), (.03, .24)], [(.05, .08), (.09, .08), (.12, .2)],
    ),
    silk=('purple', [(0, -.16), (.22, .1), (.12, .18), (0, .21), (-.12, .18), (-.22, .1)]),
    rice=('orange', [(-.2, 0), (-.1, -.15), (.1, -.15), (.2, 0)], [(-.15, .03), (.15, .03), (.08, .14), (-.08, .14)]),
    soup=(
        'foe_dk',
        [(-.2, -.02), (-.1, -.17), (.1, -.17), (.2, -.02)],
        [(-.1, .01), (-.06, .01), (.12, .24), (.09, .25)],
        [(.02, .01), (.06, .01), (.2, .2), (.17, .22)],
    ),
    light=(
        'wine',
        [(-.08, -.16), (.08, -.16), (.19, 0), (.08, .16), (-.08, .16), (-.19, 0)],
        [(-.02, -.28), (.02, -.28), (.02, -.18), (-.02, -.18)],
    ),
)

def hanging(x, z, sign, flat_=False):
    """Cloth on a bracket that stands out from the wall; one reads it from both sides. Flat: on the wall, where a steep
    roof comes low."""
    color, *marks = SIGNS[sign]
    cloth_ = [(-.27, -.82), (0, -.94), (.27, -.82), (.27, 0), (-.27, 0)]
    marks = [placed(m, 0, -.42, 1.1) for m in marks]
    if flat_:
        return move(
            cut_out(-.08, color, cloth_)
            + cut_out(-.09, 'honey_lt', *marks)
            + fronts([(0, 0, .66, .08)], 'wine_dk', -.10),
            (x, 0, z),
        )
    parts = [box((0, -.36, z), (.06, .72, .06), 'wine_dk', 0)]
    for turn in (math.pi/2, -math.pi/2):
        parts += move(
            cut_out(-.012, color, cloth_)
            + cut_out(-.02, 'honey_lt', *marks),
            (0, -.4, z - .03), (0, 0, turn),
        )
    return move(parts, (x, 0, 0))

def eaves(piece, z, far=.8, drop=.45):
    """Tiled skirt around a house below its flat roof."""
    heap = Heap()
    a, b = piece.w/2, piece.d/2
    for k in range(4):
        c, s = round(math.cos(k*math.pi/2)), round(math.sin(k*math.pi/2))
        length, deep = (a, b) if k % 2 == 0 else (b, a)
        R = lambda x, y, h: (x*c - y*s, x*s + y*c, h)
        heap.add(
            [
                R(-length, -deep, z), R(length, -deep, z),
                R(length + far, -deep - far, z - drop + .12),
                R(-length - far, -deep - far, z - drop + .12),
                R(length + far*.55, -deep - far*.55, z - drop*.8),
                R(-length - far*.55, -deep - far*.55, z - drop*.8),
            ],
            [(0, 5, 4, 1), (5, 3, 2, 4), (3, 5, 4, 2)],
            [ROOF[0], ROOF[2], ROOF[1]],
        )
    return heap.done()

def tea_house(piece):
    return (
        shop(piece, flat_=True, sign='tea') + eaves(piece, piece.h - .12)
        + [o for s in (-1, 1) for x in (-2.4, 0, 2.4) for o in lantern(x, s*(piece.d/2 + .55), 2.62, .8)]
    )

def roof(piece):
    """Ribs run down its slopes."""
    heap = Heap()
    n = round(piece.w/.8)
    a, k = piece.d/2, 1 + 1.4/piece.d
    edge = piece.h*(1 - k)
    for s in (-1, 1):
        for i in range(n + 1):
            x = (i/n - .5)*(piece.w + .7)
            heap.add(
                [
                    (x - .05, s*a*k, edge + .13), (x + .05, s*a*k, edge + .13), (x + .05, 0, piece.h + .13),
                    (x - .05, 0, piece.h + .13),
                ],
                [(0, 1, 2, 3)[::-s]], 'mint_dk',
            )
    return (
        heap.done() + tiled_roof(piece.w, piece.d, piece.h, ROOF, 5, .7, 'wine', .45)
        + [o for s in (-1, 1) for o in (box((s*(piece.w/2 + .4), 0, piece.h + .2), (.3, .2, .55), 'yellow', 0),)]
    )

def stall_house(piece, sign='rice'):
    return (
        shop(piece, color='wood', boards='wood_dk', flat_=True, sign=sign)
        + [
            o for turn in (0, math.pi)
            for o in move(
                move(
                    awning(
                        piece.w - .2, .75, 2.5, .3,
                        rnd.choice((('orange', 'cream'), ('purple', 'cream'), ('mint', 'cream'))),
                    ),
                    (0, -piece.d/2, 0),
                ),
                rot=(0, 0, turn),
            )
        ]
    )

def gate(length):
    """The way into the pagoda: red doors with golden studs under a golden board."""
    parts = (
        [box((0, -.05, 1.3), (2.5, .2, 2.6), 'wine_dk', 0), box((0, -.1, 2.95), (2.3, .2, .6), 'yellow', 0)]
        + [
            sweep(
                [(x, -.2, z) for z in (0, .3, 2.5, 2.75)], [.2, .15, .15, .22], ['yellow', 'roof_dk', 'yellow'], 6,
                axis=(0, 0, 1), caps=(0, 2),
            ) for x in (-1.25, 1.25)
        ]
    )
    parts += (
        fronts([(x, 1.22, .92, 2.36) for x in (-.49, .49)], 'roof_dk', -.16)
        + cut_out(
            -.17, 'yellow',
            *[round_spot(x, z, .07, 4) for x in (-.76, -.49, -.22, .22, .49, .76) for z in (.5, 1.0, 1.5, 2.0)],
        )
        + fronts([(0, 2.95, 2.1, .42)], 'wine', -.21)
    )
    return parts + cut_out(
        -.22, 'yellow', *[placed(m, x, 2.95, s) for x, s in ((-.62, .62), (0, .95), (.62, .62)) for m in LOTUS]
    )

LOTUS = (
    [(0, -.16), (.1, .02), (0, .2), (-.1, .02)],
    [(.02, -.16), (.26, -.06), (.28, .1), (.12, .03)],
    [(-.02, -.16), (-.12, .03), (-.28, .1), (-.26, -.06)],
)

def pagoda_foot(piece):
    parts = shop(piece, color='wrap', flat_=True, front=gate) + eaves(piece, piece.h - .1, 1.1, .7)
    return parts + [
        o for s in (-1, 1) for x in (-5, -2.5, 0, 2.5, 5)
        for o in lantern(x, s*(piece.d/2 + .75), 3.3, 1.0, 'orange', .7)
    ]

def tower(piece):
    """Five lit storeys, each with a curved roof."""
    parts = []
    n = 4
    h = (piece.h - 2.4)/n
    up = (0, 0, 1)
    for i in range(n):
        r = 2.75 - i*.36
        z = i*h
        parts += [sweep([(0, 0, z), (0, 0, z + h)], [r, r*.97], 'wine', 8, axis=up, caps=(0, 0), smooth=False)]
        for k in range(8):
            a = k*math.pi/4
            w = 2*r*math.sin(math.pi/8)
            parts += move(
                pane(w*.62, h*.42, (0, -r*math.cos(math.pi/8) + .0, z + h*.22), ('honey_lt', 'yellow')[k % 2], 1, .25),
                rot=(0, 0, a),
            )
        wide = r + 1.25
        eaves_z = z + h - .55
        parts += [sweep(
            [
                (0, 0, eaves_z + .22), (0, 0, eaves_z + .10), (0, 0, eaves_z + .14), (0, 0, eaves_z + .50),
                (0, 0, eaves_z + 1.0),
            ],
            [r*.8, wide*.98, wide, r + .45, r*.78], [ROOF[1], 'yellow', ROOF[0], ROOF[0]], 8, axis=up, caps=(0, 0),
            smooth=False,
        )]
        for k in range(8):
            a = (k + .5)*math.pi/4
            parts += (
                [box((wide*math.cos(a), wide*math.sin(a), eaves_z + .26), (.34, .12, .3), 'yellow', 0, rot=(0, -.5, a))]
                + (
                    lantern(wide*.94*math.cos(a), wide*.94*math.sin(a), eaves_z + .05, .7, 'orange', .3)
                    if k % 2 == i % 2 else []
                )
            )
    return parts + [sweep(
        [(0, 0, piece.h - 2.45 + z) for z in (0, .5, .9, 1.4, 2.0, 2.6, 3.6)], [.9, .35, .5, .22, .34, .12, .03],
        ['yellow', 'brass', 'yellow', 'brass', 'yellow', 'brass'], 8, axis=up, caps=(0, 1),
    )]

# ------------------------------------------------------------------ the stage and small things
def stage(piece):
    r = piece.w/2
    return [sweep(
        [(0, 0, 0), (0, 0, piece.h - .06), (0, 0, piece.h)], [r, r, r*.99], ['wine', 'yellow'], 32, axis=(0, 0, 1),
        caps=(0, 0),
    )]

def pillar(piece):
    return [sweep(
        [(0, 0, z) for z in (0, .12, .3, .34, piece.h - .5, piece.h - .3, piece.h)],
        [.42, .42, .36, .32, .30, .36, .44], ['stone', 'stone_lt', 'yellow', 'roof_dk', 'yellow', 'yellow'], 10,
        axis=(0, 0, 1), caps=(0, 2),
    )]

def brazier(piece):
    fire = [
        sweep(
            [
                (x, y, piece.h - .08),
                (x*1.3, y*1.3, piece.h + .22*h),
                (x*.9, y*.9, piece.h + .6*h),
                (x*.9 + .1, y*.7, piece.h + h),
            ],
            [r*.8, r, r*.6, .01], ['yellow', 'orange', 'roof'], 5, axis=(0, 0, 1), caps=(0, 0),
        ) for x, y, r, h in ((0, .02, .3, .9), (.3, .1, .22, .6), (-.26, .2, .22, .68), (-.06, -.32, .22, .52))
    ]
    return (
        [sweep(
            [(0, 0, 0), (0, 0, .2), (0, 0, .3), (0, 0, piece.h), (0, 0, piece.h - .05)], [.62, .5, .42, .76, .60],
            ['gun', 'brass', 'gun_lt', 'brass'], 12, axis=(0, 0, 1), caps=(0, 2),
        )]
        + shine([lamp(fire[0], 2.2, (1, .62, .28))] + fire[1:])
    )

def bench(piece):
    return (
        [box((0, 0, piece.h - .11), (piece.w, piece.d, .22), 'stone_lt', .03, 1)]
        + (
            [box((s*piece.w*.33, 0, .28), (.4, piece.d*.8, .56), 'stone', 0) for s in (-1, 1)]
            + [box((0, 0, .28), (piece.w*.9, piece.d*.3, .56), 'stone_dk', 0)]
            if piece.w > piece.d
            else [box((0, s*piece.d*.33, .28), (piece.w*.8, .4, .56), 'stone', 0) for s in (-1, 1)]
                + [box((0, 0, .28), (piece.w*.3, piece.d*.9, .56), 'stone_dk', 0)]
        )
    )

def counter(piece):
    return (
        [
            box((0, 0, piece.h/2 - .05), (piece.w - .1, piece.d - .1, piece.h - .1), 'wood', 0),
            box((0, 0, piece.h - .05), (piece.w, piece.d, .1), 'wood_lt', 0),
        ]
        + [
            sweep(
                [(x, y, piece.h), (x, y, piece.h + .12)], [.12, .19], ('cream', 'mint')[i % 2], 7, axis=(0, 0, 1),
                caps=(0, 2),
            ) for i, (x, y) in enumerate(((-.7, .1), (-.2, -.15), (.4, .12), (.8, -.1)))
        ]
    )

def flowers(piece):
    heap = Heap()
    parts = [box((0, 0, piece.h/2), (piece.w, piece.d, piece.h), 'wine', 0, top='dirt')]
    for i in range(14):
        heap.leaf(
            V(some(-.9, .9), some(-.3, .3), piece.h + .05),
            V(0, 0, 1), V(some(-1, 1), some(-1, 1), 0), .34,
            rnd.choice(('leaf', 'gem_lt', 'gem', 'leaf_lt')),
        )
    return parts + heap.done()

def planter(piece):
    """A plum tree in bloom, in a round bed."""
    heap = Heap()
    parts = (
        ring_of(piece.w/2 - .2, 8, 0, piece.h, .36, ('stone', 'stone_lt'))
        + [
            sweep([(0, 0, piece.h - .1), (0, 0, piece.h - .04)], [piece.w/2 - .3, .02], 'dirt', 8, caps=(0, 0)),
            sweep(
                [(0, 0, piece.h - .1), (.1, 0, 1.5), (-.1, .1, 2.3), (.1, .1, 3.0)], [.15, .11, .09, .05], 'bark_dk', 6,
                (0, 1, 0), caps=(0, 0),
            ),
        ]
    )
    return (
        parts
        + [
            petal_crown(heap, at, r, c, k)
            for k, (at, r, c) in enumerate((
                ((.0, .1, 3.2), .72, 'gem_lt'), ((.6, -.2, 2.8), .5, 'plum_lt'), ((-.6, .2, 2.75), .52, 'gem_lt')
            ))
        ]
        + heap.done()
    )

def stone(piece):
    r = piece.w/2
    s = piece.at[0]
    obj = ball(
        (0, 0, piece.h*.42), (r, r*.96, piece.h*.58), 'stone', 9, 6,
        fn=lambda v: v*(1 + .10*math.sin(3*v[0] + s) + .08*math.cos(4*v[1] + s)),
    )
    obj.data.polygons.foreach_set('use_smooth', [False]*len(obj.data.polygons))
    obj.modifiers.new('Flat', 'TRIANGULATE')    # a bent face would hide itself
    return [obj]

def rack(length, t, h):
    parts = (
        [
            box((x, 0, h/2), (.14, .14, h), 'wine_dk', 0)
            for x in np.linspace(-length/2 + .1, length/2 - .1, round(length/2) + 1)
        ]
        + [box((0, 0, z), (length, .12, .12), 'wine_dk', 0) for z in (h - .06, h*.5)]
        + [box((0, 0, h*.25), (length - .1, .1, h*.46), 'wine', 0)]
    )
    return parts + [
        o for i in range(round(length/1.0))
        for o in lantern(
            ((i + .5)/round(length/1.0) - .5)*length, 0, h - .08, .95, ('orange', 'foe_lt', 'honey_lt')[i % 3], .4
        )
    ]

wall_ = lambda f, **k: lambda p: lengthwise(p, lambda L, t, h: f(L, t, h, **k))
HOW = {
    'stage': stage, 'brazier': brazier, 'red column': pillar, 'foot of the pagoda': pagoda_foot,
    'tower of the pagoda': tower, 'square wall': wall_(hills_wall), 'camp wall': wall_(camp_wall),
    'spirit wall': wall_(moon_wall),
    'moon garden wall': wall_(moon_wall, blooms=True),
    'paper screen': wall_(paper), 'bamboo screen': wall_(bamboo), 'cloth screen': wall_(cloth),
    'lantern rack on the roof': wall_(rack),
    'tiled ridge': ridge, 'steep roof': roof, 'stone bench': bench, 'rock bench': bench, 'counter': counter,
    'flower box': flowers,
    'planter in the corner': planter, 'garden rock': stone, 'tea house': tea_house,
    'silk shop': lambda p: shop(p, color='wrap', boards='night_lt', sign='silk', under=2.3),
    'temple store': lambda p: shop(p),
    'rice store': lambda p: shop(p, sign='rice'),
    'closed market stand': stall_house,
    'noodle kitchen': lambda p: stall_house(p, 'soup'),
    'lantern maker': lambda p: shop(p, flat_=True, sign='light'),
    'crate': lambda p: chest(p.w, p.d, p.h, 'yellow'),
    'rice box to climb': lambda p: chest(p.w, p.d, p.h, 'yellow', ('wood_lt', 'wood')),
    'stacked rice boxes': lambda p: chest(p.w, p.d, p.h/2, 'yellow', ('wood_lt', 'wood'))
        + move(chest(p.w, p.d, p.h/2, 'yellow', ('wood_lt', 'wood')), (0, 0, p.h/2)),
}

def edges():
    """The town wall, and roofs with lit windows behind it."""
    parts = []
    for x, y, length, a in ((0, Y1, 64, math.pi), (0, Y0, 64, 0), (X0, -3, 52, -math.pi/2), (X1, -3, 52, math.pi/2)):
        face = (
            [panel(length, 3.2, 0, 2.6, 'wrap', .4), box((length/2, .2, .2), (length, .5, .44), 'night', 0)]
            + move(tiled_roof(length, 1.0, .7, ROOF, 2, .1, 'wine', 0), (length/2, .35, 3.6))
            + [box((length*(i + .5)/9, -.02, 1.8), (.34, .2, 3.6), 'night', 0) for i in range(9)]
        )
        parts += move(centred(face, length), (x, y, 0), (0, 0, a + math.pi))
    return parts

def trimmings():
    # a frame of beams over the stage, full of lanterns
    parts = []
    c = 3.62
    for s in (-1, 1):
        parts += (
            [box((0, s*3, c), (7.4, .26, .24), 'roof_dk', 0), box((s*3, 0, c + .2), (.26, 7.4, .24), 'roof_dk', 0)]
            + [o for x in (-2, -.7, .7, 2) for o in lantern(x, s*3, c - .1, 1.0, 'orange', .55)]
            + [o for y in (-1.4, 0, 1.4) for o in lantern(s*3, y, c + .1, 1.0, 'honey_lt', .55)]
        )
    for s in (-1, 1):
        parts += (
            string((s*3, 3, 3.9), (s*9.2, 8.0, 3.4), 4) + string((s*3, -3, 3.9), (s*9.2, -3.4, 3.4), 4)
            + string((s*9.2, 3.8, 3.3), (s*13, -.6, 3.2), 3) + string((s*6, 8, 3.4), (s*9.6, 14, 3.2), 4)
            + string((s*9.6, 17, 3.3), (s*18.6, 17.4, 3.4), 4, .2, .9)
        )
        parts += (
            string((s*15, -5, 3.2), (s*9.2, -5.4, 3.4), 3) + string((s*22.4, -8, 3.4), (s*25, -7, 3.3), 2, .2, .9)
            + string((s*22.4, 7.4, 3.4), (s*25, 7, 3.3), 2, .2, .9)
            + string((s*10, -16.4, 3.2), (s*19.6, -15, 3.2), 3, .2, .9, strength=.4)
        )
        for y in (-9.4, -3, 3, 9.4):
            parts += (
                [sweep([(s*31.5, y, 0), (s*31.5, y, 3.6)], [.07, .06], 'wine_dk', 5, caps=(0, 1))]
                + lantern(s*31.3, y, 3.6, 1.0, 'sea_lt' if s > 0 else 'foe_lt', .8)
            )
        parts += [
            sweep([(*p.at[:2], .0), (*p.at[:2], .04)], [.72, .66], 'team' if s > 0 else 'foe', 9, caps=(0, 2))
            for p in rows if p.kind == ('spawn_a' if s > 0 else 'spawn_b')
        ]
        for x, y in ((4.2, -26.4), (12, -27), (20, -18.4), (14.5, -24.5)):
            parts += (
                [
                    sweep(
                        [(s*x, y, 0), (s*x, y, .5), (s*x, y, .56)], [.22, .15, .3], ['stone', 'stone_lt'], 6,
                        axis=(0, 0, 1), caps=(0, 2),
                    ),
                    box((s*x, y, 1.06), (.62, .62, .1), 'stone', 0),
                    solid_trunk([(s*x, y, 0), (s*x, y, 1.11)], [.28, .28]),
                ]
                + shine([lamp(box((s*x, y, .78), (.34, .34, .44), 'honey_lt', 0), .9)])
            )
    parts += string((0, 9.7, 3.5), (-2.5, 19, 3.3), 4) + string((0, 9.7, 3.5), (2.5, 19, 3.3), 4)
    n = 0
    while n < 40:
        x, y = some(-21, 21), some(-28.6, -17)
        if moon_garden(x, y) < .3 or covered(x, y, .2):
            continue
        parts += (
            grass(x, y, some(.9, 1.4), ('leaf', 'grass_lt', 'mint')) if n % 3
            else bloom(x, y, rnd.choice(('white', 'gem_lt', 'purple_lt')))
        )
        n += 1
    return parts

def beyond():
    parts = land(-.6, (32, ''), (70, 'night'), (140, 'night_dk'))
    for i in range(26):
        side = i % 4
        along = (i//4 - 3)*10.5 + some(-2, 2)
        a = side*math.pi/2
        far = (27.5, 36.5, 33.5, 36.5)[side]
        w, h = some(5, 8), some(4.6, 7.5)
        shapes = (
            [box((0, 0, h/2), (w, 5, h), ('wine', 'night_lt', 'wine_dk')[i % 3], 0)]
            + move(tiled_roof(w, 5, some(2, 2.8), ROOF, 3, .7, 'wine', .5), (0, 0, h))
            + shine([
                make(
                    [
                        (x - .4, -2.52, h - 1.6), (x + .4, -2.52, h - 1.6), (x + .4, -2.52, h - .6),
                        (x - .4, -2.52, h - .6),
                    ],
                    [(0, 1, 2, 3)], ('honey_lt', 'yellow')[i % 2], smooth=False,
                ) for x in (-w/4, w/4)
            ])
        )
        parts += move(shapes, (along*math.cos(a) - far*math.sin(a), along*math.sin(a) + far*math.cos(a), 0), (0, 0, a))
    parts += dye(
        far_hills(*[(78*math.cos(a), 78*math.sin(a), some(22, 30), some(14, 24), 'hill') for a in np.arange(8)*.785]),
        dict(hill='night'),
    )
    moon = V(*MOON)/np.linalg.norm(MOON)*V(1, 1, .62)*112
    parts += shine([ball(moon, 8, 'cream', 16, 10)])
    shapes = Heap()
    rng = random.Random(5)
    for i in range(130):        # stars
        a, b = rng.uniform(0, 6.283), rng.uniform(.22, 1.3)
        p = 128*V(math.cos(a)*math.cos(b), math.sin(a)*math.cos(b), math.sin(b))
        u = np.cross(p, V(0, 0, 1))
        u = u/np.linalg.norm(u)
        v = np.cross(u, p)/128
        s = rng.uniform(.16, .42)
        shapes.add([p + u*s, p + v*s, p - u*s, p - v*s], [(0, 1, 2, 3), (3, 2, 1, 0)], ('white', 'sky', 'cream')[i % 3])
    return parts + shine(shapes.done())

if __name__ == '__main__':
    reset()
    floor = ground()
    seen = dress(rows, HOW) + edges() + trimmings() + beyond()
    build(
        'old_china_town',
        [o for o in seen if 'solid' not in o],
        floor,
        Light('old_china_town', X0, Y0, X1, Y1),
        MOON, (.52, .54, .78), (.40, .34, .56), detail=detail, dusk=(.43, .47, .74),
    )
