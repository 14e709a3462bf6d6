#include "tools/asset_compiler/packing.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "assets/catalogue.h"
#include "authored/field_reader.h"
#include "authored/node_text.h"
#include "data/crypto.h"
#include "data/files.h"

namespace fs = std::filesystem;

TYPE(PackingPlan::Pack, "Vantor.Assets.PackingPlan.Pack") {
  type.Field("Name", &PackingPlan::Pack::Name);
  type.Field("Delivery", &PackingPlan::Pack::Delivery);
  type.Field("Provider", &PackingPlan::Pack::Provider);
  type.Field("Groups", &PackingPlan::Pack::Groups);
}
TYPE(PackingPlan, "Vantor.Assets.PackingPlan") {
  type.Field("Scenes", &PackingPlan::Scenes);
  type.Field("Groups", &PackingPlan::Groups);
  type.Field("Packs", &PackingPlan::Packs);
}

namespace {
constexpr const char* SceneType = "Vantor.Engine.SceneSource";
constexpr const char* OnDemand = "OnDemand";

std::string Lower(std::string text) {
  std::transform(text.begin(), text.end(), text.begin(),
                 [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
  return text;
}

std::string GroupOf(const std::string& path, const PackingPlan& plan) {
  for (size_t end = path.size(); end != std::string::npos && end > 0; end = path.find_last_of("/#", end - 1))
    if (const auto named = plan.Groups.find(path.substr(0, end)); named != plan.Groups.end())
      return Lower(named->second);
  const size_t slash = path.find('/');
  return slash == std::string::npos ? "base" : Lower(path.substr(0, slash));
}

struct Content {
  const CompiledFile* File;
  const PackedAsset* Asset;
};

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

ContainerIndex WriteBundle(const std::string& path, const std::vector<Content>& contents, PackingResult& result) {
  std::string stamps;
  for (const Content& one : contents) stamps += one.Asset->Path + one.File->Results->Index().Stamp;
  ContainerIndex index{.Name = path.substr(path.rfind('/') + 1), .Stamp = ToHex(Hash(Digest::Md5, AsBytes(stamps)))};
  if (std::optional<ContainerIndex> old = FindOld(path, index.Stamp)) return std::move(*old);
  std::vector<Bytes> stored;
  for (const Content& one : contents) {
    index.Assets.push_back(*one.Asset);
    stored.push_back(one.File->Results->ReadStored(*one.Asset));
  }
  ContainerWriter::Write(path, index, {stored.begin(), stored.end()});
  ++result.NewCount;
  return index;
}

// A pack holds whole bundles, to be read in place.
void WritePack(const std::string& path, const std::vector<std::string>& bundles) {
  ContainerIndex index{.Name = path.substr(path.rfind('/') + 1)};
  std::vector<Bytes> stored;
  for (const std::string& bundle : bundles) {
    stored.push_back(Files::Read(bundle).value());
    index.Stamp += AssetContainer::Open(bundle)->Index().Stamp;
    index.Assets.push_back({.Path = bundle.substr(bundle.rfind('/') + 1), .IsRaw = true});
  }
  if (!FindOld(path, index.Stamp)) ContainerWriter::Write(path, index, {stored.begin(), stored.end()});
}

std::vector<SceneSize> MeasureScenes(const std::vector<CompiledFile>& files) {
  std::map<AssetIdentity, const PackedAsset*> all;
  for (const CompiledFile& file : files)
    for (const PackedAsset& asset : file.Results->Index().Assets) all[asset.Identity] = &asset;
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

void RemoveOthers(const std::string& folder, const std::set<std::string>& wanted) {
  for (const std::string& file : Files::List(folder, true))
    if (!wanted.count(folder + "/" + file)) fs::remove(folder + "/" + file);
}
}  // namespace

PackingPlan PackingPlan::Read(std::string_view text, Mistakes& mistakes) {
  class Reader : public FieldReader {
   public:
    explicit Reader(Mistakes& all) : _all(all) {}

   private:
    void Mistake(const Node& where, std::string what) override { _all.Add(where, std::move(what)); }
    Object* FindAsset(const Node&, const ReferenceKind&) override { return nullptr; }
    std::string AssetKey(const Node&, const AssetReferenceKind&) override { return {}; }
    Mistakes& _all;
  };
  PackingPlan plan;
  const std::optional<Node> node = ParseAuthored(text, "packing.json", mistakes);
  if (node) Reader(mistakes).ReadFields(*node, Types::Of<PackingPlan>(), &plan);
  return plan;
}

PackingResult PackAssets(const std::vector<CompiledFile>& files, const PackingPlan& plan, const std::string& folder) {
  std::map<std::string, std::vector<Content>> byGroup[2];  // assets, scenes
  std::vector<std::string> scenes = plan.Scenes;
  PackingResult result;
  for (const CompiledFile& file : files) {
    const std::vector<PackedAsset>& assets = file.Results->Index().Assets;
    for (size_t i = 1; i < assets.size(); ++i) {  // behind what they depend on
      const std::string& path = assets[i].Path;
      const bool isScene = assets[i].Identity.Type == SceneType;
      byGroup[isScene][GroupOf(path, plan)].push_back({&file, &assets[i]});
      if (isScene && std::find(scenes.begin(), scenes.end(), path) == scenes.end()) scenes.push_back(path);
      ++result.AssetCount;
    }
  }

  std::set<std::string> written{folder + "/" + Catalogue::FileName};
  std::vector<ListedBundle> listed;
  std::map<std::string, std::vector<std::string>> byPack;
  for (const bool isScene : {false, true})
    for (const auto& [group, contents] : byGroup[isScene]) {
      const auto isInPack = [&group = group](const PackingPlan::Pack& pack) {
        return std::any_of(pack.Groups.begin(), pack.Groups.end(), [&](auto& one) { return Lower(one) == group; });
      };
      const auto pack = std::find_if(plan.Packs.begin(), plan.Packs.end(), isInPack);
      const bool isPacked = pack != plan.Packs.end();
      const std::string path = folder + (isPacked ? "/packs/" + pack->Name + "/" : "/") + group +
                               (isScene ? "_scenes_all.bundle" : "_assets_all.bundle");
      listed.push_back(
          {WriteBundle(path, contents, result), isPacked ? pack->Name : "", isPacked ? pack->Provider : ""});
      written.insert(path);
      if (isPacked) byPack[pack->Name].push_back(path);
      result.Size += fs::file_size(path);
    }
  for (const PackingPlan::Pack& pack : plan.Packs) {
    const std::string path = folder + "/packs/" + (pack.Delivery == OnDemand ? "on_demand/" : "") + pack.Name + ".pack";
    WritePack(path, byPack[pack.Name]);
    written.insert(path);
  }
  RemoveOthers(folder, written);
  Catalogue::Write(folder, listed, scenes);
  result.Scenes = MeasureScenes(files);
  return result;
}
