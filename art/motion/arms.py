"""Weapons in the hands: holding, aiming, shooting, reloading and changing them. A match shows these from the spine up,
over any way of moving."""
from motion.basics import *

LARGE = 1.35      # how much larger weapons are in a match than on their own: socket_hand.R/Grip in Gameplay/Body.prefab

# ------------------------------------------------------------------ guns for two hands
class Gun(NamedTuple):
    """Right fist for the upright body and yaw, pitch, roll of the barrel, carried and aimed; where the left hand holds
    it, measured from the right."""
    carry: tuple
    carry_turn: tuple
    aim: tuple
    change: float           # seconds to bring it up
    shot: float
    kick: float = 1.0
    yaw: float = -30        # of the chest
    fore: tuple = (0, -.185, .060)
    pump: float = 0         # how far the left hand pulls back after a shot
    reload: tuple = ()      # seconds, then where the left hand is when: (share, place)

MAGAZINE = (
    (0, 'fore'), (.12, 'magazine'), (.20, 'magazine'), (.32, 'below'), (.46, 'belt'), (.54, 'belt'), (.70, 'below'),
    (.77, 'magazine'), (.86, 'bolt'), (.91, 'bolt back'), (1, 'fore'),
)
SHELLS = (
    ((0, 'fore'),)
    + tuple(
        k for i in range(4)
        for k in ((.07 + i*.20, 'belt'), (.12 + i*.20, 'belt'), (.20 + i*.20, 'port'), (.23 + i*.20, 'port'))
    )
    + ((.90, 'fore'), (.94, 'pumped'), (1, 'fore'))
)
BOX = (
    (0, 'fore'), (.07, 'lid'), (.12, 'lid up'), (.22, 'magazine'), (.26, 'magazine'), (.34, 'below'), (.44, 'belt'),
    (.50, 'belt'), (.62, 'below'), (.67, 'magazine'), (.74, 'lid up'), (.79, 'lid'), (.87, 'bolt'), (.91, 'bolt back'),
    (.94, 'bolt'), (1, 'fore'),
)
PLACES = {
    'magazine': (0, -.135, -.045), 'below': (.03, -.150, -.150), 'bolt': (.060, -.020, .135),
    'bolt back': (.060, .060, .135), 'port': (.010, -.110, .030), 'pumped': (0, -.115, .050),
    'lid': (.020, -.060, .215), 'lid up': (.040, -.030, .275),
}
BELT = (.170, -.060, .495), (.25, -.35, -.90), (0, -.85, .30)      # the pouch at its left, for the whole body

GUNS = {
    'Smg': Gun(
        (-.155, -.275, .685), (-20, -25, -26), (-.140, -.270, .770), .2, .2, .7, -40, (0, -.150, .040),
        reload=(2, MAGAZINE),
    ),
    'Sniper': Gun(
        (-.155, -.250, .675), (-18, -25, -22), (-.135, -.250, .770), .533, 1.0, 1.5, -42, (0, -.150, .040),
        reload=(2.767, MAGAZINE),
    ),
    'Machinegun': Gun((-.170, -.205, .595), (-12, -14, -12), (-.170, -.210, .640), .2, .267, .8, -40, reload=(6, BOX)),
    'Shotgun': Gun(
        (-.155, -.260, .675), (-20, -24, -24), (-.140, -.260, .770), .467, .5, 1.8, -40, (0, -.160, .035), .08,
        (4, SHELLS),
    ),
    'Pistol': Gun(
        (-.150, -.290, .700), (-18, -28, -24), (-.130, -.310, .790), .4, .267, 1.2, -34, (.020, -.015, -.020),
        reload=(2, (
            (0, 'fore'), (.15, 'grip'), (.25, 'under'), (.45, 'belt'), (.55, 'belt'), (.72, 'under'), (.78, 'grip'),
            (.88, 'slide'), (.93, 'slide back'), (1, 'fore'),
        )),
    ),
}
PLACES.update({
    'grip': (.010, .030, -.110), 'under': (.03, .04, -.18), 'slide': (.035, -.05, .13), 'slide back': (.035, .03, .13)
})

