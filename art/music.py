# makes sounds/music_*.ogg
"""/usr/bin/python3 music.py [lobby|match|result|shop|race] : pieces that repeat without a seam, in content/sounds. All
share the notes of G major and 128 beats a minute."""
import functools, sys
from synth import *

def bass(f, d=.5):
    # phones play its overtones
    t = time(d)
    return fade(
        np.tanh(1.9 * osc(f, d, ((1, 1), (2, .6), (3, .4), (4, .28), (5, .18)))) * np.exp(-t / (d * .9))
        * np.clip(t / .005, 0, 1),
        .001, .03,
    )

BEAT = 60 / 128
CHORDS = {
    'G': 'G3 B3 D4 G4', 'Em': 'G3 B3 E4 G4', 'C': 'G3 C4 E4 G4', 'D': 'F#3 A3 D4 F#4', 'Bm': 'F#3 B3 D4 F#4',
    'Am': 'A3 C4 E4 A4', 'B': 'F#3 B3 D#4 F#4', 'G6': 'G3 B3 D4 E4', 'E7': 'G#3 B3 D4 E4', 'Am7': 'G3 A3 C4 E4',
    'D7': 'F#3 A3 C4 D4', 'Cm6': 'G3 A3 C4 Eb4',
}
ROOTS = {
    'G': 'G2', 'Em': 'E2', 'C': 'C3', 'D': 'D3', 'Bm': 'B2', 'Am': 'A2', 'B': 'B2', 'G6': 'G2', 'E7': 'E2', 'Am7': 'A2',
    'D7': 'D3', 'Cm6': 'C3',
}

class Piece:
    """a loop of whole bars; what sounds past the end goes on at the start"""

    def __init__(self, bars, swing=0):
        self.n = round(bars * 4 * BEAT * RATE)
        self.out = np.zeros((self.n, 2))
        self.swing = swing
        self.rng = np.random.default_rng(5)

    def at(self, beat, x, loud=1., side=0.):
        """side: -1 left to 1 right; offbeat quavers come a little late"""
        late = self.swing * (beat * 2 % 2 == 1)
        i = int((beat + late) * BEAT * RATE + self.rng.uniform(0, .004) * RATE)
        a = (side + 1) * np.pi / 4
        loud *= self.rng.uniform(.9, 1.05)
        k = (np.arange(len(x)) + i) % self.n
        self.out[k, 0] += x * loud * np.cos(a) * 1.414
        self.out[k, 1] += x * loud * np.sin(a) * 1.414

    def line(self, bar, text, inst, loud=1., side=0., step=.5, up=1, held=None):
        """'G4 . - D5': a note, a rest, a held note; one sign a quaver"""
        s = text.replace('|', ' ').split()
        for i, n in enumerate(s):
            if n in '.-':
                continue
            k = 1
            while i + k < len(s) and s[i + k] == '-':
                k += 1
            self.at(bar * 4 + i * step, inst(pitch(n) * up, held or round(k * step * BEAT * .96, 3)), loud, side)

    def beats(self, bar, bars, pattern, drum, loud=1., side=0.):
        """'x..o': sixteen signs a bar, o is a quiet stroke"""
        p = pattern.replace(' ', '')
        for b in range(bars):
            for i, c in enumerate(p):
                if c != '.':
                    self.at((bar + b) * 4 + i / 4, drum, loud * (.45 if c == 'o' else 1), side)

    def finish(self, name, loud, wet, size):
        x = [round_room(self.out[:, c], wet, size, 6000, 40 + c) for c in (0, 1)]
        f = np.fft.rfftfreq(self.n, 1 / RATE)
        clear = f ** 2 / (f ** 2 + 30 ** 2) * (1 + .9 * f ** 2 / (f ** 2 + 1800 ** 2))    # no rumble, more air
        save(name, level(np.stack([np.fft.irfft(np.fft.rfft(c) * clear, self.n) for c in x], 1), loud), 2)

keep = functools.lru_cache(None)
marimba_, pluck_, bell_, kalimba_, bass_, horn_, whistle_, reed_ = [
    keep(f) for f in (marimba, pluck, bell, kalimba, bass, horn, whistle, reed)
]

def strum(p, beat, chord, loud, down=True, d=.55):
    n = CHORDS[chord].split()
    for i, x in enumerate(n if down else n[::-1]):
        p.at(beat + i * .028, pluck_(pitch(x) * 2, d, 1.5), loud * .8 * (1 - .1 * i), -.35)

