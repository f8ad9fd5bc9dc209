# makes models/weapons/bow.glb
# makes models/projectiles/arrow.glb
"""Bow, held in the left fist: the arrow flies along -y, the limbs stand along z.
Each half of the string is one unit long along its own -y and is stretched from its tip to the `String` node."""
from model import *
from paint import painted

TIP, REST = .455, .112      # height of the string's ends and how far behind the fist it rests

def limb():
    """Upper half, side profiles with light bevels like the guns."""
    return [plate([(-.026, .062), (-.050, .120), (-.046, .200), (-.006, .290), (.062, .370), (.100, .440), (.098, .486), (.128, .440), (.112, .372), (.056, .290), (.014, .205), (.006, .130), (.022, .062)], 0, .034, 'wood', .009, 1, 'wood_lt'),
            plate([(-.034, .078), (-.076, .135), (-.080, .215), (-.040, .300), (.030, .372), (.014, .300), (-.016, .215), (-.014, .140), (.010, .078)], 0, .056, 'mint', .010, 2, 'mint_lt'),
            plate([(-.060, .150), (-.118, .232), (-.112, .300), (-.064, .372), (-.070, .300), (-.040, .235)], 0, .026, 'yellow', .008, 1, 'cream'),
            plate([(.034, .352), (.062, .390), (.128, .372), (.108, .330)], 0, .052, 'yellow', .008, 1, 'cream')]

def below(parts):
    """The same parts upside down."""
    out = []
    for o in parts:
        c = o.copy(); c.data = o.data.copy(); bpy.context.collection.objects.link(c)
        c.data.transform(Matrix.Scale(-1, 4, (0, 0, 1))); c.data.flip_normals(); out.append(c)
    return out

def bow():
    P = limb(); P += below(P)
    P.append(sweep([(0, -.010, -.082), (0, -.010, -.080), (0, -.004, -.04), (0, -.004, .04), (0, -.010, .080), (0, -.010, .082)], [(.022, .026), (.029, .034), (.025, .028), (.025, .028), (.029, .034), (.022, .026)], ['yellow', 'brown', 'brown', 'brown', 'yellow'], 10, (0, 1, 0), 2.4, caps=(0, 0)))
    for z in (-.030, -.010, .010, .030): P.append(sweep([(0, -.004, z - .007), (0, -.004, z), (0, -.004, z + .007)], [(.025, .028), (.029, .032), (.025, .028)], 'brown_dk', 8, (0, 1, 0), 2.4, caps=(0, 0)))
    for z in (-.172, .172):
        for x in (-1, 1): P += [sweep([(0, -.045, z), (x*.030, -.045, z), (x*.036, -.045, z)], [.026, .026, .021], 'yellow', 8, (0, 0, 1), axis=(x, 0, 0), caps=(0, 2)), ball((x*.034, -.045, z), (.012, .016, .016), 'cyan', 6, 4)]
    return held(P, 'Bow', -.45, .3)

def half_string(name, side):
    o = held([rod([(0, 0, 0), (0, -1, 0)], .0042, 'cream', 5, up=(0, 0, 1))], name)
    o.matrix_world = Matrix.Translation((0, REST, side*TIP)) @ Matrix.Rotation(side*math.pi/2, 4, 'X') @ Matrix.Diagonal((1, TIP, 1, 1)); return o

def arrow(name='Arrow'):
    """Origin at the nock."""
    A = [sweep([(0, 0, 0), (0, -.40, 0)], [.0085, .0085], 'wood_lt', 6, (0, 0, 1), caps=(2, 0)), sweep([(0, -.385, 0), (0, -.395, 0), (0, -.47, 0)], [(.012, .010), (.030, .014), (.002, .002)], 'cyan', 6, (0, 0, 1), caps=(2, 0))]
    for i in range(3): A += move([plate([(-.015, .006), (.012, .036), (-.060, .036), (-.095, .006)], 0, .006, 'orange', 0)], rot=(0, i*2*math.pi/3, 0))
    return held(A, name, -.03, .02)

reset(); nocked = arrow(); nocked.location = (0, REST, .045)
save('models/weapons/bow', painted([bow()], 'mint', 'mint_lt') + [ half_string('StringUpper', 1), half_string('StringLower', -1), nocked, marker('String', (0, REST, 0)), marker('Muzzle', (0, -.36, .045))])
reset()
save('models/projectiles/arrow', [arrow(), marker('Trail', (0, 0, 0), (0, 1, 0))])
