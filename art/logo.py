# makes pictures/logo.png
"""The game's name as a moulded sign. Fetches the typeface with tools/fonts."""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import subprocess
import icons, kit
from look import *
kit.PAL.update(
    plaque=('3380F4', .35), plaque_rim=('A9D4FF', .4), plaque_side=('1A49B0', .3), letter=('FFFFFF', .35),
    letter_side=('152A78', .3),
)
LEAN = math.tan(math.radians(8))

def sign(w, h, r, y, thick, color, bevel):
    """a rounded rectangle that leans like the buttons do"""
    p = [
        (sx*(w/2 - r) + r*math.cos(a), sz*(h/2 - r) + r*math.sin(a))
        for sx, sz, a0 in ((1, 1, 0), (-1, 1, 90), (-1, -1, 180), (1, -1, 270))
        for a in np.radians(np.linspace(a0, a0 + 90, 10))
    ]
    return plate([(x + z*LEAN, z) for x, z in p], y, thick, color, bevel, 4, axis='y')

def letters(text, font, x, y, grow, depth, color, bevel):
    c = bpy.data.curves.new(text, 'FONT')
    c.body = text
    c.font = font
    c.size = 1.42
    c.extrude = depth
    c.offset = grow
    c.bevel_depth = bevel
    c.bevel_resolution = 3
    c.resolution_u = 8
    c.space_character = 1.03
    o = bpy.data.objects.new(text, c)
    bpy.context.collection.objects.link(o)
    o.rotation_euler = (math.pi/2, 0, 0)
    o.location = (x, y, 0)
    c.materials.append(mat(color))
    return o

def word(text, font, x):
    """white letters on a wider dark-blue block; returns where the word ends"""
    front = letters(text, font, x, -.20, -.004, .045, 'letter', .014)
    back = letters(text, font, x, -.06, .030, .11, 'letter_side', .008)
    bpy.context.view_layer.update()
    top = max(v[1] for v in front.bound_box)
    front.location.z = back.location.z = -top/2
    return x + max(v[0] for v in front.bound_box)

def build(font_path):
    font = bpy.data.fonts.load(font_path)
    end = word('B', font, 0)
    coin = icons.coin((end + .49, -.16, .0), .94, (0, .10, 0))
    end = word('LTYARD', font, end + .965)
    mid = end/2 + .02
    w = end + .66
    for o in (
        sign(w, 1.34, .26, .10, .20, 'plaque_rim', .04),
        sign(w - .13, 1.20, .20, -.012, .06, 'plaque', .012),
        sign(w + .01, 1.35, .26, .34, .30, 'plaque_side', .03),
    ):
        move([o], (mid, 0, 0))
    return mid

if __name__ == '__main__':
    subprocess.run([os.path.join(ROOT, 'tools', 'fonts')], check=True)
    reset()
    mid = build(os.path.join(ROOT, 'content', 'fonts', 'kanit-latin-800-italic.woff'))
    icons.paintall()
    world((.80, .86, 1), .72)
    area((-3.0, -5.0, 5.0), (0, 0, 0), 3.0, 620, (1, .97, .90))
    area((4, -4, 0), (0, 0, 0), 3.0, 120, (.8, .9, 1))
    bpy.context.view_layer.update()
    tilt = Matrix.Rotation(math.radians(-3), 4, 'Y')
    for o in bpy.data.objects:
        if o.type in ('MESH', 'FONT'):
            o.matrix_world = tilt @ Matrix.Translation((-mid, 0, 0)) @ o.matrix_world
    t = math.radians(-15)
    camera((0, -9*math.cos(t), 9*math.sin(t)), (0, 0, 0), ortho=7.4)
    s = bpy.context.scene
    icons.shot(os.path.join(ROOT, 'out', 'logo.png'), 1400, 64)
    subprocess.run(
        [
            'convert', s.render.filepath, '-trim', '+repage', '-bordercolor', 'none', '-border', '6', '-resize',
            '1024x', '-depth', '8', '-define', 'png:exclude-chunks=all',
            'PNG32:' + (out := os.path.join(ROOT, 'content', 'pictures', 'logo.png')),
        ],
        check=True,
    )
    icons.small(out)
