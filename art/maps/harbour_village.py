# makes maps/harbour_village*.glb
# makes maps/harbour_village_light.jpg
"""Harbour Village: 68 by 50 metres on a fresh morning. Blue starts in the east (+x), red in the west.

The mole with its long view lies in the north (-y), the basin with a fishing boat in the middle, the village street in
the south. The north stays open: the sea is what people remember."""
from mural import *

SUN_HERE = (-.42, .50, .75)
BASIN = (-13, -15, 13, 2)       # x0, y0, x1, y1
DEEP, SHALLOW, SEA = -1.05, -.5, -.15
EAST = 34
rows = read('harbour_village')

def lengthwise(parts, piece):
    """Turns what was built along x the way its box lies."""
    return move(parts, rot=(0, 0, 0 if piece.w >= piece.d else math.pi/2))

# ------------------------------------------------------------------ ground
def covered(x, y, edge=-.25):
    """Under something that stands on the ground."""
    for piece in rows:
        if (
            piece.kind in ('house', 'wall') and piece.at[2] < .1
            and abs((x - piece.at[0])*math.cos(piece.turn) + (y - piece.at[1])*math.sin(piece.turn)) < piece.w/2 + edge
            and abs((y - piece.at[1])*math.cos(piece.turn) - (x - piece.at[0])*math.sin(piece.turn)) < piece.d/2 + edge
        ):
            return True
    return False

def in_basin(x, y, edge=0):
    return BASIN[0] - edge < x < BASIN[2] + edge and BASIN[1] - edge < y < BASIN[3] + edge

def garden(x, y):
    """Above 0 where grass grows: behind the yard walls and at the houses."""
    return max(min(abs(x) - 26.6, 15.2 - abs(y - 1)) - .5 + .6*math.sin(y*.7)*math.cos(x), -1) if abs(x) > 26 else -1

def sheet(x0, y0, x1, y1, z, color, step=3.0):
    return tiles(x0, y0, x1, y1, z, step, lambda x, y: color)

def ground():
    x0, y0, x1, y1 = BASIN
    east = EAST + .4
    floors = [
        sheet(-east, y1, east, 24.3, -.03, 'path_dk'),
        sheet(-east, -26.4, x0, y1, -.03, 'path_dk'),
        sheet(x1, -26.4, east, y1, -.03, 'path_dk'),
        sheet(x0, -26.4, x1, y0, -.03, 'path_dk'),
    ]
    dry = lambda x, y: not in_basin(x, y, .75) and not covered(x, y)
    # village
    floors.append(slabs(
        -26, y1 + .8, 26, 24.2, lambda x, y: dry(x, y) and abs(x) < 25.8, 0, (1.2, 2.0), (.95, 1.35),
        ('path', 'cream_dk', 'path', 'cream'), .06,
    ))
    # quay
    floors.append(slabs(
        -26, -19.9, 26, y1 + .8, lambda x, y: dry(x, y) and abs(x) < 25.8, 0, (1.3, 2.2), (1.2, 1.6),
        ('stone_lt', 'path', 'stone_lt', 'cream'), .06,
    ))
    # mole
    floors.append(slabs(
        -26, -26.3, 26, -20.1, lambda x, y: dry(x, y), 0, (1.9, 2.8), (1.5, 1.56), ('stone_lt', 'cream', 'stone_lt'),
        .07,
    ))
    for s in (-1, 1):
        floors.append(slabs(
            min(s*26.2, s*34), -18.6, max(s*26.2, s*34), 18.6, lambda x, y: not covered(x, y) and garden(x, y) < -.2, 0,
            (1.1, 1.7), (1.0, 1.3), ('path', 'path_dk', 'path'), .06,
        ))
    for s in (-1, 1):
        floors.append(area(garden, min(s*26, s*east), -19, max(s*26, s*east), 19, 1.0, .03, 'grass', 'grass_dk', .07))
    # the bed of the basin: shallow at the sides, deep in the middle
    floors += [
        sheet(x0, y0, -7, y1, SHALLOW, 'sand'),
        sheet(7, y0, x1, y1, SHALLOW, 'sand'),
        sheet(-5.5, y0, 5.5, y1, DEEP, 'sand_dk'),
    ]
    for s in (-1, 1):
        floors.append(make(
            [(s*7, y0, SHALLOW), (s*7, y1, SHALLOW), (s*5.5, y1, DEEP), (s*5.5, y0, DEEP)], [(0, 1, 2, 3)[::s]], 'sand',
            smooth=False,
        ))
    for piece in rows:
        if piece.name == 'slipway':
            floors += move(
                [make(
                    [
                        (-piece.w/2, -piece.d/2, .01),
                        (piece.w/2, -piece.d/2, .01),
                        (piece.w/2, piece.d/2, piece.h + .01),
                        (-piece.w/2, piece.d/2, piece.h + .01),
                    ],
                    [(0, 1, 2, 3)], 'stone', smooth=False,
                )],
                piece.at, (0, 0, piece.turn),
            )
    return [g for g in floors if g]

