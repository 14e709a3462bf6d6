// Starts the inventory. Each row of the packaged "ItemDefinitions" is a kind of item; kinds with a class of their own
// are found by their descriptions.
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/core/values/type_queries.h"
#include "game/items/inventory/inventory_service.h"
#include "game/serialization/json/json_file.h"
#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

class InventoryInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override {
    CoreServices::Own<IInventoryService>(
        std::make_unique<InventoryService>(MakeDefinitions(), std::make_unique<InventoryConfiguration>()));
    OnSuccess();
  }
  bool IsModuleInitialized() const override { return bool(CoreServices::Get<IInventoryService>()); }

 private:
  // A server's rows may be older than this version of the game, and lack its new things.
  static std::vector<std::unique_ptr<ItemDefinition>> MakeDefinitions() {
    std::vector<std::unique_ptr<ItemDefinition>> definitions;
    for (const TypeInfo* type : GetSubclassTypes<ItemDefinition>(false))
      definitions.push_back(type->Make<ItemDefinition>());
    const auto path = JsonFile::DefaultPathWithKey("ItemDefinitions", true);
    if (!path) return definitions;
    const Handle<JsonFile> packaged = MakeAsset<JsonFile>();
    packaged->Initialize(*path);
    for (const auto& [id, parameters] : GetValue<ValueMap>(packaged->Values(), "Parameters")) {
      auto definition = std::make_unique<VIXItemDefinition<>>(*id.Get<std::string>());
      if (const ValueMap* row = parameters.Get<ValueMap>()) definition->SetParameters(*row);
      definitions.push_back(std::move(definition));
    }
    return definitions;
  }
};

TYPE(InventoryInitializer, "Vantor.Inventory.Initialization.InventoryInitializer") { type.Base<ModuleInitializer<>>(); }
