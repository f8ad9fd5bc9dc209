# makes models/weapons/grenade.glb
# makes models/projectiles/grenade.glb
"""Grenade: a round green fruit of a thing with a fat lever. In the hand the pin is a part of its own."""
from model import *
from paint import painted

def body(c):
    x, y, z = c
    P = [ball(c, (.086, .086, .096), 'leaf', 14, 10), sweep([(x, y, z - .016), (x, y, z - .012), (x, y, z + .012), (x, y, z + .016)], [.084, .092, .092, .084], 'yellow', 14, caps=(0, 0))]
    for i in range(6): a = math.pi*i/3 + .5; P.append(box((x + .074*math.cos(a), y + .074*math.sin(a), z + .045), (.024, .034, .028), 'leaf_dk', .006, 1, 'leaf', rot=(0, -.55, a)))
    P.append(sweep([(x, y, z + h) for h in (.080, .084, .120, .126)], [.034, .040, .040, .032], 'steel', 10, caps=(0, 2)))
    P += move([plate([(.020, .118), (.020, .146), (-.050, .142), (-.104, .060), (-.108, .010), (-.090, .010), (-.084, .052), (-.042, .118)], 0, .042, 'orange', .007, 1, 'yellow')], c)
    return P

def pin(c): return [rod([(c[0] + .052 + .030*math.cos(t), c[1], c[2] + .030*math.sin(t)) for t in np.linspace(0, 2*math.pi, 11)], .007, 'brass', 6, up=(0, 1, 0))]

reset(); HAND = (0, -.020, .030)
save('models/weapons/grenade', painted([held(body(HAND), 'Grenade', -.06, .1)], 'leaf', 'leaf_dk') + [ held(pin(np.add(HAND, (0, 0, .104))), 'Pin', at=np.add(HAND, (.03, 0, .104)))])
reset()
save('models/projectiles/grenade', painted([held(body((0, 0, 0)), 'Grenade', -.09, .07)], 'leaf', 'leaf_dk'))
