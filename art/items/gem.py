# makes models/items/gem.glb
"""A cut stone, as it lies in the bag and is set into weapons."""
from model import *

reset(); save('models/items/gem', [held([facets([(.002, -.150), (.130, .010), (.130, .030), (.078, .086)], 8, ('gem', 'gem_lt', 'gem_dk', 'gem'))], 'Gem', -.15, .05)])
