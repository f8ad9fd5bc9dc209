# makes models/weapons/smg.glb
"""Sub-machine gun: short and fat, an orange muzzle and a curved magazine."""
from model import *
from paint import painted

def build():
    reset(); P = []
    P.append(plate([(.150, .070), (.150, .135), (.118, .158), (-.150, .158), (-.176, .140), (-.176, .078), (-.150, .062), (.120, .058)], 0, .082, 'gun', .012, 2, 'gun_lt'))
    P.append(plate([(.090, .088), (.090, .128), (-.060, .128), (-.085, .108), (-.060, .088)], 0, .098, 'orange', .007, 1, 'yellow'))
    P.append(box((0, -.02, .166), (.040, .230, .020), 'steel_dk', .006, 1, 'steel'))
    for y in (.045, -.005, -.055): P.append(box((0, y, .180), (.044, .022, .014), 'gun', .004))
    # barrel: shroud with vents, oversized muzzle
    P += [tube([(-.16, .036), (-.164, .040), (-.262, .040), (-.268, .035)], 'steel_dk', n=2.6, caps=(0, 2)), tube([(-.268, .027), (-.300, .027)], 'gun', 10, caps=(0, 0))]
    P.append(tube([(-.296, .034), (-.301, .045), (-.352, .049), (-.360, .044), (-.360, .030), (-.325, .026)], ['orange', 'orange', 'yellow', 'yellow', 'black']))
    for y in (-.188, -.213, -.238): P.append(box((0, y, .112), (.092, .012, .030), 'gun', .004))
    # grip, stock, sights
    P += [plate([(-.030, .066), (.030, .066), (.052, -.078), (.040, -.092), (-.004, -.092), (-.014, -.078)], 0, .046, 'char_dk', .010, 1, 'char'), guard(-.030, -.096)]
    P.append(plate([(.140, .082), (.140, .132), (.235, .138), (.262, .128), (.262, .020), (.236, .020), (.222, .078)], 0, .044, 'gun', .010, 1, 'gun_lt'))
    P.append(plate([(.252, .146), (.282, .140), (.282, .012), (.252, .006)], 0, .056, 'brown', .009, 1, 'tan'))
    P.append(plate([(.088, .170), (.100, .206), (.116, .206), (.122, .170)], 0, .030, 'gun', .005, 1, 'gun_lt')); P.append(plate([(-.150, .150), (-.140, .196), (-.126, .196), (-.118, .150)], 0, .014, 'orange', .004))
    M = [plate([(-.103, .070), (-.160, .070), (-.172, -.020), (-.198, -.100), (-.146, -.116), (-.118, -.030)], 0, .050, 'steel', .009, 1, 'steel_lt')]
    M.append(plate([(-.192, -.088), (-.204, -.116), (-.146, -.134), (-.138, -.104)], 0, .060, 'orange', .007, 1, 'yellow'))
    return [held(P, 'Smg'), held(M, 'Magazine', -.15, .05, at=(0, -.132, .060)), marker('Muzzle', (0, -.362, BORE)), left_hand()]

save('models/weapons/smg', painted(build(), 'gun', 'gun_lt'))
