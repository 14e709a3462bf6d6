#!/usr/bin/env python3
"""interrupted_test.py DOLLHOUSE [MOMENTS [SEED]]: the child comes first. At random moments of greetings, talks and
surprises somebody wants something else of a doll: it obeys at once, and soon nothing is left of what it did."""
import random
import subprocess
import sys
import tempfile
from pathlib import Path

game = sys.argv[1]
moments = int(sys.argv[2]) if len(sys.argv) > 2 else 8
chance = random.Random(int(sys.argv[3]) if len(sys.argv) > 3 else 1)

BEGIN = '''begin MainMenu
until view MAIN_MENU
tap "Hall"
until view MAIN_FLOOR
until visible "Stonar"
tap "Props tray"
wait 1
finger 1 down item:Apple
finger 1 move 0.47,0.4 over 0.4
wait 0.3
finger 1 move 0.47,0.3 over 0.3
finger 1 up
wait 0.8
tap 0.947,0.27
wait 1
'''
AGAIN = ['tap "Map"', 'until view MAIN_MENU', 'tap "Hall"', 'until view MAIN_FLOOR', 'until visible "Stonar"']
PLACES = {'Fangor': '0.33,0.28', 'Stonar': '0.61,0.28'}


def state(doll, name):
    return f'value "{doll}/character" CharacterHandler.State == Character{name}State'


def call(doll):
    """Out of the tray, and there it greets."""
    return [f'tap "Dolls tray"', 'wait 1', f'drag item:{doll} to {PLACES[doll]} over 0.6']


def send_away(doll):
    return [f'finger 1 down "{doll}"', 'finger 1 move 0.4,0.5 over 0.2', 'finger 1 move 0.4,0.05 over 0.3', 'wait 0.4',
            'finger 1 up', 'wait 0.6', f'expect not visible "{doll}"']


def begin(what, doll):
    if what == 'Greetings':
        return send_away(doll) + call(doll) + ['until ' + state(doll, what) + ' within 1', 'wait 0.5', 'tap "Characters/Close"'], 1.5
    if what == 'Reaction':
        return ['wait 10.5', 'until ' + state(doll, 'Idle'), 'tap "pull_duck.content"',
                'until ' + state(doll, what) + ' within 0.2'], 2.0
    return ['until ' + state(doll, what) + ' within 120'], 12.0


def interrupt(what, how, doll, friend):
    """What the child does, and what is to follow within 0.3 s."""
    if how == 'tap':
        return [f'finger 1 down "{doll}"', 'wait 0.08', 'finger 1 up', 'until ' + state(doll, 'IdleBreak') + ' within 0.3']
    if how == 'lift':
        return [f'finger 1 down "{doll}"', f'finger 1 move {PLACES[doll][:4]},0.5 over 0.15',
                'expect not ' + state(doll, what), 'wait 0.6', f'finger 1 move {PLACES[doll]} over 0.2',
                'finger 1 up']
    if how == 'apple':
        return ['finger 1 down "apple.content"', f'finger 1 move "{doll}" over 0.3',
                'until ' + state(doll, 'Idle') + ' within 0.3', 'finger 1 move 0.47,0.3 over 0.3', 'finger 1 up']
    if how == 'friend':
        return send_away(friend) + ['until not ' + state(doll, 'Conversation') + ' within 0.3', 'wait 2',
                                    'expect company settled'] + call(friend) + ['wait 4', 'tap "Characters/Close"']
    if how == 'glide':
        return ['finger 1 down 0.95,0.02', 'finger 1 move 0.05,0.02 over 0.3', 'finger 1 up', 'wait 2', 'expect company settled', *AGAIN]
    if how == 'pause':
        return ['pause', 'resume', 'wait 14']
    if how == 'floor':
        return AGAIN
    return ['restart', *AGAIN[1:]]


def moment(number):
    what = chance.choice(['Greetings', 'Reaction', 'Conversation', 'Conversation'])
    how = chance.choice(['tap', 'lift', 'apple', 'friend', 'glide', 'pause', 'floor', 'restart'])
    doll, friend = chance.sample(sorted(PLACES), 2)
    lines, seconds = begin(what, doll)
    return [f'# {number}: {how}, {what}', *lines, f'wait {chance.uniform(0, seconds):.2f}', *interrupt(what, how, doll, friend),
            'wait 2', 'expect company settled']


with tempfile.TemporaryDirectory() as out:
    script = Path(out) / 'interrupted.play'
    script.write_text(BEGIN + '\n'.join(line for number in range(moments) for line in moment(number)) + '\n')
    played = subprocess.run([game, '--headless', '--play', script, '--out', out], stdout=subprocess.PIPE,
                            stderr=subprocess.STDOUT, text=True)
    if played.returncode:
        sys.exit(script.read_text() + played.stdout[-3000:])
