"""What all movements are built from. Everything is in character space: it faces -y, its left is +x, degrees.
The hips never turn sideways in clips for a match, so that what the arms do fits every way of running."""
import math
from typing import Callable, NamedTuple
import numpy as np
from kit import V
from rig import Pose, curve, rot, BONES, GRIP

class Clip(NamedTuple):
    name: str
    seconds: float
    pose: Callable          # share of the clip -> Pose
    loop: bool = False
    events: tuple = ()      # (seconds, method, argument)
    speed: tuple = (0, 0, 0)     # how the game moves the body meanwhile: what hangs loose trails behind
    upper: bool = False     # only from the spine up

def sin(u, late=0):
    return math.sin(2 * math.pi * (u - late))

def keys(u):
    return lambda *k: curve(k, u, False)    # c = keys(u); c((0, start), (.4, then), ...)

def torso(pose, lean=0, yaw=0, tilt=0, head=0, nod=0, head_tilt=0):
    """Spreads a bend over hips, spine and chest; the head keeps looking forward."""
    pose.D['hips'] = rot(lean*.3, tilt*.3)
    pose.D['spine'] = rot(lean*.3, tilt*.3, yaw*.45)
    pose.D['chest'] = rot(lean*.4, tilt*.4, yaw*.55)
    pose.D['neck'] = rot(-lean*.4 + nod*.4, -tilt*.4, -yaw*.47 + head*.4)
    pose.D['head'] = rot(-lean*.4 + nod*.6, -tilt*.4 + head_tilt, -yaw*.50 + head*.6)

def stand(pose, spread=.035, turn=12, left=0, right=0):
    """Feet on the ground; left and right are how far back each one is."""
    for s, x, y in (('L', 1, left), ('R', -1, right)):
        pose.feet[s] = (V(x*(.10 + spread), y, .09), rot(0, 0, x*turn), V(x*.30, -1, 0))

def on_chest(pose, at):
    """A point given for the upright body, carried along by the chest."""
    for b in ('root', 'hips', 'spine', 'chest'):
        pose.fk(b)
    return pose.P['chest'] + pose.G['chest'] @ (V(*at) - BONES['chest'][0])

ELBOW = {'L': V(.65, .1, -.9), 'R': V(-.75, .35, -.75)}

def fist(pose, side, at, along, up, elbow=None):
    """at: where the fist is for the upright body; along: where a barrel held in it points; up: its thumb side"""
    g = on_chest(pose, at)
    pose.hands[side] = (g, V(*along), V(*up), pose.G['chest'] @ (ELBOW[side] if elbow is None else V(*elbow)))

def barrel(yaw=0, pitch=0, roll=0):
    return rot(0, 0, yaw) @ rot(pitch) @ rot(0, roll)

def gun(pose, at, yaw=0, pitch=0, roll=0, fore=(0, -.185, .060)):
    """Right hand on a gun that points by yaw (its left) and pitch (down); left hand under it at fore, measured from the
    grip."""
    R = barrel(yaw, pitch, roll)
    fist(pose, 'R', at, R @ V(0, -1, 0), R @ V(0, 0, 1))
    g = pose.hands['R'][0]
    pose.hands['L'] = (g + R @ V(*fore), R @ V(-.80, -.50, .10), R @ V(0, -1, 0), pose.G['chest'] @ ELBOW['L'])

def blinks(pose, u, *at, width=.014):
    pose.blink(max(math.exp(-((u - c) / width)**2) for c in at))
