# makes models/items/ring.glb
"""A ring for the middle finger: large for a finger, so that its stone is seen. The finger runs along y, the stone is on top."""
from model import *

def build():
    turn = [(math.cos(a), math.sin(a)) for a in np.linspace(math.pi/2, 2.5*math.pi, 17)]
    P = [sweep([(.030*x, 0, .030*z) for x, z in turn], [(.007, .015)] * len(turn), 'brass', 6, (0, 1, 0), 2.6, caps=(0, 0))]
    P.append(sweep([(0, 0, .030), (0, 0, .040), (0, 0, .044)], [.012, .023, .021], ['brass', 'yellow'], 8, caps=(0, 2)))
    P.append(facets([(.019, .042), (.022, .049), (.013, .060)], 8, ('cyan', 'water', 'water_lt')))
    return held(P, 'Ring', -.1, .0)

reset(); save('models/items/ring', [build()])
