# makes sounds/mate/*.ogg
"""/usr/bin/python3 voices.py : how a mate speaks up, in content/sounds. He babbles, which needs no translation."""
from synth import *

FORMANTS = dict(a=(800, 1250, 2600), e=(500, 1850, 2600), i=(320, 2350, 3000), o=(470, 900, 2500), u=(350, 800, 2300))

def syllable(vowel, a, b, d):
    """a vowel that glides from one pitch to the other"""
    cords = osc(glide(a, b, d, 1.5) * (1 + .008 * np.sin(2 * np.pi * 6 * time(d))), shape=[(k, 1 / k) for k in range(1, 16)])
    return sum(level * band(cords, f * .82, f * 1.2) for f, level in zip(FORMANTS[vowel], (1, .7, .3))) * swell(d, .025, .06)

def say(text):
    """'e220-330 o330-260' : vowels with their pitches; a capital is long, a dot is a breath"""
    at, parts = 0, []
    for word in text.split():
        if word == '.': at += .07; continue
        d = .24 if word[0].isupper() else .12
        a, b = map(float, word[1:].split('-'))
        parts += [(at, syllable(word[0].lower(), a, b, d)), (at, puff(.03, 2500, 6000, .006), .12)]
        at += d * .92
    return room(mix(*parts), .12, .05)

WORDS = dict(
    hello='E300-390 O400-330 . a330-350 e350-390 I400-470',
    look='u290-300 e340-350 . O380-300',
    go='O280-420 . o420-430 E450-380',
    yes='e360-390 A400-470 . i420-430',
    now='a320-340 i380-390 o350-340 U330-420',
)

if __name__ == '__main__':
    for name, text in WORDS.items(): save('mate/' + name, trim(level(say(text), -20)), 2)
