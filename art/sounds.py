# makes sounds/[!m]*.ogg
# makes sounds/m[!u]*.ogg
# makes tables/sounds.csv
"""/usr/bin/python3 sounds.py [name...] : every sound effect, and the table of those that the code calls by name. All
tones are of G major."""
import csv, sys
from synth import *

P = pitch               # of a note: P('D5')
TICK = 60 / 128 / 4     # a sixteenth of the music's tempo
SOUNDS = []             # (SoundId, name, loudness, loop, recipe)

def sound(id, loud=-20, loop=False, name=None):
    def add(f):
        SOUNDS.append((id, name or f.__name__, loud, loop, f))
        return f
    return add

def cue(loud):
    return sound(None, loud)    # scenes name its file

def tune(inst, notes, step=TICK, d=None):
    return mix(*((i * step, inst(P(n), *([d] if d else []))) for i, n in enumerate(notes.split()) if n != '.'))

def chord(inst, notes, d=None, strum=.012):
    return tune(inst, notes, strum, d)

def air(d, lo, hi, rise, seed=1):
    return noise(d, lo, hi, seed) * .3 * swell(d, rise)

def sweep_air(d, a, b, rise, seed=1):
    """wind that moves from pitch a to b: slices of noise, crossfaded"""
    n = 8
    t = time(d) / d * (n - 1)
    return sum(
        noise(d, f * .6, f * 1.7, seed + i) * .3 * np.clip(1 - np.abs(t - i), 0, 1)
        for i, f in enumerate(np.geomspace(a, b, n))
    ) * swell(d, rise)

def clack(f, seed=1, heavy=1.):
    return mix(
        (0, struck(f, .12, ((1, .7, .014), (2.3, .5, .010), (3.9, .3, .006)), .001)),
        (0, puff(.08, 1200, 6000, .009, .001, seed), .9),
        (0, thump(f * .45, f * .22, .1, .022), .7 * heavy),
    )

def shot(low, high, body, crack, air_, pop=(700, 260, .035), seed=1):
    """body: seconds of the thump, crack and air_: (level, from, to, fall); pop gives it its toy note. The crack carries
    it: phones have no lows"""
    return room(
        np.tanh(
            1.6 * mix(
                (0, thump(high, low, body * 3, body * .8, 5), .6),
                (0, puff(crack[3] * 7, crack[1] * 1.2, crack[2], crack[3], .0004, seed), 1.7 * crack[0]),
                (.001, puff(air_[3] * 6, air_[1] * 1.6, air_[2] * 1.5, air_[3], .002, seed + 5), 1.3 * air_[0]),
                (0, thump(*pop, .018, 2), .9),
            )
        ),
        .18, .06, 6000,
    )

# ---- interface
@sound(4000, -23)
def click_button():
    return mix((0, marimba(P('D5'), .16), .8), (0, block(P('D6'), .05), .25), (0, thump(260, 170, .06, .018), .3))

@sound(4001, -22)
def click_button_failed():
    return mix(
        (0, marimba(P('E5'), .2)),
        (.085, marimba(P('C5'), .3)),
        (0, reed(P('E4'), .08), .3),
        (.085, reed(P('C4'), .12), .3),
    )

@sound(4007, -22)
def popup_open():
    return room(
        mix(
            (0, sweep_air(.16, 500, 2200, .09), .35),
            (.02, tune(marimba, 'G4 D5 G5', .045)),
            (.11, bell(P('D6'), .4), .12),
        ),
        .2,
    )

@cue(-22)
def toast():
    # most of them refuse something
    return room(mix((0, kalimba(P('D5'), .4)), (.10, kalimba(P('B4'), .6), .8), (0, block(P('D6'), .04), .3)), .22)

@cue(-22)
def done():     # the same the other way round: a toast with good news
    return room(mix((0, kalimba(P('B4'), .4), .8), (.10, kalimba(P('G5'), .6)), (.10, bell(P('D6'), .4), .12)), .22)

@cue(-19)
def reward():
    return room(
        mix(
            (0, tune(kalimba, 'G4 B4 D5 G5', TICK * .7)),
            (TICK * 2.8, chord(bell, 'D5 G5 B5'), .5),
            (TICK * 2.8, air(.5, 6000, 12000, .05), .10),
        ),
        .3, .25,
    )

@cue(-19)
def level_up():
    return room(
        mix(
            (0, tune(marimba, 'G4 D5 B4 G5 D5 B5', TICK * .8)),
            (TICK * 4.8, chord(horn, 'G4 B4 D5', .55), .35),
            (TICK * 4.8, chord(bell, 'G5 D6'), .35),
            (TICK * 4.8, kick(), .5),
        ),
        .3, .25,
    )

