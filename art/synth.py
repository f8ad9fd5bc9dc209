"""A small sound kit: instruments, drums, noise, rooms, and saving as Ogg Vorbis at an even loudness."""
import os, subprocess, wave, zlib
import numpy as np

RATE = 44100
OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'sounds')
NOTES = dict(C=0, D=2, E=4, F=5, G=7, A=9, B=11)

def pitch(name):
    """'F#4' -> 369.99"""
    return 440 * 2 ** ((NOTES[name[0]] + name.count('#') - name.count('b') + 12 * int(name[-1]) - 57) / 12)

def time(d):
    return np.arange(int(d * RATE)) / RATE

def glide(a, b, d, bend=3):
    t = time(d) / d
    return b + (a - b) * (1 - t) ** bend

def swell(d, rise, fall=None):
    """up over `rise`, down over `fall`, with round corners"""
    t = time(d)
    x = np.clip(t / rise, 0, 1) * np.clip((d - t) / (fall or d - rise), 0, 1)
    return x * x * (3 - 2 * x)

def fade(x, start=.001, end=.01):
    a, b = max(1, int(start * RATE)), max(1, int(end * RATE))
    x = x.copy()
    x[:a] *= np.linspace(0, 1, a) ** 2 if a > 1 else 0
    x[-b:] *= np.cos(np.linspace(0, np.pi / 2, b)) ** 2
    return x

# ---- sources
def osc(freq, d=None, shape=((1, 1),)):
    """sine partials [(ratio, level)...] over a fixed or a moving frequency"""
    f = np.full(int(d * RATE), freq) if np.isscalar(freq) else freq
    p = 2 * np.pi * np.cumsum(f) / RATE
    return sum(a * np.sin(r * p) for r, a in shape)

def struck(f, d, partials, attack=.002):
    """partials [(ratio, level, seconds to fall to a third)...]: bars, bells and strings"""
    t = time(d)
    x = sum(a * np.sin(2 * np.pi * f * r * t) * np.exp(-t / s) for r, a, s in partials if f * r < 15000)
    return fade(x * np.clip(t / attack, 0, 1), .0005, min(.04, d / 4))

def noise(d, lo, hi, seed=1):
    return band(np.random.default_rng(seed).standard_normal(int(d * RATE)), lo, hi) * (16000 / (hi - lo)) ** .5

def band(x, lo=0, hi=22000, slope=2):
    """keeps lo to hi, soft edges"""
    n = 1 << (len(x) + 2000).bit_length()
    f = np.fft.rfftfreq(n, 1 / RATE) + 1e-3
    g = 1 / (1 + (f / hi) ** (2 * slope)) ** .5 / (1 + (lo / f) ** (2 * slope)) ** .5
    return np.fft.irfft(np.fft.rfft(x, n) * g, n)[:len(x)]

def clear(x, share=1.6):
    """a low sound with the overtones that tell of it on a phone, whose speaker has no lows"""
    low = band(x, 0, 450)
    top = np.abs(low).max() + 1e-9
    return x + share * top * band(np.tanh(6 * low / top), 700, 4000)

def puff(d, lo, hi, fall, attack=.002, seed=1):
    t = time(d)
    return noise(d, lo, hi, seed) * .3 * np.exp(-t / fall) * np.clip(t / attack, 0, 1)

def thump(a, b, d, fall, bend=4, shape=((1, 1), (2, .15))):
    t = time(d)
    return osc(glide(a, b, d, bend), shape=shape) * np.exp(-t / fall) * np.clip(t / .0015, 0, 1)

# ---- instruments: frequency, length
def marimba(f, d=.6):
    return struck(f, d, ((1, 1, .22), (3.93, .28, .05), (9.4, .08, .018)), .002)

def kalimba(f, d=.9):
    return struck(f, d, ((1, 1, .34), (2, .12, .25), (5.8, .14, .05), (8.9, .05, .03)), .0025)

def bell(f, d=1.4):
    return struck(f, d, ((1, .9, .50), (2.76, .30, .22), (5.40, .14, .09)), .002)

def pluck(f, d=.8, bright=1.):
    return struck(
        f, d,
        [
            (k * (1 + .0002 * k * k), np.sin(np.pi * k * .23) / k ** (1.35 / bright), .55 / (1 + .35 * k))
            for k in range(1, 14)
        ],
        .002,
    )

def bass(f, d=.5):
    t = time(d)
    return fade(
        np.tanh(1.3 * osc(f, d, ((1, 1), (2, .35), (3, .12)))) * np.exp(-t / (d * .9)) * np.clip(t / .005, 0, 1), .001,
        .03,
    )

def pad(f, d):
    return sum(
        osc(f * k, d, ((1, 1), (2, .22), (3, .10), (4, .03))) for k in (.9965, 1, 1.004)
    ) / 3 * swell(d, d * .3, d * .35)

def whistle(f, d):
    t = time(d)
    v = f * (1 + .006 * np.sin(2 * np.pi * 5.4 * t) * np.clip(t / .25, 0, 1)) * (1 - .03 * np.exp(-t / .018))
    return (osc(v, shape=((1, 1), (2, .07), (3, .03))) + .04 * noise(d, f, f * 2.5)) * swell(d, .03, .07)

