# makes pictures/modes/*.jpg
# reads pictures/characters/*.png
# reads pictures/icons/dice.png
# reads pictures/maps/*.jpg
"""python3 modes.py : windows into the modes, for the leaning cards of the mode selection. They lean the other way, so
that they stand upright there"""
import math, os, subprocess

PICTURES = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', 'content', 'pictures')
W, H, LEAN = 600, 900, math.tan(math.radians(8))
WIDE = W + round(H * LEAN) + 2
MODES = dict(
    random=(
        'harbour_village', 520, '#9A4FE0', '#5A34B8', [('icons/dice', 170, 90, 170), ('icons/dice', 300, -34, 330)]
    ),
    team_fight=(
        'belfry_square', 20, '#4FA8FF', '#1C5FD6',
        [('characters/assassin', 780, 132, 130), ('characters/gunner', 900, -50, 110)],
    ),
    zone=('old_china_town', 300, '#FF8A3C', '#C9480F', [('characters/guardian', 860, 6, 130)]),
    flags=('shipwreck_island', 240, '#22B08A', '#0C8468', [('characters/assassin', 820, 6, 180)]),
    rooms=('old_china_town', 560, '#2B3FB8', '#1B2A86', [
        ('characters/guardian', 760, -168, 120),
        ('characters/assassin', 740, 176, 130),
        ('characters/cheer', 760, 0, 60),
    ]),
)

def make(name):
    scene, left, air, card, things = MODES[name]
    path = os.path.join(PICTURES, 'modes', f'{name}.jpg')
    os.makedirs(os.path.dirname(path), exist_ok=True)
    layers = []
    for thing, size, x, y in things:
        layers += [
            '(', os.path.join(PICTURES, thing + '.png'), '-resize', f'x{size}', ')', '-gravity', 'north', '-geometry',
            f'{x:+d}{y:+d}', '-composite',
        ]
    subprocess.run(
        [
            'convert', '(', os.path.join(PICTURES, 'maps', scene + '.jpg'), '-resize', f'x{H}', '-gravity', 'northwest',
            '-crop', f'{WIDE}x{H}+{min(left, 1200 - WIDE)}+0', '+repage', '-blur', '0x2', ')',
            '(', '-size', f'{WIDE}x{H}', f'gradient:{air}90-{air}20', ')', '-composite', *layers,
            '(', '-size', f'{WIDE}x200', f'gradient:{card}00-{card}', ')', '-gravity', 'north', '-geometry', '+0+490',
            '-composite', '(', '-size', f'{WIDE}x{H - 690}', f'xc:{card}', ')', '-geometry', '+0+690', '-composite',
            '-virtual-pixel', 'edge', '-distort', 'AffineProjection', f'1,0,{LEAN},1,{-LEAN * H / 2},0', '-gravity',
            'center', '-crop', f'{W}x{H}+0+0', '+repage', '-quality', '88', '-strip', path,
        ],
        check=True,
    )

if __name__ == '__main__':
    for name in MODES:
        make(name)
