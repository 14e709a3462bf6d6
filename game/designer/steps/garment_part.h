#pragma once
// GarmentPart: what a finger meets on the garment, as something that can be changed, and changed back.
#include <functional>

#include "game/designer/widgets/customization_tray.h"

class GarmentPart : public IClothingDesignerDraggableReceiver {
 public:
  GarmentPart(int slot, std::function<bool()> set, std::function<void()> revert)
      : _slot(slot), _set(std::move(set)), _revert(std::move(revert)) {}
  int Slot() const override { return _slot; }
  bool SetValue() override { return _set(); }
  void Revert() override { _revert(); }

 private:
  int _slot;
  std::function<bool()> _set;
  std::function<void()> _revert;
};