def detail(X, Y):
    g = noise(X, Y, 8, 4)
    f = noise(X, Y, 2.1, 5)
    k = .86 + .10*g + .06*f
    out = k[..., None]*V(1, 1, 1)
    wet = np.clip(
        1 - np.maximum(np.maximum(BASIN[0] - X, X - BASIN[2]), np.maximum(BASIN[1] - Y, Y - BASIN[3]))/.7, 0, 1
    )
    inside = (X > BASIN[0]) & (X < BASIN[2]) & (Y > BASIN[1]) & (Y < BASIN[3])
    out = out*(1 - .22*np.where(inside, 0, wet)[..., None]*V(1, .8, .6))
    net = .5 + .5*np.sin(X*2.3 + 2*np.sin(Y*1.1))*np.sin(Y*2.6 + 2*np.sin(X*.9))    # light dances on the sea bed
    return np.where(inside[..., None], out*(.82 + .30*np.clip(net*1.6 - .6, 0, 1)[..., None]), out)

# ------------------------------------------------------------------ houses
BLUES = ('team', 'sea', 'mint_dk')

def windows(length, h, n, color, up=False, z=1.05):
    return [
        o for i in range(n)
        for o in move(window_of(.72, .95, color), ((i - (n - 1)/2)*length/n, 0, z if not up else h - 1.55))
    ]

def villa(piece, color='team', roof='flat', walls='wall', n=2, floors=1):
    front = move(door(1.0, 1.95, color), (-piece.w*.28, 0, 0)) + move(window_of(.8, 1.0, color), (piece.w*.2, 0, 1.0))
    back = windows(piece.w, piece.h, n, color)
    sides = {0: front, 2: back, 1: windows(piece.d, piece.h, 1, color), 3: windows(piece.d, piece.h, 1, color)}
    if piece.h > 4:
        for k in range(4):
            sides[k] = sides[k] + windows(
                piece.w if k % 2 == 0 else piece.d, piece.h, 2 if k % 2 == 0 else 1, color, True
            )
    parts = facade(piece.w, piece.d, piece.h - .1, sides, 2.2, walls)
    for k in range(4):
        length, far = (piece.w, piece.d) if k % 2 == 0 else (piece.d, piece.w)
        parts += move(
            centred(row(length + .1, .14, 0, .42, 2.6, ('stone', 'stone_dk', 'stone')), length + .1),
            (far/2*math.sin(k*math.pi/2), -far/2*math.cos(k*math.pi/2), 0),
            (0, 0, k*math.pi/2),
        )
    for turn in (0, math.pi):
        # bougainvillea
        parts += move(
            move(
                ivy(piece.w/2 - 1.25, piece.w/2 - .05, min(piece.h, 4) - .2, 14, ('gem', 'gem_lt', 'gem')),
                (0, -piece.d/2 - .03, 0),
            ),
            rot=(0, 0, turn),
        )
    return parts + (
        flat_roof(piece.w, piece.d, piece.h, 'path', color if piece.h < 3 else 'stone_lt') if roof == 'flat' else []
    )

def roof_for(piece):
    return (
        [box((0, 0, -.05), (piece.w, piece.d, .12), 'wood_lt', 0)]
        + tiled_roof(
            piece.w, piece.d, piece.h,
            ('roof', 'roof_dk', 'roof_lt') if abs(piece.at[0]) > 3 else ('team', 'team_dk', 'team_lt'),
            5 if piece.w > 5 else 4,
        )
    )

def chapel(piece):
    parts = villa(piece, 'team', None, 'white', 2)
    up = 5.0
    return parts + [
        box((0, piece.d/2 - .5, up + 2.9), (1.5, .8, 2.0), 'white', .04, 1),
        ball((0, piece.d/2 - .5, up + 3.1), .32, 'brass', 8, 5),
        box((0, piece.d/2 - .5, up + 4.0), (1.8, 1.1, .2), 'team', 0),
        box((0, piece.d/2 - .5, up + 4.6), (.12, .12, 1.0), 'yellow', 0),
        box((0, piece.d/2 - .5, up + 4.7), (.55, .12, .12), 'yellow', 0),
    ]

