#!/usr/bin/env python3
"""landings.py BEFORE AFTER: compares where things came down (under_the_finger_test.cpp), in figures, then drop by drop.

Out of reach counts neither what a doll is eating nor what lies in an oven or a pot.
"""
import pathlib
import sys
from typing import NamedTuple

HOLDERS = ('character', 'oven', 'pot')


class Landing(NamedTuple):
    place: str
    support: str
    fault: str
    grip: str
    way: float
    frame: float

    def __str__(self):
        return ' '.join(filter(None, (f'{self.way:5.2f} m to {self.place}', self.support, self.fault,
                                      self.grip if self.is_lost() else '')))

    def is_lost(self):
        return self.grip != 'found' and not self.support.startswith(HOLDERS)


def read(folder):
    landings = {}
    for file in sorted(pathlib.Path(folder).glob('*.tsv')):
        for line in file.read_text().splitlines():
            room, thing, finger, *rest = line.split('\t')
            if len(rest) == 6:  # else it was used up
                landings[room, thing, finger] = Landing(*rest[:4], float(rest[4]), float(rest[5]))
    return landings


def share(values, part):
    return sorted(values)[int(part * (len(values) - 1))]


def show(title, drops, before, after):
    print(f'\n{title}: {len(drops)}')
    for drop in drops[:20]:
        print('\t'.join(drop), f'{before[drop]}  ->  {after[drop]}', sep='\t')


before, after = map(read, sys.argv[1:])
both = [drop for drop in before if drop in after]
lying = [drop for drop in both if 'character' not in (before[drop].support, after[drop].support)]


def farther(drop):
    return after[drop].way - before[drop].way


for title, figure in {
    'came down': len,
    'out of reach': lambda some: sum(one.is_lost() for one in some),
    'at fault': lambda some: sum(bool(one.fault) for one in some),
    'half within, m': lambda some: share([one.way for one in some], 0.5),
    'nine of ten within, m': lambda some: share([one.way for one in some], 0.9),
    '99 of 100 frames within, ms': lambda some: share([one.frame for one in some], 0.99),
}.items():
    print(f'{title:28}', *(f'{figure([one[drop] for drop in lying]):8}' for one in (before, after)))
print('Elsewhere:', sum(before[drop].place != after[drop].place for drop in both), 'of', len(both))
print('Nearer by 30 cm:', sum(farther(drop) < -0.3 for drop in lying), ' farther:', sum(farther(drop) > 0.3 for drop in lying))

below = [drop for drop in lying if before[drop].way < 0.1]
left = sorted((drop for drop in below if after[drop].way >= 0.1), key=farther, reverse=True)
show(f'No longer below the hand, of {len(below)}', left, before, after)
show('Farther from the hand', sorted((drop for drop in lying if farther(drop) > 0.1), key=farther, reverse=True), before, after)
show('Newly out of reach', [drop for drop in lying if after[drop].is_lost() and not before[drop].is_lost()], before, after)
show('Newly at fault', [drop for drop in lying if after[drop].fault and not before[drop].fault], before, after)
