#include "game/persistence/configurations/json_file_extensions.h"

#include <algorithm>

#include "data/files.h"
#include "game/serialization/json/json_file.h"
#include "game/serialization/json/vantor_json.h"

namespace {
bool IsHash(const ValueMap::Entry& entry) {
  const std::string* key = entry.first.Get<std::string>();
  return key && *key == JsonFile::HashKey;
}
}  // namespace

bool IsEqualByValue(const Value& a, const Value& b) {
  if (const ValueMap* mapA = a.Get<ValueMap>(), *mapB = b.Get<ValueMap>(); mapA && mapB)
    return IsEqualByValue(*mapA, *mapB);
  if (const ValueList* listA = a.Get<ValueList>(), *listB = b.Get<ValueList>(); listA && listB)
    return std::equal(listA->begin(), listA->end(), listB->begin(), listB->end(),
                      [](const Value& x, const Value& y) { return IsEqualByValue(x, y); });
  return a == b;
}

bool IsEqualByValue(const ValueMap& a, const ValueMap& b) {
  const auto count = [](const ValueMap& map) {
    return std::count_if(map.begin(), map.end(), [](const auto& entry) { return !IsHash(entry); });
  };
  return count(a) == count(b) && std::all_of(a.begin(), a.end(), [&](const ValueMap::Entry& entry) {
           if (IsHash(entry)) return true;
           const std::string* key = entry.first.Get<std::string>();
           const Value* other = key ? b.Find(*key) : nullptr;
           return other && IsEqualByValue(entry.second, *other);
         });
}

bool IsOfEveryConfiguration(std::string_view key) {
  return key == JsonFile::HashKey || key == "Metadata" || key == "Filters";
}

Handle<JsonFile> Clone(const JsonFile& json) {
  Handle<JsonFile> copy = MakeAsset<JsonFile>(json.Name());
  copy->SetFileKey(json.FileKey());
  copy->SetValues(json.Values());
  return copy;
}

void WriteFile(const JsonFile& json, const std::string& path) {
  if (path.empty() || json.Values().empty()) return;
  const std::optional<std::string> text = VantorJson::JSONEncode(json.Values(), true);
  if (!text) return;
  const ByteView bytes = AsBytes(*text);
  Files::WriteAsync(path, Bytes(bytes.begin(), bytes.end()));
}
