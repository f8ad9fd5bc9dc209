"""Standing, running, in the air: the body in a match."""
from motion.basics import *

LOW = (-.115, -.215, .655)      # where a gun is carried

def idle(u):
    pose = Pose()
    b = sin(u)
    b2 = sin(u, .08)
    sway = sin(u, -.25)
    pose.off = V(.006*sway, 0, -.020 + .006*b)
    torso(pose, 4 + 1.6*b, -20, 1.0*sway, nod=-1.5*b2 + 2, head=3*sin(u, .15), head_tilt=1.5*sway)
    for s, x in (('L', 1), ('R', -1)):
        pose.D['shoulder.'+s] = rot(0, -x*2.5*b2)
    stand(pose, left=-.045, right=.040)
    gun(pose, LOW[:2] + (.655 + .006*b2,), 10, 18 + 1.5*b2)
    return pose

STRIDE = [
    (0, (-.190, .100, -14)), (.07, (-.110, .090, 0)), (.18, (.085, .092, 6)), (.29, (.235, .165, 46)),
    (.42, (.245, .265, 72)), (.60, (.075, .275, 50)), (.78, (-.130, .215, 6)), (.91, (-.215, .150, -20)),
]

def run(u, way=0):
    """way: degrees to its left. One foot is on the ground for .29 of the round and goes 3.5 units a second."""
    if abs(way) > 91:
        return step(1 - u, way - math.copysign(180, way), -1)
    return step(u, way, 1)

def step(u, way, ahead):
    """ahead -1: the same run seen backwards in time, with the body upright"""
    pose = Pose()
    twice = 2*u
    a = math.radians(way)
    side = math.sin(a)
    along = V(math.sin(a), -math.cos(a), 0)
    straight = abs(math.cos(a))
    pose.off = V(.010*sin(u, -.02) - .012*side*ahead, -.015*straight*ahead, -.045 + .026*sin(twice, -.50))
    torso(
        pose, (15 if ahead > 0 else 3)*max(straight, .3) + 2*sin(twice, -.3), -14 + 7*sin(u, -.25)*straight,
        3.5*sin(u) + 7*side*ahead, nod=1.5*sin(twice, -.35),
    )
    for s, x, late in (('L', 1, 0), ('R', -1, .5)):
        y, z, pitch = curve(STRIDE, (u + late) % 1)
        reach = -y * .86
        turn = way * .55
        hip = V(x*(.078 + .02*abs(side)), -.055*x*side, 0)    # going sideways, one foot passes before the other
        pose.feet[s] = (
            hip + along*reach + V(0, 0, z),
            rot(0, 0, turn + x*4) @ rot(pitch*(.35 + .65*straight)),
            rot(0, 0, turn) @ V(x*.10, -1, .15),
        )
    gun(
        pose, (-.118, -.200, .660 + .014*sin(twice, -.42)), 14 + 4*sin(u, -.30), 12 + 4*sin(twice, -.40),
        -6 + 5*sin(u, -.3),
    )
    return pose

def air(pose, left, right, out=.135):
    """Feet off the ground: (back, up, pitch) of each"""
    for s, x, (back, up, pitch) in (('L', 1, left), ('R', -1, right)):
        pose.feet[s] = (V(x*out, back, .09 + up), rot(pitch, 0, x*12), V(x*.35, -1, 0))

def jump(u):
    """Off the ground at once, as the game does, and up to the tuck that Fall begins with."""
    pose = Pose()
    c = keys(u)
    pose.off = V(0, 0, c((0, -.10), (.22, .04), (1, .02)))
    torso(pose, c((0, 20), (.25, -7), (1, 10)), -20, nod=c((0, 4), (.25, -12), (1, 0)))
    air(
        pose,
        c((0, (-.045, 0, 5)), (.25, (-.03, -.01, 50)), (1, (-.09, .17, 12))),
        c((0, (.04, 0, 10)), (.25, (.08, -.01, 52)), (1, (.15, .09, 46))),
    )
    lift = c((0, -.03), (.25, .06), (1, .05))
    gun(pose, (-.115, -.215, .655 + lift), 10, c((0, 24), (.25, 2), (1, 8)))
    return pose

def fall(u):
    pose = Pose()
    w = sin(u)
    w2 = sin(u, .25)
    pose.off = V(0, 0, .02)
    torso(pose, 10 + 2*w, -20, 2*w2, nod=8)
    air(pose, (-.07 + .02*w, .13 + .02*w2, 16 + 6*w), (.13 - .02*w, .07 + .02*w, 40 + 8*w2))
    gun(pose, (-.118, -.205, .715 + .01*w), 12, 4 + 3*w2, 4*w)
    return pose

def land(u):
    pose = Pose()
    c = keys(u)
    pose.off = V(0, 0, c((0, -.03), (.26, -.145), (1, -.02)))
    torso(pose, c((0, 8), (.28, 26), (1, 4)), -20, nod=c((0, 8), (.3, 6), (1, 1)))
    stand(pose, .035 + c((0, 0), (.25, .02), (1, 0)), left=-.045, right=.040)
    gun(pose, (-.115, -.215, .655 + c((0, .03), (.3, -.045), (1, 0))), 10, c((0, 12), (.3, 30), (1, 18)))
    return pose

