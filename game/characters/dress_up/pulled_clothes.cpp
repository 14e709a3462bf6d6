// PulledClothes: what a finger pulls out of the wardrobe's tray and lets go anywhere beside it, the doll puts on.
#include "canvas/canvas_rect.h"
#include "canvas/scroll_view.h"
#include "canvas/selectable.h"
#include "game/characters/dress_up/appearance_item.h"
#include "game/ui/pointer/pulled_tile.h"
#include "object/type.h"

class PulledClothes : public PulledTile {
 protected:
  void OnPulled(const PointerEvent& event) override {
    const auto tray = GetAbove<ScrollView>();
    _isOut = !tray || !CanvasRect::Of(tray->OwnObject()).Contains(event.Position, event.PressCamera());
  }
  void OnLetGo(bool counts) override {
    const auto button = GetBelow<Button>();
    const bool isLeaving = button && !button->IsInteractable();  // the doll goes to its room as it is
    if (const auto item = GetComponent<AppearanceItem>(); item && counts && _isOut && !isLeaving) item->OnClicked();
  }

 private:
  bool _isOut = false;
};

TYPE(PulledClothes, "Vantor.VIX.DressUp.PulledClothes") { type.Base<PulledTile>(); }
