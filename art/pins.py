# makes pictures/pins/*.png
"""python3 pins.py : what shows the way to a zone, 168 x 208 px, in content/pictures/pins; the tip is its place.
The owner shows in the form too: round for the first team, on its corner for the second, hollow for nobody. Also the
flags of a row that counts them. Needs rsvg-convert and pngquant."""
import os, subprocess

OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures', 'pins')
ROUND, SQUARE = 'M42 100C34 80 6 68 6 40a36 36 0 0 1 72 0c0 28-28 40-36 60z', 'M42 4 78 40 42 100 6 40z'

def pin(path, colour, more=''):
    shape = f'<path d="{path}" stroke-linejoin="round"'
    shade = (
        f'<g transform="translate(0 3)">{shape} fill="none" stroke="#141c54" stroke-opacity=".3" stroke-width="7"/></g>'
    )
    return (
        f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 84 104" width="168" height="208">{shade}{shape} '
        f'fill="{colour}" stroke="#fff" stroke-width="6" {more}/></svg>'
    )

def flag(colour, more=''):
    """As in a row of flags: those of the second team come from the other side."""
    return (
        f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="128" height="128">'
        f'<g fill="{colour}" stroke-linejoin="round" '
        f'stroke-linecap="round" {more}><path d="M14 7v52" stroke-width="7"/>'
        f'<path d="M17 11c12-7 20 6 34 0v24c-14 6-22-7-34 0z" stroke-width="4"/></g></svg>'
    )

PINS = dict(
    free=pin(ROUND, 'rgba(24,30,82,.62)', 'stroke-dasharray="13 7"'),
    blue=pin(ROUND, '#2F86FF'), red=pin(SQUARE, '#F0444A'),
    flag_free=flag('none', 'stroke="#fff" opacity=".75"'),
    flag_blue=flag('#6FBBFF', 'stroke="#6FBBFF"'),
    flag_red=flag('#FF8A80', 'stroke="#FF8A80" transform="translate(64 0) scale(-1 1)"'),
)

if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    for name, picture in PINS.items():
        png = subprocess.run(['rsvg-convert'], input=picture.encode(), capture_output=True, check=True).stdout
        small = subprocess.run(
            ['pngquant', '--strip', '--speed', '1', '64', '-'], input=png, capture_output=True, check=True
        ).stdout
        open(os.path.join(OUT, name + '.png'), 'wb').write(small)
