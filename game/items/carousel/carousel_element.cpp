#include "game/items/carousel/carousel_element.h"

#include "authored/authoring.h"
#include "canvas/graphic.h"
#include "canvas/label.h"
#include "canvas/selectable.h"
#include "game/items/carousel/carousel_asset_operation.h"
#include "game/items/carousel/color_ramp.h"
#include "game/ui/pointer/drag_out.h"
#include "object/type.h"

TYPE(ICarouselItem, "Vantor.Inventory.Carousel.ICarouselItem") {}
TYPE(ICarouselTileCollection, "Vantor.Inventory.Carousel.ICarouselTileCollection") {}
TYPE(CarouselElement, "Vantor.Inventory.Carousel.CarouselElement") {
  type.Base<Component>();
  type.Field("Button", &CarouselElement::_button);
  type.Field("DragOut", &CarouselElement::_dragOut);
  type.Field("Image", &CarouselElement::_image);
  type.Field("ColorRampedBackgroundImage", &CarouselElement::_colorRampedBackgroundImage);
  type.Field("ColorRampMaterialTextureProperty", &CarouselElement::_colorRampMaterialTextureProperty);
  type.Field("DebugText", &CarouselElement::_debugText);
  type.Authoring(&CarouselElement::Author);
}
TYPE(CarouselCollectionElement, "Vantor.Inventory.Carousel.CarouselCollectionElement") {
  type.Base<CarouselElement>();
  type.Field("UnselectButton", &CarouselCollectionElement::_unselectButton);
}

void CarouselElement::Author(Authoring& authoring) {
  const auto imageOf = [this](const char* child) {
    const Ref<SceneObject> object = OwnObject().Find(child);
    return object ? object->GetComponent<Image>() : nullptr;
  };
  authoring.Default(_button, GetBelow<Button>(Inactive::Include));
  authoring.Default(_dragOut, GetBelow<VUIDragOut>(Inactive::Include));
  authoring.Default(_image, imageOf("Picture"));
  authoring.Default(_colorRampedBackgroundImage, imageOf("Background"));
}

void CarouselElement::Initialize(const std::string& id, const AssetRef<Sprite>& picture,
                                 const std::shared_ptr<IItem>& item) {
  _id = id;
  if (_button) _button->Clicked.Add(this, &CarouselElement::OnClicked);
  ShowPicture(picture);
}

void CarouselElement::ShowPicture(const AssetRef<Sprite>& picture) {
  _assetReference = picture;
  CarouselAssetOperation::Show(_assetReference, _image);
}

void CarouselElement::ShowDebugText() {
  if (!_debugText) return;
  _debugText->OwnObject().SetActive(true);
  _debugText->SetText(_id);
}

void CarouselElement::SetBackgroundColorRampTexture(const Handle<Texture>& ramp) {
  ShowColorRamp(_colorRampedBackgroundImage, _colorRampMaterialTextureProperty, ramp);
}

void CarouselCollectionElement::Initialize(const std::string& id, const AssetRef<Sprite>& picture,
                                           const std::shared_ptr<IItem>& item) {
  CarouselElement::Initialize(id, picture, item);
  OwnObject().SetName(id);
  if (_unselectButton) _unselectButton->Clicked.Add(this, &CarouselCollectionElement::OnUnselectClicked);
  if (DragOut()) DragOut()->DraggedOut.Add(this, &CarouselCollectionElement::OnDraggedOut);
  ToggleSelectable(true);
}

// What it shows lies inside.
void CarouselCollectionElement::OnDraggedOut() {
  if (_button && _button->OwnObject().IsActiveItself()) Selected(this);
}

void CarouselCollectionElement::ToggleSelectable(bool isSelectable) {
  if (!_button || !_unselectButton) return;
  _button->OwnObject().SetActive(isSelectable);
  _unselectButton->OwnObject().SetActive(!isSelectable);
  if (!_image) return;
  SceneObject& picture = _image->OwnObject();
  picture.SetParent((isSelectable ? _button : _unselectButton)->OwnObject(), Keep::World);
  picture.SetIndex(0);
}
