"""Reads and writes .glb files without Blender: what the game will see is what the checks and pictures use."""
import json, struct
import numpy as np

TYPES = {5120: 'i1', 5121: 'u1', 5122: '<i2', 5123: '<u2', 5125: '<u4', 5126: '<f4'}
WIDTHS = {'SCALAR': 1, 'VEC2': 2, 'VEC3': 3, 'VEC4': 4, 'MAT4': 16}

def read(path):
    b = open(path, 'rb').read()
    n = struct.unpack('<I', b[12:16])[0]
    return json.loads(b[20:20+n]), b[28+n:]

def write(path, gltf, blob):
    blob = bytes(blob) + b'\0' * (-len(blob) % 4)
    gltf['buffers'] = [dict(byteLength=len(blob))]
    text = json.dumps(gltf, separators=(',', ':')).encode()
    text += b' ' * (-len(text) % 4)
    with open(path, 'wb') as f:
        f.write(
            struct.pack('<4sII', b'glTF', 2, 28 + len(text) + len(blob)) + struct.pack('<I4s', len(text), b'JSON')
            + text + struct.pack('<I4s', len(blob), b'BIN\0') + blob
        )

FINEST = 4096       # parts of a unit that places in a model tell apart; rounded ones pack well

def rounded(places):
    return (np.round(places * FINEST) / FINEST).astype('<f4')

def unit_bytes(normals):
    """Normals as bytes. A fourth one fills each row, since rows begin at every fourth byte."""
    if not np.isfinite(normals).all():
        raise ValueError('a normal is no number')
    n = normals / np.maximum(np.linalg.norm(normals, axis=1, keepdims=True), 1e-6)     # Blender leaves a few short ones
    return np.pad(np.round(n * 127), ((0, 0), (0, 1))).astype('i1')

class Writer:
    """Collects accessors; equal data is stored once."""

    def __init__(self):
        self.blob = bytearray()
        self.accessors = []
        self.known = {}

    def add(self, x, kind, component=5126, normalized=False, limits=False):
        x = np.ascontiguousarray(x, TYPES[component])
        key = (x.tobytes(), kind, component)
        if key not in self.known:
            self.blob += b'\0' * (-len(self.blob) % 4)
            a = dict(bufferView=0, byteOffset=len(self.blob), componentType=component, count=len(x), type=kind)
            self.blob += key[0]
            if normalized:
                a['normalized'] = True
            if limits:
                a.update(min=[round(float(x.min()), 5)], max=[round(float(x.max()), 5)])
            self.known[key] = len(self.accessors)
            self.accessors.append(a)
        return self.known[key]

    def add_normals(self, x):
        i = self.add(unit_bytes(x), 'VEC3', 5120, True)
        self.accessors[i]['bufferView'] = 1
        return i

    def views(self):
        return [dict(buffer=0, byteLength=len(self.blob)), dict(buffer=0, byteLength=len(self.blob), byteStride=4)]

def compose(t, q, s):
    x, y, z, w = q
    m = np.eye(4)
    m[:3, :3] = np.array([
        [1-2*(y*y+z*z), 2*(x*y-z*w), 2*(x*z+y*w)],
        [2*(x*y+z*w), 1-2*(x*x+z*z), 2*(y*z-x*w)],
        [2*(x*z-y*w), 2*(y*z+x*w), 1-2*(x*x+y*y)],
    ]) * s
    m[:3, 3] = t
    return m

