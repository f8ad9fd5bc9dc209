# makes models/projectiles/bullet.glb
"""The bright streak of a shot; the game stretches it along its flight."""
from model import *

reset()
save(
    'models/projectiles/bullet',
    [held(
        [tube(
            [(.500, .002), (.120, .012), (.030, .016), (0, .004)], ['yellow', 'cream', 'white'], 6, z=0, caps=(0, 0)
        )],
        'Bullet', -9, -8,
    )],
)
