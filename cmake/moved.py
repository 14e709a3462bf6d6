#!/usr/bin/env python3
"""moved.py PRESET: configures a build anew whose folder was moved or renamed, and keeps what is built.

Commands name the folder, and Ninja runs each again that is another than last time. Of that its log has only a sum: here those
that differ in nothing but the folder get their new one.
"""
import json
import re
import subprocess
import sys
from pathlib import Path


def commands(build):
    """By what they make; none where a first build never came so far."""
    listing = subprocess.run(['ninja', '-C', build, '-t', 'compdb'], capture_output=True, text=True).stdout
    return {edge['output']: edge['command'] for edge in json.loads(listing or '[]')}


def without_quotes(text):
    return re.sub(r"""["'\\]""", '', text)


def sum_of(command):
    """As Ninja reckons up to 1.11; to a later one all is new."""
    data = command.encode()
    factor, mask = 0xc6a4a7935bd1e995, 2**64 - 1
    total = 0xdecafbaddecafbad ^ len(data) * factor & mask
    whole = len(data) // 8 * 8
    for i in range(0, whole, 8):
        part = int.from_bytes(data[i:i + 8], 'little') * factor & mask
        total = (total ^ (part ^ part >> 47) * factor & mask) * factor & mask
    if data[whole:]:
        total = (total ^ int.from_bytes(data[whole:], 'little')) * factor & mask
    total = (total ^ total >> 47) * factor & mask
    return f'{total ^ total >> 47:x}'


def main():
    build = Path('build') / sys.argv[1]
    cache = build / 'CMakeCache.txt'
    known = cache.read_text()
    home = re.search('^CMAKE_HOME_DIRECTORY:INTERNAL=(.*)$', known, re.M)[1]
    before = commands(build)
    cache.unlink()
    try:
        subprocess.run(['cmake', '--preset', sys.argv[1]], check=True)
    except BaseException:
        cache.write_text(known)  # the next build begins here again
        raise

    home, here = without_quotes(home), without_quotes(str(Path.cwd()))
    sums = {}
    for output, command in commands(build).items():
        former = before.get(output, '')
        if without_quotes(former).replace(home, here) == without_quotes(command):
            sums[sum_of(former)] = sum_of(command)
    log = build / '.ninja_log'
    if log.exists():
        log.write_text(re.sub(r'\w+$', lambda found: sums.get(found[0], found[0]), log.read_text(), flags=re.M))


if __name__ == '__main__':
    main()
