# makes maps/belfry_square*.glb
# makes maps/belfry_square_light.jpg
"""Belfry Square: 60 by 60 metres in late gold light. Blue starts in the south (-y), red in the north.

Three ways lead across: the market terrace in the west under the bell tower, which is seen from everywhere; the paved
ring in the middle; the garden with its clipped hedges and the old oak in the east."""
from layout import *

SIZE = 30
HIGH = 1.8                  # floor of the terrace
SUN_HERE = (-.60, -.50, .60)
BELL = (-23.6, 0)
OAK = (21.5, 0)
BOLT = [(.12, .45), (-.30, -.06), (-.04, -.06), (-.14, -.45), (.30, .08), (.04, .08)]

# ------------------------------------------------------------------ ground
WALKS = [
    ([(7.4, -27), (13.8, -23.6), (15.2, -17), (20.6, -14), (20.8, -9), (15.4, -7.6), (15.0, 0)], 1.35),
    ([(20.8, -9), (26.6, -9.2), (27, 0)], .9),
    ([(12, -23.4), (0, -25)], 2.4),
    ([(15, -4), (11, -5.8)], 1.1),
]

def walk(x, y):
    """Below 0 on the garden's paths; the same for both halves."""
    p = V(x, -abs(y))
    best = 9
    for points, half in WALKS:
        for a, b in zip(points, points[1:]):
            a, b = V(*a), V(*b)
            d = b - a
            best = min(best, np.linalg.norm(p - a - d*np.clip((p - a) @ d / (d @ d), 0, 1)) - half)
    return best + .2*math.sin(x*1.1)*math.cos(y*.9)

def on_terrace(x, y, edge=0):
    return x < -14 - edge and abs(y) < 11 - edge

def court(x, y):
    return max(abs(x + .2) - 11.7, abs(y) - 20.2)    # below 0 in the paved court

def market(x, y):
    return max(x + 10.8 + .3*math.sin(y*.8), 11 - abs(y), abs(y) - 24.5)

def camp(x, y):
    return max(abs(x) - 9.6, 20 - abs(y), abs(y) - 28.6) + .25*math.sin(x*1.3 + 1)

def lawn(x, y):
    """Above 0 on grass."""
    return min(walk(x, y), court(x, y), market(x, y), camp(x, y), 12 if not on_terrace(x, y, -.3) else -1)

def ground():
    size = SIZE
    floors = [area(lawn, -size, -size, size, size, .9, .03, 'grass', 'grass_dk', .07)]
    floors += [flat([[(-size, -size), (size, -size), (size, size), (-size, size)]], -.03, 'dirt')]
    inner = lambda x, y: math.hypot(x, y) > 8.7
    floors.append(slabs(
        -12, -20.4, 11.6, 20.4, lambda x, y: court(x, y) < -.35 and inner(x, y), 0, (.9, 1.8), (.85, 1.25),
        ('path', 'path', 'path', 'path_dk', 'stone_lt'),
    ))
    floors.append(slabs(
        -size, -24.8, -12, 24.8, lambda x, y: market(x, y) < -.3 and not on_terrace(x, y, -.6), 0, (.8, 1.3), (.8, 1.1),
        ('path_dk', 'path', 'path_dk', 'sand'),
    ))
    floors.append(slabs(
        -10, -28.6, 10, -20.4, lambda x, y: camp(x, y) < -.5, 0, (.9, 1.5), (.8, 1.1), ('path', 'stone_lt', 'path_dk')
    ))
    floors.append(slabs(
        -10, 20.4, 10, 28.6, lambda x, y: camp(x, y) < -.5, 0, (.9, 1.5), (.8, 1.1), ('path', 'stone_lt', 'path_dk')
    ))
    floors += [
        flat([[(-29.6, -11), (-14, -11), (-14, 11), (-29.6, 11)]], HIGH - .03, 'path_dk'),
        slabs(
            -29.6, -10.8, -14.6, 10.8, lambda x, y: x < -14.9 and abs(y) < 10.3, HIGH, (1.1, 1.2), (1.15, 1.2),
            ('path', 'cream', 'path', 'stone_lt'), .06,
        ),
    ]
    return [g for g in floors + ring() if g]

