# makes pictures/skins/*.png
# makes materials/skins/*.material
"""python3 skins.py : what players paint their weapons with, from content/tables/weapon_skins.csv on.
A pattern is a tile that repeats without a seam; its red, green and blue take the player's colours. A skin is a pattern
with the colours that it begins with. Needs rsvg-convert and pngquant."""
import os, subprocess

CONTENT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content')

def wrap(part, step=120):
    """What sticks out of the tile comes in again on the other side."""
    return ''.join(f'<g transform="translate({x} {y})">{part}</g>' for x in (-step, 0, step) for y in (-step, 0, step))

def shape(path, x, y, size, color, turn=0):
    return (
        f'<path transform="translate({x} {y}) rotate({turn}) scale({size})" d="{path}" fill="{color}" stroke="{color}" '
        f'stroke-width="4" stroke-linejoin="round"/>'
    )

def dots(color, *places):
    return ''.join(f'<circle cx="{x}" cy="{y}" r="{r}" fill="{color}"/>' for x, y, r in places)

def spot(x, y, turn, g, b):
    return (
        f'<path transform="translate({x} {y}) rotate({turn})" d="M-18 2q-2-18 16-18 20 0 18 16 0 16-16 16" fill="{g}" '
        f'stroke="{b}" stroke-width="9" stroke-linecap="round"/>'
    )

BOLT = 'M6-30-18 4H-3L-9 30 18-7H3z'
STAR = 'M0-24 7-8 24-7 11 4 15 21 0 12-15 21-11 4-24-7-7-8z'

