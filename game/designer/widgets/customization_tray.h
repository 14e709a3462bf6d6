#pragma once
// ClothingDesignerCustomizationTray: a tray of dyes, prints or stickers. A tap on a cell is told; a cell can also be
// pulled onto the garment, where it shows at once.
//
//   tray->Selected.Add(this, &ColorsState::OnColorSelected);    // a tap: the step finds a place for it
//   tray->FindReceiver = [this](const auto& cell, Vec2 finger) { return FindRegion(cell.Data().Dye, finger); };
//   tray->Confirmed.Add(this, &ColorsState::OnColorConfirmed);  // after both
#include <functional>
#include <memory>
#include <set>

#include "game/designer/widgets/tray.h"

// A part of the garment with something over it that it can take: a dyed region, the place of a sticker, the whole cloth
// for a print. It knows the builder, the slot, and what a finger holds.
class IClothingDesignerDraggableReceiver {
 public:
  virtual ~IClothingDesignerDraggableReceiver() = default;
  virtual int Slot() const = 0;
  virtual bool SetValue() = 0;  // the garment shows it; false: it did already
  virtual void Revert() = 0;    // and is as before
};

class ClothingDesignerCustomizationTray : public ClothingDesignerTray {
  DESCRIBED;

 public:
  using Receiver = std::shared_ptr<IClothingDesignerDraggableReceiver>;

  Event<ClothingDesignerCarousel::Cell> Selected;           // tapped
  Event<bool /*wasChanged*/, bool /*isErased*/> Confirmed;  // a tap, or a cell let go over the garment, counts
  Event<> Dragged;                                          // it was pulled there

  // What lies under a finger, a point of the screen, and takes this cell; null: nothing.
  std::function<Receiver(const ClothingDesignerCarouselCellBehaviour& cell, Vec2 finger)> FindReceiver;
  // Of two fingers over one part of the garment, it belongs to the first, until that leaves.
  bool Take(int slot) { return _taken.insert(slot).second; }
  void Free(int slot) { _taken.erase(slot); }
  // A cell was let go over what has taken it.
  void OnDraggableDragEnded(const ClothingDesignerCarouselCellBehaviour& cell, bool wasChanged);

 protected:
  void OnCellClicked(ClothingDesignerCarousel::Cell cell) override;

 private:
  std::set<int> _taken;
};