def ring():
    """Paved circle in the middle; the orange stones mark the zone that the teams contend for."""
    outlines, swatches = [], []
    for r0, r1, n, colors in (
        (0, .7, 1, ('cream',)),
        (.75, 1.75, 9, ('path', 'stone_lt')),
        (1.82, 2.72, 14, ('stone_lt', 'path')),
        (2.79, 3.12, 24, ('orange', 'yellow')),
        (3.20, 4.5, 18, ('path', 'path', 'path_dk')),
        (4.57, 6.0, 22, ('path_dk', 'path')),
        (6.07, 7.5, 26, ('path', 'path', 'path_dk')),
        (7.57, 8.6, 34, ('stone', 'stone_lt')),
    ):
        for i in range(n):
            if n == 1:
                outlines.append([(r1*math.cos(a*math.pi/8), r1*math.sin(a*math.pi/8)) for a in range(16)])
                swatches.append(colors[0])
                continue
            outlines.append(ring_stone(r0, r1, i, n, .035))
            swatches.append(colors[i % len(colors)])
    bolt = [(x*1.15, z*1.15) for x, z in BOLT]
    return [flat(outlines, .005, swatches), flat([bolt[::-1]], .02, 'orange')]

def detail(X, Y):
    """Patches of lighter and darker ground, worn where people walk."""
    g = noise(X, Y, 9, 1)
    f = noise(X, Y, 2.3, 2)
    k = .84 + .12*g + .06*f
    return k[..., None]*V(1, 1, 1) + (g*.03)[..., None]*V(.6, .2, -1)

# ------------------------------------------------------------------ what stands there
side = lambda y: ('team', 'team_dk', 'team_lt') if y < 0 else ('foe', 'foe_dk', 'foe_lt')

def climbing_roses(piece):
    """They hang over both ends of a wall, on either side."""
    length, t = max(piece.w, piece.d), min(piece.w, piece.d)
    far = length/2 - t*.6
    c = rnd.choice((('gem', 'gem_lt'), ('cream', 'orange'), ('purple_lt', 'plum_lt')))
    return move(
        [
            o for turn in (0, math.pi)
            for o in move(move(ivy(far - min(2, far), far, piece.h - .14, 14, c), (0, -t/2 + .03, 0)), rot=(0, 0, turn))
        ],
        rot=(0, 0, 0 if piece.w >= piece.d else math.pi/2),
    )

def any_wall(piece):
    if abs(piece.w - piece.d) < .01:
        return post(0, 0, piece.h - .24, piece.w - .1)    # beside the gate
    parts = plain_wall(piece, piece=5, bricks=0) + climbing_roses(piece)
    if abs(piece.at[1]) > 20 and piece.w > 8:
        c = side(piece.at[1])
        parts += [
            o for x in (-2.4, 2.4) for t in (0, math.pi)
            for o in move(banner(0, -.46, 2.3, 0, c[0], c[2]), (x, 0, 0), (0, 0, t))
        ]
    return parts

def market_wall(piece):
    """Wall with a striped cloth below its capstones. The camera keeps 0.2 m away from what is solid: cloth that reaches
    no farther never hangs before it."""
    parts = plain_wall(piece, piece=5)
    c = rnd.choice((('orange', 'cream'), ('purple', 'cream'), ('mint', 'cream')))
    for t in (0, math.pi):
        parts += move(move(awning(piece.w - .5, .25, piece.h - .10, .20, c), (0, -.38, 0)), rot=(0, 0, t))
    return parts

