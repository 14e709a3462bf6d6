#!/usr/bin/env python3
"""Runs clang-tidy over what the released game is made of, after its build. What has passed is read again only when the compiler
has made something else of it. Tests are not read: they run with sanitizers."""
import hashlib
import json
import os
import re
import shlex
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

BUILD = Path('build/release').resolve()
PASSED = Path(os.environ.get('XDG_CACHE_HOME', Path.home() / '.cache')) / 'dollhouse-tidy'
TIDY = ['clang-tidy-16', '--quiet', '--config-file=.clang-tidy']  # the first one that knows C++20's coroutines
OPTIONS = ['-std=c++20', '-D__cpp_impl_coroutine=201902L', '-Wrange-loop-analysis', '-Wunused-lambda-capture',
           '-Wunused-private-field']
GIGABYTES = os.sysconf('SC_PHYS_PAGES') * os.sysconf('SC_PAGE_SIZE') / 2**30
PROCESSORS = max(1, min(len(os.sched_getaffinity(0)), int(GIGABYTES)))  # each needs up to 0.7


def complaints(unit):
    """What clang-tidy has against it; None if it has passed before."""
    words = shlex.split(unit['command'])
    compiled = (BUILD / words[words.index('-o') + 1]).read_bytes()
    passed = PASSED / hashlib.sha256(repr([TIDY, OPTIONS]).encode() + Path('.clang-tidy').read_bytes() + compiled).hexdigest()
    if passed.exists():
        return None
    options = [word for word in words if re.match('-[DI]', word)]
    for option, path in zip(words, words[1:]):
        if option == '-isystem':
            options += [option, path]
        elif option == '-include':  # as text: beside the precompiled headers lies what GCC made of them
            options += ['-Xclang', option, '-Xclang', path]
    result = subprocess.run([*TIDY, unit['file'], '--', *OPTIONS, *options], capture_output=True, text=True)
    if result.returncode:
        return result.stdout or result.stderr or f'clang-tidy was ended in {unit["file"]}'
    passed.touch()
    return ''


PASSED.mkdir(parents=True, exist_ok=True)
units = [unit for unit in json.loads((BUILD / 'compile_commands.json').read_text())
         if re.search(r'/(together|app)/\w+\.cpp$', unit['file'])]
with ThreadPoolExecutor(PROCESSORS) as pool:
    said = [text for text in pool.map(complaints, units) if text is not None]
found = {}  # one that stands in a header comes with every file that includes it
for complaint in re.split(r'\n(?=/\S+:\d+:\d+: (?:warning|error))', '\n'.join(said)):
    found[complaint.split('\n')[0]] = complaint
found.pop('', None)
print('\n'.join(found.values()))
print(f'{len(units)} files, {len(said)} of them changed, {len(found)} complaints')
sys.exit(bool(found))
