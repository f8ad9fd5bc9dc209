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
FACE = 'eyes', 'lids', 'mouth', 'glad', 'dead'      # bones; who laughs or lies defeated shows no other one
SMALL = .02     # the area of a detail, such as an eye or a strap
STIFF = .1      # how far two points seem to lie apart because other bones move them, in units

class Surface:
    """Points that vertices share, and the triangles between these. A point moves onto a neighbour, the cheapest first:
    places, colours and weights stay those of the model."""

    def __init__(self, place, normal, swatch, weights, corners, dear):
        points, self.point = np.unique(place.round(5), axis=0, return_inverse=True)
        self.point = self.point.ravel()
        self.at = points
        self.normal = normal
        self.swatch = swatch
        self.corners = [tuple(c) for c in corners if len({*self.point[c]}) == 3]
        self.weights = np.zeros((len(points), weights.shape[1]))
        self.weights[self.point] = weights
        self.vertices = [[] for _ in points]
        self.around = [set() for _ in points]
        self.alive = len(self.corners)
        for v in sorted({v for c in self.corners for v in c}):
            self.vertices[self.point[v]].append(v)
        for i, c in enumerate(self.corners):
            for v in c:
                self.around[self.point[v]].add(i)
        self.planes = np.zeros((len(points), 4, 4))
        self.add_planes()
        self.detail = self.find_details()
        self.planes[self.detail] *= 8
        self.planes[self.point[dear]] *= 8

    def facing(self, a, b, c):
        return np.cross(b - a, c - a)

    def add_planes(self):
        """It is dear to leave the planes of the triangles around, and the edges where the surface or its colour
        ends."""
        edges = {}
        for c in self.corners:
            p = [self.point[v] for v in c]
            n = self.facing(*self.at[p])
            area = np.linalg.norm(n)
            n = n / (area + 1e-12)
            for q in p:
                self.add_plane(q, n, self.at[p[0]], area)
            for i in range(3):
                edges.setdefault(frozenset((p[i], p[i-1])), []).append((n, self.swatch[c[i]]))
        for ends, sides in edges.items():
            if len(sides) == 2 and sides[0][1] == sides[1][1]:
                continue
            a, b = ends
            along = self.at[b] - self.at[a]
            for n, _ in sides:
                m = np.cross(n, along)
                length = np.linalg.norm(along)
                m = m / (np.linalg.norm(m) + 1e-12)
                for q in ends:
                    self.add_plane(q, m, self.at[a], length**2)

    def find_details(self):
        """Points of small pieces that hang together with nothing else."""
        piece = np.arange(len(self.at))
        sides = np.array([self.point[list(c)] for c in self.corners])
        area = np.array([np.linalg.norm(self.facing(*self.at[c])) / 2 for c in sides])
        while True:
            least = piece[sides].min(1)
            before = piece.copy()
            np.minimum.at(piece, sides.ravel(), np.repeat(least, 3))
            if (piece == before).all():
                break
        whole = np.zeros(len(self.at))
        np.add.at(whole, piece[sides[:, 0]], area)
        return whole[piece] < SMALL

    def add_plane(self, point, n, through, weight):
        p = np.append(n, -n @ through)
        self.planes[point] += weight * np.outer(p, p)

    def heirs(self, a, b):
        """Which vertex of b takes the place of each of a; None when a colour would get lost."""
        found = {}
        for v in self.vertices[a]:
            same = [w for w in self.vertices[b] if self.swatch[w] == self.swatch[v]]
            if not same:
                return None
            found[v] = max(same, key=lambda w: self.normal[w] @ self.normal[v])
        return found

    def cost(self, a, b):
        p = np.append(self.at[b], 1)
        stretch = abs(self.weights[a] - self.weights[b]).sum() * STIFF
        return (
            p @ (self.planes[a] + self.planes[b]) @ p
            + self.planes[a][:3, :3].trace() * (stretch * np.linalg.norm(self.at[a] - self.at[b]))**2
        )

    def neighbours(self, a):
        return {self.point[v] for i in self.around[a] for v in self.corners[i]} - {a}

    def turns_over(self, a, b):
        for i in self.around[a]:
            p = [self.point[v] for v in self.corners[i]]
            if b in p:
                continue
            old = self.facing(*self.at[p])
            new = self.facing(*self.at[[b if q == a else q for q in p]])
            if old @ new < .3 * np.linalg.norm(old) * np.linalg.norm(new):
                return True
        return False

    def move(self, a, b, heirs):
        for i in list(self.around[a]):
            self.corners[i] = c = tuple(heirs.get(v, v) for v in self.corners[i])
            if len({self.point[v] for v in c}) == 3:
                self.around[b].add(i)
            else:
                self.alive -= 1
                for v in c:
                    self.around[self.point[v]].discard(i)
        self.planes[b] += self.planes[a]
        self.around[a] = set()

    def reduce(self, most):
        """The triangles that are left when there are no more than these."""
        queue = []
        changed = np.zeros(len(self.at), int)
        def add(a, b):
            heapq.heappush(queue, (self.cost(a, b), int(a), int(b), changed[a], changed[b]))
        for a in range(len(self.at)):
            for b in self.neighbours(a):
                add(a, b)
        while self.alive > most and queue:
            _, a, b, was_a, was_b = heapq.heappop(queue)
            if changed[a] != was_a or changed[b] != was_b:
                continue
            heirs = self.heirs(a, b)
            if heirs is None or self.turns_over(a, b):
                continue
            self.move(a, b, heirs)
            changed[a] += 1
            changed[b] += 1
            for q in self.neighbours(b):
                add(b, q)
                add(q, b)
        return np.array([c for i, c in enumerate(self.corners) if i in self.around[self.point[c[0]]]])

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
    face = weights[:, [joints.index(b) for b in FACE]].sum(1) > .5
    corners = model.values(part['indices']).reshape(-1, 3)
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
