# makes pictures/faces/*.png
# makes pictures/characters/*.png
# reads models/characters/*male.glb
# reads models/characters/clips.glb
# reads models/weapons/*[a-z].glb
"""blender -b --python portraits.py -- [name...] : the heroes as pictures, transparent, posed from the game's own models
and clips"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import gltf, icons, kit, sheet
from look import *

HEROES = [f'{c}_{s}' for c in ('guardian', 'gunner', 'assassin') for s in ('female', 'male')]

def dye(swatches):
    """shows swatches of the palettes loaded so far in the colours of others, and their _lt or _dk too"""
    place = lambda name: (kit.N - 1 - kit.NAMES.index(name) // kit.N, kit.NAMES.index(name) % kit.N)
    for image in bpy.data.images:
        if tuple(image.size) != (kit.N, kit.N):
            continue
        p = np.array(image.pixels[:]).reshape(kit.N, kit.N, 4)
        q = p.copy()
        for old, new in swatches.items():
            for shade in ('', '_lt', '_dk'):
                if {old + shade, new + shade} <= set(kit.NAMES):
                    q[place(old + shade)] = p[place(new + shade)]
        image.pixels = q.ravel().tolist()
        image.pack()

def stand(hero, clip, at, turn, place=(0, 0, 0), weapon=None):
    clips = gltf.Model(sheet.find('clips'))
    sheet.figure(
        gltf.Model(sheet.find(hero)), clips, clip, at * clips.seconds(clip),
        Matrix.Translation(place) @ Matrix.Rotation(math.radians(turn), 4, 'Z'),
        weapon and gltf.Model(sheet.find(weapon)),
    )

def podium():
    def ring(pts, color, rough):
        o = sweep([(0, 0, z) for _, z in pts], [r for r, _ in pts], 'char', 96, axis=(0, 0, 1), caps=(0, 2))
        m = bpy.data.materials.new('p')
        m.use_nodes = True
        b = m.node_tree.nodes['Principled BSDF']
        b.inputs['Base Color'].default_value = (*lin(srgb(color)), 1)
        b.inputs['Roughness'].default_value = rough
        o.data.materials.clear()
        o.data.materials.append(m)
        hard(o, 0)
        o.data.auto_smooth_angle = .6
    ring([(.94, -.23), (.98, -.19), (.98, -.06), (.95, -.03), (.80, -.03)], 'DDE0EC', .6)
    ring([(.84, -.05), (.84, -.018), (.82, -.012), (.76, -.012)], 'FF9A1F', .4)
    ring([(.78, -.04), (.78, -.004), (.77, 0), (.1, 0)], '2F7BEA', .45)

def lights(k=1):
    world((.52, .62, .86), .62)
    area((-2.0, -3.4, 2.6), (0, 0, .9), 1.5, 265*k, (1, .92, .82))
    area((2.6, -3.2, 1.0), (0, 0, .8), 2.5, 95*k, (.75, .86, 1))
    area((2.0, 2.4, 2.2), (0, 0, 1), 1.0, 240*k, (.55, .88, 1))
    area((-2.4, 2.0, 1.6), (0, 0, .9), .9, 150*k, (1, .72, .45))

def snap(folder, name, w, h, samples):
    path = os.path.join(ROOT, 'content', 'pictures', folder, name + '.png')
    icons.shot(path, w, samples, h)
    icons.small(path)

def face(name, hero, colours={}):
    stand(hero, 'Lobby Smg', .1, 20)
    dye(colours)
    lights()
    camera((0, -5.2, 1.25), (0, 0, 1.13), 205)
    snap('faces', name, 256, 256, 110)

def doze():
    """in the middle of a blink, leaning to one side"""
    clips = gltf.Model(sheet.find('clips'))
    awake = clips.sample
    clips.sample = lambda clip, t: {**awake(clip, t), **{bone: awake('Face', 1.2)[bone] for bone in ('eyes', 'lids')}}
    sheet.figure(
        gltf.Model(sheet.find('gunner_male')),
        clips, 'Lobby Smg', .3,
        Matrix.Rotation(math.radians(9), 4, 'Y') @ Matrix.Rotation(math.radians(16), 4, 'Z'),
    )
    lights()
    camera((.2, -5.2, 1.2), (.17, 0, 1.1), 205)
    snap('faces', 'doze', 256, 256, 110)

def hero(name, model, clip, weapon):
    stand(model, clip, .1, 14, weapon=weapon)
    podium()
    lights()
    camera((0, -5.2, 1.12), (0, 0, .69), 86)
    snap('characters', name, 1056, 1056, 64)

def cheer():
    stand('gunner_male', 'Game Over Win', .25, 8, weapon='smg')
    lights()
    camera((0, -5.2, .78), (0, 0, .90), 92)
    snap('characters', 'cheer', 880, 1056, 64)

def place():
    """where a hero may stand one day: the outline of one, in white"""
    stand('gunner_male', 'Lobby None', .1, 14)
    lights()
    camera((0, -5.2, .764), (0, 0, .764), 112)
    path = os.path.join(ROOT, 'content', 'pictures', 'characters', 'place.png')
    icons.shot(path, 440, 8, 880)
    picture = bpy.data.images.load(path)
    p = np.array(picture.pixels[:]).reshape(-1, 4)
    p[:, :3] = 1
    picture.pixels = p.ravel().tolist()
    picture.save()
    icons.small(path)

def team():
    stand('gunner_male', 'Jump', .42, 20, (0, -.5, .12), 'smg')
    stand('guardian_male', 'Lobby Bow', .1, 26, (-1.08, .1, 0), 'bow')
    stand('assassin_female', 'Lobby Knife', .1, -14, (1.12, .15, 0), 'knife')
    lights(1.25)
    camera((0, -6.2, .70), (0, 0, .84), 69.9)
    snap('characters', 'team', 1800, 1120, 64)

CAST = dict(guardian='guardian_male', gunner='gunner_male', assassin='assassin_female')     # who stands for the class
# strangers in lists
PLAYERS = [
    ('gunner_male', dict(hair='raven', iris='honey')),
    ('guardian_female', dict(blond='rose', skin='tawny')),
    ('assassin_male', dict(raven='silver')),
    ('gunner_female', dict(rose='blond', honey='sea')),
    ('guardian_male', dict(blond='hair', skin='tawny', sea='iris')),
    ('assassin_female', dict(raven='rose', plum='iris')),
]
PICTURES = {
    **{h: lambda h=h: face(h, h) for h in HEROES},
    **{c: lambda c=c, h=h: face(c, h) for c, h in CAST.items()},
    **{f'player{i}': lambda i=i, p=p: face(f'player{i}', *p) for i, p in enumerate(PLAYERS, 1)},
    **{
        'stand_' + c: lambda c=c, a=a: hero(c, CAST[c], *a)
        for c, a in dict(
            guardian=('Lobby Bow', 'bow'), gunner=('Lobby Smg', 'smg'), assassin=('Lobby Knife', 'knife')
        ).items()
    },
    'doze': doze, 'cheer': cheer, 'place': place, 'team': team,
}

if __name__ == '__main__':
    sheet.shader = lobby_material
    for n in (sys.argv[sys.argv.index('--')+1:] if '--' in sys.argv else []) or PICTURES:
        reset()
        sheet.MATERIALS.clear()
        PICTURES[n]()
        print('PICTURE', n)