def horn(f, d):
    t = time(d)
    return (
        band(osc(f * (1 - .02 * np.exp(-t / .02)), shape=[(k, 1 / k ** 1.2) for k in range(1, 9)]), 60, 2600)
        * swell(d, .018, min(.14, d / 2)) * (.65 + .35 * np.exp(-t / .12))
    )

def reed(f, d):
    t = time(d)
    return (
        band(osc(f, d, [(k, 1 / k) for k in range(1, 12, 2)]), 80, 2200) * swell(d, .008, min(.08, d / 2))
        * np.exp(-t / .35)
    )

# ---- drums
def kick(d=.28):
    return thump(150, 48, d, .09, 8) + .10 * puff(d, 1500, 5000, .006)

def snare(d=.20):
    return .5 * thump(260, 175, d, .045) + 1.1 * puff(d, 1200, 7500, .055, seed=2)

def clap(d=.20):
    return sum(
        np.pad(puff(d, 900, 4200, .010 if i < 3 else .055, .001, 3 + i), (int(i * .010 * RATE), 0))[:int(d * RATE)]
        for i in range(4)
    ) * .8

def shaker(d=.09):
    return puff(d, 5000, 11000, .022, .012, 7)

def hat(d=.06):
    return puff(d, 6500, 13000, .014, .001, 8)

def tom(f=130, d=.32):
    return thump(f * 1.6, f, d, .11, 6) + .08 * puff(d, 400, 2500, .02)

def block(f=900, d=.09):
    return struck(f, d, ((1, 1, .018), (1.52, .5, .012)), .001)

# ---- putting together
def mix(*parts, length=None):
    """parts: (start in seconds, sound, level)"""
    parts = [(int(at * RATE), x, k) for at, x, *r in parts for k in [r[0] if r else 1]]
    n = int(length * RATE) if length else max(a + len(x) for a, x, k in parts)
    out = np.zeros(n)
    for a, x, k in parts:
        x = x[:max(0, n - a)]
        out[a:a + len(x)] += k * x
    return out

def tail(d, size, dark, seed):
    """impulse of a soft room"""
    t = time(d)
    x = band(
        np.random.default_rng(seed).standard_normal(len(t)), 180, dark
    ) * np.exp(-t / size) * np.clip(t / .012, 0, 1)
    return x / np.sqrt((x ** 2).sum())

def room(x, wet=.2, size=.12, dark=4500, seed=20):
    h = tail(size * 4, size, dark, seed)
    n = len(x) + len(h)
    m = 1 << n.bit_length()
    y = np.fft.irfft(np.fft.rfft(x, m) * np.fft.rfft(h, m), m)[:n]
    y[:len(x)] += x / max(wet, 1e-6)
    return y * wet

def round_room(x, wet=.2, size=.5, dark=5000, seed=21):
    """the same for a piece that repeats: what rings past the end is heard at the start"""
    h = np.zeros(len(x))
    k = tail(size * 5, size, dark, seed)
    h[:len(k)] = k
    return x + wet * np.fft.irfft(np.fft.rfft(x) * np.fft.rfft(h), len(x))

# ---- level and files
def loudness(x):
    """loudest 80 ms in dB, lows and highs counting less, as they do for the ear and for small speakers"""
    x = x if x.ndim == 2 else x[:, None]
    n = 1 << len(x).bit_length()
    f = np.fft.rfftfreq(n, 1 / RATE) ** 2 + 1e-9
    w = 1.2589 * 12194 ** 2 * f ** 2 / (
        (f + 20.6 ** 2) * np.sqrt((f + 107.7 ** 2) * (f + 737.9 ** 2)) * (f + 12194 ** 2)
    )
    y = (np.fft.irfft(np.fft.rfft(x, n, 0) * w[:, None] ** .6, n, 0)[:len(x)] ** 2).mean(1)
    k = min(len(y), int(.08 * RATE))
    c = np.cumsum(np.pad(y, (1, int(.08 * RATE))))
    return 10 * np.log10((c[k:] - c[:-k]).max() / k + 1e-12)

def limit(x, top=.84):
    """bends what would clip; leaves the rest alone"""
    knee = .6 * top
    a = np.abs(x)
    return np.where(a < knee, x, np.sign(x) * (knee + (top - knee) * np.tanh((a - knee) / (top - knee))))

def level(x, target):
    x = x - x.mean(0)
    for _ in range(4):
        x = limit(x * 10 ** ((target - loudness(x)) / 20))
    return x

def trim(x, floor=.0012):
    loud = np.nonzero(np.abs(x) > floor * np.abs(x).max())[0]
    return fade(x[:loud[-1] + 1], .0005, .015)

def save(name, x, quality=3):
    x = x if x.ndim == 2 else x[:, None]
    wav = f'/tmp/{os.getpid()}.wav'
    with wave.open(wav, 'wb') as w:
        w.setnchannels(x.shape[1])
        w.setsampwidth(2)
        w.setframerate(RATE)
        w.writeframes((x * 32767).round().astype('<i2').tobytes())
    subprocess.run(
        [
            'oggenc', '-Q', '-q', str(quality), '-s', str(zlib.crc32(name.encode()) & 0x7fffffff), '-o',
            os.path.join(OUT, name + '.ogg'), wav,
        ],
        check=True,
    )
    os.remove(wav)
