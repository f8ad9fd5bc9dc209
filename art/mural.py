"""Pictures on walls: flat shapes of the palette's colours."""
from layout import *

def mural(y, *shapes):
    """Flat shapes on both sides of a wall whose faces are y from its middle: (swatch, [(x, z)...], ...), each over the
    one before."""
    return [
        o for turn in (0, math.pi) for i, (color, *outlines) in enumerate(shapes)
        for o in move(cut_out(-y - .006*(i + 1), color, *outlines), rot=(0, 0, turn))
    ]

def cut_out(y, color, *outlines):
    """Flat shapes of one colour that look along -y: [(x, z)...]."""
    heap = Heap()
    for corners in outlines:
        area = sum(a[0]*b[1] - b[0]*a[1] for a, b in zip(corners, corners[1:] + corners[:1]))
        heap.add([(x, y, z) for x, z in corners], [tuple(range(len(corners)))[::1 if area > 0 else -1]], color)
    return heap.done()

def placed(outline, x, z, size=1.0):
    return [(x + a*size, z + b*size) for a, b in outline]

def round_spot(x, z, r, n=10):
    return [(x + r*math.cos(a), z + r*math.sin(a)) for a in np.arange(n)*2*math.pi/n]

def skyline(w, z, heights):
    return [(-w/2, z), (w/2, z)] + [((.5 - i/(len(heights) - 1))*w, z + k) for i, k in enumerate(heights)]
