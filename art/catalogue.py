"""blender -b --python art/catalogue.py -- OUT.png COLUMNS MODEL... : things side by side. Does one tell them apart at a
glance?"""
import sys, os
sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
import gltf, sheet
from look import *

def lay(name, world):
    """Fills a square, seen from where it is longest."""
    m = gltf.Model(sheet.find(name))
    M = m.matrices()
    points = np.vstack([p for _, p, *_ in m.meshes(M)])
    size = np.ptp(points, axis=0)
    mid = (points.max(0) + points.min(0))/2
    sheet.show(
        m, M,
        world
        @ Matrix.Rotation(math.radians(-65 if size[2] > size[0]*1.2 else -20), 4, 'Z') @ Matrix.Scale(.92/size.max(), 4)
        @ Matrix.Translation((-mid[0], mid[2], -mid[1] + size.max()/2)),
    )

os.makedirs(OUT, exist_ok=True)
out, columns, *names = sys.argv[sys.argv.index('--')+1:]
columns = int(columns)
reset()
for i, name in enumerate(names):
    lay(name, Matrix.Translation((i % columns - (columns - 1)/2, 0, -(i//columns))))
sheet.shoot(out, columns, -(-len(names)//columns), 1, 1)