def market_stand(piece):
    length, t = piece.w, piece.d
    parts = [
        box((0, 0, .45), (length - .1, t - .16, .9), 'wood', 0),
        box((0, 0, .95), (length, t, .12), 'wood_lt', .03, 1),
        box((0, 0, 1.65), (length - .3, .16, 1.5), 'wood_dk', 0),
    ]
    parts += [
        box((a*(length/2 - .09), b*(t/2 - .09), 1.3), (.13, .13, 2.6), 'wood_dk', 0) for a in (-1, 1) for b in (-1, 1)
    ]
    for turn in (0, math.pi):
        parts += move(
            awning(length + .2, t/2 + .18, 2.85, .30, ('orange', 'cream') if piece.at[1] < 0 else ('purple', 'cream')),
            rot=(0, 0, turn),
        )
    for s in (-1, 1):
        for i in range(5):
            parts.append(ball(
                ((i - 2)*.78, s*.38, 1.12), (.20, .17, .17), ('orange', 'leaf_lt', 'gem', 'yellow', 'red')[(i + s) % 5],
                7, 4,
            ))
    return parts

def window(piece):
    """Sill between two garden walls, with a beam that roses climb over."""
    parts = (
        stones(piece.w, piece.d, piece.h - .06, 1.0)
        + [box((0, 0, 2.86), (piece.w + 1.4, .34, .26), 'wood_dk', .04, 1, 'wood')]
        + [box((i*.55, 0, 3.05), (.12, 1.3, .14), 'wood', 0) for i in range(-2, 3)]
    )
    heap = Heap()
    for i in range(16):
        heap.leaf(
            V(some(-1.5, 1.5), some(-.4, .4), 3.16), V(0, 0, 1), V(some(-1, 1), some(-1, 1), 0)/1.2, .5,
            rnd.choice(('leaf', 'leaf_lt')),
        )
    return parts + heap.done() + [ball((some(-1.4, 1.4), some(-.5, .5), 3.2), .12, 'gem_lt', 5, 3) for _ in range(6)]

def fruit(piece):
    return (
        [] if piece.w < .8 and piece.h > 1.08
        else keg(piece.w, piece.h, 'orange' if abs(piece.at[0]) > 20 else side(piece.at[1])[0])
    )

def any_crate(piece):
    return chest(piece.w, piece.d, piece.h, side(piece.at[1])[0] if abs(piece.at[1]) > 20 else 'orange')

def any_tree(piece):
    if piece.h < 1:
        parts = rock(0, 0, piece.w/1.68)
        parts[0].modifiers.new('Flat', 'TRIANGULATE')    # a bent face would hide itself
        return parts
    return light_tree(piece.w/.63, round(abs(piece.at[0]*7 + piece.at[1])))

def stones(length, depth, height, piece, swatches=('stone',)):
    """Like row(), but the stones touch: behind these stands no wall that would fill the gaps."""
    heap = Heap()
    n = round(length/piece)
    w = length/n
    for i in range(n):
        heap.bar(
            ((i + .5)*w - length/2, 0, 0), w, depth + some(-.06, .06), height + some(-.03, .03), rnd.choice(swatches),
            'stone_lt',
        )
    return heap.done()

def low_wall(piece):
    return move(
        stones(max(piece.w, piece.d), min(piece.w, piece.d), piece.h - .05, 1.5, ('stone', 'stone_lt', 'stone')),
        rot=(0, 0, 0 if piece.w > piece.d else math.pi/2),
    )

def fountain(piece):
    r = piece.w/2.1 - .15
    parts = (
        ring_of(r, 12, 0, .70, .42, ('stone', 'stone_lt'))
        + [sweep([(0, 0, 0), (0, 0, .62), (0, 0, .63)], [r, r*.95, .02], ['water', 'water'], 14, caps=(0, 0))]
    )
    return parts + [sweep(
        [(0, 0, z) for z in (.3, .9, 1.02, 1.10, 1.10, 1.02)], [.22, .17, .52, .60, .50, .05],
        ['stone', 'stone', 'stone_lt', 'stone_lt', 'water_lt'], 10, axis=(0, 0, 1), caps=(0, 0),
    )]

