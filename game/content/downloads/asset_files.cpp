#include "game/content/downloads/asset_files.h"

#include "data/text.h"
#include "game/content/downloads/asset_locator.h"
#include "object/error.h"

std::string AssetDirectory::Path() const {
  return Files::JoinInside(Files::Path(_root), AssetDownloaderConfiguration::ContentDirectory());
}

namespace AssetFiles {
bool Exists(std::string_view relative) { return PersistentAssets.Exists(relative) || StreamingAssets.Exists(relative); }

std::string GetLocalPath(std::string_view relative) {
  for (const AssetDirectory& directory : {PersistentAssets, StreamingAssets})
    if (directory.Exists(relative)) return directory.RelativeToAbsolutePath(relative);
  return {};
}

std::string WorkingPath(std::string_view relative) {
  return Files::JoinInside(PersistentAssets.RelativeToAbsolutePath(WorkingFolder), relative);
}

bool IsContent(std::string_view relative) {
  constexpr size_t LongestName = 255, LongestPath = 1024;
  if (relative.size() > LongestPath) return false;
  for (size_t start = 0; start <= relative.size();) {
    const size_t end = std::min(relative.find('/', start), relative.size());
    const std::string_view name = relative.substr(start, end - start);
    if (name.empty() || name == "." || name.size() > LongestName) return false;
    if (start == 0)
      for (const char* own : {LocalManifest, ServerManifest, WorkingFolder})
        if (Compare(name, own, TextOrder::IgnoreCase) == 0) return false;  // some disks don't tell letter cases apart
    start = end + 1;
  }
  try {
    Files::JoinInside("", relative);
    return true;
  } catch (const ArgumentError&) {
    return false;
  }
}
}  // namespace AssetFiles
