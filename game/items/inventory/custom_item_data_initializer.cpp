// Gives the kinds of items what they have besides their place in a tray: what to place, its picture, a colour.
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/items/inventory/inventory_service.h"
#include "game/serialization/field_forms.h"
#include "object/type.h"

// Hands kinds of items their further records, with one configuration for each record class.
// Initialize needs the inventory service to be registered already; without it, it reports failure
// and loads nothing. Append sets the key, subscribes and then loads, and each update looks the IDs
// up in the service and appends the records to the kinds it finds.
class CustomItemDataInitializer : public ScriptableInitializer {
 public:
  void Initialize() override {
    _inventory = CoreServices::Get<IInventoryService>();
    if (!_inventory) return OnFailure();
    Append<CharacterItemData>();
    Append<PaintItemData>();
    Append<PropItemData>();
    Append<StageEditTextureItemData>();
    Append<AppearanceItemData>();
    OnSuccess();
  }

 private:
  // Now, and whenever a server has something new.
  template <class T>
  void Append() {
    const auto records = DynamicConfiguration::Create<ItemConfiguration<CustomItemData<T>>>();
    records->SetKey("Custom_" + std::string(Types::Of<T>().Name()));
    // Subscribed before Load, so that an update raised during loading is heard too. An ID without
    // a kind is passed over.
    records->Updated.Add(this, [this, &records = *records] {
      if (!records.Data().CustomData || !_inventory) return;
      for (const auto& [id, record] : *records.Data().CustomData)
        if (const Ref<ItemDefinition> definition = _inventory->GetDefinition(id)) definition->AppendCustomData(record);
    });
    // Keeps the configuration alive, as the callback holds only a plain reference to it.
    _records.emplace_back(records);
    records->Load();
  }

  Ref<IInventoryService> _inventory;
  std::vector<Handle<DynamicConfiguration>> _records;
};

TYPE(CustomItemDataInitializer, "Vantor.VIX.Inventory.CustomItemDataInitializer") {
  type.Base<ScriptableInitializer>();
}

// A further record class needs a line below and an Append in Initialize.
#define CUSTOM_ITEM_DATA(Record)                                                                   \
  TYPE(CustomItemData<Record>, "Vantor.Inventory.CustomItemDataConfiguration+Data<" #Record ">") { \
    type.Field("CustomData", &CustomItemData<Record>::CustomData);                                 \
  }
CUSTOM_ITEM_DATA(CharacterItemData)
CUSTOM_ITEM_DATA(PaintItemData)
CUSTOM_ITEM_DATA(PropItemData)
CUSTOM_ITEM_DATA(StageEditTextureItemData)
CUSTOM_ITEM_DATA(AppearanceItemData)
#undef CUSTOM_ITEM_DATA
