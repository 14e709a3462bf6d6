/*
 * Feeds arbitrary bytes to the two readers of downloaded lists and aborts as soon as one of them
 * lets through a path that AssetFiles::IsContent refuses.
 */
#include <cstdlib>

#include "data/fuzz_fixture.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/manifest.h"
#include "game/content/downloads/request_kinds.h"

namespace {
// The server's and the device's own: all that they list lies inside the content folder, and is written as it was read.
void ReadManifest(ByteView data) {
  const Manifest manifest = Manifest::FromJson(AsText(data));
  for (const auto& [path, file] : manifest.Files)
    if (!AssetFiles::IsContent(path)) std::abort();
  // Only the number of entries is compared: a path lost in writing shows, a changed hash or date
  // does not.
  if (Manifest::FromJson(manifest.ToJson()).Files.size() != manifest.Files.size()) std::abort();
}

const FuzzSubject s_manifest({.Name = "DownloadManifest", .Read = ReadManifest, .Seeds = [] {
                                // The seeds hold a flag both as text and as a bare true, beside a
                                // path that climbs out and the local manifest's own name.
                                return FuzzSeeds{
                                    FuzzText(R"({"Bundles/Linux/a.bundle":{"hash":"9e107d9d","date":"2026"},)"
                                             R"("b.png":{"hash":"0","downloading":"True","exists":"false"},)"
                                             R"("../c.png":{"hash":1},"Local.json":{},"Temp/d.png":{"exists":true}})")};
                              }});

void ReadEntry(ByteView data) {
  // LoadFromDisk takes a path and no bytes, so the input goes through a file first.
  const std::string path = Files::Path(Folder::Cache) + "/damaged.manifest";
  Files::Write(path, data);
  const std::optional<ManifestEntry> entry = ManifestEntry::LoadFromDisk(path);
  if (entry && !AssetFiles::IsContent(entry->RelativePath)) std::abort();
}

const FuzzSubject s_manifestEntry(
    {.Name = "DownloadManifestEntry", .Read = ReadEntry, .Seeds = [] {
       return FuzzSeeds{FuzzText(R"({"RelativePath":"a/b.mp4","AssetFileHash":"9e1","BuildEngineVersion":"1"})")};
     }});
}  // namespace
