/*
 * Checks, reformats and flattens JSON texts, and writes values as indented JSON. Flattening parses
 * the text and walks the tree down to its leaves, building each path on the way. A described type
 * is first written as plain JSON, then parsed and handed to the overload for a Value, so both come
 * out in one layout.
 */
#include "tools/records/json_utility.h"

#include "data/json.h"
#include "game/serialization/json/json_serializer.h"
#include "object/error.h"
#include "object/log.h"

namespace {
void Accumulate(const Value& value, const std::string& path, std::vector<std::pair<std::string, Value>>& leaves) {
  const auto* map = value.Get<ValueMap>();
  const auto* list = value.Get<ValueList>();
  // An empty map or list counts as a leaf, so {"a":[1,{}]} gives a[0] = 1 and a[1] = {}; an empty
  // root has no path and gives nothing.
  if (map && !map->empty()) {
    for (const auto& [key, entry] : *map)
      Accumulate(entry, path + (path.empty() ? "" : ".") + *key.Get<std::string>(), leaves);
  } else if (list && !list->empty()) {
    for (size_t i = 0; i < list->size(); ++i) Accumulate((*list)[i], path + "[" + std::to_string(i) + "]", leaves);
  } else if (!path.empty()) {
    leaves.emplace_back(path, value);
  }
}
}  // namespace

std::string JsonUtility::Format(std::string_view json, bool prettyPrint) {
  return WriteJson(ParseJson(json), prettyPrint ? 2 : 0);
}

bool JsonUtility::IsValid(std::string_view json) {
  try {
    ParseJson(json.substr(0, json.find('\0')));
    return true;
  } catch (const FormatError& error) {
    // Only a FormatError means invalid; other exceptions reach the caller.
    Log::Error(error.what());
    return false;
  }
}

std::vector<std::pair<std::string, Value>> JsonUtility::FlattenJson(std::string_view json) {
  const Value value = ParseJson(json);
  if (!value.Get<ValueMap>()) throw FormatError("Expected a JSON object");
  std::vector<std::pair<std::string, Value>> leaves;
  Accumulate(value, "", leaves);
  return leaves;
}

std::string JsonUtility::Serialize(const Value& value) { return WriteJson(value, 4); }

std::string JsonUtility::Serialize(const TypeInfo& type, const void* value) {
  // Indentation would be lost here, as the text is parsed again.
  const JsonSerializer plain({.HasTypeNames = false, .HasReferences = false, .IsIndented = false});
  ByteStream json;
  plain.Write(json, type, value);
  return Serialize(ParseJson(AsText(json.Data())));
}