@cue(-20)
def not_better():
    return room(mix((0, tune(marimba, 'E5 D5 B4', .11)), (.22, reed(P('E4'), .3), .35), (.22, tom(98), .4)), .25, .2)

@cue(-21)
def card_turn():
    return mix(
        (0, sweep_air(.16, 900, 3200, .10), .6),
        (.13, block(900), .5),
        (.13, kalimba(P('D5'), .5), .6),
        (.18, kalimba(P('G5'), .5), .5),
    )

@cue(-19)
def place_taken():
    return room(
        mix(
            (0, tune(horn, 'D4 G4', TICK, .2), .5),
            (0, tune(marimba, 'D5 G5', TICK)),
            (TICK, kick(), .7),
            (TICK, bell(P('D6'), .6), .25),
        ),
        .3, .2,
    )

# ---- around a match
def count(n):
    return room(
        mix((0, marimba(P(n), .5)), (0, kalimba(P(n) / 2, .5), .6), (0, block(P(n) * 2), .4), (0, kick(), .5)), .22, .15
    )

@sound(4003, -18)
def countdown_start_gameplay():
    return [count('D5'), count('B4'), count('G4')]    # one, two, three

@cue(-17)
def match_start():
    return room(
        mix(
            (0, chord(horn, 'G4 B4 D5 G5', .6), .5),
            (0, chord(marimba, 'G4 D5 G5 B5')),
            (0, kick()),
            (0, clap(), .5),
            (0, air(.6, 5000, 12000, .02), .12),
        ),
        .3, .25,
    )

@sound(4002, -22)
def countdown_gameplay_over():
    # the last ten seconds are higher
    return [mix((0, block(P(high), .08)), (0, marimba(P(low), .2), .6)) for high, low in (('G5', 'G4'), ('D6', 'D5'))]

FANFARE = 'G4 . G4 G4 B4 . D5 .'

@sound(4006, -17)
def gameplay_win():
    return room(
        mix(
            (0, tune(horn, FANFARE, TICK, .16), .6),
            (0, tune(marimba, 'G5 . G5 G5 B5 . D6 .')),
            (TICK * 8, chord(horn, 'G4 B4 D5 G5', 1.3), .5),
            (TICK * 8, chord(bell, 'G5 B5 D6 G6'), .5),
            *((TICK * i, snare(), .35) for i in (0, 2, 3, 4, 6, 7)),
            (TICK * 8, kick()), (TICK * 8, clap(), .5),
            (TICK * 8, air(1.2, 5000, 12000, .02), .15),
            *((TICK * (10 + i), bell(P(n), .6), .18) for i, n in enumerate('D6 G6 B6 D7'.split())),
        ),
        .3, .3,
    )

@sound(4005, -19)
def gameplay_lose():
    return room(
        mix(
            *(
                (TICK * 3 * i, mix((0, reed(P(n), .34), .5), (0, marimba(P(n)))), 1)
                for i, n in enumerate('E5 D5 B4'.split())
            ),
            (TICK * 9, chord(pad, 'E3 G3 B3 E4', 1.5), .7),
            (TICK * 9, kalimba(P('G4'), 1.2), .8),
            (TICK * 9, tom(82), .6),
        ),
        .3, .3,
    )

@sound(4004, -19)
def gameplay_draw():
    return room(
        mix(
            (0, tune(marimba, 'D5 . B4 . D5 . B4 .')),
            (TICK * 8, chord(kalimba, 'C4 G4 D5 E5')),
            (TICK * 8, chord(pad, 'C4 G4 D5', 1.1), .4),
            (0, kick(), .5),
            (TICK * 8, tom(110), .5),
        ),
        .3, .3,
    )

@sound(4100, -13)
def kill_player():      # one for each kill of a streak: the run climbs
    run = 'D5 G5 B5 D6 E6 G6 B6'.split()
    return [
        room(
            mix(
                (0, marimba(P(run[i]), .35)),
                (TICK * .6, marimba(P(run[i + 1]), .5)),
                (TICK * .6, bell(P(run[i + 1]) * 2, .8), .8),
                *((at, puff(.07, 2500, 8000, .012, .0005, 9), 1.4) for at in (0, TICK * .6)),
                (0, kick(), .7),
            ),
            .25, .15,
        ) for i in range(6)
    ]

@cue(-16)
def assist():
    return room(
        mix(
            (0, marimba(P('G5'), .3)),
            (TICK * .6, marimba(P('D6'), .4), .8),
            (0, puff(.05, 2500, 8000, .008, .0005), .6),
        ),
        .22, .12,
    )

