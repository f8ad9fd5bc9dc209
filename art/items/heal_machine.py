# makes models/items/heal_machine.glb
# makes models/projectiles/heal_ball.glb
"""Heal machine: a sturdy little post with a cross on every side. `Halo` floats round its head and turns."""
from model import *

PLUS = [
    (-.3, 1), (.3, 1), (.3, .3), (1, .3), (1, -.3), (.3, -.3), (.3, -1), (-.3, -1), (-.3, -.3), (-1, -.3), (-1, .3),
    (-.3, .3),
]

def build():
    parts = [sweep(
        [(0, 0, z) for z in (.02, .05, .10, .16, .19, .42, .46, .50)], [.200, .235, .235, .170, .150, .150, .165, .135],
        ['gun', 'gun', 'team', 'cream', 'cream', 'white', 'white'], 14, axis=(0, 0, 1), caps=(0, 2),
    )]
    for i in range(4):
        side = [
            box((0, -.215, .045), (.110, .110, .090), 'gun', .018, 1, 'gun_lt'),
            plate([(x*.066, .305 + z*.066) for x, z in PLUS], -.152, .036, 'mint', 0, axis='y'),
        ]
        parts += move(side, rot=(0, 0, i*math.pi/2))
    parts += [
        sweep([(0, 0, .49), (0, 0, .545)], [.060, .050], 'gun', 10, caps=(0, 0)),
        ball((0, 0, .600), (.090, .090, .085), 'mint', 12, 8),
        sweep([(0, 0, .592), (0, 0, .608)], [.095, .095], 'white', 12, caps=(0, 0)),
    ]
    ring = [(math.cos(a), math.sin(a)) for a in np.linspace(0, 2*math.pi, 19)]
    hoop = [sweep([(.200*x, .200*y, .600) for x, y in ring], [(.012, .022)] * 19, 'mint_lt', 6, (0, 0, 1), caps=(0, 0))]
    for i in range(3):
        hoop += move([ball((0, -.200, .600), (.034, .030, .034), 'mint', 8, 6)], rot=(0, 0, i*2*math.pi/3))
    return [held(parts, 'HealMachine', -.1, .3), held(hoop, 'Halo', .4, .5, at=(0, 0, .600))]

def thrown():
    """The machine before it stands up: a ball with a cross on every side."""
    parts = [
        ball((0, 0, 0), (.150, .150, .150), 'white', 14, 10),
        sweep(
            [(0, 0, z) for z in (-.026, -.020, .020, .026)], [.149, .160, .160, .149], 'gun', 14, axis=(0, 0, 1),
            caps=(0, 0),
        ),
    ]
    for i in range(4):
        parts += move(
            [plate([(x*.052, z*.052 + .084) for x, z in PLUS], -.118, .05, 'mint', 0, axis='y')],
            rot=(0, 0, i*math.pi/2),
        )
    return held(parts, 'HealBall', -.1, .3)

reset()
save('models/items/heal_machine', build())
reset()
save('models/projectiles/heal_ball', [thrown()])
