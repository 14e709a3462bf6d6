#pragma once
// The settings of the inventory: what each kind of item is given, packs of items, exchanges; and further records for
// kinds, "Custom_PropItemData" and so on. The packaged ones come of the lists of items in assets/Items.
#include "game/items/inventory/item_definition.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/serialization/json/json_serializer.h"

// One whose content is a record.
template <class T>
class ItemConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return _key; }
  void SetKey(std::string key) { _key = std::move(key); }
  const T& Data() const { return _data; }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override {
    _data = JsonSerializer().FromBytes<T>(AsBytes(json.ToJson())).value_or(T());
  }

 private:
  std::string _key;
  T _data;
};

class InventoryConfiguration : public Object {
 public:
  explicit InventoryConfiguration(const std::string& keySuffix = {});

  Event<> ItemDefinitionsUpdated;

  void Load();
  // Null: there is none.
  const ValueMap* GetDefinitionParameters(std::string_view id) const;
  const ItemExchange* GetExchange(std::string_view id) const;  // whatever the letters' case
  const ItemPack* GetPack(std::string_view id) const;          // of several the first, as for exchanges

 private:
  void OnDefinitionsUpdated() { ItemDefinitionsUpdated(); }

  Handle<ItemConfiguration<ItemDefinitionsConfigurationData>> _definitions;
  Handle<ItemConfiguration<ItemExchangesConfigurationData>> _exchanges;
  Handle<ItemConfiguration<ItemPacksConfigurationData>> _packs;
};

// Further records of the class T, by the IDs of their kinds.
template <class T>
struct CustomItemData {
  std::optional<TextMap<T>> CustomData;
};