def with_gun(g, aim=0, breath=0, kick=0, lean=6, move=(0, 0, 0), turn=(0, 0, 0), nod=0, fore=(0, 0, 0)):
    """aim: 0 carried, 1 aimed; kick: 1 at the shot; move, turn and fore come on top."""
    pose = Pose()
    mix = lambda a, b: V(*a) * (1-aim) + V(*b) * aim
    k = kick * g.kick
    pose.off = V(0, .006*k, -.022 - .004*k)
    torso(pose, lean - 4*k + 1.2*breath, g.yaw, 0, nod=2 - 2*k + nod, head_tilt=4*aim)
    pose.D['shoulder.R'] = rot(0, 3*k, -5*k)
    stand(pose, .045, 14, -.070, .060)
    gun(
        pose,
        mix(g.carry, g.aim) + V(*move) + V(0, .032*k, .006*k + .004*breath),
        *(mix(g.carry_turn, (0, 0, 0)) + V(*turn) + V(0, -6*k, 0)),
        fore=V(*g.fore) + V(*fore),
    )
    return pose

def left_hand(pose, g, u, rows):
    """Leads the left hand through places on the gun and the body."""
    grip, d, up, _ = pose.hands['R']
    side = np.cross(up, d)
    gun_hand = np.concatenate([side*-.80 + d*.50 + up*.10, d])
    def at(place):
        if place == 'belt':
            return np.concatenate(BELT)
        x, y, z = g.fore if place == 'fore' else V(*PLACES[place])*LARGE
        return np.concatenate([grip + side*x - d*y + up*z, gun_hand])
    v = curve([(t, at(k)) for t, k in rows], u, False)
    pose.hands['L'] = (v[:3], v[3:6], v[6:], pose.hands['L'][3])
    return pose

def recoil(u):
    return float(curve([(0, .55), (.14, 1), (.45, .35), (.75, -.06), (1, 0)], u, False))

def gun_clips(name, g):
    def hold(u):
        return with_gun(g, 0, sin(u))
    def aim(u):
        return with_gun(g, 1, .6*sin(u))
    def shoot(u):
        c = keys(u)
        return with_gun(
            g, 1,
            kick=recoil(min(1, u * max(1, g.shot*2.5))),
            fore=(0, g.pump * float(c((0, 0), (.35, 0), (.55, 1), (.85, 0), (1, 0))), 0),
        )
    def change(u):
        k = float(keys(u)((0, 1), (.6, .05), (1, 0)))
        return with_gun(g, .35*(1-k), move=(0, .05*k, -.12*k), turn=(30*k, 42*k, 0), nod=6*k)
    def reload(u):
        c = keys(u)
        k = float(c((0, 0), (.10, 1), (.84, 1), (1, 0)))
        jolt = float(c((0, 0), (.74, 0), (.78, 1), (.84, 0), (1, 0)))
        return left_hand(
            with_gun(g, .3, .4*sin(3*u), move=(0, .01*k, .012*jolt), turn=(14*k, -16*k - 4*jolt, 20*k), nod=12*k), g, u,
            g.reload[1],
        )
    s = g.reload[0]
    swap = {k: t*s for t, k in g.reload[1]}
    out = [t*s for t, k in g.reload[1] if k in ('below', 'under')]
    calls = (
        ((.05, 'IK_SetWeight', 0.0),)
        + tuple((t, 'DoAnimationCallback', i) for i, t in enumerate((out[0], swap['belt']) if out else ()))
        + ((s - .1, 'IK_SetWeight', 1.0),)
    )
    return [
        Clip('Hold ' + name, 2.4, hold, True),
        Clip('Aim ' + name, 2.4, aim, True),
        Clip('Shoot ' + name, g.shot, shoot),
        Clip('Reload ' + name, s, reload, events=calls),
        Clip('Change ' + name, g.change, change),
    ]

# ------------------------------------------------------------------ everything else: tables of key poses
def key_pose(yaw, lean, right, left, nod=2, tilt=0):
    """yaw and lean of the chest; each fist as (place for the upright body, where its arm points, where its thumb side
    points)"""
    return np.concatenate([
        (yaw, lean, nod, tilt), *[np.concatenate([np.array(x, float) for x in hand]) for hand in (right, left)]
    ])

def act(rows, u, breath=0):
    """Moves the upper body through (share, key pose) rows."""
    v = curve(rows, u, False) if len(rows) > 1 else rows[0][1]
    pose = Pose()
    yaw, lean, nod, tilt = v[:4]
    pose.off = V(0, 0, -.024)
    torso(pose, lean + 1.2*breath, yaw, tilt, nod=nod)
    stand(pose, .050, 16, -.070, .060)
    for s, h in (('R', v[4:13]), ('L', v[13:22])):
        fist(pose, s, h[:3] + V(0, 0, .004*breath), h[3:6], h[6:9])
    return pose

