#!/usr/bin/env python3
"""Runs clang-tidy over all C++ files of the check build, on each only when it or a header of it has changed.

Usage: tidy.py [FILE...]      (after the build, whose list of headers it reads)
"""
import hashlib
import json
import os
import re
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from functools import cache
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
BUILD = ROOT / 'build/check'
PASSED = Path(os.environ.get('XDG_CACHE_HOME', Path.home() / '.cache')) / 'dollhouse-tidy'
TIDY = 'clang-tidy-16'  # the first one that knows C++20's coroutines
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


def tidy(command, headers):
    """What clang-tidy has against a file; nothing if it passed before in this very form."""
    options = re.findall(r'(?:-isystem |-[DI])\S+', command['command'])
    key = hashlib.sha256(repr([TIDY, WARNINGS, [o.replace(str(ROOT), '') for o in options]]).encode())
    for path in [str(ROOT / '.clang-tidy'), command['file'], *headers]:
        key.update(path.removeprefix(str(ROOT)).encode() + content(path))
    passed = PASSED / key.hexdigest()
    if passed.exists():
        return ''
    result = subprocess.run(
        [TIDY, '--quiet', command['file'], '--', '-std=c++20', '-D__cpp_impl_coroutine=201902L', *WARNINGS,
         *' '.join(options).split()],
        cwd=ROOT, capture_output=True, text=True)
    if result.returncode == 0:
        passed.touch()
        return ''
    return result.stdout or result.stderr


def main():
    PASSED.mkdir(parents=True, exist_ok=True)
    wanted = [str(Path(file).resolve()) for file in sys.argv[1:]]
    commands = [c for c in json.loads((BUILD / 'compile_commands.json').read_text())
                if not c['file'].startswith(str(BUILD)) and (not wanted or c['file'] in wanted)]
    headers = headers_of_objects()
    complaints = {}  # one that stands in a header comes with every file that includes it
    with ThreadPoolExecutor(len(os.sched_getaffinity(0))) as pool:
        for said in pool.map(lambda c: tidy(c, headers.get(re.search(r' -o (\S+)', c['command'])[1], [])), commands):
            for complaint in re.split(r'\n(?=/\S+:\d+:\d+: (?:warning|error))', said):
                complaints[complaint.split('\n')[0]] = complaint
    complaints.pop('', None)
    print('\n'.join(complaints.values()))
    print(f'{len(commands)} files, {len(complaints)} complaints')
    return bool(complaints)


if __name__ == '__main__':
    sys.exit(main())
