"""Before the player: the lobby, portraits, and the end of a match. Nothing is aimed here, so the hips are free."""
from motion.basics import *
from motion.moves import around, air

# ------------------------------------------------------------------ the lobby: one way to stand for each thing in the
# hands
# fist on the hip: place, arm, thumb side, elbow
HIP = ((.245, -.045, .545), (-.55, -.45, -.70), (-.35, -.50, .75), (1, .35, .1))

def other(h):
    return tuple((-x, y, z) for x, y, z in h)

def weight(pose, u, hip=-.022, lean=-3, yaw=12, tilt=-3, nod=3, head=-2, head_tilt=5):
    """Weight on one leg, breathing; returns two slow swings for the hands."""
    b, b2 = sin(u), sin(u, .09)
    pose.off = V(hip, 0, -.014 + .004*b)
    torso(pose, lean + 1.2*b, yaw, tilt, nod=nod - 1.2*b2, head=head + 2.5*sin(u, .2), head_tilt=head_tilt + b2)
    pose.D['hips'] = pose.D['hips'] @ rot(0, -math.copysign(5, hip), 4)
    pose.D['shoulder.L'] = rot(0, -4 - 1.5*b2)
    pose.D['shoulder.R'] = rot(0, 3 + 1.5*b2)
    # s: which side is free
    s = -1 if hip > 0 else 1
    a, c = ('L', 'R') if s > 0 else ('R', 'L')
    pose.feet[a] = (V(s*.165, -.045, .09), rot(0, 0, s*24), V(s*.45, -1, 0))
    pose.feet[c] = (V(-s*.105, .02, .09), rot(0, 0, -s*14), V(-s*.25, -1, 0))
    return b, b2

def hands(pose, right, left, b=0, b2=0):
    for s, h, up in (('R', right, .006*b2), ('L', left, .003*b)):
        pose.hands[s] = (V(*h[0]) + V(0, 0, up), *(V(*x) for x in h[1:]))

def lobby(right, left=HIP, **way):
    def pose(u):
        p = Pose()
        hands(p, right, left, *weight(p, u, **way))
        blinks(p, u, .42, .90, width=.013)
        return p
    return pose

ELB = (-.75, .25, -.9)
ELL = (.75, .25, -.9)
SHOULDERED = ((-.345, -.165, .700), (-.26, -.10, .95), (.80, .55, .2), ELB)                # muzzle up beside the head
LOBBY = {
    'None': lobby(other(HIP), HIP, yaw=4, head_tilt=4),
    'Smg': lobby(SHOULDERED),
    'Pistol': lobby(((-.320, -.200, .720), (-.10, -.25, .96), (.55, .80, .2), ELB)),
    'Sniper': lobby(((-.350, -.130, .640), (-.30, .04, .95), (.80, .55, .2), ELB), yaw=8),
    'Shotgun': lobby(((-.350, -.140, .660), (-.34, .00, .94), (.80, .55, .2), ELB)),
    'Machinegun': lobby(
        ((-.170, -.150, .560), (.30, -.88, -.30), (.15, -.25, .95), ELB),
        ((-.010, -.300, .620), (-.80, -.50, .10), (.25, -.90, -.2), ELL),
        yaw=-14, lean=-5,
    ),
    'Knife': lobby(((-.330, -.170, .650), (-.35, -.70, .55), (-.55, .10, .83), ELB), yaw=6),
    'Grenade': lobby(((-.260, -.280, .740), (.05, -.55, .83), (.20, -.60, .40), ELB), yaw=10, head=-8),
    'Rpg': lobby(((-.260, -.140, .600), (-.12, -.62, .77), (.05, .77, .62), ELB), yaw=2, lean=-5),
    'Bow': lobby(
        other(HIP), ((.330, -.150, .560), (.45, -.85, -.30), (.25, -.15, .95), ELL), yaw=-8, hip=.022, tilt=3,
        head_tilt=-5,
    ),
    'Shield': lobby(
        ((-.330, -.120, .640), (-.35, -.75, .50), (-.50, .10, .85), ELB),
        ((.240, -.220, .520), (.42, -.90, .02), (0, .05, 1), ELL),
        yaw=2, lean=-4,
    ),
}

# ------------------------------------------------------------------ portraits: still, but alive
def portrait(right, left, glad=False, **way):
    def pose(u):
        p = Pose()
        hands(p, right, left, *weight(p, u, **way))
        if glad:
            p.face('glad')
        else:
            blinks(p, u, .62, width=.015)
        return p
    return pose

