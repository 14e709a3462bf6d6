#pragma once
// What a tray is built of besides its tiles: tabs, and the rows that tabs and tiles stand in.
#include <string>

#include "game/items/carousel/carousel_settings.h"
#include "object/event.h"
#include "scene/component.h"

class Image;

class ICarouselTab {
 public:
  virtual ~ICarouselTab() = default;
  Event<Ref<ICarouselTab>> Selected, Unselected;

  virtual const std::string& Id() const = 0;
  virtual SceneObject& Transform() const = 0;
  virtual void Initialize(const CarouselTabSettings& settings) = 0;
  virtual void SetSelected(bool isSelected) = 0;  // true opens it: call it from a button or from code
};

// CarouselTab: a tab with two looks: one while it is open, one while it waits to be tapped.
//
//   "CarouselTab": { "SelectedRoot": "Open", "SelectedImage": "Open/Picture", "UnselectedRoot": "Shut", ... }
class CarouselTab : public Component, public ICarouselTab {
  DESCRIBED;

 public:
  const std::string& Id() const override { return _id; }
  SceneObject& Transform() const override { return OwnObject(); }
  void Initialize(const CarouselTabSettings& settings) override;
  void SetSelected(bool isSelected) override;

 private:
  std::string _id;
  Ref<SceneObject> _selectedRoot, _unselectedRoot;
  Ref<Image> _selectedImage, _unselectedImage;
  std::vector<Ref<Image>> _imagesToColorRamp;
  std::string _colorRampMaterialTextureProperty = "_ColorRampTex";
};

class ICarouselLayout {
 public:
  virtual ~ICarouselLayout() = default;
  virtual SceneObject& Transform() const = 0;  // what is scrolled
  virtual void Add(SceneObject& tile) = 0;     // as the last one
  virtual void UpdateLayout() {}               // each frame
};