def hall(piece):
    """Open arches, a striped cloth and fish on ice."""
    counter = lambda x, w: (
        fronts([(x, .4, w, .8)], 'wood', -.11) + fronts([(x, .98, w, .4)], 'water_lt', -.11)
        + fronts([(x, .8, w, .1)], 'wood_lt', -.12)
        + cut_out(-.12, 'steel', fish_shape(x - w*.2, 1.06, .4, 1), fish_shape(x + w*.26, .97, .34, 1))
        + cut_out(-.13, 'orange', fish_shape(x + w*.08, 1.12, .36, -1))
        + fronts([(x + k*w*.27, 1.9, .04, .3) for k in (-1, 1)], 'wood_dk', -.11)
        + cut_out(-.12, 'yellow', *[round_spot(x + k*w*.27, 1.7, .1, 6) for k in (-1, 1)])
    )
    arch = lambda length, n: [
        o for i in range(n) for x in [(i - (n-1)/2)*length/n]
        for o in [
            box((x, -.02, 1.15), (length/n*.66, .1, 2.3), 'sea', 0),
            box((x, -.05, 1.1), (length/n*.54, .1, 2.2), 'char', 0),
        ] + counter(x, length/n*.54)
    ]
    parts = (
        facade(
            piece.w, piece.d, piece.h - .1,
            {0: arch(piece.w, 2), 2: arch(piece.w, 2), 1: arch(piece.d, 3), 3: arch(piece.d, 3)}, 2.2, 'wall',
        )
        + flat_roof(piece.w, piece.d, piece.h, 'path_dk', 'orange')
    )
    for k in range(4):
        length, far = (piece.w, piece.d) if k % 2 == 0 else (piece.d, piece.w)
        parts += move(
            move(awning(length - .2, .8, 2.75, .35, ('team', 'white')), (0, -far/2, 0)), rot=(0, 0, k*math.pi/2)
        )
    return parts

def shed(piece):
    parts = facade(
        piece.w, piece.d, piece.h - .1,
        {
            k: [
                box(
                    ((i - 2)*(piece.w if k % 2 == 0 else piece.d)/5, -.03, piece.h/2 - .1), (.09, .07, piece.h - .25),
                    'wood_dk', 0,
                ) for i in range(5)
            ] for k in range(4)
        },
        2.2, 'wood',
    )
    return parts + flat_roof(piece.w, piece.d, piece.h, 'wood_lt', 'wood_dk')

def lighthouse(piece):
    """The landmark: red and white bands, a gallery and a lamp."""
    r, h, up = 2.2, piece.h - 3.0, (0, 0, 1)
    n = 6
    z = np.linspace(.5, h, n + 1)
    rad = np.linspace(r*1.0, r*.74, n + 1)
    parts = ring_of(r*1.03, 13, 0, .55, .5, ('stone', 'stone_lt'))
    parts += [
        sweep([(0, 0, a), (0, 0, b)], [ra, rb], 'red' if i % 2 else 'white', 16, axis=up, caps=(0, 0))
        for i, (a, b, ra, rb) in enumerate(zip(z, z[1:], rad, rad[1:]))
    ]
    parts += [
        sweep(
            [(0, 0, h - .1), (0, 0, h + .25), (0, 0, h + .3)], [r*.74, r*1.06, r*1.06], ['stone_lt', 'stone'], 16,
            axis=up, caps=(0, 2),
        ),
        sweep([(0, 0, h + 1.1), (0, 0, h + 1.2)], [r*1.03, r*1.03], 'red', 16, axis=up, caps=(0, 0)),
    ]
    parts += [
        box((r*1.02*math.cos(a), r*1.02*math.sin(a), h + .7), (.09, .09, .9), 'red', 0, rot=(0, 0, a))
        for a in np.arange(10)*.6283
    ]
    parts += (
        [sweep([(0, 0, h + .3), (0, 0, h + 2.1)], [r*.56, r*.56], 'yellow', 10, axis=up, caps=(0, 0))]
        + [
            box((r*.58*math.cos(a), r*.58*math.sin(a), h + 1.2), (.12, .12, 1.8), 'white', 0, rot=(0, 0, a))
            for a in np.arange(6)*1.0472
        ]
    )
    parts += [
        sweep(
            [(0, 0, h + 2.05), (0, 0, h + 2.3), (0, 0, h + 3.3), (0, 0, h + 3.7)], [r*.78, r*.72, r*.18, .05],
            ['red', 'red', 'foe_dk'], 12, axis=up, caps=(2, 1),
        ),
        ball((0, 0, h + 3.9), .2, 'yellow', 6, 4),
    ]
    for t in (0, math.pi):
        parts += move(
            move(door(1.1, 2.0, 'team'), (0, -r*1.02, 0)) + move(window_of(.6, .8, None), (0, -r*.90, 5.0))
            + move(window_of(.6, .8, None), (0, -r*.84, 8.2)),
            rot=(0, 0, t),
        )
    return parts

