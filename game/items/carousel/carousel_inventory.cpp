#include "game/items/carousel/carousel_inventory.h"

#include <algorithm>
#include <limits>

#include "game/core/services/core_services.h"
#include "game/items/inventory/inventory_service.h"
#include "object/type.h"
#include "scene/scene_object.h"

TYPE(ICarouselInventory, "Vantor.Inventory.Carousel.ICarouselInventory") {}
TYPE(CarouselInventory, "Vantor.Inventory.Carousel.CarouselInventory") { type.Base<ICarouselInventory>(); }
TYPE(OrderedCarouselInventory, "Vantor.VIX.Trays.OrderedCarouselInventory") { type.Base<CarouselInventory>(); }
TYPE(StageEditCarouselInventory, "Vantor.VIX.Trays.StageEdit.StageEditCarouselInventory") {
  type.Base<OrderedCarouselInventory>();
}

ICarouselInventory::Entries CarouselInventory::GetItems(const std::string& collectionId) {
  Entries entries;
  if (const Ref<IInventoryService> inventory = CoreServices::Get<IInventoryService>())
    for (const std::shared_ptr<IItem>& item : inventory->GetCollection(collectionId))
      if (item) entries.push_back({item, ""});
  return entries;
}

void CarouselInventory::CreateTileItems(const Entries& items, const AssetRef<Template>& tile, SceneObject& parent,
                                        Handler<const Tiles&> created) {
  CancelTileItems();
  if (items.empty()) return;
  using Objects = CarouselAssetOperation::Objects;
  const auto initialize = [this, items, created](const Objects& objects) {
    Tiles tiles;
    for (size_t i = 0; i < objects.size(); ++i) {
      const auto made = objects[i] ? objects[i]->GetComponent<ICarouselItem>() : nullptr;
      if (!made) continue;  // the others are there all the same
      CarouselItemCreated(*made, items[i]);
      tiles.push_back(made);
    }
    created(tiles);
  };
  _operation.Instantiate(tile, items.size(), parent, Handler<const Objects&>(created.Owner().Get(), initialize));
}

void CarouselInventory::CarouselItemCreated(ICarouselItem& tile, const Entry& entry) {
  tile.Initialize(entry.Item->ID(), AssetRef<Sprite>(entry.PictureGuid), entry.Item);
}

ICarouselInventory::Entries OrderedCarouselInventory::GetItems(const std::string& collectionId) {
  return InOrder(CarouselInventory::GetItems(collectionId));
}

ICarouselInventory::Entries OrderedCarouselInventory::InOrder(Entries entries) {
  const auto order = [](const Entry& entry) {
    auto* ordered = dynamic_cast<OrderedItem<>*>(entry.Item.get());  // what a child has made has no place of its own
    return ordered ? ordered->Data().TrayOrder : std::numeric_limits<int64_t>::max();
  };
  std::reverse(entries.begin(), entries.end());  // of equals the one that came last stands first
  std::stable_sort(entries.begin(), entries.end(),
                   [&](const Entry& left, const Entry& right) { return order(left) < order(right); });
  return entries;
}
