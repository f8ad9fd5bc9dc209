# makes pictures/items/*.png
# reads models/weapons/*[0-9].glb
# reads models/items/*.glb
# reads tables/item_looks.csv
"""blender -b --python item_icons.py -- [name...] : the things that players own, taken from the models that they hold,
256 px, or 512 of those that have no preview: the game shows them large"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import csv, glob, re
import icons

FOLDER = os.path.join(icons.CONTENT, 'pictures', 'items')
OWN = ('heal_machine', 'snare', 'spray_can', 'flag', 'beam', 'crate', 'wings')    # no things, or among the other icons
POSES = dict(
    ring=(-30, 0, 12), ruby=(-16, 0, 14), topaz=(-28, 0, 14), emerald=(-22, 0, 8), sapphire=(-16, 0, 10),
    prism=(-16, 14, 8), crate=(-28, 0, 20), iron=(-20, 24, 34), steel=(-20, 24, 34), titan=(-20, 24, 34),
    star=(-20, 24, 34),
)

def names():
    return [
        n for f in ('weapons/*[0-9]', 'items/*')
        for n in sorted(os.path.basename(p)[:-4] for p in glob.glob(os.path.join(icons.CONTENT, 'models', f + '.glb')))
        if n not in OWN and not n.endswith('_cloth')
    ]

def model(name):
    return next(
        p for f in ('weapons', 'items') if os.path.exists(p := os.path.join(icons.CONTENT, 'models', f, name + '.glb'))
    )

def has_preview(name):
    with open(os.path.join(icons.CONTENT, 'tables', 'item_looks.csv')) as looks:
        return any(row[2:3] == [f'pictures/items/{name}.png'] and row[4] for row in csv.reader(looks))

def is_old(name):
    """Looks at the clock, since a hundred pictures take long: has the model changed since, or how pictures are
    taken?"""
    path = os.path.join(FOLDER, name + '.png')
    sources = [
        os.path.join(os.path.dirname(os.path.abspath(__file__)), f)
        for f in ('item_icons.py', 'icons.py', 'sheet.py', 'look.py')
    ]
    return not os.path.exists(path) or os.path.getmtime(path) < max(map(os.path.getmtime, [model(name), *sources]))

def pose(name):
    kind = re.sub(r'\d+$', '', name)
    return icons.MODELS.get(kind) or POSES.get(kind.split('_')[0], (-24, 0, 14))

if __name__ == '__main__':
    os.makedirs(FOLDER, exist_ok=True)
    def save(name):
        path = os.path.join(FOLDER, name + '.png')
        icons.shot(path, 256 if has_preview(name) else 512)
        icons.small(path)
    icons.save = save
    for name in (sys.argv[sys.argv.index('--')+1:] if '--' in sys.argv else []) or filter(is_old, names()):
        icons.MODELS[name] = pose(name)
        icons.model(name)
