#!/usr/bin/env python3
"""Includes go downwards only: engine/ never includes game/ or app/, and game/ never app/. Tests are free to."""
import re
import sys
from pathlib import Path

UPWARDS = {'engine': '(game|app|tests)/', 'game': '(app|tests)/'}

failed = False
for layer, upwards in UPWARDS.items():
    for path in sorted(Path(layer).rglob('*')):
        if path.suffix not in ('.h', '.cpp'):
            continue
        for number, line in enumerate(path.read_text().splitlines(), 1):
            if re.match(rf'\s*#\s*include\s*["<](\.\./)*{upwards}', line):
                print(f'{path}:{number}: {layer}/ must not know this: {line.strip()}')
                failed = True
sys.exit(failed)