def scales(r, g, b):
    """Rows from below, each over the one before."""
    rows = [(y, range(-30, 151, 60) if y // 30 % 2 == 0 else range(0, 121, 60)) for y in range(150, -31, -30)]
    return ''.join(
        f'<circle cx="{x}" cy="{y}" r="32" fill="{g if y // 30 % 2 else r}" stroke="{b}" stroke-width="6"/>'
        for y, xs in rows for x in xs
    )

PATTERNS = dict(
    bolt=lambda r, g, b: wrap(
        shape(BOLT, 32, 34, 1, g, 12) + shape(BOLT, 92, 94, 1, g, 12)
        + f'<path d="M84 22h10l-6 24H78zM100 22h6l-6 24h-6zM24 82h10l-6 24H18zM40 82h6l-6 24h-6z" fill="{b}"/>'
    ),
    dash=lambda r, g, b: wrap(
        f'<g transform="skewX(-45)"><path d="M0 0h44v120H0z" fill="{g}"/><path d="M58 0h14v120H58z" fill="{b}"/></g>'
    ),
    camo=lambda r, g, b: wrap(
        f'<path d="M10 22q14-22 34-12 12 8 26 0 18-4 16 14-4 18-24 14-10-2-16 10-8 14-24 6-20-8-12-32zM66 78q16-14 '
        f'30-2 20 4 14 20-8 18-26 10-10-4-20 2-18 2-14-14 4-12 16-16z" fill="{g}"/>'
        f'<path d="M88 34q16-8 22 6 4 16-10 20-16 2-20-10 0-10 8-16zM18 74q18-6 22 8 0 14-12 18-8 2-10 10-8 '
        f'6-12-4-4-22 12-32z" fill="{b}"/>'
    ),
    star=lambda r, g, b: wrap(
        shape(STAR, 32, 34, 1, g, -8) + shape(STAR, 92, 94, .8, g, 10) + dots(b, (90, 32, 10), (30, 92, 13))
    ),
    race=lambda r, g, b: f'<path d="M0 0h60v60H0zM60 60h60v60H60z" fill="{g}"/>'
        + wrap(f'<path d="M0-15 15 0 0 15-15 0zM60 45l15 15-15 15-15-15z" fill="{b}"/>'),
    wave=lambda r, g, b: wrap(
        f'<path d="M0 30q30-34 60 0t60 0v34q-30 34-60 0t-60 0z" fill="{g}"/>'
        f'<path d="M0 92q30-34 60 0t60 0" fill="none" stroke="{b}" stroke-width="13"/>'
    ),
    wild=lambda r, g, b: wrap(
        ''.join(spot(x, y, t, g, b) for x, y, t in ((28, 26, 0), (88, 34, 50), (54, 84, 100), (112, 92, 20)))
        + dots(b, (12, 66, 6), (72, 6, 5))
    ),
    scale=scales,
)

SKINS = {   # id: pattern, colours; names stand in Localized/items.txt, grades in tables/weapon_skins.csv
    200001: ('dash', '#ff8a1f', '#fff3dc', '#e5353f'), 200002: ('race', '#e5353f', '#ffffff', '#1c2350'),
    200003: ('wave', '#2f8cff', '#a6e6ff', '#ffffff'), 200004: ('race', '#1c2350', '#ffffff', '#ffc933'),
    210001: ('camo', '#3e8f5a', '#8ccb62', '#23604a'), 210003: ('camo', '#d9b277', '#f0d9a8', '#a67c48'),
    210005: ('star', '#1c2350', '#ffe463', '#7db8ff'), 210006: ('dash', '#5b6788', '#becbe8', '#ffc933'),
    220003: ('bolt', '#6a3fe0', '#ffc933', '#4fe3ff'), 220004: ('star', '#ff5d6c', '#fff3dc', '#ffc933'),
    220005: ('wave', '#3a1652', '#a878ff', '#ff6fae'), 220006: ('scale', '#17b394', '#7be8c8', '#0a6150'),
    220007: ('wild', '#ff6fae', '#7b2c8f', '#3a1652'), 220011: ('scale', '#ffc933', '#ffe9a0', '#e8691a'),
}

def blot():
    return (
        '<path fill="#fff" transform="translate(150 150)" d="M-8-96q34-14 52 14 12 22 44 10 34 2 22 36-22 24 2 44 26 '
        '30-8 44-34-2-40 26-10 34-42 24-24-20-44-2-36 18-50-14-2-30-32-36-30-16-8-44 26-14 14-42-4-36 32-34 30 8 '
        '58-26zM108 84a14 14 0 1 1-.1 0M-104-74a18 18 0 1 1-.1 0M70-108a10 10 0 1 1-.1 0"/>'
    )

def ruler():
    """A long line at each quarter."""
    return ''.join(
        f'<rect x="{k*20.05 + 1:.1f}" y="{32 if k % 10 else 18}" width="6" height="{40 if k % 10 else 68}" rx="3" '
        f'fill="#fff" opacity="{.55 if k % 10 else 1}"/>'
        for k in range(41)
    )

def stand():
    """What a weapon turns over."""
    disc = lambda y, rx, ry, fill: f'<ellipse cx="400" cy="{y}" rx="{rx}" ry="{ry}" fill="{fill}"/>'
    return (
        '<defs><linearGradient id="s"><stop stop-color="#b9c8ee"/><stop offset=".35" stop-color="#fff"/>'
        '<stop offset="1" stop-color="#c3d0f2"/></linearGradient><linearGradient id="t"><stop stop-color="#3f8bff"/>'
        '<stop offset="1" stop-color="#8fd0ff"/></linearGradient>'
        '<radialGradient id="d"><stop stop-color="#1c2350" stop-opacity=".5"/>'
        '<stop offset="1" stop-color="#1c2350" stop-opacity="0"/></radialGradient></defs>'
        + disc(150, 396, 120, 'url(#s)') + '<path d="M4 124h792v26H4z" fill="url(#s)"/>' + disc(124, 396, 118, '#fff')
        + disc(124, 376, 108, '#ffc933') + disc(122, 364, 102, 'url(#t)') + disc(122, 270, 60, 'url(#d)')
    )

def draw(name, pattern, colors, pixels, shades):
    save(
        name, f'<path d="M0 0h120v120H0z" fill="{colors[0]}"/>{PATTERNS[pattern](*colors)}', (120, 120),
        (pixels, pixels), shades,
    )

def save(name, body, room, size, shades):
    svg = (
        f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {room[0]} {room[1]}" width="{size[0]}" '
        f'height="{size[1]}">{body}</svg>'
    )
    png = subprocess.run(['rsvg-convert'], input=svg.encode(), capture_output=True, check=True).stdout
    small = subprocess.run(
        ['pngquant', '--strip', '--speed', '1', '--nofs', str(shades), '-'], input=png, capture_output=True, check=True
    ).stdout
    open(os.path.join(CONTENT, 'pictures/skins', f'{name}.png'), 'wb').write(small)

def material(pattern, colors):
    channels = ''.join(f'_{channel}_Color_Skin = {color}\n' for channel, color in zip('RGB', colors))
    return (
        f'switches = "LIT PATTERN"\n_MainTex = models/palettes/blue.png\n_Skin_Map = '
        f'pictures/skins/{pattern}.png\n{channels}_Tiling_Skin = 1 1 0 0\n_Offset_Skin = 0 0 0 0\n_Rotation = 0\n'
    )

for folder in ('pictures/skins', 'materials/skins'):
    os.makedirs(os.path.join(CONTENT, folder), exist_ok=True)
for name in PATTERNS:
    draw(name, name, ('#f00', '#0f0', '#00f'), 256, 16)
save('blot', blot(), (300, 300), (300, 300), 8)
save('ruler', ruler(), (808, 104), (808, 104), 8)
save('stand', stand(), (800, 272), (800, 272), 256)
for name, (pattern, *colors) in SKINS.items():
    draw(name, pattern, colors, 128, 32)
    with open(os.path.join(CONTENT, 'materials/skins', f'{name}.material'), 'w') as file:
        file.write(material(pattern, colors))
