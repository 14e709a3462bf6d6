#!/usr/bin/env python3
"""Runs clang-tidy over what the compiler reads in the check build, on each batch (cmake/batches.py) only when a file or header
of it has changed.

Usage: tidy.py [FILE...]      (after the build, whose list of headers it reads)
"""
import hashlib
import json
import os
import re
import shlex
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from functools import cache
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
BUILDS = [ROOT / 'build/release', ROOT / 'build/check']  # the last one that compiles something says how
PASSED = Path(os.environ.get('XDG_CACHE_HOME', Path.home() / '.cache')) / 'dollhouse-tidy'
CONFIGURATION = ROOT / '.clang-tidy'
TIDY = 'clang-tidy-16'  # the first one that knows C++20's coroutines
GIGABYTES = os.sysconf('SC_PHYS_PAGES') * os.sysconf('SC_PAGE_SIZE') / 2**30
PROCESSORS = max(1, min(len(os.sched_getaffinity(0)), int(GIGABYTES)))  # each needs up to 0.7
WORD = r'(?:"[^"]*"|\S)+'  # quoted where the folder's name has blanks
WARNINGS = ['-Wrange-loop-analysis', '-Wunused-lambda-capture', '-Wunused-private-field']


@cache
def content(path):
    return hashlib.sha256(Path(path).read_bytes()).digest()


def files_of_objects(build):
    """The project's own files behind each object file, as the compiler listed them."""
    listing = subprocess.run(['ninja', '-C', build, '-t', 'deps'], capture_output=True, text=True, check=True).stdout
    found = {}
    for block in listing.split('\n\n'):
        head, *files = block.split('\n')
        paths = [os.path.normpath(build / file.strip()) for file in files]
        found[head.split(':')[0]] = sorted(p for p in paths if p.startswith(f'{ROOT}/') and not p.endswith('.gch'))
    return found


def units(build):
    """Object file -> what is compiled, the options that clang needs, and what the compiler reads for it."""
    files = files_of_objects(build)
    found = {}
    for command in json.loads((build / 'compile_commands.json').read_text()):
        target = re.search(r' -o (\S+)', command['command'])[1]
        options = re.findall(rf'(?:-isystem |-[DI]){WORD}', command['command'])
        # As text: beside the precompiled headers lies what GCC made of them.
        options += [f'-Xclang -include -Xclang {file}' for file in re.findall(rf' -include ({WORD})', command['command'])]
        if target.endswith('.o'):
            found[target] = command['file'], options, files.get(target, [])
    return found


def mark(file, options, files):
    """The file that stands for: this one passed, in this very form."""
    key = hashlib.sha256(repr([TIDY, WARNINGS, [o.replace(str(ROOT), '') for o in options]]).encode())
    for path in [str(CONFIGURATION), file, *files]:
        key.update(path.removeprefix(str(ROOT)).encode() + content(path))
    return PASSED / key.hexdigest()


def tidy(file, options, files, passed):
    """What clang-tidy has against it."""
    result = subprocess.run(
        [TIDY, '--quiet', f'--config-file={CONFIGURATION}', file, '--', '-std=c++20', '-D__cpp_impl_coroutine=201902L',
         *WARNINGS, *shlex.split(' '.join(options))],
        cwd=ROOT, capture_output=True, text=True)
    if result.returncode < 0:
        return f'{TIDY} was ended by signal {-result.returncode} in {file}'
    if result.returncode:
        return result.stdout or result.stderr
    if files:  # none: it has not been built, and nobody knows what it reads
        passed.touch()
    return ''


def main():
    PASSED.mkdir(parents=True, exist_ok=True)
    wanted = {str(Path(file).resolve()) for file in sys.argv[1:]}
    batches = {mark(*unit): unit for unit in {**units(BUILDS[0]), **units(BUILDS[1])}.values()
               if not wanted or wanted & {unit[0], *unit[2]}}
    waiting = [(*unit, passed) for passed, unit in batches.items() if not passed.exists()]
    found = {}  # one that stands in a header comes with every file that includes it
    with ThreadPoolExecutor(PROCESSORS) as pool:
        for said in pool.map(lambda unit: tidy(*unit), waiting):
            for complaint in re.split(r'\n(?=/\S+:\d+:\d+: (?:warning|error))', said):
                found[complaint.split('\n')[0]] = complaint
    found.pop('', None)
    print('\n'.join(found.values()))
    print(f'{len(batches)} batches, {len(waiting)} of them changed, {len(found)} complaints')
    return bool(found)


if __name__ == '__main__':
    sys.exit(main())
