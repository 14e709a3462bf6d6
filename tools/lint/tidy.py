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
BUILD = ROOT / 'build/check'
PASSED = Path(os.environ.get('XDG_CACHE_HOME', Path.home() / '.cache')) / 'dollhouse-tidy'
CONFIGURATION = ROOT / '.clang-tidy'
TIDY = 'clang-tidy-16'  # the first one that knows C++20's coroutines
LARGEST = 12  # files in a unit, so that all processors have some
WARNINGS = ['-Wrange-loop-analysis', '-Wunused-lambda-capture', '-Wunused-private-field']


@cache
def content(path):
    return hashlib.sha256(Path(path).read_bytes()).digest()


def headers_of_objects():
    """The project's own files behind each object file, as the compiler listed them."""
    listing = subprocess.run(['ninja', '-C', BUILD, '-t', 'deps'], capture_output=True, text=True, check=True).stdout
    found = {}
    for block in listing.split('\n\n'):
        head, *files = block.split('\n')
        paths = [os.path.normpath(BUILD / file.strip()) for file in files]
        found[head.split(':')[0]] = sorted(p for p in paths if p.startswith(f'{ROOT}/') and f'{BUILD}/' not in p)
    return found


def options(command):
    return re.findall(r'(?:-isystem |-[DI])\S+', command['command'])


def mark(command, headers):
    """The file that stands for: this one passed, in this very form."""
    key = hashlib.sha256(repr([TIDY, WARNINGS, [o.replace(str(ROOT), '') for o in options(command)]]).encode())
    for path in [str(CONFIGURATION), command['file'], *headers]:
        key.update(path.removeprefix(str(ROOT)).encode() + content(path))
    return PASSED / key.hexdigest()


def own_names(file):
    """What a file defines for itself: two files that share such a name cannot stand in one unit."""
    text = re.sub(r'//.*|"(?:\\.|[^"\\\n])*"', '', Path(file).read_text())
    types = re.findall(r'^(?:(?:class|struct|union|enum|enum class|#define) (\w+)|using (\w+) =)', text, re.M)
    others = re.findall(r'^(?![#} ]|using|template|class)[^\n(={;]* [&*]*(\w+)(?:\[\w*\])?(?:\(| = |;|\{)', text, re.M)
    numbered = re.findall(r'^BENCH', text, re.M)  # it names things by their line
    return {name for pair in types for name in pair if name} | set(others) | set(numbered)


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
    commands = [c for c in json.loads((BUILD / 'compile_commands.json').read_text())
                if not c['file'].startswith(str(BUILD)) and (not wanted or c['file'] in wanted)]
    headers = headers_of_objects()
    marks = {c['file']: mark(c, headers.get(re.search(r' -o (\S+)', c['command'])[1], [])) for c in commands}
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