@cue(-18)
def notice():
    return mix(
        (0, marimba(P('D5'), .3)),
        (.11, marimba(P('A5'), .4), .9),
        (0, block(P('D6'), .05), .4),
        (.11, block(P('A6'), .05), .3),
    )

@cue(-21)
def magazine_empty():
    return mix((0, clack(1700, 3, .4), .8), (.07, clack(1350, 5, .4), .6))

@cue(-23)
def skill_ready():
    return room(mix((0, kalimba(P('B5'), .35), .7), (.07, kalimba(P('G6'), .5)), (.07, bell(P('D7'), .4), .2)), .2, .12)

@cue(-21)
def low_health():       # two beats of the heart
    beat = mix((0, thump(150, 62, .16, .045)), (0, puff(.08, 500, 2200, .016, .001), .5))
    return clear(mix(*((at, beat, k) for at, k in ((0, 1), (.17, .75), (.72, .8), (.89, .6)))), 1.8)

@cue(-17)
def match_found():
    return room(
        mix(
            (0, tune(horn, 'G4 D5', TICK, .2), .5),
            (0, tune(marimba, 'G5 D6 G6', TICK)),
            (0, kick(), .6),
            (TICK, clap(), .4),
            (TICK * 2, chord(bell, 'G5 B5 D6'), .35),
        ),
        .3, .25,
    )

@cue(-16)
def hit():
    return mix(
        (0, struck(P('D7'), .07, ((1, 1, .014), (1.5, .6, .010)), .0005)),
        (0, block(1500, .05), .6),
        (0, puff(.04, 2500, 7000, .006, .0005), .9),
        (0, thump(420, 190, .06, .015), .35),
    )

@cue(-14)
def headshot():
    return room(
        mix(
            (0, struck(P('B6'), .5, ((1, 1, .10), (2.4, .4, .05)), .0005)),
            (.045, struck(P('E7'), .4, ((1, 1, .10),), .0005), .8),
            (0, thump(500, 160, .1, .03), .5),
            (0, puff(.06, 2000, 7000, .008, .0005), 1.4),
        ),
        .2,
    )

@cue(-14)
def hurt():
    return clear(mix(
        (0, thump(260, 110, .18, .04)), (0, puff(.10, 700, 3800, .020, .0008), 1.8), (0, block(520, .08), .5)
    ))

@cue(-18)
def death():
    return room(
        mix(
            (
                0,
                osc(
                    glide(P('D5'), P('D4'), .42, 1.2) * (1 + .05 * np.sin(2 * np.pi * 13 * time(.42))),
                    shape=((1, 1), (2, .3), (3, .1)),
                ) * swell(.42, .01),
                .6,
            ),
            (.36, thump(150, 55, .3, .08)),
            (.36, puff(.25, 300, 2500, .05), .5),
        ),
        .25,
    )

@cue(-20)
def respawn():
    return room(
        mix(
            (0, sweep_air(.5, 400, 3500, .4), .5), (.1, tune(kalimba, 'D4 G4 B4 D5 G5', .07)), (.45, bell(P('G5')), .4)
        ),
        .3, .2,
    )

# ---- moving
def step(low, seed, soft=1.):
    return clear(mix(
        (0, thump(low * 1.7, low, .08, .018), .6),
        (.003, puff(.09, 700, 4000 * soft, .016, .003, seed), 1.5),
        (.030, puff(.06, 1400, 6000 * soft, .010, .004, seed + 9), .7),
    ))

@sound(3000, -23)
def guardian_run():
    return [step(85 + 5 * i, i) for i in range(4)]

@sound(3001, -24)
def gunner_run():
    return [step(105 + 6 * i, i + 20) for i in range(4)]

@sound(3002, -27)
def assassin_run():
    return [step(130 + 7 * i, i + 40, .7) for i in range(4)]

@sound(3100, -23)
def player_spin():
    return mix((0, sweep_air(.34, 500, 1700, .14), 1), (.26, step(90, 3), .7))

@sound(3101, -23)
def player_jump():
    return mix(
        (0, osc(glide(560, 250, .16, 1.6)[::-1], shape=((1, 1), (2, .12))) * swell(.16, .015), .5),
        (0, sweep_air(.18, 500, 1500, .05), .5),
        (0, step(110, 6), .5),
    )

@sound(3102, -20)
def player_falling():
    return clear(room(
        mix(
            (0, thump(190, 50, .32, .09)),
            (0, puff(.3, 200, 2600, .06, .002)),
            (.03, puff(.2, 1500, 5000, .03), .3),
            (.02, block(520), .3),
        ),
        .2,
    ))

