/*
 * Keeps one test group across runs as three texts in the save file: its name, its variant, and its
 * configs joined by commas. Saving, loading and removing all reach the file through Saves, which
 * registers the three keys as encrypted before they are used. Load undoes Save as long as no
 * config name holds a comma.
 */
#include "game/telemetry/ab_testing/ab_test_user_group.h"

#include "game/core/values/texts.h"
#include "game/persistence/saves/save_manager.h"

namespace {
constexpr const char* NameKey = "ABTestUserGroupName";
constexpr const char* VariantKey = "ABTestUserGroupVariant";
constexpr const char* ConfigsKey = "ABTestUserGroupConfigs";

SaveManager& Saves() {
  SaveManager& saves = SaveManager::Instance();
  for (const char* key : {NameKey, VariantKey, ConfigsKey}) saves.AddEncryptedKey(key);
  return saves;
}
}  // namespace

std::string ABTestUserGroup::ConfigsText() const { return Joined(ConfigsAffected, ","); }

bool ABTestUserGroup::HasExistingData() {
  const SaveManager& saves = Saves();
  // All three keys are needed; a group of which one is missing counts as none.
  return saves.ContainsEncryptedKey(NameKey) && saves.ContainsEncryptedKey(VariantKey) &&
         saves.ContainsEncryptedKey(ConfigsKey);
}

ABTestUserGroup ABTestUserGroup::Load() {
  SaveManager& saves = Saves();
  ABTestUserGroup group{saves.Load(NameKey, ""), saves.Load(VariantKey, ""), {}};
  const std::string names = saves.Load(ConfigsKey, "");
  // "Flow,Ads": 0 to 4 gives "Flow", 5 to 8 gives "Ads", and start 9 is past the size 8, which
  // ends the loop. Without a further comma, min turns npos into the size.
  for (size_t start = 0; start <= names.size();) {
    const size_t end = std::min(names.find(',', start), names.size());
    group.ConfigsAffected.push_back(names.substr(start, end - start));
    start = end + 1;
  }
  return group;
}

void ABTestUserGroup::Save() const {
  SaveManager& saves = Saves();
  saves.Save(NameKey, Name);
  saves.Save(VariantKey, Variant);
  saves.Save(ConfigsKey, ConfigsText());
}

void ABTestUserGroup::Remove() {
  SaveManager& saves = Saves();
  for (const char* key : {NameKey, VariantKey, ConfigsKey}) saves.Remove(key);
}
