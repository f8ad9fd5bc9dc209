# makes pictures/effects/*.png
# makes pictures/surfaces/beam.png
"""python3 effects.py [name...] : sprites for effects, straight alpha, in content/pictures/effects. White ones are
tinted by the game."""
import os, subprocess, sys
import numpy as np

OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures')

def grid(n, m=None):
    """x and y from -1 to 1 at the middle of each pixel, y up"""
    y, x = np.mgrid[0:m or n, 0:n]
    return (x + .5) * 2 / n - 1, 1 - (y + .5) * 2 / (m or n)

def step(a, b, v):
    t = np.clip((v - a) / (b - a), 0, 1)
    return t * t * (3 - 2 * t)

def white(alpha):
    return np.dstack([np.ones(alpha.shape + (3,)), np.clip(alpha, 0, 1)])

def hex3(h):
    return np.array([int(h[i:i + 2], 16) / 255 for i in (0, 2, 4)])

def ramp(v, stops):
    """colours along v: [(value, 'RRGGBB'), ...]"""
    at = [s[0] for s in stops]
    c = np.array([hex3(s[1]) for s in stops])
    return np.dstack([np.interp(v, at, c[:, i]) for i in range(3)])

def polar(x, y):
    return np.hypot(x, y), np.arctan2(y, x)

def shadow():
    r, _ = polar(*grid(128))
    return np.dstack([np.ones((128, 128, 3)) * hex3('14183C'), .62 * (1 - step(.15, .98, r))])

def glow():
    r, _ = polar(*grid(128))
    return white((1 - step(0, 1, r)) ** 1.6)

def spark():
    x, y = grid(128)
    r, _ = polar(x, y)
    ray = lambda a, b: np.clip(1 - np.abs(a) / (.075 * np.clip(1 - np.abs(b), 0, 1) ** 1.6 + 1e-4), 0, 1)
    return white(np.maximum(ray(x, y), ray(y, x)) + (1 - step(0, .42, r)) ** 2)

def star():
    x, y = grid(128)
    r, a = polar(x, y)
    t = (a - np.pi / 2 + np.pi / 5) % (2 * np.pi / 5) - np.pi / 5    # one point, folded
    edge = r * np.cos(t) * .52 + np.abs(r * np.sin(t)) * .72 - .40    # below 0 inside
    body = 1 - step(.02, .05, edge)
    c = ramp(edge, [(-.2, 'FFE27A'), (-.05, 'FFC933'), (.0, 'FFF3B8'), (.05, 'FFF3B8')])
    return np.dstack([c, body])

def ring():
    r, _ = polar(*grid(256))
    return white(step(.62, .93, r) ** 1.5 * (1 - step(.93, .98, r)))

def streak():
    x, y = grid(256, 32)
    w = np.clip((x + 1) / 2, 0, 1)
    half = .85 * np.sqrt(np.clip(1 - np.clip((x - .86) / .14, 0, 1) ** 2, 0, 1)) * (.15 + .85 * w)
    return white((1 - step(.25, 1, np.abs(y) / np.maximum(half, 1e-3))) * w ** 1.4)

def smoke(seed=5, n=512):
    """a clump of balls lit from above: one toy-like puff"""
    rng = np.random.default_rng(seed)
    x, y = grid(n)
    top = np.full(x.shape, -9.)
    up = np.zeros(x.shape)
    cover = np.zeros(x.shape)
    balls = [(-.08, .05, .50)] + [
        (.48 * np.cos(a), .44 * np.sin(a), rng.uniform(.26, .46))
        for a in np.arange(7) * np.pi / 3.5 + rng.uniform(-.3, .3, 7)
    ]
    for bx, by, br in balls:
        q = br * br - (x - bx) ** 2 - (y - by) ** 2
        z = np.sqrt(np.clip(q, 0, None))
        near = (q > 0) & (z + br * .3 > top)
        top = np.where(near, z + br * .3, top)
        up = np.where(near, ((y - by) * .8 - (x - bx) * .35 + z * .45) / br, up)
        cover = np.maximum(cover, step(-.005, .03, q))
    return np.dstack([ramp(up, [(-.7, '9CA6CC'), (-.1, 'D3D9EE'), (.35, 'FFFFFF')]), cover * .96])

