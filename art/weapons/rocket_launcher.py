# makes models/weapons/rocket_launcher.glb
# makes models/projectiles/rocket.glb
"""Rocket launcher: a cream tube on the shoulder; the rocket's nose looks out. The rocket flies alone, too."""
from model import *
from paint import painted

AXIS, NOSE = .145, -.470

def rocket(z=0, y=0, span=.092):
    """Nose at y, fins behind; span = how far they stand out."""
    P = [tube([(y + .300, .026), (y + .285, .040), (y + .200, .046), (y + .120, .048)], ['gun', 'cream', 'cream'], z=z, caps=(2, 0))]
    P.append(tube([(y + .125, .048), (y + .118, .062), (y + .090, .064), (y + .030, .040), (y + .004, .014)], ['orange', 'orange', 'orange', 'yellow'], z=z, caps=(0, 1)))
    for i in range(4):
        f = plate([(y + .200, .036), (y + .240, span), (y + .310, span), (y + .300, .030)], 0, .012, 'orange', .003, 1)
        P += move([f], (0, 0, z), (0, math.pi/4 + i*math.pi/2, 0))
    return P

def launcher():
    reset(); P = []
    P.append(tube([(.330, .072), (.325, .098), (.300, .100), (.235, .068), (-.290, .068), (-.300, .086), (-.340, .086), (-.344, .070), (-.28, .066)], ['slate', 'slate', 'gun', 'cream', 'slate', 'slate', 'slate', 'black'], 14, z=AXIS, caps=(2, 2)))
    for y, w in ((.195, .030), (-.045, .050), (-.235, .024)): P.append(tube([(y + w/2, .068), (y + w/2 - .003, .074), (y - w/2 + .003, .074), (y - w/2, .068)], 'orange', 14, z=AXIS, caps=(0, 0)))
    P.append(tube([(.3315, .069), (.331, .070)], 'black', 14, z=AXIS, caps=(2, 0)))
    P.append(plate([(-.028, .090), (.032, .090), (.054, -.078), (.042, -.092), (-.002, -.092), (-.014, -.078)], 0, .050, 'char_dk', .011, 1, 'char'))
    P += [guard(-.028, -.092, .086, .060), plate([(-.165, .090), (-.215, .090), (-.210, -.010), (-.170, -.010)], 0, .046, 'char_dk', .011, 1, 'char')]
    P += [box((.078, -.090, .180), (.030, .110, .070), 'gun', .009, 1, 'gun_lt'), box((.080, -.147, .184), (.022, .006, .040), 'cyan', .002), box((0, .120, AXIS - .070), (.080, .130, .030), 'brown', .010, 1, 'tan')]
    R = held(rocket(AXIS, NOSE, .060), 'Rocket', 0, .1, at=(0, NOSE, AXIS))
    return painted([held(P, 'RocketLauncher')], 'cream') + [R, marker('Muzzle', (0, -.350, AXIS)), marker('Exhaust', (0, .335, AXIS), (0, 1, 0)), left_hand()]

save('models/weapons/rocket_launcher', launcher())
reset()
save('models/projectiles/rocket', [held(rocket(), 'Rocket', -.1, 0), marker('Trail', (0, .300, 0), (0, 1, 0))])
