"""Pieces that maps and stages are built from: walls, ramps, crates, trees. Units are game units, z is up."""
import random
from model import *

rnd = random.Random(7); R_ = rnd.uniform

def tiles(x0, y0, x1, y1, h, step, color, fn=None):
    """Ground grid: enough vertices to hold the baked shadows; color(x, y) per cell."""
    nx, ny = round((x1-x0)/step), round((y1-y0)/step); vs = [V(x0 + i*step, y0 + j*step, h) for j in range(ny+1) for i in range(nx+1)]
    if fn: vs = [fn(v) for v in vs]
    fs = [(j*(nx+1)+i, j*(nx+1)+i+1, (j+1)*(nx+1)+i+1, (j+1)*(nx+1)+i) for j in range(ny) for i in range(nx)]
    return make(vs, fs, [color(x0 + (i+.5)*step, y0 + (j+.5)*step) for j in range(ny) for i in range(nx)])

def crate(x, y, z, s=1.2, rz=0, lid='orange'):
    """planks inside a thick frame; bevel faces one swatch lighter"""
    P = [gridbox((0, 0, s/2), (s*.90, s*.90, s*.90), 'wood', s*.30)]; t = s*.13; e = s/2 - t/2
    for a in (-1, 1):
        for b in (-1, 1):
            P += [box((a*e, b*e, s/2), (t, t, s), 'wood_dk', .03, 1, 'wood'), box((0, a*e, s/2 + b*e), (s - 2*t, t, t), 'wood_dk', .03, 1, 'wood'), box((a*e, 0, s/2 + b*e), (t, s - 2*t, t), 'wood_dk', .03, 1, 'wood')]
    for k, r in ((0, 0), (1, math.pi/2), (2, math.pi), (3, -math.pi/2)):
        P += move([box((0, -s*.462, s/2), (s*.98, s*.05, t*.9), 'wood_dk', .02, 1, 'wood', rot=(0, .78, 0))], rot=(0, 0, r))
    for a in (-1, 1):
        for b in (-1, 1): P.append(box((a*(e+.01), b*(e+.01), s - t*.5), (t*1.25, t*1.25, t*1.2), lid, .025, 1, 'yellow' if lid == 'orange' else None))
    return move(P, (x, y, z), (0, 0, rz))

def barrel(x, y, z, c='team'):
    return move([sweep([(0, 0, h) for h in (0, .05, .28, .30, .36, .38, .70, .72, .78, .80, 1.02, 1.08, 1.08, 1.04)], [.36, .40, .41, .44, .44, .41, .41, .44, .44, .41, .40, .37, .31, .31], [c, c, c, 'cream', c, c, c, 'cream', c, c, 'steel', 'steel', 'steel'], 14, axis=(0, 0, 1), caps=(0, 2))], (x, y, z))

def bricks(x0, y0, x1, y1, h, thick=.7):
    """wall: plaster body, stone base, capstones, some loose bricks"""
    L = math.hypot(x1-x0, y1-y0); a = math.atan2(y1-y0, x1-x0); P = []; n = max(1, round(L / 1.6))
    P.append(gridbox((L/2, 0, h/2), (L, thick*.82, h), 'wall'))
    m = round(L / .95); w = L / m
    for i in range(m): P.append(box(((i+.5)*w, 0, .26), (w - .03, thick + R_(-.02, .06), .52 + R_(-.04, .06)), rnd.choice(['stone', 'stone', 'stone_dk']), .06, 1, 'stone_lt'))
    m = round(L / 1.25); w = L / m
    for i in range(m): P.append(box(((i+.5)*w, 0, h + .06), (w - .03, thick + .16, .26 + R_(0, .04)), 'stone', .07, 1, 'stone_lt', rot=(0, R_(-.015, .015), 0)))
    for i in range(int(L / 1.1)):
        s = rnd.choice((-1, 1)); P.append(box((R_(.4, L-.4), s*thick*.40, R_(.9, h-.35)), (R_(.34, .5), .10, .2), 'wall_dk', .03, 1, 'wall'))
    return move(P, (x0, y0, 0), (0, 0, a))