def lobby():
    piece = Piece(48, .10)
    A = 'G Em C D G Em C D'.split()
    B = 'C D Bm Em C D G D'.split()
    E = 'Em Bm C G Am Em C D'.split()
    chords = A + A + B + A + E + A
    tune = (
        'D5 . B4 D5 . E5 D5 . | B4 - . G4 A4 B4 . . | E5 . D5 E5 . G5 E5 . | D5 - - . A4 B4 . . | '
        'D5 . B4 D5 . E5 D5 . | G5 - . E5 D5 B4 . . | C5 . E5 . D5 . B4 . | A4 - . B4 A4 - . .',
        'D5 . B4 D5 . E5 D5 . | B4 - . G4 A4 B4 . . | E5 . D5 E5 . G5 E5 . | F#5 - - . E5 D5 . . | '
        'B5 . G5 D5 . E5 D5 . | G5 - . E5 D5 B4 . . | E5 . G5 . E5 . D5 . | D5 - . . . . . .',
    )
    song = (
        'E5 - - - D5 - C5 - | D5 - - - - - A4 - | F#5 - - - E5 - D5 - | E5 - - - - - - . | '
        'E5 - - D5 E5 - G5 - | F#5 - - E5 D5 - - - | G5 - - - D5 - B4 - | A4 - - - - . . .'
    )
    for b, c in enumerate(chords):
        r = pitch(ROOTS[c])
        calm = 16 <= b < 20 or 32 <= b < 38
        full = b >= 4 and not calm
        piece.at(b * 4, bass_(r, .7), .55)
        piece.at(b * 4 + 1.5, bass_(r, .3), .35)
        piece.at(b * 4 + 2, bass_(r * 1.5, .5), .42)
        piece.at(b * 4 + 3.5, bass_(r, .25), .32)
        for q, k, down in (
            (0, .20, True), (1, .14, True), (1.5, .10, False), (2.5, .13, False), (3, .15, True), (3.5, .09, False)
        ):
            strum(piece, b * 4 + q, c, k * (.45 if calm else 1), down)
        if 8 <= b:
            [
                piece.at(b * 4, keep(pad)(pitch(n), 4.4 * BEAT), .055, s)
                for n, s in zip(CHORDS[c].split()[1:], (-.6, .6, 0))
            ]
        if full:
            piece.beats(b, 1, 'x... ..x. x.x. ....', kick(), .42)
            piece.beats(b, 1, '.... x... .... x..o' if b % 4 == 3 else '.... x... .... x...', clap(), .50, .15)
        piece.beats(b, 1, 'x.o. x.o. x.o. x.oo', shaker(), .55 if full else .32, .45)
        if b % 8 == 7:
            [
                piece.at(b * 4 + 2 + i * .5, tom(f), .30, s)
                for i, (f, s) in enumerate(((170, -.4), (150, -.1), (120, .2), (98, .5)))
            ]
    piece.line(0, tune[0], marimba_, .50, .1, held=.6)
    piece.line(8, tune[1], marimba_, .50, .1, held=.6)
    piece.line(8, tune[1], bell_, .10, .5, up=2, held=1.2)
    piece.line(16, song, whistle_, .24, .05)
    piece.line(
        16,
        '. . G4 . C5 . E5 . | . . A4 . D5 . F#5 . | . . F#4 . B4 . D5 . | . . G4 . B4 . E5 . | '
        '. . G4 . C5 . E5 . | . . A4 . D5 . F#5 . | . . G4 . B4 . D5 . | . . A4 . D5 . F#5 .',
        kalimba_, .24, -.5, held=.9,
    )
    piece.line(24, tune[1], marimba_, .46, .1, held=.6)
    piece.line(24, tune[1], whistle_, .10, -.2)
    piece.line(
        24,
        '. . . . . . . D6 | . . . . . . B5 . | . . . . . . . G5 | . . . . . A5 D6 . | '
        '. . . . . . . D6 | . . . . . . B5 . | . . . . . . . G5 | . . G5 A5 B5 D6 G6 .',
        bell_, .17, .6, held=1.2,
    )
    piece.line(
        32,
        'B4 - - - - - G4 - | F#4 - - - - - - . | E4 - - - G4 - - - | D4 - - - - - . . | '
        '. . E5 - - - C5 - | B4 - - - G4 - B4 - | C5 - E5 - G5 - E5 - | F#5 - - - A5 - - .',
        horn_, .13, -.1,
    )
    piece.line(
        32,
        '. . G4 . B4 . E5 . | . . F#4 . B4 . D5 . | . . G4 . C5 . E5 . | . . G4 . B4 . D5 . | '
        '. . A4 . C5 . E5 . | . . G4 . B4 . E5 . | . . G4 . C5 . E5 . | . . A4 . D5 . F#5 .',
        kalimba_, .26, .5, held=.9,
    )
    piece.line(40, tune[0], kalimba_, .34, .1, held=.8)
    piece.line(40, tune[0], whistle_, .09, -.2, up=2)
    piece.line(44, tune[1].split('|', 4)[4], marimba_, .40, .1, held=.6)
    piece.finish('music_lobby', -17, .32, .35)

