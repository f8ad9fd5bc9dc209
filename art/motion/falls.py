"""Deaths."""
from motion.basics import *
CLIPS = []
