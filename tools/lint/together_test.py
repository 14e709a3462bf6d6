#!/usr/bin/env python3
"""Names of a file's own get an ending; what a header knows keeps its name."""
import tempfile
import unittest

from together import with_own_names

HEADER = '''
struct Box {
  int Width;
  void Open();
  friend class Lock;
};
void Show(const Box& box);
'''

TEXTS = '''
namespace {
int Depth(Box b);
}  // namespace

struct Shelf { int Depth; };
int s_depth = Shelf().Depth;

class Lock { void Turn(Box& b) { b.Open(); } };

void Show(const Box& box) {}

static void Open(Box& b) { b.Open(); }

constexpr int Width = 2, Height = 3;
int s_sum = Box{.Width = Width}.Width + Height;

std::string Text() { return "Text"; }
'''

EXPECTED = '''
namespace {
int Depth_7(Box b);
}  // namespace

struct Shelf_7 { int Depth; };
int s_depth_7 = Shelf_7().Depth;

class Lock { void Turn(Box& b) { b.Open(); } };

void Show(const Box& box) {}

static void Open_7(Box& b) { b.Open(); }

constexpr int Width_7 = 2, Height_7 = 3;
int s_sum_7 = Box{.Width = Width_7}.Width + Height_7;

std::string Text_7() { return "Text"; }
'''


class Together(unittest.TestCase):
    def test_names(self):
        with tempfile.NamedTemporaryFile('w', suffix='.h') as header:
            header.write(HEADER)
            header.flush()
            for text, expected in zip(TEXTS.split('\n\n'), EXPECTED.split('\n\n')):
                with self.subTest(text):
                    self.assertEqual(with_own_names(text, [header.name], '_7'), expected)


if __name__ == '__main__':
    unittest.main()
