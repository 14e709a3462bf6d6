#pragma once
// ICarouselItem: a tile of a tray. It stands for an item, or for a collection of further tiles.
//
// Trays copy their tiles from templates, each with a component at its root that is one: CarouselElement, PropItem.
#include <memory>
#include <string>

#include "assets/asset_ref.h"
#include "object/event.h"

class IItem;
class SceneObject;
class Sprite;
class Texture;
class VUIDragOut;

class ICarouselItem {
 public:
  virtual ~ICarouselItem() = default;
  Event<Ref<ICarouselItem>> Selected;  // it was tapped

  virtual const std::string& Id() const = 0;
  virtual SceneObject& Transform() const = 0;   // what else the tile is stands there, too
  virtual Ref<VUIDragOut> DragOut() const = 0;  // none: it stays in the tray
  virtual void Initialize(const std::string& id, const AssetRef<Sprite>& picture,
                          const std::shared_ptr<IItem>& item) = 0;
  virtual void SetBackgroundColorRampTexture(const Handle<Texture>& ramp) = 0;  // the colours of its tab
};

// What a tile that opens a collection is besides. Opened, it stands above the tray's things and closes it again.
class ICarouselTileCollection {
 public:
  virtual ~ICarouselTileCollection() = default;
  Event<Ref<ICarouselTileCollection>> Unselected;
  virtual void ToggleSelectable(bool isSelectable) = 0;  // false: it can be closed
};

// What a tile lets appear in the room.
class IDollhouseItem {
 public:
  virtual ~IDollhouseItem() = default;
  virtual const std::string& AssetGUID() const = 0;  // of the template to place, or of the tool
  virtual bool IsInstanced() const = 0;              // false: there is one in the whole house, which comes here
  virtual bool IsTool() const = 0;                   // it is only lent, for as long as a finger holds it
};
