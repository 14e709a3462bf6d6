#include "scene/recycled.h"

#include <new>

namespace {
constexpr size_t Step = 16, Largest = 512;  // the heap hands out 8, 24, 40 ... bytes without waste
constexpr int MostSpare = 256;              // of each size; what goes beyond that returns to the heap

#ifdef __SANITIZE_ADDRESS__
constexpr bool IsOn = false;  // it finds uses of dead objects only if their memory really goes
#else
constexpr bool IsOn = true;
#endif

struct Spare {
  Spare* Next;
};
struct Shelf {
  Spare* First = nullptr;
  int Count = 0;
};
constinit Shelf s_shelves[Largest / Step + 1];

size_t ShelfOf(size_t size) { return (size + 7) / Step; }
}  // namespace

void* Recycled::operator new(size_t size) {
  if (!IsOn || size > Largest) return ::operator new(size);
  Shelf& shelf = s_shelves[ShelfOf(size)];
  if (!shelf.First) return ::operator new(ShelfOf(size) * Step + 8);
  Spare* const taken = shelf.First;
  shelf.First = taken->Next;
  --shelf.Count;
  return taken;
}

void Recycled::operator delete(void* memory, size_t size) {
  if (!IsOn || size > Largest) return ::operator delete(memory);
  Shelf& shelf = s_shelves[ShelfOf(size)];
  if (shelf.Count == MostSpare) return ::operator delete(memory);
  shelf.First = new (memory) Spare{shelf.First};
  ++shelf.Count;
}
