"""Heads: one skull, painted faces, hair and what is worn on it. Places on the head are given by azimuth
(0 its face, 90 its left, 180 its back), elevation and lift (1 the skin)."""
from kit import *

CENTRE, RADII = V(0, 0, 1.155), V(.292, .268, .278)      # the head is 37 % of the height

def skull(v):
    # slightly boxy ball reads as a face, not an egg
    x, y, z = v
    e = 2.35
    k = (abs(x)**e + abs(y)**e + abs(z)**e) ** (1/e)
    x, y, z = v / k
    low = max(0, -z)
    x *= 1 - .26 * low**2.2    # jaw narrows
    x *= 1 + .05 * math.exp(-((z + .35) / .25)**2)                              # cheeks
    if y < 0:
        y *= 1 - .10 * low**3
        y += .05 * math.exp(-((z - .05) / .2)**2) * math.exp(-(x / .75)**2)    # eye plane set in a little
    return V(x, y, z * (.93 if z < 0 else 1))

def on_head(az, el, lift=1.0):
    a, e = math.radians(az), math.radians(el)
    return CENTRE + RADII * lift * skull(V(math.sin(a)*math.cos(e), -math.cos(a)*math.cos(e), math.sin(e)))

def hairline(az):
    """Lowest elevation of the hair at an azimuth."""
    a = abs((az + 180) % 360 - 180)
    return np.interp(a, [0, 35, 55, 66, 78, 90, 104, 118, 135, 180], [33, 32, 24, 2, -6, 6, 4, -26, -44, -52])

# ------------------------------------------------------------------ faces
EYE = CENTRE[2] - .052
MOUTH = CENTRE[2] - .172

def eyes(bv, female):
    parts = []
    for s in (1, -1):
        cx = s * .112
        ix = cx - s*.006
        big = 1.05 if female else 1
        parts += [
            decal(bv, oval(cx, EYE, .060*big, .075*big, 18, 2.3), 'white', .0045, 2, 'eyes'),
            decal(bv, oval(ix, EYE + .002, .048*big, .067*big, 16, 2.1), 'iris', .0065, 1, 'eyes'),
            decal(bv, oval(ix, EYE - .027, .031, .026, 10), 'iris_lt', .0085, 1, 'eyes'),
            decal(bv, oval(ix, EYE + .006, .028, .039, 12), 'ink', .0105, 1, 'eyes'),
            decal(bv, oval(ix + .017, EYE + .030, .016, .019, 8), 'white', .0130, 1, 'eyes'),
            decal(bv, oval(ix - .020, EYE - .028, .008, .009, 6), 'white', .0130, 1, 'eyes'),
        ]
        tip = (.094, .062) if female else (.070, .026)
        parts.append(ribbon(
            bv,
            [
                (cx - s*.062, EYE + .034),
                (cx - s*.032, EYE + .072),
                (cx + s*.022, EYE + .080),
                (cx + s*.060, EYE + .050),
                (cx + s*tip[0], EYE + tip[1]),
            ],
            [.003, .010, .013, .011, .002], 'ink', .0145, 3, 'lids',
        ))
        if female:
            parts.append(ribbon(
                bv, [(cx + s*.052, EYE + .020), (cx + s*.070, EYE + .026), (cx + s*.086, EYE + .036)],
                [.006, .006, .0015], 'ink', .0145, 1, 'lids',
            ))
        w = .011 if female else .0175
        parts.append(ribbon(
            bv,
            [
                (cx - s*.060, EYE + (.108 if female else .100)),
                (cx - s*.01, EYE + .130),
                (cx + s*.070, EYE + (.124 if female else .120)),
            ],
            [w*.7, w, w*.4], 'hair', .012, 3,
        ))
    return parts

