"""What players may paint on a weapon."""
from kit import *

def painted(objs, *swatches):
    """Everything in these swatches. The game knows it by its place in the swatch, right of the middle: the colour is
    the same there."""
    places = [((i % N + .5) / N, 1 - (i // N + .5) / N) for i in map(NAMES.index, swatches)]
    for o in objs:
        if o.type != 'MESH':
            continue
        for corner in o.data.uv_layers[0].data:
            if any(math.dist(corner.uv, p) < .1 / N for p in places):
                corner.uv[0] += .25 / N
    return objs
