#!/usr/bin/env python3
"""batches.py PREFIX FILE...: writes PREFIX_0.cpp and so on, each of which includes some of the files, and prints their names.

Run where the includes start. Files that give the same name to something of their own go into different batches, and all
headers come first, which know nothing of such names.
"""
import re
import sys
from pathlib import Path

LARGEST = 5  # whoever changes one test waits for so many


def own_names(file):
    """What a file defines for itself: two files that share such a name cannot be compiled as one."""
    text = re.sub(r'//.*|"(?:\\.|[^"\\\n])*"', '', Path(file).read_text())
    types = re.findall(r'^(?:(?:class|struct|union|enum|enum class|#define) (\w+)|using (\w+) =)', text, re.M)
    others = re.findall(r'^(?![#} ]|using|template|class)[^\n(={;]* [&*]*(\w+)(?:\[\w*\])?(?:\(| = |;|\{)', text, re.M)
    return {name for pair in types for name in pair if name} | set(others)


def batches(files):
    """Neighbours first, since they include the same headers."""
    found = []
    for file in sorted(files):
        names = own_names(file)
        for batch in reversed(found):
            if len(batch['files']) < LARGEST and not batch['names'] & names:
                break
        else:
            batch = {'files': [], 'names': set()}
            found.append(batch)
        batch['files'].append(file)
        batch['names'] |= names
    return [batch['files'] for batch in found]


def text_of(files):
    headers = dict.fromkeys(h for file in files for h in re.findall(r'^#include "(.+)"', Path(file).read_text(), re.M))
    first = ''.join(f'#if __has_include("{h}")\n#include "{h}"\n#endif\n' for h in headers)  # it may be gone since
    return first + ''.join(f'#include "{file}"\n' for file in files)


def main():
    written = []
    for i, files in enumerate(batches(sys.argv[2:])):
        path = Path(f'{sys.argv[1]}_{i}.cpp')
        text = text_of(files)
        if not path.exists() or path.read_text() != text:
            path.parent.mkdir(parents=True, exist_ok=True)
            path.write_text(text)
        written.append(str(path))
    print(';'.join(written), end='')


if __name__ == '__main__':
    main()
