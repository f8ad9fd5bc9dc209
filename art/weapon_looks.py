# makes items/grades/*.prefab
# makes previews/grades/*.prefab
# makes projectiles/grades/*.prefab
# reads models/weapons/*[0-9].glb
# reads items/*.prefab
# reads previews/*.prefab
"""python3 weapon_looks.py : the prefabs of weapons that differ from the ordinary one of their kind in nothing but the model"""
import re
from pathlib import Path
import numpy as np
import gltf

CONTENT = Path(__file__).resolve().parent.parent / 'content'
LOOSE = {'Arrow', 'StringUpper', 'StringLower', 'Pin', 'Stick'}      # do not count when a weapon stands on a stage

def write(path, lines):
    path = CONTENT / path; path.parent.mkdir(exist_ok=True); path.write_text('\n'.join(lines) + '\n')

def first_name(text): return re.search(r'^(\w+):', text, re.M)[1]

def look(model):
    name, kind = model.stem, model.stem.rstrip('0123456789'); file = gltf.Model(model); parts = list(file.meshes(file.matrices()))
    hand, stage = ((CONTENT / folder / f'{kind}.prefab').read_text() for folder in ('items', 'previews'))
    meshes = [line for part, *_ in parts for line in (f'    {part}:', f'        MeshRenderer  mesh = models/weapons/{name}.glb/{part}')]
    thrown = [f'    WeaponGrenade  bulletPrefabReference = "projectiles/grades/{name}.prefab"'] if kind == 'grenade' else []
    write(f'items/grades/{name}.prefab', [f'{first_name(hand)}: items/{kind}', f'    NodePlaces  model = "models/weapons/{name}.glb"', *thrown, *meshes])
    if thrown: write(f'projectiles/grades/{name}.prefab', [f'Grenade: projectiles/{kind}', '    Model:', f'        MeshRenderer  mesh = models/projectiles/{name}.glb'])

    points = np.vstack([place for part, place, *_ in parts if part not in LOOSE]); size, middle = np.ptp(points, 0), (points.max(0) + points.min(0)) / 2
    scale = float(re.search(r'scale = (\S+)|$', stage)[1] or 1); width, depth = sorted((size[0], size[2]), reverse=True)
    numbers = lambda *values: ' '.join(f'{v * scale:.3f}' for v in values)
    write(f'previews/grades/{name}.prefab', [f'{first_name(stage)}: previews/{kind}', f'    ItemPreview  originCombinedSize = {numbers(width, size[1], depth)}', '    Turn:', '        Side:',
        f'            Item: items/grades/{name}', f'                position = {numbers(0, *-middle[1:])}'])

for model in sorted((CONTENT / 'models/weapons').glob('*[0-9].glb')): look(model)
