// TrayHintController: when the tray of things opens for the first time in a run, a hand draws one out of it. It is
// switched on and off with the tray.
#include <algorithm>

#include "canvas/graphic.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "game/items/carousel/carousel.h"
#include "loop/session.h"
#include "object/type.h"

namespace {
bool s_activatedThisSession = false;
const SessionReset s_reset([] { s_activatedThisSession = false; });
}  // namespace

class TrayHintController : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (std::exchange(s_activatedThisSession, true)) return;
    _carouselDragHintHandle->HintStarting.Add(this, &TrayHintController::ChooseThing);
    _carouselDragHintHandle->Activate();
  }
  void OnDisabled() override {
    if (_carouselDragHintHandle) _carouselDragHintHandle->Deactivate();
  }

 private:
  static constexpr size_t Tile = 2;  // one that is in sight on all screens, with room for the hand
  void ChooseThing() {
    const std::vector<Ref<ICarouselItem>>& tiles = _carousel->DisplayedItems();
    if (tiles.size() <= Tile) return _carouselDragHintHandle->Deactivate();
    const SceneObject& tile = tiles[Tile]->Transform();
    _start->SetPosition(tile.Position());
    const Ref<SceneObject> picture = tile.Find("Picture");
    if (const Ref<Image> thing = picture ? picture->GetComponent<Image>() : nullptr)
      _thing->SetPicture(thing->Picture());
  }

  Ref<ITutorialHintHandle> _carouselDragHintHandle;
  Ref<Carousel> _carousel;
  Ref<SceneObject> _start;  // of the hand's way
  Ref<Image> _thing;        // what it draws out
};

TYPE(TrayHintController, "Vantor.VIX.Trays.TrayHintController") {
  type.Base<Component>();
  type.Field("CarouselDragHintHandle", &TrayHintController::_carouselDragHintHandle);
  type.Field("Carousel", &TrayHintController::_carousel);
  type.Field("Start", &TrayHintController::_start);
  type.Field("Thing", &TrayHintController::_thing);
}
