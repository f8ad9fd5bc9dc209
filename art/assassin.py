"""The assassin: soft dark cloth, a long scarf and small knives."""
# makes models/characters/assassin_*.glb
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from parts.hero import *
from parts.hats import *

def shadow(female):
    suit = torso('night', 'night_dk', .90 if female else .95)
    bv = tree_of([suit])
    return (
        [suit] + pants('night_dk') + sash() + legs('night_dk', 1.03)
        + boots('night', 'night', 'night_lt', 'night_dk', high=False)
        + sleeves('night', 'night_dk', 'night_dk', .94, .86) + wraps() + fists('night_lt', 'skin', 1.26) + scarf()
        + knife_belt(bv)
    )

HAIR = dict(hair='raven', hair_lt='raven_lt', iris='plum', iris_lt='plum_lt')
SNOW = dict(night='wrap', night_dk='slate', night_lt='silver', wrap='steel', brown_dk='char')

def fox(female):
    return dye(shadow(female) + hood('night'), SNOW)

def wanderer(female):
    """A straw hat, a straw cape and no hurry."""
    coat = torso('wine', 'wine_dk', .90 if female else .95)
    bv = tree_of([coat])
    return (
        [coat] + pants('char') + sash() + legs('char', 1.10) + boots('wine', 'sand', 'sand_dk', 'wine_dk', high=False)
        + sleeves('wine', 'wine_dk', 'wine', 1.04, 1.06) + wraps('cream', (.224,)) + fists('sand_dk', 'skin', 1.26)
        + scarf(ends=False) + cape('sand', 'sand_dk', 'team') + knife_belt(bv)
    )

FRINGE = [
    (6, 8, 15, .054, 'hair'), (-14, -13, 15, .054, 'hair_lt'), (-32, -34, 11, .054, 'hair'), (26, 29, 14, .054, 'hair'),
]
HEROES = {
    'assassin_male_2': lambda: dye(
        head(ears=False)
        + fringe([(-6, -30, 2, .060, 'hair_lt'), (-20, -50, 6, .054, 'hair'), (10, 22, 18, .054, 'hair')], 1.10),
        HAIR,
    ) + mask('slate') + fox(False),
    'assassin_female_2': lambda: dye(
        head(True, ears=False)
        + fringe(FRINGE)
        + [
            lock(
                [(s*50, 40, 1.02), (s*58, 10, 1.11), (s*54, -24, 1.12), (s*46, -56, 1.14)], .050, 'hair',
                prof=(.7, 1, .9, .05),
            ) for s in (1, -1)
        ],
        HAIR,
    ) + fox(True),
    'assassin_male_3': lambda: dye(
        head() + short([(-6, -34, 4, .060, 'hair_lt'), (-24, -52, 6, .054, 'hair'), (18, 30, 14, .054, 'hair')]), HAIR
    ) + straw_hat() + wanderer(False),
    'assassin_female_3': lambda: dye(
        head(True)
        + short(FRINGE)
        + braids(),
        HAIR,
    ) + straw_hat() + wanderer(True),
    'assassin_male': lambda: dye(head() + spikes(), HAIR) + shadow(False),
    'assassin_female': lambda: dye(head(True) + buns(), HAIR) + shadow(True),
}
if __name__ == '__main__':
    make_heroes(HEROES, dict(team='7A4BE0', team_dk='4D2AA0', team_lt='C9A2FF'), .94)