SALUTE = ((-.355, -.175, 1.080), (.42, -.12, .86), (.75, -.45, .3), (-1, .1, -.2))
CROSS_R = ((.075, -.215, .700), (.92, -.25, .12), (.1, -.45, .9), (-.8, -.1, -.6))
CROSS_L = ((-.070, -.235, .665), (-.92, -.25, .12), (-.1, -.45, .9), (.8, -.1, -.6))
FIST_UP = ((-.365, -.120, .980), (-.10, -.10, .99), (.75, -.50, .1), (-1, .2, -.3))
POINT = ((-.190, -.345, .800), (.06, -1, .10), (.1, .1, 1), ELB)
CHEEK = ((.215, -.300, .840), (-.10, -.45, .88), (-.70, -.50, -.2), ELL)
BEHIND = ((.300, .150, .640), (.3, .8, .1), (0, 0, 1), (.7, .3, -.9))
POSES = [
    portrait(SALUTE, HIP, yaw=8),
    portrait(CROSS_R, CROSS_L, yaw=-10, lean=-5, head_tilt=3, nod=0),
    portrait(FIST_UP, HIP, True, yaw=16, tilt=-6, head_tilt=8, nod=-2),
    portrait(other(HIP), HIP, yaw=-12, lean=-7, nod=-2, hip=.022, tilt=3, head_tilt=-5),
    portrait(POINT, HIP, yaw=26, head=-4, tilt=-5, head_tilt=9),
    portrait(other(CHEEK), CHEEK, True, yaw=6, lean=2, head_tilt=10, nod=4),
]

def ranking(u):
    """Waves to the player, then fists on the hips."""
    pose = Pose()
    c = keys(u)
    k = float(c((0, 0), (.12, 1), (.55, 1), (.68, 0), (1, 0)))
    wave = math.sin(u*2*math.pi*7) * k
    b, b2 = weight(pose, u, yaw=6 + 8*k, tilt=-3 - 3*k, head_tilt=5 + 4*k)
    up = ((-.385, -.150, 1.030), (-.15, -.15, .97), (.55, -.80, .1), (-1, .2, -.3))
    hands(pose, tuple(tuple(V(*x)*(1-k) + V(*y)*k) for x, y in zip(other(HIP), up)), HIP, b, b2)
    pose.hands['R'] = (
        pose.hands['R'][0] + V(-.035*wave, 0, -.010*abs(wave)),
        pose.hands['R'][1] + V(-.35*wave, 0, 0),
        *pose.hands['R'][2:],
    )
    return pose.face('glad') if .14 < u < .54 else pose

# ------------------------------------------------------------------ the end of a match
def cheer(u, high=.16, spin=0):
    """Two hops with both fists in the air."""
    pose = Pose()
    v = (2*u) % 1
    c = keys(v)
    up = float(c((0, 0), (.16, 0), (.46, 1), (.76, 0), (1, 0)))
    squat = float(c((0, .3), (.12, 1), (.20, 0), (.72, 0), (.84, 1), (1, .3)))
    pose.off = V(0, 0, high*up - .075*squat - .015)
    torso(
        pose, 4 + 16*squat - 8*up, 0, (6 if u < .5 else -6)*up, nod=-6*up + 4*squat, head_tilt=(5 if u < .5 else -5)*up
    )
    if spin:
        pose.D['root'] = around((0, 0, 1), spin * float(keys(u)((0, 0), (.08, 0), (.38, 1), (1, 1))))
    kick = up if u < .5 else -up
    h = high*up
    air(
        pose,
        (.02 + .10*max(0, kick), h + .10*max(0, kick), 14*up + 34*max(0, kick)),
        (.02 + .10*max(0, -kick), h + .10*max(0, -kick), 14*up + 34*max(0, -kick)),
        .135,
    )
    for s, x in (('L', 1), ('R', -1)):
        fist(
            pose, s, (x*(.37 + .01*up), -.10 - .03*squat, .90 + .10*up - .07*squat), (x*.20, -.10, .97),
            (-x*.75, -.50, .1), (x*1, .2, -.3),
        )
    return pose.face('glad')

def shrug(u):
    """Even: looks left and right, lifts both hands."""
    pose = Pose()
    c = keys(u)
    k = float(c((0, 0), (.18, 1), (.42, 1), (.58, 0), (1, 0)))
    b, b2 = weight(pose, u, yaw=2, tilt=0, head=14*sin(u, .55)*(1-k), head_tilt=9*k, nod=2)
    for s, x in (('L', 1), ('R', -1)):
        pose.D['shoulder.'+s] = rot(0, -x*16*k)
    low = ((-.265, -.10, .530), (-.35, -.35, -.87), (0, -.95, .2), ELB)
    high = ((-.355, -.190, .700), (-.72, -.60, .30), (-.35, -.1, .93), (-.5, .3, -1))
    r = tuple(tuple(V(*a)*(1-k) + V(*e)*k) for a, e in zip(low, high))
    hands(pose, r, other(r), b, b2)
    blinks(pose, u, .12, .62, .66)
    return pose