# ------------------------------------------------------------------ boats and gear
def fishing_boat(piece):
    """Broad and flat like its box, which lies north and south."""
    parts = (
        move(hull(piece.d, piece.w, piece.h - .05, ('red', 'white', 'team'), .9, 'wood', .86), rot=(0, 0, math.pi/2))
        + planks(piece.w - .5, piece.d - .4, piece.h, ('wood', 'wood_lt'), .62, .06)
    )
    for y in (-3.1, 3.1):
        parts += [
            sweep([(0, y, piece.h), (0, y, piece.h + 6.2)], [.13, .09], 'wood_lt', 6, caps=(0, 1)),
            box((0, y, piece.h + 4.6), (3.2, .12, .12), 'wood_dk', 0),
        ]
    return parts + garland((0, -3.1, piece.h + 6), (0, 3.1, piece.h + 6), .5, ('orange', 'yellow', 'white', 'red'))

def wheelhouse(piece):
    pane = lambda w: move(window_of(w, .7, None, 'wood'), (0, 0, 1.15))
    return (
        facade(
            piece.w, piece.d, piece.h - .1, {0: pane(1.6), 1: door(.8, 1.8, 'red'), 2: pane(1.6), 3: pane(2.2)}, 2,
            'white',
        )
        + flat_roof(piece.w, piece.d, piece.h, 'red', 'white', .3)
    )

def rail(piece):
    length, t = max(piece.w, piece.d), min(piece.w, piece.d)
    n = round(length/1.1)
    parts = (
        [
            box((0, 0, piece.h - .07), (length, t, .14), 'wood_lt', .02, 1),
            box((0, 0, piece.h*.45), (length, .09, piece.h*.8), 'white', 0),
        ]
        + [
            box(((i - n/2)*length/n*.96, 0, piece.h/2 - .03), (.16, t*.8, piece.h - .06), 'red', 0)
            for i in range(n + 1)
        ]
    )
    return lengthwise(parts, piece)

def parapet(piece):
    return [
        box((0, 0, piece.h/2 - .03), (piece.w, piece.d, piece.h - .06), 'wall', 0),
        box((0, 0, piece.h - .05), (piece.w + .08, piece.d + .08, .1), 'team', 0),
    ]

def rowing_boat(piece):
    """Covered with cloth, since heroes stand on it."""
    length, w = max(piece.w, piece.d), min(piece.w, piece.d)
    c = rnd.choice((('team', 'white', 'orange'), ('mint', 'white', 'wood_dk'), ('orange', 'white', 'team')))
    parts = hull(length, w, piece.h, c, .62, 'cream', .45)
    parts += [box((x, 0, piece.h + .005), (.10, w*.86, .03), c[0], 0) for x in (-length*.28, 0, length*.28)]
    return lengthwise(parts, piece)

def trestles(piece):
    parts = move(hull(piece.w, piece.d, piece.h - .45, ('orange', 'white', 'team'), .45, 'cream', .4), (0, 0, .45))
    return (
        parts + [box((x, 0, .3), (.3, piece.d*.9, .6), 'wood_dk', 0) for x in (-piece.w*.3, piece.w*.3)]
        + [box((0, 0, .22), (piece.w*.8, .2, .2), 'wood', 0), box((0, 0, .3), (piece.w*.86, piece.d*.5, .5), 'char', 0)]
    )

