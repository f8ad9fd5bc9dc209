# makes models/items/ruby*.glb
# makes models/items/topaz*.glb
# makes models/items/emerald*.glb
# makes models/items/sapphire*.glb
# makes models/items/prism*.glb
"""Stones to set into weapons. Each kind has its colours and its cut; a better grade is whole, larger and set in
gold."""
from model import *

# the cut: sides, rings from below = (radius, height), how wide it is
CUTS = dict(
    ruby=(8, [(.002, -.150), (.130, .010), (.130, .030), (.078, .086)], 1, ('red', 'foe_lt', 'foe_dk', 'red', 'foe')),
    topaz=(
        4, [(.002, -.165), (.138, .000), (.138, .022), (.086, .082)], 1,
        ('yellow', 'orange', 'brass', 'blond_lt', 'yellow'),
    ),
    emerald=(
        8, [(.002, -.074), (.050, -.070), (.128, -.010), (.128, .014), (.100, .044), (.066, .060)], .84,
        ('mint', 'mint_lt', 'mint_dk', 'leaf', 'mint'),
    ),
    sapphire=(
        7, [(.002, -.150), (.112, -.080), (.124, -.020), (.072, .080), (.002, .170)], 1,
        ('sea', 'water_lt', 'team_dk', 'water', 'sea_lt'),
    ),
    prism=(
        6, [(.002, -.185), (.088, -.085), (.088, .085), (.002, .185)], 1,
        ('cyan', 'gem_lt', 'purple_lt', 'white', 'honey_lt', 'mint_lt', 'sky'),
    ),
)

def stone(kind, size=1):
    sides, rings, wide, colours = CUTS[kind]
    obj = facets([(r*size, z*size) for r, z in rings], sides, colours)
    if kind == 'emerald':
        # its table looks at us
        obj.data.transform(Matrix.Diagonal((1, 1, 1.22, 1)) @ Matrix.Rotation(math.pi/2, 4, 'X'))
    obj.data.transform(Matrix.Diagonal((wide, 1, 1, 1)))
    return obj

def chipped(kind):
    """Broken, and a splinter beside it."""
    obj = stone(kind, .78)
    bm = bmesh.new()
    bm.from_mesh(obj.data)
    for co, no in (((.022, 0, .020), (1, -.5, .7)), ((-.062, 0, -.030), (-1, -.4, -.6))):
        cut = bmesh.ops.bisect_plane(
            bm, geom=bm.verts[:] + bm.edges[:] + bm.faces[:], plane_co=co, plane_no=no, clear_outer=True
        )['geom_cut']
        bmesh.ops.edgeloop_fill(bm, edges=[e for e in cut if isinstance(e, bmesh.types.BMEdge)])
    bm.to_mesh(obj.data)
    bm.free()
    return [obj] + move([stone(kind, .30)], (.105, -.020, -.070), (0, 1.2, 0))

def rough(kind):
    """As it came out of the rock."""
    obj = stone(kind, .90)
    for i, v in enumerate(obj.data.vertices):
        v.co *= 1 + .14*math.sin(i % CUTS[kind][0]*2.7)
    obj.data.transform(Matrix.Translation((0, 0, .040)) @ Matrix.Rotation(.25, 4, 'Y'))
    rock = ball((0, 0, -.075), (.125, .110, .075), 'stone_dk', 7, 5, fn=lambda v: v*(1 + .10*math.sin(9*v[0] + 5*v[1])))
    rock.data.polygons.foreach_set('use_smooth', [False]*len(rock.data.polygons))
    return [obj, rock]

def clear(kind):
    return [stone(kind)]

def claws(r=.128, n=4, color='brass'):
    ring = sweep(
        [(r*math.cos(a), r*math.sin(a), 0) for a in np.linspace(0, 2*math.pi, 17)], [.014]*17, color, 6, (0, 0, 1),
        caps=(0, 0),
    )
    return [ring] + [
        sweep(
            [
                (r*math.cos(a), r*math.sin(a), -.030),
                (r*1.10*math.cos(a), r*1.10*math.sin(a), .012),
                (r*.86*math.cos(a), r*.86*math.sin(a), .050),
            ],
            [.016, .016, .008], color, 5, (0, 0, 1), k=2,
        ) for a in math.pi/4 + 2*math.pi*np.arange(n)/n
    ]

def brilliant(kind):
    """In a golden ring."""
    return [stone(kind, 1.08)] + claws()

def perfect(kind):
    """With a crown of little ones."""
    parts = [stone(kind, 1.16)] + claws(.140, 6, 'yellow')
    for i, a in enumerate(math.pi/6 + math.pi*np.arange(6)/3):
        parts += (
            move([stone(kind, .34)], (.205*math.cos(a), .205*math.sin(a), .014*(-1)**i))
            + [sweep(
                [(.140*math.cos(a), .140*math.sin(a), 0), (.188*math.cos(a), .188*math.sin(a), 0)], [.010, .006],
                'brass', 5, (0, 0, 1),
            )]
        )
    return parts

for kind in CUTS:
    for grade, build in enumerate((chipped, rough, clear, brilliant, perfect), 1):
        reset()
        save(f'models/items/{kind}{grade}', [held(move(build(kind), rot=(.35, 0, 0)), 'Gem', -.2, .05)])
