# makes models/items/flag.glb
"""Flag of a place that teams take: `Cloth` climbs from `Bottom` to `Top`. Its colours are the team's; `Ring` marks the
zone of 3 units round it."""
from model import *

def pole():
    parts = [
        sweep(
            [(0, 0, z) for z in (0, .10, .14, .26, .30)], [.42, .42, .36, .30, .22],
            ['stone', 'stone_lt', 'stone', 'stone_lt'], 10, axis=(0, 0, 1), caps=(0, 2),
        ),
        sweep([(0, 0, .28), (0, 0, 3.50)], [.045, .036], 'wood', 7, caps=(0, 0)),
    ]
    return parts + [
        ball((0, 0, 3.56), .10, 'brass', 9, 6), sweep([(0, 0, .44), (0, 0, .52)], [.062, .062], 'brass', 8, caps=(2, 2))
    ]

def cloth():
    """Three folds of a waving flag, a bolt on both sides."""
    wave = lambda x: .07*math.sin(x*4.6)
    xs = np.linspace(.04, 1.30, 8)
    verts, faces = [], []
    for x in xs:
        verts += [(x, wave(x) + d, z - .10*x) for d, z in ((-.016, -.42), (-.016, .42), (.016, .42), (.016, -.42))]
    for i in range(len(xs) - 1):
        faces += [(i*4 + 4 + j, i*4 + 4 + (j+1) % 4, i*4 + (j+1) % 4, i*4 + j) for j in range(4)]
    faces += [(0, 1, 2, 3), tuple(len(verts) - 1 - k for k in range(4))]
    bolt = [
        (.66 + x*.62, z*.62 - .07)
        for x, z in ((.12, .45), (-.30, -.06), (-.04, -.06), (-.14, -.45), (.30, .08), (.04, .08))
    ]
    mark = plate(bolt, 0, .09, 'yellow', 0, axis='y')
    for v in mark.data.vertices:
        v.co.y += wave(v.co.x)
    return [make(verts, faces, 'team'), mark]

def ring():
    """A hose: of a flat ring nothing would be left from afar, nor of the line around it."""
    path = [(2.93*math.cos(a), 2.93*math.sin(a), 0) for a in np.linspace(0, 2*math.pi, 49)]
    return [sweep(path, [.07]*49, 'team_lt', 6, up=(0, 0, 1), caps=(0, 0))]

reset()
C = held(cloth(), 'Cloth', -.5, .4)
C.location = (0, 0, 3.0)
save('models/items/flag', [
    held(pole(), 'Flag', -1, 1), C, held(ring(), 'Ring', -1, 0), marker('Bottom', (0, 0, 1.0)),
    marker('Top', (0, 0, 3.0)),
])
