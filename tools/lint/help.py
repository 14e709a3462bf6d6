#!/usr/bin/env python3
"""app/help.txt names all that the game takes on its command line, and nothing else."""
import re
import sys
from pathlib import Path

code, device, text = (Path(name).read_text() for name in ('app/options.cpp', 'engine/device/device.cpp', 'app/help.txt'))
taken = set(re.findall(r'name == "(--\w+)"', code)) | set(re.findall(r'\{"(\w+)", \{', code))
taken |= set(re.findall(r'(?:Add<\S+>\(|_fixers\[)"(\w+)"', device))
told = set(re.findall(r'^  (?:-h, )?(--\w+)', text, re.M))
told |= set(re.findall(r'\w+', re.search(r'says of itself. NAME is (.*?)\n  --', text, re.S)[1])) - {'or'}
for names in re.findall(r'^ {24}(\w+(?:, \w+)*),?(?:  |$)', text, re.M):
    told.update(names.split(', '))
told = told - {'--online'} | {'--life'}  # ./play has the one, the game starts itself with the other
for name in sorted(taken ^ told):
    print(f'app/help.txt: {name} is ' + ('missing' if name in taken else 'nothing that the game takes'))
sys.exit(taken != told)
