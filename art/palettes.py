"""The palette picture for each side of a match: a hero's own one shows the colours of the class instead."""
# makes models/palettes/blue.png
# makes models/palettes/red.png
from kit import *

os.makedirs(os.path.join(CONTENT, 'models', 'palettes'), exist_ok=True)
palette_png(os.path.join(CONTENT, 'models', 'palettes', 'blue.png'))
palette_png(
    os.path.join(CONTENT, 'models', 'palettes', 'red.png'),
    {'team' + shade: PAL['foe' + shade][0] for shade in ('', '_dk', '_lt')},
)
