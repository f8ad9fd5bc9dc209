"""Pieces that maps and stages are built from: walls, ramps, crates, hedges, trees.

Every piece brings its own solid shape along, a plain block that players and shots meet; parted() takes these out again.
The pieces are frugal: stones and planks have no underside, and only edges that catch light are bevelled."""
import random
from model import *

rnd = random.Random(7)
some = rnd.uniform

# ------------------------------------------------------------------ solid shapes
def solid(o):
    o['solid'] = 1
    return o

def block(c, size, turn=0):
    return solid(box(c, size, 'black', 0, rot=(0, 0, turn)))

def drum(x, y, r, z0, z1):
    return solid(sweep([(x, y, z0), (x, y, z1)], [r*1.05]*2, 'black', 8, caps=(2, 2)))

def parted(parts):
    """(what is seen, what is solid)"""
    return [o for o in parts if 'solid' not in o], [o for o in parts if 'solid' in o]

def collision(solids):
    """One mesh of closed convex shapes, without colours: the game never draws it."""
    verts, faces = [], []
    for o in solids:
        faces += [[len(verts) + i for i in p.vertices] for p in o.data.polygons]
        verts += [tuple(v.co) for v in o.data.vertices]
        bpy.data.objects.remove(o)
    mesh = bpy.data.meshes.new('Collision')
    mesh.from_pydata(verts, [], faces)
    mesh.polygons.foreach_set('use_smooth', [True] * len(faces))
    o = bpy.data.objects.new('Collision', mesh)
    bpy.context.collection.objects.link(o)
    return o

def check_places(solids, places):
    """Every place must stand on the ground with room for a hero."""
    tree = tree_of([solids])
    bpy.context.view_layer.update()
    for o in places:
        p = o.matrix_world.translation
        ground = tree.ray_cast(p + Vector((0, 0, .3)), Vector((0, 0, -1)), .5)
        assert ground[0] and not tree.find_nearest(p + Vector((0, 0, .7)), .4)[0], f'{o.name} is not a place to stand'

# ------------------------------------------------------------------ heaps of small pieces in one mesh
class Heap:
    def __init__(self):
        self.vs, self.fs, self.colors = [], [], []

    def add(self, verts, faces, colors):
        self.fs += [[i + len(self.vs) for i in f] for f in faces]
        self.vs += list(verts)
        self.colors += colors[:len(faces)] if isinstance(colors, list) else [colors] * len(faces)

    def bar(self, c, length, depth, height, color, edge, chamfer=.06, turn=0, tilt=0, sunk=False):
        """Stone or plank along x, standing on c, with bevelled upper edges; sunk: in the ground up to the bevel. Only
        high ones have an underside."""
        matrix = np.array(Matrix.Rotation(turn, 3, 'Z') @ Matrix.Rotation(tilt, 3, 'X'))
        x, y, k = length/2, depth/2, chamfer
        verts = [
            V(*c) + matrix @ V(a*(x - i), b*(y - i), z)
            for i, z in ((0, 0), (0, height - k), (k, height)) for a, b in ((-1, -1), (1, -1), (1, 1), (-1, 1))
        ]
        sides = lambda i: [(i + j, i + (j+1) % 4, i + 4 + (j+1) % 4, i + 4 + j) for j in range(4)]
        if sunk:
            self.add(verts[4:], sides(0) + [(4, 5, 6, 7)], [edge]*4 + [color])
        else:
            self.add(
                verts, sides(0) + sides(4) + [(8, 9, 10, 11)] + [(3, 2, 1, 0)] * (c[2] > 1.9),
                [color]*4 + [edge]*4 + [color]*2,
            )

    def leaf(self, at, normal, down, size, color):
        """Pointed shingle that lies on a surface and lifts at its tip."""
        side = np.cross(normal, down)
        w, l = size*.5, size
        verts = [
            at + normal*.02, at + down*l*.42 - side*w, at + down*l*.42 + side*w, at + down*l*.50 + normal*size*.17,
            at + down*l + normal*size*.15,
        ]
        faces = [(0, 1, 3), (1, 4, 3), (0, 3, 2), (3, 4, 2)]
        if np.dot(np.cross(verts[1] - verts[0], verts[3] - verts[0]), normal) < 0:
            faces = [f[::-1] for f in faces]
        self.add(verts, faces, color)

    def done(self):
        return [make(self.vs, self.fs, self.colors)] if self.fs else []

