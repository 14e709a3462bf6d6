#!/usr/bin/env python3
"""app/help.txt names all that app/options.cpp takes, and nothing else."""
import re
import sys
from pathlib import Path

code, text = (Path('app', name).read_text() for name in ('options.cpp', 'help.txt'))
taken = set(re.findall(r'name == "(--\w+)"', code)) | set(re.findall(r'\{"(\w+)", \{', code))
told = set(re.findall(r'^  (?:-h, )?(--\w+)', text, re.M))
for names in re.findall(r'^ {24}(\w+(?:, \w+)*),?(?:  |$)', text, re.M):
    told.update(names.split(', '))
told = told - {'--online'} | {'--life'}  # ./play has the one, the game starts itself with the other
for name in sorted(taken ^ told):
    print(f'app/help.txt: {name} is ' + ('missing' if name in taken else 'nothing that app/options.cpp takes'))
sys.exit(taken != told)
