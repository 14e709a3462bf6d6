#!/usr/bin/env python3
"""includers.py HEADER: the source files of the checkout, where it runs, that include the header, directly or not."""
import glob
import re
import sys

# Who names a header is asked of each header once, from the wanted one outwards.
names = {}
for path in glob.glob("*/**/*.h", recursive=True) + glob.glob("*/**/*.cpp", recursive=True):
    if not path.startswith("build/"):
        with open(path, encoding="utf-8") as file:
            for name in re.findall(r'^#include "([^"]+)"', file.read(), re.MULTILINE):
                names.setdefault(name, []).append(path)

found = set()
waiting = [sys.argv[1]]
while waiting:
    for path in names.get(waiting.pop(), []):
        if path not in found:
            found.add(path)
            waiting.append(path.removeprefix("engine/"))
print(";".join(sorted(path for path in found if path.endswith(".cpp"))), end="")