def row(length, depth, z, height, piece=1.5, swatches=('stone',), edge='stone_lt', jut=.03):
    """Stones side by side from x = 0 on, no two alike."""
    heap = Heap()
    n = max(1, round(length/piece))
    w = length/n
    for i in range(n):
        heap.bar(
            ((i + .5)*w, 0, z), w - .05, depth + some(-jut, jut)*2, height + some(-jut, jut), rnd.choice(swatches), edge
        )
    return heap.done()

def grid_faces(columns, rows):
    """Faces between the corners of a grid that are numbered row by row."""
    n = columns + 1
    return [(j*n + i, j*n + i + 1, (j+1)*n + i + 1, (j+1)*n + i) for j in range(rows) for i in range(columns)]

def panel(length, height, y, cell=1.2, color='wall', z=0):
    """Upright face that looks along -y, with enough vertices to hold baked light."""
    nx, nz = max(1, round(length/cell)), max(1, round(height/cell))
    verts = [(length*i/nx, y, z + height*j/nz) for j in range(nz + 1) for i in range(nx + 1)]
    return make(verts, grid_faces(nx, nz), color)

def tiles(x0, y0, x1, y1, h, step, color):
    """Floor grid; color(x, y) for each cell."""
    nx, ny = round((x1-x0)/step), round((y1-y0)/step)
    sx, sy = (x1-x0)/nx, (y1-y0)/ny
    verts = [(x0 + i*sx, y0 + j*sy, h) for j in range(ny + 1) for i in range(nx + 1)]
    colors = [color(x0 + (i+.5)*sx, y0 + (j+.5)*sy) for j in range(ny) for i in range(nx)]
    return make(verts, grid_faces(nx, ny), colors)

