#pragma once
// SlotCursor: which place of a garment a tapped dye or sticker goes to. Taps fill the free places first, then take the
// others in turn; the eraser goes the same way back.
//
//   const int slot = _cursor.Choose(builder.DecalCapacity(), isEraser,
//                                   [&](int i) { return builder.IsDefaultDecal(i); });
//   if (slot >= 0) ...                                        // else nothing happens
#include <functional>

class SlotCursor {
 public:
  int Choose(int count, bool isEraser, const std::function<bool(int slot)>& isFree);

 private:
  int _selected = 0;
  bool _hasErased = false;  // the last tap was the eraser's
};
