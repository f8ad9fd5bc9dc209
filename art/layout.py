"""What all maps share. A table beside each script holds the measured layout: boxes that are solid, and places.

The table speaks the game's language: metres, x right, y up, z forward, `width` along x, `depth` along z, `angle`
clockwise from above, y is the foot. The solid shapes are these boxes, and what is `firm` among the trimmings; what one
sees is dressed around them.
The ground carries its colours in its corners and takes its light from a picture, seen from straight above, so that
shadows are fine while the mesh stays coarse."""
import csv, subprocess
from types import SimpleNamespace
import scenery, surfaces
from scenery import *
from scenery import panel as bare_panel

HERE = os.path.join(os.path.dirname(os.path.abspath(__file__)), 'maps')
SOLID = {'house', 'wall', 'low', 'crate', 'boat', 'floor', 'limit'}
ROUND = {'round', 'tree', 'disc'}
PLACES = dict(
    spawn_a='Spawn_Blue', spawn_b='Spawn_Red', guard_a='Guard_Blue', guard_b='Guard_Red', patrol='Patrol',
    contention='Contention', flag_1='Occupy_1', flag_2='Occupy_2', flag_3='Occupy_3', flag_4='Occupy_4',
    back_1='Back_1', back_2='Back_2', back_3='Back_3', back_4='Back_4',
)

def read(name):
    """Rows of the table in Blender's space: a piece has its foot at `at` and is turned by `turn`."""
    out = []
    for r in csv.DictReader(open(os.path.join(HERE, name + '.csv'))):
        x, y, z, w, h, d, a = (float(r[k] or 0) for k in ('x', 'y', 'z', 'width', 'height', 'depth', 'angle'))
        out.append(SimpleNamespace(
            kind=r['kind'], name=r['name'], at=V(-x, -z, y), w=w, h=h, d=d, turn=math.pi - math.radians(a)
        ))
    return out

# ------------------------------------------------------------------ what is solid
def prism(outline, z0, z1, top=None):
    n = len(outline)
    verts = [(x, y, z0) for x, y in outline] + [(x, y, z1) for x, y in top or outline]
    return solid(make(
        verts, [tuple(range(n))[::-1], tuple(range(n, 2*n))] + [(i, (i+1) % n, n + (i+1) % n, n + i) for i in range(n)],
        'black', smooth=False,
    ))

def firm(o):
    """Solid, though it is in no table: for trimmings that stand where heroes walk."""
    o['firm'] = 1
    return o

def solid_trunk(path, radii):
    return firm(sweep(path, radii, 'black', 7, axis=(0, 0, 1), caps=(2, 2)))

def round_box(w, d, n=12, q=.5):
    """Outline of a box whose corners are broken off."""
    out = []
    for t in (2*math.pi*(i + .5)/n for i in range(n)):
        c, s = math.cos(t), math.sin(t)
        out.append((math.copysign(abs(c)**q, c)*w/2, math.copysign(abs(s)**q, s)*d/2))
    return out

def hull_rings(length, w, h, keel, blunt):
    """Outlines of a boat along x from the foot up, each with its height."""
    side = []
    for i in range(7):
        t = i/3 - 1
        side.append((t*length/2, (1 - abs(t)**3*(1 - blunt))*w/2))
    loop = side + [(x, -y) for x, y in side[::-1]]
    return [
        ([(x*.9, y*keel) for x, y in loop], 0), ([(x*.97, y*.92) for x, y in loop], h*.45), (loop, h*.72), (loop, h)
    ]

def solid_hull(piece):
    foot, keel, blunt = BOATS[piece.name]
    flip = piece.d > piece.w
    rings = hull_rings(max(piece.w, piece.d), min(piece.w, piece.d), piece.h - foot, keel, blunt)
    parts = [prism(a[::-1], foot + z0, foot + z1, b[::-1]) for (a, z0), (b, z1) in zip(rings, rings[1:])]
    if foot:
        parts.append(prism(rings[0][0][::-1], 0, foot))
    return move(parts, rot=(0, 0, math.pi/2 if flip else 0))

# foot of the hull, how wide its keel is, how blunt its ends
BOATS = {'rowing boat': (0, .62, .45), 'boat on trestles': (.45, .45, .4)}

def shape(piece):
    """The solid shapes of a row; none for places and water."""
    w, d, h = piece.w/2, piece.d/2, piece.h
    if piece.kind == 'hull':
        return move(solid_hull(piece), piece.at, (0, 0, piece.turn))
    if piece.kind == 'boulder':
        rings = [(round_box(piece.w*k, piece.d*k, q=.75), h*z) for k, z in ((1, 0), (.98, .6), (.84, .82), (.45, 1))]
        return move([prism(a, y, z, b) for (a, y), (b, z) in zip(rings, rings[1:])], piece.at, (0, 0, piece.turn))
    if piece.kind in SOLID:
        o = prism([(-w, -d), (w, -d), (w, d), (-w, d)], 0, h)
    elif piece.kind == 'rock':
        o = prism(round_box(piece.w*1.08, piece.d*1.08), 0, h, round_box(piece.w, piece.d))
    elif piece.kind in ROUND:
        n = 8 if w < 2 else 16 if w < 9 else 40
        o = prism([(w*math.cos(a), w*math.sin(a)) for a in (2*math.pi*(i + .5)/n for i in range(n))], 0, h)
    elif piece.kind == 'ramp':
        o = solid(make(
            [(-w, -d, 0), (w, -d, 0), (w, d, 0), (-w, d, 0), (w, d, h), (-w, d, h)],
            [(0, 3, 2, 1), (0, 1, 4, 5), (1, 2, 4), (0, 5, 3), (2, 3, 5, 4)],
            'black', smooth=False,
        ))
    elif piece.kind == 'gable':
        o = solid(make(
            [(-w, -d, 0), (w, -d, 0), (w, d, 0), (-w, d, 0), (-w, 0, h), (w, 0, h)],
            [(0, 3, 2, 1), (0, 1, 5, 4), (2, 3, 4, 5), (1, 2, 5), (3, 0, 4)],
            'black', smooth=False,
        ))
    else:
        return []
    return move([o], piece.at, (0, 0, piece.turn))

def markers(rows):
    """Places by their kind, numbered where there are several. They look where a player should."""
    out, count = [], {}
    for piece in rows:
        if piece.kind not in PLACES:
            continue
        name = PLACES[piece.kind]
        count[name] = count.get(name, 0) + 1
        if piece.kind.split('_')[0] in ('spawn', 'guard', 'patrol', 'back'):
            name = f'{name}_{count[name]}'
        out.append(marker(name, piece.at, (-math.sin(piece.turn), math.cos(piece.turn), 0)))
    return out

def dress(rows, how):
    """Builds what one sees of each row by its name: how = {name: function(piece) -> parts around the origin}. Solid
    shapes of the parts do not count."""
    out = []
    for piece in rows:
        if piece.name in how:
            for o in [o for o in how[piece.name](piece) if o]:
                if 'solid' in o or 'firm' in o:
                    bpy.data.objects.remove(o)
                else:
                    out += move([footless(o)], piece.at, (0, 0, piece.turn))
    return out

