#pragma once
// Where downloads lie: in the folder "Content" of what was fetched, or of what was packaged; the first counts first.
//
//   const std::string film = AssetFiles::GetLocalPath("Bundles/Linux/film.bundle");     // "": it is not here
//
// Names come out of manifests that a server has sent: those that lead elsewhere are refused with an ArgumentError.
#include <string>
#include <string_view>
#include <vector>

#include "data/files.h"

class AssetDirectory {
 public:
  explicit constexpr AssetDirectory(Folder root) : _root(root) {}
  std::string Path() const;
  std::string RelativeToAbsolutePath(std::string_view relative) const { return Files::JoinInside(Path(), relative); }
  // Every occurrence of the folder is removed; the separator behind it stays.
  std::string AbsoluteToRelativePath(std::string absolute) const;
  // The full names of files below it: GetFileListing("Bundles/Linux", "*.bundle", false).
  std::vector<std::string> GetFileListing(std::string_view relative, const std::string& pattern, bool recursive) const;
  bool Exists(std::string_view relative) const { return Files::Exists(RelativeToAbsolutePath(relative)); }

 private:
  Folder _root;
};

enum class DownloadAssetLocation { None = 0, PersistentData = 1, StreamingAssets = 2 };

namespace AssetFiles {
constexpr AssetDirectory PersistentAssets(Folder::Persistent), StreamingAssets(Folder::Packaged);
constexpr const char *LocalManifest = "Local.json", *ServerManifest = "Manifest.json", *WorkingFolder = "Temp";

DownloadAssetLocation GetAssetLocationOnDisk(std::string_view relative);
bool Exists(std::string_view relative);
std::string GetLocalPath(std::string_view relative);    // "" if it is nowhere
std::string WorkingPath(std::string_view relative);     // of what has not come whole
Bytes ReadStart(const std::string& file, size_t most);  // any thread; empty if there is no such file
// Whether a manifest may list it: inside the folder, in one spelling, and none of the names that are kept for us.
bool IsContent(std::string_view relative);
}  // namespace AssetFiles
