#!/usr/bin/env python3
"""Authors copy from the comments: each event and method that these wire must be one that a type describes."""
import re
import sys
from pathlib import Path

files = {path: path.read_text() for folder in ('engine', 'game', 'app') for path in sorted(Path(folder).rglob('*'))
         if path.suffix in ('.h', '.cpp')}
members, bases = {}, {}
for text in files.values():
    for name, body in re.findall(r'^TYPE\((?:\w+::)*(\w+),(.*?)(?:^|; |{)}$', text, re.M | re.S):
        members.setdefault(name, []).extend(re.findall(r'type\.(?:Event|Method)(?:<[^"]*>)?\("(\w+)"', body))
        bases.setdefault(name, []).extend(re.findall(r'type\.Base<(\w+)>', body))


def has(name, member):
    return member in members.get(name, ()) or any(has(base, member) for base in bases.get(name, ()))


failed = False
for path, text in files.items():
    for number, line in enumerate(text.splitlines(), 1):
        for wired in re.findall(r'"(?:on|call)": "([^"]+\.\w+)"', line.partition('//')[2]):
            component, member = re.search(r'(\w+)(?::\w+)?\.(\w+)$', wired).groups()
            if not has(component, member):
                print(f'{path}:{number}: no type describes {component}.{member}')
                failed = True
sys.exit(failed)