def other_faces(bv):
    """Shut with joy, and knocked out; both rest small inside the head."""
    parts = []
    for s in (1, -1):
        cx = s * .112
        parts.append(ribbon(
            bv,
            [
                (cx - .058, EYE - .022), (cx - .034, EYE + .026), (cx, EYE + .042), (cx + .034, EYE + .026),
                (cx + .058, EYE - .022),
            ],
            [.004, .012, .014, .012, .004], 'ink', .009, 2, 'glad',
        ))
        for d in (1, -1):
            parts.append(ribbon(
                bv, [(cx - .042, EYE - d*.042), (cx, EYE), (cx + .042, EYE + d*.042)], [.010, .013, .010], 'ink',
                .009 + .002*d, 1, 'dead',
            ))
    parts += [
        decal(
            bv,
            [
                (-.062, MOUTH + .020), (-.030, MOUTH + .012), (.030, MOUTH + .012), (.062, MOUTH + .020),
                (.046, MOUTH - .020), (0, MOUTH - .038), (-.046, MOUTH - .020),
            ],
            'mouth', .005, 1, 'glad',
        ),
        decal(bv, oval(0, MOUTH - .022, .026, .012, 8), 'tongue', .008, 1, 'glad'),
        decal(bv, oval(0, MOUTH - .008, .030, .022, 10), 'mouth', .005, 1, 'dead'),
        decal(bv, oval(.012, MOUTH - .024, .017, .022, 8), 'tongue', .008, 1, 'dead'),
    ]
    return parts

def head(female=False, hairline=hairline, ears=True, mouth=True):
    full = ball(CENTRE, RADII, 'skin', 64, 44, 'head', skull)
    bv = tree_of([full])
    bpy.data.objects.remove(full)
    def hidden(p):
        d = (p - CENTRE) / RADII
        az = math.degrees(math.atan2(d[0], -d[1]))
        return math.degrees(math.asin(np.clip(d[2] / np.linalg.norm(d), -1, 1))) > hairline(az) + 16
    parts = [ball(CENTRE, RADII, 'skin', 26, 17, 'head', skull, cut=hidden)] + eyes(bv, female) + other_faces(bv)
    if mouth:
        w = .8 if female else 1
        parts.append(ribbon(
            bv, [(-.048*w, MOUTH + .004), (-.01, MOUTH - .010), (.036*w, MOUTH - .001), (.062*w, MOUTH + .020)],
            [.003, .0068, .0072, .003], 'lip', .004, 3, 'mouth',
        ))
    parts.append(ball(
        (0, CENTRE[1] - RADII[1] * 1.01, CENTRE[2] - .108), (.023, .020, .017) if not female else (.018, .016, .014),
        'skin', 8, 5, 'head',
    ))
    if ears:
        ear = ball(
            (.290, .020, CENTRE[2] - .060), (.030, .046, .058), 'skin', 9, 6, 'head',
            rot=Matrix.Rotation(.25, 3, 'Z').to_quaternion(),
        )
        parts += [ear] + mirror([ear])
    return parts

# ------------------------------------------------------------------ hair
def clump(pts, width, color='hair', seg=5, flat=.55, up=(0, 1, 0), k=2, prof=(.70, 1, .74, .05), w=None):
    """One chunky lock: thick in the middle, pointed at the tip."""
    r = np.interp(np.linspace(0, 1, len(pts)), np.linspace(0, 1, len(prof)), prof)
    return sweep(
        pts, [(width*q, width*q*flat) for q in r], color, seg, up, 2.0, k, None if w else 'head', w=w, caps=(0, 0)
    )