def checked(x, y):
    return 'path' if (int(x//1.2) + int(y//1.2)) % 2 else 'path_dk'

# ------------------------------------------------------------------ buildings
def wall(x0, y0, x1, y1, h, thick=.7, back=True, ends=True, bricks=.9, piece=1.5):
    """Plaster between a stone foot and capstones. back: the side that a wall round the map can spare."""
    length = math.hypot(x1-x0, y1-y0)
    low = h < 1.2
    body = thick*.41
    parts = [panel(length, h, -body)] + (
        [] if not back else move([panel(length, h, -body)], (length, 0, 0), (0, 0, math.pi))
    )
    if not low:
        parts += row(length, thick, 0, .50, piece*.9, ('stone', 'stone', 'stone_dk'))
    # seen between the stones
    parts += row(length, thick + .14, h - .06, .26, piece) + [make(
        [(0, -body, h), (length, -body, h), (length, body, h), (0, body, h)], [(0, 1, 2, 3)], 'stone_dk'
    )]
    heap = Heap()
    for _ in range(0 if low else int(length*bricks)):
        s = rnd.choice((-1, 1)) if back else -1
        heap.bar((some(.6, length - .6), s*body, some(.8, h - .5)), some(.36, .56), .10, .2, 'wall_dk', 'wall', .03)
    parts += heap.done()
    for x in (0, length) if ends else ():
        parts += post(x, 0, h + .10, thick + .22)
    parts.append(block((length/2, 0, h/2 + .08), (length + (thick if ends else 0), thick, h + .16)))
    return move(parts, (x0, y0, 0), (0, 0, math.atan2(y1-y0, x1-x0)))

def post(x, y, h, w, color='stone'):
    """Squared pillar with a cap."""
    heap = Heap()
    heap.bar((x, y, 0), w, w, h, color, color)
    heap.bar((x, y, h - .02), w + .14, w + .14, .24, color, 'stone_lt', .08)
    return heap.done()

def column(x, y, h=2.4, r=.48):
    """Round column, broken off when it is short."""
    parts = [
        box((x, y, .16), (r*2.7, r*2.7, .32), 'stone', .05, 1, 'stone_lt'),
        sweep(
            [(x, y, z) for z in (.30, .38, .46, h*.5, h)], [r*1.2, r*1.2, r, r*.95, r*.92],
            ['stone_lt', 'stone_lt', 'stone', 'stone'], 10, axis=(0, 0, 1), caps=(0, 2),
        ),
    ]
    return parts + [
        sweep(
            [(x, y, h - .04), (x, y, h + .10), (x, y, h + .20)], [r*.90, r*1.28, r*1.15], 'stone_lt', 10,
            axis=(0, 0, 1), caps=(0, 2),
        ),
        drum(x, y, r*1.15, 0, h + .2),
    ]

def terrace(x0, y0, x1, y1, h):
    """Raised floor with a stone rim."""
    parts = [
        tiles(x0 + .08, y0 + .08, x1 - .08, y1 - .08, h, 1.2, checked),
        block(((x0+x1)/2, (y0+y1)/2, h/2), (x1-x0, y1-y0, h)),
    ]
    for ax, ay, bx, by in ((x0, y0, x1, y0), (x1, y0, x1, y1), (x1, y1, x0, y1), (x0, y1, x0, y0)):
        length = math.hypot(bx-ax, by-ay)
        side = (
            [panel(length, h - .2, .06)] + move(row(length, .46, h - .25, .29, 1.4, jut=.01), (0, .20, 0))
            + move(row(length, .28, 0, .42, 1.3, ('stone', 'stone_dk')), (0, .10, 0))
        )
        parts += move(side, (ax, ay, 0), (0, 0, math.atan2(by-ay, bx-ax))) + post(ax, ay, h - .18, .62)
    return parts

def ramp(x, y, width, length, h, turn=0, color='orange', edge='yellow'):
    """Planks between two rails; starts at (x, y) and climbs towards its own +y."""
    slope = math.atan2(h, length)
    slant = math.hypot(h, length)
    n = max(3, round(slant/.62))
    heap = Heap()
    w = width/2
    wedge = lambda w, drop: make(
        [(-w, 0, 0), (w, 0, 0), (w, length, 0), (-w, length, 0), (w, length, h - drop), (-w, length, h - drop)],
        [(0, 3, 2, 1), (0, 1, 4, 5), (1, 2, 4), (0, 5, 3), (2, 3, 5, 4)],
        'stone_dk', smooth=False,
    )
    for i in range(n):
        t = (i + .5)/n
        heap.bar(
            (0, length*t, h*t - .08), width - .34, slant/n - .05, .09, 'wood' if i % 2 else 'wood_lt', 'wood_lt', .025,
            tilt=slope,
        )
    rails = [
        box((s*(w - .07), length/2, h/2 + .05), (.24, slant + .1, .26), color, .05, 1, edge, rot=(slope, 0, 0))
        for s in (-1, 1)
    ]
    return move(heap.done() + rails + [wedge(w - .02, .06), solid(wedge(w, 0))], (x, y, 0), (0, 0, turn))

def crate(x, y, z, s=1.2, turn=0, lid='orange'):
    """Planks set into a thick frame with a brace across each side."""
    obj = box((0, 0, s/2), (s, s, s), 'wood_dk', 0)
    b = bmesh.new()
    b.from_mesh(obj.data)
    b.faces.ensure_lookup_table()
    inner = [f for f in b.faces if f.normal.z > -.5]
    bmesh.ops.inset_individual(b, faces=inner, thickness=s*.13, depth=-s*.045)
    b.faces.index_update()
    sunk = [f.index for f in inner]
    b.to_mesh(obj.data)
    b.free()
    obj.data.materials.append(mat('wood'))
    for i in sunk:
        obj.data.polygons[i].material_index = len(obj.data.materials) - 1
    parts = [hard(obj, s*.022, 1, 'wood')]
    for k in range(4):
        parts += move(
            [box((0, -s*.472, s/2), (s*1.02, s*.045, s*.13), 'wood_dk', 0, rot=(0, .78, 0))], rot=(0, 0, k*math.pi/2)
        )
    parts += [box((a*s*.455, b*s*.455, s*.955), (s*.15, s*.15, s*.14), lid, 0) for a in (-1, 1) for b in (-1, 1)]
    return move(parts + [block((0, 0, s/2), (s, s, s))], (x, y, z), (0, 0, turn))

def barrel(x, y, z, color='team'):
    rings = [
        (0, .37, ''), (.29, .42, color), (.29, .445, 'cream'), (.38, .445, 'cream'), (.70, .445, color),
        (.79, .445, 'cream'), (.79, .42, 'cream'), (1.06, .375, color), (1.06, .31, 'steel'), (1.02, .31, 'steel_dk'),
    ]
    o = sweep(
        [(0, 0, h) for h, _, _ in rings], [r for _, r, _ in rings], [c for _, _, c in rings[1:]], 10, axis=(0, 0, 1),
        caps=(0, 2),
    )
    return move([o, drum(0, 0, .42, 0, 1.06)], (x, y, z))

def banner(x, y, z, turn=0, color='team', edge='team_lt'):
    """Hanging cloth with a bolt; hangs from z and looks along -y."""
    cloth = plate(
        [(-.42, 0), (.42, 0), (.42, -1.35), (0, -1.68), (-.42, -1.35)], 0, .05, color, .018, 1, edge, axis='y'
    )
    bolt = plate(
        [
            (a*3.2, b*6.5 - .72)
            for a, b in ((.032, .045), (-.060, -.010), (-.006, -.010), (-.032, -.055), (.062, .012), (.008, .012))
        ],
        -.035, .03, 'yellow', 0, axis='y',
    )
    return move(
        [cloth, bolt, sweep([(-.56, -.01, .02), (.56, -.01, .02)], [.05, .05], 'wood_dk', 6, (0, 0, 1), caps=(2, 2))],
        (x, y, z),
        (0, 0, turn),
    )

def cone_roof(z, r, tiers, colors, seg=16):
    """Tiled roof in tiers, each with a lip: tiers = [(height, lower radius, upper radius)...]"""
    dark, light, plain = colors
    return [
        sweep(
            [(0, 0, z + t - .02), (0, 0, z + t - .10), (0, 0, z + t + .02), (0, 0, z + t + rise)],
            [r*a*.90, r*a*.99, r*a*1.02, r*b], [dark, light, plain], seg, axis=(0, 0, 1), caps=(0 if t else 2, 0),
        ) for t, rise, a, b in tiers
    ]

def ring_of(r, n, z, height, depth, swatches=('stone', 'stone', 'stone_dk')):
    """Stones laid in a circle."""
    heap = Heap()
    for i in range(n):
        a = 2*math.pi*(i + .5)/n
        heap.bar(
            (r*math.cos(a), r*math.sin(a), z), 2*math.pi*r/n - .03, depth, height, rnd.choice(swatches), 'stone_lt',
            .05, a + math.pi/2,
        )
    return heap.done()

def tower(x, y, r=1.55, h=4.3, roof=('roof_dk', 'roof_lt', 'roof'), flag='team'):
    parts = [
        sweep(
            [(0, 0, z) for z in np.linspace(0, h, 5)], [r*1.06, r*.98] + [r*.95]*3, 'wall', 16, axis=(0, 0, 1),
            caps=(0, 0),
        ),
        drum(0, 0, r, 0, h + 3),
    ]
    parts += ring_of(r*1.02, 9, 0, .55, .34) + ring_of(r*1.02, 10, h - .30, .34, .34)
    parts += cone_roof(
        h, r, [(0, .80, 1.45, 1.02), (.62, .80, 1.16, .72), (1.22, .80, .86, .42), (1.80, .80, .55, .03)], roof, 12
    )
    for a in (-1.25, -.25):
        parts += move(
            [
                box((r*.94, 0, h*.7), (.16, .62, 1.0), 'wood_dk', .05, 1, 'wood'),
                box((r*.99, 0, h*.7), (.16, .42, .78), 'yellow', 0),
            ],
            rot=(0, 0, a),
        )
    parts += [
        sweep([(0, 0, h + 2.5), (0, 0, h + 3.7)], [.045, .035], 'wood_dk', 5, caps=(0, 1)),
        plate(
            [(.04, h + 3.62), (.95, h + 3.42), (.70, h + 3.22), (.95, h + 2.96), (.04, h + 3.05)], 0, .04, flag, 0,
            axis='y',
        ),
    ]
    return move(parts, (x, y, 0))

def podium(rings, seg=56):
    """Round platform: rings = [(radius, z, swatch of the band that ends here)...] from the bottom outside to the top
    centre."""
    return hard(
        sweep(
            [(0, 0, z) for _, z, _ in rings], [r for r, _, _ in rings], [c for _, _, c in rings[1:]], seg,
            axis=(0, 0, 1), caps=(0, 2),
        ),
        0,
    )

# ------------------------------------------------------------------ things that grow
def crown(heap, c, r, color, seed, leaves=1.0):
    """Ball of leaves: shingles in rows break its outline."""
    rng = random.Random(seed)
    up = {'leaf': 'leaf_lt', 'leaf_lt': 'leaf_lt', 'leaf_dk': 'leaf'}[color]
    for k, (lat, num) in enumerate(
        ((58, 5), (26, 7), (-4, 7)) if leaves == 1 else ((66, 6), (40, 10), (15, 12), (-10, 11))
    ):
        for i in range(num):
            t, a = (i + .5*(k % 2) + rng.uniform(-.15, .15)) * 2*math.pi/num, math.radians(lat + rng.uniform(-5, 5))
            n = V(math.cos(a)*math.cos(t), math.cos(a)*math.sin(t), math.sin(a))
            d = np.cross(n, V(-math.sin(t), math.cos(t), 0))
            d = d if d[2] < 0 else -d
            heap.leaf(
                V(*c) + n*r*V(1, 1, .82 if n[2] > 0 else .62),
                n, d, r*.80/leaves*rng.uniform(.9, 1.15),
                up if k < 1 or rng.random() < .35 else color,
            )
    return ball(c, (r, r, r*.82), color, 9, 6, fn=lambda v: v * V(1, 1, .72 if v[2] < 0 else 1))

def tree(x, y, s=1.0, seed=1, leaves=1.0):
    heap = Heap()
    parts = [sweep(
        [(0, 0, -.1), (.02, 0, .25), (.10, .02, .9), (.02, .05, 1.6), (.08, 0, 2.3)], [.46, .30, .23, .20, .14],
        ['bark_dk', 'bark', 'bark', 'bark'], 8, (0, 1, 0), caps=(0, 0),
    )]
    for a in range(4):
        t = a*1.57 + .4
        parts.append(sweep(
            [
                (.12*math.cos(t), .12*math.sin(t), .30),
                (.42*math.cos(t), .42*math.sin(t), .08),
                (.70*math.cos(t), .70*math.sin(t), -.06),
            ],
            [.13, .11, .03], 'bark', 5, (0, 0, 1), caps=(0, 0),
        ))
    for k, (c, r, color) in enumerate((
        ((0, .05, 2.75), 1.12, 'leaf'),
        ((.85, -.15, 2.45), .74, 'leaf'),
        ((-.78, -.20, 2.45), .78, 'leaf_dk'),
        ((.15, -.70, 2.45), .66, 'leaf_lt'),
        ((-.25, .75, 2.5), .75, 'leaf_dk'),
        ((.20, -.10, 3.45), .78, 'leaf_lt'),
    )):
        parts.append(crown(heap, c, r, color, seed*7 + k, leaves))
    return move(parts + heap.done() + [drum(0, 0, .30, 0, 2.2)], (x, y, 0), (0, 0, seed*1.7), s)

def far_tree(x, y, s, seed=1):
    """Only its top is ever seen, above the wall."""
    heap = Heap()
    return move(
        [
            crown(heap, (0, 0, 3.6), 1.5, 'leaf', seed), sweep([(0, 0, 0), (0, 0, 3)], [.3, .2], 'bark', 5, caps=(0, 0))
        ] + heap.done(),
        (x, y, 0), (0, 0, seed), s,
    )

def hedge(x0, y0, x1, y1, h, thick=1.1):
    """Clipped hedge with leaves on all sides."""
    length = math.hypot(x1-x0, y1-y0)
    t = thick/2
    heap = Heap()
    parts = [
        box((length/2, 0, h/2), (length, thick, h), 'leaf_dk', .14, 1, 'leaf'),
        block((length/2, 0, h/2), (length, thick, h)),
    ]
    for s in (-1, 1):
        for i in range(int(length/.62)):
            for k in range(max(1, round(h/.62))):
                heap.leaf(
                    V((i + .5 + .5*(k % 2))*length/int(length/.62) - .1, s*t, h - .10 - k*.60),
                    V(0, s, 0), V(some(-.2, .2), 0, -1), some(.74, .90),
                    rnd.choice(('leaf', 'leaf', 'leaf_lt') if k == 0 else ('leaf', 'leaf_dk', 'leaf')),
                )
    for i in range(int(length/.8)):
        for s in (-1, 1):
            heap.leaf(
                V((i + .5)*.8, s*.08, h - .01), V(0, 0, 1), V(some(-.3, .3), s, 0), some(.58, .72),
                rnd.choice(('leaf_lt', 'leaf')),
            )
    for s in (0, 1):
        for k in range(max(1, round(h/.62))):
            heap.leaf(
                V(s*length, some(-.2, .2), h - .10 - k*.60),
                V(2*s - 1, 0, 0), V(0, some(-.2, .2), -1), .68,
                rnd.choice(('leaf', 'leaf_dk', 'leaf_lt')),
            )
    return move(parts + heap.done(), (x0, y0, 0), (0, 0, math.atan2(y1-y0, x1-x0)))

def tuft(x, y, s=1.0):
    parts = []
    for i in range(3):
        a = i*2.09 + some(-.4, .4)
        d = V(math.cos(a), math.sin(a), 0)*.13*s
        h = some(.22, .38)*s
        b = V(x, y, -.02)
        parts.append(sweep(
            [b + d*.3, b + d*.9 + V(0, 0, h*.6), b + d*2.0 + V(0, 0, h)],
            [(.055*s, .022*s), (.048*s, .020*s), (.004, .004)],
            rnd.choice(['grass_lt', 'grass_dk', 'leaf']),
            3, tuple(d), caps=(0, 0),
        ))
    return parts

def flower(x, y, color):
    parts = [sweep([(x, y, 0), (x + .02, y, .26)], [.018, .014], 'leaf_dk', 3, caps=(0, 0))]
    for i in range(5):
        a = i*1.2566
        parts.append(ball((x + .02 + .065*math.cos(a), y + .065*math.sin(a), .27), (.052, .052, .022), color, 5, 2))
    return parts + [ball((x + .02, y, .285), (.04, .04, .03), 'yellow', 5, 2)]

def rock(x, y, s):
    p = some(0, 6)
    obj = ball(
        (x, y, s*.25), (s, s*.8, s*.62), 'stone', 7, 5,
        fn=lambda v: v*(1 + .14*math.sin(3*v[0] + p) + .12*math.cos(4*v[1] + p)),
    )
    obj.data.polygons.foreach_set('use_smooth', [False]*len(obj.data.polygons))
    return [obj] + ([drum(x, y, s*.8, 0, s*.75)] if s > .5 else [])

def hills(*list_):
    return [ball((x, y, -1), (r, r*.7, h), color, 16, 8, cut=lambda p: p[2] < -.8) for x, y, r, h, color in list_]

def sunlit(p, swatch, normal):
    """Soft patches and a gentle rise in brightness, painted so that large areas do not look flat."""
    if swatch in ('hill', 'hill2', 'cloud'):
        return V(1, 1, 1) * (.88 + .12*np.clip(p[2]/6, 0, 1))
    if swatch == 'grass':
        g = .5 + .5*math.sin(p[0]*.7 + 1.4*math.sin(p[1]*.5))*math.cos(p[1]*.8 + 1)
        return V(.66, .80, .74)*(1-g) + V(1, 1, 1)*g
    k = 1 + .05*math.sin(p[0]*.8 + 1)*math.sin(p[1]*.9)
    if swatch.startswith('leaf') and p[2] > 1.5:
        k *= .80 + .26*np.clip((p[2] - 1.9)/2.2, 0, 1)
    if swatch in ('wall', 'wall_dk'):
        k *= .90 + .10*np.clip(p[2]/3, 0, 1)
    return V(k, k, k)
