# makes pictures/banners/*.jpg
# reads pictures/characters/*.png
# reads models/weapons/*3.glb
# reads models/items/wings3.glb
# reads models/items/crate*.glb
# reads models/items/ring_*.glb
# reads tables/shop.csv
# reads tables/item_looks.csv
"""blender -b --python banners.py -- [item id...] : what lies behind the offers of the shop: the thing itself before a
hero who can use it, one picture for the shop and one for the lobby. The sets without a thing are for all others; the
words and things on them are the game's"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import csv, math, subprocess
import icons, item_icons

PICTURES = os.path.join(icons.CONTENT, 'pictures')
LOOKS = dict(
    guardian=('guardian', '#3CCFB2', '#0B7F74'), gunner=('gunner', '#FFB648', '#F0642A'),
    assassin=('assassin', '#B98CFF', '#6A35D0'), all=('cheer', '#7FD4FF', '#4A4BE0'),
)
USERS = dict(
    smg='guardian', shotgun='guardian', bow='guardian', machine_gun='gunner', rocket_launcher='gunner', shield='gunner',
    sniper='assassin', pistol='assassin', knife='assassin',
)
SIZES = dict(
    shop=(1434, 270, (560, -64, -34), (520, -96, -34), (470, -24, -10), (222, 206, 38), (640, -110, -150)),
    lobby=(1496, 806, (880, -90, 34), (880, -120, -36), (760, -36, 66), (440, 262, 346), (900, -108, -60)),
)

def beams(w, h, x, y):
    return ' '.join(
        f"path 'M {x},{y} L {x + 2 * w * a},{y + 2 * w * b} L {x + 2 * w * c},{y + 2 * w * d} Z'"
        for a, b, c, d in BEAMS
    )

def turn(step):
    return math.cos(step * math.pi / 12), math.sin(step * math.pi / 12)

BEAMS = [(*turn(i), *turn(i + .45)) for i in range(24)]

def layer(path, size, x, y):
    return ['(', path, '-resize', f'{size}x', ')', '-geometry', f'{x:+d}{y:+d}', '-composite']

def light(size, x, y):
    return [
        '(', '-size', f'{size}x{size}', 'radial-gradient:#FFF6D0E0-#FFF6D000', ')', '-geometry', f'{x:+d}{y:+d}',
        '-composite',
    ]

def make(name, kind, user, thing='', wings=False):
    hero, top, bottom = LOOKS[user]
    w, h, alone, beside, between, before, behind = SIZES[kind]
    size, x, y = before
    figure = os.path.join(PICTURES, 'characters', hero + '.png')
    path = os.path.join(PICTURES, 'banners', f'{name}_{kind}.jpg')
    os.makedirs(os.path.dirname(path), exist_ok=True)
    layers = (
        layer(figure, *alone) if not thing
        else layer(thing, *behind) + layer(figure, *between) if wings
        else light(size * 2, x - size // 2, y - size // 2) + layer(figure, *beside) + layer(thing, *before)
    )
    subprocess.run(
        [
            'convert', '-size', f'{w}x{h}', f'gradient:{top}-{bottom}', '-fill', '#FFFFFF1C', '-draw',
            beams(w, h, alone[1] + alone[0] // 2, alone[2] + alone[0] // 2), *layers, '-quality', '86', '-strip', path,
        ],
        check=True,
    )

def rows(table):
    lines = [l for l in open(os.path.join(icons.CONTENT, 'tables', table + '.csv')) if not l.startswith('#')]
    return list(csv.DictReader(lines))

def picture(icon):
    """The thing, larger than its icon."""
    name = os.path.splitext(os.path.basename(icon))[0]
    path = os.path.join(icons.OUT, 'offer_' + name + '.png')
    icons.save = lambda n: icons.shot(path, 640, 48)
    if name in icons.ICONS:
        icons.one(dict(gold='gold6').get(name, name))
    else:
        icons.MODELS[name] = item_icons.pose(name)
        icons.model(name)
    return path

if __name__ == '__main__':
    wanted = sys.argv[sys.argv.index('--')+1:] if '--' in sys.argv else []
    looks = {r['ItemId']: r['ItemIcon'] for r in rows('item_looks')}
    for thing in wanted or sorted({r['SID'] for r in rows('shop') if r['LI'] == 'Banner'}):
        kind = os.path.splitext(os.path.basename(looks[thing]))[0].rstrip('0123456789')
        path = picture(looks[thing])
        for size in SIZES:
            make(thing, size, USERS.get(kind, 'all'), path, kind == 'wings')
    for user in LOOKS if not wanted else ():
        for size in SIZES:
            make(user, size, user)
