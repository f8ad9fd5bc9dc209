# makes pictures/emoji/*.png
"""python3 emoji.py : the faces and signs that stand in chat messages, 128 px; needs rsvg-convert and pngquant"""
import os, subprocess

OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures', 'emoji')
INK = '#1C2350'

line = lambda d, w=6, c=INK: (
    f'<path d="{d}" fill="none" stroke="{c}" stroke-width="{w}" stroke-linecap="round" stroke-linejoin="round"/>'
)
fill = lambda d, c, w=0: f'<path d="{d}" fill="{c}" stroke="{INK}" stroke-width="{w}" stroke-linejoin="round"/>'
oval = lambda x, y, a, b, c=INK: f'<ellipse cx="{x}" cy="{y}" rx="{a}" ry="{b}" fill="{c}"/>'
both = lambda part: part + f'<g transform="translate(128 0) scale(-1 1)">{part}</g>'

def round_(light, dark):
    return (
        f'<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{light}"/>'
        f'<stop offset="1" stop-color="{dark}"/></linearGradient></defs>'
    )

def face(*parts, light='#FFE45C', dark='#FFA81C'):
    return (
        round_(light, dark) + f'<circle cx="64" cy="64" r="56" fill="url(#g)" stroke="{INK}" stroke-width="6"/>'
        + oval(46, 26, 17, 7, '#FFFFFF88') + ''.join(parts)
    )

def sign(d, light, dark, gleam):
    return round_(light, dark) + fill(d, 'url(#g)', 6) + gleam

EYE = oval(44, 56, 7.5, 11) + oval(46.5, 52, 2.8, 3.6, '#FFF')
CHEEK = oval(28, 74, 8, 5.5, '#FF7A4C99')
HEART = 'M0 11C-15 1-13-12-5-12-2-12 0-9 0-7 0-9 2-12 5-12 13-12 15 1 0 11z'
GRIN = (
    fill('M36 74h56c0 20-13 30-28 30S36 94 36 74z', '#7E2333', 5) + fill('M40 76h48v7H40z', '#FFF')
    + oval(64, 98, 13, 6, '#FF8E86')
)
heart = lambda x, y, k: f'<g transform="translate({x} {y}) scale({k})">{fill(HEART, "#F0444A", 2)}</g>'

PICTURES = dict(
    smile=face(both(EYE + CHEEK), line('M42 80q22 20 44 0')),
    laugh=face(both(line('M32 58q10-14 22 0') + CHEEK), GRIN),
    wink=face(EYE, line('M74 58q9-8 20 0'), both(CHEEK), line('M44 80q20 20 42-4')),
    cool=face(
        fill('M18 46h92l-4 16q-4 12-18 12T70 60l-3-4h-6l-3 4q-4 14-18 14T22 62z', INK),
        line('M30 54l8-4M78 54l8-4', 5, '#63C3FF'),
        line('M46 88q20 12 38-4'),
    ),
    love=face(heart(42, 56, 1.35), heart(86, 56, 1.35), GRIN),
    cry=face(
        both(line('M34 52q10 8 20 0') + fill('M40 60c-9 14-10 22 0 24 10-2 9-10 0-24z', '#63C3FF', 3)),
        line('M46 96q18-16 36 0'),
    ),
    angry=face(both(EYE + line('M30 40l24 10', 7)), line('M44 92q20-14 40 0'), light='#FF9C6C', dark='#E5353F'),
    thumb=sign(
        'M20 58h18v46H20zM38 62l18-24 4-24q14-2 14 14l-3 18h28q11 2 8 13 5 6 0 13 2 8-5 12 0 10-12 12H58q-10 0-20-6z',
        '#FFE45C', '#FFA81C',
        line('M72 60h24M74 74h22M72 88h18', 3),
    ),
    heart=sign(
        'M64 112C14 78 10 56 14 40 20 16 50 14 64 38 78 14 108 16 114 40 118 56 114 78 64 112z', '#FF8A7C', '#E5353F',
        oval(38, 42, 10, 7, '#FFFFFFAA'),
    ),
    bolt=sign('M78 8L22 72h32l-10 48 62-70H70z', '#FFE45C', '#FFA01C', line('M70 26L42 60', 6, '#FFFFFFAA')),
)

if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    for name, body in PICTURES.items():
        path = os.path.join(OUT, name + '.png')
        subprocess.run(
            ['rsvg-convert', '-o', path],
            input=f'<svg xmlns="http://www.w3.org/2000/svg" width="128" height="128">{body}</svg>'.encode(), check=True,
        )
        subprocess.run(['pngquant', '--strip', '--speed', '1', '--force', '--output', path, '128', path], check=True)
