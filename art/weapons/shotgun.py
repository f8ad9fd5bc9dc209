# makes models/weapons/shotgun.glb
"""Shotgun: two fat barrels side by side, a wooden stock and a chunky pump."""
from model import *
from paint import painted

def build():
    reset(); P = []
    P.append(plate([(.120, .050), (.120, .130), (.090, .156), (-.080, .156), (-.100, .140), (-.100, .056), (-.080, .046)], 0, .104, 'gun', .012, 2, 'gun_lt'))
    P.append(plate([(.070, .078), (.070, .126), (-.050, .126), (-.050, .078)], 0, .120, 'brass', .008, 1, 'yellow'))
    for x in (-.036, .036): P.append(tube([(-.08, .036), (-.470, .036), (-.476, .027), (-.4765, .026)], ['steel_dk', 'gun', 'black'], 12, x=x, z=.116))
    P += [box((0, -.440, .116), (.168, .040, .094), 'brass', .012, 1, 'yellow'), box((0, -.120, .116), (.160, .030, .090), 'gun', .012, 1, 'gun_lt'), box((0, -.452, .170), (.020, .022, .026), 'orange', .005)]
    # stock and grip in one sweep of wood, rubber end
    P.append(plate([(.100, .130), (.150, .128), (.300, .096), (.300, -.030), (.262, -.036), (.150, .034), (.060, .060), (.072, .110)], 0, .060, 'wood', .014, 2, 'wood_lt'))
    P.append(plate([(-.030, .066), (.036, .066), (.058, -.078), (.044, -.092), (-.002, -.092), (-.014, -.078)], 0, .052, 'wood', .012, 1, 'wood_lt'))
    P += [plate([(.292, .106), (.322, .100), (.322, -.040), (.292, -.044)], 0, .070, 'orange', .010, 1, 'yellow'), guard(-.028, -.096, .052)]
    G = [box((0, -.235, .072), (.120, .170, .076), 'wood', .018, 2, 'wood_lt')] + [box((0, y, .072), (.130, .016, .060), 'wood_dk', .005) for y in (-.185, -.218, -.251, -.284)]
    return [held(P, 'Shotgun'), held(G, 'Pump', at=(0, -.235, .072)), marker('Muzzle', (0, -.474, .116)), left_hand((0, -.205, .050))]

save('models/weapons/shotgun', painted(build(), 'wood', 'wood_lt'))
