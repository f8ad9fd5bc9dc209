# makes pictures/race/*.png
"""blender -b --python race.py : the boats of the race, and what is drawn round them"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import subprocess
from icons import *

PLACE = os.path.join(ROOT, 'content', 'pictures', 'race')
BOATS = dict(mine=('yellow', 'orange', 512), theirs=('red', 'paper', 512), large=('yellow', 'orange', 900))
FLAGS = ''.join(
    f'<path d="M{x} 14h84l-42 66z" fill="{c}"/>'
    for x, c in ((18, '#F0444A'), (138, '#FFFFFF'), (258, '#2470EE'), (378, '#FFC62E'))
)
PAPER = ''.join(
    f'<rect x="-8" y="-12" width="15" height="24" rx="5" fill="{("#FFD942", "#fff", "#FF6A5C", "#7BE8C8")[n % 4]}" '
    f'transform="translate({150 + 118*math.cos(t):.0f} {140 + (114 if n % 2 else 88)*math.sin(t):.0f}) '
    f'rotate({n*12.4 - 90:.0f})"/>'
    for n in range(15) for t in [math.radians(186 + n*12.4)]
)
DRAWN = dict(
    waves=(
        420, 124,
        '<g fill="none" stroke="#fff" stroke-opacity=".22" stroke-width="6" stroke-linecap="round">'
        '<path d="M30 30q14 9 28 0t28 0M236 66q14 9 28 0t28 0t28 0M122 92q12 8 24 0M344 22q12 8 24 0"/></g>',
    ),
    flags=(
        480, 86,
        f'<g stroke="#fff" stroke-width="4" stroke-linejoin="round">{FLAGS}</g>'
        f'<path d="M0 12h480" stroke="#1C2350" stroke-width="12"/>',
    ),
    checks=(
        40, 40, '<rect width="40" height="40" fill="#fff"/><path d="M0 0h20v20H0zM20 20h20v20H20z" fill="#1C2350"/>'
    ),
    rope=(56, 14, '<circle cx="9" cy="7" r="7" fill="#fff"/><circle cx="37" cy="7" r="7" fill="#FF6A5C"/>'),
    paper=(300, 150, PAPER),     # over the boat that has reached the finish
    wake=(
        256, 16,
        '<linearGradient id="w"><stop stop-color="#fff" stop-opacity="0"/>'
        '<stop offset="1" stop-color="#fff" stop-opacity=".6"/></linearGradient>'
        '<rect width="256" height="16" rx="8" fill="url(#w)"/>',
    ),
    seat=(
        76, 76,
        '<circle cx="38" cy="38" r="34" fill="#1D4FB4" stroke="#9CCEFF" stroke-width="5" stroke-dasharray="11 7"/>'
        '<g fill="none" stroke="#9CCEFF" stroke-width="5" stroke-linecap="round"><circle cx="38" cy="31" r="8"/>'
        '<path d="M23 55a15 13 0 0 1 30 0"/></g>',
    ),
    spotlight=(
        460, 540,
        '<linearGradient id="s" x2="0" y2="1"><stop stop-color="#fff" stop-opacity=".42"/>'
        '<stop offset=".94" stop-color="#fff" stop-opacity="0"/></linearGradient>'
        '<path d="M0 0H55L370 540H120z" fill="url(#s)"/>',
    ),
)

def hull(main, stripe):
    parts = [
        plate(
            [(-.60, .17), (-.60, -.06), (-.50, -.20), (.26, -.20), (.46, -.09), (.62, .08), (.72, .24), (.40, .19)], 0,
            .62, main, .075, 5, axis='y',
        ),
        plate([(-.615, .06), (-.60, -.05), (.52, -.035), (.60, .06)], 0, .632, stripe, .02, 2, axis='y'),
        plate(
            [(-.62, .21), (-.62, .135), (.42, .155), (.76, .21), (.76, .285), (.42, .23)], 0, .66, 'paper', .035, 4,
            axis='y',
        ),
    ]
    # the motor
    parts += [
        box((-.70, 0, .12), (.20, .26, .30), 'navy', .05, 4),
        box((-.70, 0, .27), (.23, .29, .10), 'orange', .04, 4),
        sweep([(-.72, 0, -.02), (-.72, 0, -.26)], [.045, .045], 'steel_dk', 12, (0, 1, 0), caps=(1, 1)),
    ]
    return parts + [ball((.74, 0, .25), (.075, .075, .075), 'brass', 20, 12)]

def boat(name, main, stripe, size):
    reset()
    objs = hull(main, stripe)
    for o in objs:
        o.data.transform(Matrix.Diagonal((.86, 1, 1.28, 1)))
    paintall()
    studio()
    turn = Matrix.Rotation(math.radians(-14), 4, 'Z')
    for o in objs:
        o.matrix_world = turn @ o.matrix_world
    bpy.context.view_layer.update()
    t = math.radians(5)
    c = camera((0, -8*math.cos(t), 8*math.sin(t)), (0, 0, 0), ortho=1.2)
    bpy.context.view_layer.update()
    fit(objs, c, 1.03)
    path = os.path.join(PLACE, f'boat_{name}.png')
    shot(path, size, 48, size//2)
    small(path)

def draw(name, width, height, body):
    text = f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">{body}</svg>'
    subprocess.run(['rsvg-convert', '-o', os.path.join(PLACE, name + '.png')], input=text.encode(), check=True)

os.makedirs(PLACE, exist_ok=True)
for name, what in DRAWN.items():
    draw(name, *what)
for name, what in BOATS.items():
    boat(name, *what)
