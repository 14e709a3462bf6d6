/*
 * Sorts files into kinds by their extension and opens those on disk as text, texture or bundle.
 * Both GetTexture calls go through LoadPicture, which reads, checks the first bytes, decodes, and
 * deletes a fetched file that fails. The rest deals with small files that name another file:
 * LoadFromDisk reads one and refuses unfit paths, and LookUp compares it with the note kept beside
 * the content it names.
 */
#include "game/content/downloads/request_kinds.h"

#include <vector>

#include "data/json.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/download_request.h"
#include "game/core/scene/pictures.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/tasks.h"
#include "object/error.h"
#include "object/everybody.h"

namespace {
// KindOfFile takes the first match, so an extension should stand under one kind only.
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

bool IsValidImageData(ByteView file) {
  const std::string_view text = AsText(file);
  // A file that is empty or cut off before the end of its mark fails here as well.
  return text.starts_with("\xFF\xD8\xFF\xE0") || text.starts_with("\x89PNG");
}

// Both sides must be above 1: a picture of 1 by 8 is refused.
bool IsValidTexture(const Handle<Texture>& texture) { return texture && texture->Width() > 1 && texture->Height() > 1; }

Request<Handle<Texture>> LoadPicture(std::string_view relativePath, const Handle<Texture>& fallback) {
  const Promise<Handle<Texture>> promise;
  const Request<Handle<Texture>> request = promise.Get();
  // The view may be gone before the read ends, so the handlers hold a string of their own.
  const std::string path(relativePath);
  // Good and bad pictures both end here, and the promise succeeds either way: a caller learns of a
  // failure by getting the fallback, which is empty when only a path was given.
  const auto end = [=](const Handle<Texture>& texture) {
    if (IsValidTexture(texture)) return promise.Succeed(texture);
    // Only a copy among the persistent assets is deleted; if it stayed, the same bad bytes would
    // be read next time.
    if (AssetFiles::PersistentAssets.Exists(path))
      Files::DeleteAsync(AssetFiles::PersistentAssets.RelativeToAbsolutePath(path));
    promise.Succeed(fallback);
  };
  Files::ReadAsync(AssetFiles::GetLocalPath(path)).Completed().Add(&Everybody(), [=](const Request<>& read) {
    // A file that is not there becomes empty bytes, which the check below refuses.
    const Bytes file = read.As<std::optional<Bytes>>().Result().value_or(Bytes());
    if (!IsValidImageData(file)) return end({});
    Pictures::Load(file, path).Completed().Add(&Everybody(), [end](const Request<>& loaded) {
      end(loaded.As<Handle<Texture>>().Result());
    });
  });
  return request;
}

[[noreturn]] void Refuse(const AssetDownloadRequest& request, const std::string& early, const std::string& missing,
                         const char* refusal) {
  const std::string& path = request.RelativePath();
  // The first reason that holds is told: not finished, then finished but not on disk, then not
  // supported. The last throw has no condition, so this does not return.
  if (!request.IsComplete())
    throw InvalidOperationError("The request has not finished downloading; cannot get " + early + " from " + path);
  if (!AssetFiles::PersistentAssets.Exists(path))
    throw InvalidOperationError("The file does not exist on disk; cannot get " + missing + " from " + path);
  throw NotSupportedError(refusal);
}
}  // namespace

RequestKind KindOfFile(std::string_view relativePath) {
  // Without a slash rfind gives npos, and npos + 1 is 0, so "a.mp3" is taken whole. The folders
  // are cut off first because a dot in them must not count: "v1.2/film" has no extension.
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
  return LoadPicture(relativePath, {});
}

Request<Handle<Texture>> DownloadedContent::GetTexture(const AssetDownloadRequest& request) {
  return LoadPicture(request.RelativePath(), request.FallbackTexture());
}

void DownloadedContent::GetAudioClip(const AssetDownloadRequest& request) {
  Refuse(request, "Audio Clip", "Audio Clip", "Loading an audio clip from disk has not been implemented yet.");
}

void DownloadedContent::GetMovieTexture(const AssetDownloadRequest& request) {
  Refuse(request, "Moview Texture", "Movie Texture", "Loading an video from disk has not been implemented yet.");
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
    // A missing hash or version stays empty and does not refuse the entry; the path alone decides
    // that.
    ManifestEntry entry{GetValue(*values, "RelativePath", ""), GetValue(*values, "AssetFileHash", ""),
                        GetValue(*values, "BuildEngineVersion", "")};
    // KindOfFile throws for an ending it does not know, and the catch below turns that into none,
    // as it does for broken JSON.
    if (!AssetFiles::IsContent(entry.RelativePath) || KindOfFile(entry.RelativePath) == RequestKind::Manifest)
      return {};  // one that names another could go round in circles
    return entry;
  } catch (const Error&) {
    return {};
  }
}

bool ManifestEntry::operator==(const ManifestEntry& other) const {
  // A version counts only when both sides have one: "1" equals an empty one, but not "2". Two
  // entries that equal a third may thus differ from each other, so this does not suit a search for
  // duplicates.
  const bool areVersionsKnown = !BuildEngineVersion.empty() && !other.BuildEngineVersion.empty();
  return RelativePath == other.RelativePath && AssetFileHash == other.AssetFileHash &&
         (!areVersionsKnown || BuildEngineVersion == other.BuildEngineVersion);
}

Request<NamedContent> NamedContent::LookUp(const std::string& file) {
  // The folder is taken along by value, before the work moves to another thread.
  return RunInBackground([file, folder = AssetFiles::PersistentAssets.Path()] {
    NamedContent named{ManifestEntry::LoadFromDisk(file)};
    if (!named.Entry) return named;
    const std::string content = Files::JoinInside(folder, named.Entry->RelativePath);
    // The note lies beside the content under another extension: "film/autumn.mp4" has
    // "film/autumn.asset_manifest". There is a dot to find, because LoadFromDisk lets through only
    // names with a known extension.
    named.NotePath = content.substr(0, content.rfind('.')) + std::string(ManifestEntry::AssetExtension);
    // A note that is missing or unreadable is none, which does not equal an entry, so IsNoted is
    // false.
    named.IsNoted = ManifestEntry::LoadFromDisk(named.NotePath) == named.Entry;
    return named;
  });
}
