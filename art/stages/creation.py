# makes models/stages/creation.glb
"""The platform on which a new hero is made. Nothing behind it: the screen paints its own ground."""
from scenery import *

def build():
    reset()
    return finish(
        [podium(
            [
                (.86, -.62, ''), (.93, -.34, 'stone'), (.97, -.15, 'stone_lt'), (.97, -.05, 'white'),
                (.95, -.025, 'white'), (.85, -.025, 'white'), (.85, -.015, 'orange'), (.83, -.008, 'yellow'),
                (.785, -.008, 'yellow'), (.785, -.005, 'team_dk'), (.775, 0, 'team_lt'), (.66, 0, 'team'),
                (.64, 0, 'team_lt'), (.01, 0, 'team'),
            ],
            64,
        )],
        'creation', ao_dist=.4,
    )

save('models/stages/creation', [build(), marker('Hero')])
