# makes pictures/backgrounds/*.jpg
# reads models/stages/lobby.glb
"""blender -b --python backdrops.py -- [login|lobby] : the courtyard as a picture behind screens without a stage of
their own"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import subprocess
import gltf, sheet
from look import *

VIEWS = dict(
    login=((.5, -1.6, 1.35), (3, 9, 2.6), 20, 1920, 1152, 2.0, 9),
    lobby=((0, -6.85, 1.04), (0, 0, .85), 45, 2400, 1080, .55, 6.9),
)

def take(name):
    eye, target, lens, w, h, stop, far = VIEWS[name]
    reset()
    sheet.MATERIALS.clear()
    stage = gltf.Model(os.path.join(ROOT, 'content', 'models', 'stages', 'lobby.glb'))
    sheet.show(stage, stage.matrices(), Matrix())
    world((.66, .74, .95), .70, ((.70, .86, .98), (.20, .50, .90)))
    c = camera(eye, target, lens)
    c.data.dof.use_dof = True
    c.data.dof.aperture_fstop = stop
    c.data.dof.focus_distance = far
    raw = os.path.join(OUT, name + '.png')
    render(raw, w, h, 48)
    subprocess.run(
        [
            'convert', raw, '-quality', '88', '-strip',
            os.path.join(ROOT, 'content', 'pictures', 'backgrounds', name + '.jpg'),
        ],
        check=True,
    )

if __name__ == '__main__':
    for n in (sys.argv[sys.argv.index('--')+1:] if '--' in sys.argv else []) or VIEWS:
        take(n)
        print('PICTURE', n)
