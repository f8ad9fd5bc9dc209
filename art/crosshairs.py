# makes pictures/crosshairs/*.png
"""python3 crosshairs.py : what the player aims with, one for each way of shooting, 96 px, in
content/pictures/crosshairs. White, to be tinted, in a dark line that keeps it visible on everything; needs rsvg-convert
and pngquant."""
import os, subprocess

OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures', 'crosshairs')
INK = '#1C2350'

def around(n, part, start=0):
    return ''.join(f'<g transform="rotate({start + 360 * i / n} 48 48)">{part}</g>' for i in range(n))

def line(d):
    return f'<path d="{d}"/>'

CROSSHAIRS = dict(
    rifle=around(4, line('M48 13v15')),                                                 # quick and even
    heavy=around(4, line('M48 8v18')) + around(4, line('M48 16v3'), 45),                # wider when it runs hot
    shotgun=around(4, line('M36 13a37 37 0 0 1 24 0')),                                 # all in the ring may be hit
    launcher=line('M18 48h14M64 48h14M48 18v12') + line('M40 62h16M42 74h12'),          # marks for what falls short
    hit=around(4, line('M48 14v18'), 45),                                               # in its place for a moment
    melee=around(2, line('M22 34a30 30 0 0 0 0 28')),                                   # no more than an arm's reach
)

def svg(body):
    strokes = lambda color, width: f'<g stroke="{color}" stroke-width="{width}">{body}</g>'
    return (
        '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="96" height="96" fill="none" '
        'stroke-linecap="round">'
        + strokes(INK, 11) + strokes('#fff', 5.5) + '</svg>'
    )

if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    for name, body in CROSSHAIRS.items():
        png = subprocess.run(['rsvg-convert'], input=svg(body).encode(), capture_output=True, check=True).stdout
        small = subprocess.run(
            ['pngquant', '--strip', '--speed', '1', '64', '-'], input=png, capture_output=True, check=True
        ).stdout
        open(os.path.join(OUT, name + '.png'), 'wb').write(small)
