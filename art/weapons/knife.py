# makes models/weapons/knife.glb
"""Knife: a broad leaf of a blade, long enough to be seen from behind."""
from model import *
from paint import painted

def build():
    reset(); P = []
    # the blade's flat carries a lighter ground edge
    P.append(plate([(-.075, .046), (-.330, .062), (-.440, .040), (-.500, -.010), (-.400, -.052), (-.250, -.058), (-.150, -.040), (-.075, -.044)], 0, .030, 'steel', .013, 1, 'white'))
    P.append(plate([(-.105, .022), (-.330, .030), (-.345, .012), (-.330, .000), (-.105, .000)], 0, .040, 'purple', .005, 1, 'purple_lt'))
    P.append(plate([(-.052, .078), (-.086, .066), (-.080, -.060), (-.100, -.092), (-.066, -.100), (-.046, -.064)], 0, .064, 'brass', .010, 2, 'yellow'))
    P.append(sweep([(0, y, 0) for y in (-.055, -.030, .020, .070, .092)], [(.024, .030), (.027, .034), (.029, .037), (.026, .033), (.024, .030)], 'purple', 10, (0, 0, 1), 2.6, axis=(0, 1, 0), caps=(0, 0)))
    for y in (-.020, .015, .050): P.append(sweep([(0, y - .008, 0), (0, y, 0), (0, y + .008, 0)], [(.027, .034), (.032, .040), (.027, .034)], 'purple_dk', 10, (0, 0, 1), 2.6, axis=(0, 1, 0), caps=(0, 0)))
    P += [ball((0, .112, 0), (.034, .030, .040), 'brass', 10, 7), ball((0, .132, 0), (.018, .018, .022), 'cyan', 8, 6)]
    return [held(move(P, rot=UPRIGHT), 'Knife', -.10, .45), marker('Muzzle', (0, 0, .42))]

save('models/weapons/knife', painted(build(), 'steel'))
