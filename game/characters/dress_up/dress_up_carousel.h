#pragma once
// DressUpCarousel: the wardrobe's tray. Tabs without anything in them are not there; right after a child has made
// something to wear, the tab of its own designs is open.
#include "game/items/carousel/carousel.h"

class DressUpCarousel : public Carousel {
  DESCRIBED;

 public:
  static constexpr const char* ClothingDesignerTabID = "ClothingDesignerItems";

 protected:
  void OnTabInstantiated(Ref<ICarouselTab> tab, const CarouselTabSettings& settings) override;

 private:
  bool _hideEmptyTabs = true, _hideTabIfUnique = true;
  std::vector<Ref<SceneObject>> _tabs;  // those that have been made so far
};
