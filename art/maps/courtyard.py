# makes maps/courtyard.glb
"""Courtyard: 60 by 60 units for two teams of five. Blue starts in the south (-y), red in the north.

The south half is built once and mirrored. Three routes lead across: the market terrace in the west under the
bell tower, which is seen from everywhere; the paved ring in the middle; the garden with the old oak in the east."""
from scenery import *

SIZE = 30                   # from the middle to the outer wall
HIGH = 1.8                  # floor of the terrace
LOW = .5                    # walls one shoots across
RING = 8.2                  # radius of the paved middle
BELL = (-23.6, 0)
OAK = (21.5, 0)
BOLT = [(.12, .45), (-.30, -.06), (-.04, -.06), (-.14, -.45), (.30, .08), (.04, .08)]

# ------------------------------------------------------------------ ground
ROADS = [([(0, -29), (0, 0)], 2.5), ([(0, -24), (-9, -23.4), (-19, -20), (-23.5, -13)], 1.5),
         ([(0, -24), (9, -23.4), (17, -19.5), (20, -11.5), (15.6, -5), (15.4, 0)], 1.5),
         ([(0, -6.6), (-13, -6.6)], 1.5), ([(0, -7.4), (15, -7.4)], 1.4)]

def road(x, y):
    """Below 0 on paved ground; the same for both halves."""
    p = V(x, -abs(y)); best = math.hypot(x, y) - RING
    for points, half in ROADS:
        for a, b in zip(points, points[1:]):
            a, b = V(*a), V(*b); d = b - a; best = min(best, np.linalg.norm(a + d*np.clip((p - a) @ d / (d @ d), 0, 1) - p) - half)
    return best + .22*math.sin(x*1.1)*math.cos(y*.9)

def on_terrace(x, y, edge=0): return x < -13.6 - edge and abs(y) < 11.4 - edge

def only(o, keep):
    b = bmesh.new(); b.from_mesh(o.data); bmesh.ops.delete(b, geom=[f for f in b.faces if not keep(*f.calc_center_median()[:2])], context='FACES')
    b.to_mesh(o.data); b.free(); return o

def ground():
    P = [carve(lambda x, y: -1 if on_terrace(x, y, 1) else road(x, y), -SIZE, -SIZE, 44, 2*SIZE/44, 'grass', 'grass_dk', .05)]
    P.append(only(tiles(-SIZE, -SIZE, SIZE, SIZE, -.045, 2.4, lambda x, y: 'dirt'), lambda x, y: road(x, y) < 1.8 and not on_terrace(x, y, 2)))
    slabs, H = [], Heap()
    for _ in range(2600):
        x, y, w, h = some(-26, 26), some(-29, 0), some(.8, 1.6), some(.7, 1.15)
        if road(x, y) < -.55 and math.hypot(x, y) > RING + .3 and not on_terrace(x, y) and all(abs(x-a) > (w+c)/2 + .07 or abs(y-b) > (h+d)/2 + .07 for a, b, c, d in slabs):
            slabs.append((x, y, w, h)); color, turn = rnd.choice(['path', 'path', 'path_dk']), some(-.05, .05)
            for s in (1, -1): H.bar((x, s*y, -.07), w, h, .07, color, 'cream', .035, s*turn, sunk=True)
    return P + H.done() + [block((0, 0, -.5), (2*SIZE + 2, 2*SIZE + 2, 1))]

def ring():
    """Paved circle in the middle; the orange stones mark the zone that the teams contend for."""
    H, gap, bevel = Heap(), .035, .03
    for r0, r1, n, colors in ((.75, 1.75, 7, ('path', 'path_dk')), (1.82, 2.75, 12, ('path_dk', 'path')), (2.82, 3.12, 22, ('orange',)),
                              (3.20, 4.5, 18, ('path', 'path', 'path_dk')), (4.57, 6.0, 22, ('path_dk', 'path')), (6.07, 7.6, 26, ('path', 'path', 'path_dk'))):
        for i in range(n):
            def edge(k, z): return [(r*math.cos(a), r*math.sin(a), z) for r, t, s in ((r0 + k, i, 1), (r1 - k, i, 1), (r1 - k, i + 1, -1), (r0 + k, i + 1, -1)) for a in [2*math.pi*t/n + s*(gap + k)/r]]
            H.add(edge(0, -bevel) + edge(bevel, 0), [(j, (j+1) % 4, 4 + (j+1) % 4, 4 + j) for j in range(4)] + [(4, 5, 6, 7)], ['yellow' if len(colors) == 1 else 'cream']*4 + [colors[i % len(colors)]])
    return H.done() + [sweep([(0, 0, -.07), (0, 0, 0), (0, 0, .005)], [.72, .72, .68], ['cream', 'yellow'], 14, caps=(0, 2))]

