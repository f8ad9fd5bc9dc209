"""Puts a hero together and writes it."""
from kit import *
from parts.head import *
from parts.body import *

def make_heroes(heroes, colors={}, build=1.0):
    """heroes: {name: function that gives its parts}; colors: what the team's swatches look like outside a match; build:
    how stout"""
    wanted = sys.argv[sys.argv.index('--')+1:] if '--' in sys.argv else []
    for name, parts in heroes.items():
        if wanted and name not in wanted:
            continue
        reset()
        game_material('palette_' + name, colors)
        pieces = parts()
        if build != 1:
            R.bulk(pieces, build, 1.0)
        for o in pieces:
            assert o.vertex_groups, 'a part without a bone'
        # only where nothing bends
        body = finish(pieces, 'body', ao_dist=.30, rays=48, paint=paint, hidden=lambda c: c[2] > .93 or c[2] < .13)
        rig = R.build_rig()
        R.skin(rig, [body])
        export(name, [rig, body], to='models/characters', edit=R.dress)
