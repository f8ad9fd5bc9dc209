"""The guardian: bright plates over cloth, made to stand before others."""
# makes models/characters/guardian_*.glb
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from parts.hero import *
from parts.hats import *

def knight(female):
    return (
        [torso(waist=.95 if female else 1)] + breastplate() + pants('pine_dk') + belt('brown', pouches=False) + tabard()
        + legs('pine_dk') + greaves() + boots('pine', 'plate', 'cream', 'pine_dk', high=False)
        + sleeves('pine', 'pine_dk', 'pine') + gauntlets() + pauldrons() + fists('brown', 'brown') + collar('team', .8)
    )

BLOND = dict(hair='blond', hair_lt='blond_lt', iris='sea', iris_lt='sea_lt')

def royal(female):
    """Dark steel, a helmet with a comb, a cape."""
    steel = dict(plate='gun_lt', pine='wine', pine_dk='wine_dk', cyan='orange')
    return dye(
        [torso(waist=.95 if female else 1)] + breastplate() + pants('pine_dk') + belt('brown_dk', pouches=False)
        + tabard() + legs('pine_dk') + greaves() + boots('pine', 'plate', 'cream', 'pine_dk', high=False)
        + sleeves('pine', 'pine_dk', 'pine') + gauntlets() + pauldrons() + fists('brown_dk', 'brown_dk'),
        steel,
    ) + cape()

def northern(female):
    """Fur and leather against the cold."""
    leather = dict(plate='slate', pine='brown', pine_dk='brown_dk', cyan='orange')
    return (
        dye(
            [torso(waist=.95 if female else 1)] + breastplate() + pants('brown_dk') + belt('brown_dk') + tabard()
            + legs('brown_dk') + boots('brown', 'brown', 'cream', 'brown_dk', 'wrap')
            + sleeves('pine', 'pine_dk', 'pine') + gauntlets() + fists('brown', 'brown'),
            leather,
        )
        + pauldrons('cream', 'wrap', 'team') + collar('cream', 1.25, .30)
    )

FRINGE = [(12, 20, 17, .054, 'hair'), (0, -6, 16, .056, 'hair_lt'), (-14, -30, 13, .054, 'hair')]
HEROES = {
    'guardian_male_2': lambda: dye(head(ears=False) + under_hat(FRINGE[:1]), BLOND) + helmet('gun_lt') + royal(False),
    'guardian_female_2': lambda: dye(
        head(True, ears=False) + under_hat(FRINGE + [(34, 42, 2, .050, 'hair'), (-38, -46, 0, .050, 'hair')]), BLOND
    ) + helmet('gun_lt') + royal(True),
    'guardian_male_3': lambda: dye(head(ears=False) + under_hat(FRINGE), BLOND) + horned() + northern(False),
    'guardian_female_3': lambda: dye(head(True, ears=False) + under_hat(FRINGE) + braids(), BLOND) + horned()
        + northern(True),
    'guardian_male': lambda: dye(head() + slick(), BLOND) + circlet() + knight(False),
    'guardian_female': lambda: dye(head(True) + bob(), BLOND) + knight(True),
}
if __name__ == '__main__':
    make_heroes(HEROES, dict(team='17A689', team_dk='0C7266', team_lt='7FE6CC'), 1.06)