def match():
    piece = Piece(40)
    A = 'Em Em C D Em Em C D'.split()
    B = 'C D Em G C D Em Em'.split()
    C = 'Am Am Em Em C C B B'.split()
    chords = A + A + B + C + A
    riff = (
        'E4 . E4 G4 . A4 . B4 | . B4 A4 . G4 . E4 . | E4 . G4 C5 . B4 . G4 | F#4 . A4 D5 . A4 F#4 . | '
        'E4 . E4 G4 . A4 . B4 | . D5 B4 . A4 . G4 . | G4 . C5 E5 . D5 . C5 | D5 . A4 F#4 . D4 . .'
    )
    call = (
        'G4 - - E4 G4 - C5 - | A4 - - F#4 A4 - D5 - | B4 - - G4 B4 - E5 - | D5 - - - B4 - . . | '
        'E5 - - D5 C5 - G4 - | F#5 - - E5 D5 - A4 - | E5 - - - - - B4 - | E5 - - - . . . .'
    )
    for b, c in enumerate(chords):
        r = pitch(ROOTS[c])
        quiet = 24 <= b < 28
        s = b * 4
        for i, k in enumerate('x.xo .xo. x.xo .xox'.replace(' ', '')):
            if k != '.' and (not quiet or i % 8 == 0):
                piece.at(s + i / 4, bass_(r * (2 if k == 'o' else 1), .17), .46 if k == 'x' else .30)
        if not quiet:
            piece.beats(b, 1, 'x..x ..x. x... ..x.' if b % 2 else 'x... ..x. x..x ....', kick(), .55)
            piece.beats(b, 1, '.... x..o .o.. x...', snare(), .52, .05)
            if b >= 8:
                piece.beats(b, 1, '.... x... .... x...', clap(), .36, -.1)
        else:
            piece.beats(b, 1, 'x... .... x... ....', tom(82), .45)
        piece.beats(b, 1, 'x.xo x.xo x.xo x.xx', hat(), .30, .4)
        piece.beats(b, 1, 'oxox oxox oxox oxox', shaker(), .18, -.5)
        if b % 8 == 7:
            [
                piece.at(s + 2 + i * .25, tom(f), .38, q)
                for i, (f, q) in enumerate((
                    (190, -.5), (190, -.5), (160, -.2), (160, -.2), (130, .2), (130, .2), (100, .5), (84, .5)
                ))
            ]
        if 8 <= b < 24 or b >= 32:
            [
                piece.at(s + q, horn_(pitch(n), .16), .075, w)
                for q in (0, .75, 2.5) for n, w in zip(CHORDS[c].split()[1:], (-.5, .1, .5))
            ]
        if 16 <= b < 32:
            [piece.at(s, keep(pad)(pitch(n), 4.4 * BEAT), .075, w) for n, w in zip(CHORDS[c].split()[1:], (-.6, .6, 0))]
        for i in range(8):
            piece.at(
                s + i * .5 + .25, pluck_(pitch(CHORDS[c].split()[(1, 2, 3, 2)[i % 4]]) * 2, .25, 1.6), .10,
                -.45 if i % 2 else .45,
            )
    for b in (0, 8, 32):
        piece.line(b, riff, marimba_, .42, .1, held=.4)
        piece.line(b, riff, reed_, .07 if b else .04, -.1)
    piece.line(8, riff, kalimba_, .14, .5, up=2, held=.5)
    piece.line(32, riff, bell_, .05, .5, up=2, held=.9)
    piece.line(16, call, horn_, .26, -.05)
    piece.line(16, call, marimba_, .24, .1, held=.5)
    piece.line(
        24,
        'A4 . C5 . E5 . C5 . | A4 . C5 . E5 . G5 . | G4 . B4 . E5 . B4 . | G4 . B4 . E5 . G5 . | '
        'C5 . E5 . G5 . E5 . | C5 . E5 . G5 . B5 . | B4 . D#5 . F#5 . D#5 . | B4 D#5 F#5 A5 B5 A5 F#5 D#5',
        kalimba_, .36, .15, held=.8,
    )
    piece.finish('music_match', -18, .22, .25)

