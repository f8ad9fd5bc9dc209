# makes pictures/banners/*.jpg
# reads pictures/characters/*.png
"""python3 banners.py : what lies behind the offers of the shop, one set for each class and one for all; the words and things on it are the game's"""
import math, os, subprocess

PICTURES = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', 'content', 'pictures')
LOOKS = dict(guardian=('guardian', '#3CCFB2', '#0B7F74'), gunner=('gunner', '#FFB648', '#F0642A'), assassin=('assassin', '#B98CFF', '#6A35D0'), all=('cheer', '#7FD4FF', '#4A4BE0'))
SIZES = dict(shop=(1434, 270, 560, -64, -34), lobby=(1496, 806, 880, -90, 34))      # width, height, the hero's size and place

def beams(w, h, x, y): return ' '.join(f"path 'M {x},{y} L {x + 2 * w * a},{y + 2 * w * b} L {x + 2 * w * c},{y + 2 * w * d} Z'" for a, b, c, d in BEAMS)
def turn(step): return math.cos(step * math.pi / 12), math.sin(step * math.pi / 12)
BEAMS = [(*turn(i), *turn(i + .45)) for i in range(24)]

def make(name, kind):
    hero, top, bottom = LOOKS[name]; w, h, size, x, y = SIZES[kind]; path = os.path.join(PICTURES, 'banners', f'{name}_{kind}.jpg'); os.makedirs(os.path.dirname(path), exist_ok=True)
    subprocess.run(['convert', '-size', f'{w}x{h}', f'gradient:{top}-{bottom}', '-fill', '#FFFFFF1C', '-draw', beams(w, h, x + size // 2, y + size // 2),
        '(', os.path.join(PICTURES, 'characters', hero + '.png'), '-resize', f'{size}x', ')', '-geometry', f'{x:+d}{y:+d}', '-composite', '-quality', '88', '-strip', path], check=True)

if __name__ == '__main__':
    for name in LOOKS:
        for kind in SIZES: make(name, kind)
