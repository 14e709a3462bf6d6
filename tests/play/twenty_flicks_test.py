#!/usr/bin/env python3
"""twenty_flicks_test.py DOLLHOUSE: twenty flicks along a floor, slow and quick, to both sides. The view never stops in the frame in
which the finger lifts, comes to rest within half a second, never passes its ends, and the next finger stops it at once."""
import re
import subprocess
import sys
import tempfile
from pathlib import Path

SPEEDS = [0.4, 0.3, 0.25, 0.2, 0.16, 0.13, 0.1, 0.08, 0.06, 0.04]     # seconds for a third of the screen
WHERE = 'tree "StageVirtualCamera"\n'
FRAME = 'wait 0.016\n'

# The floor's view begins at 3.6, in the middle of its way of 7.2 metres; each pair of flicks is put back there.
script = 'begin MainFloor\nuntil view MAIN_FLOOR within 20\n'
for number, seconds in enumerate(SPEEDS):
    for start, end in ((0.65, 0.35), (0.35, 0.65)):
        script += f'flick {start},0.03 to {end},0.03 over {seconds}\n{WHERE}{FRAME}{WHERE}'
        if number % 2:                                                # a finger comes in the middle of the glide
            script += f'finger 1 down 0.5,0.8\n{WHERE}wait 0.3\n{WHERE}finger 1 up\n'
        else:
            script += f'wait 0.5\n{WHERE}wait 0.3\n{WHERE}'

with tempfile.NamedTemporaryFile('w', suffix='.play') as file:
    print(script, file=file, flush=True)
    command = [sys.argv[1], '--headless', '--play', file.name, '--out', Path(__file__).stem]
    told = subprocess.run(command, stdout=subprocess.PIPE, text=True, check=True).stdout
places = [float(place) for place in re.findall(r'\.TrackedDolly\n.*\n +Position: ([-\d.e]+)', told)]
if len(places) != 8 * len(SPEEDS):
    sys.exit(f'{len(places)} places of the view were told')

faults = []
for flick in range(2 * len(SPEEDS)):
    lifted, after, later, last = places[4 * flick:4 * flick + 4]
    seconds, side = SPEEDS[flick // 2], 1 if flick % 2 == 0 else -1
    end = 7.2 if side > 0 else 0
    name = f'flick {flick + 1}, over {seconds} s: {lifted} {after} {later} {last}'
    if abs(lifted - end) > 0.001 and (after - lifted) * side <= 0:
        faults.append(f'stops in the frame of the lift: {name}')
    if abs(last - later) > 0.001:
        faults.append(f'does not come to rest: {name}')
    if not all(0 <= place <= 7.2 for place in (lifted, after, later, last)):
        faults.append(f'passes an end: {name}')
if faults:
    sys.exit('\n'.join(faults))
