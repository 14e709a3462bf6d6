#!/usr/bin/env python3
"""Layers have names: game/ writes no number for one, nor for a mask of them. Tests may."""
import re
import sys
from pathlib import Path

NAMES = Path('game/core/house_layers.h')
TESTS = re.compile(r'_(test|bench|fixture)\.\w+$')
NUMBER = r'(?!0\s*\})[\d~]'  # {0} means none of them
BARE = re.compile(
    r'LayerMask::Of\('
    r'|(LayerMask::AllBut|SetLayer)\(\s*\d'
    r'|Layer\(\)\s*[!=]=\s*\d'
    rf'|(LayerMask|LayerMask\s+\w+|(Layers|Mask))\s*=?\s*\{{\s*{NUMBER}')

failed = False
for path in sorted(Path('game').rglob('*')):
    if path.suffix not in ('.h', '.cpp') or path == NAMES or TESTS.search(path.name):
        continue
    for number, line in enumerate(path.read_text().splitlines(), 1):
        if BARE.search(line):
            print(f'{path}:{number}: {NAMES} has a name for it: {line.strip()}')
            failed = True
sys.exit(failed)