def footless(obj):
    """Without what lies on the ground."""
    bm = bmesh.new()
    bm.from_mesh(obj.data)
    bmesh.ops.delete(
        bm, geom=[f for f in bm.faces if f.normal.z < -.95 and f.calc_center_median().z < .04], context='FACES'
    )
    bm.to_mesh(obj.data)
    bm.free()
    return obj

def centred(parts, length):
    return move(parts, (-length/2, 0, 0))

# ------------------------------------------------------------------ more pieces
class Heap(Heap):
    """Also takes thin things with a face on each side: these need corners of their own, or Blender mixes up all
    normals."""

    def add(self, verts, faces, colors):
        verts, out, known = list(verts), [], set()
        for f in faces:
            if (key := frozenset(f)) in known:
                f = tuple(range(len(verts), len(verts) + len(f)))
                verts += [verts[i] for i in faces[len(out)]]
            known.add(key)
            out.append(f)
        super().add(verts, out, colors)

def panel(length, height, y, cell=1.2, color='wall', z=0):
    """Plaster, if its colour is one of plaster."""
    o = bare_panel(length, height, y, cell, color, z)
    return wearing([o], 'plaster' if color in PLASTER else 'rock')[0] if color in PLASTER + ('stone', 'stone_dk') else o

def of_rock(piece):
    def made(*a, **k):
        return wearing(piece(*a, **k), 'rock')
    return made

row, post, ring_of = of_rock(scenery.row), of_rock(scenery.post), of_rock(scenery.ring_of)
# what is built from them there takes it, too
scenery.panel, scenery.row, scenery.post, scenery.ring_of = panel, row, post, ring_of

def plain_wall(p, **k):
    """Plaster wall that fills its box."""
    flip = p.d > p.w
    length, t = (p.d, p.w) if flip else (p.w, p.d)
    n = length - t - .1
    parts = centred(wall(0, 0, n, 0, p.h - .16, t - .08, **{**k, 'bricks': 0}), n)
    return move(parts, rot=(0, 0, math.pi/2 if flip else 0))

def disc(r, n, wave=0, seed=0):
    """Outline of a round place; its edge may be wavy."""
    out = []
    for a in np.arange(n)*2*math.pi/n:
        far = r + wave*math.sin(a*5 + seed) + wave*.6*math.sin(a*9 + 2*seed)
        out.append((far*math.cos(a), far*math.sin(a)))
    return out

def band(inner, outer, z0, z1, color):
    n = len(inner)
    return make(
        [(*p, z0) for p in inner] + [(*p, z1) for p in outer],
        [(i, n + i, n + (i+1) % n, (i+1) % n) for i in range(n)],
        color, smooth=False,
    )

def land(z, *rings):
    """Ground that goes on beyond the map: rings = [(radius, swatch of what lies inside)...] from the inside out."""
    return [band(disc(a, 28), disc(b, 28), z, z, color) for (a, _), (b, color) in zip(rings, rings[1:])]

def bricks(length, z0, z1, y, colors=('wall_dk', 'cream_dk', 'path_dk')):
    """Where the plaster has come off: small groups of bricks."""
    parts = []
    for _ in range(max(1, round(length/1.5))):
        x, z = some(-length/2 + .3, length/2 - .3), some(z0, z1 - .3)
        for i, (a, b) in enumerate(((0, 0), (.46, 0), (.22, .2))[:rnd.randint(1, 3)]):
            parts += fronts([(x + a, z + b, some(.34, .42), .16)], colors[i % 3], y)
    return parts

def shingle(heap, at, normal, down, size, color):
    """A leaf of two triangles, folded along its middle; cheaper than Heap.leaf()."""
    down = down/np.linalg.norm(down)
    side = np.cross(normal, down)*size*.46
    root, tip = at + normal*.03, at + down*size + normal*size*.16
    mid = at + down*size*.46
    q = [root, mid - side + normal*.02, tip, mid + side + normal*.02]
    f = [(0, 1, 2), (0, 2, 3)]
    heap.add(q, f if np.dot(np.cross(q[1] - q[0], q[2] - q[0]), normal) > 0 else [g[::-1] for g in f], color)

PLASTER = ('wall', 'wall_dk', 'cream', 'cream_dk', 'white', 'sand', 'wrap', 'sea_lt')

def wearing(objs, skin):
    """These wear a picture that goes on and on in place of plain colours: pictures/surfaces/SKIN.jpg"""
    for o in objs:
        o['skin'] = skin
    return objs

WOOD = ('wood', 'wood_lt', 'wood_dk')

def carpentry(objs):
    """All that is of wood wears its picture. Each swatch gets corners of its own, since these hold its colour."""
    out = []
    for o in objs:
        swatches = [m.name for m in o.data.materials]
        used = {swatches[p.material_index] for p in o.data.polygons}
        wood = used & set(WOOD)
        if 'skin' in o or not wood or (o.modifiers and wood != used):
            out.append(o)
            continue
        if len(used) == 1 or o.modifiers:
            out += wearing([o], 'wood')
            continue
        for kept in [{w} for w in wood] + [used - wood]*(wood != used):
            q = o.copy()
            q.data = o.data.copy()
            bpy.context.collection.objects.link(q)
            bm = bmesh.new()
            bm.from_mesh(q.data)
            bmesh.ops.delete(bm, geom=[f for f in bm.faces if swatches[f.material_index] not in kept], context='FACES')
            bm.to_mesh(q.data)
            bm.free()
            out += wearing([q], 'wood') if kept <= wood else [q]
        bpy.data.objects.remove(o)
    return out

def cushion(length, thick, h, color='leaf', r=.24, cell=1.0, lump=.06):
    """Soft block without an underside that fills its box: round edges, gently uneven sides."""
    def cuts(a, b, n):
        return [a, a + r] + [a + r + (b - a - 2*r)*i/n for i in range(1, n)] + [b - r, b]
    X, Y, Z = (
        cuts(-length/2, length/2, max(1, round((length - 2*r)/cell))),
        cuts(-thick/2, thick/2, max(1, round((thick - 2*r)/cell))),
        cuts(-r, h, max(1, round(h/cell/1.4)))[1:],
    )
    verts, faces, known = [], [], {}
    inner, seed = V(length/2 - r, thick/2 - r, h - r), some(0, 9)
    def vertex(x, y, z):
        if (x, y, z) not in known:
            p = V(x, y, z)
            c = V(np.clip(x, -inner[0], inner[0]), np.clip(y, -inner[1], inner[1]), min(z, inner[2]))
            n = (p - c)/np.linalg.norm(p - c)
            wave = math.sin(2.3*x + 1.1*z + seed)*math.sin(1.9*z + 2.1*y + 1.7*x + seed)
            known[x, y, z] = len(verts)
            verts.append(c + n*(r + lump*wave) if z > 0 else c + n*r*.8)
        return known[x, y, z]
    def sheet(A, B, at, flip):
        for a0, a1 in zip(A, A[1:]):
            for b0, b1 in zip(B, B[1:]):
                f = [vertex(*at(*q)) for q in ((a0, b0), (a1, b0), (a1, b1), (a0, b1))]
                faces.append(f[::-1] if flip else f)
    for s in (-1, 1):
        sheet(X, Z, lambda a, b: (a, s*thick/2, b), s > 0)
        sheet(Y, Z, lambda a, b: (s*length/2, a, b), s < 0)
    sheet(X, Y, lambda a, b: (a, b, h), False)
    return make(verts, faces, color)