def slump(u, deep=1):
    """Lost: arms hang, a sigh, a kick at a stone."""
    pose = Pose()
    c = keys(u)
    sigh = float(c((0, 0), (.16, 1), (.34, 0), (1, 0)))
    kick = float(c((0, 0), (.55, 0), (.64, -.5), (.72, 1), (.82, .2), (.92, 0), (1, 0)))
    b = sin(u)
    pose.off = V(.012*min(1, abs(kick)*2), 0, -.035 + .018*sigh)
    torso(pose, 20*deep - 12*sigh + b, 3*sin(u, .3), 0, nod=20*deep - 8*sigh, head=5*sin(u*2, .1))
    pose.feet['L'] = (V(.125, .01, .09), rot(0, 0, 12), V(.2, -1, 0))
    pose.feet['R'] = (
        V(-.125, -.01 - .17*kick, .09 + .05*abs(kick)), rot(-14*max(0, kick) + 24*max(0, -kick), 0, -8), V(-.2, -1, 0)
    )
    for s, x in (('L', 1), ('R', -1)):
        pose.D['shoulder.'+s] = rot(6, x*(8 - 10*sigh))
        fist(pose, s, (x*(.225 + .01*b), -.02 - .05*kick*x, .475 + .02*sigh), (x*.25, -.22, -.93), (-x*.2, -.95, .2))
    pose.blink(.35 + .05*b + .6*max(math.exp(-((u - q) / .02)**2) for q in (.2, .5)))
    return pose

def hero(u):
    """Best of the winners: a jump with a whole turn, then fists on the hips and a proud chest."""
    k = float(keys(u)((0, 0), (.42, 0), (.52, 1), (.92, 1), (1, 0)))
    if u < .44:
        p = cheer(min(.5, u * .5/.44), .30, 360)
        return p
    p = Pose()
    b, b2 = weight(p, (u - .44) * 1.8, yaw=4, lean=-7, nod=-4, head_tilt=4)
    high = ((-.370, -.120, .900), (-.20, -.10, .97), (.75, -.50, .1), (-1, .2, -.3))
    r = tuple(tuple(V(*x)*(1-k) + V(*y)*k) for x, y in zip(high, other(HIP)))
    hands(p, r, other(r), b, b2)
    return p.face('glad')

def wipe(u):
    """Best of the losers: wipes the brow, then a fist on the heart, both with the hand that holds no gun."""
    pose = Pose()
    c = keys(u)
    k = float(c((0, 0), (.14, 1), (.34, 1), (.50, 0), (1, 0)))
    heart = float(c((0, 0), (.46, 0), (.58, 1), (.90, 1), (1, 0)))
    b, b2 = weight(pose, u, yaw=4, nod=4 + 6*k - 4*heart, lean=-1 + 6*k, head=-6*k)
    rest = ((-.250, -.09, .520), (-.30, -.35, -.87), (0, -.95, .2), ELB)
    brow = ((-.230, -.385, 1.150), (.80, -.10, .45), (.3, -.6, .6), (-1, -.2, -.2))
    chest = ((.020, -.235, .730), (.90, -.30, .20), (.1, -.35, .93), (-.8, 0, -.6))
    r = [V(*a)*(1 - k - heart) + V(*w)*k + V(*h)*heart for a, w, h in zip(rest, brow, chest)]
    r[0][0] += .10*math.sin(max(0, min(1, (u - .14)/.2))*math.pi)*k
    hands(pose, rest, other(r), b, b2)
    blinks(pose, u, .2, .26, .6, width=.03)
    return pose

def nodding(u):
    """Arms crossed, a nod."""
    pose = Pose()
    c = keys(u)
    n = float(c((0, 0), (.20, 0), (.28, 1), (.36, .2), (.44, 1), (.54, 0), (1, 0)))
    hands(pose, CROSS_R, CROSS_L, *weight(pose, u, yaw=-4, lean=-5, nod=-2 + 12*n, head_tilt=3))
    blinks(pose, u, .30, .42, .8, width=.03)
    return pose

def clap(u):
    pose = Pose()
    b, b2 = weight(pose, u, yaw=2, lean=2, tilt=0, head_tilt=5*sin(u))
    k = .5 + .5*math.cos(u*2*math.pi*6)
    half = lambda x: ((x*(.060 + .085*k), -.290, .730 + .01*k), (-x*.45, -.85, .28), (0, -.2, .98), (x*.9, .1, -.6))
    hands(pose, half(-1), half(1), b, b2)
    return pose.face('glad')

# ------------------------------------------------------------------ faces, over any body
def face(u):
    pose = Pose()
    blinks(pose, u, .30, .72, .765, width=.012)
    return pose

OVER = [
    ('Game Over Win', 1.2, cheer),
    ('Game Over Draw', 3.0, shrug),
    ('Game Over Lose', 3.2, slump),
    ('Game Over Win Best', 3.0, hero),
    ('Game Over Lose Best', 3.4, wipe),
    ('Game Over Draw Best', 3.0, nodding),
    ('Game Over Draw Second', 2.0, clap),
]
CLIPS = (
    [Clip('Lobby ' + n, 3.0, f, True) for n, f in LOBBY.items()]
    + [Clip('Pose%d_Screenshot' % (i + 1), 2.4, f, True) for i, f in enumerate(POSES)]
    + [Clip('RankingAnim', 4.0, ranking, True)] + [Clip(n, s, f, True) for n, s, f in OVER]
    + [Clip('Face', 4.0, face, True), Clip('Face Dead', .1, lambda u: Pose().face('dead'))]
)
