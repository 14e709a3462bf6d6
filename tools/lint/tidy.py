#!/usr/bin/env python3
"""Runs clang-tidy over all C++ files of the check build, on each only when it or a header of it has changed.

It reads a hundred files in one go, as if they were one: that takes an eighth of the time, most of which went into the same
headers. What it overlooks that way is a header that a file forgot to include and its neighbour has.

Usage: tidy.py [FILE...]      (after the build, whose list of headers it reads)
"""
import hashlib
import json
import math
import os
import re
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from functools import cache
from itertools import accumulate
from pathlib import Path

from together import write_together

ROOT = Path(__file__).resolve().parents[2]
BUILDS = [ROOT / 'build/check', ROOT / 'build/release']  # the first one that compiles a file says how
PASSED = Path(os.environ.get('XDG_CACHE_HOME', Path.home() / '.cache')) / 'dollhouse-tidy'
CONFIGURATION = ROOT / '.clang-tidy'
TIDY = 'clang-tidy-16'  # the first one that knows C++20's coroutines
GIGABYTES = os.sysconf('SC_PHYS_PAGES') * os.sysconf('SC_PAGE_SIZE') / 2**30
PROCESSORS = max(1, min(len(os.sched_getaffinity(0)), int(GIGABYTES / 2)))  # each needs up to 1.4 GB
LARGEST = 500_000  # bytes that are read in one go: these take some 20 seconds and 1.5 GB of memory
# What they or their headers call something stands for something else elsewhere.
LONERS = ('app/stats.cpp', 'engine/device/display_watch.cpp', 'engine/loop/frame_loop.cpp', 'engine/render/mesh_store.cpp',
          'game/core/time/component_states.cpp', 'tools/asset_compiler/code_stamps.cpp', 'tools/look/')
WARNINGS = ['-Wrange-loop-analysis', '-Wunused-lambda-capture', '-Wunused-private-field',
            '-Wno-return-type']  # GCC has it, too, and knows `main` here, which gets another name
# Huge pages, as in CMakePresets.json: a quarter of its time on a virtual machine.
os.environ['GLIBC_TUNABLES'] = json.loads((ROOT / 'CMakePresets.json').read_text())['configurePresets'][0]['environment'][
    'GLIBC_TUNABLES']


@cache
def content(path):
    return hashlib.sha256(Path(path).read_bytes()).digest()


def headers_of_objects(build):
    """The project's own files behind each object file, as the compiler listed them."""
    listing = subprocess.run(['ninja', '-C', build, '-t', 'deps'], capture_output=True, text=True, check=True).stdout
    found = {}
    for block in listing.split('\n\n'):
        head, *files = block.split('\n')
        paths = [os.path.normpath(build / file.strip()) for file in files]
        found[head.split(':')[0]] = sorted(p for p in paths if p.startswith(f'{ROOT}/') and f'{build}/' not in p)
    return found


def options(command):
    return re.findall(r'(?:-isystem |-[DI])\S+', command['command'])


def options_of_all(commands):
    """With which each file can be read, wherever it belongs."""
    found = dict.fromkeys(option for command in commands for option in options(command))
    return [word for option in found if not option.endswith('_EXPORTS') and option != '-DNDEBUG' for word in option.split()]


def source_files(command, build):
    """The file of a command, or those that it includes if it stands for a few (cmake/batches.py)."""
    if not command['file'].startswith(f'{build}/together/'):
        return [] if command['file'].startswith(f'{build}/') else [command['file']]
    return [str(ROOT / file) for file in re.findall(r'^#include "(.+\.cpp)"', Path(command['file']).read_text(), re.M)]


def commands_of(build):
    """Source file -> how it is compiled, and the headers that it may read."""
    headers = headers_of_objects(build)
    return {file: {**command, 'file': file, 'headers': headers.get(re.search(r' -o (\S+)', command['command'])[1], [])}
            for command in json.loads((build / 'compile_commands.json').read_text())
            for file in source_files(command, build)}


def mark(command):
    """The file that stands for: this one passed, in this very form."""
    key = hashlib.sha256(repr([TIDY, WARNINGS, [o.replace(str(ROOT), '') for o in options(command)]]).encode())
    for path in [str(CONFIGURATION), command['file'], *command['headers']]:
        key.update(path.removeprefix(str(ROOT)).encode() + content(path))
    return PASSED / key.hexdigest()