def turret(r, h, roof, flag):
    up = (0, 0, 1)
    parts = [sweep(
        [(0, 0, 0), (0, 0, h*.5), (0, 0, h)], [r*1.04, r*.97, r*.95], 'wall', 12, axis=up, caps=(0, 0)
    )] + ring_of(r*1.02, 8, h - .3, .34, .34)
    parts += cone_roof(h, r, [(0, 1.1, 1.42, .95), (.9, 1.0, 1.05, .5), (1.7, 1.0, .62, .03)], roof, 10)
    return parts + [
        sweep([(0, 0, h + 2.6), (0, 0, h + 3.9)], [.05, .035], 'wood_dk', 4, caps=(0, 0)),
        plate(
            [(.04, h + 3.82), (1.05, h + 3.6), (.78, h + 3.36), (1.05, h + 3.06), (.04, h + 3.15)], 0, .04, flag, 0,
            axis='y',
        ),
    ]

def corner(p):
    c = side(p.at[1])
    return turret(1.7, 5.2, (c[1], c[2], c[0]), c[0])

def bell_tower(piece):
    """The landmark: white shaft, open belfry, purple roof and a golden bolt on top."""
    r, h, up = 2.2, 8.6, (0, 0, 1)
    parts = [sweep(
        [(0, 0, z) for z in (0, .9, 2.6, 4.3, 6.0, h)], [r*1.08, r, r*.97, r*.95, r*.93, r*.93], 'wall', 12, axis=up,
        caps=(0, 0),
    )]
    parts += (
        ring_of(r*1.05, 13, 0, .70, .44)
        + [sweep(
            [(0, 0, z) for z in (3.4, 3.42, 3.64, 3.66)], [r*.96, r*1.04, r*1.04, r*.96],
            ['purple', 'purple_lt', 'purple'], 16, axis=up, caps=(0, 0),
        )]
        + ring_of(r*1.02, 14, h - .1, .40, .50, ('stone_lt', 'stone'))
    )
    parts.append(sweep([(0, 0, h + .1), (0, 0, h + .31)], [r, r*.98], 'stone_dk', 16, caps=(0, 2)))
    for i in range(6):
        a = math.pi*(i + .5)/3
        parts.append(sweep(
            [(r*.80*math.cos(a), r*.80*math.sin(a), h + z) for z in (.25, .45, 2.3, 2.5)], [.30, .21, .20, .30],
            ['stone', 'wall', 'stone'], 7, axis=up, caps=(0, 0),
        ))
    bell = [(.93, .70), (.95, .92), (1.15, .74), (1.7, .56), (2.1, .42), (2.2, .10)]
    parts += [
        sweep(
            [(0, 0, h + z) for z, _ in bell], [q for _, q in bell], ['brass', 'brass', 'yellow', 'brass', 'brass'], 14,
            axis=up, caps=(2, 2),
        ),
        ball((0, 0, h + .90), .17, 'gun', 7, 5),
    ]
    parts += cone_roof(
        h + 2.5, r, [(0, 1.1, 1.42, 1.02), (.85, 1.1, 1.14, .72), (1.70, 1.1, .86, .42), (2.50, 1.1, .55, .05)],
        ('purple_dk', 'purple_lt', 'purple'),
    )
    for turn in (0, math.pi/2):
        parts += move(
            [plate([(x*3.1, h + 7.35 + z*3.1) for x, z in BOLT], 0, .42, 'yellow', .07, 1, 'cream', axis='y')],
            rot=(0, 0, turn),
        )
    for turn in (0, math.pi):
        parts += move(
            [
                box((r*.93, 0, 1.0), (.34, 1.2, 2.0), 'wood_dk', .05, 1, 'wood'),
                box((r*.98, 0, .95), (.34, .9, 1.8), 'purple_dk', 0),
                box((r*.94, 0, 5.6), (.20, .8, 1.3), 'wood_dk', .04, 1, 'wood'),
                box((r*.98, 0, 5.6), (.20, .6, 1.06), 'yellow', 0),
            ],
            rot=(0, 0, turn),
        )
    return move(
        parts + banner(0, -r - .02, 6.6) + move(banner(0, -r - .02, 6.6, 0, 'foe', 'foe_lt'), rot=(0, 0, math.pi)),
        rot=(0, 0, -piece.turn),
    )

