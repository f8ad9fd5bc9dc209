"""Pictures on walls: flat shapes of the palette's colours."""
from layout import *

def mural(y, *shapes):
    """Flat shapes on both sides of a wall whose faces are y from its middle: (swatch, [(x, z)...]), each over the one before."""
    return [o for turn in (0, math.pi) for i, (color, corners) in enumerate(shapes) for o in move([make([(x, -y - .006*(i + 1), z) for x, z in corners], [tuple(range(len(corners)))], color, smooth=False)], rot=(0, 0, turn))]
def round_spot(x, z, r, n=10): return [(x + r*math.cos(a), z + r*math.sin(a)) for a in np.arange(n)*2*math.pi/n]
def skyline(w, z, heights): return [(-w/2, z), (w/2, z)] + [((.5 - i/(len(heights) - 1))*w, z + k) for i, k in enumerate(heights)]
