# makes pictures/rewards/*
"""python3 rewards.py : the grounds on which rewards are shown, one for each grade and one for the festival, and the
beams of light that turn on them"""
import os, subprocess
from effects import np, grid, polar, ramp, step, white

OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures', 'rewards')
GROUNDS = dict(
    ground1=('EAF0FA', 'A9B6D2', '6B7AA2'), ground2=('C0F7C6', '45C873', '12804A'),
    ground3=('BFE5FF', '4C9FF6', '1B55C2'),
    ground4=('E2C8FF', '9A5FEE', '5426AC'), ground5=('FFE79A', 'FF9D24', 'D24C0C'),
    ground_festival=('FFD98A', 'EE3E46', '8C1230'),
)

def ground(colours):
    x, y = grid(512, 288)
    r = np.hypot(x, (y - .1) * .62)
    return ramp(r, list(zip((.04, .58, 1.2), colours)))

def beams():
    """Wedges of different widths that begin at the middle and fade before the edge."""
    r, a = polar(*grid(1024))
    light = np.zeros(r.shape)
    for at, width, strength in [
        (i * .449, w, s)
        for i, (w, s) in enumerate([(.13, .9), (.05, .6), (.17, 1), (.08, .7), (.11, .5), (.05, 1), (.15, .7)] * 2)
    ]:
        away = np.abs((a - at + np.pi) % (2 * np.pi) - np.pi)
        light += strength * (1 - step(-.003 / np.maximum(r, .05), .003 / np.maximum(r, .05), away - width))
    return white(np.clip(light, 0, 1) * .26 * step(0, .12, r) * (1 - step(.45, 1, r)))

def save(name, pixels, kind, *options):
    height, width, channels = pixels.shape
    raw = (np.clip(pixels, 0, 1) * 255 + .5).astype(np.uint8).tobytes()
    subprocess.run(
        [
            'convert', '-size', f'{width}x{height}', '-depth', '8', 'rgba:-' if channels == 4 else 'rgb:-', *options,
            '-strip', os.path.join(OUT, f'{name}.{kind}'),
        ],
        input=raw, check=True,
    )

if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    for name, colours in GROUNDS.items():
        save(name, ground(colours), 'jpg', '-quality', '92')
    save('beams', beams(), 'png')
