#pragma once
// ICarouselInventory: what a tray offers. It knows the items of a collection, in the tray's order, and makes their
// tiles.
//
//   "Carousel": { "CarouselInventory": { "type": "OrderedCarouselInventory" }, ... }
#include <memory>
#include <string>
#include <vector>

#include "game/items/carousel/carousel_asset_operation.h"
#include "game/items/carousel/carousel_item.h"

class ICarouselInventory {
 public:
  struct Entry {
    std::shared_ptr<IItem> Item;
    std::string PictureGuid;  // for tiles that don't know their picture themselves
  };
  using Entries = std::vector<Entry>;
  using Tiles = std::vector<Ref<ICarouselItem>>;

  virtual ~ICarouselInventory() = default;
  virtual Entries GetItems(const std::string& collectionId) = 0;
  // Below the parent. Tells all tiles at once, in this order; without items nothing is told.
  virtual void CreateTileItems(const Entries& items, const AssetRef<Template>& tile, SceneObject& parent,
                               Handler<const Tiles&> created) = 0;
  virtual void CancelTileItems() = 0;  // those that are still being made; a further call does that, too
};

// The collections of the inventory, in their own order.
class CarouselInventory : public ICarouselInventory {
 public:
  Entries GetItems(const std::string& collectionId) override;
  void CreateTileItems(const Entries& items, const AssetRef<Template>& tile, SceneObject& parent,
                       Handler<const Tiles&> created) override;
  void CancelTileItems() override { _operation.Release(); }

 protected:
  virtual void CarouselItemCreated(ICarouselItem& tile, const Entry& entry);

 private:
  CarouselAssetOperation _operation;
};

// In the order that the definitions give their items. Behind them what has none, the latest first.
class OrderedCarouselInventory : public CarouselInventory {
 public:
  Entries GetItems(const std::string& collectionId) override;

 protected:
  static Entries InOrder(Entries entries);
};

class StageEditCarouselInventory : public OrderedCarouselInventory {};
