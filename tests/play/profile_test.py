#!/usr/bin/env python3
"""profile_test.py DOLLHOUSE: a profile belongs to one game. The next start calls that one, and leaves the profile alone."""
import fcntl
import signal
import subprocess
import sys
import tempfile
from pathlib import Path

calls = []
signal.signal(signal.SIGUSR1, lambda number, frame: calls.append(number))

with tempfile.TemporaryDirectory() as profile:
    script = Path(profile) / 'start.play'
    script.write_text('begin MainMenu\nuntil view MAIN_MENU within 10\n')
    command = [sys.argv[1], '--headless', '--profile', profile, '--play', script, '--out', profile]
    with open(Path(profile) / 'lock', 'w') as lock:
        fcntl.lockf(lock, fcntl.LOCK_EX)
        refused = subprocess.run(command, capture_output=True, text=True)
    if refused.returncode == 0 or 'another game' not in refused.stderr or len(calls) != 1:
        sys.exit(f'It played beside another game, or did not call it: {refused}, {calls}')
    if sorted(file.name for file in Path(profile).iterdir()) != ['lock', 'start.play']:
        sys.exit('It wrote into the profile of another game')
    subprocess.run(command, stdout=subprocess.DEVNULL, check=True)
