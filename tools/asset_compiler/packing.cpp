#include "tools/asset_compiler/packing.h"

#include <algorithm>
#include <filesystem>
#include <map>

#include "assets/catalogue.h"
#include "data/crypto.h"

namespace fs = std::filesystem;

namespace {
constexpr const char* SceneType = "Vantor.Engine.SceneSource";

// "props/mug/mug" -> "props_assets_all.bundle"
std::string BundleOf(const PackedAsset& asset) {
  std::string group = asset.Path.substr(0, asset.Path.find('/'));
  if (group == asset.Path) group = "base";
  std::transform(group.begin(), group.end(), group.begin(),
                 [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
  return group + (asset.Identity.Type == SceneType ? "_scenes_all.bundle" : "_assets_all.bundle");
}

struct Content {
  const CompiledFile* File;
  const PackedAsset* Asset;
};

ContainerIndex WriteBundle(const std::string& folder, const std::string& name, const std::vector<Content>& contents,
                           PackedBundle& bundle) {
  std::string stamps;
  for (const Content& one : contents) stamps += one.Asset->Path + one.File->Results->Index().Stamp;
  ContainerIndex index{.Name = name, .Stamp = ToHex(Hash(Digest::Md5, AsBytes(stamps)))};
  const std::string path = folder + "/" + name;
  try {
    if (fs::exists(path)) {
      const auto old = AssetContainer::Open(path);
      if (old->Index().Stamp == index.Stamp) return old->Index();
    }
  } catch (const Error&) {  // damaged: it is written anew
  }
  std::vector<Bytes> stored;
  for (const Content& one : contents) {
    index.Assets.push_back(*one.Asset);
    stored.push_back(one.File->Results->ReadStored(*one.Asset));
  }
  ContainerWriter::Write(path, index, {stored.begin(), stored.end()});
  bundle.IsNew = true;
  return index;
}
}  // namespace

std::vector<PackedBundle> PackAssets(const std::vector<CompiledFile>& files, std::vector<std::string> scenes,
                                     const std::string& folder) {
  std::map<std::string, std::vector<Content>> byBundle;
  for (const CompiledFile& file : files) {
    const std::vector<PackedAsset>& assets = file.Results->Index().Assets;
    for (size_t i = 1; i < assets.size(); ++i) {  // behind what they depend on
      byBundle[BundleOf(assets[i])].push_back({&file, &assets[i]});
      const std::string& path = assets[i].Path;
      if (assets[i].Identity.Type == SceneType && std::find(scenes.begin(), scenes.end(), path) == scenes.end())
        scenes.push_back(path);
    }
  }
  std::vector<PackedBundle> bundles;
  std::vector<ContainerIndex> indices;
  for (const auto& [name, contents] : byBundle) {
    PackedBundle& bundle = bundles.emplace_back(PackedBundle{.Name = name, .AssetCount = contents.size()});
    indices.push_back(WriteBundle(folder, name, contents, bundle));
    bundle.Size = fs::file_size(folder + "/" + name);
  }
  for (const auto& old : fs::directory_iterator(folder))
    if (old.path().extension() == ".bundle" && !byBundle.count(old.path().filename().string())) fs::remove(old.path());
  Catalogue::Write(folder, indices, scenes);
  return bundles;
}
