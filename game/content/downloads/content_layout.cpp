/*
 * Finds the path for a content key in two steps: the structure table leads from the content key to
 * a path key, and the paths table from there to the path. FileManager::Load has to run first;
 * before it, and after a session reset, the lookups return empty results.
 */
#include "game/content/downloads/content_layout.h"

#include "game/persistence/configurations/json_file_extensions.h"
#include "loop/session.h"
#include "object/error.h"

namespace {
constexpr const char* Separator = ".";

Handle<PathsConfiguration> s_dlcPaths;
Handle<StructureConfiguration> s_dlcStructure;
const SessionReset s_contentLayoutReset([] {
  s_dlcPaths = nullptr;
  s_dlcStructure = nullptr;
});

// Joins the names on the way down with dots: the prefix "rooms" with "kitchen" holding "main":
// "k1" gives "rooms.kitchen.main" for "k1". Values that are neither text nor a table are passed
// over.
void Flatten(const std::string& prefix, const ValueMap& level, std::map<std::string, std::string>& content) {
  for (const auto& [name, value] : level) {
    const std::string key = prefix + Separator + *name.Get<std::string>();
    if (value.IsNone()) throw FormatError(key + " leads nowhere");
    if (const ValueMap* inner = value.Get<ValueMap>()) Flatten(key, *inner, content);
    // Two entries can meet because a name may itself hold a dot: "a.b", and "b" inside "a", give
    // the same key.
    if (const std::string* text = value.Get<std::string>(); text && !content.emplace(key, *text).second)
      throw FormatError(key + " stands there twice");
  }
}
}  // namespace

std::string ContentTable::Find(const std::string& key) const {
  const auto found = ConfigurationContent.find(key);
  return found == ConfigurationContent.end() ? "" : found->second;
}

std::vector<std::string> ContentTable::Keys() const {
  std::vector<std::string> keys;
  for (const auto& [key, value] : ConfigurationContent) keys.push_back(key);
  return keys;
}

void PathsConfiguration::LoadFromJsonFile(const JsonFile& json) {
  // Filled apart and moved in at the end, so that an error on the way leaves the former table
  // untouched.
  std::map<std::string, std::string> content;
  for (const auto& [key, value] : json.Values()) {
    const std::string& name = *key.Get<std::string>();
    if (IsOfEveryConfiguration(name)) continue;
    const std::string* path = value.Get<std::string>();
    if (!path) throw FormatError("A path is a text");
    // Find returns "" for an empty path either way, but left out it does not show up in Keys.
    if (!path->empty()) content[name] = *path;
  }
  ConfigurationContent = std::move(content);
}

void StructureConfiguration::LoadFromJsonFile(const JsonFile& json) {
  std::map<std::string, std::string> content;
  // Only tables count at the top level, and their names begin the keys; a plain text there is
  // ignored.
  for (const auto& [key, value] : json.Values())
    if (const ValueMap* level = value.Get<ValueMap>()) Flatten(*key.Get<std::string>(), *level, content);
  ConfigurationContent = std::move(content);
}

void FileManager::Load() {
  s_dlcPaths = DynamicConfiguration::Create<PathsConfiguration>();
  s_dlcStructure = DynamicConfiguration::Create<StructureConfiguration>();
  s_dlcPaths->Load();
  s_dlcStructure->Load();
}

std::vector<std::string> FileManager::GetContentKeys() {
  return s_dlcStructure ? s_dlcStructure->Keys() : std::vector<std::string>();
}

std::string FileManager::GetPath(const std::string& contentKey) {
  const std::string pathKey = s_dlcStructure ? s_dlcStructure->Find(contentKey) : "";
  return pathKey.empty() || !s_dlcPaths ? "" : s_dlcPaths->Find(pathKey);
}
