#include "tools/asset_compiler/packing.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "assets/catalogue.h"
#include "data/crypto.h"
#include "data/files.h"
#include "data/json.h"

namespace fs = std::filesystem;

namespace {
constexpr const char* SceneType = "Vantor.Engine.SceneSource";

struct Content {
  const CompiledFile* File;
  const PackedAsset* Asset;
};

std::string NameOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// As it stands there already, if its contents are the same.
std::optional<ContainerIndex> FindOld(const std::string& path, const std::string& stamp) {
  try {
    if (!fs::exists(path)) return {};
    const auto old = AssetContainer::Open(path);
    return old->Index().Stamp == stamp ? std::optional(old->Index()) : std::nullopt;
  } catch (const Error&) {  // damaged
    return {};
  }
}

class Packer {
 public:
  Packer(const std::vector<CompiledFile>& files, const PackingPlan& plan, const std::string& folder)
      : _plan(plan), _folder(folder) {
    for (const CompiledFile& file : files)
      for (const PackedAsset& asset : file.Assets)
        if (file.Source != PackingPlan::FileName) _contents.push_back({&file, &asset});
  }

  PackingResult Run() {
    const std::vector<ListedBundle> bundles = WriteGroups();
    for (const PackingPlan::Pack& pack : _plan.Packs)
      if (pack.Delivery != PackDelivery::DoNotPackage) WritePack(pack, bundles);
    for (const auto& [locale, folder] : _plan.Voiceovers) WriteVoiceovers(locale, folder);
    Catalogue::Write(_folder, bundles, Scenes());
    _written.insert(Catalogue::FileName);
    WriteDownloadManifest();
    for (const std::string& file : Files::List(_folder, true))
      if (!_written.count(file)) fs::remove(_folder + "/" + file);
    for (const std::string& file : Files::List(_folder + "/" + Downloads, true))
      if (!_written.count(Downloads + file)) fs::remove(_folder + "/" + Downloads + file);
    _result.AssetCount = _contents.size();
    return _result;
  }

 private:
  static inline const std::string Downloads = "../downloads/";  // from the folder
  static std::string FolderOf(const std::string& pack) { return pack.empty() ? "" : "packs/" + pack + "/"; }

  std::vector<ListedBundle> WriteGroups() {
    std::map<std::pair<bool, std::string>, std::vector<Content>> groups;
    for (const Content& one : _contents)
      groups[{one.Asset->Identity.Type == SceneType, _plan.GroupOf(one.Asset->Path)}].push_back(one);
    std::vector<ListedBundle> listed;
    for (const auto& [key, contents] : groups) {
      const auto& [areScenes, group] = key;
      if (_plan.IsDownload(group)) {
        const std::string file = _plan.VoiceoverFolder + "/" + group + ".bundle";
        WriteBundle(Downloads + file, contents);
        _downloads.push_back(file);
        continue;
      }
      ListedBundle& bundle = listed.emplace_back();
      if (const PackingPlan::Pack* pack = _plan.PackOf(group)) {
        bundle.Pack = pack->Name;
        bundle.Provider = pack->Provider;
      }
      bundle.Index = WriteBundle(
          FolderOf(bundle.Pack) + group + (areScenes ? "_scenes_all.bundle" : "_assets_all.bundle"), contents);
    }
    return listed;
  }

  // As the game's ManifestManager reads it.
  void WriteDownloadManifest() {
    if (_downloads.empty()) return;
    ValueMap listed;
    for (const std::string& file : _downloads)
      listed.Set(file, ValueMap{{"hash", HashFile(Digest::Md5, _folder + "/" + Downloads + file)}});
    Files::WriteText(_folder + "/" + *_written.insert(Downloads + "Manifest.json").first, WriteJson(listed, 2));
  }

  // Not in the catalogue: the game opens the one of its language by itself.
  void WriteVoiceovers(const std::string& locale, const std::string& folder) {
    std::vector<Content> clips;
    for (const Content& one : _contents)
      if (IsInside(one.Asset->Path, folder)) clips.push_back(one);
    WriteBundle(_plan.VoiceoverFolder + "/voiceovers." + locale + ".bundle", clips);
  }

