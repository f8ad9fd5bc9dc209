"""The assassin: soft dark cloth, a long scarf and small knives."""
# makes models/characters/assassin_*.glb
import sys, os; sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from parts.hero import *

def shadow(female):
    suit = torso('night', 'night_dk', .90 if female else .95); bv = tree_of([suit])
    return [suit] + pants('night_dk') + sash() + legs('night_dk', 1.03) + boots('night', 'night', 'night_lt', 'night_dk', high=False) + sleeves('night', 'night_dk', 'night_dk', .94, .86) + wraps() + fists('night_lt', 'skin', 1.26) + scarf() + knife_belt(bv)

HAIR = dict(hair='raven', hair_lt='raven_lt', iris='plum', iris_lt='plum_lt')
HEROES = {
    'assassin_male': lambda: dye(head() + spikes(), HAIR) + shadow(False),
    'assassin_female': lambda: dye(head(True) + buns(), HAIR) + shadow(True),
}
if __name__ == '__main__': make_heroes(HEROES, dict(team='7A4BE0', team_dk='4D2AA0', team_lt='C9A2FF'), .94)
