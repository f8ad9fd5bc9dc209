# makes pictures/classes/*.png
# reads pictures/glyphs/class_*.png
"""python3 classes.py : the classes as round marks for lists of players, 112 px; needs rsvg-convert and imagemagick"""
import os, subprocess

PICTURES = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures')

if __name__ == '__main__':
    os.makedirs(os.path.join(PICTURES, 'classes'), exist_ok=True)
    for name, colour in dict(guardian='#17B394', gunner='#FF8A1F', assassin='#8B55EA').items():
        disc = (
            f'<svg xmlns="http://www.w3.org/2000/svg" width="112" height="112">'
            f'<circle cx="56" cy="56" r="52" fill="{colour}" stroke="#fff" stroke-width="7"/></svg>'
        )
        ground = subprocess.run(['rsvg-convert'], input=disc.encode(), capture_output=True, check=True).stdout
        glyph = os.path.join(PICTURES, 'glyphs', f'class_{name}.png')
        subprocess.run(
            [
                'convert', 'png:-', '(', glyph, '-resize', '70x70', ')', '-gravity', 'center', '-composite', '-strip',
                os.path.join(PICTURES, 'classes', name + '.png'),
            ],
            input=ground, check=True,
        )