def blend(a, b, k):
    return a * (1-k) + b * k

def changing(hold):
    low = hold.copy()
    low[1] += 10
    low[2] += 8
    low[4:7] += (.02, .10, -.13)
    low[13:16] += (.03, .06, -.08)
    return [(0, low), (.6, blend(low, hold, .95)), (1, hold)]

def kind(name, hold, aim, change, *more):
    return [
        Clip('Hold ' + name, 2.4, lambda u: act([(0, hold)], 0, sin(u)), True),
        Clip('Aim ' + name, 2.4, lambda u: act([(0, aim)], 0, .6*sin(u)), True),
        Clip('Change ' + name, change, lambda u: act(changing(hold), u)),
        *more,
    ]

KNIFE = key_pose(
    -10, 7,
    ((-.20, -.20, .665), (.35, -.88, .30), (-.15, -.25, .95)),
    ((.16, -.21, .690), (-.45, -.80, .35), (.05, -.30, .95)),
)
KNIFE_AIM = key_pose(
    -26, 9,
    ((-.22, -.14, .730), (.45, -.85, .20), (-.20, -.55, .80)),
    ((.13, -.29, .720), (-.35, -.90, .25), (.05, -.30, .95)),
)
SLASH = [
    (0, KNIFE),
    (.17, key_pose(
        -46, 4,
        ((-.33, .00, .790), (-.45, -.35, .80), (-.45, .45, .75)),
        ((.15, -.27, .720), (-.3, -.9, .3), (0, -.3, .95)),
        0,
    )),
    (.34, key_pose(
        4, 12,
        ((-.07, -.34, .710), (.55, -.82, .10), (-.62, -.76, .15)),
        ((.20, -.12, .640), (-.2, -.8, .1), (0, -.3, .95)),
        4,
    )),
    (.50, key_pose(
        36, 12,
        ((.10, -.27, .600), (.92, -.30, -.25), (.10, -.95, .10)),
        ((.26, .02, .600), (.2, -.7, -.3), (0, -.3, .95)),
        4,
    )),
    (1, KNIFE),
]
BACKHAND = [
    (0, KNIFE),
    (.20, key_pose(
        40, 6,
        ((.10, -.26, .720), (.90, -.40, .20), (.25, -.35, .90)),
        ((.24, -.02, .620), (.2, -.8, -.2), (0, -.3, .95)),
        0,
    )),
    (.38, key_pose(
        -8, 14,
        ((-.14, -.34, .690), (.10, -.98, .05), (.80, -.60, .10)),
        ((.20, -.14, .660), (-.2, -.8, .1), (0, -.3, .95)),
        5,
    )),
    (.54, key_pose(
        -44, 13,
        ((-.35, -.10, .640), (-.85, -.45, -.20), (.10, -.95, .25)),
        ((.15, -.26, .700), (-.3, -.9, .3), (0, -.3, .95)),
        5,
    )),
    (1, KNIFE),
]

SHIELD = key_pose(
    -16, 6,
    ((-.26, -.09, .600), (-.15, -.92, -.25), (-.15, -.30, .95)),
    ((.155, -.270, .600), (.12, -1, .04), (0, .05, 1)),
)
SHIELD_AIM = key_pose(
    -34, 10,
    ((-.27, -.02, .640), (-.15, -.85, .10), (-.20, .10, .95)),
    ((.060, -.330, .640), (-.05, -1, .05), (0, .05, 1)),
    0,
)
HAMMER = [
    (0, SHIELD),
    (.20, key_pose(
        -46, 0,
        ((-.37, .04, .840), (-.45, .10, .88), (-.30, .85, .40)),
        ((.12, -.30, .620), (0, -1, .05), (0, .05, 1)),
        -2,
    )),
    (.37, key_pose(
        20, 18,
        ((-.12, -.35, .650), (.15, -.90, -.40), (.05, -.90, .42)),
        ((.22, -.16, .570), (.45, -.88, 0), (0, .05, 1)),
        6,
    )),
    (.48, key_pose(
        24, 19,
        ((-.10, -.33, .600), (.15, -.85, -.50), (.05, -.97, .15)),
        ((.22, -.15, .570), (.45, -.88, 0), (0, .05, 1)),
        6,
    )),
    (1, SHIELD),
]
BASH = [
    (0, SHIELD),
    (.20, key_pose(
        18, 2,
        ((-.27, -.05, .620), (-.2, -.85, -.1), (-.2, 0, 1)),
        ((.19, -.17, .640), (.30, -.95, .05), (0, .05, 1)),
        0,
    )),
    (.36, key_pose(
        -52, 17,
        ((-.30, .06, .640), (-.3, -.8, .1), (-.3, .3, .9)),
        ((.040, -.430, .680), (-.10, -1, .10), (0, .10, 1)),
        4,
    )),
    (.5, key_pose(
        -50, 16,
        ((-.30, .06, .640), (-.3, -.8, .1), (-.3, .3, .9)),
        ((.045, -.415, .675), (-.10, -1, .10), (0, .10, 1)),
        4,
    )),
    (1, SHIELD),
]