def spin(u, way):
    """A dodge: one whole roll over the ground towards way, close as a ball."""
    pose = Pose()
    c = keys(u)
    tuck = float(c((0, .1), (.22, 1), (.72, 1), (1, .05)))
    turn = float(c((0, 0), (.16, 35), (.80, 340), (1, 360)))
    # rolls over its front for way 0
    a = math.radians(way)
    axis = V(math.cos(a), math.sin(a), 0)
    torso(pose, 6 + 58*tuck, -12*(1-tuck), nod=34*tuck)
    pose.D['hips'] = around(axis, turn) @ pose.D['hips']
    for s, x in (('L', 1), ('R', -1)):
        pose.D['thigh.'+s] = rot(-112*tuck - 4, 0, x*10*tuck)
        pose.D['shin.'+s] = rot(118*tuck + 6)
        pose.D['foot.'+s] = rot(14*tuck)
        pose.D['upper_arm.'+s] = rot(-58*tuck - 18, -x*(14 - 4*tuck), -x*18*tuck)
        pose.D['forearm.'+s] = rot(-74*tuck - 24)
    return pose.settle(float(c((0, 0), (.2, .01), (.8, .01), (1, 0))))

def around(axis, degrees):
    x, y, z = axis
    a = math.radians(degrees)
    c, s = math.cos(a), math.sin(a)
    k = np.array([[0, -z, y], [z, 0, -x], [-y, x, 0]])
    return np.eye(3) + s*k + (1-c) * (k @ k)

def fly_up(u):
    """Hanging from the wings, climbing."""
    pose = Pose()
    w = sin(u)
    w2 = sin(u, .2)
    pose.off = V(0, 0, .03 + .015*w)
    torso(pose, -4 + 2*w, 0, nod=-8)
    air(pose, (.04 + .02*w2, -.03 + .01*w, 42 + 5*w), (.10 - .02*w2, .03, 56 - 5*w), .10)
    for s, x in (('L', 1), ('R', -1)):
        fist(pose, s, (x*(.30 + .01*w), .02, .60 + .015*w2), (x*.5, -.1, -.85), (x*.1, -1, .1))
    return pose

def fly_forward(u):
    """Lying on the air, arms along the body; the game banks it."""
    pose = Pose()
    w = sin(u)
    w2 = sin(u, .2)
    pose.D['root'] = rot(62 + 1.5*w)
    pose.off = V(0, 0, .05)
    torso(pose, -10, 0, nod=-34)
    for s, x in (('L', 1), ('R', -1)):
        pose.D['thigh.'+s] = rot(6 + 5*x*w, 0, x*3)
        pose.D['shin.'+s] = rot(14 + 6*x*w2)
        pose.D['foot.'+s] = rot(38)
        pose.D['upper_arm.'+s] = rot(28 + 3*w2, x*(10 + 2*w))
        pose.D['forearm.'+s] = rot(-8)
    return pose

def fly_down(u):
    """Gliding to the ground, feet first."""
    pose = Pose()
    w = sin(u)
    w2 = sin(u, .2)
    pose.off = V(0, 0, .02)
    torso(pose, 8 + 2*w, 0, nod=10)
    air(pose, (-.08, .09 + .01*w, 8), (.06, .05 - .01*w, 24), .13)
    for s, x in (('L', 1), ('R', -1)):
        fist(pose, s, (x*(.33 + .01*w2), 0, .74 + .015*w), (x*.95, -.05, -.2), (0, -1, .1))
    return pose

def towards(way, speed):
    a = math.radians(way)
    return speed*math.sin(a), -speed*math.cos(a), 0

STEPS = ((.01, 'PlaySoundPlayerRun'), (.22, 'PlaySoundPlayerRun'))
WAYS = {
    'Forward': 0, 'Forward Left': 45, 'Left': 90, 'Back Left': 135, 'Back': 180, 'Back Right': -135, 'Right': -90,
    'Forward Right': -45,
}
CLIPS = (
    [Clip('Idle', 2.8, idle, True)]
    + [Clip('Run ' + n, .42, lambda u, w=w: run(u, w), True, STEPS, towards(w, 3.5)) for n, w in WAYS.items()]
    + [
        Clip('Jump', .30, jump, speed=(0, 0, 3)),
        Clip('Fall', .8, fall, True, speed=(0, 0, -3)),
        Clip('Land', .30, land),
    ]
    + [
        Clip('Spin ' + n, .5, lambda u, w=w: spin(u, w), speed=towards(w, 3))
        for n, w in (('Forward', 0), ('Left', 90), ('Right', -90), ('Back', 180))
    ]
    + [
        Clip('Fly Up', 1.0, fly_up, True, speed=(0, 0, 4)),
        Clip('Fly Forward', 1.2, fly_forward, True, speed=(0, -5, 0)),
        Clip('Fly Down', 1.0, fly_down, True, speed=(0, -1, -2)),
    ]
)
