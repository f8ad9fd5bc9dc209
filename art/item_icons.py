# makes pictures/items/*.png
# reads models/weapons/*[0-9].glb
"""blender -b --python item_icons.py -- [name...] : the things that players own, taken from the models that they hold, 256 px"""
import sys, os; sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import glob, re
import icons

FOLDER = os.path.join(icons.CONTENT, 'pictures', 'items')
def names(): return sorted(os.path.splitext(os.path.basename(p))[0] for p in glob.glob(os.path.join(icons.CONTENT, 'models/weapons/*[0-9].glb')))

if __name__ == '__main__':
    os.makedirs(FOLDER, exist_ok=True)
    icons.save = lambda name: (icons.shot(os.path.join(FOLDER, name + '.png')), icons.small(os.path.join(FOLDER, name + '.png')))
    for name in (sys.argv[sys.argv.index('--')+1:] if '--' in sys.argv else []) or names():
        icons.MODELS[name] = icons.MODELS[re.sub(r'\d+$', '', name)]; icons.model(name)
