"""Weapons in the hands: holding, aiming, shooting, reloading and changing them. A match shows these from the spine up, over any way of moving."""
from motion.basics import *

class Hold(NamedTuple):
    """How a gun is carried and aimed: right fist for the upright body, then yaw, pitch, roll; left hand measured from the right."""
    carry: tuple
    carry_turn: tuple
    aim: tuple
    aim_turn: tuple
    fore: tuple
    yaw: float = -30        # of the chest
    change: float = .2      # seconds to bring it up
    shot: float = .2
    kick: float = 1.0

GUNS = {
    'Smg':        Hold((-.115, -.215, .655), (10, 18, 0), (-.125, -.185, .735), (0, 0, 0), (0, -.185, .060), change=.2, shot=.2, kick=.7),
    'Sniper':     Hold((-.125, -.190, .660), (16, 16, 0), (-.120, -.160, .760), (0, 0, 0), (0, -.225, .060), yaw=-36, change=.533, shot=1.0, kick=1.5),
    'Machinegun': Hold((-.170, -.105, .590), (6, 8, 0), (-.165, -.120, .630), (0, 0, 0), (0, -.215, .130), yaw=-26, change=.2, shot=.267, kick=.8),
    'Shotgun':    Hold((-.120, -.200, .655), (12, 16, 0), (-.125, -.170, .735), (0, 0, 0), (0, -.215, .055), yaw=-34, change=.467, shot=.5, kick=1.8),
    'Pistol':     Hold((-.055, -.270, .655), (4, 26, 0), (-.045, -.290, .765), (0, 0, 0), (.035, -.010, -.035), yaw=-10, change=.4, shot=.267, kick=1.2),
}

def gun_pose(h, aim=0, breath=0, kick=0, lean=6, move=(0, 0, 0), turn=(0, 0, 0), support=None, nod=0, head=0, fore=(0, 0, 0)):
    """aim: 0 carried, 1 aimed; kick: 1 at the shot; move, turn and fore come on top."""
    p = Pose(); mix = lambda a, b: V(*a) * (1-aim) + V(*b) * aim; k = kick * h.kick
    p.off = V(0, .006*k, -.022 - .004*k); torso(p, lean - 4*k + 1.2*breath, h.yaw, 0, nod=2 - 2*k + nod, head=head, head_tilt=4*aim); p.D['shoulder.R'] = rot(0, 3*k, -5*k); stand(p, .045, 14, -.070, .060)
    gun(p, mix(h.carry, h.aim) + V(*move) + V(0, .032*k, .006*k + .004*breath), *(mix(h.carry_turn, h.aim_turn) + V(*turn) + V(0, -6*k, 0)), fore=V(*h.fore) + V(*fore), support=support); return p

def recoil(u): return float(curve([(0, .55), (.14, 1), (.45, .35), (.75, -.06), (1, 0)], u, False))

def clips_of(name, h):
    def hold(u): return gun_pose(h, 0, sin(u))
    def aim(u): return gun_pose(h, 1, .6*sin(u))
    def shoot(u): return gun_pose(h, 1, kick=recoil(u))
    def change(u): c = keys(u); k = float(c((0, 1), (.6, .05), (1, 0))); return gun_pose(h, .35*(1-k), move=(0, .05*k, -.12*k), turn=(30*k, 42*k, 0), nod=6*k)
    return [Clip('Hold ' + name, 2.4, hold, True), Clip('Aim ' + name, 2.4, aim, True), Clip('Shoot ' + name, h.shot, shoot), Clip('Change ' + name, h.change, change)]

CLIPS = [c for name, h in GUNS.items() for c in clips_of(name, h)]
