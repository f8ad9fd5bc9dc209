# makes pictures/glyphs/*.png
"""python3 glyphs.py [name...] : one-colour signs, white on transparent, 128 px, in content/pictures/glyphs.
Drawn on a 64-unit grid with round ends; needs rsvg-convert and pngquant."""
import os, subprocess, sys
from math import cos, sin, radians

OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures', 'glyphs')

line = lambda d, w=7: f'<path d="{d}" fill="none" stroke="#fff" stroke-width="{w}"/>'
fill = lambda d, w=3: f'<path d="{d}" fill="#fff" stroke="#fff" stroke-width="{w}"/>'
dot = lambda x, y, r: f'<circle cx="{x}" cy="{y}" r="{r}" fill="#fff"/>'
ring = lambda x, y, r, w=7: f'<circle cx="{x}" cy="{y}" r="{r}" fill="none" stroke="#fff" stroke-width="{w}"/>'
box = lambda x, y, w, h, r=4: f'<rect x="{x}" y="{y}" width="{w}" height="{h}" rx="{r}" fill="#fff"/>'
cut = lambda *parts: ''.join(parts).replace('#fff', '#000')
turn = lambda a, *parts: f'<g transform="rotate({a} 32 32)">{"".join(parts)}</g>'
at = lambda x, y, k, *parts: f'<g transform="translate({x} {y}) scale({k})">{"".join(parts)}</g>'
badge = lambda letters: box(2, 10, 60, 44, 12) + cut(line(letters, 6))

def around(n, part, start=0):
    return ''.join(turn(start + 360 * i / n, part) for i in range(n))

def star(r, inner, x=32, y=32, n=5):
    p = [((r if i % 2 == 0 else inner), radians(180 * i / n - 90)) for i in range(2 * n)]
    return fill('M' + ' '.join(f'{x + a * cos(t):.2f} {y + a * sin(t):.2f}' for a, t in p) + 'z', 5)

SHIELD = 'M32 6 C24 12 16 13 10 13 V30 C10 44 20 53 32 58 C44 53 54 44 54 30 V13 C48 13 40 12 32 6z'
HEART = 'M32 55 C14 42 8 33 8 23 A12 12 0 0 1 32 18 A12 12 0 0 1 56 23 C56 33 50 42 32 55z'
BOLT = 'M37 5 13 36h15l-4 23 27-33H35z'
SLASH = cut(line('M13 7 57 51', 9)) + line('M9 11 53 55', 6)
PERSON = dot(32, 19, 12) + fill('M10 56 C10 42 20 35 32 35 S54 42 54 56z', 3)
MIC = box(23, 5, 18, 32, 9) + line('M13 29a19 19 0 0 0 38 0M32 49v9M23 58h18', 6)
SPEAKER = fill('M9 25h10L32 13v38L19 39H9z', 5)
WIFI = line('M7 26a36 36 0 0 1 50 0M16 37a23 23 0 0 1 32 0', 7) + dot(32, 50, 6)
EYE = line('M5 32Q32 2 59 32Q32 62 5 32z', 6) + dot(32, 32, 9)
ARROW = fill('M32 54l-5-11h10z', 4) + line('M32 44V9', 5)
PLUS = lambda x, y, r, w=8: line(f'M{x} {y - r}v{2 * r}M{x - r} {y}h{2 * r}', w)
DAGGER = fill('M32 0l5.500 9v28h-11V9z', 2) + line('M21 43h22', 6) + line('M32 45v14', 7)
GLOBE = ring(32, 32, 25, 6) + line('M7 32h50M32 7c-15 15-15 35 0 50c15-15 15-35 0-50', 5)
BUBBLE = fill('M12 10h40a6 6 0 0 1 6 6v24a6 6 0 0 1-6 6H30L16 57V46h-4a6 6 0 0 1-6-6V16a6 6 0 0 1 6-6z', 2)

