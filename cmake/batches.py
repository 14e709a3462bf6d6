#!/usr/bin/env python3
"""batches.py FOLDER < GROUPS: puts files together that are compiled as one, since headers take much of a compiler's time.

Each line of GROUPS is a name and the files of one target. FOLDER gets files that include some of them each, and batches.cmake,
which tells the targets of these. Run where the includes start.

Files that give the same name to something of their own go into different batches. Those that know components are kept apart
from the others, which a change of that much-used header then leaves alone.
"""
import re
import sys
from functools import cache
from itertools import chain
from pathlib import Path

LARGEST = 64_000  # bytes: whoever changes one file waits for all of its batch
STRINGS = r'R"\((?:.|\n)*?\)"|"(?:\\.|[^"\\\n])*"|\'\\?.\'|//.*'


def names_in(text):
    """What it declares outside of classes."""
    text = re.sub(STRINGS, '""', text)
    types = re.findall(r'^(?:(?:class|struct|union|enum class|enum) |using (?=\w+ =))(\w+)\b(?!::)', text, re.M)
    others = re.findall(r'^(?![#} ]|using|template|class)[^\n(={;]* [&*]*(\w+)(?:\[\w*\])?(?:\(| = |;|\{)', text, re.M)
    lists = ''.join(re.findall(r'^(?:const|constexpr|static) [^;{(]*;', text, re.M))  # constexpr int One = 1, Two = 2;
    return {*types, *others, *re.findall(r',\s+\*?(\w+) =', lists)} - {'bool', 'delete', 'new'}  # of operators


@cache
def own_names(file):
    """What a file defines for itself: two files that share such a name cannot be compiled as one."""
    text = Path(file).read_text()
    return names_in(text) | set(re.findall(r'^#define (\w+)', text, re.M))


@cache
def length(file):
    return Path(file).stat().st_size * (2 if file.endswith('_bench.cpp') else 1)  # what is measured inlines most


def size(batch):
    return sum(map(length, batch))


def place(file, batches, largest):
    """Puts the file into the last batch that has room for it and its names."""
    for batch in reversed(batches):
        if size([*batch, file]) <= largest and not own_names(file) & set().union(*map(own_names, batch)):
            batch.append(file)
            return True
    return False


def batches(files):
    """Neighbours first, since they include the same headers."""
    found = []
    for file in sorted(files):
        if not place(file, found, LARGEST):
            found.append([file])
    return found


def without_small(batches):
    """What is in small ones goes wherever there is room: each batch reads many headers of its own."""
    for small in sorted(batches, key=size):
        others = [batch for batch in batches if batch is not small]
        if size(small) < LARGEST / 3:
            small[:] = [file for file in small if not place(file, others, LARGEST * 5 / 4)]
    return [batch for batch in batches if batch]


def text_of(files):
    text = ''.join(f'#include "{file}"\n' for file in files)
    if not any(re.search('_(test|fuzz|bench|compile).cpp$', file) for file in files):
        return text
    # These come from everywhere. Headers know nothing of the names that a file gives to its own, so they come first; and what
    # is one file's own looks like everybody's.
    headers = dict.fromkeys(h for file in files for h in re.findall(r'^#include "(.+)"', Path(file).read_text(), re.M))
    ignored = ''.join(f'#pragma GCC diagnostic ignored "-W{name}"\n' for name in ('shadow', 'subobject-linkage'))
    warnings = f'#ifndef __clang__\n{ignored}#endif\n'  # tools/lint/tidy.py reads these, too, and knows other warnings
    first = ''.join(f'#if __has_include("{h}")\n#include "{h}"\n#endif\n' for h in headers)  # it may be gone since
    return warnings + first + text


def includers(header):
    """The source files that include the header, directly or not."""
    names = {}  # who names a header is asked of each header once, from the wanted one outwards
    for path in chain.from_iterable(Path(layer).rglob('*.*') for layer in ('app', 'engine', 'game', 'tests', 'tools')):
        if path.suffix in ('.h', '.cpp'):
            for name in re.findall(r'^#include "([^"]+)"', path.read_text(), re.M):
                names.setdefault(name, []).append(str(path))
    found = set()
    waiting = [header]
    while waiting:
        for path in names.get(waiting.pop(), []):
            if path not in found:
                found.add(path)
                waiting.append(path.removeprefix('engine/'))
    return found


def write(path, text):
    if not path.exists() or path.read_text() != text:
        path.write_text(text)


def main():
    folder = Path(sys.argv[1])
    folder.mkdir(parents=True, exist_ok=True)
    with_components = includers('scene/component.h')
    lists = ''
    for line in sys.stdin:
        name, *files = line.split()
        plain = set(files) - with_components
        paths = []
        for i, batch in enumerate(without_small(batches(plain) + batches(set(files) - plain))):
            paths.append(f'{folder}/{name}_{i}.cpp')
            write(Path(paths[-1]), text_of(batch))
        lists += f'target_sources({name} PRIVATE "{";".join(paths)}")\n'
    write(folder / 'batches.cmake', lists)


if __name__ == '__main__':
    main()
