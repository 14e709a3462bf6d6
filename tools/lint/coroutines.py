#!/usr/bin/env python3
"""Rejects the forms of co_await that GCC 12 compiles into crashes.

Usage: coroutines.py FOLDER...

GCC 12 destroys temporaries of an awaited expression twice, or never builds them, in four places: in the condition of
an if, while, do or switch; beside a lambda that captures an object; beside a `?:` that makes an object; beside a brace
list. All have the same cure: name that part, or the request, in a statement of its own.

The types are unknown here, so a captured copy, a call in a branch of `?:` and a filled brace list all count as objects.
"""
import re
import sys
from pathlib import Path

TOKEN = re.compile(
    r'(?P<skip>//[^\n]*|/\*.*?\*/|^[ \t]*\#(?:[^\n\\]|\\.)*|\s+|\\\n)'
    r'|(?P<raw>R"(?P<mark>[^(\s]*)\(.*?\)(?P=mark)")'
    r'|(?P<text>"(?:[^"\\\n]|\\.)*"|\'(?:[^\'\\\n]|\\.)*\')'
    r'|(?P<word>[\w\']+)|(?P<sign>->|::|&&|\|\||[^\w\s])',
    re.DOTALL | re.MULTILINE)
PAIRS = {'(': ')', '[': ']', '{': '}'}


class Group:
    """A pair of brackets with everything inside: strings and further groups."""

    def __init__(self, bracket, parent, before):
        self.bracket, self.parent, self.items, self.lines = bracket, parent, [], []
        self.is_block = bracket == '{' and (starts_block(before) if before else parent is None or parent.is_block)
        self.head = before[-1] if before else ''
        self.is_branch = bracket == '(' and (self.head in ('if', 'while', 'switch')
                                             or before[-2:] == ['if', 'constexpr'])
        self.is_loop = bracket == '(' and self.head == 'for'
        self.is_lambda = bracket == '[' and not (before and (isinstance(self.head, Group) or is_name(self.head)))

    def add(self, item, line):
        self.items.append(item)
        self.lines.append(line)


def is_name(token):
    return isinstance(token, str) and re.fullmatch(r'\w+', token) and token not in (
        'return', 'co_return', 'co_await', 'co_yield', 'case', 'else', 'throw')


def starts_block(before):
    """Whether a brace after these tokens opens a block, or else a list of values."""
    last = before[-1]
    if isinstance(last, Group):  # f(...) {   if (...) {   [...] {   } {
        return last.bracket != '{' or last.is_block
    if last in (';', ':', 'else', 'do', 'try', 'const', 'noexcept', 'mutable', 'override', 'final'):
        return True
    statement = []
    for token in reversed(before):
        if token == ';' or isinstance(token, Group) and token.is_block:
            break
        statement.append(token)
    if any(token in statement for token in ('class', 'struct', 'union', 'enum', 'namespace', 'extern')):
        return '=' not in statement
    for token in statement:  # (...) -> Request<int> {
        if token == '->':
            return True
        if isinstance(token, Group) or token in ('=', ',', 'return', 'co_return', 'co_await'):
            return False
    return False


def parse(text):
    root = group = Group('{', None, [])
    for match in TOKEN.finditer(text):
        if match['skip']:
            continue
        token, line = match[0], text.count('\n', 0, match.start()) + 1
        if match['raw'] or match['text']:
            token = '""'
        if token in PAIRS:
            inner = Group(token, group, group.items)
            group.add(inner, line)
            group = inner
        elif token == PAIRS[group.bracket] and group.parent:
            group = group.parent
        else:
            group.add(token, line)
    return root


def groups(group):
    yield group
    for item in group.items:
        if isinstance(item, Group):
            yield from groups(item)


def statement_around(block, index):
    """The items of the statement in `block` to which the item at `index` belongs."""
    def ends(item):
        return item in (';', 'else', 'do') or isinstance(item, Group) and (
            item.is_branch or item.is_loop or item.is_block and not after_lambda(block, item))
    first = last = index
    while first > 0 and not ends(block.items[first - 1]):
        first -= 1
    while last + 1 < len(block.items) and not ends(block.items[last + 1]):
        last += 1
    return block.items[first:last + 1]


def after_lambda(block, body):
    index = next(i for i, item in enumerate(block.items) if item is body)
    return any(isinstance(item, Group) and item.is_lambda for item in block.items[max(0, index - 8):index])


def makes_object(branch):
    """Whether a branch of ?: may build an object: anything beyond names, numbers and signs."""
    return any(isinstance(item, Group) for item in branch)


def faults_beside(items):
    """What must not stand in one statement with co_await; bodies of lambdas are other functions."""
    for i, item in enumerate(items):
        if isinstance(item, Group):
            if item.is_block:
                continue
            if item.is_lambda:
                if captures_copy(item):
                    yield 'a lambda that captures a copy'
                continue
            if item.bracket == '{' and item.items:
                yield 'a brace list'
            else:
                yield from faults_beside(item.items)
        elif item == '?':
            rest = items[i + 1:]
            for end, token in enumerate(rest):
                if token == ',':
                    rest = rest[:end]
                    break
            middle = rest.index(':') if ':' in rest else len(rest)
            branches = rest[:middle], rest[middle + 1:]
            if any(map(makes_object, branches)) or (branches[0] == ['""']) != (branches[1] == ['""']):
                yield 'a ?: that may make an object'


def captures_copy(capture):
    start = True
    for i, item in enumerate(capture.items):
        if start and item not in ('&', 'this') and not (item == '*' and capture.items[i + 1:i + 2] != ['this']):
            rest = capture.items[i + 1:i + 3]
            if not (rest[:1] == ['='] and rest[1:] == ['&']):
                return True
        start = item == ','
    return False


def check(text):
    """Lines with what is wrong on them."""
    for group in groups(parse(text)):
        for index, item in enumerate(group.items):
            if item != 'co_await':
                continue
            line = group.lines[index]
            inner, outer = item, group
            while not outer.is_block:
                if outer.is_branch:
                    yield line, 'co_await in a condition'
                    break
                if outer.bracket == '{':
                    yield line, 'co_await inside a brace list'
                    break
                inner, outer = outer, outer.parent
            else:
                position = next(i for i, each in enumerate(outer.items) if each is inner and (
                    inner != 'co_await' or i == index))
                for fault in dict.fromkeys(faults_beside(statement_around(outer, position))):
                    yield line, f'co_await beside {fault}'


def main():
    failed = False
    for folder in sys.argv[1:]:
        for path in sorted(Path(folder).rglob('*')):
            if path.suffix in ('.h', '.cpp') and 'co_await' in (text := path.read_text()):
                for line, fault in check(text):
                    print(f'{path}:{line}: {fault}: GCC 12 miscompiles it; name that part in a statement before')
                    failed = True
    return failed


if __name__ == '__main__':
    sys.exit(main())