GRENADE = key_pose(
    -10, 5,
    ((-.150, -.245, .690), (.40, -.75, .55), (-.10, -.45, .88)),
    ((.14, -.220, .660), (-.45, -.80, .30), (.05, -.30, .95)),
)
COCKED = key_pose(
    -46, -2,
    ((-.355, .050, .860), (-.35, .20, .90), (-.15, .50, .85)),
    ((.110, -.370, .760), (-.05, -1, .15), (.15, 0, 1)),
    0,
)
NEXT = key_pose(     # takes another one from the belt
    -6, 8,
    ((-.190, -.050, .510), (-.20, -.35, -.90), (0, -.90, .30)),
    ((.16, -.18, .640), (-.3, -.8, .2), (0, -.3, .95)),
    10,
)
THROW = [
    (0, COCKED),
    (.09, key_pose(
        14, 18,
        ((-.120, -.350, .800), (.10, -.95, .10), (0, -.30, .95)),
        ((.23, -.10, .620), (.1, -.8, -.3), (0, -.3, .95)),
        0,
    )),
    (.22, key_pose(
        34, 22,
        ((.050, -.290, .570), (.45, -.70, -.55), (.10, -.75, .60)),
        ((.27, .03, .580), (.3, -.6, -.6), (0, -.3, .95)),
        2,
    )),
    (.46, NEXT),
    (.56, NEXT),
    (1, GRENADE),
]

# The launcher lies on the right shoulder, beside the head
RPG = key_pose(
    -44, 4,
    ((-.225, -.165, .655), (.10, -1, .16), (.05, .16, 1)),
    ((-.060, -.350, .700), (-.75, -.60, .15), (0, -1, .1)),
    0, 3,
)
RPG_AIM = key_pose(
    -48, 4, ((-.215, -.180, .690), (0, -1, 0), (.02, 0, 1)), ((-.060, -.365, .740), (-.75, -.60, .10), (0, -1, 0)), 0, 4
)
UP = ((-.200, -.190, .600), (.22, -.86, .46), (.10, .46, .88))       # muzzle up and inwards, to put the next rocket in

def rpg(u):
    kick = RPG_AIM.copy()
    kick[1] -= 12
    kick[4:7] += (0, .075, .015)
    back = ((.24, .08, .62), (.3, .5, -.8), (0, -.8, .2))
    muzzle = ((-.010, -.360, .850), (-.2, -.85, .5), (-.5, .2, .85))
    rows = [
        (0, blend(RPG_AIM, kick, .6)),
        (.03, kick),
        (.13, RPG_AIM),
        (.26, key_pose(-30, 2, UP, ((.10, -.30, .700), (-.4, -.8, .2), (0, -.6, .8)), 4)),
        (.38, key_pose(-18, 2, UP, back, 2)),
        (.44, key_pose(-18, 2, UP, back, 2)),
        (.58, key_pose(-38, 0, UP, muzzle, -4)),
        (.70, key_pose(-42, 4, UP, ((-.060, -.340, .780), (-.2, -.85, .3), (-.5, .2, .85)), 0)),
        (.80, key_pose(-42, 4, UP, ((-.060, -.330, .760), (-.4, -.85, .1), (-.4, -.2, .85)), 0)),
        (1, RPG),
    ]
    return act(rows, u)

