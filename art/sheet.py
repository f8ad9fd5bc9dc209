"""Contact sheets, to look at with a critical eye:
blender -b --python art/sheet.py -- turn OUT.png CHARACTER...          each one turned all round
blender -b --python art/sheet.py -- close OUT.png CHARACTER...         the same from nearer, in a lobby's light
blender -b --python art/sheet.py -- clips OUT.png CHARACTER [held] CLIP...   each clip from its start to its end; held
    is a model of content/models/weapons or out/
blender -b --python art/sheet.py -- things OUT.png WEAPON|ITEM...      each one from its side, from the front and from
    behind, all equally large"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from look import *
import gltf

FOLDERS = [
    os.path.join(CONTENT, 'models', 'characters'),
    os.path.join(CONTENT, 'models', 'weapons'),
    os.path.join(CONTENT, 'models', 'items'),
    OUT,
]
MATERIALS = {}
shader = phone_material     # another one where a picture is traced with real light

def find(name):
    return next(p for p in (os.path.join(f, name + '.glb') for f in FOLDERS) if os.path.exists(p))

def material(model):
    """The shader with the palette that the file carries."""
    v = model.json['bufferViews'][model.json['images'][0]['bufferView']]
    data = model.blob[v['byteOffset']:v['byteOffset'] + v['byteLength']]
    if data not in MATERIALS:
        import look
        look.PALETTE = 'seen_%d_%d.png' % (os.getpid(), len(MATERIALS))
        open(os.path.join(OUT, look.PALETTE), 'wb').write(data)
        MATERIALS[data] = shader()
    return MATERIALS[data]

Y_UP = Matrix(((1, 0, 0, 0), (0, 0, -1, 0), (0, 1, 0, 0), (0, 0, 0, 1)))

def show(model, M, world):
    """Blender meshes of a posed model: nothing but what stands in the file."""
    for name, P, Nn, uv, col, tri in model.meshes(M):
        if uv is None:
            continue    # a collision shape
        mesh = bpy.data.meshes.new(name)
        mesh.from_pydata(P.tolist(), [], tri.tolist())
        L = mesh.uv_layers.new(name='UV')
        flat = tri.ravel()
        L.data.foreach_set('uv', (uv[flat] * (1, -1) + (0, 1)).ravel())
        at = mesh.color_attributes.new('Col', 'FLOAT_COLOR', 'POINT')
        at.data.foreach_set('color', col.ravel())
        mesh.polygons.foreach_set('use_smooth', [True] * len(tri))
        mesh.use_auto_smooth = True
        mesh.normals_split_custom_set_from_vertices((Nn / (np.linalg.norm(Nn, axis=1)[:, None] + 1e-9)).tolist())
        mesh.materials.append(material(model))
        o = bpy.data.objects.new(name, mesh)
        bpy.context.collection.objects.link(o)
        o.matrix_world = world @ Y_UP

def figure(model, clips, clip, t, world, held=None):
    hand = 'socket_hand.L' if held and {'Bow', 'Shield'} & set(held.index) else 'socket_hand.R'
    pose = clips.sample(clip, t) if clip else {}
    M = model.matrices(pose)
    show(model, M, world)
    if held:
        palm = Matrix(M[model.index[hand]].tolist())
        show(held, held.matrices(), world @ Y_UP @ palm @ Y_UP.inverted())

def shoot(out, columns, rows, width, height):
    bpy.ops.mesh.primitive_plane_add(size=200, location=(0, 30, 0), rotation=(math.pi/2, 0, 0))
    g = bpy.data.materials.new('g')
    nt = nodes(g)
    e = nd(nt, 'ShaderNodeEmission')
    e.inputs[0].default_value = (.42, .55, .66, 1)
    q = nd(nt, 'ShaderNodeOutputMaterial')
    nt.links.new(e.outputs[0], q.inputs[0])
    bpy.context.object.data.materials.append(g)
    w, h = columns * width, rows * height
    z = height - h/2 - .06
    camera((0, -40, z), (0, 0, z), ortho=max(w, h))
    world((.5, .7, .9), .6, ((.62, .74, .86), (.45, .62, .82)))
    k = 1900 / max(w, h)
    render(out, int(w * k), int(h * k), 8)

if __name__ == '__main__':
    job, out, *names = sys.argv[sys.argv.index('--')+1:]
    reset()
    place = lambda x, row, turn, W, H, n: (
        Matrix.Translation(((x - (n-1)/2) * W, 0, -row * H)) @ Matrix.Rotation(math.radians(turn), 4, 'Z')
    )
    if job == 'close':
        clips = gltf.Model(find('clips'))
        W, H = 1.0, 1.66
        for r, n in enumerate(names):
            for i, a in enumerate((20, 150)):
                figure(gltf.Model(find(n)), clips, 'Lobby Smg', .1, place(r*2 + i, 0, a, W, H, len(names)*2))
        shoot(out, len(names)*2, 1, W, H)
    elif job == 'turn':
        clips = gltf.Model(find('clips'))
        turns = (0, 40, 90, 180, -90, -40)
        W, H = 1.0, 1.66
        for r, n in enumerate(names):
            m = gltf.Model(find(n))
            for i, a in enumerate(turns):
                figure(m, clips, 'Idle', .1, place(i, r, a, W, H, len(turns)))
        shoot(out, len(turns), len(names), W, H)
    elif job == 'things':
        for i, n in enumerate(names):
            m = gltf.Model(find(n))
            M = m.matrices()
            P = np.vstack([p for _, p, *_ in m.meshes(M)])
            size = np.ptp(P, axis=0).max()
            mid = (P.max(0) + P.min(0))/2
            for row, a in enumerate((-65, 30, 155)):
                show(
                    m, M,
                    place(i, row, a, 1, 1, len(names)) @ Matrix.Scale(.9/size, 4)
                    @ Matrix.Translation((-mid[0], mid[2], -mid[1] + size*.4)),
                )
        shoot(out, len(names), 3, 1, 1)
    else:
        name, *names = names
        m, clips = gltf.Model(find(name)), gltf.Model(find('clips'))
        held = None
        n = 8
        W, H = 1.15, 1.75
        if any(os.path.exists(os.path.join(f, names[0] + '.glb')) for f in FOLDERS):
            held = gltf.Model(find(names.pop(0)))
        names = [c for k in names for c in clips.clips if c == k or (k.endswith('*') and c.startswith(k[:-1]))]
        half = (len(names) + 1) // 2 if len(names) > 7 else len(names)
        columns = n * -(-len(names) // half)
        for r, c in enumerate(names):
            for i in range(n):
                figure(
                    m, clips, c, clips.seconds(c) * i / (n - 1), place(i + r // half * n, r % half, 35, W, H, columns),
                    held,
                )
        print('ROWS', names)
        shoot(out, columns, half, W, H)
