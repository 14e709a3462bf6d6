#include "game/designer/steps/slot_cursor.h"

#include <utility>

int SlotCursor::Choose(int count, bool isEraser, const std::function<bool(int slot)>& isFree) {
  int firstFree = -1, lastUsed = -1;
  for (int slot = 0; slot < count; ++slot) {
    if (!isFree(slot)) {
      lastUsed = slot;
    } else if (firstFree < 0) {
      firstFree = slot;
    }
  }
  if (count <= 0 || (isEraser && lastUsed < 0)) return -1;
  const bool hadErased = std::exchange(_hasErased, isEraser);
  if (firstFree >= 0) return _selected = isEraser ? lastUsed : firstFree;
  if (isEraser == hadErased) _selected += isEraser ? count - 1 : 1;
  return _selected %= count;
}
