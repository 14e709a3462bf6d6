/*
 * Describes the key tables to the type system, so that they can be loaded as an asset, and looks
 * names up in them: by exact text, by pattern, and in the separate list of announced keys.
 */
#include "game/persistence/cloud/cloud_keys.h"

#include <algorithm>

#include "object/type.h"

TYPE(KeyValueType, "Vantor.Cloud.KeyValueType") {
  using enum KeyValueType;
  type.Member("INT", Int);
  type.Member("FLOAT", Float);
  type.Member("STRING", String);
}
// ForceSend and Value are left out: CloudSaving fills them while the game runs.
TYPE(KeyValue, "Vantor.Cloud.KeyValue") {
  type.Field("KeyName", &KeyValue::KeyName);
  type.Field("Type", &KeyValue::Type);
  type.Field("IsEncrypted", &KeyValue::IsEncrypted);
  type.Field("CancelRead", &KeyValue::CancelRead);
  type.Field("IsWildcard", &KeyValue::IsWildcard);
  type.Field("CanBeUploaded", &KeyValue::CanBeUploaded);
}
TYPE(TableKey, "Vantor.Cloud.TableKey") {
  type.Field("TableName", &TableKey::TableName);
  type.Field("SaveKeys", &TableKey::SaveKeys);
}
TYPE(ICloudKey, "Vantor.Cloud.ICloudKey") {
  type.Field("KeyName", &ICloudKey::KeyName);
  type.Field("IsEncrypted", &ICloudKey::IsEncrypted);
}
TYPE(CloudKeys, "Vantor.Cloud.CloudKeys") {
  type.Base<Asset>();
  type.Field("Keys", &CloudKeys::_tableKeys);
  type.Field("ICloudKeys", &CloudKeys::_iCloudKeys);
}

KeyValue* TableKey::GetKeyValue(std::string_view key) {
  // The entries live in a vector, so the pointer is good only until the next key is added.
  const auto found = std::ranges::find(SaveKeys, key, &KeyValue::KeyName);
  return found == SaveKeys.end() ? nullptr : &*found;
}

const KeyValue* TableKey::GetWildcardKeyValue(std::string_view key) const {
  const auto found = std::ranges::find_if(
      SaveKeys, [&](const KeyValue& entry) { return entry.IsWildcard && IsKeyWildcardValid(entry.KeyName, key); });
  return found == SaveKeys.end() ? nullptr : &*found;
}

bool TableKey::IsKeyWildcardValid(std::string_view pattern, std::string_view key) {
  // "*_StageMusic" leaves the stem "_StageMusic", which fits "Forest_StageMusic". A lone "*"
  // leaves an empty stem and fits every key; a star in the middle only, as in "A*B", fits none.
  std::string stem(pattern);
  if (std::erase(stem, WildcardCharacter) == 0) return false;
  return (pattern.ends_with(WildcardCharacter) && key.starts_with(stem)) ||
         (pattern.starts_with(WildcardCharacter) && key.ends_with(stem));
}

bool CloudKeys::IsICloudKey(std::string_view key) const {
  return std::ranges::find(_iCloudKeys, key, &ICloudKey::KeyName) != _iCloudKeys.end();
}

std::vector<TableKey> CloudKeys::Keys() const {
  constexpr const char* DashboardKey = "vantor.debugging.dashboard.cloudActivation";
  // The extra key goes into a copy, so the asset keeps its own list however often this is called.
  std::vector<TableKey> tables = _tableKeys;
  if (!tables.empty() && !tables.front().GetKeyValue(DashboardKey))
    tables.front().SaveKeys.push_back({.KeyName = DashboardKey, .CanBeUploaded = false});
  return tables;
}
