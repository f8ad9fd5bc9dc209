# makes pictures/holes/*.png
"""python3 holes.py : what a tutorial lays over a control, 256 px, in content/pictures/holes.
White, to be tinted dark, with a hole of the control's shape in the middle; needs rsvg-convert and pngquant."""
import os, subprocess

OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures', 'holes')

def piece(width, height, radius, lean=0):
    return (f'<rect x="{-width / 2}" y="{-height / 2}" width="{width}" height="{height}" rx="{radius}" '
            f'transform="translate(128 128) skewX({-lean})"/>')

HOLES = dict(
    card=piece(122, 122, 24),
    round='<circle cx="128" cy="128" r="78"/>',
    play=piece(194, 66, 16, 8),   # the largest button, which leans
    place=piece(66, 66, 14),      # a place of the lobby
    button=piece(150, 50, 14),
)

# A hand that taps: the finger points to the upper left.
HAND = (
    '<g transform="rotate(-24 64 64)" stroke="#1C2350" stroke-width="7" stroke-linejoin="round" fill="#fff">'
    '<path d="M50 64V24a10 10 0 0 1 20 0v30l4 1a9 9 0 0 1 14 4 9 9 0 0 1 12 6 9 9 0 0 1 10 9v14c0 20-12 32-30 32h-8'
    'c-14 0-20-6-27-16L29 81a9 9 0 0 1 13-12z"/>'
    '<path d="M74 56v16M88 60v14M100 66v12" fill="none" stroke-linecap="round"/></g>'
)

def svg(hole):
    return ('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256" width="256" height="256">'
            f'<mask id="hole"><rect width="256" height="256" fill="#fff"/>{hole}</mask>'
            '<rect width="256" height="256" fill="#fff" mask="url(#hole)"/></svg>')

if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    hand = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128" width="256" height="256">{HAND}</svg>'
    for name, picture in [*((name, svg(hole)) for name, hole in HOLES.items()), ('hand', hand)]:
        png = subprocess.run(['rsvg-convert'], input=picture.encode(), capture_output=True, check=True).stdout
        small = subprocess.run(
            ['pngquant', '--strip', '--speed', '1', '32', '-'], input=png, capture_output=True, check=True
        ).stdout
        open(os.path.join(OUT, name + '.png'), 'wb').write(small)
