#pragma once
// Recycled: the memory of what has died serves the next of the same size. Toys come and go as trees of many small
// parts, and a third of what a copy costs would be the heap taking its memory apart and together again. For the main
// thread only, like all Objects.
#include <cstddef>

struct Recycled {
  static void* operator new(size_t size);
  static void operator delete(void* memory, size_t size);
};