class Leaves:
    """Single leaves that wear the free leaf of the picture; their corners say where on it."""

    def __init__(self):
        self.vs, self.fs, self.at = [], [], []

    def add(self, at, normal, down, size):
        normal, down = normal/np.linalg.norm(normal), down/np.linalg.norm(down)
        side = np.cross(normal, down)*size*.40
        mid = at + down*size*.42 + normal*size*.05
        b = len(self.vs)
        self.vs += [at, mid - side, at + down*size + normal*size*.12, mid + side]
        self.at += [dict(leaf=1, u=.5), dict(leaf=1, v=.42), dict(leaf=1, u=.5, v=1), dict(leaf=1, u=1, v=.42)]
        f = [(b, b+1, b+2), (b, b+2, b+3)]
        self.fs += (
            f if np.dot(np.cross(self.vs[b+1] - self.vs[b], self.vs[b+2] - self.vs[b]), normal) > 0
            else [g[::-1] for g in f]
        )

    def done(self):
        return wearing([make(self.vs, self.fs, 'leaf', self.at)], 'leaves') if self.fs else []

def tall_hedge(piece):
    """Clipped hedge that fills its box: a soft block that wears leaves; single ones break its outline along the
    edges."""
    flip = piece.d > piece.w
    length, thick = (piece.d, piece.w) if flip else (piece.w, piece.d)
    leaves = Leaves()
    h = piece.h - .04
    parts = wearing([cushion(length, thick, h)], 'leaves')
    for s in (-1, 1):
        for i in range(n := round(length/.8)):
            leaves.add(
                V((i + some(.1, .9))*length/n - length/2, s*(thick/2 - .12), h - .04),
                V(0, s*.7, .7),
                V(some(-.7, .7), s*.8, some(-.5, .4)),
                some(.24, .34),
            )
    return move(parts + leaves.done(), rot=(0, 0, math.pi/2 if flip else 0))

