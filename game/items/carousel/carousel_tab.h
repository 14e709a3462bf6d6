#pragma once
// What a tray is built of besides its tiles: tabs, and the rows that tabs and tiles stand in.
#include <string>

#include "game/items/carousel/carousel_settings.h"
#include "object/event.h"

class SceneObject;

class ICarouselTab {
 public:
  virtual ~ICarouselTab() = default;
  Event<Ref<ICarouselTab>> Selected, Unselected;

  virtual const std::string& Id() const = 0;
  virtual SceneObject& Transform() const = 0;
  virtual void Initialize(const CarouselTabSettings& settings) = 0;
  virtual void SetSelected(bool isSelected) = 0;  // true opens it: call it from a button or from code
};

class ICarouselLayout {
 public:
  virtual ~ICarouselLayout() = default;
  virtual SceneObject& Transform() const = 0;  // what is scrolled
  virtual void Add(SceneObject& tile) = 0;     // as the last one
  virtual void UpdateLayout() {}               // each frame
};