@sound(2100, -27, True)
def wing_fly():         # three slow beats of the wings, ends where it begins
    d = 2.1
    t = time(d)
    n = 40
    x = noise(d + .3, 220, 1500, 4)
    k = int(.3 * RATE)
    m = np.linspace(0, 1, k)
    x = np.r_[x[:k] * m ** .5 + x[-k:] * (1 - m) ** .5, x[k:-k]]
    return x * (.45 + .55 * np.sin(np.pi * 3 * t / d) ** 4)

# ---- weapons: shot, reload, taking in hand
@sound(1000, -19)
def smg_shoot():
    return shot(95, 330, .030, (1.0, 1400, 6500, .010), (.7, 400, 2600, .030), (820, 300, .05))

@sound(1100, -19)
def mg_shoot():
    return shot(75, 260, .036, (1.0, 1000, 5200, .013), (.9, 300, 2200, .035), (620, 220, .05), 3)

@sound(1300, -15)
def shotgun_shoot():
    return shot(58, 250, .075, (1.3, 700, 5500, .022), (1.6, 250, 2600, .075), (480, 150, .07), 5)

@sound(1500, -15)
def rpg_shoot():
    return room(
        mix((0, thump(210, 52, .4, .10)), (0, puff(.2, 500, 4000, .03), 1), (.03, sweep_air(.7, 2400, 500, .06), 1.3)),
        .25, .12,
    )

@sound(1600, -15)
def sniper_shoot():
    return room(
        mix(
            (0, shot(62, 420, .055, (1.5, 1600, 8000, .012), (1.2, 350, 3000, .09), (1300, 260, .06), 8)),
            (.05, struck(P('G4'), .5, ((1, 1, .10), (2.76, .4, .05)), .004), .10),
        ),
        .35, .22,
    )

@sound(1800, -18)
def pistol_shoot():
    return shot(88, 380, .038, (1.1, 1500, 6500, .011), (.8, 400, 2800, .038), (940, 300, .05), 11)

@sound(1200, -19)
def bow_shoot():
    return mix(
        (0, pluck(P('G3'), .35, 1.2), .8),
        (0, struck(P('D3'), .2, ((1, 1, .05), (2, .4, .03)), .001), .5),
        (.01, sweep_air(.26, 1500, 4200, .04), .8),
        (0, block(700), .35),
    )

@sound(1400, -21)
def shield_shoot():
    # hit_hammer tells whether it struck
    return mix((0, sweep_air(.24, 400, 1800, .11)), (0, thump(150, 90, .12, .03), .25))

@sound(1700, -20)
def knife_shoot():
    return mix(
        (0, sweep_air(.20, 1200, 4200, .07), 1), (.05, struck(P('B6'), .3, ((1, 1, .06), (1.51, .5, .05)), .02), .10)
    )

@sound(1900, -22)
def grenade_shoot():
    return mix(
        (0, clack(1500), .5),
        (.05, struck(P('E6'), .2, ((1, 1, .05),), .001), .18),
        (.05, sweep_air(.24, 500, 1500, .08), .9),
    )

# What the hands do in a reload (motion/arms.py): share of its time, pitch, weight, loudness
MAGAZINE = (0, 1.3, .3, .3), (.18, 1, 1, .7), (.77, .75, 1.6, .9), (.87, 1.15, 1, .7), (.92, .9, 1.4, .9)
BOX = (
    (0, 1.3, .3, .3), (.09, 1.2, .6, .5), (.26, 1, 1, .7), (.67, .75, 1.8, .9), (.79, 1, 1.2, .6), (.87, 1.15, 1, .7),
    (.92, .9, 1.4, .9),
)
SHELLS = (0, 1.3, .3, .3), *((.21 + .2 * i, .9, .8, .6) for i in range(4)), (.94, 1.15, 1, .7), (.99, .8, 1.6, .9)

def reload(f, d, seed, steps):
    return room(
        mix(*((at * d, clack(f * high, seed + i, heavy), k) for i, (at, high, heavy, k) in enumerate(steps))), .12, .05
    )

def draw(f, seed):
    return room(
        mix(
            (0, sweep_air(.12, 700, 1600, .06, seed), .4),
            (.07, clack(f, seed, 1.3), .8),
            (.13, clack(f * 1.3, seed + 1), .35),
        ),
        .12, .05,
    )

for id, n, f, d, steps in (     # d: seconds of a reload, in tables/items.csv
    (1000, 'smg', 900, 1.8, MAGAZINE), (1100, 'mg', 620, 3.4, BOX), (1300, 'shotgun', 700, 2.4, SHELLS),
    (1600, 'sniper', 820, 2.6, MAGAZINE), (1800, 'pistol', 1050, 1.3, MAGAZINE),
):
    sound(id + 1, -23, name=n + '_reload')(lambda f=f, d=d, id=id, steps=steps: reload(f, d, id, steps))
    sound(id + 2, -25, name=n + '_change')(lambda f=f, id=id: draw(f, id + 50))