def rack(piece, cloth, stripe, float_=None):
    """Posts with a cloth or a net over them."""
    length = max(piece.w, piece.d)
    parts = (
        [box((x, 0, piece.h/2), (.16, .16, piece.h), 'wood_dk', 0) for x in (-length/2 + .1, length/2 - .1)]
        + [box((0, 0, piece.h - .08), (length, .14, .14), 'wood', 0)]
    )
    heap = Heap()
    n = round(length/1.0)
    for s in (-1, 1):
        for i in range(n):
            x0, x1 = -length/2 + .12 + (length - .24)*i/n, -length/2 + .12 + (length - .24)*(i+1)/n
            y = [s*(.10 + .26*(k % 2)*.5 + .05) for k in (i, i + 1)]
            heap.add(
                [
                    (x0, s*.08, piece.h - .02), (x1, s*.08, piece.h - .02), (x1, y[1] + s*.16, .12),
                    (x0, y[0] + s*.16, .12),
                ],
                [(0, 3, 2)[::-s], (0, 2, 1)[::-s]], stripe if i % 3 == 1 else cloth,
            )
    if float_:               # ropes over the cloth: it is a net that dries
        def on(x, z, s, out=.06):
            k = min(max((x + length/2 - .12)/(length - .24)*n, 0), n - 1e-6)
            i = int(k)
            foot = [.31 + .13*(j % 2) for j in (i, i + 1)]
            return (
                x, s*(.08 + ((foot[0] + (foot[1] - foot[0])*(k - i)) - .08)*(piece.h - .02 - z)/(piece.h - .14) + out),
                z,
            )
        wide, high = (length - .3)/round(length/.7), (piece.h - .2)/3
        for s in (-1, 1):
            for i in range(round(length/.7)):
                for j in range(3):
                    x, z = -length/2 + .15 + i*wide, .14 + j*high
                    for a, b in (((x, z), (x + wide, z + high)), ((x, z + high), (x + wide, z))):
                        heap.add(
                            [
                                on(a[0], a[1] - .022, s), on(b[0], b[1] - .022, s), on(b[0], b[1] + .022, s),
                                on(a[0], a[1] + .022, s),
                            ],
                            [(0, 1, 2)[::-s], (0, 2, 3)[::-s]], 'rope',
                        )
    parts += heap.done()
    if stripe == 'red':      # an anchor on the sail; it leans like the cloth
        on = lambda *outlines: [
            o for turn in (0, math.pi) for q in cut_out(0, 'team', *outlines)
            for o in move([q], (0, -.30, 1.3), (-.15, 0, 0)) for o in move([o], rot=(0, 0, turn))
        ]
        parts += on(
            [(-.09, -.75), (.09, -.75), (.09, .5), (-.09, .5)],
            [(-.42, .22), (.42, .22), (.42, .38), (-.42, .38)],
            [(0, -.95), (.34, -.82), (.66, -.42), (.44, -.46), (.22, -.68), (0, -.74)],
            [(0, -.95), (0, -.74), (-.22, -.68), (-.44, -.46), (-.66, -.42), (-.34, -.82)],
            round_spot(0, .62, .2, 8),
        )
    if float_:
        parts += [
            ball((-length/2 + .35 + i*(length - .7)/3, s*.2, z), .12, float_, 6, 4)
            for i in range(4) for s in (-1, 1) for z in (piece.h - .3,)
        ]
    return lengthwise(parts, piece)

def barrels(piece):
    parts = []
    length = max(piece.w, piece.d)
    for i in range(4):
        parts += move(keg(.9, 1.15, ('team', 'orange', 'mint')[i % 3]), ((i - 1.5)*length/4, 0, 0))
    for i in range(4):
        parts += move(keg(.9, 1.15, ('orange', 'mint', 'team')[i % 3]), ((i - 1.5)*length/4, 0, 1.15))
    return lengthwise(parts, piece)

def fish(piece):
    """Low boxes full of silver and orange fish."""
    parts = []
    n = 2
    for i in range(n):
        w = piece.w/n
        parts += move(
            [
                box(
                    (0, 0, piece.h/2 - .02), (w - .06, piece.d, piece.h - .04), 'wood_lt' if i else 'wood', 0,
                    top='sea_lt',
                ),
                box((0, -piece.d/2, piece.h*.7), (w - .02, .05, .14), 'team', 0),
                box((0, piece.d/2, piece.h*.7), (w - .02, .05, .14), 'team', 0),
            ],
            ((i - (n-1)/2)*w, 0, 0),
        )
        for k in range(5):
            parts += move(
                [ball((0, 0, piece.h - .02), (.23, .08, .05), 'steel_lt' if k % 2 else 'orange', 6, 3)],
                ((i - (n-1)/2)*w + some(-.3, .3), some(-.22, .22), 0),
            )
    return parts

def stand(piece):
    length, t = max(piece.w, piece.d), min(piece.w, piece.d)
    parts = (
        [
            box((0, 0, .45), (length - .06, t - .1, .9), 'wood', 0),
            box((0, 0, .95), (length, t, .1), 'wood_lt', 0),
            box((0, 0, 1.6), (length - .3, .14, 1.3), 'sea', 0),
        ]
        + [box((a*(length/2 - .08), 0, 1.2), (.13, .13, 2.4), 'wood_dk', 0) for a in (-1, 1)]
    )
    for turn in (0, math.pi):
        parts += move(awning(length + .1, .75, 2.7, .38, ('team', 'white')), rot=(0, 0, turn))
    parts += [
        ball(((i - 1.5)*.7, s*.28, 1.1), (.18, .13, .14), ('orange', 'leaf_lt', 'yellow', 'red')[(i + s) % 4], 6, 4)
        for i in range(4) for s in (-1, 1)
    ]
    return lengthwise(parts, piece)

