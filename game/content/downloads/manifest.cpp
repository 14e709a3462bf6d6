/*
 * Turns the JSON list of content files into a table by path and back again. Reading is lenient:
 * entries that make no sense are left out one by one, and a text that is no object gives an empty
 * manifest instead of an error. Lookups return null or "" for a path that is not listed.
 */
#include "game/content/downloads/manifest.h"

#include "data/text.h"
#include "game/content/downloads/asset_files.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "object/log.h"

namespace {
// False if it is there and no flag.
bool ReadFlag(const std::string& text, bool& flag) {
  // An empty text is valid and means false; a word such as "maybe" makes the caller drop the whole
  // entry.
  flag = Compare(text, "true", TextOrder::IgnoreCase) == 0;
  return text.empty() || flag || Compare(text, "false", TextOrder::IgnoreCase) == 0;
}
}  // namespace

Manifest Manifest::FromJson(std::string_view json) {
  Manifest manifest;
  const Value read = VantorJson::JSONDecode(RepairUtf8(json));  // a comma too many stops no update
  const ValueMap* listed = read.Get<ValueMap>();
  if (!listed) {
    // An empty text is no reason for a warning and just gives an empty list.
    if (!json.empty()) Log::Warning("A list of files cannot be read: it is no JSON object");
    return manifest;
  }
  for (const auto& [key, value] : *listed) {
    const std::string* path = key.Get<std::string>();
    const ValueMap* written = value.Get<ValueMap>();
    if (!path || !written || !AssetFiles::IsContent(*path)) continue;
    ManifestData data{.Hash = GetValue(*written, "hash", ""), .Date = GetValue(*written, "date", "")};
    if (ReadFlag(GetValue(*written, "downloading", ""), data.Downloading) &&
        ReadFlag(GetValue(*written, "exists", ""), data.Exists))
      manifest.Files.insert_or_assign(*path, std::move(data));
  }
  return manifest;
}

std::string Manifest::ToJson() const {
  ValueMap table;
  for (const auto& [path, data] : Files) {
    ValueMap written;
    // Empty dates and hashes are left out, and FromJson reads their absence as "" again.
    if (!data.Date.empty()) written.Set("date", data.Date);
    written.Set("downloading", data.Downloading ? "True" : "False");
    written.Set("exists", data.Exists ? "True" : "False");
    if (!data.Hash.empty()) written.Set("hash", data.Hash);
    table.Set(path, std::move(written));
  }
  return VantorJson::JSONEncode(std::move(table), true, true).value_or("{}");
}

// The pointer leads into Files, so it must not be kept beyond its entry.
const ManifestData* Manifest::Find(std::string_view path) const {
  const auto found = Files.find(path);
  return found == Files.end() ? nullptr : &found->second;
}

std::string Manifest::GetHash(std::string_view path) const {
  const ManifestData* data = Find(path);
  // A path that is not listed and one listed without a hash look the same to the caller.
  return data ? data->Hash : "";
}
