# makes pictures/maps/*.jpg
# reads maps/*.glb
"""Two pictures of every map, taken in the game: from straight above for the minimap, whose pixels are 0.1515 metres,
and a view for lists and loading. Needs build/map_pictures and xvfb."""
import os, subprocess

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
AROUND = 15         # metres beyond the map, which the small map shows at its edges
VIEWS = dict(       # width and height in metres, round the origin; camera and what it looks at, as the game counts
    belfry_square=(60.6, 60.6, '-9 8.5 27', '7 3.2 2'), harbour_village=(69, 53.4, '-17 6.5 -2.5', '4 2 13'),
    old_china_town=(64.6, 58.6, '4.5 8 -17', '0 5.5 4'), shipwreck_island=(68, 68, '9.5 8.5 -25', '-1.5 6 2'))

def take(name, *what):
    size = '1440x1080'
    subprocess.run(
        [
            'xvfb-run', '-a', '-s', f'-screen 0 {size}x24', os.path.join(ROOT, 'build', 'map_pictures'), name,
            os.path.join(ROOT, 'out'), *what,
        ],
        cwd=ROOT, check=True,
    )
    return os.path.join(ROOT, 'out', f'{name}_{what[0]}.png')

for name, (width, height, eye, target) in VIEWS.items():
    folder = os.path.join(ROOT, 'content', 'pictures', 'maps')
    os.makedirs(folder, exist_ok=True)
    above = take(name, 'above', *(str(round((size + 2*AROUND)/.1515)) for size in (width, height)))
    subprocess.run(
        ['convert', above, '-quality', '90', '-strip', os.path.join(folder, name + '_above.jpg')], check=True
    )
    card = take(name, 'card', eye, target)
    subprocess.run(['convert', card, '-quality', '86', '-strip', os.path.join(folder, name + '.jpg')], check=True)
