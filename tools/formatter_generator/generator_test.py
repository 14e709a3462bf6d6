#!/usr/bin/env python3
"""generator_test.py FORMATTER_GENERATOR: a mistake in a schema is told with its line, and then nothing is written; equal input
gives equal bytes, and what would not change is not touched."""
import subprocess
import sys
import tempfile
from pathlib import Path

A = '{\n "N.A": { "module": "N", "members": { "X": "int" } },\n '
BROKEN = [
    ('{\n "N.A": { "module": "N", }', '2: expected JSON: expected string literal'),
    ('{ "N.A":\n 5 }', '2: expected a text or { }'),
    ('{ "N.A": {\n "modul": "N" } }', '2: expected module, version, base, class, constructor, is or members, not "modul"'),
    ('{ "N.A": {\n "members": {} } }', '1: A: expected its "module"'),
    (A + '"M.A": { "module": "N", "members": {} } }', '3: expected another name: "A" stands already in line 2'),
    (A + '"N.B": { "module": "N",\n "base": "C", "members": {} } }', '4: "base": expected a record, there is no C'),
    (A + '"N.B": { "module": "N", "members": {\n "Y": "integer" } } }', '4: expected a type, there is no "integer"'),
    (A + '"N.B": { "module": "N", "base": "A", "members": {\n "X": "int" } } }',
     '4: "X": expected another key, line 2 has it already'),
    (A + '"N.B": { "module": "N", "members": {\n "Y": "0: int",\n "Z": "int" } } }',
     '5: "Z": expected a key like the others\', all numbers or none'),
    (A + '"N.B": { "module": "N", "members": {\n "Y": "get int" } } }',
     '4: "Y": expected "class" in a record with properties'),
    (A + '"N.B": { "module": "N", "constructor": "Y", "members": {} } }',
     '3: B: expected a member for the constructor\'s "Y"'),
    (A + '"N.B": { "module": "N", "members": { "Y": "list<B>" } } }', '3: B: expected no record inside itself'),
    (A + '"N.B": { "module": "N", "members": {\n "Y": " " } } }', '4: "Y": expected one type'),
    (A + '"N.J": { "module": "N", "is": "json", "members": {} },\n "N.B": { "module": "N", "members": { "Y": "J" } } }',
     '4: B: expected records with a formatter, only JSON has J'),
]

failed = False


def expect(got, wanted):
    global failed
    if got != wanted:
        failed = True
        print(f'expected {wanted!r}\n     got {got!r}')


def run(schema, folder):
    return subprocess.run([sys.argv[1], schema, folder], capture_output=True, text=True)


with tempfile.TemporaryDirectory() as name:
    schema, out = Path(name) / 'schema.jsonc', Path(name) / 'out'
    for text, message in BROKEN:
        schema.write_text(text)
        result = run(schema, out)
        expect(result.stderr, f'{schema}:{message}\n')
        expect((result.returncode, out.exists()), (1, False))

    schema.write_text(A + '"abc": { "module": "N", "members": {} } }')
    expect(run(schema, out).returncode, 0)
    first = {file: (file.read_bytes(), file.stat().st_mtime_ns) for file in out.rglob('*.*')}
    expect(sorted(str(file.relative_to(out)) for file in first), ['records.h', 'records/n.cpp', 'records/n.h'])
    expect('struct abcFormatter1531613769 ' in (out / 'records/n.cpp').read_text(), True)
    expect(run(schema, out).returncode, 0)
    expect({file: (file.read_bytes(), file.stat().st_mtime_ns) for file in out.rglob('*.*')}, first)
sys.exit(failed)
