#!/usr/bin/env python3
"""furnished_test.py DOLLHOUSE: in a new house each thing is where the floors' arrangements put it. What finds no room there
would be pushed aside, and may lie hidden behind a bin."""
import math
import re
import subprocess
import sys
import tempfile
from pathlib import Path

ROOMS = {'MainFloor': ('MAIN_FLOOR', ['Kitchen', 'Hall', 'Gloamery']),
         'DormRoom': ('DORMROOM', ['Howlina', 'Velvetine', 'Hangout', 'Boltessa'])}
ASIDE = 0.13                                                          # metres; what hangs on a hook hangs lower
SHOW_PIECES = {'pot.content', 'salad_bar.content'}                    # of what lies in them, wherever that stands itself
FLOORS = Path(__file__).parents[2] / 'assets/floors'
faults = []


def play(lines):
    with tempfile.NamedTemporaryFile('w', suffix='.play') as script:
        print(lines, file=script, flush=True)
        command = [sys.argv[1], '--headless', '--play', script.name, '--out', Path(__file__).stem]
        return subprocess.run(command, stdout=subprocess.PIPE, text=True, check=True).stdout


def places(tree):
    """By the name of its placeholder, where each thing stands; None for what is only seen in pieces."""
    found, above = {}, []
    for indent, name, x, z in re.findall(r'^( *)(\S+)  \((\S+) \S+ (\S+)\)$', tree, re.M):
        above = [(depth, other) for depth, other in above if depth < len(indent)]
        if name.endswith('.content') and above:
            is_stirred_in = SHOW_PIECES & {other for _, other in above}
            found[above[-1][1]] = None if is_stirred_in else (float(x), float(z))
        above.append((len(indent), name))
    return found


for floor, (view, rooms) in ROOMS.items():
    script = 'begin MainMenu\nuntil view MAIN_MENU\n'
    for room in rooms:
        script += f'tap "{room}"\nuntil view {view}\nwait 0.5\ntree\ntap "Map"\nuntil view MAIN_MENU\n'
    stands = places(play(script))
    arranged = ''.join(path.read_text() for path in FLOORS.glob(f'{floor}*.arrangement.json'))
    things = re.findall(r'"Placeholder": "props/.*?"Name": "(\w+)".*?"Position": \[(.*?),.*?, (.*?)\]', arranged)
    if len(things) < 100:
        sys.exit(f'{floor}: only {len(things)} things are arranged')
    for name, x, z in things:
        if stands.get(name, ()) is None:
            continue
        way = math.dist(stands[name], (float(x), float(z))) if name in stands else math.inf
        if way > ASIDE:
            faults.append(f'{floor}: {name} is {way:.2f} m from where it was put')
if faults:
    sys.exit('\n'.join(faults))
