#!/usr/bin/env python3
"""Includes go downwards only: engine/ never includes game/ or app/, and game/ never app/.
Inside these two they go up the table of the README.md. Tests are free to."""
import re
import sys
from pathlib import Path

UPWARDS = {'engine': '(game|app|tests)/', 'game': '(app|tests)/'}
TESTS = re.compile(r'_(test|fuzz|bench|fixture)\.\w+$')
MAPS = {layer: Path(layer, 'README.md') for layer in UPWARDS}
ORDERS = {layer: re.findall(r'^\| `([\w/]+)` \|', path.read_text(), re.MULTILINE)  # the lowest folder first
          for layer, path in MAPS.items()}


def place(layer, file):
    """Where the order has a file's folder, or the closest one above it."""
    order = ORDERS[layer]
    return next((order.index(str(folder)) for folder in file.relative_to(layer).parents if str(folder) in order), None)


def complaint(layer, path, line):
    if re.match(rf'\s*#\s*include\s*["<](\.\./)*{UPWARDS[layer]}', line):
        return f'{layer}/ must not know this'
    include = re.match(r'\s*#\s*include\s*"(.+)"', line)
    header = include and Path('engine' if layer == 'engine' else '', include[1])
    if not include or TESTS.search(path.name) or header.parts[0] != layer or not header.exists():
        return None
    own, other = place(layer, path), place(layer, header)
    if own is None or other is None:
        return f'the order in {MAPS[layer]} lacks a folder'
    if other > own:
        return f'{ORDERS[layer][own]} stands above {ORDERS[layer][other]} in {MAPS[layer]}, and must not know it'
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