def well(piece):
    r = piece.w/2 - .25
    parts = (
        ring_of(r, 12, 0, piece.h - .04, .5, ('stone', 'stone_lt', 'wall'))
        + [sweep([(0, 0, .68), (0, 0, .69)], [r, .01], 'water', 12, caps=(0, 0))]
    )
    return (
        parts + [box((x, 0, 1.6), (.16, .16, 3.0), 'wood_dk', 0) for x in (-r, r)]
        + move(tiled_roof(r*2, 1.7, .9, ('team', 'team_dk', 'team_lt'), 3, .15, 'wood', .3), (0, 0, 2.6))
        + [sweep([(-r, 0, 2.2), (r, 0, 2.2)], [.1, .1], 'wood', 6, (0, 0, 1))]
    )

def fish_shape(x, z, s, way):
    return [
        (x + way*s*a, z + s*b)
        for a, b in (
            (-.5, .0), (-.28, -.17), (.05, -.2), (.3, -.05), (.55, -.2), (.48, 0), (.55, .2), (.3, .05), (.05, .2),
            (-.28, .17),
        )[::way]
    ]

def white_wall(piece):
    """Waves and a shoal are painted on the plaster."""
    parts = dye(plain_wall(piece, bricks=0, piece=3.6), dict(stone='team', stone_lt='team_lt', stone_dk='stone_dk'))
    length, t = max(piece.w, piece.d), min(piece.w, piece.d)
    w = length - t - .3
    n = round(w/.4)
    waves = lambda z, k: skyline(w, .5, [z + .09*math.sin(i*math.pi/2 + k) for i in range(n + 1)])
    shoal = [
        ('orange' if i % 3 else 'mint_dk', fish_shape(
            ((i + .5)/round(w/1.3) - .5)*w*.86, 1.45 + .22*math.sin(i*2.2), .75, 1
        )) for i in range(round(w/1.3))
    ]
    return parts + move(
        mural((t - .08)*.41 + .012, ('sea_lt', waves(.52, 0)), ('sea', waves(.28, 2)), *shoal),
        rot=(0, 0, math.pi/2 if piece.d > piece.w else 0),
    )

def jetty(piece):
    parts = planks(piece.w, piece.d, piece.h, ('wood', 'wood_lt', 'wood'), .56, .12)
    return (
        parts
        + [
            sweep([(x, y, -1.1), (x, y, piece.h + .0)], [.14, .14], 'wood_dk', 6, caps=(0, 2))
            for x in (-piece.w/2 + .5, 0, piece.w/2 - .5) for y in (-piece.d/2 + .12, piece.d/2 - .12)
        ]
        + [box((0, 0, piece.h - .2), (piece.w, piece.d*.7, .1), 'wood_dk', 0)]
    )

def plank(piece):
    return (
        planks(piece.d, piece.w, piece.h, ('wood_lt', 'wood'), .62, .12)
        and move(planks(piece.d, piece.w, piece.h, ('wood_lt', 'wood'), .62, .12), rot=(0, 0, math.pi/2))
            + [box((s*(piece.w/2 - .12), 0, piece.h - .2), (.16, piece.d, .14), 'wood_dk', 0) for s in (-1, 1)]
    )

HOW = {
    'deck of the fishing boat': fishing_boat, 'wheelhouse': wheelhouse, 'rail': rail, 'bow rail': rail,
    'stern rail': rail, 'jetty': jetty, 'rowing boat': rowing_boat, 'lighthouse': lighthouse,
    'net loft': lambda p: villa(p, 'mint_dk'),
    'warehouse': lambda p: villa(p, 'orange', None, 'wall'),
    'customs house': lambda p: villa(p, 'team', None, 'white', 3),
    'fish boxes': fish, 'boat yard wall': white_wall,
    'sail on a drying rack': lambda p: rack(p, 'white', 'red'),
    'rope works': lambda p: villa(p, 'mint_dk', None, 'wall', 3),
    'boat on trestles': trestles, 'stacked barrels': barrels,
    'crate': lambda p: chest(p.w, p.d, p.h, 'team'),
    'blue house': lambda p: villa(p, 'sea', 'flat', 'sea_lt'),
    'white house': lambda p: villa(p, 'team', 'flat', 'white'),
    'fish box to climb': lambda p: chest(p.w, p.d, p.h, 'orange', ('wood_lt', 'wood')),
    'stacked fish boxes': lambda p: chest(p.w, p.d, p.h/2, 'orange', ('wood_lt', 'wood'))
        + move(chest(p.w, p.d, p.h/2, 'team', ('wood_lt', 'wood')), (0, 0, p.h/2)),
    'tall house': lambda p: villa(p, 'team', None, 'white'),
    'sailmaker': lambda p: villa(p, 'orange', 'flat', 'wall'),
    'plank from roof to roof': plank, 'parapet': parapet, 'boat shed between the houses': shed, 'fish hall': hall,
    'well': well, 'chapel': chapel,
    'market stand': stand,
    'net rack': lambda p: rack(p, 'pine', 'pine', 'orange'),
    'shed': shed, 'steep roof': roof_for,
}

