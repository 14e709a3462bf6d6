#!/usr/bin/env python3
"""Runs clang-tidy over all C++ files of the check build, on each only when it or a header of it has changed.

It reads a dozen files in one go, as if they were one: that takes a quarter of the time, most of which went into the same
headers. What it overlooks that way is a header that a file forgot to include and its neighbour has.

Usage: tidy.py [FILE...]      (after the build, whose list of headers it reads)
"""
import hashlib
import json
import os
import re
import subprocess
import sys
import tempfile
from concurrent.futures import ThreadPoolExecutor
from functools import cache
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
sys.path.insert(0, str(ROOT / 'cmake'))
from batches import own_names  # noqa: E402

BUILDS = [ROOT / 'build/check', ROOT / 'build/release']  # the first one that compiles a file says how
PASSED = Path(os.environ.get('XDG_CACHE_HOME', Path.home() / '.cache')) / 'dollhouse-tidy'
CONFIGURATION = ROOT / '.clang-tidy'
TIDY = 'clang-tidy-16'  # the first one that knows C++20's coroutines
LARGEST = 12  # files in a unit, so that all processors have some
WARNINGS = ['-Wrange-loop-analysis', '-Wunused-lambda-capture', '-Wunused-private-field']
# Huge pages, as in CMakePresets.json: a quarter of its time on a virtual machine.
os.environ['GLIBC_TUNABLES'] = 'glibc.malloc.top_pad=67108864:glibc.malloc.mmap_threshold=33554432'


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
    """Files that can be read in one go, neighbours first, which spares reading their headers again for each."""
    found = []
    for command in sorted(commands, key=lambda command: command['file']):
        alike = options(command)
        names = {name for name in own_names(command['file']) if not name.startswith('s_')}  # unit_text renames these
        for unit in reversed(found):
            if unit['alike'] == alike and len(unit['commands']) < LARGEST and not unit['names'] & names:
                break
        else:
            unit = {'alike': alike, 'commands': [], 'names': set()}
            found.append(unit)
        unit['commands'].append(command)
        unit['names'] |= names
    return [unit['commands'] for unit in found]


def unit_text(commands):
    names = [own_names(command['file']) for command in commands]
    shared = {name for own in names for name in own if sum(name in other for other in names) > 1}
    lines = []
    for i, command in enumerate(commands):
        lines += [f'#define {name} {name}_{i}' for name in sorted(shared & names[i])]
        lines += [f'#include "{command["file"]}"']
        lines += [f'#undef {name}' for name in sorted(shared & names[i])]
    return '\n'.join(lines) + '\n'


def complaints(file, command):
    result = subprocess.run(
        [TIDY, '--quiet', f'--config-file={CONFIGURATION}', file, '--', '-std=c++20', '-D__cpp_impl_coroutine=201902L',
         *WARNINGS, *' '.join(options(command)).split()],
        cwd=ROOT, capture_output=True, text=True)
    return (result.stdout or result.stderr) if result.returncode else ''


def tidy(commands, marks):
    """What clang-tidy has against the files of a unit."""
    if len(commands) == 1:
        said = complaints(commands[0]['file'], commands[0])
    else:
        with tempfile.NamedTemporaryFile('w', suffix='.cpp') as unit:
            unit.write(unit_text(commands))
            unit.flush()
            said = complaints(unit.name, commands[0])
        if 'clang-diagnostic-error' in said:  # some do not get along
            half = len(commands) // 2
            return tidy(commands[:half], marks) + '\n' + tidy(commands[half:], marks)
    if not said:
        for command in commands:
            marks[command['file']].touch()
    return said


def main():
    PASSED.mkdir(parents=True, exist_ok=True)
    wanted = [str(Path(file).resolve()) for file in sys.argv[1:]]
    found = {**commands_of(BUILDS[1]), **commands_of(BUILDS[0])}
    commands = [command for file, command in found.items() if not wanted or file in wanted]
    marks = {command['file']: mark(command) for command in commands}
    waiting = units([c for c in commands if not marks[c['file']].exists()])
    found = {}  # one that stands in a header comes with every file that includes it
    with ThreadPoolExecutor(len(os.sched_getaffinity(0))) as pool:
        for said in pool.map(lambda unit: tidy(unit, marks), waiting):
            for complaint in re.split(r'\n(?=/\S+:\d+:\d+: (?:warning|error))', said):
                found[complaint.split('\n')[0]] = complaint
    found.pop('', None)
    print('\n'.join(found.values()))
    print(f'{len(commands)} files, {sum(map(len, waiting))} of them changed, {len(found)} complaints')
    return bool(found)


if __name__ == '__main__':
    sys.exit(main())
