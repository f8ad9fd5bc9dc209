# makes pictures/surfaces/*.jpg
"""Pictures that go on without a seam, for what is large and near in maps: leaves, plaster and rock. Plaster and rock
only lighten and darken the colour in the corners. Each is a heap of painted pieces: the highest one is seen, and what
lies deeper is darker."""
import os, subprocess
import numpy as np

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
FOLDER = os.path.join(ROOT, 'content', 'pictures', 'surfaces')
N = 1024
LEAF = 512, 512, 150, 50      # one leaf of the picture lies free: x, y, length, half its width; single leaves wear it
rnd = np.random.default_rng(5)

def soft(a, r, along=1):
    """Blurred, across the edges too; so many times as far along x."""
    f = np.fft.fftfreq(N)
    k = np.exp(-2*(np.pi*r)**2*(f[:, None]**2 + (along*f[None])**2))
    return np.real(np.fft.ifft2(np.fft.fft2(a)*k))

def clouds(size, seed):
    """Smooth patches between 0 and 1, about size pixels large."""
    a = soft(np.random.default_rng(seed).normal(size=(N, N)), size)
    a = (a - a.mean())/a.std()
    return .5 + .5*np.tanh(a)

def color(hex_):
    return np.array([int(hex_[i:i+2], 16) for i in (0, 2, 4)])/255