GLYPHS = dict(
    # moving about
    back=line('M40 11 19 32l21 21', 10),
    next=line('M24 11 45 32 24 53', 10),
    up=line('M11 41 32 20l21 21', 10),
    down=line('M11 23 32 44l21-21', 10),
    close=line('M14 14l36 36M50 14 14 50', 10),
    plus=PLUS(32, 32, 21, 11), minus=line('M11 32h42', 11),
    check=line('M10 34l15 15 29-31', 11),
    more=dot(12, 32, 6) + dot(32, 32, 6) + dot(52, 32, 6),
    sort=line('M10 16h44M10 32h30M10 48h16', 8),
    home=fill('M32 8 6 32h8v22h36V32h8z', 5) + cut(box(25, 36, 14, 22, 3)),
    exit=line('M28 10H14a4 4 0 0 0-4 4v36a4 4 0 0 0 4 4h14M26 32h28M42 19l13 13-13 13', 7),
    enlarge=line('M10 24V10h14M40 10h14v14M54 40v14H40M24 54H10V40', 8),
    refresh=line('M52 27A21 21 0 1 0 51 41', 8) + fill('M56 11v18H38z', 4),
    swap=line('M10 22h36M18 42h36', 7) + fill('M42 11l13 11-13 11zM22 31 9 42l13 11z', 4),
    # doing
    lock=box(11, 28, 42, 30, 7) + line('M20 28V19a12 12 0 0 1 24 0v9', 7) + cut(dot(32, 40, 5), line('M32 42v7', 5)),
    key=ring(20, 32, 12, 8) + line('M32 32h26M48 32v11M57 32v8', 8),
    pen=fill('M11 53l4-15L42 11l11 11-27 27z', 5) + cut(line('M36 17l11 11', 4)),
    trash=line('M11 17h42M24 16V9h16v7', 6) + fill('M16 24h32l-3 32H19z', 5) + cut(line('M27 32v15M37 32v15', 5)),
    search=ring(27, 27, 18, 8) + line('M41 41l14 14', 10),
    copy=line('M22 10h26a6 6 0 0 1 6 6v26', 7) + box(8, 20, 36, 38, 7),
    link=turn(-45, line('M28 22H15a10 10 0 0 0 0 20h13M36 22h13a10 10 0 0 1 0 20H36M22 32h20', 7)),
    share=line('M16 32 46 15M16 32l30 17', 6) + dot(15, 32, 9) + dot(47, 14, 9) + dot(47, 50, 9),
    download=line('M32 7v28M19 25l13 13 13-13', 8) + line('M9 42v9a5 5 0 0 0 5 5h36a5 5 0 0 0 5-5v-9', 8),
    send=fill('M8 10 58 32 8 54l7-18 21-4-21-4z', 4),
    pause=box(14, 9, 13, 46, 5) + box(37, 9, 13, 46, 5),
    wrench=line('M14 50 36 28', 12) + dot(43, 21, 15) + cut(fill('M43 21 46 0h18v18z', 2)),
    # telling
    info=ring(32, 32, 25, 7) + dot(32, 20, 4.5) + line('M32 31v14', 8),
    clock=ring(32, 32, 25, 7) + line('M32 18v15l10 6', 7),
    star=star(26, 12.5, 32, 34), heart=fill(HEART, 3),
    flag=line('M14 8v50', 7) + fill('M18 11c12-7 20 6 34 0v24c-14 6-22-7-34 0z', 3),
    crown=fill('M9 48 6 18l15 12L32 12l11 18 15-12-3 30z', 5) + cut(line('M12 44h40', 3)),
    bolt=fill(BOLT, 4),
    trophy=fill('M18 8h28v16a14 14 0 0 1-28 0z', 4)
        + line('M17 14H8c0 10 4 15 11 16M47 14h9c0 10-4 15-11 16M32 38v12M20 55h24', 6),
    skull=fill('M32 7C17 7 9 17 9 28c0 8 4 12 9 15v11h28V43c5-3 9-7 9-15C55 17 47 7 32 7z', 4)
        + cut(dot(22, 29, 6.5), dot(42, 29, 6.5), fill('M32 37l-3 6h6z', 2), line('M27 50v7M37 50v7', 3)),
    grave=fill('M16 53V24a16 16 0 0 1 32 0v29z', 3) + line('M8 56h48', 7) + cut(line('M32 18v22M24 26h16', 5)),
    # settings and device
    gear=around(8, fill('M28 12 29 5h6l1 7z', 4)) + dot(32, 32, 21) + cut(dot(32, 32, 9)),
    sound=SPEAKER + line('M42 23a13 13 0 0 1 0 18M50 14a26 26 0 0 1 0 36', 6),
    sound_off=SPEAKER + line('M42 24l16 16M58 24 42 40', 7),
    drop=fill('M32 7q21 23 21 35a21 19 0 0 1-42 0q0-12 21-35z', 3),
    light=dot(32, 32, 12) + around(8, line('M32 5v6')),
    microphone=MIC, microphone_off=MIC + SLASH, eye=EYE, globe=GLOBE, wifi=WIFI, wifi_off=WIFI + SLASH,
    gamepad=fill('M18 17h28c8 0 13 22 12 30-1 7-9 6-13-3H19c-4 9-12 10-13 3-1-8 4-30 12-30z', 3)
        + cut(PLUS(21, 30, 6, 5), dot(44, 25, 3.8), dot(39, 34, 3.8)),
    # languages
    language_en=badge('M24 22H13v20h11M13 32h9M35 42V22l15 20V22'),
    language_vi=badge('M15 22l9 20 9-20M44 22v20'),
    language_th=badge('M12 22h16M20 22v20M36 22v20M51 22v20M36 32h15'),
    language_id=badge('M18 22v20M30 22v20h6a10 10 0 0 0 0-20z'),
    # people
    user=PERSON,
    users=at(22, 2, .74, PERSON) + cut(at(-1, 12, .8, f'<g stroke="#000" stroke-width="10">{PERSON}</g>'))
        + at(-1, 12, .8, PERSON),
    user_add=at(-5, 3, .92, PERSON) + cut(dot(49, 46, 15)) + PLUS(49, 46, 9, 7),
    chat=BUBBLE + cut(dot(19, 28, 4), dot(32, 28, 4), dot(45, 28, 4)),
    smile=ring(32, 32, 25, 7) + dot(23, 26, 4.5) + dot(41, 26, 4.5) + line('M20 38q12 13 24 0', 6),
    male=ring(25, 39, 16, 8) + line('M37 27 54 10M39 9h16v16', 8),
    female=ring(32, 22, 16, 8) + line('M32 38v21M21 49h22', 8),
    thumb=fill('M24 28 33 8c6 0 8 5 6 11l-2 7h15c4 0 6 3 5 7l-4 17c-1 4-3 5-6 5H24z', 4) + box(7, 27, 11, 30, 4),
    # classes
    class_guardian=fill(SHIELD, 4) + cut(PLUS(32, 31, 11, 9)),
    class_gunner=ring(32, 32, 20, 6) + around(4, line('M32 4v13', 7))
        + fill('M32 23c5 4 6 9 6 16H26c0-7 1-12 6-16z', 2),
    class_assassin=turn(-42, DAGGER) + cut(turn(42, line('M32 0v44', 17))) + turn(42, DAGGER),
    # match controls
    pin=fill('M32 60C24 48 12 40 12 25a20 20 0 0 1 40 0c0 15-12 23-20 35z', 4)
        + cut(line('M26 14v24', 5), fill('M29 15c6-3 9 3 14 0v11c-5 3-8-3-14 0z', 2)),
    pointer=fill('M32 7 53 56 32 45 11 56z', 6),
    crosshair=around(4, line('M32 6v15', 7)) + dot(32, 32, 4.5),
    scope=ring(32, 32, 21, 6) + around(4, line('M32 4v18', 6)) + dot(32, 32, 3.5),
    jump=line('M13 30 32 11l19 19M13 51 32 32l19 19', 9),
    spin=line('M12 39A21 21 0 1 1 27 52', 7) + fill('M31 41v19L16 51z', 4) + dot(33, 32, 8),
    fly=fill('M58 8C34 6 12 18 8 50c10-2 14-6 16-11 8 2 13-1 15-6 8 1 12-3 13-8 5-3 7-9 6-17z', 4)
        + cut(line('M22 38 44 18', 4)),
    grenade=fill('M16 39a16 17 0 1 0 32 0a16 17 0 1 0-32 0z', 3) + box(25, 11, 14, 13, 3)
        + line('M39 13c8 0 12 5 13 14', 6) + ring(19, 13, 6, 4) + cut(line('M18 39h28', 3)),
    # skills
    skill_auto_heal=line('M50 17A24 24 0 1 0 56 34', 6) + fill('M55 6v16H39z', 4) + PLUS(32, 33, 9, 8),
    skill_shield=fill(SHIELD, 4) + cut(fill('M32 15c6 3 10 4 14 4v11c0 10-6 16-14 20z', 1)),
    skill_latent=fill('M32 6c-13 0-20 10-20 22v30l7-6 6 6 7-6 7 6 6-6 7 6V28C52 16 45 6 32 6z', 4)
        + cut(dot(25, 28, 5), dot(39, 28, 5)),
    skill_shock_wave=dot(32, 32, 8) + line('M18 20q-6 12 0 24M46 20q6 12 0 24', 6)
        + line('M8 12q-9 20 0 40M56 12q9 20 0 40', 6),
    skill_gallop=fill('M27 9h17v22c6 5 13 6 14 13v6H22c-2-8 4-12 5-20z', 4) + cut(line('M24 45h36', 3))
        + line('M7 16h11M4 29h13M8 42h7', 6),
    skill_piercing=ring(38, 32, 18, 6) + cut(line('M5 32h54', 15)) + line('M5 32h44', 7)
        + fill('M46 21l14 11-14 11z', 4),
    skill_weaken_point=fill(SHIELD, 4) + cut(line('M38 4 27 22l11 9-13 11 8 17', 6)),
    skill_tenacity=fill(HEART, 3) + cut(line('M4 32h17l5-9 9 18 6-9h19', 5)),
    skill_poison=fill('M32 5C24 18 13 27 13 40a19 19 0 0 0 38 0C51 27 40 18 32 5z', 3)
        + cut(dot(25, 38, 5), dot(39, 38, 5), line('M26 49h12', 4)),
    skill_rain_of_arrow=at(-16, -4, 1, ARROW) + at(0, 5, 1, ARROW) + at(16, -4, 1, ARROW),
    skill_heavy=ring(32, 15, 8, 6) + fill('M18 24h28l9 32H9z', 6) + cut(line('M24 36l8 8 8-8', 5)),
    skill_spurt=line('M4 20h14M4 32h10M4 44h14', 6) + fill('M22 10h12l20 22-20 22H22l15-22z', 4),
    skill_transfer=line('M4 18h11M4 32h9M4 46h11', 6) + at(14, 4, .87, fill(SHIELD, 4)),
    skill_snare=ring(32, 32, 24, 5) + around(8, fill('M29 11h6l-3 9z', 1), 22.5) + dot(6, 32, 6) + dot(58, 32, 6)
        + dot(32, 32, 4.5),
    skill_machine_heal=box(11, 20, 42, 34, 8) + line('M32 20V9M17 58v-4M47 58v-4', 6) + dot(32, 8, 5)
        + cut(PLUS(32, 37, 9, 8)),
)

def svg(body):
    return (
        f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="128" height="128"><mask id="m">'
        f'<g stroke-linecap="round" stroke-linejoin="round">{body}</g></mask>'
        f'<rect width="64" height="64" fill="#fff" mask="url(#m)"/></svg>'
    )

def draw(name):
    png = subprocess.run(['rsvg-convert'], input=svg(GLYPHS[name]).encode(), capture_output=True, check=True).stdout
    small = subprocess.run(
        ['pngquant', '--strip', '--speed', '1', '64', '-'], input=png, capture_output=True, check=True
    ).stdout
    open(os.path.join(OUT, name + '.png'), 'wb').write(small)

if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    for n in sys.argv[1:] or GLYPHS:
        draw(n)
