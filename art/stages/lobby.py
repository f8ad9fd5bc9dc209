# makes models/stages/lobby.glb
"""The courtyard behind the lobby. The hero stands at the origin on the blue platform and faces the camera."""
from scenery import *

HERO = V(1.75, -3.75, .12)      # where the platform's top is while the courtyard is laid out
VIEW = math.atan2(2.3, 6.45)    # the camera looks across the yard, so that walls and ramp run in perspective

def path(x, y):
    return abs(y + 2.2 - 2.2*math.sin(x*.28 + .4)) - 1.9 - .22*math.sin(x*1.3)*math.cos(y*.9)    # below 0 on the path

def away(x, y, r):
    return math.hypot(x - HERO[0], y - HERO[1]) > r

def ground():
    parts, slabs, heap = (
        [
            carve(path, -10, -12, 36, .625, 'grass', 'grass_dk'),
            tiles(-10, -11, 12.5, 5, -.08, 1.0, lambda x, y: 'dirt'),
        ],
        [], Heap(),
    )
    for _ in range(1100):
        x, y, w, h = some(-9.6, 12), some(-8.5, 3), some(.55, 1.2), some(.5, .9)
        if path(x, y) < -.5 and away(x, y, 1.7) and all(
            abs(x-a) > (w+c)/2 + .05 or abs(y-b) > (h+d)/2 + .05 for a, b, c, d in slabs
        ):
            slabs.append((x, y, w, h))
            heap.bar((x, y, -.12), w, h, .08, rnd.choice(['path', 'path', 'path_dk']), 'cream', .035, some(-.05, .05))
    return parts + heap.done()

def plants():
    parts, n = [], 0
    while n < 34:
        x, y = some(-9.3, 12), some(-7, 9)
        if path(x, y) < .3 or not away(x, y, 1.9) or (-9.3 < x < -1.7 and y > .3) or (4 < x < 7.9 and 2.8 < y < 6.6):
            continue
        parts += tuft(x, y, some(.8, 1.2)) if n % 4 else flower(x, y, rnd.choice(['white', 'purple', 'orange']))
        n += 1
    return parts

def build():
    reset()
    parts = (
        ground() + plants() + wall(-9.6, 9.55, 14, 9.55, 3.0, ends=False)
        + wall(-9.55, -6.5, -9.55, 9.2, 3.0, ends=False) + tower(-9.3, 9.3)
    )
    parts += terrace(-9.2, 4.4, -1.8, 9.2, 1.8) + ramp(-4.0, .75, 2.4, 3.65, 1.8) + wall(4.2, 3.6, 7.6, 3.6, 1.25, .6)
    parts += (
        crate(-7.2, 6.4, 1.8, 1.3, -.2, 'team') + crate(5.4, 5.6, 0, 1.35, .12) + barrel(-6.3, 1.5, 0)
        + barrel(-5.6, .6, 0, 'orange')
    )
    parts += tree(9.4, 6.4, 1.12, 3) + rock(1.2, 8.6, .45) + rock(8.6, 2.4, .5)
    for x in (-6.6, -.4, 5.2):
        parts += banner(x, 9.18, 2.55)
    parts += hills(
        (-22, 30, 15, 7.5, 'hill2'), (-2, 38, 18, 9, 'hill2'), (20, 32, 14, 6.5, 'hill2'), (-34, 14, 14, 7, 'hill2'),
        (-12, 24, 9, 4.4, 'hill'), (9, 25, 10, 4, 'hill'), (-26, 4, 9, 4.6, 'hill'), (24, 20, 8, 4.2, 'hill'),
    )
    parts, solids = parted(parts)
    for o in solids:
        bpy.data.objects.remove(o)
    move(parts, tuple(-HERO))
    move(parts, rot=(0, 0, -VIEW))
    parts.append(podium(
        [
            (.98, -.2, ''), (.98, -.05, 'stone_lt'), (.95, -.025, 'white'), (.84, -.025, 'white'),
            (.84, -.015, 'orange'), (.82, -.01, 'yellow'), (.775, -.01, 'yellow'), (.775, -.005, 'team_dk'),
            (.765, 0, 'team_lt'), (.70, 0, 'team'), (.01, 0, 'team'),
        ]
    ))
    return finish(
        parts, 'lobby', ao_dist=1.3, rays=64, paint=sunlit, hidden=lambda c: True, shade=V(.40, .30, .42), sun=SUN,
        fine=.25, unbury=True, reach=4,
    )

save('models/stages/lobby', [build(), marker('Hero')])
