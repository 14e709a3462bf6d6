/*
 * Remembers in the preferences where this machine takes its bundles from, and builds the address
 * of a bundle to match, either on the content server or in a folder that a configuration file
 * names.
 */
#include "game/content/downloads/bundle_location.h"

#include "data/files.h"
#include "data/preferences.h"
#include "game/content/downloads/asset_locator.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"

namespace {
constexpr const char *LocationKey = "BundleLocation", *ConfigPath = "/../../config.json";

// The file name alone decides which folder is used: "stickers" is looked for before "zone", and
// other names count as activities. For "a/zone_1.bundle" the directory "a" is dropped, and a
// folder "/b" gives "/b/zone_1.bundle" behind the scheme.
std::string GetUrlFromConfig(const std::string& relativePath) {
  const std::string name = relativePath.substr(relativePath.rfind('/') + 1);
  const bool isSticker = name.find("stickers") != name.npos, isZone = name.find("zone") != name.npos;
  const char* key = isSticker ? "STICKERS_BUNDLE_PATH" : isZone ? "ZONE_BUNDLE_PATH" : "ACTIVITIES_BUNDLE_PATH";
  const std::string config = Files::ReadText(Files::Path(Folder::Packaged) + ConfigPath).value_or("");
  const std::string folder = GetValue(VantorJson::HashtableFromJson(config), key, "");
  return "file://" + folder + (folder.empty() || folder.ends_with('/') ? "" : "/") + name;
}
}  // namespace

BundleLocation AssetDownloaderPlayerSettings::Get() {
  const int32_t location = Preferences::Get(LocationKey, 0);
  // A stored number outside 0 to 2 counts as Server, so no value without a name leaves this
  // function.
  return location >= 0 && location <= int(BundleLocation::Ask) ? BundleLocation(location) : BundleLocation::Server;
}

void AssetDownloaderPlayerSettings::Set(BundleLocation location) {
  Preferences::Set(LocationKey, int32_t(location));
  Preferences::Save();
}

std::string EditorUtils::GetBundleUrl(const std::string& relativePath) {
  return AssetDownloaderPlayerSettings::Get() == BundleLocation::Config ? GetUrlFromConfig(relativePath)
                                                                        : AssetLocator::GetRemoteUri(relativePath);
}
