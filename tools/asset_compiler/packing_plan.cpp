#include "tools/asset_compiler/packing_plan.h"

#include <algorithm>
#include <set>

#include "assets/provider.h"
#include "authored/field_reader.h"
#include "authored/node_text.h"
#include "data/json.h"
#include "tools/asset_compiler/source_kind.h"

TYPE(PackDelivery, "Vantor.Assets.PackDelivery") {
  type.Member("DoNotPackage", PackDelivery::DoNotPackage);
  type.Member("InstallTime", PackDelivery::InstallTime);
  type.Member("FastFollow", PackDelivery::FastFollow);
  type.Member("OnDemand", PackDelivery::OnDemand);
}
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
  type.Field("Voiceovers", &PackingPlan::Voiceovers);
  type.Field("VoiceoverFolder", &PackingPlan::VoiceoverFolder);
  type.Field("Downloads", &PackingPlan::Downloads);
  type.Field("Saved", &PackingPlan::Saved);
}

namespace {
std::string Lower(std::string text) {
  for (char& letter : text) letter = letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter;
  return text;
}

const Node& Inner(const Node& map, std::string_view key) {
  static const Node s_none;
  const Node* found = map.Find(key);
  return found ? *found : s_none;
}

class PlanReader : public FieldReader {
 public:
  explicit PlanReader(Mistakes& mistakes) : _mistakes(mistakes) {}

  void CheckPacks(const Node& written) {
    const Inside inside(*this, "Packs");
    std::set<std::string> names, groups;
    for (const Node& pack : Inner(written, "Packs").Items()) {
      const Node &name = Inner(pack, "Name"), &provider = Inner(pack, "Provider");
      if (name.Text().empty()) {
        Complain(pack, "a pack needs a \"Name\"");
      } else if (!names.emplace(name.Text()).second) {
        Complain(name, "there is already a pack " + name.Shown());
      }
      const TypeInfo* type = Types::Find(provider.Text());
      if (!provider.Text().empty() && !(type && type->IsConcrete() && type->Is<IAssetProvider>()))
        UnknownType(provider, "provider", provider.Text());
      for (const Node& group : Inner(pack, "Groups").Items())
        if (!groups.insert(Lower(std::string(group.Text()))).second)
          Complain(group, "the group " + group.Shown() + " is already in a pack");
    }
  }

  void CheckNames(const Node& written, const PackingPlan& plan, const std::vector<CompiledFile>& files) {
    std::set<std::string, std::less<>> paths, scenes, groups;
    for (const CompiledFile& file : files)
      for (const PackedAsset& asset : file.Assets) {
        paths.insert(asset.Path);
        groups.insert(plan.GroupOf(asset.Path));
        if (asset.Identity.Type == "Vantor.Engine.SceneSource") scenes.insert(asset.Path);
      }
    const auto needFolder = [&](const Node& where, std::string_view folder) {
      if (std::none_of(paths.begin(), paths.end(), [&](auto& path) { return IsInside(path, folder); }))
        Complain(where, "there is no asset in \"" + std::string(folder) + '"');
    };
    for (const Node& scene : Inner(written, "Scenes").Items())
      if (!scenes.count(scene.Text())) Unknown(scene, "scene", scene.Text());
    for (const Node::Entry& group : Inner(written, "Groups").Entries()) needFolder(group.Value, group.Key);
    for (const Node::Entry& voices : Inner(written, "Voiceovers").Entries())
      needFolder(voices.Value, voices.Value.Text());
    for (const Node& folder : Inner(written, "Saved").Items()) needFolder(folder, folder.Text());
    for (const Node& group : Inner(written, "Downloads").Items())
      if (!groups.count(Lower(std::string(group.Text())))) Unknown(group, "group", group.Text());
    for (const Node& pack : Inner(written, "Packs").Items())
      for (const Node& group : Inner(pack, "Groups").Items())
        if (!groups.count(Lower(std::string(group.Text())))) Unknown(group, "group", group.Text());
  }

 private:
  void Mistake(const Node& where, std::string what) override { _mistakes.Add(where, std::move(what)); }
  Object* FindAsset(const Node&, const ReferenceKind&) override { return nullptr; }
  std::string AssetKey(const Node&, const AssetReferenceKind&) override { return {}; }
  Mistakes& _mistakes;
};

// What the game needs to know of the plan to fetch its packs.
const SourceFeed s_deliveryLists([](const SourceFiles& files) -> std::vector<FedFile> {
  const SourceFile* written = SourceAt(files, PackingPlan::FileName);
  if (!written) return {};
  Mistakes toldElsewhere;
  ValueList packs, groups;
  for (const PackingPlan::Pack& pack : PackingPlan::Read(written->Text(), toldElsewhere).Packs) {
    const std::string mode(Types::Of<PackDelivery>().MemberName(int64_t(pack.Delivery)));
    packs.push_back(ValueMap{{"name", pack.Name}, {"deliveryMode", mode}});
    groups.insert(groups.end(), pack.Groups.begin(), pack.Groups.end());
  }
  return {{.Path = "Configs/PlayAssetPackConfig.json", .Text = WriteJson(ValueMap{{"assetPacks", packs}})},
          {.Path = "Configs/AddressedGroups.json", .Text = WriteJson(groups)}};
});
}  // namespace

bool IsInside(std::string_view path, std::string_view folder) {
  return path.starts_with(folder) &&
         (path.size() == folder.size() || path[folder.size()] == '/' || path[folder.size()] == '#');
}

PackingPlan PackingPlan::Read(std::string_view text, Mistakes& mistakes, const std::vector<CompiledFile>* files) {
  PackingPlan plan;
  const std::optional<Node> written = ParseAuthored(text, FileName, mistakes);
  if (!written) return plan;
  PlanReader reader(mistakes);
  reader.ReadFields(*written, Types::Of<PackingPlan>(), &plan);
  reader.CheckPacks(*written);
  if (files) reader.CheckNames(*written, plan, *files);
  return plan;
}

std::string PackingPlan::GroupOf(const std::string& path) const {
  for (auto group = Groups.rbegin(); group != Groups.rend(); ++group)  // the innermost first
    if (IsInside(path, group->first)) return Lower(group->second);
  const size_t slash = path.find('/');
  return slash == std::string::npos ? "base" : Lower(path.substr(0, slash));
}

bool PackingPlan::IsDownload(const std::string& group) const {
  return std::any_of(Downloads.begin(), Downloads.end(), [&](const std::string& own) { return Lower(own) == group; });
}

const PackingPlan::Pack* PackingPlan::PackOf(const std::string& group) const {
  for (const Pack& pack : Packs)
    for (const std::string& own : pack.Groups)
      if (Lower(own) == group) return &pack;
  return nullptr;
}