def oak_bed(p):
    return ring_of(2.5, 17, 0, .66, .46) + [sweep(
        [(0, 0, .4), (0, 0, .56), (0, 0, .7)], [2.4, 2.35, .3], ['dirt', 'grass'], 14, axis=(0, 0, 1), caps=(0, 0)
    )]

def old_oak(p):
    return light_tree(2.1, 9, 10, (4, 6, 6))

HOW = {
    'wall': any_wall, 'tall hedge': tall_hedge, 'hedge': tall_hedge,
    'column': lambda p: column(0, 0, p.h - .2),
    'crate': any_crate, 'barrel': fruit,
    'ramp from the camp': lambda p: move(ramp(0, 0, p.w, p.d, p.h), (0, -p.d/2, 0)),
    'low wall': low_wall, 'window to jump through': window, 'market wall': market_wall,
    'market stand with cloth': market_stand, 'step to the terrace': any_crate, 'fountain': fountain, 'tree': any_tree,
    'outer wall': lambda p: rim(p, p.h - .16),
    'corner tower': corner, 'bell tower': bell_tower, 'oak bed': oak_bed, 'old oak': old_oak,
}

def terrace_sides():
    parts = []
    for ax, ay, bx, by in ((-29.6, -11, -14, -11), (-14, -11, -14, 11), (-14, 11, -29.6, 11)):
        length = math.hypot(bx-ax, by-ay)
        n = round(length/1.6)
        parts += move(
            [panel(length, HIGH - .2, .06, 2)] + fronts([(length/2, HIGH*.56, length, .36)], 'purple', .05)
            + fronts([((i + .5)*length/n, HIGH*.56, .34, .14) for i in range(n)], 'yellow', .04)
            + move(row(length, .46, HIGH - .25, .27, 1.8, jut=.01), (0, .20, 0))
            + move(row(length, .28, 0, .42, 1.7, ('stone', 'stone_dk')), (0, .10, 0)),
            (ax, ay, 0), (0, 0, math.atan2(by-ay, bx-ax)),
        )
    return parts

def gates():
    """The beam between the posts carries the team's sign."""
    parts = []
    for s in (-1, 1):
        c = side(s)
        parts += [
            box((0, s*20.5, 3.62), (8.8, .54, .42), 'wood_dk', .05, 1, 'wood'),
            box((0, s*20.5, 4.0), (3.0, .62, 1.5), c[0], .10, 1, c[2]),
            plate([(x*1.25, 4.0 + z*1.25) for x, z in BOLT], s*20.5, .78, 'yellow', .03, 1, 'cream', axis='y'),
        ]
        for x in (0, -3, 3, -8.4, 8.4):
            parts.append(sweep(
                [(x, s*25.4, -.05), (x, s*25.4, .03), (x, s*25.4, .04), (x, s*25.4, .045)], [.72, .72, .58, .50],
                ['stone_lt', 'stone_lt', c[0]], 12, caps=(0, 2),
            ))
    return parts

