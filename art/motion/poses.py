"""The lobby: standing before the player, portraits, the end of a match."""
from motion.basics import *

def lobby(u):
    """Gun up at the shoulder, fist on the hip, weight on one leg."""
    p = Pose(); b = sin(u); b2 = sin(u, .09); p.off = V(-.022, 0, -.014 + .004*b); torso(p, -3 + 1.2*b, 12, -3, nod=3 - 1.2*b2, head=-2 + 2.5*sin(u, .2), head_tilt=5 + 1*b2)
    p.D['hips'] = p.D['hips'] @ rot(0, 5, 4); p.D['shoulder.L'] = rot(0, -4 - 1.5*b2, 0); p.D['shoulder.R'] = rot(0, 3 + 1.5*b2, 0)
    p.feet['L'] = (V(.165, -.045, .09), rot(0, 0, 24), V(.45, -1, 0)); p.feet['R'] = (V(-.105, .02, .09), rot(0, 0, -14), V(-.25, -1, 0))
    p.hands['R'] = (V(-.345, -.165, .700 + .006*b2), V(-.26, -.10, .95), V(.80, .55, .2), V(-.75, .25, -.9)); p.hands['L'] = (V(.245, -.045, .545 + .003*b), V(-.55, -.45, -.70), V(-.35, -.50, .75), V(1, .35, .1))
    blinks(p, u, .42, .90); return p

def face(u): p = Pose(); blinks(p, u, .30, .72, .765, width=.012); return p
def face_dead(u): return Pose().face('dead')

CLIPS = [Clip('Lobby Smg', 3.0, lobby, True), Clip('Face', 4.0, face, True), Clip('Face Dead', .1, face_dead)]
