#include "game/content/downloads/request_kinds.h"

#include <vector>

#include "data/json.h"
#include "game/content/downloads/asset_files.h"
#include "game/core/scene/pictures.h"
#include "loop/tasks.h"
#include "object/error.h"

namespace {
const struct {
  RequestKind Kind;
  std::vector<std::string_view> Extensions;
} s_kinds[] = {
    {RequestKind::Audio, {".mp3"}},
    {RequestKind::Bundle, {".bundle"}},
    {RequestKind::Manifest, {ManifestEntry::RequestExtension}},
    {RequestKind::Text, {".txt", ".xml", ".yaml", ".json"}},
    {RequestKind::Texture, {".png", ".tga", ".gif", ".jpeg", ".jpg"}},
    {RequestKind::Video, {".mp4"}},
};
}  // namespace

RequestKind KindOfFile(std::string_view relativePath) {
  const std::string_view name = relativePath.substr(relativePath.rfind('/') + 1);
  const size_t dot = name.rfind('.');
  if (dot == name.npos)
    throw InvalidOperationError("There is no extension on the relative path " + std::string(relativePath));
  const std::string_view extension = name.substr(dot);
  for (const auto& [kind, extensions] : s_kinds)
    for (const std::string_view known : extensions)
      if (known == extension) return kind;
  throw NotSupportedError("Unsupported extension '" + std::string(extension) + "'. Can't create request for type");
}

std::string DownloadedContent::GetText(std::string_view relativePath) {
  return Files::ReadText(AssetFiles::GetLocalPath(relativePath)).value_or("");
}

Request<Handle<Texture>> DownloadedContent::GetTexture(std::string_view relativePath) {
  const std::string path = AssetFiles::GetLocalPath(relativePath);
  return Pictures::Load(Files::ReadAsync(path), std::string(relativePath));
}

Ref<AssetBundle> DownloadedContent::GetBundle(std::string_view relativePath) {
  const std::string path = AssetFiles::GetLocalPath(relativePath);
  return path.empty() ? Ref<AssetBundle>() : AssetBundle::Open(path);
}

std::optional<ManifestEntry> ManifestEntry::LoadFromDisk(const std::string& file) {
  try {
    const std::optional<std::string> text = Files::ReadText(file);
    if (!text) return {};
    const Value read = ParseJson(*text);
    const ValueMap* values = read.Get<ValueMap>();
    if (!values) return {};
    const auto member = [&](const char* key) {
      const Value* value = values->Find(key);
      const std::string* found = value ? value->Get<std::string>() : nullptr;
      return found ? *found : "";
    };
    ManifestEntry entry{member("RelativePath"), member("AssetFileHash"), member("BuildEngineVersion")};
    if (!AssetFiles::IsContent(entry.RelativePath) || KindOfFile(entry.RelativePath) == RequestKind::Manifest)
      return {};  // one that names another could go round in circles
    return entry;
  } catch (const Error&) {
    return {};
  }
}

bool ManifestEntry::operator==(const ManifestEntry& other) const {
  const bool areVersionsKnown = !BuildEngineVersion.empty() && !other.BuildEngineVersion.empty();
  return RelativePath == other.RelativePath && AssetFileHash == other.AssetFileHash &&
         (!areVersionsKnown || BuildEngineVersion == other.BuildEngineVersion);
}

Request<NamedContent> NamedContent::LookUp(const std::string& file) {
  return RunInBackground([file, folder = AssetFiles::PersistentAssets.Path()] {
    NamedContent named{ManifestEntry::LoadFromDisk(file)};
    if (!named.Entry) return named;
    const std::string content = Files::JoinInside(folder, named.Entry->RelativePath);
    named.NotePath = content.substr(0, content.rfind('.')) + std::string(ManifestEntry::AssetExtension);
    named.IsHere = Files::Exists(content) && ManifestEntry::LoadFromDisk(named.NotePath) == named.Entry;
    return named;
  });
}
