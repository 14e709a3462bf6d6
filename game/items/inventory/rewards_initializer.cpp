// Gives the child what it has from the beginning, and keeps its collections as this version of the game has them.
#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/items/inventory/inventory_service.h"
#include "game/persistence/records/record_store.h"
#include "object/guard.h"
#include "object/log.h"
#include "object/type.h"

// Works in three passes: Grant puts missing items into their collections and notes each collection
// it comes to, ValidateCollection goes over those noted, and the changed ones are saved. A
// collection that no granted item names is not looked at.
class RewardsInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override;

 private:
  struct Touched {
    ItemCollection& Collection;
    bool IsChanged = false;
  };
  void Grant(const VIXItemDefinition<>& definition);
  void Put(const std::shared_ptr<IItem>& item, const std::string& collectionID);
  bool ValidateCollection(ItemCollection& collection) const;

  std::vector<std::string> _packNames;
  Ref<IInventoryService> _inventory;
  std::vector<Touched> _touched;  // in the order in which they came up
};

TYPE(RewardsInitializer, "Vantor.VIX.Inventory.RewardsInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("PackNames", &RewardsInitializer::_packNames);
}

void RewardsInitializer::Initialize() {
  _inventory = CoreServices::Get<IInventoryService>();
  if (!_inventory) return OnFailure();
  // A second run must not begin with the collections noted in the first.
  _touched.clear();
  for (const std::string& name : _packNames) {
    const ItemPack* pack = _inventory->GetPack(name);
    if (!pack || !pack->Items) continue;
    for (const auto& [id, count] : *pack->Items)
      if (const auto definition = _inventory->GetDefinition(id).As<VIXItemDefinition<>>()) Grant(*definition);
  }
  // Comes after all granting, so each collection is gone over once. With |= the call is made even
  // where Put has already changed something; || would skip it.
  for (Touched& touched : _touched) touched.IsChanged |= ValidateCollection(touched.Collection);
  for (const Touched& touched : _touched)
    if (touched.IsChanged) Guarded(this, [&] { ItemCollection::Save(touched.Collection); });
  // One commit after all saves, since Save only hands its bytes to the RecordStore.
  RecordStore::Commit();
  OnSuccess();
}

void RewardsInitializer::Grant(const VIXItemDefinition<>& definition) {
  const TrayPlace& place = definition.Place();
  if (place.UnlockOrder > 0 || !place.CollectionID) return;
  std::vector<std::string> collections{*place.CollectionID};
  if (const auto* outfit = definition.GetCustomData<AppearanceItemData>(); outfit && outfit->AdditionalCollectionIDs)
    collections.insert(collections.end(), outfit->AdditionalCollectionIDs->begin(),
                       outfit->AdditionalCollectionIDs->end());
  // One item serves all its collections: Add keeps the pointer, so a later change to its data
  // shows in each of them.
  const std::shared_ptr<IItem> item = definition.Create();
  for (const std::string& id : collections) Guarded(this, [&] { Put(item, id); });
}

void RewardsInitializer::Put(const std::shared_ptr<IItem>& item, const std::string& collectionID) {
  ItemCollection& collection = _inventory->GetCollection(collectionID);
  const auto known = std::ranges::find(_touched, &collection, [](const Touched& each) { return &each.Collection; });
  // Noted before the test below, so that a collection which already has the item is still
  // validated.
  Touched& touched = known == _touched.end() ? _touched.emplace_back(Touched{collection}) : *known;
  // An entry at quantity 0 is found too, so what the child has used up is not given again.
  if (collection.Get(item->ID())) return;
  collection.Add(item);
  touched.IsChanged = true;
}

// Without what is no more, and with each thing where its tray has it now. Whether anything has changed.
bool RewardsInitializer::ValidateCollection(ItemCollection& collection) const {
  // Gathered first, because Remove and Add change the list that the loop walks through.
  std::vector<std::shared_ptr<IItem>> old, replacements;
  for (const std::shared_ptr<IItem>& item : collection) {
    const Ref<ItemDefinition> definition = _inventory->GetDefinition(item->ID());
    const auto placed = definition.As<VIXItemDefinition<>>();
    auto* ordered = dynamic_cast<OrderedItem<>*>(item.get());
    // An item numbered 7 whose kind now stands at 9 has moved. Items or definitions of other
    // classes do not count as moved.
    const bool hasMoved = placed && ordered && ordered->Data().TrayOrder != placed->Place().TrayOrder;
    if (definition && !hasMoved) continue;
    old.push_back(item);
    // Create makes a new item with a quantity of 1; an item whose definition is gone gets no
    // replacement.
    if (hasMoved) replacements.push_back(placed->Create());
  }
  // The old entries go first: Add would find one with the same key and count it up instead of
  // taking in the replacement.
  for (const std::shared_ptr<IItem>& item : old) collection.Remove(*item, true);
  for (const std::shared_ptr<IItem>& item : replacements) collection.Add(item);
  // A replacement comes only together with an old item, so this covers both.
  return !old.empty();
}
