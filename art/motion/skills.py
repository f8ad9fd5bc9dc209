"""The two skills that move the whole body."""
from motion.arms import *
from motion.moves import step, air

def spurt(u):
    """Half a second coiled, half a second one long lunge behind the knife."""
    c = keys(u)
    coil = float(c((0, 0), (.16, 1), (.48, 1.1), (.54, 0), (1, 0)))
    dash = float(c((0, 0), (.48, 0), (.54, 1), (.90, 1), (1, 0)))
    shake = math.sin(u*2*math.pi*14) * max(0, coil - .2)
    back = key_pose(
        -52, 26,
        ((-.330, .090, .600), (-.30, .80, -.30), (-.55, .55, .50)),
        ((.10, -.330, .640), (-.4, -.9, -.1), (0, -.3, .95)),
        -6,
    )
    stab = key_pose(
        -64, 40, ((-.130, -.330, .800), (.15, -.60, -.78), (0, -.80, .60)),
        ((.25, .16, .660), (.5, .8, .1), (0, .1, 1)), -10,
    )
    pose = act([(0, KNIFE), (.16, back), (.48, back), (.55, stab), (.90, stab), (1, KNIFE)], u)
    pose.off = V(.003*shake, -.05*dash + .02*coil, -.024 - .105*coil - .060*dash)
    if u < .5 or u > .93:
        stand(pose, .050 + .05*coil, 16, -.07 - .07*coil, .06 + .09*coil)
    else:
        w = .02*math.sin(u*2*math.pi*9)
        pose.feet['L'] = (V(.09, -.215 + w, .165), rot(-8, 0, 4), V(.15, -1, .3))
        pose.feet['R'] = (V(-.09, .285 - w, .205), rot(64, 0, -4), V(-.1, -1, -.2))
    return pose

SWEEP_L = key_pose(
    42, 14,
    ((.080, -.285, .640), (.90, -.35, -.10), (.30, -.90, .20)),
    ((.28, -.06, .600), (.70, -.70, 0), (0, .05, 1)),
    2,
)
SWEEP_R = key_pose(
    -46, 12,
    ((-.360, -.080, .660), (-.90, -.35, 0), (-.30, -.80, .45)),
    ((.10, -.31, .620), (0, -1, .05), (0, .05, 1)),
    2,
)
RAISED = key_pose(
    -10, -16,
    ((-.370, .020, 1.000), (-.15, .05, .98), (-.10, .90, .30)),
    ((.22, -.24, .720), (.3, -.95, .1), (0, .05, 1)),
    -6,
)
SMASH = key_pose(
    10, 38,
    ((-.100, -.330, .560), (.10, -.80, -.60), (0, -.95, .05)),
    ((.27, -.08, .560), (.7, -.7, 0), (0, .05, 1)),
    -8,
)

def transfer(u):
    """Three steps with a hammer blow to each side, a leap, and the last blow into the ground at .73 s."""
    c = keys(u)
    run = float(c((0, 0), (.06, 1), (.46, 1), (.54, 0), (1, 0)))
    up = float(c((0, 0), (.50, 0), (.64, 1), (.733, 0), (1, 0)))
    low = float(c((0, 0), (.47, 0), (.52, .6), (.58, 0), (.70, 0), (.745, 1.3), (.86, 1), (1, 0)))
    pose = act(
        [
            (0, SHIELD), (.09, SWEEP_R), (.22, SWEEP_L), (.30, SWEEP_L), (.45, SWEEP_R), (.62, RAISED), (.68, RAISED),
            (.733, SMASH), (.84, SMASH), (1, SHIELD),
        ],
        u,
    )
    pose.off = V(0, 0, -.030 + .24*up - .095*low)
    if u < .5:
        pose.feet = step(u / .42 % 1, 0, 1).feet
    elif u < .73:
        air(pose, (-.10, .24*up + .08, 6), (.15, .24*up + .05, 50))
    else:
        stand(pose, .07, 18, -.11*(low > .1) - .01, .10)
    return pose

CLIPS = [
    Clip('Skill Spurt', 1.0, spurt),
    Clip(
        'Skill Transfer', 1.0, transfer,
        events=((.20, 'ShowVfx_HammerSlash1'), (.42, 'ShowVfx_HammerSlash2'), (.733, 'ShowVfx_FireFinish')),
    ),
]
