"""python3 art/simpler.py : the heroes with fewer triangles, for when they are small on the screen"""
# makes models/characters/simpler/*.glb
# reads models/characters/*.glb
import heapq, os
from multiprocessing import Pool
import numpy as np
import gltf

FOLDER = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'models', 'characters')
# the nodes are called by the triangles they have at most; how far details are lifted, or what lies below would cover
# them
LEVELS = {'2000': (2000, .008), '800': (800, .014)}
FACE, UNSEEN = ('eyes', 'lids', 'mouth'), ('glad', 'dead')     # bones; from afar one face is enough
SMALL = .02     # the area of a detail, such as an eye or a strap
STIFF = .1      # how far two points seem to lie apart because other bones move them, in units

class Surface:
    """Points that vertices share, and the triangles between these. A point moves onto a neighbour, the cheapest first:
    places, colours and weights stay those of the model."""

    def __init__(s, place, normal, swatch, weights, corners, dear):
        points, s.point = np.unique(place.round(5), axis=0, return_inverse=True)
        s.point = s.point.ravel()
        s.at = points
        s.normal = normal
        s.swatch = swatch
        s.corners = [tuple(c) for c in corners if len({*s.point[c]}) == 3]
        s.weights = np.zeros((len(points), weights.shape[1]))
        s.weights[s.point] = weights
        s.vertices = [[] for _ in points]
        s.around = [set() for _ in points]
        s.alive = len(s.corners)
        for v in sorted({v for c in s.corners for v in c}):
            s.vertices[s.point[v]].append(v)
        for i, c in enumerate(s.corners):
            for v in c:
                s.around[s.point[v]].add(i)
        s.planes = np.zeros((len(points), 4, 4))
        s.add_planes()
        s.detail = s.find_details()
        s.planes[s.detail] *= 8
        s.planes[s.point[dear]] *= 8

    def facing(s, a, b, c):
        return np.cross(b - a, c - a)

    def add_planes(s):
        """It is dear to leave the planes of the triangles around, and the edges where the surface or its colour
        ends."""
        edges = {}
        for c in s.corners:
            p = [s.point[v] for v in c]
            n = s.facing(*s.at[p])
            area = np.linalg.norm(n)
            n = n / (area + 1e-12)
            for q in p:
                s.add_plane(q, n, s.at[p[0]], area)
            for i in range(3):
                edges.setdefault(frozenset((p[i], p[i-1])), []).append((n, s.swatch[c[i]]))
        for ends, sides in edges.items():
            if len(sides) == 2 and sides[0][1] == sides[1][1]:
                continue
            a, b = ends
            along = s.at[b] - s.at[a]
            for n, _ in sides:
                m = np.cross(n, along)
                length = np.linalg.norm(along)
                m = m / (np.linalg.norm(m) + 1e-12)
                for q in ends:
                    s.add_plane(q, m, s.at[a], length**2)

    def find_details(s):
        """Points of small pieces that hang together with nothing else."""
        piece = np.arange(len(s.at))
        sides = np.array([s.point[list(c)] for c in s.corners])
        area = np.array([np.linalg.norm(s.facing(*s.at[c])) / 2 for c in sides])
        while True:
            least = piece[sides].min(1)
            before = piece.copy()
            np.minimum.at(piece, sides.ravel(), np.repeat(least, 3))
            if (piece == before).all():
                break
        whole = np.zeros(len(s.at))
        np.add.at(whole, piece[sides[:, 0]], area)
        return whole[piece] < SMALL

    def add_plane(s, point, n, through, weight):
        p = np.append(n, -n @ through)
        s.planes[point] += weight * np.outer(p, p)

    def heirs(s, a, b):
        """Which vertex of b takes the place of each of a; None when a colour would get lost."""
        found = {}
        for v in s.vertices[a]:
            same = [w for w in s.vertices[b] if s.swatch[w] == s.swatch[v]]
            if not same:
                return None
            found[v] = max(same, key=lambda w: s.normal[w] @ s.normal[v])
        return found

    def cost(s, a, b):
        p = np.append(s.at[b], 1)
        stretch = abs(s.weights[a] - s.weights[b]).sum() * STIFF
        return (
            p @ (s.planes[a] + s.planes[b]) @ p
            + s.planes[a][:3, :3].trace() * (stretch * np.linalg.norm(s.at[a] - s.at[b]))**2
        )

    def neighbours(s, a):
        return {s.point[v] for i in s.around[a] for v in s.corners[i]} - {a}

    def turns_over(s, a, b):
        for i in s.around[a]:
            p = [s.point[v] for v in s.corners[i]]
            if b in p:
                continue
            old = s.facing(*s.at[p])
            new = s.facing(*s.at[[b if q == a else q for q in p]])
            if old @ new < .3 * np.linalg.norm(old) * np.linalg.norm(new):
                return True
        return False

    def move(s, a, b, heirs):
        for i in list(s.around[a]):
            s.corners[i] = c = tuple(heirs.get(v, v) for v in s.corners[i])
            if len({s.point[v] for v in c}) == 3:
                s.around[b].add(i)
            else:
                s.alive -= 1
                for v in c:
                    s.around[s.point[v]].discard(i)
        s.planes[b] += s.planes[a]
        s.around[a] = set()

    def reduce(s, most):
        """The triangles that are left when there are no more than these."""
        queue = []
        changed = np.zeros(len(s.at), int)
        def add(a, b):
            heapq.heappush(queue, (s.cost(a, b), int(a), int(b), changed[a], changed[b]))
        for a in range(len(s.at)):
            for b in s.neighbours(a):
                add(a, b)
        while s.alive > most and queue:
            _, a, b, was_a, was_b = heapq.heappop(queue)
            if changed[a] != was_a or changed[b] != was_b:
                continue
            heirs = s.heirs(a, b)
            if heirs is None or s.turns_over(a, b):
                continue
            s.move(a, b, heirs)
            changed[a] += 1
            changed[b] += 1
            for q in s.neighbours(b):
                add(b, q)
                add(q, b)
        return np.array([c for i, c in enumerate(s.corners) if i in s.around[s.point[c[0]]]])

