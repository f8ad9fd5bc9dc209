# makes models/items/wings.glb
"""A pair of wings for the back. Each side is a part of its own that turns round its root."""
from model import *

ROOT_AT = (.045, .030, .020)
LONG = [(84, .50), (64, .60), (45, .60), (26, .52), (6, .42), (-16, .30)]      # direction in degrees above the side, length
SHORT = [(68, .31), (36, .33), (4, .24)]

def feather(angle, length, depth, color, edge, tip=None):
    """A broad blade; neighbours overlap by about a quarter."""
    t = math.radians(angle); along, across = V(math.cos(t), math.sin(t)), V(-math.sin(t), math.cos(t)); start = V(.050, .010) - along*.02
    outline = lambda shape: [tuple(start + along*length*a + across*(.06 + length*.72)*w) for a, w in shape]
    P = [plate(outline([(0, -.07), (.50, -.25), (.87, -.17), (1, .02), (.60, .19), (0, .07)]), depth, .022, color, .007, 1, edge, axis='y')]
    return P + ([plate(outline([(.70, -.12), (.86, -.12), (.945, .015), (.83, .08), (.70, .08)]), depth, .032, tip, 0, axis='y')] if tip else [])

def wing(name, side):
    P = [o for k, f in enumerate(LONG) for o in feather(*f, .010*k, ('white', 'water_lt')[k % 2], 'white', 'team')]
    P += [o for k, f in enumerate(SHORT) for o in feather(*f, .070 + .004*k, 'cream', 'white')]
    P += [plate([(0, -.12), (.050, -.10), (.105, .02), (.115, .13), (.060, .16), (.015, .06)], .010, .052, 'brass', .010, 2, 'yellow', axis='y'), ball((.062, -.022, .035), (.020, .012, .028), 'cyan', 6, 4)]
    move(P, ROOT_AT, (0, 0, .30))
    if side < 0:
        for o in P: o.data.transform(Matrix.Scale(-1, 4, (1, 0, 0))); o.data.flip_normals()
    return held(P, name, -.25, .2, at=(side*ROOT_AT[0], *ROOT_AT[1:]))

reset(); save('models/items/wings', [wing('WingLeft', 1), wing('WingRight', -1)])