def quay_walls():
    """What holds the ground back from the water."""
    x0, y0, x1, y1 = BASIN
    parts = []
    for ax, ay, bx, by in ((x0, y0, x0, y1), (x1, y0, x0, y0), (x1, y1, x1, y0), (x0, y1, x1, y1)):
        length = math.hypot(bx - ax, by - ay)
        parts += move(
            [panel(length, 1.1, 0, 2.2, 'stone_dk', -1.1)]
            + move(row(length, .66, -.24, .245, 2.6, ('stone_lt', 'stone'), jut=0), (0, .30, 0)),
            (ax, ay, 0),
            (0, 0, math.atan2(by - ay, bx - ax)),
        )
    parts += move(
        [panel(2*EAST + 20, 3, 0, 6, 'stone_dk', -3)]
        + move(row(2*EAST, .8, -.2, .42, 3.2, ('stone_lt', 'stone')), (10, .2, 0)),
        (-EAST - 10, -26.5, 0),
    )
    for x in range(-24, 25, 8):
        parts += [sweep(
            [(x, -26.1, 0), (x, -26.1, .45), (x, -26.1, .5), (x, -26.1, .62)], [.2, .17, .27, .2],
            ['char', 'char', 'orange'], 8, axis=(0, 0, 1), caps=(0, 2),
        )]
    return parts

def blue_wall(length, stone):
    return dye(
        wall(0, 0, length, 0, 3.1, .7, back=False, ends=False, bricks=0, piece=stone),
        dict(stone='team', stone_dk='team', stone_lt='team_lt'),
    )

def edges():
    """Walls where the map ends between the houses."""
    parts = []
    for s in (-1, 1):
        for y0, y1 in ((-19.2, 19),):
            parts += move(blue_wall(y1 - y0, 6), (s*34.2, y1 if s > 0 else y0, 0), (0, 0, -s*math.pi/2))
    for x0, x1 in ((-26.2, -23.8), (-7.8, -2.8), (2.8, 7.8), (23.8, 26.2)):
        parts += move(blue_wall(x1 - x0, 5), (x0, 24.0, 0))
    return parts

def trimmings():
    parts = []
    for s in (-1, 1):
        parts += (
            garland((s*8, 4.7, 3.5), (s*20.5, 17.2, 4.1), .9, ('orange', 'white', 'team', 'yellow'))
            + garland((0, 8.9, 3.3), (s*10.6, 17.2, 3.0), .5, ('white', 'orange', 'yellow', 'team'))
            + garland((0, -16.4, 7.5), (s*19.6, -15.2, 4.6), 1.6, ('red', 'white', 'yellow', 'white'))
        )
        for x, y, c in (
            (5.0, 10.8, 'gem'), (21.9, 4.5, 'gem'), (14.7, 10.9, 'orange'), (7.2, 17.0, 'gem'), (4.9, -16.1, 'orange'),
            (26.4, 3.3, 'yellow'), (26.4, -4.6, 'gem'), (3.4, 19.5, 'gem'),
        ):
            parts += pot(s*x, y, 1, c)
        for i in range(5):
            # flowers climb over the walls of the camps
            parts += move(
                ivy(-1.7, 1.7, 3.35, 22, ('gem', 'gem_lt', 'gem')), (s*33.82, -15 + 7.4*i, 0), (0, 0, -s*math.pi/2)
            )
    n = 0
    while n < 23:
        x, y = some(-33.4, 33.4), some(-18, 18)
        if garden(x, y) < .3 or covered(x, y, .3):
            continue
        parts += grass(x, y, some(.8, 1.3)) if n % 3 else bloom(x, y, rnd.choice(('white', 'yellow', 'gem_lt')))
        n += 1
    return parts