# ------------------------------------------------------------------ the south half, in blue
def base():
    P = []
    for s in (-1, 1):
        P += wall(s*3.6, -20.5, s*12.2, -20.5, 2.6, .8, ends=False) + banner(s*8, -20.95, 2.35) + banner(s*8, -20.05, 2.35, math.pi) + post(s*3.6, -20.5, 3.2, 1.1) + post(s*12.2, -20.5, 2.7, 1.02) + [block((s*3.6, -20.5, 1.7), (1.1, 1.1, 3.4))]
        P += crate(s*11.2, -27.8, 0, 1.3, s*.2, 'team') + barrel(s*9.7, -28.6, 0)
        P += wall(s*13.2, -29.4, s*13.2, -26.2, 2.4)      # hides the spawn pads from the side routes
    # the gate's beam carries the team's sign
    P += [box((0, -20.5, 3.62), (8.8, .54, .42), 'wood_dk', .05, 1, 'wood'), box((0, -20.5, 4.0), (3.0, .30, 1.5), 'team', .10, 1, 'team_lt')]
    P.append(plate([(x*1.25, 4.0 + z*1.25) for x, z in BOLT], -20.5, .46, 'yellow', .03, 1, 'cream', axis='y'))
    P += wall(-2.5, -15.6, 2.5, -15.6, 2.3, .8)         # no shots from the ring into the base
    for x in range(-6, 7, 3): P.append(sweep([(x, -26.8, -.05), (x, -26.8, .03), (x, -26.8, .04), (x, -26.8, .045)], [.72, .72, .58, .50], ['stone_lt', 'stone_lt', 'team'], 12, caps=(0, 2)))
    return P

def middle():
    P = wall(-7.2, -11.6, -3.6, -11.6, LOW, .6) + wall(3.6, -11.6, 7.2, -11.6, LOW, .6) + wall(-1.7, -7.4, 1.7, -7.4, LOW, .6)
    P += column(-5.1, -5.3) + column(5.1, -5.3) + crate(-9.4, -9.9, 0, 1.3, .2) + crate(9.6, -10.4, 0, 1.35, -.15) + crate(9.5, -10.3, 1.35, 1.05, .3, 'team')
    return P + barrel(-10.7, -9.5, 0) + barrel(-10.2, -14.8, 0, 'orange')

def market():
    """Ramps and cover of the terrace."""
    P = ramp(-23.6, -14.4, 3.2, 3.4, HIGH) + ramp(-10.5, -6.6, 2.8, 3.5, HIGH, math.pi/2)
    for y0, y1 in ((-11, -8.3), (-4.9, -1.6)): P += move(wall(0, 0, y1 - y0, 0, LOW, .4), (-14.25, y0, HIGH), (0, 0, math.pi/2))
    P += move(wall(0, 0, 6.6, 0, LOW, .4), (-21.6, -10.75, HIGH))
    P += crate(-17.2, -5.4, HIGH, 1.3, .1) + crate(-18.6, -5.2, HIGH, 1.25, -.2, 'team') + crate(-17.8, -5.3, HIGH + 1.3, 1.05, .4)
    return P + barrel(-27.6, -10, HIGH, 'orange') + barrel(-26.8, -10.2, HIGH) + stall(-27.2, -6.4)

def stall(x, y):
    """Market stand: counter, four posts and a striped cloth."""
    P = [box((0, 0, .45), (1.1, 2.6, .9), 'wood', 0), box((0, 0, .93), (1.3, 2.8, .12), 'wood_lt', .03, 1), block((0, 0, .5), (1.3, 2.8, 1.0))]
    P += [box((a*.75, b*1.35, 1.2), (.12, .12, 2.4), 'wood_dk', 0) for a in (-1, 1) for b in (-1, 1)]
    P += [box((0, (i - 2.5)*.5, 2.45), (2.1, .5, .10), 'team' if i % 2 else 'cream', 0, rot=(0, .22, 0)) for i in range(6)]
    P += [ball((some(-.2, .2), (i - 2)*.5, 1.10), .17, c, 7, 5) for i, c in enumerate(('orange', 'leaf_lt', 'gem', 'orange', 'yellow'))]
    return move(P, (x, y, HIGH))

def garden():
    P = wall(12.2, -18.2, 12.2, -11.6, 2.4) + wall(12.2, -4.8, 12.2, -1.8, 2.4)
    P += hedge(15.8, -14.6, 15.8, -10.2, 2.2) + hedge(24.6, -6.6, 28.9, -6.6, 2.2) + hedge(17.8, -6.2, 21.4, -6.2, .68, .9) + hedge(22.6, -16.4, 26.6, -16.4, .68, .9)
    return P + basin(25.6, -11.6) + tree(27.0, -21.5, 1.05, 2) + tree(17.2, -26.6, 1.0, 4) + crate(18.4, -22.6, 0, 1.3, .4) + rock(28.2, -13.8, .6) + rock(14, -27.8, .7)