def trimmings():
    """Garlands, flowers and tufts: nothing of it is solid."""
    parts = []
    for s in (-1, 1):
        parts += (
            garland((-14.1, s*10.9, 4.2), (-23.6, s*2.3, 8.2), .8)
            + garland((-14.1, s*10.9, 4.2), (-12.6, s*14, 3.1), .25)
            + garland((-12.6, s*14, 3.0), (-19.2, s*16.6, 3.0), .5)
            + garland((-5.1, s*5.3, 4.9), (5.1, s*5.3, 4.9), .55, ('cream', 'orange', 'yellow', 'cream'))
        )
        for x in (-5.1, 5.1):   # so high that it hangs before no hero's camera
            parts.append(box((x, s*5.3, 3.8), (.14, .14, 2.4), 'wood_dk', 0))
        parts += [
            box((-14.1, s*10.9, 3.1), (.16, .16, 2.6), 'wood_dk', 0),
            box((-14.1, s*10.9, 4.42), (.3, .3, .12), 'yellow', 0),
        ]
        for x, y, c in (
            (4.7, 20, 'orange'), (-4.7, 20, 'yellow'), (11.4, 9, 'gem_lt'), (11.4, 16, 'yellow'),
            (-14.9, 7.4, 'gem_lt'), (-29, 4, 'orange'),
        ):
            parts += move(pot(x, s*y, 1, c), (0, 0, HIGH if x < -14 and y < 11 else 0))
    n = 0
    while n < 70:
        x, y = some(-28, 28), some(-28, 28)
        if lawn(x, y) < .5 or math.hypot(x - OAK[0], y) < 3.4:
            continue
        parts += (
            grass(x, y, some(.8, 1.3)) if n % 3 else bloom(x, y, rnd.choice(['white', 'purple_lt', 'orange', 'yellow']))
        )
        n += 1
    return parts

def evening_cloud(x, y, z, s):
    """It turns its broad side to the square, and is bright by itself: the low sun would leave its belly brown."""
    colors = [c for c in ('wrap', 'wrap', 'cream', 'white', 'white', 'white') for _ in range(12)]
    puffs = (0, 0, 0, 1), (.95, .2, -.16, .76), (-.9, .2, -.18, .72), (1.75, .1, -.30, .46), (-1.6, .1, -.31, .44)
    return move(
        shine([ball((a*s, b*s, c*s), (r*s, r*s*.8, r*s*.6), colors, 12, 6) for a, b, c, r in puffs]),
        (x, y, z),
        (0, 0, math.atan2(y, x) + math.pi/2),
    )

def beyond():
    around = lambda n, r, turn: [(r*math.cos(2*math.pi*i/n + turn), r*math.sin(2*math.pi*i/n + turn)) for i in range(n)]
    parts = (
        land(-.6, (36, ''), (60, 'grass'), (140, 'grass_dk'))
        + far_hills(*[(x, y, some(22, 30), some(12, 17), 'hill2') for x, y in around(7, 84, 0)])
    )
    for i in range(22):     # the town looks over the wall
        side, at = i % 4, (i//4 - 2.2)*11.5 + some(-2, 2)
        a = side*math.pi/2
        roofs = (
            ('roof', 'roof_dk', 'roof_lt'), ('purple', 'purple_dk', 'purple_lt'), ('roof', 'roof_dk', 'roof_lt')
        )[i % 3]
        parts += move(
            town_house(some(5, 8), 5, some(5.6, 7.8), some(2.4, 3.4), roofs, ('wall', 'cream', 'wall_dk')[i % 3]),
            (at*math.cos(a) + 35*math.sin(-a), at*math.sin(a) + 35*math.cos(a), 0),
            (0, 0, a),
        )
    for i, (x, y) in enumerate(((-33, -14), (-34, 9), (33, -19), (34, -4), (33, 14), (-16, 33), (12, -34), (-9, -34))):
        parts += distant_tree(x, y, some(1.3, 1.9), i)
    for x, y, z, s in ((-60, 40, 34, 6), (50, 60, 38, 7), (65, -30, 32, 6), (-20, -75, 36, 7), (-80, -20, 40, 8)):
        parts += evening_cloud(x, y, z, s)
    return parts

if __name__ == '__main__':
    reset()
    floor = ground()
    seen = dress(read('belfry_square'), HOW) + terrace_sides() + gates() + trimmings() + beyond()
    seen = [o for o in seen if 'solid' not in o]
    build(
        'belfry_square', seen, floor, Light('belfry_square', -SIZE, -SIZE, SIZE, SIZE), SUN_HERE, (.50, .45, .62),
        (.42, .31, .42), detail=detail,
    )
