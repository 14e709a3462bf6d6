// DressUpCarouselTab: the topmost tab beside the wardrobe has a look of its own while it is shut: it closes flush with
// the tray's corner.
//
//   "DressUpCarouselTab": { "UnselectedBackground": "Shut/Felt/Image",
//                           "FirstBackgroundAsset": "screens/controls/tab_corner_white" }
#include "canvas/graphic.h"
#include "game/items/carousel/carousel_tab.h"
#include "object/type.h"

class DressUpCarouselTab : public CarouselTab {
  DESCRIBED;

 protected:
  void OnWake() override { Unselected.Add(this, &DressUpCarouselTab::OnFirstShut); }

 private:
  void OnFirstShut() {
    Unselected.Remove(this, &DressUpCarouselTab::OnFirstShut);
    const Ref<SceneObject> column = OwnObject().Parent();
    for (int i = 0; column && i < column->ChildCount(); ++i) {
      if (!column->Child(i).IsActiveItself()) continue;
      if (&column->Child(i) == &OwnObject() && _unselectedBackground)
        _unselectedBackground->SetPicture(_firstBackgroundAsset);
      return;
    }
  }

  Ref<Image> _unselectedBackground;
  Handle<Sprite> _firstBackgroundAsset;
};

TYPE(DressUpCarouselTab, "Vantor.VIX.DressUp.DressUpCarouselTab") {
  type.Base<CarouselTab>();
  type.Field("UnselectedBackground", &DressUpCarouselTab::_unselectedBackground);
  type.Field("FirstBackgroundAsset", &DressUpCarouselTab::_firstBackgroundAsset);
}