@sound(1201, -24)
def bow_reload():
    return mix(
        (0, sweep_air(.2, 700, 1500, .12), .4),
        (.14, block(850), .5),
        (
            .2,
            osc(
                glide(170, 120, .34, 1)[::-1] * (1 + .02 * np.sign(np.sin(2 * np.pi * 38 * time(.34)))),
                shape=((1, 1), (2, .5), (3, .3)),
            ) * swell(.34, .2, .06),
            .35,
        ),
        (.52, block(1150), .5),
    )

@sound(1202, -25)
def bow_change():
    return mix((0, sweep_air(.14, 600, 1400, .07), .5), (.08, pluck(P('D3'), .25), .5), (.08, block(720), .5))

@sound(1501, -22)
def rpg_reload():       # begins with the shot; the next rocket is in after 1.84 s
    return clear(room(
        mix(
            (1.1, clack(420, 1, 1.6)),
            (1.47, sweep_air(.35, 400, 900, .25), .7),
            (1.84, thump(170, 80, .2, .05)),
            (1.84, clack(380, 4, 1.8)),
            (2.2, clack(700, 5), .7),
        ),
        .15,
    ))

@sound(1502, -24)
def rpg_change():
    return draw(430, 90)

@sound(1401, -24)
def shield_change():
    return mix(
        (0, sweep_air(.12, 400, 900, .07), .4),
        (.08, struck(P('D4'), .3, ((1, 1, .05), (2.1, .6, .04), (3.4, .4, .02)), .001), .6),
        (.08, thump(160, 80, .12, .03), .7),
    )

@sound(1701, -25)
def knife_change():
    return mix(
        (0, sweep_air(.16, 2200, 5200, .12), .6), (.12, struck(P('G6'), .4, ((1, 1, .08), (1.51, .4, .05)), .004), .3)
    )

@sound(1901, -25)
def grenade_change():
    return mix(
        (0, sweep_air(.1, 600, 1200, .05), .4),
        (.06, clack(1100, 7), .7),
        (.12, struck(P('D6'), .15, ((1, 1, .03),), .001), .2),
    )

@sound(1603, -25)
def sniper_zoom_in():
    return mix(
        (0, osc(glide(P('G4'), P('D5'), .12, 1)) * swell(.12, .03), .3), (0, block(1400), .5), (.09, block(1800), .4)
    )

@sound(1604, -25)
def sniper_zoom_out():
    return mix(
        (0, osc(glide(P('D5'), P('G4'), .12, 1)) * swell(.12, .03), .3), (0, block(1700), .5), (.09, block(1200), .4)
    )

# ---- projectiles
@sound(2000, -22)
def smg_bullet_shoot_player():
    return clear(mix((0, thump(300, 130, .1, .025)), (0, puff(.06, 700, 3500, .010), .8)))

@sound(2001, -27)
def smg_bullet_shoot_ground():
    return mix(
        (0, block(640), .5), (0, puff(.12, 1200, 5500, .020, .001), 1), (.02, puff(.1, 600, 2500, .025, .004, 4), .4)
    )

@sound(2002, -28, True)
def smg_bullet_fly():
    d = .6
    k = int(.15 * RATE)
    x = noise(d + .15, 1400, 3800, 6)
    m = np.linspace(0, 1, k)
    return np.r_[x[:k] * m ** .5 + x[-k:] * (1 - m) ** .5, x[k:-k]]

@sound(2003, -15.5)
def bullet_explosion():
    return room(
        np.tanh(
            1.3 * mix(
                (0, thump(170, 36, .9, .20, 6)),
                (0, puff(.3, 600, 5000, .035, .001), 1.4),
                (.01, puff(1.1, 90, 1500, .22, .008, 3), 1.5),
                *((.12 + .09 * i, puff(.12, 800, 3800, .016, .002, 30 + i), .28 / (i + 1)) for i in range(5)),
            )
        ),
        .3, .25, 3000,
    )

@sound(2004, -23)
def arrow_shoot_ground():
    return clear(mix(
        (0, block(420, .1)),
        (0, thump(260, 140, .12, .03), .8),
        (
            .01,
            osc(95 + 8 * np.sin(2 * np.pi * 30 * time(.22)), shape=((1, 1), (2, .6), (3, .3)))
            * np.exp(-time(.22) / .05),
            .4,
        ),
    ))

