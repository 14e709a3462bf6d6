#!/usr/bin/env python3
"""repeat_test.py DOLLHOUSE [SEEDS]: a played start gives the same trace twice, and the same end whatever the order in
which its loads arrive."""
import difflib
import subprocess
import sys
import tempfile
from pathlib import Path

TRACE = 'wait 0.05\ntree\n' * 4 + 'until view VIDEO_PLAYER within 10\ntree\n'
END = 'until view VIDEO_PLAYER within 10\nsave "IsIntroVideoCompleted" 1\nrestart\nuntil view MAIN_MENU within 10\nwait 3\nexpect not log "error"\nthings\ntree\n'


def play(lines, *options):
    with tempfile.NamedTemporaryFile('w', suffix='.play') as script:
        print(lines, file=script, flush=True)
        command = [sys.argv[1], '--headless', '--play', script.name, '--out', Path(__file__).stem, *options]
        return subprocess.run(command, stdout=subprocess.PIPE, text=True, check=True).stdout.splitlines()


def expect_same(first, second, what):
    if first != second or not first:
        sys.exit('\n'.join([what, *list(difflib.unified_diff(first, second, lineterm=''))[:40]]))


expect_same(play(TRACE), play(TRACE), 'two runs differ')
end = play(END)
for seed in range(1, int(sys.argv[2]) + 1 if len(sys.argv) > 2 else 3):
    expect_same(end, play(END, '--shuffle', str(seed)), f'another end with --shuffle {seed}')
