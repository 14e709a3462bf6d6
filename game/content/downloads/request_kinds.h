#pragma once
// What a file is, by the ending of its name, and what becomes of it once it is here.
#include <optional>
#include <string>
#include <string_view>

#include "assets/bundle.h"
#include "render/texture.h"

class AssetDownloadRequest;

enum class RequestKind { Audio, Bundle, Manifest, Text, Texture, Video };

// Only fetches what has a kind: InvalidOperationError without an ending, NotSupportedError for an unknown one.
RequestKind KindOfFile(std::string_view relativePath);

namespace DownloadedContent {
std::string GetText(std::string_view relativePath);  // "" if it is not here
// PNG or JPEG, larger than a pixel. What has been fetched and is none is deleted, and gives nothing.
Request<Handle<Texture>> GetTexture(std::string_view relativePath);
Request<Handle<Texture>> GetTexture(const AssetDownloadRequest& request);  // or its fallback
// Sounds and films come, but cannot be opened from here: these say so.
[[noreturn]] void GetAudioClip(const AssetDownloadRequest& request);
[[noreturn]] void GetMovieTexture(const AssetDownloadRequest& request);
Ref<AssetBundle> GetBundle(std::string_view relativePath);  // empty if it is not here
}  // namespace DownloadedContent

// A file that names another one, which is what is wanted: "autumn.manifest" says which film is this autumn's.
struct ManifestEntry {
  static constexpr std::string_view RequestExtension = ".manifest", AssetExtension = ".asset_manifest";
  std::string RelativePath, AssetFileHash, BuildEngineVersion;

  // Any thread. None: there is no such file, or it names nothing that may be fetched.
  static std::optional<ManifestEntry> LoadFromDisk(const std::string& file);
  bool operator==(const ManifestEntry& other) const;
};

// What such a file names, and the note that says for which entry it was fetched last.
struct NamedContent {
  std::optional<ManifestEntry> Entry;
  std::string NotePath;
  bool IsNoted = false;  // for just this one

  static Request<NamedContent> LookUp(const std::string& file);
};