@sound(2005, -15)
def arrow_explosion():
    return room(
        np.tanh(
            1.2 * mix(
                (0, thump(230, 55, .6, .12, 6)),
                (0, puff(.2, 900, 6000, .025, .001), 1.2),
                (.01, puff(.7, 150, 2200, .13, .006, 5), 1.2),
                (0, bell(P('D5'), .5), .12),
            )
        ),
        .3, .2, 3500,
    )

# ---- what is struck, beside the shots
@cue(-22)
def hit_metal():
    return room(
        mix(
            (0, struck(P('B5'), .35, ((1, 1, .07), (2.32, .6, .05), (4.25, .35, .03)), .001), .7),
            (0, puff(.05, 2500, 8000, .006, .0008), .8),
            (0, thump(380, 190, .08, .02), .5),
        ),
        .2, .1,
    )

@cue(-20)
def hit_knife():
    return mix(
        (0, puff(.12, 2500, 9000, .018, .002), 1),
        (.01, struck(P('E6'), .25, ((1, 1, .04), (1.51, .5, .03)), .002), .18),
        (0, thump(260, 120, .1, .025), .8),
    )

@cue(-18)
def hit_hammer():
    return clear(room(
        mix((0, thump(230, 60, .35, .07)), (0, clack(480, 6, 1.6), .8), (0, puff(.14, 500, 3500, .025), .9)), .2, .1
    ))

@cue(-15)
def hammer_down():
    return room(
        np.tanh(
            1.2 * mix(
                (0, thump(190, 40, .7, .14, 6)),
                (0, clack(380, 8, 2), .7),
                (.01, puff(.8, 150, 2400, .15, .006, 6), 1.2),
                (.05, air(.6, 2500, 7000, .06), .15),
            )
        ),
        .3, .2, 3500,
    )

# ---- water
def drops(n, seed, low=500, high=1500, over=.35, at=.05):
    """what falls back: each drop rings a little higher as its bubble closes"""
    R = np.random.default_rng(seed)
    return [
        (at + over * x ** .7, osc(glide(f, f * 1.7, .05, .7)) * swell(.05, .006), k)
        for x, f, k in zip(R.uniform(0, 1, n), R.uniform(low, high, n), R.uniform(.08, .30, n))
    ]

@cue(-21)
def water_in():
    return room(
        mix(
            (0, thump(200, 70, .25, .05), .6),
            (0, puff(.5, 350, 3800, .09, .012, 11), 1.3),
            (.06, puff(.5, 1500, 6500, .12, .05, 12), .6),
            *drops(9, 1),
        ),
        .2,
    )

@cue(-24)
def water_out():
    return room(mix((0, puff(.35, 700, 4500, .07, .04, 13), .9), *drops(12, 2, 700, 1900, .5, .02)), .2)

@cue(-24)
def water_shot():
    return mix(
        (0, puff(.18, 1200, 7000, .03, .002, 14), 1),
        (.01, osc(glide(380, 1100, .08, .8)) * swell(.08, .01), .5),
        *drops(4, 3, 900, 2000, .2),
    )

@cue(-15)
def water_explosion():
    return room(
        np.tanh(
            1.2 * mix(
                (0, thump(150, 38, .8, .18, 6)),
                (.01, puff(.9, 200, 2800, .20, .02, 15), 1.5),
                (.15, puff(1.0, 1200, 6000, .28, .15, 16), .7),
                *drops(16, 4, 400, 1300, .9, .3),
            )
        ),
        .3, .25, 3500,
    )

@sound(None, -28, True)
def water_wade():       # two slow steps, ends where it begins
    d = 1.6
    k = int(.3 * RATE)
    x = noise(d + .3, 350, 2600, 18)
    m = np.linspace(0, 1, k)
    x = np.r_[x[:k] * m ** .5 + x[-k:] * (1 - m) ** .5, x[k:-k]]
    return .3 * x * (.25 + .75 * np.sin(2 * np.pi * time(d) / d) ** 4) + mix(*drops(7, 5, 450, 1200, 1.2, .1), length=d)

@cue(-22)
def water_sink():
    return mix(
        *(
            (at, osc(glide(f, f * 1.6, .10, .8)) * swell(.10, .015), k)
            for at, f, k in (
                (0, 210, 1), (.13, 260, .9), (.24, 230, .8), (.37, 320, .7), (.47, 290, .6), (.62, 380, .5),
                (.74, 350, .35),
            )
        ),
        (0, puff(.7, 200, 1200, .2, .03, 17), .5),
    )

# ---- skills and items
def rise(notes, inst=kalimba, step_=.06, shine=.2):
    n = notes.split()
    return room(mix((0, tune(inst, notes, step_)), (step_ * (len(n) - 1), bell(P(n[-1]) * 2), shine)), .3, .2)

