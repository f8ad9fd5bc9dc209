# makes models/items/spray_can.glb
"""A can of paint, which shows what a pattern looks like."""
from model import *
from paint import painted

def can():
    up = dict(axis=(0, 0, 1))
    ring = lambda z0, z1, r, c, k=18: sweep(
        [(0, 0, z) for z in (z0, z0 + .008, z1 - .008, z1)], [r - .006, r, r, r - .006], c, k, caps=(2, 2), **up
    )
    parts = [sweep([(0, 0, -.190), (0, 0, .130)], [.100, .100], 'cream', 20, caps=(0, 0), **up)]
    parts += [ring(-.212, -.184, .106, 'steel'), ring(.124, .150, .106, 'steel')]
    parts.append(sweep([(0, 0, z) for z in (.146, .165, .180)], [.094, .076, .052], 'steel_lt', 18, caps=(0, 0), **up))
    parts += [ring(.176, .196, .046, 'steel_dk', 12), ring(.194, .246, .034, 'orange', 12)]
    parts.append(sweep(
        [(0, -.030, .224), (0, -.046, .224)], [.012, .012], 'yellow', 8, (0, 0, 1), axis=(0, -1, 0), caps=(0, 2)
    ))
    return parts

reset()
save('models/items/spray_can', painted([held(can(), 'SprayCan', -.2, .2)], 'cream'))
