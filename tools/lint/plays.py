#!/usr/bin/env python3
"""Rejects a `wait` that stands before a touch or a picture. These wait by themselves until things rest; whatever else has
to happen first is said: `until quiet`. A `wait` with a finger down stays, and so does one before an `expect`."""
import re
import sys
from pathlib import Path

TOUCHES = {'tap', 'hold', 'slip', 'drag', 'flick', 'seek', 'shot', 'knock', 'press'}


def waits_before_touches(script):
    """The number of each line that should go."""
    fingers, waits = set(), []
    for number, line in enumerate(script.splitlines(), 1):
        words = re.sub(r'(^|\s)#.*', '', line).split()
        if not words:
            continue
        is_touch = words[0] in TOUCHES
        if words[0] == 'finger' and words[2] in ('down', 'up'):
            is_touch = words[2] == 'down'
            (fingers.add if is_touch else fingers.discard)(words[1])
        if words[0] == 'wait':
            waits += [] if fingers else [number]
            continue
        yield from waits if is_touch else []
        waits = []


def main():
    places = [f'{file}:{number}' for file in sorted(Path('tests').rglob('*.play'))
              for number in waits_before_touches(file.read_text())]
    for place in places:
        print(f'{place}: a touch or a picture waits by itself; say what else has to happen first: until ...')
    sys.exit(bool(places))


main()