def approach():
    """Between the base and the terrace."""
    return tree(-27, -26, 1.05, 5) + wall(-17.8, -17.6, -13.6, -17.6, LOW, .6) + crate(-15.2, -24.6, 0, 1.3, .5, 'team') + crate(-12.4, -14.2, 0, 1.3, -.3) + rock(-27.6, -17.5, .7)

def basin(x, y, r=1.7):
    """Round fountain: cover that one can look over."""
    P = ring_of(r, 12, 0, .70, .42, ('stone', 'stone_lt')) + [sweep([(0, 0, 0), (0, 0, .46), (0, 0, .47)], [r, r*.95, .02], ['water', 'water'], 14, caps=(0, 0))]
    P.append(sweep([(0, 0, z) for z in (.3, .9, 1.02, 1.10, 1.10, 1.02)], [.22, .17, .52, .60, .50, .05], ['stone', 'stone', 'stone_lt', 'stone_lt', 'water_lt'], 10, axis=(0, 0, 1), caps=(0, 0)))
    return move(P + [drum(0, 0, r + .15, 0, .72), drum(0, 0, .35, 0, 1.1)], (x, y, 0))

def border():
    """Half of the wall round the map, with a turret in the team's colour at each corner. Solid far above what is seen: heroes fly."""
    e = SIZE - .1; outer = dict(back=False, ends=False, bricks=.25, piece=2.8)
    P = wall(e, -e, -e, -e, 4.2, .9, **outer) + wall(-e, -e, -e, 0, 4.2, .9, **outer) + wall(e, 0, e, -e, 4.2, .9, **outer)
    for s in (-1, 1): P += tower(s*28.6, -28.6, 1.7, 5.2, ('team_dk', 'team_lt', 'team')) + [block((s*(SIZE + .4), -SIZE/2, 8), (1, SIZE, 16))]
    return P + [block((0, -SIZE - .4, 8), (2*SIZE, 1, 16))]

OTHER = dict(team='foe', team_dk='foe_dk', team_lt='foe_lt')

def mirrored(parts):
    """The same pieces on the other side of the map, in the other team's colours."""
    out = []
    for o in parts:
        c = o.copy(); c.data = o.data.copy(); bpy.context.collection.objects.link(c); c.data.transform(Matrix.Scale(-1, 4, (0, 1, 0))); c.data.flip_normals()
        for i, m in enumerate(c.data.materials): c.data.materials[i] = mat(OTHER.get(m.name, m.name))
        out.append(c)
    return out

# ------------------------------------------------------------------ what stands on the line between the halves
def bell_tower():
    """The landmark: white shaft, open belfry, purple roof and a golden bolt on top."""
    r, h, up = 2.2, 7.4, (0, 0, 1)
    P = [sweep([(0, 0, z) for z in (0, .9, 2.6, 4.3, 6.0, h)], [r*1.08, r, r*.97, r*.95, r*.93, r*.93], 'wall', 16, axis=up, caps=(0, 0)), drum(0, 0, r, 0, h + 6)]
    P += ring_of(r*1.05, 13, 0, .70, .44) + [sweep([(0, 0, z) for z in (3.4, 3.42, 3.64, 3.66)], [r*.96, r*1.04, r*1.04, r*.96], ['purple', 'purple_lt', 'purple'], 16, axis=up, caps=(0, 0))] + ring_of(r*1.02, 14, h - .1, .40, .50, ('stone_lt', 'stone'))
    P.append(sweep([(0, 0, h + .1), (0, 0, h + .31)], [r, r*.98], 'stone_dk', 16, caps=(0, 2)))
    for i in range(6):
        a = math.pi*(i + .5)/3; P.append(sweep([(r*.80*math.cos(a), r*.80*math.sin(a), h + z) for z in (.25, .45, 2.3, 2.5)], [.30, .21, .20, .30], ['stone', 'wall', 'stone'], 7, axis=up, caps=(0, 0)))
    bell = [(.93, .70), (.95, .92), (1.15, .74), (1.7, .56), (2.1, .42), (2.2, .10)]
    P += [sweep([(0, 0, h + z) for z, _ in bell], [q for _, q in bell], ['brass', 'brass', 'yellow', 'brass', 'brass'], 14, axis=up, caps=(2, 2)), ball((0, 0, h + .90), .17, 'gun', 7, 5), sweep([(0, 0, h + 2.1), (0, 0, h + 2.6)], [.09, .09], 'wood_dk', 6, caps=(0, 0))]
    P += cone_roof(h + 2.5, r, [(0, 1.1, 1.42, 1.02), (.85, 1.1, 1.14, .72), (1.70, 1.1, .86, .42), (2.50, 1.1, .55, .05)], ('purple_dk', 'purple_lt', 'purple'))
    for turn in (0, math.pi/2): P += move([plate([(x*3.1, h + 7.35 + z*3.1) for x, z in BOLT], 0, .42, 'yellow', .07, 1, 'cream', axis='y')], rot=(0, 0, turn))
    for turn in (0, math.pi): P += move([box((r*.93, 0, 1.0), (.34, 1.2, 2.0), 'wood_dk', .05, 1, 'wood'), box((r*.98, 0, .95), (.34, .9, 1.8), 'purple_dk', 0), box((r*.94, 0, 4.9), (.20, .7, 1.2), 'wood_dk', .04, 1, 'wood'), box((r*.98, 0, 4.9), (.20, .5, .96), 'yellow', 0)], rot=(0, 0, turn))
    P += banner(0, -r - .02, 6.4) + move(banner(0, -r - .02, 6.4, 0, 'foe', 'foe_lt'), rot=(0, 0, math.pi))
    return move(P, (*BELL, HIGH))

