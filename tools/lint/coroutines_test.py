#!/usr/bin/env python3
"""Each statement below was compiled with GCC 12 and run: the rejected ones crashed or did not compile."""
import sys
import unittest

from coroutines import check

ACCEPTED = '''
bool a = co_await F(Obj());
for (int i = 0; co_await F(Obj(), i < 2); ++i) n++;
for (auto x : co_await L(Obj())) n += x;
bool b = co_await F(Obj(), k > 1 ? 1 : 0);
bool b = co_await F(k > 1 ? "a" : "b");
bool b = co_await F({});
n = co_await F(Obj()) ? 1 : 2;
int b = co_await G([this] { return n; });
int b = co_await G([&] { return Rec{n}; });
int b = co_await G([&p, this](int x) -> int { if (x ? f() : g()) return {x}; });
int b = co_await G([q = &q] { return 1; });
if (k ? f() : g()) co_await F(Obj());
if (k) { Rec r{1}; co_await r; } else co_await F(list[k]);
Rec r{Obj(), 1}; co_await H(r); Rec q{1};
Start([p]() -> Routine { co_await F(p); }); while (x) { co_await F(); }
auto text = "if (co_await F())";  // while (co_await F())
'''

REJECTED = '''
if (co_await F(Obj(), 1)) n++;
if (bool b = co_await F(Obj(), 1)) n++;
while (co_await F(p, n++ < 2)) {}
do { n++; } while (co_await F(Obj(), n < 3));
switch (co_await F(Obj(), 1)) { case 1: n++; }
if (k > 1 && (co_await F(Obj(), 1))) n++;
bool b = co_await F(k > 1 ? Obj() : p);
bool b = co_await F(k > 1 ? "a" : p);
bool b = co_await H({Obj(), 1});
bool b = co_await H({.b = 1});
bool b = co_await H(Rec{Obj(), 1});
Rec r{Obj(), co_await G([] { return 1; })};
int b = co_await G([p] { return 1; });
int b = co_await G([=] { return int(p.s.size()); });
int b = co_await G([this, q = std::move(p)] { return 1; });
Start([this]() -> Routine { if (co_await F()) n++; });
'''


class Coroutines(unittest.TestCase):
    def test_forms(self):
        for statements, expected in (ACCEPTED, False), (REJECTED, True):
            for statement in statements.strip().splitlines():
                with self.subTest(statement):
                    text = f'class C : B {{\n R Run(Obj p, int k) override {{\n  {statement}\n }}\n}};\n'
                    found = list(check(text))
                    self.assertEqual(bool(found), expected, found)
                    self.assertTrue(all(line == 3 for line, _ in found))


if __name__ == '__main__':
    unittest.main()