def beyond():
    """The village climbs the hills behind; islands and a sail lie on the sea."""
    parts = (
        [make(
            [
                (-34.6, 24, -.4), (34.6, 24, -.4), (34.6, -26, -.4), (60, -30, -.9), (140, -44, -.9), (140, 140, 3),
                (-140, 140, 3), (-140, -44, -.9), (-60, -30, -.9), (-34.6, -26, -.4),
            ],
            [(0, 1, 5, 6), (1, 2, 3, 4, 5), (0, 6, 7, 8, 9)],
            'hill', smooth=False,
        )]
        + far_hills(
            (0, 62, 44, 15, 'hill'), (-52, 50, 26, 13, 'hill2'), (52, 52, 28, 14, 'hill2'), (-74, 10, 24, 14, 'hill2'),
            (76, 8, 24, 15, 'hill2'), (-62, 26, 18, 9, 'hill'), (62, 26, 18, 9, 'hill'), (-60, -95, 20, 7, 'hill2'),
            (48, -110, 26, 9, 'hill2'),
        )
    )
    for i in range(26):
        side = i % 2*2 - 1
        a = some(0, 1)
        x, y, z = (
            (some(-34, 34), some(28, 36), some(1, 3.4)) if i < 14 else (side*some(38, 47), some(-12, 24), some(0, 3))
        )
        w, d, h = some(3, 5), some(3, 5), some(3, 5) + (2 if i % 3 == 0 else 0)
        parts += move(
            [
                box((0, 0, h/2 - 1), (w, d, h + 2), ('white', 'wall', 'white', 'cream')[i % 4], 0),
                box((0, 0, h + .1), (w + .3, d + .3, .25), ('team', 'roof', 'stone_lt')[i % 3], 0),
            ]
            + [box((x0, -d/2, h - 1.1), (.7, .1, .9), 'team' if i % 3 else 'roof', 0) for x0 in (-w/4, w/4)],
            (x, y, z), (0, 0, 0 if i < 14 else -side*math.pi/2),
        )
    for i, (x, y) in enumerate(((-22, 27.5), (-4, 28), (14, 27), (27, 28), (-38, 14), (38, -2), (-38, -8), (37.5, 17))):
        parts += distant_tree(x, y, some(1.0, 1.4), i)
    for x, y, s in ((26, -70, 1.6), (-34, -88, 2.2)):
        parts += move(
            hull(4, 1.4, .9, ('white', 'white', 'team'), .5, 'wood', .3)
            + [
                plate([(-.2, 1.0), (2.0, 1.0), (-.2, 5.2)], 0, .05, 'white', 0, axis='y'),
                plate([(-.5, 1.0), (-1.8, 1.0), (-.5, 4.4)], 0, .05, 'orange', 0, axis='y'),
            ],
            (x, y, -.6), (0, 0, .3), s,
        )
    for i in range(9):
        # gulls
        x, y, z = some(-26, 26), some(-46, -22), some(8, 15)
        parts.append(make(
            [(-.9, .1, .25), (-.1, 0, 0), (0, .25, .03), (.1, 0, 0), (.9, .1, .25), (0, -.3, 0)],
            [(0, 1, 2), (2, 3, 4), (1, 5, 3), (2, 1, 0), (4, 3, 2), (3, 5, 1)],
            'white', smooth=False,
        ))
        move(parts[-1:], (x, y, z), (0, 0, some(0, 6)))
    for x, y, z, s in ((-50, -70, 26, 7), (10, -95, 30, 9), (70, -60, 30, 7), (0, 80, 44, 8)):
        parts += cloud(x, y, z, s)
    return parts

def water():
    x0, y0, x1, y1 = BASIN
    return tinted(
        [
            tiles(x0, y0, x1, y1, SEA, 3, lambda x, y: 'cyan'),
            tiles(
                -147, -147, 147, -26.5, -.55, 12, lambda x, y: 'cyan' if y > -42 else 'water' if y > -75 else 'sea_lt'
            ),
        ],
        'Water',
    )

def lime(p, swatch, normal):
    """Whitewash, a little yellow from below."""
    return V(1, .985, .93)*(.93 + .07*np.clip(p[2]/2, 0, 1)) if swatch == 'stone_lt' else sunlit(p, swatch, normal)

if __name__ == '__main__':
    reset()
    floor = ground()
    seen = dye(dress(rows, HOW) + quay_walls() + edges() + trimmings() + beyond(), dict(white='stone_lt'))
    build(
        'harbour_village',
        [o for o in seen if 'solid' not in o],
        floor,
        Light('harbour_village', -34.4, -26.6, 34.4, 24.4),
        SUN_HERE, (.60, .65, .80), (.44, .42, .52), detail=detail, paint=lime, extra=dict(water=water()),
    )
