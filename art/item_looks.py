# makes items/grades/*.prefab
# makes previews/grades/*.prefab
# makes projectiles/grades/*.prefab
# reads models/weapons/*[0-9].glb
# reads models/items/*.glb
# reads items/*.prefab
# reads previews/*.prefab
"""python3 item_looks.py : the prefabs of things that differ from the ordinary one of their kind in nothing but the
model"""
import re
from pathlib import Path
import numpy as np
import gltf

CONTENT = Path(__file__).resolve().parent.parent / 'content'
LOOSE = {'Arrow', 'StringUpper', 'StringLower', 'Pin', 'Stick'}      # do not count when a weapon stands on a stage
GEMS = dict(ruby='Gem_Red', topaz='Gem_Yellow', emerald='Gem_Green', sapphire='Gem_Blue', prism='Gem_Ultimate')

def write(folder, name, lines):
    path = CONTENT / folder / 'grades' / f'{name}.prefab'
    path.parent.mkdir(exist_ok=True)
    path.write_text('\n'.join(lines) + '\n')

def base(folder, kind):
    """The first object of a prefab and the scale of the thing in it."""
    text = (CONTENT / folder / f'{kind}.prefab').read_text()
    return re.search(r'^(\w+):', text, re.M)[1], float(re.search(r'scale = (\S+)|$', text)[1] or 1)

def held_scale(kind):
    """How much larger than its model a weapon is."""
    found = re.search(r'^    scale = (\S+)', (CONTENT / 'items' / f'{kind}.prefab').read_text(), re.M)
    return float(found[1]) if found else 1

def measure(path, scale):
    """Its parts, its size as it turns, and what brings its middle to the origin."""
    file = gltf.Model(path)
    parts = list(file.meshes(file.matrices()))
    points = np.vstack([place for part, place, *_ in parts if part not in LOOSE])
    (width, height, depth), middle = np.ptp(points, 0), (points.max(0) + points.min(0)) / 2
    text = lambda *values: ' '.join(f'{v * scale:.3f}' for v in values)
    return [part for part, *_ in parts], text(max(width, depth), height, min(width, depth)), text(0, *-middle[1:])

def in_hand(path, kind, components=()):
    """Parts of a model that only change those of the kind's prefab."""
    name = path.stem
    model = f'models/{path.parent.name}/{path.name}'
    parts, *_ = measure(path, 1)
    write('items', name, [
        f'{base("items", kind)[0]}: items/{kind}', f'    NodePlaces  model = "{model}"', *components,
        *(line for part in parts for line in (f'    {part}:', f'        MeshRenderer  mesh = {model}/{part}')),
    ])

def on_stage(path, kind, item, *between, preview='', size=1):
    """between: the objects from Turn down to the thing itself."""
    name = path.stem
    root, scale = base('previews', kind)
    _, size, middle = measure(path, scale * size)
    depth = 2 + len(between)
    pad = lambda n: '    ' * n
    write('previews', name, [
        f'{root}: previews/{kind}', f'    ItemPreview  {preview}originCombinedSize = {size}', '    Turn:',
        *(f'{pad(2 + i)}{b}:' for i, b in enumerate(between)), f'{pad(depth)}Item:{item}',
        f'{pad(depth + 1)}position = {middle}',
    ])

def weapon(path):
    name, kind = path.stem, path.stem.rstrip('0123456789')
    thrown = kind == 'grenade'
    in_hand(
        path, kind, [f'    WeaponGrenade  bulletPrefabReference = "projectiles/grades/{name}.prefab"'] if thrown else []
    )
    on_stage(path, kind, f' items/grades/{name}', 'Side', size=held_scale(kind))
    if thrown:
        write('projectiles', name, [
            f'Grenade: projectiles/{kind}', '    Model:', f'        MeshRenderer  mesh = models/projectiles/{name}.glb'
        ])

def cloth(path):
    """What hangs from wings follows the joints of their wearer; on a stage it hangs where these would be."""
    hanging = path.with_name(path.stem + '_cloth.glb')
    return (
        [
            '    Cloth:', '        position = 0 -0.74 0.135',
            f'        SkinnedMeshRenderer  mesh = models/items/{hanging.name}',
            '        ClothRig  joints = ["tail_1", "tail_2"], lastLength = 0.3',
        ]
        if hanging.exists() else []
    )

def item(path):
    name, kind = path.stem, path.stem.rstrip('0123456789')
    mesh = f'\n            MeshRenderer  mesh = models/items/{path.name}'
    if kind == 'wings':
        in_hand(path, 'wing', cloth(path))
        on_stage(path, 'wing', f' items/grades/{name}')
    elif kind.startswith('ring_'):
        write('items', name, ['Ring: items/ring', f'    MeshRenderer  mesh = models/items/{path.name}'])
        on_stage(path, 'ring', f' items/grades/{name}')
    elif kind in GEMS:
        on_stage(path, 'gem', mesh, preview=f'subItemType = {GEMS[kind]}, ')

for path in sorted((CONTENT / 'models/weapons').glob('*[0-9].glb')):
    weapon(path)
for path in sorted((CONTENT / 'models/items').glob('*.glb')):
    item(path)