@sound(2200, -20)
def use_skill_machine_heal():
    return mix((0, sweep_air(.22, 500, 1300, .1), .6), (.1, tune(marimba, 'G4 B4 D5', .05)), (0, clack(800), .4))

@sound(2201, -20)
def machine_heal_show():
    return room(
        mix((0, thump(190, 80, .2, .05)), (0, clack(600, 2, 1.5), .7), (.12, tune(kalimba, 'D5 G5 B5', .07))), .25
    )

@sound(2202, -26)
def machine_heal_active():
    return room(mix((0, kalimba(P('G5'), .6)), (.14, kalimba(P('D5'), .6), .7), (0, pad(P('G4'), .7), .25)), .3, .2)

@sound(2203, -16)
def use_skill_shock_wave():
    return room(
        mix(
            (0, thump(260, 42, .7, .16, 5)),
            (0, sweep_air(.6, 2200, 300, .05), 1.1),
            (0, struck(P('G3'), .6, ((1, 1, .15), (2.76, .5, .08)), .002), .35),
        ),
        .3, .2,
    )

@sound(2204, -20)
def use_skill_weak_point():
    return room(
        mix(
            (0, struck(P('E5'), .4, ((1, 1, .09), (1.5, .5, .07)), .001), .7),
            (.07, struck(P('B4'), .5, ((1, 1, .12), (1.5, .5, .07)), .001)),
            (0, puff(.1, 2500, 7000, .018), .6),
        ),
        .2,
    )

@sound(2205, -20)
def use_skill_heal():
    return rise('G4 B4 D5 G5')

@sound(2206, -19)
def use_skill_shield():
    return room(
        mix(
            (0, chord(pad, 'G3 D4 G4', .8), .6),
            (0, struck(P('D5'), .9, ((1, 1, .22), (2.1, .4, .12), (3.4, .25, .07)), .004), .5),
            (0, sweep_air(.4, 600, 2600, .25), .4),
            (0, thump(160, 75, .2, .05), .6),
        ),
        .3, .2,
    )

@sound(2207, -20)
def use_skill_gallop():
    return mix(
        (0, sweep_air(.5, 500, 2600, .3), .6),
        *((.075 * i, block(P(n), .08), .8) for i, n in enumerate('G4 G4 D5 G4 G4 D5'.split())),
        (.45, kalimba(P('G5'), .5), .6),
    )

@sound(2208, -20)
def use_skill_tenacity():
    return room(
        mix(
            (0, thump(110, 55, .25, .06)),
            (.16, thump(130, 60, .3, .07)),
            (.16, chord(horn, 'G3 D4 G4', .45), .35),
            (.2, bell(P('D5'), .7), .3),
        ),
        .25, .2,
    )

@sound(2209, -18)
def use_skill_transfer():
    return mix(
        (0, clack(500, 3, 1.4), .6),
        (.04, sweep_air(.42, 2600, 600, .08), 1.1),
        (.04, osc(glide(P('D5'), P('D4'), .3, 2), shape=((1, 1), (2, .2))) * swell(.3, .02), .3),
    )

@sound(2210, -22)
def use_skill_latent():
    return room(
        mix((0, sweep_air(.6, 3500, 700, .2), .5), (0, tune(bell, 'B5 G5 E5 B4', .07), .4), (.1, pad(P('E4'), .7), .4)),
        .4, .3,
    )

@sound(2211, -18)
def use_skill_spurt():
    return mix(
        (0, sweep_air(.36, 800, 4200, .12), 1.2),
        (.14, struck(P('G6'), .4, ((1, 1, .08), (1.51, .5, .05)), .01), .14),
        (0, thump(210, 90, .2, .05), .7),
    )

@sound(2212, -21)
def use_skill_poison():
    return mix(
        *(
            (at, osc(glide(f, f * 1.9, .09, 1)) * swell(.09, .02), k)
            for at, f, k in ((0, 240, 1), (.08, 330, .8), (.14, 280, .9), (.24, 420, .7), (.31, 360, .6))
        ),
        (0, marimba(P('E4'), .3), .4),
        (.1, air(.4, 2500, 6000, .05), .15),
    )

@sound(2213, -19)
def use_skill_snare():
    return mix(
        (0, sweep_air(.16, 500, 1300, .1), .5),
        (.14, clack(1300, 4, 1.3)),
        (.17, clack(950, 5, 1.5)),
        (.17, struck(P('E5'), .35, ((1, 1, .05), (2.3, .6, .04)), .001), .3),
    )

@sound(1, -21)
def use_item_first_aid_kit():
    return mix((0, clack(900, 2), .5), (.08, sweep_air(.15, 1800, 3500, .08), .4), (.22, rise('D5 G5 B5')))