class Paint:
    def __init__(self, ground):
        self.rgb = np.tile(np.asarray(ground, float), (N, N, 1))
        self.high = np.zeros((N, N))

    def piece(self, x, y, reach, draw):
        """draw(dx, dy) -> where it is, how high, its colour; pixels from the middle, y down"""
        r = int(reach) + 2
        dy, dx = np.mgrid[-r:r, -r:r]
        iy, ix = (dy + int(y)) % N, (dx + int(x)) % N
        inside, high, rgb = draw(dx + .0, dy + .0)
        top = inside & (high > self.high[iy, ix])
        self.high[iy[top], ix[top]] = high[top]
        self.rgb[iy[top], ix[top]] = rgb[top]

    def save(self, name, light, size=512, quality=88):
        os.makedirs(FOLDER, exist_ok=True)
        a = np.clip(self.rgb*light[..., None], 0, 1)
        a = a.reshape(size, N//size, size, N//size, 3).mean((1, 3))
        h, w, _ = a.shape
        subprocess.run(
            [
                'convert', '-size', f'{w}x{h}', '-depth', '8', 'rgb:-', '-quality', str(quality), '-strip',
                os.path.join(FOLDER, name + '.jpg'),
            ],
            input=np.round(a*255).astype(np.uint8).tobytes(),
            check=True,
        )

def leaves(rows=12, across=12):
    """Shingles of leaves that hang down, each with a lit and a dim half."""
    p = Paint(color('17573F'))
    tones = [color(c) for c in ('3E9C50', '57B356', '4DA852', '6CBF58', '35905A', '7FCB5C')]
    share = (.30, .28, .22, .10, .08, .02)
    for k in range(rows):
        for i in range(across):
            x, y = (i + .5*(k % 2) + rnd.uniform(-.22, .22))*N/across, (k + rnd.uniform(-.2, .2))*N/rows
            L, W = rnd.uniform(128, 168), rnd.uniform(40, 52)
            a = rnd.uniform(-.55, .55)
            tone = tones[rnd.choice(6, p=share)]*rnd.uniform(.94, 1.06)
            lift = rnd.uniform(0, .22)
            def draw(dx, dy):
                s, t = (dy*np.cos(a) + dx*np.sin(a))/L + .35, dx*np.cos(a) - dy*np.sin(a)
                t = t + 5*np.sin(s*3)
                c = np.clip(s, 1e-3, 1 - 1e-3)
                half = W*np.where(c < .42, (c/.42)**.62, ((1 - c)/.58)**.80)
                e = np.abs(t)/np.maximum(half, 1e-3)
                inside = (s > 0) & (s < 1) & (e < 1)
                k = (
                    (.66 + .42*c)*np.where(t < 0, 1.05, .87)*np.where(e > .86, 1.10, 1)
                    * np.where(np.abs(t) < 1.6, 1.12, 1)
                )
                warm = np.clip(c - .45, 0, 1)[..., None]*np.array([.14, .08, -.04])
                return inside, .15 + c*.8 + lift + .10*(1 - e), tone*k[..., None] + warm
            p.piece(x, y, L, draw)
    x, y, L, W = LEAF
    def draw(dx, dy):
        s = dy/L + .35
        c = np.clip(s, 1e-3, 1 - 1e-3)
        e = np.abs(dx)/np.maximum(W*np.where(c < .42, (c/.42)**.62, ((1 - c)/.58)**.80), 1e-3)
        return (
            (s > 0) & (s < 1) & (e < 1.15), 1.32 + 0*dx,
            color('5DB955')*((.78 + .34*c)*np.where(dx < 0, 1.05, .88)*np.where(np.abs(dx) < 1.6, 1.12, 1))[..., None],
        )
    p.piece(x, y, L, draw)
    deep = np.clip(soft(p.high, 9) - p.high, 0, 1)*1.25 + np.clip(soft(p.high, 26) - p.high, 0, 1)*.7
    p.save('leaves', np.clip(1.20 - deep, .45, 1.2))

def rounded(dx, dy, w, h, r):
    """Distance to the edge of a rectangle with round corners; below 0 inside."""
    x, y = np.abs(dx) - w/2 + r, np.abs(dy) - h/2 + r
    return np.hypot(np.maximum(x, 0), np.maximum(y, 0)) + np.minimum(np.maximum(x, y), 0) - r

def plaster():
    """Strokes of a trowel; then the same with bricks here and there, where it has come off."""
    p = Paint((1, 1, 1))
    for i in range(300):
        L, W, a, k = (
            rnd.uniform(130, 300), rnd.uniform(46, 84), rnd.uniform(-.3, .3) + (i % 5 == 0)*1.2, rnd.uniform(.972, 1.0)
        )
        high = rnd.uniform(.02, 1)
        def draw(dx, dy):
            u, v = dx*np.cos(a) + dy*np.sin(a), dy*np.cos(a) - dx*np.sin(a) + 6*np.sin(dx/50)
            e = rounded(u, v, L, W, W*.48)
            return e < 0, high + 0*dx, (k + .012*(e > -3.5)*(v < 0) - .014*(e > -3.5)*(v > 0))[..., None]*np.ones(3)
        p.piece(rnd.uniform(0, N), rnd.uniform(0, N), L, draw)
    light = 1.01 - .035*clouds(100, 3) - .015*clouds(28, 4)
    p.save('smooth', light, quality=85)
    for gx, gy, group in (
        (250, 300, ((0, 0), (1, 0), (.5, 1), (1.5, 1), (.9, 2))),
        (760, 690, ((0, 0), (.5, 1), (-.5, 1))),
        (700, 130, ((0, 0), (1, 0))),
    ):
        for c, r in group:
            w, h, k = 92 + rnd.uniform(-10, 4), 40, rnd.uniform(.93, 1.05)
            def draw(dx, dy):
                e = rounded(dx, dy, w, h, 9)
                rim = e > -5
                return (
                    e < 0, 2 + 0*dx,
                    np.array([.93, .77, .65])
                    * (k*(1 - .16*rim*(dy < 0) + .12*rim*(dy > 0) - .04*np.sin(dx/9 + dy/5)))[..., None],
                )
            p.piece(gx + c*100, gy + r*48, 70, draw)
    bare = soft((p.high == 2) + .0, 7)
    p.save('plaster', light*(1 - .10*np.clip(bare*2.4, 0, 1)*(p.high < 2)), quality=85)

def rock(cells=44):
    """Broken faces, each a little brighter towards its upper edge."""
    at = rnd.uniform(0, N, (cells, 2))*(1, 1)
    tone, tilt = rnd.uniform(.93, 1.02, cells), rnd.uniform(-1, 1, (cells, 2))
    Y, X = np.mgrid[:N, :N] + .0
    X = X + 14*np.sin(Y*2*np.pi*3/N)
    best = np.full((2, N, N), 9e9)
    k = np.zeros((N, N), int)
    DX, DY = np.zeros((N, N)), np.zeros((N, N))
    for i, (x, y) in enumerate(at):
        dx, dy = (X - x + N/2) % N - N/2, (Y - y + N/2) % N - N/2
        d = np.maximum(np.abs(dx*.8 + dy*.35), np.abs(dy*.95 - dx*.3)) + .35*np.hypot(dx, dy)
        near = d < best[0]
        best[1] = np.where(near, best[0], np.minimum(best[1], d))
        best[0] = np.where(near, d, best[0])
        k = np.where(near, i, k)
        DX, DY = np.where(near, dx, DX), np.where(near, dy, DY)
    edge = best[1] - best[0]
    a = tone[k] - DY/N*.40 + tilt[k, 0]*DX/N*.3
    a = a + .05*np.exp(-(edge/5)**2)*(DY < 10) - .08*np.exp(-(edge/5)**2)*(DY >= 10)
    p = Paint((1, 1, 1))
    p.save('rock', np.clip(a*(1 - .05*clouds(20, 8)), .5, 1), quality=85)

def tiles(rows=8, across=10):
    """Rows of round roof tiles, each lower one under the next."""
    p = Paint((.55, .55, .6))
    h, w = N/rows, N/across
    for r in range(rows):
        for c in range(across):
            k = rnd.uniform(.88, 1.0)
            x, y = (c + .5*(r % 2) + .5)*w + rnd.uniform(-3, 3), (r + .5)*h + rnd.uniform(-5, 5)
            def draw(dx, dy):
                e = rounded(dx, dy - h*.1, w - 5, h*1.7, w*.46)
                s = (dy + h*.75)/(h*1.7)
                return (
                    e < 0, .2 + np.clip(s, 0, 1),
                    (
                        k*(.80 + .22*np.clip(s, 0, 1))*(1 + .07*(e > -7)*(dy > 0))*(1 - .10*np.clip(dx/w*2, -1, 1)**2)
                    )[..., None]
                    * np.ones(3),
                )
            p.piece(x, y, h*1.4, draw)
    deep = np.clip(soft(p.high, 8) - p.high, 0, 1)*1.3
    p.save('tiles', np.clip(1.03 - deep, .45, 1.03), quality=85)

def thatch(rows=5):
    """Straw in layers."""
    p = Paint((.5, .5, .5))
    for i in range(1500):
        r = i % rows
        L, W, a, k, lift = (
            rnd.uniform(210, 300), rnd.uniform(5, 11), rnd.normal(0, .05), rnd.uniform(.80, 1.06), rnd.uniform(0, .1)
        )
        def draw(dx, dy):
            u, v = dy*np.cos(a) + dx*np.sin(a), dx*np.cos(a) - dy*np.sin(a)
            s = u/L + .5
            return (
                (s > 0) & (s < 1) & (np.abs(v) < W*(1 - .5*s)),
                .1 + s*.9 + lift,
                (k*(.74 + .28*s)*np.where(v < 0, 1.03, .93))[..., None]*np.ones(3),
            )
        p.piece(rnd.uniform(0, N), (r + .5)*N/rows + rnd.normal(0, 12), L*.6, draw)
    deep = np.clip(soft(p.high, 8) - p.high, 0, 1)*1.1
    p.save('thatch', np.clip(1.04 - deep, .45, 1.04), quality=85)

def wood(rows=8):
    """Boards that run along x, with their grain, joints and nails."""
    R = np.random.default_rng(11)
    h = N//rows
    Y, X = np.mgrid[:N, :N]
    row, y = Y//h, Y % h + .0
    joint, tone = R.integers(0, N, rows)[row], R.uniform(.90, 1.0, rows)[row]
    X, Y = X + 0*Y, (Y + 5*np.sin(2*np.pi*(X/N + row*.37)) + .5).astype(int) % N
    grain = lambda r, along: (lambda a: np.tanh(a/a.std()))(soft(R.normal(size=(N, N)), r, along))[Y, X]
    light = tone*(1 + .045*grain(1.6, 60) + .05*grain(5, 24))
    x = np.abs((X - joint + N/2) % N - N/2)
    edge = np.minimum(np.minimum(y, h - 1 - y), x)
    light = light*np.where(edge < 3, .62, 1)*(1 + .07*((y >= 3) & (y < 9)) - .07*(y > h - 12))
    light = np.where(np.hypot(x - 17, np.minimum(np.abs(y - h*.26), np.abs(y - h*.74))) < 5, .66, light)
    Paint((1, 1, 1)).save('wood', np.clip(light, .5, 1.04), quality=85)

if __name__ == '__main__':
    leaves()
    plaster()
    rock()
    tiles()
    thatch()
    wood()
