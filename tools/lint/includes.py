#!/usr/bin/env python3
"""Includes go downwards only: engine/ never includes game/ or app/, and game/ never app/.
Inside game/ they go up the table of game/README.md. Tests are free to."""
import re
import sys
from pathlib import Path

UPWARDS = {'engine': '(game|app|tests)/', 'game': '(app|tests)/'}
TESTS = re.compile(r'_(test|fuzz|bench|fixture)\.\w+$')
MAP = Path('game/README.md')
ORDER = re.findall(r'^\| `([\w/]+)` \|', MAP.read_text(), re.MULTILINE)  # the lowest folder first


def place(file):
    """Where the order has a file's folder, or the closest one above it."""
    return next((ORDER.index(str(folder)) for folder in file.relative_to('game').parents if str(folder) in ORDER), None)


def complaint(layer, path, line):
    if re.match(rf'\s*#\s*include\s*["<](\.\./)*{UPWARDS[layer]}', line):
        return f'{layer}/ must not know this'
    include = layer == 'game' and not TESTS.search(path.name) and re.match(r'\s*#\s*include\s*"(game/.+)"', line)
    if not include:
        return None
    own, other = place(path), place(Path(include[1]))
    if own is None or other is None:
        return f'the order in {MAP} lacks a folder'
    if other > own:
        return f'{ORDER[own]} stands below {ORDER[other]} in {MAP}'
    return None


failed = False
for layer in UPWARDS:
    for path in sorted(Path(layer).rglob('*')):
        if path.suffix not in ('.h', '.cpp'):
            continue
        for number, line in enumerate(path.read_text().splitlines(), 1):
            if problem := complaint(layer, path, line):
                print(f'{path}:{number}: {problem}: {line.strip()}')
                failed = True
sys.exit(failed)