def simplify(name):
    """Writes the same model with a mesh for each level."""
    model = gltf.Model(os.path.join(FOLDER, name))
    file = model.json
    part, = file['meshes'][0]['primitives']
    old = {k: file['accessors'][i] for k, i in part['attributes'].items()}
    raw = {
        k: np.frombuffer(
            model.blob, gltf.TYPES[a['componentType']], a['count'] * gltf.WIDTHS[a['type']],
            file['bufferViews'][a['bufferView']].get('byteOffset', 0),
        ).reshape(a['count'], -1)
            for k, a in old.items() if k != 'NORMAL'
    }
    raw['NORMAL'] = model.values(part['attributes']['NORMAL'])
    weights = np.zeros((len(raw['POSITION']), 256))
    for k in range(4):
        np.add.at(weights, (np.arange(len(weights)), raw['JOINTS_0'][:, k]), raw['WEIGHTS_0'][:, k] / 255)
    joints = [file['nodes'][j]['name'] for j in file['skins'][0]['joints']]
    hangs = lambda bones: weights[:, [joints.index(b) for b in bones]].sum(1) > .5
    face, corners = hangs(FACE), model.values(part['indices']).reshape(-1, 3)
    corners = corners[~hangs(UNSEEN)[corners].any(1)]
    swatch = [tuple(t) for t in (model.values(part['attributes']['TEXCOORD_0']) * 16).astype(int)]
    surface = Surface(raw['POSITION'].astype(float), raw['NORMAL'], swatch, weights, corners, face)
    out = gltf.Writer()
    skin = file['skins'][0]
    image = file['images'][0]
    picture = file['bufferViews'][image['bufferView']]
    skin['inverseBindMatrices'] = out.add(model.values(skin['inverseBindMatrices']), 'MAT4')
    body = next(n for n in file['nodes'] if 'mesh' in n)
    file['meshes'] = []
    top = file['scenes'][0]['nodes']
    holder = next((n['children'] for n in file['nodes'] if file['nodes'].index(body) in n.get('children', [])), top)
    holder.remove(file['nodes'].index(body))
    body.pop('mesh')
    used = dict(skin=body.pop('skin'))
    body['name'] = 'unused'
    for level, (most, lift) in LEVELS.items():
        corners = surface.reduce(most)
        kept, corners = np.unique(corners, return_inverse=True)
        lifted = {
            **raw,
            'POSITION': gltf.rounded(raw['POSITION'] + raw['NORMAL'] * lift * surface.detail[surface.point][:, None]),
        }
        shape = {
            k: out.add_normals(lifted[k][kept]) if k == 'NORMAL'
                else out.add(lifted[k][kept], a['type'], a['componentType'], a.get('normalized', False))
                for k, a in old.items()
        }
        holder.append(len(file['nodes']))
        file['nodes'].append(dict(name=level, mesh=len(file['meshes']), **used))
        file['meshes'].append(dict(
            name=level,
            primitives=[dict(
                attributes=shape, indices=out.add(corners.reshape(-1, 1), 'SCALAR', 5123), material=part['material']
            )],
        ))
        print('SIMPLER', name, level, len(corners.ravel()) // 3, 'triangles', len(kept), 'vertices')
    blob = out.blob + b'\0' * (-len(out.blob) % 4)
    png = model.blob[picture['byteOffset']:picture['byteOffset'] + picture['byteLength']]
    file['bufferViews'] = out.views() + [dict(buffer=0, byteOffset=len(blob), byteLength=len(png))]
    image['bufferView'] = 2
    file['accessors'] = out.accessors
    os.makedirs(os.path.join(FOLDER, 'simpler'), exist_ok=True)
    gltf.write(os.path.join(FOLDER, 'simpler', name), file, blob + png)

if __name__ == '__main__':
    with Pool(3) as pool:
        pool.map(simplify, sorted(n for n in os.listdir(FOLDER) if n.endswith('.glb') and n != 'clips.glb'), 1)