def lock(path, width, color='hair', **kw):
    """path: (azimuth, elevation, lift) rows"""
    p = [on_head(*q) for q in path]
    return clump(p, width, color, up=tuple(p[len(p)//2] - CENTRE), **kw)

def cap(hairline=hairline, seg=26, rings=7, lift=1.07, color='hair', low=1.03):
    """A shell over the head: rings run exactly from the hairline to the crown, so its edge is clean."""
    verts, faces = [], []
    for i in range(rings):
        t = i / (rings - 1)
        for s in range(seg):
            az = 360 * s / seg
            h = hairline(az)
            verts.append(on_head(az, h + (88 - h) * t**.9, low + (lift - low) * min(1, t * 5)))
    for i in range(rings - 1):
        faces += [(i*seg+s, i*seg+(s+1) % seg, (i+1)*seg+(s+1) % seg, (i+1)*seg+s) for s in range(seg)]
    verts.append(on_head(0, 90, lift))
    faces += [((rings-1)*seg+s, (rings-1)*seg+(s+1) % seg, len(verts)-1) for s in range(seg)]
    return make(verts, faces, color, bone='head')

def nape(azimuths=(118, 138, 159, 180, 201, 222, 242), end=-60, width=.072, top=10):
    """Two layers of locks down to the collar; the upper one leaves no gap between the lower ones."""
    low = [
        lock(
            [(az + 10, min(top, -14), 1.0), (az + 10, -34, 1.07), (az + 10 + (180 - az)*.12, end - 3*(i % 2), 1.04)],
            width*.86, prof=(.9, 1, .10), k=1, seg=4,
        ) for i, az in enumerate(azimuths[:-1])
    ]
    return low + [
        lock(
            [(az, top, 1.0), (az + 2, top - 20, 1.10), (az + 5, end + 14 - 5*(i % 2), 1.13)], width, prof=(.8, 1, .05),
            seg=4,
        ) for i, az in enumerate(azimuths)
    ]

def crown(azimuths=(100, 140, 180, 220, 262), el=58, width=.088):
    return [
        lock([(az, el + 16, 1.0), (az + 3, el + 4, 1.12), (az + 8, el - 18, 1.17), (az + 12, el - 46, 1.25)], width)
        for az in azimuths
    ]

def temples(low=-18, width=.050):
    return [lock([(s*70, 30, 1.0), (s*70, 14, 1.08), (s*66, low, 1.06)], width, prof=(.8, 1, .05)) for s in (1, -1)]

def crest():
    """Round locks side by side, tips fanned to its left: the gunner's silhouette."""
    parts = [cap()]
    for az, el, w, top, c, sw in (
        (-50, 35, .056, 1.13, 'hair', -6),
        (-29, 37, .064, 1.22, 'hair', 4),
        (-7, 38, .072, 1.33, 'hair_lt', 22),
        (16, 38, .070, 1.29, 'hair', 34),
        (36, 37, .062, 1.21, 'hair_lt', 38),
        (55, 34, .054, 1.13, 'hair', 30),
    ):
        parts.append(lock(
            [
                (az, el, .98),
                (az + sw*.15, el + 12, 1.12),
                (az + sw*.6, el + 26, top),
                (az + sw*1.6, el + 34, top + .20),
            ],
            w, c, flat=.9, prof=(.8, 1, .8, .04),
        ))
    for az, el, w, top, sw in ((-70, 60, .075, 1.15, 40), (40, 64, .085, 1.20, 50)):
        parts.append(lock(
            [(az, el, .98), (az + sw*.3, el + 9, top), (az + sw, el + 16, top + .08), (az + sw*1.8, el + 8, top + .2)],
            w, 'hair', flat=.8, prof=(.8, 1, .8, .04),
        ))
    return parts + crown() + nape() + temples()

def fringe(rows, lift=1.09, root=58):
    """rows: (azimuth of the root, azimuth and elevation of the tip, width, swatch)"""
    return [
        lock(
            [
                (a, root, lift - .07),
                ((a*2 + b)/3, root - 14, lift),
                ((a + b*2)/3, (root - 14 + e)/2, lift + .02),
                (b, e, lift - .03),
            ],
            w, c, flat=.5, prof=(.75, 1, .85, .06),
        ) for a, b, e, w, c in rows
    ]

def under_hat(rows):
    return fringe(rows, 1.04, 36)

def ponytail(tie='team'):
    """High at the back, thick and springy."""
    root = on_head(180, 34, 1.02)
    tail = [
        root, root + V(0, .10, .035), root + V(0, .19, -.02), root + V(0, .235, -.16), root + V(0, .215, -.31),
        root + V(0, .255, -.43),
    ]
    w = [{'head': 1}, {'pony_1': 1}, {'pony_1': .7, 'pony_2': .3}, {'pony_2': 1}, {'pony_2': 1}, {'pony_2': 1}]
    parts = [sweep(
        tail, [(.045, .045), (.080, .070), (.104, .084), (.098, .078), (.066, .054), (.004, .004)], 'hair', 8,
        (1, 0, 0), 2.2, 2, w=w, caps=(0, 0),
    )]
    # locks of their own lengths around the thick one
    for x, y, end, c in (
        (.078, .010, 1.0, 'hair_lt'),
        (-.082, .012, 1.12, 'hair'),
        (.036, .058, .86, 'hair'),
        (-.036, .060, 1.02, 'hair_lt'),
    ):
        q = [
            root + (p - root)*V(1, 1, 1 if i < 3 else end)
            + V(x*(0, .7, 1, 1.08, 1.05, 1.7)[i], y*(0, .8, 1, 1, .9, 1.5)[i], -.012*i)
            for i, p in enumerate(tail)
        ]
        parts.append(sweep(
            q[1:], [(.030, .028), (.052, .044), (.054, .046), (.036, .032), (.003, .003)], c, 4, (1, 0, 0), 2, 2,
            w=w[1:], caps=(0, 0),
        ))
    d = V(0, .94, .33)
    parts.append(sweep(
        [root + d*.012, root + d*.014, root + d*.055, root + d*.057], [.050, .066, .066, .050], tie, 10, (1, 0, 0), 2.6,
        bone='head', axis=d, caps=(0, 0),
    ))
    return parts

def pony():
    rows = [
        (24, 2, 14, .058, 'hair'),
        (20, -22, 13, .062, 'hair_lt'),
        (12, -46, 8, .060, 'hair'),
        (34, 30, 15, .056, 'hair'),
        (44, 56, 8, .056, 'hair'),
    ]
    sides = [
        lock(
            [(s*66, 34, 1.02), (s*72, 10, 1.11), (s*68, -20, 1.10), (s*60, -46, 1.04)], .050, 'hair',
            prof=(.7, 1, .8, .05),
        ) for s in (1, -1)
    ]
    sweeps = [
        lock([(az, 40, 1.03), (az + (180 - az)*.45, 44, 1.10), (180, 40, 1.06)], .085, c, flat=.45, prof=(.6, 1, .7))
        for az, c in ((70, 'hair'), (290, 'hair'), (88, 'hair'), (272, 'hair'))
    ]
    up = [
        lock([(az, -34, 1.0), (az*.6 + 72, 0, 1.08), (180, 28, 1.05)], .080, flat=.45, prof=(.5, 1, .7))
        for az in (128, 155, 180, 205, 232)
    ]
    return (
        [cap()] + fringe(rows) + sides + sweeps + up + [rim(hairline, 'hair', 1.05, (.026, .024), 20, range(120, 241))]
        + ponytail()
    )

def slick():
    """Brushed back in broad waves, short at the sides."""
    parts = [cap(lift=1.05)]
    for az, w, top, c in (
        (-48, .060, 1.16, 'hair'), (-25, .070, 1.25, 'hair_lt'), (0, .076, 1.31, 'hair'), (25, .070, 1.25, 'hair_lt'),
        (48, .060, 1.16, 'hair'),
    ):
        parts.append(lock(
            [
                (az, 30, 1.0), (az*.95, 48, top), (az*.9, 72, top + .02), (180 - az*.5, 68, 1.22),
                (180 - az*.8, 40, 1.24),
            ],
            w, c, flat=.8, prof=(.7, 1, 1, .8, .04),
        ))
    parts += [
        lock(
            [(az, 40, 1.0), (az + (8 if az < 180 else -8), 22, 1.12), (az + (20 if az < 180 else -20), -4, 1.19)], .078,
            prof=(.8, 1, .05),
        ) for az in (82, 112, 145, 180, 215, 248, 278)
    ]
    return parts + nape(end=-46) + temples(-30, .056)

def bob():
    """Chin-long and round, with a braid from ear to ear."""
    parts = [cap(lift=1.06)]
    # each lock winds a little to its left and flicks out
    for i, az in enumerate((74, 96, 120, 146, 172, 198, 222, 246, 268, 288)):
        s = 1 if az <= 172 else -1
        w = (.094, .080, .088)[i % 3]
        low = (-50, -40, -46)[i % 3]
        c = 'hair_lt' if i in (2, 7) else 'hair'
        parts.append(lock(
            [
                (az - s*8, 62, 1.02),
                (az - s*3, 30, 1.10 + .02*(i % 2)),
                (az + s*4, -4, 1.15),
                (az + s*8, -28, 1.11),
                (az + s*2, low, 1.20 if 96 <= az <= 268 else 1.02),
            ],
            w, c, flat=.50, prof=(.7, 1, 1.05, .85, .04),
        ))
    parts += fringe([
        (12, 20, 16, .056, 'hair'), (2, -4, 15, .058, 'hair_lt'), (-10, -27, 14, .058, 'hair'),
        (-30, -50, 6, .056, 'hair'), (30, 44, 10, .058, 'hair'),
    ])
    for i, a in enumerate(np.linspace(-78, 78, 13)):
        c = on_head(90 if a > 0 else -90, 90 - abs(a), 1.10) + V(0, -.035, 0)
        parts.append(ball(
            c, (.046, .040, .036), 'hair_lt' if i % 2 else 'hair', 7, 4, 'head',
            rot=Matrix.Rotation(math.radians(a + (24 if i % 2 else -24)), 3, 'Y').to_quaternion(),
        ))
    return parts

def spikes():
    """Wild to the back, one lock over an eye."""
    parts = [cap(lift=1.05)]
    for az, el, w, top, c, sw, up in (
        (-52, 34, .062, 1.20, 'hair', -30, 20),
        (-30, 37, .070, 1.32, 'hair', -26, 30),
        (-4, 38, .074, 1.40, 'hair_lt', -20, 42),
        (22, 38, .070, 1.34, 'hair', 24, 34),
        (48, 35, .062, 1.24, 'hair', 34, 24),
    ):
        parts.append(lock(
            [
                (az, el, .98),
                (az + sw*.1, el + 12, 1.14),
                (az + sw*.5, el + up*.8, top),
                (az + sw*1.2, el + up, top + .26),
            ],
            w, c, flat=.85, prof=(.8, 1, .8, .04),
        ))
    for az, el, top, c in (
        (80, 44, 1.50, 'hair'), (115, 30, 1.52, 'hair_lt'), (150, 48, 1.56, 'hair'), (180, 22, 1.54, 'hair'),
        (210, 50, 1.56, 'hair_lt'), (245, 28, 1.52, 'hair'), (280, 44, 1.50, 'hair'),
    ):
        parts.append(lock(
            [(az, el + 14, 1.0), (az, el + 2, 1.16), (az + 4, el - 4, top)], .088, c, flat=.75, prof=(.9, 1, .04)
        ))
    parts += fringe([(-6, -34, -2, .060, 'hair_lt'), (-22, -54, 4, .054, 'hair')], 1.12) + nape() + temples(-26)
    return parts

def buns(tie='team'):
    """Two round knots high on the sides, straight fringe, long locks before the ears."""
    parts = [cap(lift=1.06)]
    for s in (1, -1):
        c = on_head(s*118, 52, 1.26)
        parts.append(ball(c, (.098, .092, .092), 'hair', 9, 6, 'head'))
        d = c - CENTRE
        d /= np.linalg.norm(d)
        b = c - d*.085
        parts.append(sweep(
            [b - d*.016, b - d*.014, b + d*.014, b + d*.016], [.060, .078, .078, .060], tie, 10, (0, 1, 0), 2.4,
            bone='head', axis=d, caps=(0, 0),
        ))
        parts.append(clump(
            [c + V(s*.03, 0, .05), c + V(s*.09, .02, .10), c + V(s*.15, .03, .08)], .030, 'hair_lt', prof=(.8, 1, .05)
        ))
        parts.append(lock(
            [(s*64, 36, 1.02), (s*70, 10, 1.12), (s*64, -20, 1.13), (s*56, -50, 1.12), (s*50, -66, 1.16)], .056, 'hair',
            prof=(.7, 1, .95, .8, .05),
        ))
        parts += [
            lock([(s*az, 0, 1.03), (s*(az*.7 + 30), 30, 1.09), (s*118, 52, 1.08)], .082, flat=.45, prof=(.5, 1, .7))
            for az in (96, 130)
        ]
        parts.append(lock([(s*122, 16, 1.03), (s*118, -10, 1.08), (s*126, -42, 1.02)], .060, prof=(.8, 1, .05)))
        parts.append(lock([(s*158, -34, 1.02), (s*150, 6, 1.09), (s*122, 50, 1.08)], .085, flat=.45, prof=(.5, 1, .7)))
    return parts + fringe([
        (6, 8, 15, .054, 'hair'),
        (-14, -13, 15, .054, 'hair_lt'),
        (-32, -34, 13, .054, 'hair'),
        (26, 29, 14, .054, 'hair'),
        (42, 50, 10, .052, 'hair'),
    ])

# ------------------------------------------------------------------ worn on the head
def goggles(up=33):
    parts = []
    band = [on_head(az, up - 2 + 4*math.cos(math.radians(az)), 1.085) for az in range(0, 361, 24)]
    parts.append(sweep(band, [(.012, .026)]*len(band), 'brown_dk', 4, (0, 0, 1), 3, bone='head', caps=(0, 0)))
    for s in (1, -1):
        c = on_head(s*22, up, 1.04)
        d = c - CENTRE
        d[2] *= .40
        d /= np.linalg.norm(d)
        parts.append(sweep(
            [c - d*.03, c + d*.024, c + d*.034, c + d*.034, c + d*.026],
            [(.092, .066), (.090, .064), (.083, .057), (.076, .050), (.074, .048)], ['gun', 'steel', 'steel', 'gun'],
            12, (0, 0, 1), 2.7, caps=(0, 0), bone='head', axis=d,
        ))
        parts.append(sweep(
            [c + d*.026, c + d*.034], [(.075, .049), (.052, .032)], 'lens', 12, (0, 0, 1), 2.6, caps=(0, 1),
            bone='head', axis=d,
        ))
        parts.append(sweep(
            [c + d*.0365 + V(-.020, 0, .010), c + d*.0365 + V(-.019, 0, .011)], [(.016, .010), (.0155, .0095)], 'white',
            6, (0, 0, 1), 3, caps=(0, 2), bone='head', axis=d,
        ))
    return parts

def circlet(metal='plate', stone='cyan', el=30):
    """A band of metal with a stone over the brows."""
    band = [on_head(az, el - 8 + 9*math.cos(math.radians(az)), 1.10) for az in range(-104, 105, 16)]
    parts = [sweep(band, [(.014, .026)]*len(band), metal, 4, (0, 0, 1), 3, bone='head', caps=(0, 0))]
    c = on_head(0, el + 2, 1.10)
    d = V(0, -1, .35)
    d /= np.linalg.norm(d)
    parts.append(sweep(
        [c - d*.03, c + d*.016, c + d*.024], [(.064, .058), (.062, .056), (.048, .042)], 'brass', 8, (0, 0, 1), 2.2,
        caps=(0, 2), bone='head', axis=d,
    ))
    parts.append(sweep(
        [c + d*.020, c + d*.032, c + d*.044], [(.042, .038), (.036, .032), (.016, .014)], stone, 8, (0, 0, 1), 2,
        caps=(0, 2), bone='head', axis=d,
    ))
    for s in (1, -1):
        parts.append(plate(
            [(.0, 0), (.055, .030), (.115, .105), (.060, .085), (.010, .060)], 0, .022, 'brass', .006, 1, 'yellow',
            'head',
        ))
        move(parts[-1:], tuple(on_head(s*86, 20, 1.12)))
    return parts

def rim(edge, color, lift, size=(.016, .020), step=15, ways=range(0, 361)):
    """A welt along the edge of a shell."""
    p = [on_head(a, edge(a), lift) for a in ways[::step]]
    return sweep(p, [size]*len(p), color, 5, [q - CENTRE for q in p], 2, bone='head', caps=(0, 0))

BOLT = [(.12, .45), (-.30, -.06), (-.04, -.06), (-.14, -.45), (.30, .08), (.04, .08)]

def back_sign(color='team', edge='cream', el=14, lift=1.19, size=.20, outline=BOLT):
    """What friends see of somebody: a raised sign on the back of the head."""
    parts = []
    for k, h, c in ((1.35, .0, edge), (1, .035, color)):
        at = lambda x, z, l: on_head(180 - math.degrees(x*size*k/.30), el + math.degrees(z*size*k/.29), l)
        n = len(outline)
        mid = [(.0, .0)]
        verts = [at(x, z, lift - .05) for x, z in outline] + [at(x, z, lift + .015 + h) for x, z in outline]
        top = tuple(range(n, 2*n))
        obj = make(
            verts, [top] + [(i, (i+1) % n, n + (i+1) % n, n + i) for i in range(n)], c, bone='head', smooth=False
        )
        bm = bmesh.new()
        bm.from_mesh(obj.data)
        bmesh.ops.triangulate(bm, faces=bm.faces)
        bm.to_mesh(obj.data)
        bm.free()
        if max(obj.data.polygons, key=lambda f: f.center.y).normal.y < 0:
            obj.data.flip_normals()
        parts.append(obj)
    return parts

def seams(azimuths, low, color, lift=1.18, size=(.016, .012), high=76):
    """Welts that run down a shell."""
    parts = []
    for az in azimuths:
        p = [on_head(az, e, lift) for e in np.linspace(high, low(az) + 2, 6)]
        parts.append(sweep(p, [size]*6, color, 4, [q - CENTRE for q in p], 3, bone='head', caps=(0, 0)))
    return parts

def field_cap(color='team', dark='team_dk', sign='cream'):
    """A cap with a long peak, over short hair."""
    edge = lambda az: 27 + 5*math.cos(math.radians(az)) - 12*(1 - math.cos(math.radians(az)))/2
    top = cap(edge, 20, 6, 1.20, color, 1.13)
    parts = [top, rim(edge, dark, 1.135, (.018, .022), 18)]
    verts, faces = [], []
    n = 9
    for i in range(n):
        az = -58 + 116*i/(n-1)
        a = on_head(az, edge(az) + 1, 1.13)
        k = math.cos(math.radians(az*1.45))
        out = V(math.sin(math.radians(az))*.30, -1, -.30) * (.030 + .235*max(0, k)**.6)
        verts += [a, a + out*.55 + V(0, 0, .028), a + out]
    for i in range(n-1):
        for j in (0, 1):
            q = i*3 + j
            faces.append((q, q+1, q+4, q+3))
    obj = make(verts, faces, dark, bone='head')
    m = obj.modifiers.new('t', 'SOLIDIFY')
    m.thickness = .020
    m.offset = 0
    parts.append(obj)
    c = on_head(0, 50, 1.19)
    d = V(0, -.80, .60)
    for r, h, col in ((.050, .010, sign), (.030, .018, 'orange')):
        parts.append(sweep(
            [c - d*.02, c + d*h, c + d*(h + .006)], [r, r, r*.8], col, 10, (0, 0, 1), axis=d, caps=(0, 2), bone='head'
        ))
    parts.append(ball(on_head(0, 89, 1.21), (.026, .026, .018), dark, 8, 5, 'head'))
    return parts

def short(rows=()):
    """What a hat leaves to see."""
    return (
        [cap(lift=1.05)] + nape(top=-8)
        + [lock([(s*70, 20, 1.0), (s*70, 8, 1.06), (s*66, -24, 1.05)], .048, prof=(.8, 1, .05)) for s in (1, -1)]
        + under_hat(rows)
    )

def helmet(color='plate', rim_color='brass', plume='team', plume_dk='team_dk'):
    """Open before the face, with cheek guards and a comb of cloth."""
    edge = lambda az: float(np.interp(
        abs((az + 180) % 360 - 180), [0, 30, 48, 66, 82, 100, 180], [34, 32, 22, -24, -42, -40, -36]
    ))
    parts = [cap(edge, 36, 8, 1.18, color, 1.16), rim(edge, rim_color, 1.155, (.017, .021), 12)]
    band = [on_head(0 if t < 90 else 180, t if t < 90 else 180 - t, 1.175) for t in range(38, 190, 19)]
    parts.append(sweep(
        band, [(.030, .014)]*len(band), rim_color, 4, [p - CENTRE for p in band], 3, bone='head', caps=(0, 0)
    ))
    comb = [
        on_head(0 if t < 90 else 180, t if t < 90 else 180 - t, 1.20 + .10*math.sin(math.radians((t - 50)*1.15)))
        for t in range(56, 200, 18)
    ]
    parts.append(sweep(
        comb, [(.012, .030)] + [(.036, .070 + .012*(i % 2)) for i in range(len(comb) - 2)] + [(.010, .030)],
        [plume, plume_dk]*4, 6, [p - CENTRE for p in comb], 2.2, bone='head', caps=(1, 1),
    ))
    for e, l in ((-13, 1.195), (-25, 1.215)):
        q = [on_head(a, e, l) for a in range(108, 253, 24)]
        parts.append(sweep(
            q, [(.012, .006)] + [(.036, .013)]*(len(q) - 2) + [(.012, .006)], color, 4, [p - CENTRE for p in q], 3,
            bone='head', caps=(1, 1),
        ))
    parts += seams((142, 218), lambda az: -8, rim_color, 1.178, (.011, .010), 70)
    for s in (1, -1):
        c = on_head(s*78, 4, 1.16)
        d = c - CENTRE
        d[2] = 0
        d /= np.linalg.norm(d)
        parts.append(sweep(
            [c - d*.01, c + d*.018, c + d*.026], [.046, .044, .030], rim_color, 9, (0, 0, 1), axis=d, caps=(0, 2),
            bone='head',
        ))
    return parts

def hood(color='night', inner='team', ears=True):
    """Drawn over the hair; two soft points like ears."""
    edge = lambda az: float(np.interp(
        abs((az + 180) % 360 - 180), [0, 25, 45, 62, 76, 90, 180], [46, 43, 28, 0, -38, -56, -56]
    ))
    parts = [
        cap(lambda az: edge(abs((az + 180) % 360 - 180) + 5) - 3, 44, 8, 1.20, color, 1.16),
        rim(edge, inner, 1.16, (.020, .026), 12, range(-96, 97)),
    ]
    band = [on_head(0 if t < 90 else 180, t if t < 90 else 180 - t, 1.195) for t in range(52, 152, 16)]
    parts.append(sweep(
        band, [(.022, .010)]*len(band), inner, 4, [p - CENTRE for p in band], 3, bone='head', caps=(0, 0)
    ))
    for s in (1, -1):
        # folds
        q = [on_head(180 - s*az, e, 1.185) for az, e in ((70, 30), (54, 2), (36, -20), (17, -36), (4, -44))]
        parts.append(sweep(
            q, [(.006, .006), (.030, .020), (.036, .024), (.030, .020), (.006, .006)], color, 5,
            [p - CENTRE for p in q], 2, 2, bone='head', caps=(0, 0),
        ))
    parts += back_sign(inner, color, 10, 1.20, .26)
    for s in (1, -1) if ears else ():
        a = on_head(s*62, 62, 1.10)
        t = a + V(s*.085, .015, .185)
        parts += [
            sweep(
                [a, a*.55 + t*.45 + V(s*.012, 0, 0), t], [(.082, .050), (.058, .036), (.006, .006)], color, 6,
                (0, 1, 0), 2.2, 2, 'head', caps=(0, 0),
            ),
            sweep(
                [a + V(0, -.030, .03), a*.55 + t*.45 + V(s*.012, -.026, 0), a*.15 + t*.85 + V(0, -.012, 0)],
                [(.048, .024), (.034, .018), (.004, .004)], inner, 5, (0, 1, 0), 2, 1, 'head', caps=(0, 0),
            ),
        ]
    return parts

def mask(color='night_dk'):
    """Cloth over nose and mouth."""
    verts, faces = [], []
    cols = list(range(-78, 79, 13))
    rows = (-68, -54, -42, -31)
    for el in rows:
        verts += [
            on_head(
                az,
                el + (12*math.exp(-(az/26)**2) if el == rows[-1] else 0),
                1.045 + (.075*math.exp(-(az/13)**2) if el == rows[-1] else .03*math.exp(-(az/24)**2)),
            ) for az in cols
        ]
    n = len(cols)
    faces = [(r*n+i, r*n+i+1, (r+1)*n+i+1, (r+1)*n+i) for r in range(len(rows)-1) for i in range(n-1)]
    return [make(verts, faces, color, bone='head')]

def paint(p, m, n):
    """Blush, the lid's shadow on the eye, hair that brightens upwards; feet darker, so that the eye goes to the
    face."""
    if m in ('skin', 'tawny') and p[2] > .9:
        q = 1 - .28 * math.exp(-(((abs(p[0]) - .175) / .05)**2 + ((p[2] - 1.018) / .035)**2)) * (p[1] < -.05)
        return V(1, q, q**.8)
    if m == 'white' and 1.0 < p[2] < 1.2:
        g = np.clip((p[2] - 1.13) / .05, 0, 1)
        return V(1 - .28*g, 1 - .30*g, 1 - .14*g)
    if m.split('_')[0] in ('hair', 'blond', 'raven', 'rose', 'silver'):
        g = np.clip((p[2] - 1.0) / .5, 0, 1)
        return V(1, 1, 1) * (.78 + .34 * g)
    if p[2] < .9:
        g = np.clip(p[2] / .5, 0, 1)
        return V(.86, .84, .92) * (1-g) + V(1, 1, 1) * g
