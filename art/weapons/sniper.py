# makes models/weapons/sniper.glb
"""Sniper rifle: the longest of all, purple stock and a large scope."""
from model import *
from paint import painted

def build():
    reset(); P = []
    P.append(plate([(.110, .060), (.110, .130), (.085, .148), (-.150, .148), (-.200, .130), (-.200, .070), (-.170, .056)], 0, .072, 'gun', .011, 2, 'gun_lt'))
    P.append(plate([(-.060, .046), (-.060, .104), (-.330, .110), (-.352, .094), (-.330, .056), (-.180, .040)], 0, .088, 'purple', .012, 2, 'purple_lt'))
    # skeleton stock: one piece with a cheek rest, so that the hand is seen
    P.append(plate([(.100, .132), (.300, .128), (.322, .114), (.322, -.040), (.286, -.046), (.262, .020), (.180, .058), (.100, .062)], 0, .058, 'purple', .012, 2, 'purple_lt'))
    P += [plate([(.150, .122), (.160, .152), (.270, .150), (.282, .122)], 0, .066, 'char_dk', .010, 1, 'char'), plate([(.314, .124), (.340, .118), (.340, -.050), (.314, -.054)], 0, .066, 'char_dk', .009, 1, 'char')]
    P += [plate([(-.028, .066), (.030, .066), (.054, -.078), (.042, -.092), (-.002, -.092), (-.012, -.078)], 0, .048, 'char_dk', .010, 1, 'char'), guard(-.028, -.092)]
    P += [tube([(-.19, .028), (-.40, .026), (-.630, .022)], 'steel_dk', 10, caps=(0, 0)), tube([(-.615, .030), (-.620, .040), (-.690, .040), (-.696, .034), (-.696, .022), (-.66, .020)], ['yellow', 'yellow', 'brass', 'brass', 'black'], 10)]
    # scope: eyepiece and front glass are what one sees from behind and in front
    P.append(tube([(.098, .030), (.100, .040), (.040, .040), (.020, .026), (-.100, .026), (-.125, .046), (-.190, .048), (-.194, .038)], ['yellow', 'gun', 'gun', 'gun', 'gun', 'gun', 'yellow'], 12, z=.208, caps=(0, 0)))
    P += [tube([(.092, .033), (.091, .0325)], 'cyan', 10, z=.208), tube([(-.186, .0395), (-.187, .039)], 'cyan', 10, z=.208)] + [box((0, y, .166), (.040, .024, .044), 'steel_dk', .006) for y in (.005, -.085)]
    P += [rod([(-.030, .060, .120), (-.072, .066, .112)], .009, 'steel_lt'), ball((-.082, .067, .110), .018, 'yellow', 8, 6)]
    M = [plate([(-.096, .070), (-.150, .070), (-.160, -.030), (-.106, -.036)], 0, .050, 'steel', .009, 1, 'steel_lt')]
    return [held(P, 'Sniper'), held(M, 'Magazine', -.05, .08, at=(0, -.125, .055)), marker('Muzzle', (0, -.698, BORE)), marker('Scope', (0, .10, .208)), left_hand()]

save('models/weapons/sniper', painted(build(), 'purple', 'purple_lt'))