class Model:
    def __init__(self, path):
        self.json, self.blob = read(path)
        self.nodes = self.json['nodes']
        self.index = {n.get('name'): i for i, n in enumerate(self.nodes)}
        self.parent = {c: i for i, n in enumerate(self.nodes) for c in n.get('children', [])}
        self.rest = [
            (
                np.array(n.get('translation', (0, 0, 0)), float),
                np.array(n.get('rotation', (0, 0, 0, 1)), float),
                np.array(n.get('scale', (1, 1, 1)), float),
            ) for n in self.nodes
        ]
        self.clips = {a['name']: a for a in self.json.get('animations', [])}

    def raw(self, i):
        a = self.json['accessors'][i]
        v = self.json['bufferViews'][a['bufferView']]
        w = WIDTHS[a['type']]
        t = np.dtype(TYPES[a['componentType']])
        x = np.ndarray(
            (a['count'], w), t, self.blob,
            v.get('byteOffset', 0) + a.get('byteOffset', 0),
            (v.get('byteStride', w * t.itemsize), t.itemsize),
        )
        return x

    def values(self, i):
        x = self.raw(i)
        return np.maximum(x / np.iinfo(x.dtype).max, -1) if self.json['accessors'][i].get('normalized') else x

    def seconds(self, clip):
        return max(self.json['accessors'][k['input']]['max'][0] for k in self.clips[clip]['samplers'])

    def sample(self, clip, t):
        """{node name: {path: value}} of a clip at t seconds"""
        out = {}
        a = self.clips[clip]
        for c in a['channels']:
            k = a['samplers'][c['sampler']]
            T = self.values(k['input'])[:, 0]
            X = self.values(k['output'])
            i = int(np.searchsorted(T, t))
            if i == 0 or i == len(T):
                x = X[min(i, len(T) - 1)]
            else:
                f = (t - T[i-1]) / (T[i] - T[i-1])
                p, q = X[i-1], X[i]
                x = p * (1-f) + (-q if c['target']['path'] == 'rotation' and p @ q < 0 else q) * f
            if c['target']['path'] == 'rotation':
                x = x / np.linalg.norm(x)
            out.setdefault(self.nodes[c['target']['node']]['name'], {})[c['target']['path']] = x
        return out

    def matrices(self, pose={}):
        """World matrix of every node; as in the game, a joint's scale does not reach its children."""
        M = {}
        plain = {}
        def place(i):
            if i in M:
                return
            t, q, k = self.rest[i]
            p = pose.get(self.nodes[i].get('name'), {})
            t, q, k = p.get('translation', t), p.get('rotation', q), p.get('scale', k)
            up = np.eye(4)
            if i in self.parent:
                place(self.parent[i])
                up = plain[self.parent[i]]
            M[i] = up @ compose(t, q, k)
            plain[i] = up @ compose(t, q, 1)
        for i in range(len(self.nodes)):
            place(i)
        return M

    def meshes(self, M):
        """(name, positions, normals, texture coordinates, colours, triangles) of every mesh, posed"""
        for i, n in enumerate(self.nodes):
            if 'mesh' not in n:
                continue
            for p in self.json['meshes'][n['mesh']]['primitives']:
                at = {k: self.values(v) for k, v in p['attributes'].items()}
                P, Nn = at['POSITION'], at['NORMAL']
                tri = self.values(p['indices']).reshape(-1, 3)
                if 'skin' in n:
                    k = self.json['skins'][n['skin']]
                    B = self.values(k['inverseBindMatrices']).reshape(-1, 4, 4).transpose(0, 2, 1)
                    J = np.array([M[j] @ b for j, b in zip(k['joints'], B)])
                    W = np.einsum('vj,vjab->vab', at['WEIGHTS_0'], J[at['JOINTS_0'].astype(int)])
                else:
                    W = np.tile(M[i], (len(P), 1, 1))
                yield (
                    n['name'],
                    np.einsum('vab,vb->va', W[:, :3, :3], P) + W[:, :3, 3],
                    np.einsum('vab,vb->va', W[:, :3, :3], Nn),
                    at.get('TEXCOORD_0'), at.get('COLOR_0'), tri,
                )

def pack(path, edit=None):
    """Rewrite what Blender wrote with small number types: colours, weights and normals 8 bit, UV and rotations 16
    bit."""
    m = Model(path)
    j = m.json
    small = {}
    vert = set()
    ind = set()
    normals = set()
    places = set()
    for mesh in j.get('meshes', []):
        for p in mesh['primitives']:
            vert |= set(p['attributes'].values())
            ind.add(p['indices'])
            normals.add(p['attributes'].get('NORMAL'))
            places.add(p['attributes']['POSITION'])
            for a, q in (('COLOR_0', 5121), ('WEIGHTS_0', 5121), ('TEXCOORD_0', 5123)):
                if a in p['attributes']:
                    small[p['attributes'][a]] = q
    for a in j.get('animations', []):
        for c in a['channels']:
            if c['target']['path'] == 'rotation':
                small[a['samplers'][c['sampler']]['output']] = 5122
    out = bytearray()
    views = []
    def put(data, **k):
        while len(out) % 4:
            out.append(0)
        views.append(dict(buffer=0, byteOffset=len(out), byteLength=len(data), **k))
        out.extend(data)
        return len(views) - 1
    for i, a in enumerate(j['accessors']):
        x = m.raw(i)
        if i in normals:
            x = unit_bytes(x)
            a.update(componentType=5120, normalized=True)
        if i in places:
            x = rounded(x)
            a.update(min=x.min(0).tolist(), max=x.max(0).tolist())
        if i in small and a['componentType'] == 5126:
            t = small[i]
            top = {5121: 255, 5123: 65535, 5122: 32767}[t]
            y = np.round(np.clip(x, -1 if t == 5122 else 0, 1) * top).astype(int)
            if a['type'] == 'VEC4' and t == 5121 and abs(x.sum(1) - 1).max() < 1e-3:
                y[np.arange(len(y)), y.argmax(1)] += 255 - y.sum(1)    # weights must still add up to 1
            x = y.astype(TYPES[t])
            a.update(componentType=t, normalized=True)
            a.pop('min', None)
            a.pop('max', None)
        a.pop('byteOffset', None)
        a['bufferView'] = put(
            x.tobytes(),
            **(
                dict(target=34962, byteStride=4) if i in normals
                else dict(target=34962) if i in vert
                else dict(target=34963) if i in ind
                else {}
            ),
        )
    for im in j.get('images', []):
        v = j['bufferViews'][im['bufferView']]
        im['bufferView'] = put(m.blob[v.get('byteOffset', 0):v.get('byteOffset', 0) + v['byteLength']])
    if edit:
        edit(j)
    if normals:
        j['extensionsUsed'] = j['extensionsRequired'] = ['KHR_mesh_quantization']    # which allows normals as bytes
    j['bufferViews'] = views
    write(path, j, out)
