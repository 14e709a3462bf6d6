#include "game/items/carousel/carousel_tab.h"

#include "assets/template.h"
#include "canvas/graphic.h"
#include "game/items/carousel/color_ramp.h"
#include "object/type.h"

// CarouselLayout: a row whose places something else finds: a LinearLayout beside it.
class CarouselLayout : public Component, public ICarouselLayout {
 public:
  SceneObject& Transform() const override { return OwnObject(); }
  void Add(SceneObject& tile) override {
    tile.SetParent(OwnObject(), Keep::Local);
    tile.SetIndex(OwnObject().ChildCount() - 1);
  }
};

TYPE(ICarouselTab, "Vantor.Inventory.Carousel.ICarouselTab") {}
TYPE(CarouselTab, "Vantor.Inventory.Carousel.CarouselTab") {
  type.Base<Component>();
  type.Field("SelectedRoot", &CarouselTab::_selectedRoot);
  type.Field("SelectedImage", &CarouselTab::_selectedImage);
  type.Field("UnselectedRoot", &CarouselTab::_unselectedRoot);
  type.Field("UnselectedImage", &CarouselTab::_unselectedImage);
  type.Field("ImagesToColorRamp", &CarouselTab::_imagesToColorRamp);
  type.Field("ColorRampMaterialTextureProperty", &CarouselTab::_colorRampMaterialTextureProperty);
  type.Method("SetSelected", &CarouselTab::SetSelected);
}
TYPE(CarouselLayout, "Vantor.Inventory.Carousel.CarouselLayout") { type.Base<Component>(); }

void CarouselTab::Initialize(const CarouselTabSettings& settings) {
  _id = settings.Id;
  OwnObject().SetName(settings.Id);
  if (_selectedImage) _selectedImage->SetPicture(settings.TabSelectedVisualSprite);
  if (_unselectedImage) _unselectedImage->SetPicture(settings.TabUnselectedVisualSprite);
  for (const Ref<Image>& image : _imagesToColorRamp)
    ShowColorRamp(image, _colorRampMaterialTextureProperty, settings.TabColorRampTexture);
}

void CarouselTab::SetSelected(bool isSelected) {
  if (_selectedRoot) _selectedRoot->SetActive(isSelected);
  if (_unselectedRoot) _unselectedRoot->SetActive(!isSelected);
  (isSelected ? Selected : Unselected)(this);
}
