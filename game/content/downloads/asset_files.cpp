/*
 * Turns relative content names into paths below the persistent or the packaged content folder, and
 * judges which names a manifest may list. Lookups ask the persistent folder first, so a fetched
 * file hides the packaged one of the same name. What has not come whole lies in a working folder
 * below the persistent one, and IsContent refuses names that begin there.
 */
#include "game/content/downloads/asset_files.h"

#include <fnmatch.h>

#include <fstream>

#include "data/text.h"
#include "game/content/downloads/asset_locator.h"
#include "object/error.h"

std::string AssetDirectory::Path() const {
  return Files::JoinInside(Files::Path(_root), AssetDownloaderConfiguration::ContentDirectory());
}

std::string AssetDirectory::AbsoluteToRelativePath(std::string absolute) const {
  const std::string folder = Path();
  for (size_t at; (at = absolute.find(folder)) != absolute.npos;) absolute.erase(at, folder.size());
  return absolute;
}

std::vector<std::string> AssetDirectory::GetFileListing(std::string_view relative, const std::string& pattern,
                                                        bool recursive) const {
  const std::string folder = RelativeToAbsolutePath(relative);
  std::vector<std::string> names;
  // The pattern is held against the name behind the last slash alone, so "*.bundle" also matches
  // "a/b.bundle" in a recursive listing. Without a slash, npos + 1 is 0 and the whole name counts.
  for (const std::string& file : Files::List(folder, recursive))
    if (fnmatch(pattern.c_str(), file.c_str() + file.rfind('/') + 1, 0) == 0) names.push_back(folder + "/" + file);
  return names;
}

namespace AssetFiles {
DownloadAssetLocation GetAssetLocationOnDisk(std::string_view relative) {
  if (PersistentAssets.Exists(relative)) return DownloadAssetLocation::PersistentData;
  return StreamingAssets.Exists(relative) ? DownloadAssetLocation::StreamingAssets : DownloadAssetLocation::None;
}

bool Exists(std::string_view relative) { return GetAssetLocationOnDisk(relative) != DownloadAssetLocation::None; }

std::string GetLocalPath(std::string_view relative) {
  switch (GetAssetLocationOnDisk(relative)) {
    case DownloadAssetLocation::PersistentData: return PersistentAssets.RelativeToAbsolutePath(relative);
    case DownloadAssetLocation::StreamingAssets: return StreamingAssets.RelativeToAbsolutePath(relative);
    default: return {};
  }
}

std::string WorkingPath(std::string_view relative) {
  return Files::JoinInside(PersistentAssets.RelativeToAbsolutePath(WorkingFolder), relative);
}

Bytes ReadStart(const std::string& file, size_t most) {
  Bytes start(most);
  std::ifstream opened(file, std::ios::binary);
  opened.read(reinterpret_cast<char*>(start.data()), std::streamsize(most));
  // A file shorter than asked for makes the read fail but still delivers its bytes, and gcount
  // tells how many; it is 0 if the file did not open.
  start.resize(size_t(opened.gcount()));
  return start;
}

bool IsContent(std::string_view relative) {
  constexpr size_t LongestName = 255, LongestPath = 1024;
  if (relative.size() > LongestPath) return false;
  // The bound is included so that a slash at the end yields one more, empty name, which is
  // refused: "a/" is read from 0 and again from 2. An empty path fails the same way.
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
    // Called only for its refusal: the loop above lets ".." through, and a path that leads out of
    // the folder throws here.
    Files::JoinInside("", relative);
    return true;
  } catch (const ArgumentError&) {
    return false;
  }
}
}  // namespace AssetFiles
