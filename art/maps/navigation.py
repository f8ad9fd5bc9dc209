# makes maps/*.navigation
# reads maps/*.glb
"""The ground that bots walk on, from the solid shapes of each map and the `drop` rows of its table. Needs
build/make_navigation."""
import csv, glob, os, subprocess, tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
ROOT = os.path.dirname(os.path.dirname(HERE))

for table in sorted(glob.glob(os.path.join(HERE, '*.csv'))):
    name = os.path.splitext(os.path.basename(table))[0]
    rows = list(csv.DictReader(open(table)))
    place = lambda r, *way: ' '.join(
        f'{float(r[k]) + (float(r[w]) if w else 0):g}' for k, w in zip('xyz', way or (0, 0, 0))
    )
    with tempfile.NamedTemporaryFile('w', suffix='.links') as links:
        links.write(''.join(
            f"{place(r)}, {place(r, 'width', 'height', 'depth')}, down\n" for r in rows if r['kind'] == 'drop'
        ))
        links.flush()
        start = next(r for r in rows if r['kind'] == 'spawn_a')
        subprocess.run(
            [
                os.path.join(ROOT, 'build', 'make_navigation'), f'maps/{name}.glb/Collision',
                f'content/maps/{name}.navigation', place(start), links.name,
            ],
            cwd=ROOT, check=True,
        )