def result():
    """after the match: half the tempo, thumb piano and a proud horn"""
    piece = Piece(24)
    A = 'G Bm Em C G Bm C D'.split()
    chords = A * 3
    song = (
        'D5 - - - B4 - D5 - | F#5 - - - D5 - - - | E5 - - - G5 - F#5 - | E5 - - - C5 - - . | '
        'D5 - - - G5 - B5 - | A5 - - - F#5 - - - | G5 - E5 - C5 - E5 - | D5 - - - - - . .'
    )
    for b, c in enumerate(chords):
        r, n, s = pitch(ROOTS[c]), CHORDS[c].split(), b * 4
        piece.at(s, bass_(r, 1.3), .50)
        piece.at(s + 2.5, bass_(r, .5), .34)
        piece.at(s + 3.5, bass_(r * 1.5, .3), .26)
        for i, k in enumerate((0, 2, 1, 3, 2, 3, 1, 2)):
            piece.at(s + i * .5, kalimba_(pitch(n[k]) * 2, .9), .30 if i % 4 == 0 else .22, .4 - .8 * (i % 2))
        for x, w in zip(n[1:], (-.6, .6, 0)):
            piece.at(s, keep(pad)(pitch(x), 4.4 * BEAT), .075, w)
        piece.beats(b, 1, 'x... ..x. .... ..o.', kick(), .46)
        piece.beats(b, 1, '.... .... x... ...o' if b % 4 == 3 else '.... .... x... ....', clap(), .42, .1)
        piece.beats(b, 1, 'o.x. o.x. o.x. o.xo', shaker(), .34, -.4)
        if b % 8 == 7:
            [
                piece.at(s + 3 + i * .25, tom(f), .26, w)
                for i, (f, w) in enumerate(((150, -.4), (130, -.1), (110, .2), (90, .5)))
            ]
    piece.line(8, song, horn_, .21, -.05)
    piece.line(8, song, marimba_, .20, .15, held=.7)
    piece.line(16, song, whistle_, .17, .05)
    piece.line(16, song, horn_, .10, -.3, up=.5)
    piece.line(
        16,
        '. . . . . . . . | . . . . . . B5 . | . . . . . . . . | . . . . . . G5 . | '
        '. . . . . . . . | . . . . . . F#5 . | . . . . . . . . | . . D5 G5 B5 D6 . .',
        bell_, .12, .5, held=1.2,
    )
    piece.finish('music_result', -18, .34, .45)

def shop():
    """a stroll past the shelves: walking bass, snapping fingers, bells that swing"""
    piece = Piece(32, .17)
    A = 'G6 E7 Am7 D7'.split() * 2
    B = 'C Cm6 G6 E7 Am7 D7 G6 D7'.split()
    chords = A + B + A + A
    snap = .7 * block(1700, .05) + .9 * puff(.05, 1800, 6000, .007, .001, 31)
    tune = (
        '. . B4 D5 E5 - D5 B4 | G#4 - B4 - D5 - . . | . . C5 E5 G5 - E5 C5 | A4 - C5 - D5 - . . | '
        '. . B4 D5 E5 - G5 E5 | D5 - B4 - G#4 - . . | A4 . C5 . E5 . G5 F#5 | D5 - - . . . . .'
    )
    song = (
        'E5 - G5 - E5 - C5 - | Eb5 - G5 - Eb5 - C5 - | D5 - B4 - G4 - B4 - | D5 - - - E5 - . . | '
        'C5 - E5 - A5 - G5 - | F#5 - D5 - C5 - A4 - | G4 - - - B4 - D5 - | F#5 - - . . . . .'
    )
    for b, c in enumerate(chords):
        r, n, s = pitch(ROOTS[c]), CHORDS[c].split(), b * 4
        after = pitch(ROOTS[chords[(b + 1) % 32]])
        calm = 16 <= b < 24    # nobody sings
        for i, f in enumerate((r, pitch(n[1]) / 2, r * 1.498, after * (1.0595 if b % 2 else .9439))):
            piece.at(s + i, bass_(f, .42), .50 if i == 0 else .40)
        for at, k in ((0, .13), (1.5, .17), (3.5, .10) if b % 2 else (2.5, .08)):
            [piece.at(s + at + i * .012, pluck_(pitch(x) * 2, .4, 1.3), k, -.4) for i, x in enumerate(n)]
        piece.beats(b, 1, '.... x... .... x...', snap, .50, .2)
        piece.beats(b, 1, 'x... x.o. x... x.o.', hat(), .20, .4)
        if b >= 8 and not calm:
            piece.beats(b, 1, 'x... .... x... ..o.', kick(), .30)
        if b % 8 == 7:
            piece.beats(b, 1, '.... .... ..o. x.ox', block(620), .20, -.3)
    for b in (0, 24):
        piece.line(b, tune, bell_, .20, .1, held=1.1)
        piece.line(b, tune, marimba_, .26, .1, held=.5)
    piece.line(24, tune, whistle_, .07, -.3, up=.5)
    piece.line(8, song, marimba_, .34, .1, held=.6)
    piece.line(8, song, reed_, .07, -.2)
    piece.finish('music_shop', -18.5, .26, .25)