  ContainerIndex WriteBundle(const std::string& file, const std::vector<Content>& contents) {
    const std::string path = _folder + "/" + *_written.insert(file).first;
    std::string stamps;
    for (const Content& one : contents) {
      stamps += one.Asset->Path + one.File->Stamp;
      _result.Size += one.Asset->StoredSize;
    }
    ContainerIndex index{.Name = NameOf(file), .Stamp = StampOfBytes(AsBytes(stamps))};
    if (std::optional<ContainerIndex> old = FindOld(path, index.Stamp)) return std::move(*old);
    std::vector<Bytes> stored;
    std::shared_ptr<AssetContainer> cached;
    for (const Content& one : contents) {
      if (!cached || cached->Path() != one.File->Container) cached = AssetContainer::Open(one.File->Container);
      index.Assets.push_back(*one.Asset);
      stored.push_back(cached->ReadStored(*one.Asset));
    }
    ContainerWriter::Write(path, index, {stored.begin(), stored.end()});
    ++_result.NewCount;
    return index;
  }

  // A pack holds whole bundles, to be read in place.
  void WritePack(const PackingPlan::Pack& pack, const std::vector<ListedBundle>& bundles) {
    ContainerIndex index{.Name = pack.Name + ".pack"};
    const std::string file = (pack.Delivery == PackDelivery::OnDemand ? "packs/on_demand/" : "packs/") + index.Name;
    _written.insert(file);
    for (const ListedBundle& bundle : bundles) {
      if (bundle.Pack != pack.Name) continue;
      index.Stamp += bundle.Index.Name + bundle.Index.Stamp;
      index.Assets.push_back({.Path = bundle.Index.Name, .IsRaw = true});
    }
    if (FindOld(_folder + "/" + file, index.Stamp)) return;
    std::vector<Bytes> stored;
    for (const PackedAsset& bundle : index.Assets)
      stored.push_back(Files::Read(_folder + "/" + FolderOf(pack.Name) + bundle.Path).value());
    ContainerWriter::Write(_folder + "/" + file, index, {stored.begin(), stored.end()});
  }

  std::vector<std::string> Scenes() const {
    std::vector<std::string> scenes = _plan.Scenes;
    for (const Content& one : _contents)
      if (one.Asset->Identity.Type == SceneType && std::count(scenes.begin(), scenes.end(), one.Asset->Path) == 0)
        scenes.push_back(one.Asset->Path);
    return scenes;
  }

  const PackingPlan& _plan;
  const std::string& _folder;
  std::vector<Content> _contents;
  std::set<std::string> _written;  // below the folder
  std::vector<std::string> _downloads;
  PackingResult _result;
};

std::vector<SceneSize> MeasureScenes(const std::vector<CompiledFile>& files) {
  std::map<AssetIdentity, const PackedAsset*> all;
  for (const CompiledFile& file : files)
    for (const PackedAsset& asset : file.Assets) all[asset.Identity] = &asset;
  std::vector<SceneSize> sizes;
  for (const auto& [identity, scene] : all) {
    if (identity.Type != SceneType) continue;
    SceneSize& size = sizes.emplace_back(SceneSize{scene->Path});
    std::set<const PackedAsset*> seen{scene};
    for (std::vector<const PackedAsset*> open{scene}; !open.empty();) {
      const PackedAsset& asset = *open.back();
      open.pop_back();
      if (asset.Identity.Type == "Vantor.Engine.Texture") size.Textures += asset.Size;
      if (asset.Identity.Type == "Vantor.Engine.Mesh") size.Meshes += asset.Size;
      for (const AssetIdentity& held : asset.Held)
        if (const auto known = all.find(held); known != all.end() && seen.insert(known->second).second)
          open.push_back(known->second);
    }
  }
  std::sort(sizes.begin(), sizes.end(), [](auto& a, auto& b) { return a.Path < b.Path; });
  return sizes;
}

}  // namespace

PackingResult PackAssets(const std::vector<CompiledFile>& files, const PackingPlan& plan, const std::string& folder) {
  PackingResult result = Packer(files, plan, folder).Run();
  result.Scenes = MeasureScenes(files);
  return result;
}