def ramp(x, y, w, length, h, rz=0):
    P = []; n = 7; an = math.atan2(h, length)
    vs = [V(-w/2, 0, 0), V(w/2, 0, 0), V(w/2, length, 0), V(-w/2, length, 0), V(w/2, length, h), V(-w/2, length, h)]; P.append(make(vs, [(0, 3, 2, 1), (0, 1, 4, 5), (1, 2, 4), (0, 5, 3), (2, 3, 5, 4)], 'stone_dk', smooth=False))
    L = math.hypot(h, length)
    for i in range(n): t = (i + .5) / n; P.append(box((0, length*t, h*t + .03), (w - .34, L/n - .05, .12), 'wood' if i % 2 else 'wood_lt', .03, 1, 'wood_lt', rot=(an, 0, 0)))
    for s in (-1, 1): P.append(box((s*(w/2 - .07), length/2, h/2 + .08), (.24, L + .1, .26), 'orange', .05, 1, 'yellow', rot=(an, 0, 0)))
    return move(P, (x, y, 0), (0, 0, rz))

def platform(x0, y0, x1, y1, h):
    P = [gridbox(((x0+x1)/2, (y0+y1)/2, h/2 - .1), (x1-x0 - .2, y1-y0 - .2, h - .2), 'wall', .6)]
    def edge(ax, ay, bx, by):
        L = math.hypot(bx-ax, by-ay); m = round(L / 1.1); a = math.atan2(by-ay, bx-ax); q = []
        for i in range(m): q += [box(((i+.5)*L/m, .12, h - .13), (L/m - .03, .42, .30), 'stone', .06, 1, 'stone_lt'), box(((i+.5)*L/m, .10, .22), (L/m - .03, .28, .44 + R_(-.05, .05)), rnd.choice(['stone', 'stone_dk']), .06, 1, 'stone_lt')]
        return move(q, (ax, ay, 0), (0, 0, a))
    P += edge(x0, y0, x1, y0) + edge(x1, y0, x1, y1) + edge(x1, y1, x0, y1) + edge(x0, y1, x0, y0)
    st = .5; P.append(tiles(x0 + .25, y0 + .25, x1 - .25, y1 - .25, h - .01, st, lambda x, y: 'path' if (int(x*2//2) + int(y*2//2)) % 2 else 'path_dk')); return P

def tree(x, y, s=1.0, seed=1):
    r = random.Random(seed); P = [sweep([(0, 0, -.1), (.02, 0, .25), (.10, .02, .9), (.02, .05, 1.6), (.08, .0, 2.3)], [.46, .30, .23, .20, .14], ['bark_dk', 'bark', 'bark', 'bark'], 9, (0, 1, 0), k=1)]
    for a in range(5): t = a*1.257 + .4; P.append(sweep([(.12*math.cos(t), .12*math.sin(t), .30), (.42*math.cos(t), .42*math.sin(t), .08), (.70*math.cos(t), .70*math.sin(t), -.06)], [.13, .11, .03], 'bark', 6, (0, 0, 1)))
    P.append(sweep([(.08, 0, 1.35), (.45, -.10, 1.75), (.75, -.12, 2.1)], [.11, .09, .06], 'bark', 6, (0, 0, 1)))
    def lump(c, rad, col):
        ph = [r.uniform(0, 6.28) for _ in range(6)]
        up = {'leaf': 'leaf_lt', 'leaf_lt': 'leaf_lt', 'leaf_dk': 'leaf'}[col]
        for k, (lat, num) in enumerate(((62, 5), (34, 8), (8, 10), (-16, 9))):     # leaf shingles in rows, like the hair locks: they break the ball outline
            for i in range(num):
                t = (i + .5*(k % 2) + r.uniform(-.15, .15)) * 2*math.pi/num; la = math.radians(lat + r.uniform(-5, 5)); n = V(math.cos(la)*math.cos(t), math.cos(la)*math.sin(t), math.sin(la)); e = V(-math.sin(t), math.cos(t), 0); dn = np.cross(n, e) * -1; dn = dn if dn[2] < 0 else -dn
                q = V(*c) + n*rad*V(1, 1, .82 if n[2] > 0 else .62); w = rad*.52*r.uniform(.85, 1.1); l = rad*.66*r.uniform(.9, 1.2); A, L, Rr, M, T = q + n*.02, q + dn*l*.42 - e*w*.5 + n*.01, q + dn*l*.42 + e*w*.5 + n*.01, q + dn*l*.50 + n*rad*.11, q + dn*l + n*rad*.10
                F = [(0, 1, 3), (1, 4, 3), (0, 3, 2), (3, 4, 2)]; vv = [A, L, Rr, M, T]
                if np.dot(np.cross(L - A, M - A), n) < 0: F = [x[::-1] for x in F]
                P.append(make(vv, F, up if k < 2 or r.random() < .3 else col))
        return ball(c, (rad, rad, rad*.82), col, 14, 10, fn=lambda v: v * (1 + .07*math.sin(4*v[0] + ph[0]) + .07*math.sin(5*v[1] + ph[1]) + .05*math.sin(5*v[2] + ph[2])) * V(1, 1, .72 if v[2] < 0 else 1))
    for c, q, col in (((0, .05, 2.75), 1.12, 'leaf'), ((.85, -.15, 2.45), .74, 'leaf'), ((-.78, -.20, 2.45), .78, 'leaf_dk'), ((.15, -.70, 2.45), .66, 'leaf_lt'), ((-.25, .75, 2.5), .75, 'leaf_dk'), ((.20, -.10, 3.45), .78, 'leaf_lt')): P.append(lump(c, q, col))
    return move(P, (x, y, 0), (0, 0, r.uniform(0, 6)), s)

def tuft(x, y, s=1.0):
    P = []
    for i in range(5):
        a = i*1.256 + R_(-.3, .3); d = V(math.cos(a), math.sin(a), 0)*.13*s; h = R_(.22, .38)*s; b = V(x, y, 0)
        P.append(sweep([b + d*.3, b + d*.9 + V(0, 0, h*.6), b + d*2.0 + V(0, 0, h)], [(.05*s, .02*s), (.045*s, .018*s), (.004, .004)], rnd.choice(['grass_lt', 'grass_dk', 'leaf']), 4, tuple(d), caps=(0, 0)))
    return P

def flower(x, y, c):
    P = [sweep([(x, y, 0), (x + .02, y, .26)], [.018, .014], 'leaf_dk', 4, caps=(0, 0))]
    for i in range(5): a = i*1.2566; P.append(ball((x + .02 + .065*math.cos(a), y + .065*math.sin(a), .27), (.050, .050, .020), c, 6, 4))
    return P + [ball((x + .02, y, .285), (.04, .04, .03), 'yellow', 6, 4)]

def rock(x, y, s):
    ph = R_(0, 6); o = ball((x, y, s*.25), (s, s*.8, s*.62), 'stone', 7, 5, fn=lambda v: v*(1 + .14*math.sin(3*v[0] + ph) + .12*math.cos(4*v[1] + ph))); return [hard(o, .05*s, 1, 'stone_lt', 20)]

def banner(x, y, z):
    """team cloth with a bolt"""
    q = [(-.42, 0), (.42, 0), (.42, -1.35), (0, -1.68), (-.42, -1.35)]; P = [plate([(x + a, z + b) for a, b in q], y, .05, 'team', .018, 1, 'team_lt', axis='y')]
    P.append(plate([(x + a*3.2, z - .72 + b*6.5) for a, b in ((.032, .045), (-.060, -.010), (-.006, -.010), (-.032, -.055), (.062, .012), (.008, .012))], y - .035, .03, 'yellow', 0, axis='y'))
    P.append(sweep([(x - .56, y - .01, z + .02), (x + .56, y - .01, z + .02)], [.05, .05], 'wood_dk', 8, (0, 0, 1), caps=(1, 1))); return P

def tower(x, y, r=1.55, h=4.3):
    P = [sweep([(0, 0, z) for z in np.linspace(0, h, 7)], [r*1.06, r*.98] + [r*.95]*5, 'wall', 16, axis=(0, 0, 1), caps=(0, 0))]; up = (0, 0, 1)
    for z, rr, n in ((.28, 1.08, 11), (h - .15, 1.10, 12)):
        for i in range(n): a = 2*math.pi*(i + .5)/n; P.append(box((r*rr*math.cos(a)*.96, r*rr*math.sin(a)*.96, z), (.30, 2*math.pi*r*rr/n - .04, .5 if z < 1 else .34), 'stone' if i % 3 else 'stone_dk', .06, 1, 'stone_lt', rot=(0, 0, a)))
    for k, (z, r0, r1) in enumerate(((0, 1.45, 1.02), (.62, 1.16, .72), (1.22, .86, .42), (1.80, .55, .03))):     # roof in tiers, each with a lip
        P.append(sweep([(0, 0, h + z - .02), (0, 0, h + z - .10), (0, 0, h + z + .02), (0, 0, h + z + .80)], [r*r0*.90, r*r0*.99, r*r0*1.02, r*r1], ['roof_dk', 'roof_lt', 'roof'], 16, axis=up, caps=(0, 0), shape=lambda a, t: 1 + (.025*math.cos(8*a + math.pi*k) if t < .7 else 0)))
    for a in (-1.25, -.25): o = V(math.cos(a), math.sin(a), 0); P += [box(o*r*.94 + V(0, 0, 3.0), (.16, .62, 1.0), 'wood_dk', .05, 1, 'wood', rot=(0, 0, a)), box(o*r*.99 + V(0, 0, 3.0), (.16, .42, .78), 'yellow', .03, 1, None, rot=(0, 0, a))]
    P += [sweep([(0, 0, h + 2.5), (0, 0, h + 3.7)], [.045, .035], 'wood_dk', 6, caps=(0, 1)), plate([(.04, h + 3.62), (.95, h + 3.42), (.70, h + 3.22), (.95, h + 2.96), (.04, h + 3.05)], 0, .04, 'team', 0, axis='y')]
    return move(P, (x, y, 0))

def podium(rings, seg=56):
    """Round platform: rings = [(radius, z, swatch of the band that ends here)...] from the bottom outside to the top centre."""
    o = sweep([(0, 0, z) for _, z, _ in rings], [r for r, _, _ in rings], [c for _, _, c in rings[1:]], seg, axis=(0, 0, 1), caps=(0, 2))
    return hard(o, 0)

def sunlit(p, swatch, normal):
    """Soft patches and a gentle rise in brightness, painted so that large areas do not look flat."""
    if swatch in ('hill', 'hill2', 'cloud'): return V(1, 1, 1) * (.88 + .12*np.clip(p[2]/6, 0, 1))
    if swatch == 'grass': g = .5 + .5*math.sin(p[0]*.7 + 1.4*math.sin(p[1]*.5))*math.cos(p[1]*.8 + 1); return V(.66, .80, .74)*(1-g) + V(1, 1, 1)*g
    k = 1 + .05*math.sin(p[0]*.8 + 1)*math.sin(p[1]*.9)
    if swatch.startswith('leaf') and p[2] > 1.5: k *= .80 + .26*np.clip((p[2] - 1.9)/2.2, 0, 1)
    if swatch in ('wall', 'wall_dk'): k *= .90 + .10*np.clip(p[2]/3, 0, 1)
    return V(k, k, k)
