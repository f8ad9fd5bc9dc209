# makes models/items/snare.glb
"""Snare: a flat plate with two toothed jaws that turn up round the x axis when it snaps."""
from model import *

def jaw(name, side):
    arc = [(.215*math.cos(a), side*.215*math.sin(a)) for a in np.linspace(0, math.pi, 9)]
    parts = [sweep([(x, y, .045) for x, y in arc], [(.020, .024)] * 9, 'steel', 6, (0, 0, 1), caps=(1, 1))]
    for x, y in arc[1:-1]:
        parts.append(sweep([(x, y, .050), (x*.92, y*.92, .112)], [.034, .008], 'steel_lt', 5, (0, 1, 0), caps=(0, 1)))
    return held(parts, name, 0, .05, at=(0, 0, .045))

def build():
    parts = [
        sweep(
            [(0, 0, z) for z in (0, .012, .028, .034)], [.170, .180, .180, .160], ['purple_dk', 'purple_dk', 'purple'],
            14, axis=(0, 0, 1), caps=(0, 2),
        ),
        sweep([(0, 0, .030), (0, 0, .052), (0, 0, .058)], [.085, .085, .070], ['team', 'team_lt'], 12, caps=(0, 2)),
    ]
    for s in (-1, 1):
        parts += [
            box((s*.215, 0, .040), (.070, .090, .080), 'brass', .014, 1, 'yellow'),
            box((s*.150, 0, .020), (.120, .050, .030), 'gun', .006),
        ]
    return [held(parts, 'Snare', -.05, .03), jaw('JawFront', -1), jaw('JawBack', 1)]

reset()
save('models/items/snare', build())
