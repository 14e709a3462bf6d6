// ClothingDesignerDraggable: lets a finger pull a cell out of its tray and onto the garment, which shows at once what
// it would be like. Off the garment again, it is as before; let go over it, it stays so. On the cells of a
// ClothingDesignerCustomizationTray:
//
//   "ClothingDesignerDraggable": { "Visual": "Picture" }
#include "game/designer/widgets/customization_tray.h"
#include "game/ui/pointer/pulled_tile.h"
#include "object/type.h"

class ClothingDesignerDraggable : public PulledTile {
  DESCRIBED;

 protected:
  void OnPulled(const PointerEvent& event) override;
  void OnLetGo(bool counts) override;

 private:
  void Leave();

  ClothingDesignerCustomizationTray::Receiver _receiver;
  bool _wasChanged = false;
};

TYPE(ClothingDesignerDraggable, "Vantor.VIX.ClothingDesigner.ClothingDesignerDraggable") { type.Base<PulledTile>(); }

void ClothingDesignerDraggable::OnPulled(const PointerEvent& event) {
  const auto tray = GetAbove<ClothingDesignerCustomizationTray>();
  const auto cell = GetComponent<ClothingDesignerCarouselCellBehaviour>();
  if (!tray || !cell || !tray->FindReceiver) return Leave();
  const auto met = tray->FindReceiver(*cell, event.Position);
  if (met && _receiver && met->Slot() == _receiver->Slot()) return;
  Leave();
  if (!met || !tray->Take(met->Slot())) return;
  _receiver = met;
  _wasChanged = met->SetValue();
}

// Once the step has been left, the garment stays as it is.
void ClothingDesignerDraggable::Leave() {
  const auto receiver = std::exchange(_receiver, nullptr);
  const auto tray = GetAbove<ClothingDesignerCustomizationTray>();
  if (!receiver || !tray) return;
  if (tray->FindReceiver) receiver->Revert();
  tray->Free(receiver->Slot());
}

void ClothingDesignerDraggable::OnLetGo(bool counts) {
  if (!counts) return Leave();
  const auto tray = GetAbove<ClothingDesignerCustomizationTray>();
  if (!_receiver || !tray) return;
  tray->Free(_receiver->Slot());
  _receiver = nullptr;
  tray->OnDraggableDragEnded(*GetComponent<ClothingDesignerCarouselCellBehaviour>(), _wasChanged);
}
