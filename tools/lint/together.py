"""Puts C++ files into one that a checker reads in a single go, though each has names of its own that others have, too.

Compilers would find most of these twice: helpers in unnamed namespaces, the things that tests make up. Here each file's own
names get an ending. Lines stay where they are, so that complaints name the right ones.
"""
import re
import sys
from functools import cache
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[2] / 'cmake'))
from batches import STRINGS, names_in

HIDDEN = r'^namespace \{\n(?:.*\n)*?\}  // namespace$|^static .*'
STATEMENTS = 'return|explicit|else|delete|co_|throw|new|case|using'
MEMBERS = rf'^ +(?!{STATEMENTS})(?:const )?[\w:]+(?:<.*>)?[&*]* ([&*]*\w+(?:, [&*]*\w+)*)(?: =|[;({{])'


@cache
def names_in_header(file):
    return names_in(Path(file).read_text())


@cache
def friends_in_header(file):
    return set(re.findall(r'^ +friend .*?(\w+)[;(]', Path(file).read_text(), re.M))


@cache
def words_in_header(file):
    return set(re.findall(r'\w+', Path(file).read_text()))


def with_own_names(text, headers, ending):
    """The text of a file that includes these headers, with another ending for each name that is its own."""
    names = names_in(text) - set().union(*map(names_in_header, headers))
    names |= names_in('\n'.join(re.findall(HIDDEN, text, re.M)))
    names -= set().union(*map(friends_in_header, headers))
    if not names:
        return text
    # A header may call a part of something the same. That keeps its name, unless the file itself has such a part.
    parts = {name for name in names if any(name in words_in_header(header) for header in headers)}
    parts -= set(re.findall(r'\w+', ' '.join(re.findall(MEMBERS, text, re.M))))

    def new_name(found):
        access, name = found.groups()
        is_part = access and name in parts and not text.endswith(name, 0, found.start())  # Name::Name constructs
        return found[0] + ending if name and not is_part else found[0]

    return re.sub(rf'{STRINGS}|(\.|->|(?<=[\w>])::)?\b({"|".join(names)})\b', new_name, text)


def write_together(files, root, folder):
    """Writes a file that includes all of these, after the headers of all, and returns its path.

    `files` has the headers that each may read. Where `root` stands in a path, complaints will have `folder`.
    """
    texts = {Path(file): with_own_names(Path(file).read_text(), headers, f'_{i}')
             for i, (file, headers) in enumerate(files.items())}
    headers, lines = [], []
    for file in sorted(texts, key=lambda file: '\nusing ' in texts[file]):  # its names hold for all that follows
        for header in re.findall(r'^#include (\S+)', texts[file], re.M):
            beside = file.parent / header[1:-1]
            headers += [f'#include "{beside}"' if header[0] == '"' and beside.exists() else f'#include {header}']
        copy = folder / file.relative_to(root)
        copy.parent.mkdir(parents=True, exist_ok=True)
        copy.write_text(re.sub(r'^#include .*', '', texts[file], flags=re.M))
        lines += [f'#include "{copy}"', *(f'#undef {macro}' for macro in re.findall(r'^#define (\w+)', texts[file], re.M))]
    path = folder / 'together.cpp'
    path.write_text('\n'.join([*dict.fromkeys(headers), *lines]) + '\n')
    return path