def oak():
    """An old tree in a round bed, cover on all sides."""
    P = ring_of(2.5, 17, 0, .66, .46) + [sweep([(0, 0, .4), (0, 0, .56), (0, 0, .7)], [2.4, 2.35, .3], ['dirt', 'grass'], 14, axis=(0, 0, 1), caps=(0, 0)), drum(0, 0, 2.6, 0, .66)]
    return move(P + tree(0, 0, 2.1, 9, 1.35), (*OAK, 0))

def plants():
    P, n = [], 0
    while n < 50:
        x, y = some(-28, 28), some(-28, 28)
        if road(x, y) < .4 or on_terrace(x, y) or math.hypot(x - OAK[0], y) < 3.4: continue
        P += tuft(x, y, some(.9, 1.4)) if n % 5 else flower(x, y, rnd.choice(['white', 'purple', 'orange'])); n += 1
    return P

def beyond():
    around = lambda n, r, turn: [(r*math.cos(2*math.pi*i/n + turn), r*math.sin(2*math.pi*i/n + turn)) for i in range(n)]
    P = hills(*[(x, y, some(17, 25), some(8, 13), 'hill2') for x, y in around(9, 68, 0)], *[(x, y, some(9, 12), some(5, 7), 'hill') for x, y in around(8, 47, .4)])
    for i, (x, y) in enumerate(((-33, -14), (-34, 9), (-33, 21), (33, -19), (34, -4), (33, 14), (-16, 33), (12, 34), (-9, -34), (18, -33))): P += far_tree(x, y, some(1.2, 1.7), i)
    return P

# ------------------------------------------------------------------ places
def places():
    M = [marker('Contention')]
    for i, x in enumerate((0, -3, 3, -6, 6), 1): M += [marker(f'Spawn_Blue_{i}', (x, -26.8, .05), (0, 1, 0)), marker(f'Spawn_Red_{i}', (x, 26.8, .05), (0, -1, 0))]
    for i, at in enumerate(((0, -13.5, 0), (-17.2, 0, HIGH), (16.6, 0, 0), (0, 13.5, 0)), 1): M.append(marker(f'Occupy_{i}', at))
    half = [(0, -23.5, 0), (0, -18, 0), (-4.6, -14, 0), (4.6, -14, 0), (-7.5, -8, 0), (7.5, -8, 0), (-15, -21.5, 0), (-23.6, -16, 0), (-23.6, -9, HIGH), (-16, -8, HIGH), (15, -21, 0), (20.5, -12, 0), (15, -7.6, 0), (23.2, -4.4, 0)]
    both = half + [(x, -y, z) for x, y, z in half] + [(-3.8, 0, 0), (3.8, 0, 0), (-19.4, 0, HIGH), (15.5, 2, 0)]
    return M + [marker(f'Patrol_{i}', p) for i, p in enumerate(both, 1)]

def build():
    reset(); half = base() + middle() + market() + garden() + approach() + border()
    seen, solids = parted(half + mirrored(half) + ground() + ring() + terrace(-SIZE + .4, -11, -14, 11, HIGH) + bell_tower() + oak() + plants() + beyond())
    solids, spots = collision(solids), places(); check_places(solids, spots)
    return [solids, finish(seen, 'Courtyard', ao_dist=1.4, rays=48, paint=sunlit, hidden=lambda c: True, shade=V(.36, .28, .42), sun=SUN, fine=.8, unbury=True, reach=4)] + spots

save('maps/courtyard', build())
