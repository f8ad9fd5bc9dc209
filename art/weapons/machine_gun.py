# makes models/weapons/machine_gun.glb
"""Machine gun: a bundle of barrels that turns, a drum of ammunition and a carrying handle."""
from model import *
from paint import painted

AXIS = .100

def build():
    reset(); P = []
    P.append(plate([(.170, .030), (.170, .150), (.130, .182), (-.110, .182), (-.150, .150), (-.150, .044), (-.120, .020), (.140, .020)], 0, .132, 'mint_dk', .016, 2, 'mint'))
    P.append(plate([(.120, .070), (.120, .128), (-.070, .128), (-.100, .098), (-.070, .070)], 0, .150, 'yellow', .009, 1, 'cream'))
    P.append(tube([(.214, .056), (.205, .072), (.165, .072)], ['gun_lt', 'gun'], z=AXIS, caps=(2, 0)))
    P.append(rod([(0, .090, .170), (0, .080, .246), (0, .050, .258), (0, -.050, .258), (0, -.080, .246), (0, -.090, .170)], .015, 'gun', 8))
    P.append(sweep([(0, .045, .258), (0, -.045, .258)], [.023, .023], 'brown', 8, (1, 0, 0), caps=(2, 2)))
    P.append(plate([(-.030, .030), (.036, .030), (.060, -.078), (.046, -.094), (-.004, -.094), (-.016, -.078)], 0, .054, 'char_dk', .011, 1, 'char'))
    P.append(box((0, -.175, .040), (.060, .070, .050), 'char_dk', .012, 1, 'char'))
    B = [tube([(-.150, .030), (-.480, .030)], 'gun', 8, z=AXIS, caps=(0, 2))]
    for i in range(6): a = math.pi*i/3; B.append(tube([(-.150, .021), (-.520, .021), (-.520, .012)], ['steel', 'black'], 7, x=.050*math.cos(a), z=AXIS + .050*math.sin(a), caps=(0, 2)))
    for y0, y1, c in ((-.145, -.190, 'gun_lt'), (-.330, -.362, 'yellow'), (-.462, -.500, 'yellow')): B.append(tube([(y0, .070), (y0 - .006, .078), (y1 + .006, .078), (y1, .070)], c, 14, z=AXIS))
    M = [sweep([(x, -.020, -.045) for x in (-.085, -.078, .078, .085)][::-1], [.070, .084, .084, .070], ['yellow', 'mint_dk', 'yellow'], 14, (0, 0, 1), caps=(2, 2))]
    M = move(M, (0, -.085, .020)) 
    return [held(P, 'MachineGun'), held(B, 'Barrels', 0, .1, at=(0, -.150, AXIS)), held(M, 'Magazine', -.12, .03, at=(0, -.105, -.025)), marker('Muzzle', (0, -.524, AXIS)), left_hand(), marker('RightHand')]

save('models/weapons/machine_gun', painted(build(), 'mint_dk', 'mint'))
