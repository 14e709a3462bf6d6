// TrayHintController: when the tray of things opens for the first time in a run, a hand draws one out of it. It is
// switched on and off with the tray. Whoever looks into another tab meanwhile sees it there.
#include <algorithm>

#include "assets/template.h"
#include "canvas/canvas_rect.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "game/items/carousel/carousel.h"
#include "loop/session.h"
#include "object/type.h"

namespace {
bool s_activatedThisSession = false;
const SessionReset s_trayHintReset([] { s_activatedThisSession = false; });
}  // namespace

class TrayHintController : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (std::exchange(s_activatedThisSession, true)) return;
    _carouselDragHintHandle->HintStarting.Add(this, &TrayHintController::ChooseThing);
    _carouselDragHintHandle->HintCompleted.Add(this, &TrayHintController::Rest);
    _carousel->CarouselTabSelected.Add(this, &TrayHintController::BeginAnew);
    _carouselDragHintHandle->Activate();
  }
  void OnDisabled() override {
    Rest();
    if (_carouselDragHintHandle) _carouselDragHintHandle->Deactivate();
  }

 private:
  static constexpr size_t Tile = 2;  // one that is in sight on all screens, with room for the hand
  void Rest() {
    if (_carousel) _carousel->CarouselTabSelected.Remove(this, &TrayHintController::BeginAnew);
  }
  void BeginAnew() {
    _carouselDragHintHandle->Deactivate(true);
    _carouselDragHintHandle->Activate();
  }
  void ChooseThing() {
    const std::vector<Ref<ICarouselItem>>& tiles = _carousel->DisplayedItems();
    if (tiles.size() <= Tile) return _carouselDragHintHandle->Deactivate();
    const SceneObject& tile = tiles[Tile]->Transform();
    _start->SetPosition(tile.Position());
    for (const Ref<SceneObject>& before : _thing->Children()) DestroyLater(before);
    if (const Ref<SceneObject> picture = tile.Find("Picture"))
      CanvasRect::Of(Copy(*picture, {.Parent = _thing})).SetAnchoredPosition({});
  }

  Ref<ITutorialHintHandle> _carouselDragHintHandle;
  Ref<Carousel> _carousel;
  Ref<SceneObject> _start;  // of the hand's way
  Ref<SceneObject> _thing;  // holds the picture of what it draws out
};

TYPE(TrayHintController, "Vantor.VIX.Trays.TrayHintController") {
  type.Base<Component>();
  type.Field("CarouselDragHintHandle", &TrayHintController::_carouselDragHintHandle);
  type.Field("Carousel", &TrayHintController::_carousel);
  type.Field("Start", &TrayHintController::_start);
  type.Field("Thing", &TrayHintController::_thing);
}