def bow(draw, hand=None, breath=0, lower=0):
    """Left fist carries the bow, right one the string; hand: where the right one is instead."""
    pose = Pose()
    pose.off = V(0, .01*draw, -.030)
    torso(pose, 3 - 3*draw + breath, -48 - 14*draw, 0, nod=2, head_tilt=4*draw)
    stand(pose, .050, 22, -.075, .070)
    d = draw
    b = .004*breath - .06*lower
    x = -.09 - .16*lower
    pose.hands['L'] = (
        V(.055 + x, -.425 + .06*lower, .765 + b), V(0, -1, -.3*lower), V(-.55 - .5*lower, -.3*lower, 1), V(.8, .2, -.6)
    )
    right = np.concatenate([(-.010 + x - .05*d, -.305 + .165*d + .05*lower, .795 + b), (.25, -1, 0), (-.2, 0, 1)])
    # lowered, it lies across: the player then sees it from behind in its full width
    s = min(1, 2*lower)
    side = V(-.80, -.58, .12)
    carried = (V(-.275, -.290, .700 + b), side, V(-.66, .10, .74))
    pose.hands['L'] = (*[blend(a, c, s) for a, c in zip(pose.hands['L'], carried)], pose.hands['L'][3])
    right = blend(right, np.concatenate([carried[0] - side*.15, side, (-.2, 0, 1)]), s)
    if hand:
        k, h = hand
        right = blend(right, np.concatenate([np.array(x, float) for x in h]), k)
    pose.hands['R'] = (right[:3], right[3:6], right[6:], V(-1, .5, .15))
    return pose

LOOSED = ((-.20, .02, .830), (.1, -.9, .4), (-.4, .2, .9))
QUIVER = ((-.30, .13, .830), (.35, .55, .75), (-.4, .6, .5))

def bow_shot(u):
    c = keys(u)
    drawn = float(c((0, 1), (.05, .85), (.30, .25), (.62, 0), (1, .45)))
    away = float(c((0, 0), (.07, 1), (.50, 1), (.62, 0), (1, 0)))
    behind = float(c((0, 0), (.08, 0), (.28, 1), (.36, 1), (.50, .25), (1, 0)))
    h = [tuple(blend(V(*a), V(*b), behind)) for a, b in zip(LOOSED, QUIVER)]
    return bow(drawn, (away, h), lower=float(c((0, 0), (.4, .2), (.65, .5), (1, .5))))

def bow_change(u):
    k = float(keys(u)((0, 1), (1, 0)))
    return bow(.45 * (1-k), lower=.5 + 1.2*k)

HIT = 'DoCheckConditionCallBackOnMelee'
CLIPS = (
    [c for name, g in GUNS.items() for c in gun_clips(name, g)]
    + [
        *kind(
            'Knife', KNIFE, KNIFE_AIM, .5,
            Clip('Shoot Knife', .667, lambda u: act(SLASH, u), events=((.23, HIT, 1),)),
            Clip('Shoot Final Knife', .667, lambda u: act(BACKHAND, u), events=((.26, HIT, 1),)),
        ),
        *kind(
            'Shield', SHIELD, SHIELD_AIM, .367,
            Clip('Shoot Shield', .667, lambda u: act(HAMMER, u), events=((.25, HIT, 0),)),
            Clip('Shoot Final Shield', .667, lambda u: act(BASH, u), events=((.24, HIT, 0),)),
        ),
        *kind(
            'Grenade', GRENADE, COCKED, 1.0,
            Clip('Shoot Grenade', 1.0, lambda u: act(THROW, u), events=((.09, 'ShootActive'),)),
            Clip('Reload Grenade', 1.0, lambda u: act([(0, GRENADE)] + THROW[3:], u)),
        ),
        *kind(
            'Rpg', RPG, RPG_AIM, .6,
            Clip('Shoot Rpg', 3.25, rpg, events=((1.36, 'ShowRocketDemo'), (2.30, 'HideRocketDemo'))),
            Clip(
                'Reload Rpg', 2.8, lambda u: rpg(.13 + .87*u),
                events=((.91, 'ShowRocketDemo'), (1.85, 'HideRocketDemo')),
            ),
        ),
        Clip('Hold Bow', 2.4, lambda u: bow(.45, None, sin(u), .5), True),
        Clip('Aim Bow', 2.4, lambda u: bow(1, None, .6*sin(u)), True),
        Clip('Change Bow', .15, bow_change),
        Clip('Shoot Bow', 1.0, bow_shot, events=((0, 'EnableRopeFollowArrow', 0), (.62, 'EnableRopeFollowArrow', 1))),
        Clip('Reload Bow', 1.0, lambda u: bow_shot(.05 + .95*u), events=((.60, 'EnableRopeFollowArrow', 1),)),
    ]
)
CLIPS = [c._replace(upper=True) for c in CLIPS]
