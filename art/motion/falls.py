"""Thirteen deaths. The hit throws the body back, the legs give way, and it lies where the floor is; stars in its eyes
from then on."""
from motion.basics import *
from motion.moves import around

class Death(NamedTuple):
    seconds: float
    way: float              # degrees to its left of the fall: 0 on its face, 180 on its back
    knees: float = 1        # how far the legs fold before it falls
    turn: float = 0         # degrees that it turns on its feet first
    arms: tuple = (20, 60)  # how far they fly up, how far they lie from the body
    leap: float = 0         # off the ground by the hit
    roll: float = 0         # more degrees round the same axis: over its head
    sway: float = 0         # staggers this far first
    at: float = .50         # share of the clip at which it reaches the ground

DEATHS = [
    Death(1.30, 180), Death(1.25, 0), Death(1.30, 90, turn=30), Death(1.30, -90, turn=-30),
    Death(1.60, 180, turn=360, at=.58),
    Death(1.70, 0, 1.9, arms=(-10, 24), at=.62),
    Death(1.40, 180, .0, arms=(-40, 4), at=.52),
    Death(1.40, 0, .0, arms=(-40, 4), at=.52),
    Death(1.35, 180, .4, arms=(60, 90), leap=.34, at=.50),
    Death(1.55, 180, .6, arms=(40, 80), leap=.42, roll=-360, at=.56),
    Death(2.10, 180, 1, arms=(30, 70), sway=16, at=.66),
    Death(1.80, 0, .8, 540, (50, 80), at=.64),
    Death(1.60, -90, 1.7, -60, (0, 30), at=.60),
]

def death(d, seed):
    r = np.random.default_rng(seed)
    limp = {s: r.uniform(-1, 1, 5) for s in 'LR'}
    sign = math.cos(math.radians(d.way))
    a = math.radians(d.way)
    axis = V(math.cos(a), math.sin(a), 0)
    def pose(u):
        c = keys(u)
        t = d.at
        p = Pose()
        hit = float(c((0, 0), (.07, 1), (.18, .3), (t*.6, 0), (1, 0)))
        down = float(c((0, 0), (t*.45, .10), (t, 1), (t + .07, .93), (t + .14, 1), (1, 1)))
        fold = d.knees * float(c((0, 0), (t*.25, .1), (t*.70, 1), (t, .5), (1, 0)))
        loose = float(c((0, 0), (t, .5), (t + .14, 1), (1, 1)))
        bounce = float(c((0, 0), (t - .01, 0), (t + .05, 1), (t + .12, 0), (1, 0)))
        wobble = d.sway * math.sin(u / t * 4*math.pi) * float(c((0, 0), (.1, 1), (t*.7, 1), (t*.9, 0), (1, 0)))
        angle = (78 if sign < .5 else 82)*down - d.roll*float(c((0, 0), (.10, 0), (t, 1), (1, 1)))
        face_down = down * max(0, sign)    # then the head rolls to one side
        p.D['hips'] = around(axis, angle) @ rot(-10*hit, wobble, d.turn * float(c((0, 0), (.08, 0), (t*.8, 1), (1, 1))))
        bend = 14*fold - 16*hit + 6*bounce
        p.D['spine'] = rot(bend*.6, wobble*.3)
        p.D['chest'] = rot(bend*.6, 0, 4*loose*limp['L'][4])
        p.D['neck'] = rot(-8*hit + 12*fold - 10*face_down, 0, 24*face_down)
        p.D['head'] = rot(
            -14*hit + 12*fold - 6*face_down + 9*bounce, wobble*-.5, 20*loose*limp['R'][4]*(1 - face_down) + 46*face_down
        )
        for s, x in (('L', 1), ('R', -1)):
            q = limp[s]
            up = d.arms[0]*float(c((0, 0), (t*.35, 1), (t, .7), (1, 0))) + d.arms[1]*loose*(1 + .25*q[0])
            p.D['upper_arm.'+s] = rot(-38*(1-loose) - 22*hit - 14*fold + 16*bounce*sign, -x*(up - 12*(1-loose)), 0)
            p.D['forearm.'+s] = rot(-44*(1-loose) - 12 - 18*loose*abs(q[1]), 0, x*10*q[1]*loose)
            flop = loose * (.6 + .4*q[2]) * (1 if d.knees else .15)
            p.D['thigh.'+s] = rot(
                -34*fold + 8*hit - 20*flop*(sign < .5) - 14*bounce, 0, x*(4 + 16*flop)
            ) @ rot(0, -x*8*flop)
            p.D['shin.'+s] = rot(62*fold + 30*flop*(.5 + .5*q[3]) + 10*bounce)
            p.D['foot.'+s] = rot(-14*fold + 26*loose)
        if u > t*.85:
            p.face('dead')
        else:
            p.blink(min(1, 1.4*hit + fold*.5))
        slide = .22*float(c((0, 0), (t, 1), (1, 1.05)))
        p.off = V(math.sin(a)*slide, -math.cos(a)*slide, 0)
        lift = d.leap * 4 * max(0, u/t) * max(0, 1 - u/t) + .035*bounce + .004
        return p.settle(lift)
    return pose

CLIPS = [Clip('Death %d' % (i + 1), d.seconds, death(d, i + 1)) for i, d in enumerate(DEATHS)]
