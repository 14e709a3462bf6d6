#pragma once
// CarouselElement: a tile with a picture, on a background in the colours of its tab.
//
//   { "extends": "UI/Widgets/TrayTile", "components": { "CarouselElement": {} } }
//
// Where data names no parts these are the tile's first Button and VUIDragOut, and the images of the objects "Picture"
// and "Background".
#include "game/items/carousel/carousel_item.h"
#include "scene/component.h"

class Authoring;
class Button;
class Image;
class Label;

class CarouselElement : public Component, public ICarouselItem {
  DESCRIBED;

 public:
  const std::string& Id() const override { return _id; }
  SceneObject& Transform() const override { return OwnObject(); }
  Ref<VUIDragOut> DragOut() const override { return _dragOut; }
  void Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) override;
  void SetBackgroundColorRampTexture(const Handle<Texture>& ramp) override;

 protected:
  void ShowPicture(const AssetRef<Sprite>& picture);
  void ShowDebugText();  // its id
  virtual void OnClicked() { Selected(this); }

  Ref<Button> _button;
  Ref<Image> _image, _colorRampedBackgroundImage;
  Ref<Label> _debugText;  // stands in for a picture that nobody has made yet

 private:
  void Author(Authoring& authoring);

  std::string _id;
  Ref<VUIDragOut> _dragOut;
  std::string _colorRampMaterialTextureProperty = "_ColorRampTex";
  AssetRef<Sprite> _assetReference;  // of its picture
};

// A tile that opens a collection. While that is open, another button closes it, and the picture lies on that one.
class CarouselCollectionElement : public CarouselElement, public ICarouselTileCollection {
  DESCRIBED;

 public:
  void Initialize(const std::string& id, const AssetRef<Sprite>& picture, const std::shared_ptr<IItem>& item) override;
  void ToggleSelectable(bool isSelectable) override;

 private:
  void OnUnselectClicked() { Unselected(this); }
  void OnDraggedOut();
  Ref<Button> _unselectButton;
};
