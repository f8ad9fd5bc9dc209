# makes pictures/mail/*
"""blender -b --python mail.py : what letters and tickets are made of"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import subprocess
from icons import *

PLACE = os.path.join(ROOT, 'content', 'pictures', 'mail')
WAVES = ''.join(
    f'<path d="M6 {y}q22-16 44 0t44 0 44 0 44 0" stroke="#1C2350" stroke-opacity=".38" stroke-width="7" fill="none"/>'
    for y in (70, 100, 130)
)
TEETH = (
    ''.join(f'<circle cx="{168 + 15*i}" cy="{y}" r="6.5"/>' for i in range(11) for y in (28, 202))
    + ''.join(f'<circle cx="{x}" cy="{28 + 14.5*i}" r="6.5"/>' for i in range(13) for x in (160, 322))
)
DRAWN = dict(
    # stripes round an airmail letter; it fits to itself on all sides
    stripes=(
        112, 224,
        ''.join(
            f'<path d="M{x} 0h30l112 224h-30z" fill="{c}"/>'
            for k in range(-2, 2) for x, c in ((112*k, '#FF6A5C'), (112*k + 56, '#2F86FF'))
        ),
        '#FFFFFF',
    ),
    stamp=(
        340, 230,
        WAVES
        + f'<g transform="rotate(5 240 115)"><rect x="160" y="28" width="162" height="174" fill="#FFF"/>'
        f'<g fill="#FFF">{TEETH}</g><rect x="172" y="40" width="138" height="150" rx="4" fill="#2F7BEA"/>'
        f'<path d="M256 60l-44 60h26l-10 50 46-64h-27z" fill="#FFD942"/></g>',
        None,
    ),
    perforation=(8, 38, '<rect width="8" height="18" fill="#FFF8E8"/>', None),
)

def draw(name, width, height, body, ground):
    text = (
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">'
        + (f'<rect width="100%" height="100%" fill="{ground}"/>' if ground else '') + body + '</svg>'
    )
    subprocess.run(['rsvg-convert', '-o', os.path.join(PLACE, name + '.png')], input=text.encode(), check=True)

def opened():
    """An open envelope, seen like the closed one."""
    reset()
    parts = [
        box((0, .03, -.08), (1.0, .08, .66), 'paper_dk', .04, 3), box((0, -.01, .16), (.80, .05, .74), 'white', .03, 2)
    ]
    for z, w in ((.40, .56), (.28, .56), (.16, .40)):
        parts.append(box((-(.56 - w)/2, -.045, z), (w, .02, .05), 'sky', .01))
    parts += [
        plate([(-.50, .25), (0, -.10), (.50, .25), (.50, -.41), (-.50, -.41)], -.06, .06, 'paper', .02, 2, axis='y'),
        plate([(-.47, .25), (0, .66), (.47, .25)], .10, .05, 'paper_dk', .02, 2, axis='y'),
    ]
    paintall()
    studio()
    turn = Matrix.Rotation(math.radians(-20), 4, 'Z')
    for o in parts:
        o.matrix_world = turn @ o.matrix_world
    bpy.context.view_layer.update()
    t = math.radians(10)
    c = camera((0, -8*math.cos(t), 8*math.sin(t)), (0, 0, 0), ortho=1.2)
    bpy.context.view_layer.update()
    fit(parts, c)
    path = os.path.join(PLACE, 'open.png')
    shot(path)
    small(path)

os.makedirs(PLACE, exist_ok=True)
for name, what in DRAWN.items():
    draw(name, *what)
opened()