@sound(2, -23)
def use_item_first_aid_kit_again():
    return rise('D5 G5', shine=.1)

@sound(3, -21)
def use_item_medicine():
    return mix(
        (0, osc(glide(260, 560, .07, 1)) * swell(.07, .02), .6),
        (.10, osc(glide(300, 640, .07, 1)) * swell(.07, .02), .6),
        (.2, osc(glide(340, 720, .07, 1)) * swell(.07, .02), .6),
        (.32, rise('G4 D5 G5')),
    )

@sound(4, -21)
def use_item_food():
    return mix(
        *((.13 * i, puff(.09, 900, 4500, .020, .004, 60 + i), 1) for i in range(3)),
        *((.13 * i, block(420 + 40 * i), .3) for i in range(3)),
        (.42, rise('B4 D5')),
    )

# ---- boxes
@sound(4200, -23)
def gacha_idle_sound_loop():
    return room(
        mix(
            *((TICK * 2 * i, clack(500 + 60 * (i % 2), i), .4) for i in range(3)),
            (TICK * 6, tune(kalimba, 'D5 E5', TICK), .6),
            (0, air(.7, 5000, 10000, .4), .08),
        ),
        .25,
    )

@sound(4206, -17)
def gacha_open_sound():
    return room(
        mix(
            *((.055 * i, tom(100 + 9 * i), .25 + .05 * i) for i in range(9)),
            (.5, clack(600, 5, 1.6)),
            (.52, sweep_air(.5, 600, 4500, .1), .8),
            (.52, chord(horn, 'G4 D5 G5', .5), .35),
            (.52, tune(bell, 'G5 B5 D6 G6', .05), .4),
        ),
        .3, .25,
    )

def reveal(g):
    n = 'D5 G5 B5 D6 G6 B6'.split()[:g + 1]
    return room(
        mix(
            (0, tune(kalimba, ' '.join(n), .065)),
            (.065 * g, chord(bell, 'G5 B5 D6'[:3 * max(1, g - 1)].strip()), .10 + .09 * g),
            *(
                [
                    (.065 * g, chord(horn, 'G4 B4 D5 G5', .7), .16 * (g - 3)),
                    (.065 * g, kick(), .5),
                    (.065 * g, air(.9, 5000, 12000, .03), .05 * g),
                ]
                if g > 3 else []
            ),
        ),
        .3, .15 + .04 * g,
    )

for g in range(1, 6):
    sound(4200 + g, -21 + g * .7, name=f'gacha_item_{g}')(lambda g=g: reveal(g))

@cue(-22)
def gift_fly():
    # a present spins in for 1.755 s
    return room(
        mix(
            (0, sweep_air(1.72, 300, 4000, 1.55), .8),
            *((t, tom(100 + 60 * t), .10 + .22 * t) for t in np.cumsum(np.linspace(.16, .05, 16)) if t < 1.62),
        ),
        .2, .2,
    )

@sound(4207, -18)
def gacha_total_item():
    return room(
        mix(
            (0, tune(marimba, 'G4 B4 D5 G5 D5 G5 B5 D6', .05)),
            (.4, chord(bell, 'G5 B5 D6'), .5),
            (.4, chord(horn, 'G4 B4 D5', .5), .3),
            (.4, kick(), .5),
        ),
        .3, .25,
    )

def files(name, clips):
    return [f'{name}{i + 1 if clips > 1 else ""}.ogg' for i in range(clips)]

def distance(id):       # steps and strokes are near, the interface is everywhere
    return (
        500 if id >= 4000
        else 16 if 3000 <= id < 3100
        else {2000: 25, 2001: 25, 2002: 10}.get(id) or (45 if 1000 <= id < 2000 and id // 100 not in (15, 16) else 60)
    )

def make(only):
    table = []
    for id, name, loud, loop, f in SOUNDS:
        clips = f()
        clips = clips if isinstance(clips, list) else [clips]
        made = files(name, len(clips))
        paths = ['sounds/' + x for x in made]
        if id is not None:
            table.append((id, name, distance(id), paths[0], 1, ';'.join(paths[:len(paths) if len(paths) > 1 else 0])))
        if only and name not in only:
            continue
        for file, x in zip(made, clips):
            save(file[:-4], level(x, loud) if loop else trim(level(x, loud)), 2)
    assert len({t[0] for t in table}) == len(table)
    with open(os.path.join(OUT, '../tables/sounds.csv'), 'w') as o:
        csv.writer(o, lineterminator='\n').writerows([
            ('soundType', 'maxDistanceCanHear', 'audioClipDefault', 'volumeDefault', 'audioClips'),
            *(t[1:] for t in sorted(table)),
        ])

if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    make(sys.argv[1:])
