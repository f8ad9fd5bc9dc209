# makes models/items/wings5_cloth.glb
"""What hangs from the phoenix wings: ribbons of fire on the loose joints of whoever wears them."""
from parts.hero import *

def ribbon(side, wide, low, color, edge):
    """From between the shoulders out to one side and down."""
    path = [
        (side*x, y, z)
        for x, y, z in (
            (.02, .150, .80), (.06 + wide*.3, .200, .78), (.08 + wide*.8, .235, .66), (.08 + wide, .262, .50),
            (.07 + wide*1.2, .290, low),
        )
    ]
    w = [{'chest': 1}, {'chest': .5, 'tail_1': .5}, {'tail_1': 1}, {'tail_1': .4, 'tail_2': .6}, {'tail_2': 1}]
    return sweep(
        path, [(.030, .012), (.058, .012), (.070, .011), (.062, .010), (.006, .004)], [color, color, color, edge], 6,
        (0, 1, 0), 3, 1, w=w, caps=(1, 1),
    )

if __name__ == '__main__':
    reset()
    game_material('palette')
    P = [
        ribbon(s, wide, low, *c)
        for s in (1, -1)
        for wide, low, c in (
            (.32, .40, ('red', 'orange')), (.18, .28, ('orange', 'yellow')), (.05, .20, ('red', 'orange'))
        )
    ]
    body = finish(P, 'body', ao_dist=.2, rays=24)
    rig = R.build_rig()
    R.skin(rig, [body])
    export('wings5_cloth', [rig, body], to='models/items')