def units(commands):
    """Files that can be read in one go: neighbours, which include the same headers. The longest come first."""
    size = {command['file']: os.path.getsize(command['file']) for command in commands}
    alone = [c for c in commands if c['file'].removeprefix(f'{ROOT}/').startswith(LONERS)]
    others = sorted((c for c in commands if c not in alone), key=lambda command: command['file'])
    total = sum(size[command['file']] for command in others)
    rounds = math.ceil(total / LARGEST / PROCESSORS)  # all processors end at about the same time
    found = [[] for _ in range(min(rounds * PROCESSORS, len(others)))]
    for command, end in zip(others, accumulate(size[command['file']] for command in others)):
        found[(end - 1) * len(found) // total].append(command)
    found += [[command] for command in alone]
    return sorted(filter(None, found), key=lambda unit: -sum(size[command['file']] for command in unit))


def complaints(file, options):
    result = subprocess.run(
        [TIDY, '--quiet', f'--config-file={CONFIGURATION}', file, '--', '-std=c++20', '-D__cpp_impl_coroutine=201902L',
         *WARNINGS, *options],
        cwd=ROOT, capture_output=True, text=True)
    if result.returncode < 0:
        return f'{TIDY} was ended by signal {-result.returncode}'
    return (result.stdout or result.stderr) if result.returncode else ''


def tidy(commands, options, marks):
    """What clang-tidy has against the files of a unit."""
    if len(commands) == 1:
        file, headers = commands[0]['file'], commands[0]['headers']
        said = complaints(file, options)
        if 'clang-diagnostic-error' in said:  # GCC had read neighbours' headers and the precompiled ones before
            before = ['algorithm', *(header for header in headers if header.endswith('.h'))]
            said = complaints(file, [*options, *(word for header in before for word in ('-include', header))])
    else:
        with tempfile.TemporaryDirectory() as folder:
            files = {command['file']: [h for h in command['headers'] if h.endswith('.h')] for command in commands}
            said = complaints(write_together(files, ROOT, Path(folder)), options).replace(folder, str(ROOT))
        if 'clang-diagnostic-error' in said or said.startswith(TIDY):  # or there was too little memory for all of them
            odd = set(re.findall(r'^(/\S+?):.* \[clang-diagnostic-error', said, re.M))
            apart = [[command] for command in commands if command['file'] in odd]
            rest = [command for command in commands if command['file'] not in odd]
            half = len(rest) // 2
            parts = [*apart, rest] if apart and rest else [rest[:half], rest[half:]] if rest else apart
            print('These do not get along with their neighbours, which takes time:', *odd)
            return '\n'.join(tidy(part, options, marks) for part in parts)
    blamed = set(re.findall(r'^(/\S+?):\d+:\d+: (?:warning|error)', said, re.M))
    for command in commands:
        if not said or blamed and not blamed & {command['file'], *command['headers']}:
            marks[command['file']].touch()
    return said


def main():
    PASSED.mkdir(parents=True, exist_ok=True)
    wanted = [str(Path(file).resolve()) for file in sys.argv[1:]]
    found = {**commands_of(BUILDS[1]), **commands_of(BUILDS[0])}
    shared = options_of_all(found.values())
    commands = [command for file, command in found.items() if not wanted or file in wanted]
    marks = {command['file']: mark(command) for command in commands}
    waiting = units([c for c in commands if not marks[c['file']].exists()])
    found = {}  # one that stands in a header comes with every file that includes it
    with ThreadPoolExecutor(PROCESSORS) as pool:
        for said in pool.map(lambda unit: tidy(unit, shared, marks), waiting):
            for complaint in re.split(r'\n(?=/\S+:\d+:\d+: (?:warning|error))', said):
                found[complaint.split('\n')[0]] = complaint
    found.pop('', None)
    print('\n'.join(found.values()))
    print(f'{len(commands)} files, {sum(map(len, waiting))} of them changed, {len(found)} complaints')
    return bool(found)


if __name__ == '__main__':
    sys.exit(main())
