# makes pictures/medals/*.png
"""Medals of the reward road (road0 to road5) and of the rankings: a cup for a month, a shield for a week, a medal for a
day; 4 stands for all below the third place. blender -b --python medals.py -- [name...]"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import icons
from icons import *
kit.PAL.update(
    bronze=('C9703A', .8), bronze_lt=('F0A468', .8), bronze_dk=('8E4420', .6), iron=('93A2C4', .85),
    iron_lt=('E4ECFA', .9), iron_dk=('5D6A90', .7), gold=('F5A21C', .9), gold_lt=('FFD84A', .8), gold_dk=('B8620C', .7),
    teal=('17B394', .6), teal_lt=('7FF0D2', .7), pink=('F0529A', .6), deep=('1E3A9C', .5),
)

METALS = [
    ('gold', 'gold_lt', 'gold_dk'),
    ('iron', 'iron_lt', 'iron_dk'),
    ('bronze', 'bronze_lt', 'bronze_dk'),
    ('blue_dk', 'sky', 'navy'),
]
DIGITS = [
    [(-.17, .13), (.0, .30), (.12, .30), (.12, -.30), (-.04, -.30), (-.04, .08), (-.10, .02)],
    [
        (-.19, .09), (-.19, .19), (-.08, .30), (.09, .30), (.20, .19), (.20, .05), (.03, -.15), (.20, -.15),
        (.20, -.30), (-.20, -.30), (-.20, -.18), (.05, .08), (.05, .13), (.02, .16), (-.02, .16), (-.05, .13),
        (-.05, .09),
    ],
    [
        (-.19, .16), (-.19, .30), (.19, .30), (.19, .18), (.06, .05), (.10, .05), (.20, -.05), (.20, -.19), (.09, -.30),
        (-.09, -.30), (-.20, -.19), (-.20, -.11), (-.06, -.11), (-.06, -.13), (-.03, -.16), (.02, -.16), (.05, -.13),
        (.05, -.10), (.02, -.07), (-.09, -.07), (-.09, .04), (.01, .16),
    ],
]

def mark(place, k, c, col, turn=0):
    """The number of a place; a star for all others."""
    return move(
        [
            star(k*.8, thick=.22, col=col) if place == 4
            else plate(scaled(DIGITS[place - 1], k), 0, .08, col, .012, 2, axis='y')
        ],
        c, (0, 0, turn),
    )

def medal(place):
    rim, face, dark = METALS[place - 1]
    parts = [
        plate([(s*.36, .60), (s*.06, .60), (-s*.10, .0), (s*.10, .0)], .03 + s*.015, .05, c, .01, 1, axis='y')
        for s, c in ((1, 'redd'), (-1, 'red'))
    ]
    return (
        parts + [disc(.05, -.09, .42, rim, z=-.12), disc(.0, -.10, .33, face, b=.01, z=-.12)]
        + mark(place, .72, (0, -.12, -.12), 'white' if place == 4 else dark)
    )

def shield(place):
    rim, face, dark = METALS[place - 1]
    return (
        [
            plate(heater(1.04), 0, .14, rim, .035, 3, axis='y'),
            plate(heater(.82), -.06, .08, 'deep' if place < 4 else 'blue', .02, 2, axis='y'),
        ]
        + mark(place, .86, (0, -.12, .0), 'white' if place == 4 else face)
        + [move([star(.34, thick=.3, col='yellow')], (0, -.08, .52))[0]]
    )

def cup(place):
    rim, face, dark = METALS[place - 1]
    parts = [sweep(
        [(0, 0, z) for z in (-.56, -.54, -.42, -.40, -.34, -.30, -.16, -.10, .0, .16, .40, .44, .44, .20)],
        [.28, .30, .30, .20, .10, .07, .07, .18, .31, .38, .42, .43, .38, .30], ['brown']*3 + [rim]*9 + [dark], 40,
        axis=(0, 0, 1), caps=(2, 2),
    )]
    for s in (-1, 1):
        parts.append(tube(
            [(s*.36, 0, .36), (s*.56, 0, .38), (s*.58, 0, .18), (s*.45, 0, .02), (s*.26, 0, -.03)], .045, rim, 6, 12
        ))
    return parts + mark(place, .68, (.115, -.405, .20), 'white', .28)

def badge(rim, face, emblem='yellow', feathers=None, crown=None):
    """A hexagon with the bolt; higher ones grow wings and a crown."""
    six = lambda r: [(r*math.sin(a), r*math.cos(a)) for a in np.arange(6)*math.pi/3]
    parts = [
        plate(six(.50), 0, .16, rim, .04, 3, axis='y'),
        plate(six(.39), -.07, .08, face, .02, 2, axis='y'),
        plate(scaled(BOLT, .60), -.13, .07, emblem, .012, 2, axis='y'),
    ]
    if feathers:
        parts += move(wings(*feathers), (0, .14, .04), scale=.98)
    if crown:
        parts += [plate(
            [(-.20, 0), (-.26, .24), (-.11, .13), (0, .30), (.11, .13), (.26, .24), (.20, 0)], -.04, .10, crown, .015,
            2, axis='y',
        )]
        move([parts[-1]], (0, 0, .47))
    return parts

ROAD = [
    dict(rim='bronze_dk', face='bronze_lt', emblem='paper'),
    dict(rim='iron_dk', face='iron_lt', emblem='blue'),
    dict(rim='gold', face='gold_lt', emblem='redd'),
    dict(rim='gold', face='teal', feathers=('iron_lt', 'iron', 'white')),
    dict(rim='gold', face='blue', feathers=('gold_lt', 'gold', 'yellow')),
    dict(rim='gold', face='violet', feathers=('pink', 'violet', 'violet_lt'), crown='gold_lt'),
]

ICONS.clear()
for i, look in enumerate(ROAD):
    ICONS[f'road{i}'] = (lambda look=look: badge(**look), -14, 8, 0)
for period, shape in (('daily', medal), ('weekly', shield), ('monthly', cup)):
    for place in range(1, 5):
        ICONS[f'{period}{place}'] = (lambda shape=shape, place=place: shape(place), -16, 8, 0)

def save_medal(n):
    # those of the rankings fill a screen
    folder = os.path.join(ROOT, 'content', 'pictures', 'medals')
    os.makedirs(folder, exist_ok=True)
    p = os.path.join(folder, n + '.png')
    shot(p, 256 if n.startswith('road') else 560)
    small(p)

icons.save = save_medal
for n in (sys.argv[sys.argv.index('--')+1:] if '--' in sys.argv else []) or ICONS:
    one(n)
