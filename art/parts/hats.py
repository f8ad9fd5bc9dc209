"""Hats of the third outfits."""
from parts.head import *

def horned(color='slate', rim_color='brass', horn='cream'):
    """A round cap of metal with a nose guard and two horns."""
    edge = lambda az: float(np.interp(
        abs((az + 180) % 360 - 180), [0, 14, 30, 60, 82, 100, 180], [26, 33, 33, 24, -18, -34, -36]
    ))
    parts = [cap(edge, 24, 6, 1.17, color, 1.15), rim(edge, rim_color, 1.15, (.018, .024), 12)]
    band = [on_head(s*90, e, 1.17) for s, rows in ((-1, range(16, 90, 18)), (1, range(88, 15, -18))) for e in rows]
    parts.append(sweep(
        band, [(.024, .012)]*len(band), rim_color, 4, [p - CENTRE for p in band], 3, bone='head', caps=(0, 0)
    ))
    parts.append(ball(on_head(0, 90, 1.18), (.036, .036, .030), rim_color, 8, 5, 'head'))
    parts += seams((128, 180, 232), edge, rim_color, 1.17, (.022, .012))
    for s in (1, -1):
        a = on_head(s*84, 26, 1.10)
        d = V(s, 0, .15)
        parts += [
            sweep(
                [a, a + d*.050, a + d*.052], [.062, .058, .040], rim_color, 9, (0, 1, 0), bone='head',
                axis=d/np.linalg.norm(d), caps=(0, 2),
            ),
            sweep(
                [a + d*.040, a + V(s*.125, -.005, .045), a + V(s*.170, -.020, .150), a + V(s*.140, -.035, .260)],
                [.048, .046, .032, .004], horn, 8, (0, 1, 0), k=2, bone='head', caps=(0, 1),
            ),
        ]
    return parts

def fire_helmet(color='team', dark='team_dk', sign='yellow'):
    """A ridge over the top, a badge, and a brim that is longest behind."""
    edge = lambda az: 30 - 26*(1 - math.cos(math.radians(az)))/2
    parts = [cap(edge, 22, 7, 1.22, color, 1.13)]
    verts, faces = [], []
    n = 28
    for i in range(n):
        az = 360*i/n
        a = on_head(az, edge(az), 1.12)
        back = (1 - math.cos(math.radians(az)))/2
        out = (
            V(math.sin(math.radians(az)), -math.cos(math.radians(az)), -.10 - .42*back)
            * (.105 + .085*back - .030*math.sin(math.radians(az))**2)
        )
        verts += [a, a + out*.6 + V(0, 0, .014), a + out]
    for i in range(n):
        for j in (0, 1):
            q, r = i*3 + j, (i + 1) % n*3 + j
            faces.append((q, q+1, r+1, r))
    obj = make(verts, faces, dark, bone='head')
    m = obj.modifiers.new('t', 'SOLIDIFY')
    m.thickness = .022
    m.offset = 0
    parts.append(obj)
    comb = [
        on_head(0 if t < 90 else 180, t if t < 90 else 180 - t, 1.225 + .035*math.sin(math.radians((t - 42)*1.4)))
        for t in range(44, 170, 18)
    ]
    parts.append(sweep(
        comb, [(.014, .014)] + [(.026, .034)]*(len(comb) - 2) + [(.014, .014)], dark, 6, [p - CENTRE for p in comb],
        2.4, bone='head', caps=(1, 1),
    ))
    c = on_head(0, 46, 1.19)
    up, out = V(0, .42, .91), V(0, -.91, .42)
    badge = [(-.064, -.030), (0, -.082), (.064, -.030), (.070, .066), (0, .094), (-.070, .066)]
    for k, h, col in ((1, .018, 'brass'), (.74, .028, sign)):
        front = [c + V(x*k, 0, 0) + up*z*k + out*h for x, z in badge]
        parts.append(make(
            [p - out*.040 for p in front] + front,
            [tuple(range(6, 12))] + [(i, (i+1) % 6, 6 + (i+1) % 6, 6 + i) for i in range(6)],
            col, bone='head', smooth=False,
        ))
    return parts

def straw_hat(color='sand', dark='sand_dk', band='team'):
    """Wide and pointed, for sun and rain."""
    lean = Matrix.Rotation(math.radians(-9), 4, 'X')
    rings = [
        (.020, .290), (.230, .205), (.500, .098), (.510, .104), (.505, .118), (.340, .215), (.170, .318), (.030, .400)
    ]
    at = CENTRE + V(0, .010, .030)
    parts = [sweep(
        [(0, 0, z) for _, z in rings], [r for r, _ in rings], [dark]*4 + [color]*3, 20, axis=(0, 0, 1), caps=(0, 1),
        bone='head',
    )]
    parts += [sweep(
        [(0, 0, z) for z in (.196, .200, .236, .240)], [.340, .386, .326, .290], band, 20, axis=(0, 0, 1), caps=(0, 0),
        bone='head',
    )]
    for o in parts:
        o.data.transform(Matrix.Translation(at) @ lean)
    return parts + [
        sweep(
            [on_head(s*82, 22, 1.10), on_head(s*80, -10, 1.12), on_head(s*66, -52, 1.06), on_head(s*10, -84, 1.03)],
            [.010]*4, band, 5, (0, 1, 0), k=2, bone='head', caps=(0, 0),
        ) for s in (1, -1)
    ]

def braids(tie='team'):
    """Two thick ones before the shoulders, for what a hat hides."""
    parts = []
    for s in (1, -1):
        path = spline(
            [on_head(s*84, -8, 1.06), on_head(s*78, -36, 1.14), on_head(s*70, -62, 1.26), V(s*.175, -.120, .760)], 2
        )
        end = path[-1]
        bone = 'braid.' + 'LR'[s < 0]
        w = [{'head': 1}, {'head': .6, bone: .4}] + [{bone: 1}]*(len(path) - 2)
        parts += [
            sweep(path, [(.030, .028) if i % 2 else (.048, .044) for i in range(len(path))], 'hair', 7, (0, 1, 0), w=w),
            ball(end + V(0, -.004, -.016), (.034, .034, .018), tie, 7, 4, bone),
            clump(
                [end + V(0, 0, -.020), end + V(s*.006, -.006, -.065), end + V(s*.012, 0, -.100)], .036, 'hair',
                prof=(.7, 1, .05), w=[{bone: 1}]*3,
            ),
        ]
    return parts
