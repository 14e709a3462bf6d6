/*
 * Copies values from a configuration into the SaveManager's overrides, which its Load() methods
 * prefer to stored values. The configuration is loaded on construction, but takes effect only with
 * Apply() or KeepApplied(), which repeats it on each update.
 */
#include "game/persistence/saves/save_data_overrides.h"

#include "game/persistence/saves/save_manager.h"

void SaveDataOverridesConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const Value overrides = json.GetObjectValue("SaveManagerOverrides");
  // Content without such a table changes nothing; entries with an empty name are skipped.
  if (const ValueMap* table = overrides.Get<ValueMap>())
    for (const auto& [key, value] : *table)
      if (!key.Get<std::string>()->empty()) _overrides.Set(key, value);
}

SaveDataOverrides::SaveDataOverrides(SaveManager& manager)
    : _configuration(DynamicConfiguration::Create<SaveDataOverridesConfiguration>()), _manager(manager) {
  _configuration->Load();
}

void SaveDataOverrides::KeepApplied() {
  Apply();
  _configuration->Updated.Add(this, [this] { Apply(); });
}

void SaveDataOverrides::Apply(SaveManager& manager, const SaveDataOverridesConfiguration& configuration) {
  for (const auto& [key, value] : configuration.Overrides()) manager.Overrides().Set(key, value);
}
