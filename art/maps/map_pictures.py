# makes pictures/maps/*.jpg
# reads maps/*.glb
"""Two pictures of every map: from straight above for the minimap (x to the right, z up, as wide as the map) and a view for its card."""
from look import *

VIEWS = dict(courtyard=(60, (9, -27, 8.5), (-7, -2, 3.2), 30))     # width in units; card: camera, target, lens

def take(path, w, h):
    s = bpy.context.scene.render.image_settings; s.file_format = 'JPEG'; s.quality = 88
    os.makedirs(os.path.dirname(path), exist_ok=True); render(path, w, h, 48)

for name, (width, eye, target, lens) in VIEWS.items():
    reset(); load(os.path.join(CONTENT, 'maps', name), phone_material(SUN)); bpy.data.objects['Collision'].hide_render = True
    world((.66, .74, .95), .70, ((.70, .86, .98), (.20, .50, .90))); folder = os.path.join(CONTENT, 'pictures', 'maps')
    camera((0, 0, 80), (0, 0, 0), ortho=width).rotation_euler = (0, 0, math.pi); take(os.path.join(folder, name + '_above.jpg'), 512, 512)
    camera(eye, target, lens); take(os.path.join(folder, name + '.jpg'), 960, 540)