def garland(a, b, sag=.9, colors=('orange', 'cream', 'purple', 'yellow'), every=.62, size=.34):
    """Little flags on a cord."""
    a, b = V(*a), V(*b)
    length = np.linalg.norm(b - a)
    n = max(3, round(length/every))
    at = lambda t: a + (b - a)*t - V(0, 0, 4*sag*t*(1 - t))
    heap = Heap()
    side = np.cross((b - a)/length, V(0, 0, 1))
    for i in range(n):
        p, q = at((i + .12)/n), at((i + .88)/n)
        tip = (p + q)/2 - V(0, 0, size) + side*some(-.08, .08)
        heap.add([p, q, tip, tip], [(0, 1, 2), (0, 2, 1)], colors[i % len(colors)])
    cord = [at(t) for t in np.linspace(0, 1, max(5, n//3))]
    for p, q in zip(cord, cord[1:]):
        heap.add([p, q, q + V(0, 0, .035), p + V(0, 0, .035)], [(0, 1, 2, 3), (3, 2, 1, 0)], 'wood_dk')
    return heap.done()

def awning(w, d, z, drop, colors, stripe=.55):
    """Striped cloth that slopes towards -y, with a scalloped edge."""
    n = max(2, round(w/stripe))
    heap = Heap()
    for i in range(n):
        x0, x1 = -w/2 + w*i/n, -w/2 + w*(i+1)/n
        c = colors[i % len(colors)]
        f = z - drop
        heap.add([(x0, 0, z), (x1, 0, z), (x1, -d, f), (x0, -d, f)], [(0, 3, 2, 1), (0, 1, 2, 3)], c)
        heap.add(
            [(x0, -d, f), (x1, -d, f), (x1, -d, f - .20), ((x0 + x1)/2, -d, f - .30), (x0, -d, f - .20)],
            [(0, 4, 3, 2, 1), (0, 1, 2, 3, 4)], c,
        )
    return heap.done()

def pot(x, y, s=1.0, color='orange'):
    heap = Heap()
    parts = [
        sweep(
            [(0, 0, 0), (0, 0, .36), (0, 0, .45)], [.20, .33, .35], ['roof', 'roof_lt'], 7, axis=(0, 0, 1), caps=(0, 2)
        ),
        ball((0, 0, .62), (.35, .35, .28), 'leaf', 6, 4),
        solid_trunk([(0, 0, 0), (0, 0, .88)], [.33, .33]),
    ]
    for i in range(6):
        # one blossom
        a = i*1.05 + .5
        out = V(math.cos(a), math.sin(a), .2)
        heap.leaf(out*.05 + V(0, 0, .89), V(0, 0, 1), out, .26, color)
    return move(parts + heap.done(), (x, y, 0), (0, 0, x*3 + y), s)

def chest(w, d, h, lid='orange', planks=('wood', 'wood_dk')):
    """Crate with a thick frame."""
    a, b = planks
    t = min(w, d, h)*.14
    parts = [box((0, 0, h/2), (w - .1, d - .1, h - .06), a, 0), box((0, 0, h - .02), (w*.5, d*.5, .05), lid, 0)]
    parts += [box((x*(w - t)/2, y*(d - t)/2, h/2), (t, t, h), b, 0) for x in (-1, 1) for y in (-1, 1)]
    for z in (t/2 + .01, h - t/2 - .01):
        parts += (
            [box((0, s*(d - t)/2, z), (w - 2*t, t, t), b, 0, top='wood_lt') for s in (-1, 1)]
            + [box((s*(w - t)/2, 0, z), (t, d - 2*t, t), b, 0, top='wood_lt') for s in (-1, 1)]
        )
    return parts

def keg(w, h, color='team'):
    r = w/2.05
    return [sweep(
        [(0, 0, z*h) for z in (0, .27, .28, .37, .66, .75, 1, .97)],
        [r*k for k in (.86, .97, 1, 1, 1, 1, .88, .74)],
        [color, 'cream', 'cream', color, 'cream', color, 'steel_dk'], 9, axis=(0, 0, 1), caps=(0, 2),
    )]

def fronts(rects, color, y=-.05):
    """Flat bars that lie on a wall and look along -y: (x, z, width, height) around their middles."""
    heap = Heap()
    for x, z, w, h in rects:
        heap.add(
            [(x - w/2, y, z - h/2), (x + w/2, y, z - h/2), (x + w/2, y, z + h/2), (x - w/2, y, z + h/2)],
            [(0, 1, 2, 3)], color,
        )
    return heap.done()

def window_of(w=.8, h=1.0, shutters='team', frame='wood_dk', pane='slate'):
    """Looks along -y, with its sill at 0."""
    parts = (
        fronts([(0, h/2, w + .16, h + .16)], frame, -.02) + fronts([(0, h/2, w, h)], pane, -.045)
        + fronts([(0, h/2, .06, h), (0, h*.55, w, .06)], frame, -.06)
        + [box((0, -.07, -.10), (w + .3, .18, .09), 'stone_lt', 0)]
    )
    if shutters:
        parts += [box((s*(w*.75 + .08), -.05, h/2), (w*.48, .07, h + .08), shutters, 0) for s in (-1, 1)]
    return parts

def door(w=1.0, h=1.9, color='team', frame='stone_lt'):
    return [
        box((0, -.03, h/2), (w + .3, .12, h + .15), frame, 0),
        box((0, -.08, h/2 - .02), (w, .08, h - .04), color, 0),
        ball((w*.32, -.14, h*.48), .05, 'brass', 5, 3),
    ]

def facade(w, d, h, sides, cell=2.2, color='wall'):
    """Walls of a house without a roof; sides = {0 front (-y), 1 right, 2 back, 3 left: parts around the middle of that
    wall's foot}."""
    parts = []
    for k in range(4):
        length, far = (w, d) if k % 2 == 0 else (d, w)
        wall_ = centred([panel(length, h, 0, cell, color)], length) + list(sides.get(k, []))
        parts += move(move(wall_, (0, -far/2, 0)), rot=(0, 0, k*math.pi/2))
    return parts

def flat_roof(w, d, h, top='path', edge='stone_lt', lip=.14):
    """Exactly as high as its box; a thin edge sticks out."""
    return [box((0, 0, h - .09), (w + lip, d + lip, .18), edge, .03, 1, top=top)]

def tiled_roof(w, d, h, colors=('roof', 'roof_dk', 'roof_lt'), bands=4, over=.35, gable='wall', ends=.25, skin='tiles'):
    """Two slopes with an underside; the ridge runs along x, as high as its box. Colours: tiles, shade below them,
    boards at the edge. A fourth one is for the eaves."""
    slopes, boards = Heap(), Heap()
    a, b, c, *edge = colors
    x = w/2 + ends
    k = 1 + over*2/d
    n = max(1, round(w/4))
    rows = 2 if d > 3 else 1
    thick = .16
    across = np.linspace(-x, x, n + 1)
    for s in (-1, 1):
        at = lambda t, drop=0: [(q, s*d/2*k*t, h*(1 - k*t) + .05 - drop) for q in across]
        low = at(1)
        m = n + 1
        slopes.add(
            [v for r in range(rows + 1) for v in at(r/rows)],
            [(r*m + i, (r+1)*m + i, (r+1)*m + i + 1, r*m + i + 1)[::-s] for r in range(rows) for i in range(n)],
            a,
        )
        e, u, r = low, at(1, thick), at(0, thick)
        boards.add([e[0], e[-1], u[-1], u[0]], [(0, 1, 2, 3)[::s]], edge[0] if edge else c)
        boards.add([u[0], u[-1], r[-1], r[0]], [(0, 1, 2, 3)[::s]], b)
        for q in (-1, 1):
            board = [
                V(q*(x + .03), s*d/2*k*t, h*(1 - k*t) + z) for t, z in ((0, .09), (1.02, .09), (1.02, -.16), (0, -.20))
            ]
            boards.add(board + [p - V(q*.12, 0, 0) for p in board], [(0, 1, 2, 3)[::-s*q], (0, 4, 5, 1)[::-s*q]], c)
    boards.add(
        [
            (-x, 0, h + .17), (x, 0, h + .17), (-x, .18, h + .01), (x, .18, h + .01), (-x, -.18, h + .01),
            (x, -.18, h + .01),
        ],
        [(2, 0, 1, 3), (4, 5, 1, 0), (2, 4, 0), (3, 1, 5)],
        c,
    )
    gables = Heap()
    for s in (-1, 1):
        gables.add(
            [(s*(w/2 + .012), y, z) for y, z in ((-d/2, -.14), (d/2, -.14), (d/2, 0), (0, h - .05), (-d/2, 0))],
            [(0, 1, 2, 3, 4)[::s]], gable,
        )
    return (
        (wearing(slopes.done(), skin) if skin else slopes.done()) + boards.done()
        + (wearing(gables.done(), 'plaster') if gable in PLASTER else gables.done())
    )

def hull(length, w, h, colors=('team', 'white', 'wood_dk'), keel=.7, deck='wood', blunt=.35):
    """Boat along x that fills its box: side planks, a stripe and a flat top. keel = width at the foot."""
    heap = Heap()
    a, b, c = colors
    rings = hull_rings(length, w, h, keel, blunt)
    m = len(rings[0][0])
    verts = [(x, y, z) for ring, z in rings for x, y in ring]
    for k, color in enumerate((a, a, b)):
        heap.add(verts if k == 0 else [], [], a)
        base = len(heap.vs) - len(verts)
        heap.fs += [
            (base + k*m + i, base + k*m + (i+1) % m, base + (k+1)*m + (i+1) % m, base + (k+1)*m + i)[::-1]
            for i in range(m)
        ]
        heap.colors += [color]*m
    heap.fs.append(tuple(base + 3*m + i for i in range(m))[::-1])
    heap.colors.append(deck)
    return heap.done()

def planks(w, d, z, color=('wood', 'wood_lt'), size=.5, thick=.08, under=None):
    """Level boards side by side along x; each runs along y."""
    n = max(1, round(w/size))
    s = w/n
    return [box((-w/2 + (i + .5)*s, 0, z - thick/2), (s - .05, d, thick), color[i % 2], 0) for i in range(n)]

def town_house(w, d, h, roof_h, colors, walls='wall', trim='wood_dk', rows=1):
    """House behind the edge of a map: its front looks along -y, nothing of it is below the wall in front."""
    parts = (
        wearing([box((0, 0, h/2), (w, d, h), walls, 0)], 'plaster')
        + move(tiled_roof(w, d, roof_h, colors, 3, .4, walls, .3), (0, 0, h))
    )
    windows = [(x, h - 1.2 - 1.9*k) for k in range(rows) for x in (-w/4, w/4)]
    y = -d/2
    return (
        parts
        + fronts(
            [(x*w/2, h/2, .18, h) for x in (-.94, 0, .94)] + [(0, h - .1, w, .2)]
            + [(x, z, .86, 1.1) for x, z in windows],
            trim, y - .03,
        )
        + fronts([(x, z, .66, .9) for x, z in windows], 'honey_lt', y - .06)
    )

def ivy(x0, x1, z, n, blossoms=(), rich=.3):
    """A mat of leaves that hangs from z down a wall, about as long as n leaves; blossoms sit on it. It lies on y = 0
    and looks along -y."""
    leaves, flowers = Leaves(), Heap()
    k = max(3, round((x1 - x0)/.42))
    at = [x0 + (x1 - x0)*i/k for i in range(k + 1)]
    full = [1 - .75*abs(2*i/k - 1)**2 for i in range(k + 1)]
    long = [f*some(.6, 1.1)*n*.5/sum(full) + .12 for f in full]
    rows = 3
    deep = lambda i, t: -.03 - .13*math.sin(math.pi*min(1, max(0, i/k)))**.6*(1 - t*t)*(t > 0 or .5)
    mat_ = make(
        [(at[i], deep(i, t), z + .03 - long[i]*t) for i in range(k + 1) for t in (0, .22, .62, 1)],
        [(i*4 + j + 1, i*4 + j + 5, i*4 + j + 4, i*4 + j) for i in range(k) for j in range(rows)],
        'leaf',
    )
    for i in range(k):
        for s in (some(.2, .7),):
            low = long[i]*(1 - s) + long[i+1]*s
            leaves.add(
                V(at[i] + (at[i+1] - at[i])*s, -.05, z + some(.08, .16) - low), V(0, -1, 0), V(some(-.4, .4), 0, -1),
                some(.28, .38),
            )
    for i, s in ((0, -1), (k, 1)):
        for t in (.3,):
            leaves.add(V(at[i] - s*.06, -.05, z - long[i]*t), V(0, -1, 0), V(s*.7, 0, -.8), some(.22, .3))
    for _ in range(round(n*rich) if blossoms else 0):      # five petals round a bright middle
        i, t = rnd.uniform(.3, k - .3), rnd.uniform(.05, .95)
        j = int(i)
        low = long[j] + (long[j+1] - long[j])*(i - j)
        p = V(x0 + (x1 - x0)*i/k, deep(i, t) - .04, z - low*t)
        r = some(.07, .10)
        a = some(0, 1)
        at_ = lambda q: p + V(r*math.cos(a + q), -.02, r*math.sin(a + q))
        flowers.add(
            [v for q in range(5) for v in (at_(q*1.2566 - .5), at_(q*1.2566 + .5))] + [p + V(0, -.03, 0)],
            [(2*q, 2*q + 1, 10) for q in range(5)],
            rnd.choice(blossoms),
        )
    return wearing([mat_], 'leaves') + leaves.done() + flowers.done()

def far_hills(*list_):
    """Their lowest ring lies just under the ground or the sea, so that none of them floats."""
    return [
        ball((x, y, -1 - .4*h), (r, r*.7, 1.3*h), color, 11, 5, cut=lambda p, h=h: p[2] < -1 - .3*h)
        for x, y, r, h, color in list_
    ]

def cloud(x, y, z, s):
    return [
        ball((x + a*s, y + b*s, z + c*s), (r*s, r*s*.8, r*s*.62), 'cloud', 8, 5)
        for a, b, c, r in ((0, 0, 0, 1), (1.05, .1, -.12, .72), (-1.0, .1, -.14, .76))
    ]

def grass(x, y, s=1.0, colors=('grass_lt', 'grass_dk', 'leaf')):
    """Five blades in one tuft."""
    heap = Heap()
    for i in range(5):
        a = i*1.257 + some(-.4, .4)
        d = V(math.cos(a), math.sin(a), 0)
        b = V(x, y, -.02) + d*.05*s
        w = np.cross(d, V(0, 0, 1))*.05*s
        tip = b + d*some(.10, .22)*s + V(0, 0, some(.26, .44)*s)
        heap.add([b - w, b + w, tip], [(0, 1, 2), (0, 2, 1)], rnd.choice(colors))
    return heap.done()

def bloom(x, y, color, s=1.0):
    """A few flowers on stalks."""
    heap = Heap()
    for i in range(3):
        p = V(x + some(-.22, .22), y + some(-.22, .22), some(.2, .34)*s)
        heap.add([p*V(1, 1, 0) + V(-.015, 0, 0), p*V(1, 1, 0) + V(.015, 0, 0), p], [(0, 1, 2), (0, 2, 1)], 'leaf_dk')
        heap.add(
            [
                p + V(.09*s*math.cos(t), .09*s*math.sin(t), .02*(k % 2))
                for k, t in enumerate(np.linspace(0, 2*math.pi, 7)[:6])
            ] + [p + V(0, 0, .05)],
            [(k, (k+1) % 6, 6) for k in range(6)],
            [color]*6,
        )
    return heap.done()

def light_crown(foliage, c, r, seed, seg=7, leaves=(2, 3, 3)):
    """Ball that wears leaves; single ones break its outline."""
    rng = random.Random(seed)
    for lat, num in zip((52, 22, -6), leaves):
        for i in range(num):
            t, a = (i + rng.uniform(-.3, .3))*2*math.pi/num + lat, math.radians(lat + rng.uniform(-9, 9))
            n = V(math.cos(a)*math.cos(t), math.cos(a)*math.sin(t), math.sin(a))
            d = np.cross(n, V(-math.sin(t), math.cos(t), 0))
            d = d if d[2] < 0 else -d
            foliage.add(
                V(*c) + n*r*V(1, 1, .8)*.97, n + V(0, 0, .3),
                d + n*.3 + V(-math.sin(t), math.cos(t), 0)*rng.uniform(-.4, .4),
                rng.uniform(.34, .5)*(r if r < 1.5 else 1.5),
            )
    return wearing(
        [ball(
            c, (r, r, r*.82), 'leaf', seg, seg//2 + (seg > 9),
            fn=lambda v: v*V(1, 1, .72 if v[2] < 0 else 1)*(1 + .05*math.sin(5*v[0] + seed)*math.cos(4*v[1] + 3*v[2])),
        )],
        'leaves',
    )[0]

def light_tree(s=1.0, seed=1, seg=7, leaves=(2, 3, 3)):
    foliage = Leaves()
    parts = [sweep(
        [(0, 0, -.1), (.02, 0, .25), (.10, .02, .9), (.08, 0, 2.3)], [.42, .28, .22, .15], ['bark_dk', 'bark', 'bark'],
        6, (0, 1, 0), caps=(0, 0),
    )]
    for k, (at, r) in enumerate((
        ((0, .05, 2.85), 1.14), ((.85, -.25, 2.4), .76), ((-.72, -.35, 2.45), .80), ((-.05, .80, 2.5), .78),
        ((.18, -.05, 3.5), .80),
    )):
        parts.append(light_crown(foliage, V(*at)*s, r*s, seed*7 + k, seg, leaves))
    return move(move(parts[:1], scale=s) + parts[1:] + foliage.done(), rot=(0, 0, seed*1.7))

def petal_crown(heap, c, r, color, seed, petals=(3, 5, 5)):
    """Ball of petals for small trees in bloom."""
    rng = random.Random(seed)
    for lat, num in zip((56, 24, -6), petals):
        for i in range(num):
            t, a = (i + rng.uniform(-.2, .2))*2*math.pi/num + lat, math.radians(lat)
            n = V(math.cos(a)*math.cos(t), math.cos(a)*math.sin(t), math.sin(a))
            d = np.cross(n, V(-math.sin(t), math.cos(t), 0))
            shingle(heap, V(*c) + n*r*V(1, 1, .8), n, d if d[2] < 0 else -d, r*rng.uniform(.6, .8), color)
    return ball(c, (r, r, r*.82), color, 8, 5, fn=lambda v: v*V(1, 1, .72 if v[2] < 0 else 1))

def distant_tree(x, y, s, seed=1, colors=('leaf', 'leaf_dk')):
    """Only its top is ever seen, above the wall."""
    rng = random.Random(seed)
    return move(
        [
            wearing(
                [ball((rng.uniform(-.5, .5) + a, b, 3.3 + c), (r, r, r*.85), colors[k % len(colors)], 7, 4)], 'leaves'
            )[0] for k, (a, b, c, r) in enumerate(((0, 0, 0, 1.5), (.9, .3, -.5, 1.0), (-.8, -.2, .6, 1.0)))
        ],
        (x, y, 0), (0, 0, seed), s,
    )

def rim(piece, h, color='wall', cap=('stone', 'stone_lt'), every=10, green=True):
    """Wall round the map, seen from inside only: the side along -y."""
    length, t = max(piece.w, piece.d), min(piece.w, piece.d)
    parts = (
        [panel(length, h, -t/2, 3, color)] + row(length, t + .16, h - .04, .26, 7, cap[:1], cap[-1])
        + row(length, t + .12, 0, .5, 6.5, ('stone', 'stone_dk'))
    )
    n = round(length/every)
    parts += [o for i in range(n) for o in post(length*(i + .5)/n, 0, h + .1, t + .3)]
    parts += (
        [
            o for i in range(n)
            for o in move(ivy(length*(i + .5)/n + .8, length*(i + .5)/n + some(2.6, 4), h + .1, 18), (0, -t/2, 0))
        ]
        if green else []
    )
    parts = move(centred(parts, length), (0, 0, 0))
    inwards = V(-piece.at[0], -piece.at[1])
    turn = 0 if piece.w >= piece.d else math.pi/2
    a = turn + piece.turn
    return move(parts, rot=(0, 0, turn if np.dot(V(math.sin(a), -math.cos(a)), inwards) > 0 else turn + math.pi))


# ------------------------------------------------------------------ the ground and its light
def flat(polygons, z, color):
    """Level polygons [(x, y)...] in one mesh; color: a swatch or one for each."""
    verts, faces = [], []
    for q in polygons:
        faces.append(tuple(range(len(verts), len(verts) + len(q))))
        verts += [(*p, z) for p in q]
    return make(verts, faces, color, smooth=False) if faces else None

def slabs(x0, y0, x1, y1, keep, z=.03, size=(.8, 1.6), depth=(.7, 1.1), colors=('path', 'path', 'path_dk'), gap=.05):
    """Rows of stones as a mason lays them, where keep(x, y) holds for the middle. They fill the rectangle and never
    leave it: what lies beside them would flicker."""
    outlines, swatches, y = [], [], y0
    while y < y1:
        top = y + some(*depth)
        top = y1 if y1 - top < depth[0]/2 else top
        x, left = x0 + some(-1, 0), x0
        while left < x1:
            x += some(*size)
            right = x1 if x1 - x < size[0]/2 else x
            if right - left < size[0]/2:
                continue
            if keep((left + right)/2, (y + top)/2):
                j = lambda: some(-.025, .025)
                a, b, c, d = left + gap/2, y + gap/2, right - gap/2, top - gap/2
                outlines.append([(a + j(), b + j()), (c + j(), b + j()), (c + j(), d + j()), (a + j(), d + j())])
                swatches.append(rnd.choice(colors))
            left = right
        y = top
    return flat(outlines, z, swatches)

def ring_stone(r0, r1, i, n, gap):
    """Outline of one of the n stones that lie in a ring."""
    at = lambda r, t, s: (r*math.cos(2*math.pi*t/n + s*gap/r), r*math.sin(2*math.pi*t/n + s*gap/r))
    mid = i + .5
    return [at(r0, i, 1), at(r1, i, 1), at(r1, mid, 0), at(r1, i + 1, -1), at(r0, i + 1, -1), at(r0, mid, 0)]

def area(f, x0, y0, x1, y1, step, z, color, lip=None, drop=.12):
    """Ground where f(x, y) > 0, with an exact edge; flat parts are joined to few large triangles."""
    n = math.ceil(max(x1 - x0, y1 - y0)/step)
    obj = carve(
        lambda x, y: min(f(x, y), x - x0 + 1e-3, x1 - x + 1e-3, y - y0 + 1e-3, y1 - y + 1e-3), x0 - step/2, y0 - step/2,
        n + 1, step, color, lip, drop,
    )
    bm = bmesh.new()
    bm.from_mesh(obj.data)
    bmesh.ops.dissolve_limit(bm, angle_limit=.01, verts=bm.verts, edges=bm.edges, delimit={'MATERIAL'})
    bmesh.ops.triangulate(bm, faces=bm.faces, ngon_method='EAR_CLIP')
    bm.to_mesh(obj.data)
    bm.free()
    obj.data.transform(Matrix.Translation((0, 0, z)))
    return obj

def noise(X, Y, scale, seed=0):
    """Smooth patches between 0 and 1."""
    a = np.random.default_rng(seed).uniform(0, 2*math.pi, (5, 2))
    k = 2*math.pi/scale
    s = 0
    for i, (p, q) in enumerate(a):
        s = s + np.sin(
            k*(X*math.cos(q*3 + i) + Y*math.sin(q*3 + i))*(1 + .37*i) + p
            + 1.3*np.sin(k*.6*(Y*math.cos(p) - X*math.sin(p)) + q)
        )
    return .5 + .5*np.tanh(s*.6)

def blur(a, n=1):
    for _ in range(n):
        for axis in (0, 1):
            b = np.concatenate([a.take([0], axis), a, a.take([-1], axis)], axis)
            a = (
                b.take(range(0, b.shape[axis] - 2), axis) + 2*b.take(range(1, b.shape[axis] - 1), axis)
                + b.take(range(2, b.shape[axis]), axis)
            )/4
    return a

class Light:
    """The light on the ground between two corners, as a picture from above."""

    def __init__(self, name, x0, y0, x1, y1, pixels=1024):
        self.name, self.x0, self.y0, self.x1, self.y1 = name, x0, y0, x1, y1
        self.step = max(x1 - x0, y1 - y0)/pixels
        self.w, self.h = round((x1 - x0)/self.step), round((y1 - y0)/self.step)
        self.X, self.Y = np.meshgrid(x0 + (np.arange(self.w) + .5)*self.step, y1 - (np.arange(self.h) + .5)*self.step)

    def bake(self, ground, others, sun, tint, shade, reach=2.2, soft=1, dark=1.0):
        """Shadow of the sun and the dimness between things. Returns the light as height x width x 3."""
        floor = tree_of(ground)
        all_ = tree_of(ground + others)
        down, up = Vector((0, 0, -1)), Vector(sun).normalized()
        high, lit = np.zeros((self.h, self.w)), np.ones((self.h, self.w))
        top = np.zeros((self.h, self.w))
        side = up.orthogonal().normalized()
        other = up.cross(side)
        rng = random.Random(3)
        for i in range(self.h):
            for j in range(self.w):
                x, y = self.X[i, j], self.Y[i, j]
                g = floor.ray_cast(Vector((x, y, 9)), down)[0]
                if g is None:
                    continue
                high[i, j] = g.z
                h = all_.ray_cast(Vector((x, y, 30)), down)[0]
                top[i, j] = max(h.z, g.z) if h else g.z
                if sun:
                    lit[i, j] = (
                        all_.ray_cast(
                            Vector((x, y, g.z + .02)), up + side*rng.gauss(0, .004) + other*rng.gauss(0, .004)
                        )[0]
                        is None
                    )
        lit = blur(lit, soft)
        dim = np.zeros_like(high)
        rings = [1, 2, 4, 8, 14, 22, 32]
        k = 16
        for a in range(k):      # how much of the sky the things around hide, direction by direction
            most = np.zeros_like(high)
            for r in rings:
                d = r*self.step*1.2
                if d > reach*1.5:
                    break
                dx, dy = round(r*1.2*math.cos(2*math.pi*a/k)), round(r*1.2*math.sin(2*math.pi*a/k))
                t = np.roll(top, (dy, dx), (0, 1))
                most = np.maximum(most, np.clip((t - high)/d, 0, 3)*max(0, 1 - d/reach/1.6))
            dim += (most/np.sqrt(1 + most*most))
        dim = blur(np.clip(dim/k*1.25*dark, 0, 1), 2)[..., None]
        lit = lit[..., None]
        return (V(*shade)*dim + 1 - dim) * (V(*tint)*(1 - lit) + lit)

    def save(self, light):
        """As the game reads it: colours as screens show them."""
        c = np.clip(light, 0, 1)
        c = np.where(c <= .0031308, c*12.92, 1.055*c**(1/2.4) - .055)
        raw = os.path.join(OUT, self.name + '_light.png')
        os.makedirs(OUT, exist_ok=True)
        png(raw, np.round(c*255).astype(np.uint8))
        subprocess.run(
            ['convert', raw, '-quality', '90', '-strip', os.path.join(CONTENT, 'maps', self.name + '_light.jpg')],
            check=True,
        )

    def finish(self, parts, name='Ground'):
        """One mesh whose corners hold the colours of the swatches."""
        bpy.ops.object.select_all(action='DESELECT')
        for o in parts:
            o.select_set(True)
        bpy.context.view_layer.objects.active = parts[0]
        bpy.ops.object.join()
        o = bpy.context.object
        o.name = o.data.name = name
        mesh = o.data
        bm = bmesh.new()
        bm.from_mesh(mesh)
        # colours stay apart
        bmesh.ops.split_edges(
            bm,
            edges=[
                e for e in bm.edges
                if len(e.link_faces) == 2 and e.link_faces[0].material_index != e.link_faces[1].material_index
            ],
        )
        bm.to_mesh(mesh)
        bm.free()
        col = np.ones((len(mesh.vertices), 4))
        names = [m.name for m in mesh.materials]
        for p in mesh.polygons:
            c = names[p.material_index]
            col[list(p.vertices)] = (*lin(srgb(PAL[c][0])), PAL[c][1])
        a = mesh.color_attributes.new('Col', 'FLOAT_COLOR', 'POINT')
        a.data.foreach_set('color', col.ravel())
        mesh.color_attributes.render_color_index = mesh.color_attributes.active_color_index = 0
        while mesh.uv_layers:
            mesh.uv_layers.remove(mesh.uv_layers[0])
        uv = np.array([
            (
                (mesh.vertices[l.vertex_index].co.x - self.x0)/(self.w*self.step),
                (mesh.vertices[l.vertex_index].co.y - self.y1)/(self.h*self.step) + 1,
            ) for l in mesh.loops
        ])
        mesh.uv_layers.new(name='UV').data.foreach_set('uv', np.clip(uv, 0, 1).ravel())
        mesh.polygons.foreach_set('material_index', [0]*len(mesh.polygons))
        mesh.materials.clear()
        mesh.materials.append(plain('ground'))
        print('GROUND', tri_count(o))
        return o

def flat_faced(obj):
    """A bent face hides itself, and would be dropped as if something stood before it."""
    bm = bmesh.new()
    bm.from_mesh(obj.data)
    bmesh.ops.connect_verts_nonplanar(bm, angle_limit=.02, faces=bm.faces)
    bm.to_mesh(obj.data)
    bm.free()
    return obj

def turned_away(seen, light):
    """Drops faces that look away from every place where players can be, the backs of what lies beyond the map, and
    returns what is left."""
    x, y, z = np.meshgrid(np.linspace(light.x0, light.x1, 6), np.linspace(light.y0, light.y1, 6), (.5, 7))
    eyes = np.stack([x, y, z], -1).reshape(-1, 3)
    dropped, left = 0, []
    for o in seen:
        mesh = o.data
        n = len(mesh.polygons)
        left.append(o)
        c, m = np.empty(n*3), np.empty(n*3)
        mesh.polygons.foreach_get('center', c)
        mesh.polygons.foreach_get('normal', m)
        c, m = c.reshape(-1, 3), m.reshape(-1, 3)
        gone = np.flatnonzero(((m @ eyes.T) - (m*c).sum(1)[:, None] < .01).all(1))
        if len(gone) == n:
            left.pop()
            bpy.data.objects.remove(o)
        if len(gone) in (0, n):
            dropped += len(gone)
            continue
        bm = bmesh.new()
        bm.from_mesh(mesh)
        bm.faces.ensure_lookup_table()
        bmesh.ops.delete(bm, geom=[bm.faces[i] for i in gone], context='FACES')
        bm.to_mesh(mesh)
        bm.free()
        dropped += len(gone)
    print('turned away:', dropped)
    return left

def plain(name):
    """A material without a picture; the game's scene says how the surface looks."""
    m = bpy.data.materials.get('plain_' + name) or bpy.data.materials.new('plain_' + name)
    m.use_nodes = True
    return m

def tinted(parts, name, alpha=1.0):
    """What shines by itself or is water: colours in its corners, no picture, no baked light."""
    bpy.context.view_layer.update()
    bpy.ops.object.select_all(action='DESELECT')
    for o in parts:
        o.select_set(True)
    bpy.context.view_layer.objects.active = parts[0]
    bpy.ops.object.convert(target='MESH')
    bpy.ops.object.join()
    o = bpy.context.object
    o.name = o.data.name = name
    mesh = o.data
    names = [m.name for m in mesh.materials]
    col = np.ones((len(mesh.vertices), 4))
    for p in mesh.polygons:
        col[list(p.vertices), :3] = lin(srgb(PAL[names[p.material_index]][0]))
    if not mesh.uv_layers:
        mesh.uv_layers.new(name='UV')
    a = mesh.color_attributes.new('Col', 'FLOAT_COLOR', 'POINT')
    a.data.foreach_set('color', col.ravel())
    mesh.color_attributes.render_color_index = mesh.color_attributes.active_color_index = 0
    mesh.polygons.foreach_set('material_index', [0]*len(mesh.polygons))
    mesh.materials.clear()
    mesh.materials.append(plain(name))
    return o

def lamp(o, strength=1.0, color=(1, .70, .36)):
    """It shines on what is near."""
    o['lamp'] = strength
    o['tone'] = color
    return o

def shine(objs):
    """These are as bright by night."""
    for o in objs:
        o['glow'] = 1
    return objs

def lamps_of(parts):
    return [(np.mean([v.co[:] for v in o.data.vertices], 0), o['lamp'], V(*o['tone'])) for o in parts if 'lamp' in o]

def lamplight(lamps, x, y, z, reach=2.5):
    """Warm light at a place, or at many."""
    out = 0
    for at, strength, tone in lamps:
        d2 = (x - at[0])**2 + (y - at[1])**2 + (z - at[2])**2
        f = strength*1.5/(1 + d2/reach**2)**1.5
        out = out + (f[..., None] if np.ndim(f) else f)*tone
    return out

def lamplight_at(lamps, reach=2.5):
    """The same for one place on a surface; lamps behind it do not count."""
    at, tones = np.array([l[0] for l in lamps]), np.array([l[1]*1.5*l[2] for l in lamps])
    def light(p, normal):
        to = at - p
        return ((to @ normal > -.3)/(1 + (to*to).sum(1)/reach**2)**1.5) @ tones
    return light

METRES = dict(leaves=2.1, plaster=3.6, rock=3.6, tiles=2.6, thatch=2.4, wood=2.4)        # how much one picture covers
# gives back the light that the picture takes
GAIN = dict(plaster=1.07, rock=1.13, tiles=1.36, thatch=1.42, wood=1.10)

def clothe(obj, skin):
    """The picture runs along walls and over what is level; the colour of plaster and rock stays in the corners."""
    mesh = obj.data
    metres = METRES[skin]
    colors = np.empty(len(mesh.vertices)*4)
    mesh.color_attributes['Col'].data.foreach_get('color', colors)
    colors = colors.reshape(-1, 4)
    uv = mesh.uv_layers['UV'].data
    tone = np.ones((len(mesh.vertices), 3))
    group = {g.index: g.name for g in obj.vertex_groups}
    x0, y0, long, half = (q/surfaces.N for q in surfaces.LEAF)
    single = {}
    for v in mesh.vertices:
        g = {group[e.group]: e.weight for e in v.groups}
        if 'leaf' in g:
            single[v.index] = (x0 + (2*g.get('u', 0) - 1)*half*.96, 1 - (y0 + (g.get('v', 0)*.98 + .01 - .35)*long))
    for p in mesh.polygons:
        n = p.normal
        a = round(math.atan2(n.y, n.x)/(math.pi/4))*math.pi/4
        t = V(-math.sin(a), math.cos(a), 0)
        up = np.cross(n, t) if skin in ('tiles', 'thatch') else V(0, 0, 1)
        if skin == 'wood':      # the grain runs along each piece; the longest edge of half a rectangle is its diagonal
            q = np.array([mesh.vertices[i].co for i in p.vertices])
            edges = sorted(
                np.roll(q, -1, 0) - q, key=lambda e: -np.linalg.norm(e)*(1 - .1*abs(e[2])/(np.linalg.norm(e) + 1e-9))
            )
            t = edges[len(q) == 3]
            t = t/(np.linalg.norm(t) + 1e-9)
            t = t*(1 if tuple(t.round(3)) > (0, 0, 0) else -1)
            up = np.cross(V(*n), t)
        for l in p.loop_indices:
            v = mesh.loops[l].vertex_index
            q = uv[l].uv
            at = V(*mesh.vertices[v].co)
            tone[v] = lin(srgb(PAL[NAMES[int(q[0]*N) + int((1 - q[1])*N)*N]][0]))
            if skin == 'wood':
                uv[l].uv = (at @ t/metres/64 + .5, at @ up/metres/64 + .5)
                continue
            u = single.get(v) or (
                (at[0]/metres, at[1]/metres) if abs(n.z) > (.98 if skin in ('tiles', 'thatch') else .75)
                else (at @ t/metres, at @ up/metres)
            )
            # files hold 0 to 1; the material's _MainTex_ST makes it 64 pictures
            uv[l].uv = (u[0]/64 + .5, u[1]/64 + .5)
    obj.vertex_groups.clear()
    if skin != 'leaves':
        colors[:, :3] = np.minimum(colors[:, :3]*tone*GAIN[skin], 1)
    else:
        colors[:, 3] = .12
    mesh.color_attributes['Col'].data.foreach_set('color', colors.ravel())
    mesh.materials.clear()
    mesh.materials.append(plain(skin))
    return obj

def build(
    name, seen, ground, light, sun, tint=(.40, .41, .60), shade=(.36, .28, .42), paint=None, detail=None, extra=(),
    dusk=None, **k,
):
    """Finish and save a map: NAME.glb with all that has the palette's colours, solid shapes and places;
    NAME_ground.glb; extra: {ending: mesh}. dusk: what the dark leaves of the light where no lamp is near."""
    extra = dict(extra)
    trimmings = [o for o in seen if 'firm' in o]
    seen = [flat_faced(o) for o in seen if 'firm' not in o]
    glow = [o for o in seen if 'glow' in o]
    seen = [o for o in seen if 'glow' not in o]
    lamps = lamps_of(glow)
    if glow:
        extra['glow'] = tinted(turned_away(glow, light), 'Glow')
    if dusk is not None:
        by_day = paint or sunlit
        lamplight_on = lamplight_at(lamps)
        paint = lambda p, swatch, normal: by_day(p, swatch, normal)*np.minimum(V(*dusk) + lamplight_on(p, normal), .98)
    seen = carpentry(turned_away(seen, light))
    rows = read(name)
    solids = collision([o for p in rows for o in shape(p)] + trimmings)
    spots = markers(rows)
    check_places(solids, [m for m in spots if m.name.startswith(('Spawn', 'Guard', 'Back'))])
    picture = light.bake(ground, seen, sun, tint, shade)
    if detail:
        picture = picture*detail(light.X, light.Y)
    if dusk is not None:
        picture = picture*np.minimum(V(*dusk) + lamplight(lamps, light.X, light.Y, 0), 1.12)
    light.save(picture)
    floor = light.finish(ground)
    save(f'maps/{name}_ground', [floor])
    for ending, mesh in extra.items():
        save(f'maps/{name}_{ending}', [mesh])
    soft = 1 - .5*(1 - V(*shade))      # walls have few corners: what darkens these darkens all between them
    look = {
        **dict(
            ao_dist=1.4, rays=32, paint=paint or sunlit, shade=soft, sun=sun if dusk is None else None, sun_tint=tint,
            unbury=True,
        ),
        **k,
    }
    skins = [o for o in seen if 'skin' in o]
    map_ = finish(
        [o for o in seen if 'skin' not in o],
        'Map',
        **{**dict(hidden=lambda c: True, reach=4, occluders=[floor] + skins), **look},
    )
    worn = {skin: [o for o in skins if o['skin'] == skin] for skin in sorted({o['skin'] for o in skins})}
    for skin, parts in worn.items():
        save(
            f'maps/{name}_{skin}',
            [clothe(
                finish(
                    parts, skin.title(), occluders=[floor, map_],
                    **{**(dict(hidden=lambda c: True, reach=4) if skin == 'wood' else {}), **look},
                ),
                skin,
            )],
        )
    save(f'maps/{name}', [solids, map_] + spots)
