#!/usr/bin/env python3
"""drops.py FOLDER...: sums up the lists that faces_test.cpp writes into PICTURES, one folder a room or all in one.

back      drops after which a doll stood again where she had been taken from, though the hand was 0.6 m or more away
far, near more than 1.5 m and less than 0.5 m from the hand
hidden    drops after which a face was newly seen by less than half
hops      friends who made way
"""
import math
import sys
from collections import Counter
from pathlib import Path


def drops(file):
    for line in file.read_text().splitlines():
        _, _, doll, _, distance, *others = line.split('\t')
        dolls = {}
        for other in others:
            name, seen, x, y, z, _ = other.split()
            dolls[name] = int(seen), (float(x), float(y), float(z))
        yield doll, float(distance), dolls


def show(title, sums):
    print(f'{title:10}', *(f'{name} {sums[name]:4}' for name in ('drops', 'back', 'far', 'near', 'hidden', 'hops')))


total = Counter()
for folder in sys.argv[1:]:
    for file in sorted(Path(folder).rglob('*.tsv')):
        sums, before = Counter(), {}
        for doll, distance, dolls in drops(file):
            if doll in before:
                ways = {name: math.dist(place, before[name][1]) for name, (_, place) in dolls.items() if name in before}
                sums['drops'] += 1
                sums['back'] += distance > 0.6 and ways[doll] < 0.25
                sums['far'] += distance > 1.5
                sums['near'] += distance < 0.5
                sums['hidden'] += any(seen < 50 and (name == doll or before.get(name, (100,))[0] >= 50)
                                      for name, (seen, _) in dolls.items())
                sums['hops'] += sum(way > 0.1 for name, way in ways.items() if name != doll)
            before = dolls
        show(file.stem, sums)
        total += sums
show('all', total)
