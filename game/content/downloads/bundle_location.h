#pragma once
// For developers: where bundles come from on this machine.
#include <string>

enum class BundleLocation {
  Server = 0,
  Config = 1,  // a folder that config.json names, two folders above the packaged data
  Ask = 2      // as Server: nobody is asked
};

namespace AssetDownloaderPlayerSettings {
BundleLocation Get();
void Set(BundleLocation location);
}  // namespace AssetDownloaderPlayerSettings

namespace EditorUtils {
std::string GetBundleUrl(const std::string& relativePath);  // "file://FOLDER/toys.bundle" for Config
}