def race():
    """a song for the oars: squeeze-box, stamping feet and a tin whistle"""
    piece = Piece(32)
    A = 'D D C G D D C D'.split()
    B = 'G G D D C C D D'.split()
    chords = A + A + B + A
    tune = (
        'D5 . D5 E5 F#5 . A5 . | F#5 . E5 D5 E5 - D5 . | C5 . C5 D5 E5 . G5 . | D5 . B4 G4 B4 - . . | '
        'D5 . D5 E5 F#5 . A5 . | B5 . A5 F#5 A5 - F#5 . | G5 . E5 C5 E5 . C5 . | D5 - - . A4 . . .'
    )
    call = (
        'B4 - D5 - G5 - - . | B5 . A5 . G5 - D5 . | F#5 - A5 - D5 - - . | A5 . G5 . F#5 - D5 . | '
        'E5 - G5 - C5 - - . | G5 . F#5 . E5 - C5 . | D5 . E5 . F#5 . G5 . | A5 - - - . . . .'
    )
    stamp = mix((0, thump(120, 55, .22, .06)), (0, puff(.1, 300, 2000, .02, .002, 33), .5))
    for b, c in enumerate(chords):
        r, n, s = pitch(ROOTS[c]), CHORDS[c].split(), b * 4
        calm = 16 <= b < 20    # only feet and horn
        piece.at(s, bass_(r, .4), .50)
        piece.at(s + 2, bass_(r * .749, .4), .42)
        for at in () if calm else (1, 3, 3.5):
            [piece.at(s + at, reed_(pitch(x), .2 if at < 3.5 else .12), .085, w) for x, w in zip(n[1:], (-.5, -.2, .1))]
        for i in range(8):
            piece.at(s + i * .5, pluck_(pitch(n[(0, 2, 3, 2)[i % 4]]) * 2, .22, 1.6), .13 if i % 2 == 0 else .08, .5)
        piece.beats(b, 1, 'x... .... x... ..o.', stamp, .55)
        piece.beats(b, 1, '.... x... .... x...', clap(), .42, .15)
        calm or piece.beats(b, 1, 'xoox xoox xoox xoxx', hat(), .22, -.4)
        if b % 8 == 7:
            [
                piece.at(s + 2 + i * .25, tom(f), .30, w)
                for i, (f, w) in enumerate((
                    (98, -.5), (98, -.3), (120, -.1), (120, .1), (98, .2), (140, .3), (120, .4), (98, .5)
                ))
            ]
    piece.line(0, tune, reed_, .15, -.1)
    piece.line(0, tune, marimba_, .26, .1, held=.4)
    for b in (8, 24):
        piece.line(b, tune, whistle_, .11, .1, up=2)
        piece.line(b, tune, reed_, .13, -.2)
        piece.line(b, tune, marimba_, .24, .1, held=.4)
    piece.line(16, call, horn_, .24, -.05)
    piece.line(20, call.split('|', 4)[4], reed_, .10, .2)
    piece.finish('music_race', -18, .24, .25)

if __name__ == '__main__':
    for f in (lobby, match, result, shop, race):
        if f.__name__ in (sys.argv[1:] or [f.__name__]):
            f()
