#pragma once
// IInventoryService: kinds of items, and the collections of what the child has.
//
//   const auto inventory = CoreServices::Get<IInventoryService>();
//   for (const std::shared_ptr<IItem>& item : inventory->GetCollection("PropsKitchen")) Show(*item);
//
// IDs are found whatever their letters' case.
#include <memory>
#include <string_view>

#include "game/core/services/core_services.h"
#include "game/core/values/keyed_collection.h"
#include "game/items/inventory/inventory_configuration.h"
#include "game/items/inventory/item_collection.h"
#include "game/items/inventory/item_definition.h"

class IInventoryService : public Object {
 public:
  // Read from its file when it is first asked for, empty without one; kept from then on, and saved by who changes it.
  virtual ItemCollection& GetCollection(std::string_view id) = 0;
  virtual void Add(std::unique_ptr<ItemCollection> collection) = 0;  // its ID must be new
  virtual void Remove(ItemCollection& collection) = 0;               // and destroys it; its file stays

  virtual Ref<ItemDefinition> GetDefinition(std::string_view id) const = 0;  // empty: no such kind
  virtual const std::vector<std::unique_ptr<ItemDefinition>>& Definitions() const = 0;
  virtual std::shared_ptr<IItem> CreateItem(std::string_view id, int32_t quantity) const = 0;  // null: no such kind

  template <class T>
  void DetachCustomItemData() {  // takes the records of that class off all kinds
    for (const auto& definition : Definitions()) definition->template DetachCustomData<T>();
  }

  virtual const ItemPack* GetPack(std::string_view id) const = 0;  // null: there is none
  virtual void Redeem(ItemCollection& collection, const ItemPack& pack) = 0;
  virtual void Revoke(ItemCollection& collection, const ItemPack& pack) = 0;
  virtual const ItemExchange* GetExchange(std::string_view id) const = 0;
  virtual void Exchange(ItemCollection& collection, const ItemExchange& exchange) = 0;  // asks nobody: see IsSatisfied
};

// What the kind of that ID has besides its place in a tray; null: no such kind, or nothing of that class.
template <class T>
const T* GetItemRecord(std::string_view id) {
  const auto inventory = CoreServices::Get<IInventoryService>();
  const Ref<ItemDefinition> definition = inventory ? inventory->GetDefinition(id) : nullptr;
  return definition ? definition->GetCustomData<T>() : nullptr;
}

bool IsSatisfied(const ItemExchange& exchange, const ItemCollection& collection);  // whether it has all that is lost

class InventoryService final : public IInventoryService {
 public:
  InventoryService(std::vector<std::unique_ptr<ItemDefinition>> definitions,
                   std::unique_ptr<InventoryConfiguration> configuration);

  ItemCollection& GetCollection(std::string_view id) override;
  void Add(std::unique_ptr<ItemCollection> collection) override { _collections.Add(std::move(collection)); }
  void Remove(ItemCollection& collection) override;

  Ref<ItemDefinition> GetDefinition(std::string_view id) const override;
  const std::vector<std::unique_ptr<ItemDefinition>>& Definitions() const override { return _definitions.Items(); }
  std::shared_ptr<IItem> CreateItem(std::string_view id, int32_t quantity) const override;

  const ItemPack* GetPack(std::string_view id) const override { return _configuration->GetPack(id); }
  void Redeem(ItemCollection& collection, const ItemPack& pack) override;
  void Revoke(ItemCollection& collection, const ItemPack& pack) override;
  const ItemExchange* GetExchange(std::string_view id) const override { return _configuration->GetExchange(id); }
  void Exchange(ItemCollection& collection, const ItemExchange& exchange) override;

  // So many of a kind, or of all that a pack of that ID holds.
  void Add(ItemCollection& collection, std::string_view id, int32_t count);
  void Remove(ItemCollection& collection, std::string_view id, int32_t count);

 private:
  void OnItemDefinitionsUpdated();
  template <class F>
  void ForEachItem(const ItemPack& pack, F call);

  GenericKeyedCollection<std::string, std::unique_ptr<ItemCollection>> _collections;
  GenericKeyedCollection<std::string, std::unique_ptr<ItemDefinition>> _definitions;
  std::unique_ptr<InventoryConfiguration> _configuration;
  std::vector<const ItemPack*> _openPacks;
};
