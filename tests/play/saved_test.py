#!/usr/bin/env python3
"""saved_test.py DOLLHOUSE [DAMAGES [MINUTES [KILLS]]]: nothing that a child owns is lost.

A house is played in. Then, DAMAGES times, one byte each of twenty of its files is changed or the end cut off: the next
start has everything, one line tells of each, and the start after that knows nothing of it any more. Then somebody plays
for MINUTES without a pause, with a touch every 20 seconds, and the game is killed: no more than two minutes are missing.
At last the game is killed KILLS times at any moment while somebody cooks and changes rooms: all is there, and once."""
import math
import os
import random
import re
import shutil
import signal
import subprocess
import sys
import tempfile
import time
from pathlib import Path

FOLDERS = ['ObjectProxyData', 'ProxyDescriptorList', 'Inventory', 'CharacterCustomizations']
OPEN = 'begin MainFloor\nuntil view MAIN_FLOOR\nwait 1\n'
AGAIN = OPEN.split('\n', 1)[1]
SAME = 'expect rooms unchanged\n'
PLAY = OPEN + 'dress Velvetine PyjamaVETop\nwild 8 seed 3 fingers 2\nwait 6\n'
SHUT = 'restart\n' + AGAIN  # who comes back finds an oven shut that stood open and empty

game = sys.argv[1]
damages = int(sys.argv[2]) if len(sys.argv) > 2 else 1
minutes = float(sys.argv[3]) if len(sys.argv) > 3 else 0
kills = int(sys.argv[4]) if len(sys.argv) > 4 else 1


def play(profile, lines, *options):
    with tempfile.TemporaryDirectory() as out:
        script = Path(out) / 'saved.play'
        script.write_text(lines)
        command = [game, '--headless', '--profile', profile, '--play', script, '--out', out, *options]
        played = subprocess.run(command, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True)
    if played.returncode:
        sys.exit(f'{lines}\n{played.stdout[-3000:]}')
    return played.stdout


def damage(file, chance):
    data = bytearray(file.read_bytes())
    place = chance.randrange(len(data))
    if chance.random() < 0.5:
        data[place] ^= chance.randrange(1, 256)
        what = f'{file.name} changed at {place} of {len(data)}'
    else:
        what = f'{file.name} cut off at {place} of {len(data)}'
        del data[place:]
    file.write_bytes(data)
    return what


def survive_damage(profile, copy):
    chance = random.Random(damages)
    play(profile, PLAY + SHUT + 'remember rooms\n')
    for _ in range(damages):
        shutil.rmtree(copy, ignore_errors=True)
        shutil.copytree(profile, copy)
        files = sorted(file for folder in FOLDERS for file in (copy / 'persistent' / folder).iterdir())
        hit = chance.sample(files, 20)
        whole = {file: file.read_bytes() for file in hit}
        what = '\n'.join(damage(file, chance) for file in hit)
        told = play(copy, OPEN + SAME + 'restart\n' + AGAIN + SAME + 'expect not log "error"\n').count('its copy takes its place')
        broken = [file.name for file in hit if file.read_bytes() != whole[file]]
        if told != len(hit) or broken:
            sys.exit(f'{what}\ntold {told} times; not mended: {broken}')


def survive_a_kill(profile):
    places = [f'{0.3 + 0.4 * (touch % 7) / 6:.3f},{0.12 + 0.03 * (touch % 3):.3f}' for touch in range(int(3 * minutes))]
    hall = 'begin MainMenu\nuntil view MAIN_MENU\ntap "Hall"\nuntil view MAIN_FLOOR\nuntil visible "Stonar"\nwait 1\n'
    touches = ''.join(f'drag "ball.content" to {place} over 0.5\nwait 2\ntree "ball.content"\nwait 17.5\n' for place in places)
    again = hall.split('\n', 1)[1]
    seen = play(profile, hall + touches + 'kill\n' + again + 'tree "ball.content"\n')
    *played, found = [[float(number) for number in place.split()]
                      for place in re.findall(r'ball.content  \((.*)\)$', seen, re.MULTILINE)]
    if min(math.dist(found, place) for place in played[-7:]) > 0.05:  # two minutes
        sys.exit(f'After a kill the ball lies at {found}; it was at {played}')


def survive_kills(profile):
    chance = random.Random(kills)
    rooms = {'Hall': 'MAIN_FLOOR', 'Kitchen': 'MAIN_FLOOR', 'Hangout': 'DORMROOM', 'Velvetine': 'DORMROOM'}
    map_to = 'until view MAIN_MENU\ntap "{}"\nuntil view {}\n'
    back = 'tap "Map"\n'
    play(profile, 'begin MainMenu\n' + map_to.format('Hall', 'MAIN_FLOOR') + 'wait 1\n' + back +
         map_to.format('Hangout', 'DORMROOM') + 'wait 1\nremember things\n')
    for _ in range(kills):
        visits = (map_to.format(*room) + f'wild {chance.randrange(2, 9)} seed {chance.randrange(10**6)} fingers 2\n' + back
                  for room in chance.choices(list(rooms.items()), k=8))
        script = profile.with_suffix('.play')
        script.write_text('begin MainMenu\n' + ''.join(visits) + 'expect things traced\n')
        with subprocess.Popen([game, '--headless', '--profile', profile, '--play', script, '--out', profile]) as lives:
            seconds = chance.uniform(3, 25)
            time.sleep(seconds)
            life = subprocess.run(['ps', '--ppid', str(lives.pid), '-o', 'pid='], capture_output=True, text=True).stdout
            for process in life.split():
                os.kill(int(process), signal.SIGKILL)
        room = chance.choice(list(rooms.items()))
        traced = 'expect things traced\n'
        play(profile, 'begin MainMenu\nuntil view MAIN_MENU\n' + traced + map_to.format(*room) + 'wait 2\n' + traced)


with tempfile.TemporaryDirectory() as folder:
    survive_damage(Path(folder) / 'profile', Path(folder) / 'damaged')
    if minutes:
        survive_a_kill(Path(folder) / 'long')
    survive_kills(Path(folder) / 'killed')