def flash():
    r, a = polar(*grid(128))
    reach = .52 + .30 * np.abs(np.cos(a * 2.5)) ** 5 + .14 * np.abs(np.cos(a * 4 + .6)) ** 3
    v = r / reach
    return np.dstack([ramp(v, [(0, 'FFFFFF'), (.42, 'FFF6C4'), (.68, 'FFD23F'), (1, 'FF8A1F')]), 1 - step(.86, 1, v)])

def slash():
    """a crescent that opens downwards, thin at both ends"""
    r, a = polar(*grid(256))
    inner = .92 - .46 * np.clip(np.cos((a - np.pi / 2 + np.pi) % (2 * np.pi) * .72 - np.pi * .72), 0, 1) ** 1.5
    return white(step(0, 1, (r - inner) / np.maximum(.93 - inner, 1e-3)) * (1 - step(.90, .95, r)) * (inner < .915))

def plus():
    x, y = grid(64)
    bar = lambda a, b: np.maximum(np.abs(a) - .20, np.abs(b) - .66)
    d = np.minimum(bar(x, y), bar(y, x))
    return np.dstack([
        ramp(d, [(-.2, '5BE58A'), (-.02, '2FB656'), (.03, 'E9FFEF'), (.2, 'E9FFEF')]), 1 - step(.10, .16, d)
    ])

def confetti():
    x, y = grid(32)
    return white(1 - step(.62, .72, np.maximum(np.abs(x + y * .25) * 1.25, np.abs(y) * .85)))

def scorch():
    r, a = polar(*grid(128))
    edge = .62 + .07 * np.sin(a * 7) + .05 * np.sin(a * 11 + 1) + .04 * np.sin(a * 17 + 2)
    return np.dstack([np.ones((128, 128, 3)) * hex3('2A2233'), .7 * (1 - step(.35, 1.35, r / edge))])

def drop():
    x, y = grid(64)
    w = .46 * np.sqrt(np.clip(1 - ((y + .3) / .52) ** 2, 0, 1))
    w = np.where(y > -.12, .435 * np.clip((.9 - y) / 1.02, 0, 1) ** 1.25, w)
    return white(1 - step(-.03, .04, np.abs(x) - w)) * np.where((y < .92) & (y > -.84), 1, 0)[..., None]

def squares():
    """paper with squares of 80, to be tiled"""
    lines = np.zeros((80, 80))
    lines[-2:] = lines[:, :2] = 1
    return white(lines)

def lane():
    """an arrow on the ground, read from its tail at the bottom to its tip"""
    x, y = grid(64, 256)
    half = .86 * np.clip((1 - y) / .3, 0, 1)
    edge = np.abs(x) - half
    chevron = (y * 4 + np.abs(x) * .5) % 1
    return white(
        (.3 + .6 * step(-.2, -.1, edge) + .35 * step(.55, .62, chevron) * (1 - step(.88, .95, chevron)))
        * (1 - step(-.03, .02, edge)) * step(-1, -.5, y)
    )

def trail():
    """behind a blade: its tail above, the edge of the blade on the right"""
    x, y = grid(64, 128)
    w = (x + 1) / 2
    return white((1 - y) / 2 * (.5 * step(0, .25, w) + .5 * w ** 3) * (1 - step(.95, 1, w)))

def beam():
    """light with ripples that run along it, to be tiled upwards"""
    x, y = grid(64, 128)
    wave = np.sin(y * np.pi + 2 * np.cos(x * 2)) * np.sin(y * np.pi * 3 + x * 4)
    return white((1 - np.abs(x)) ** 2 * (.8 + .2 * wave))

SPRITES = [
    shadow, glow, spark, star, ring, streak, smoke, flash, slash, plus, confetti, scorch, drop, squares, lane, trail,
    beam,
]

def save(name, a):
    h, w, _ = a.shape
    raw = (np.clip(a, 0, 1) * 255 + .5).astype(np.uint8).tobytes()
    subprocess.run(
        [
            'convert', '-size', f'{w}x{h}', '-depth', '8', 'rgba:-', '-resize', '256x256>', '-define',
            'png:compression-level=9', '-define', 'png:exclude-chunks=all',
            'PNG32:' + os.path.join(OUT, 'surfaces' if name == 'beam' else 'effects', name + '.png'),
        ],
        input=raw, check=True,
    )

if __name__ == '__main__':
    for folder in ('effects', 'surfaces'):
        os.makedirs(os.path.join(OUT, folder), exist_ok=True)
    for f in SPRITES:
        if f.__name__ in (sys.argv[1:] or [f.__name__]):
            save(f.__name__, f())
