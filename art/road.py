# makes pictures/road/*.png
"""python3 road.py : what the star road is made of; needs rsvg-convert"""
import os, subprocess

OUT = os.path.join(os.path.dirname(os.path.dirname(os.path.abspath(__file__))), 'content', 'pictures', 'road')
DRAWN = dict(
    # to be tinted: a round stone that marks a reward without a medal
    stone=(
        136, 136,
        '<circle cx="68" cy="68" r="58" fill="#DADADA" stroke="#fff" stroke-width="12"/>'
        '<path d="M68 36l9.500 20 22 3-16 15 4 22-19.500-10.500L48.500 96l4-22-16-15 22-3z" fill="none" stroke="#fff" '
        'stroke-width="9" stroke-linejoin="round"/>',
    ),
    # the middle of the road; it fits to itself sideways
    dashes=(64, 8, '<rect width="34" height="8" fill="#fff" fill-opacity=".55"/>'),
    arrow=(48, 40, '<path d="M24 3L45 37H3z" fill="#fff"/>'),
)

if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    for name, (width, height, body) in DRAWN.items():
        text = f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">{body}</svg>'
        subprocess.run(['rsvg-convert', '-o', os.path.join(OUT, name + '.png')], input=text.encode(), check=True)
