"""What weapons of all grades share. The plain name is the ordinary look, grade 2; the others carry their number."""
from model import *
from paint import painted

def grip(color='char_dk', edge='char', thick=.048):
    return plate(
        [(-.030, .066), (.032, .066), (.054, -.078), (.042, -.092), (-.004, -.092), (-.014, -.078)], 0, thick, color,
        .010, 1, edge,
    )

def band(y, width, r, color, seg=10, **k):
    """A ring round a barrel."""
    return tube(
        [(y + width/2, r - .008), (y + width/2 - .004, r), (y - width/2 + .004, r), (y - width/2, r - .008)], color,
        seg, caps=(0, 0), **k,
    )

def both(build):
    return build(-1) + build(1)

def turned(parts, degrees, at=(0, 0, 0)):
    """The parts tilted round the way the weapon points."""
    move(parts, tuple(-V(*at)))
    return move(parts, at, (0, math.radians(degrees), 0))

def save_grades(kind, looks):
    """looks: for each grade what builds it, and the swatches that players may paint."""
    for grade, (build, *paint) in looks.items():
        reset()
        save(f'models/weapons/{kind}{"" if grade == 2 else grade}', painted(build(), *paint))
