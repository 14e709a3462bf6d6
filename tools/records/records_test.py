#!/usr/bin/env python3
"""records_test.py RECORDS: a saved file is readable, and a text in it can be replaced, whatever its length."""
import shutil
import subprocess
import sys
import tempfile
import zlib
from pathlib import Path

failed = False


def expect(wanted, *arguments):
    global failed
    result = subprocess.run([sys.argv[1], *map(str, arguments)], capture_output=True, text=True)
    if wanted not in result.stdout + result.stderr:
        failed = True
        print(f'{arguments}: expected {wanted!r} in {result.stdout + result.stderr!r}')


def sealed(data):
    return data + b'\xc1SUM' + zlib.crc32(data).to_bytes(4, 'little')


with tempfile.TemporaryDirectory() as name:
    shutil.copy('tests/fixtures/records/ObjectProxyData.bytes', name)
    file = Path(name) / 'ObjectProxyData.bytes'
    expect('"Name": "Lämpchen"', 'show', file)
    expect('Children[0].ID.Value = "01234567-89ab-cdef-0123-456789abcdef"', 'list', file)
    expect('"Quantity": 0', 'form', 'ItemData')
    expect('no record of the type Lamp', 'form', 'Lamp')
    expect('', 'replace', name, 'Lämpchen', 'A lamp with a name of more than 31 letters')
    expect('\nName = "A lamp with a name of more than 31 letters"\nRootID.Value', 'list', file)
    file.write_bytes(file.read_bytes()[:-1])
    expect('The data ends inside a value', 'show', file)
    file.write_bytes(b'\xef\xbb\xbf{"Signed": {"Version": 2}}')  # as a signed save file begins
    expect('Signed.Version = 2', 'list', file)
    # The second "a" begins inside a failed start of another; the last byte is the start of one that never comes.
    file.write_bytes(b'\xa1a\xa1\xa1a\xa1')
    expect('', 'replace', file, 'a', 'bc')
    failed |= file.read_bytes() != b'\xa2bc\xa1\xa1a\xa1'
    # As the game writes them. A wrong checksum stays wrong.
    file.write_bytes(sealed(b'\xa1a'))
    expect('', 'replace', file, 'a', 'bc')
    failed |= file.read_bytes() != sealed(b'\xa2bc')
    failed |= subprocess.run([sys.argv[1], 'show', file], stdout=subprocess.DEVNULL).returncode != 0
    damaged = sealed(b'\xa1a').replace(b'a', b'b')
    file.write_bytes(damaged)
    expect('', 'replace', file, 'b', 'c')
    expect('It is damaged', 'show', file)
    failed |= file.read_bytes() != damaged
sys.exit(failed)
