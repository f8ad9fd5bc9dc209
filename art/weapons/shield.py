# makes models/weapons/shield.glb
"""Shield for the left fist and the hammer that goes with it for the right one."""
from model import *
from paint import painted

FOLDS, DEPTH = (0, .13, .30), (0, .012, .075)     # the face is flat between these lines, so that its layers keep their distance

def bend(o):
    """Bow a flat plate round the arm."""
    b = bmesh.new(); b.from_mesh(o.data)
    for x in (-FOLDS[1], 0, FOLDS[1]): bmesh.ops.bisect_plane(b, geom=b.verts[:] + b.edges[:] + b.faces[:], plane_co=(x, 0, 0), plane_no=(1, 0, 0))
    for v in b.verts: v.co.y += np.interp(abs(v.co.x), FOLDS, DEPTH)
    b.to_mesh(o.data); b.free(); return o

def shield():
    face = [(-.270, .300), (-.140, .330), (0, .372), (.140, .330), (.270, .300), (.285, .060), (.235, -.130), (.130, -.280), (0, -.372), (-.130, -.280), (-.235, -.130), (-.285, .060)]
    size = lambda k: [(x*k, z*k) for x, z in face]
    bolt = [(.085, .200), (-.120, -.020), (-.020, -.020), (-.080, -.210), (.120, .040), (.020, .040)]
    P = [plate(size(1), -.105, .052, 'brass', .016, 2, 'yellow', axis='y'), plate(size(.84), -.128, .034, 'mint', .012, 1, 'mint_lt', axis='y'), plate(size(.62), -.146, .020, 'mint_dk', .006, 1, 'mint', axis='y')]
    P.append(plate([(x*.92, z*.92) for x, z in bolt], -.166, .034, 'yellow', .008, 1, 'cream', axis='y'))
    for x, z in ((-.215, .235), (.215, .235), (-.225, .02), (.225, .02), (0, -.300), (0, .302)): P.append(ball((x, -.136, z), (.024, .020, .024), 'white', 6, 4))
    for o in P: bend(o)
    # the side the player sees: planks inside the rim, a strap across, a bar for the fist
    P += [bend(plate(size(.86), -.076, .030, 'wood', .010, 1, 'wood_lt', axis='y'))]
    P += [bend(box((0, -.058, z), (w, .022, .050), 'brown', .008, 1, 'tan')) for z, w in ((.180, .46), (-.140, .36))]
    P += [sweep([(0, 0, -.085), (0, 0, .085)], [.021, .021], 'char_dk', 8, (0, 1, 0)), rod([(0, -.066, -.095), (0, -.02, -.095), (0, 0, -.080)], .018, 'steel_dk'), rod([(0, -.066, .095), (0, -.02, .095), (0, 0, .080)], .018, 'steel_dk')]
    return P

def hammer():
    P = [sweep([(0, y, 0) for y in (.105, .100, -.250)], [.020, .026, .022], 'wood', 8, (0, 0, 1), axis=(0, -1, 0), caps=(2, 0)), sweep([(0, .060, 0), (0, -.055, 0)], [.030, .030], 'brown', 8, (0, 0, 1), axis=(0, -1, 0), caps=(2, 2))]
    P += [box((0, -.295, 0), (.105, .115, .180), 'steel', .022, 2, 'steel_lt'), box((0, -.295, .098), (.125, .135, .040), 'brass', .012, 1, 'yellow'), box((0, -.295, -.098), (.125, .135, .040), 'brass', .012, 1, 'yellow')]
    return P

reset()
S = painted([held(shield(), 'Shield', -.35, .3)], 'mint', 'mint_lt', 'mint_dk')
save('models/weapons/shield', S + [held(move(hammer(), rot=UPRIGHT), 'Stick', -.2, .3)])
