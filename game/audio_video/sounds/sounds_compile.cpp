// Whoever makes sounds/toys/drum_1.ogg and drum_2.ogg has written enough: the build adds a sound for each, and
// "sounds/toys/drum", which plays them in turn. What is written by hand counts instead.
#include <algorithm>
#include <map>
#include <set>

#include "authored/node_text.h"
#include "data/json.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view SoundsFolder = "sounds/", LoopEnding = "_loop", MixerEnding = ".mixer.json",
                           JsonEnding = ".json";
constexpr int64_t LoopsAtOnce = 3;  // of one kind; limited ones go on when their thing is seen again

const SourceFeed s_sounds([](const SourceFiles& files) {
  std::set<std::string> written;
  for (const auto& file : files) written.insert(file->Path());
  std::vector<FedFile> sounds;
  const auto add = [&](const std::string& key, const char* type, ValueMap resource) {
    if (!written.insert(key + AssetEnding).second) return;
    sounds.push_back({.Path = key + AssetEnding,
                      .File = {},
                      .Text = WriteJson(ValueMap{{"type", type}, {"Resource", std::move(resource)}})});
  };
  std::map<std::string, ValueList> variants;
  for (const auto& file : files) {
    if (!file->Path().starts_with(SoundsFolder) || !file->Path().ends_with(ClipEnding)) continue;
    const std::string& key = file->Key();
    ValueMap resource{{"Clip", key}};
    if (key.ends_with(LoopEnding)) {
      resource.Set("IsLooping", true);
      resource.Set("MaxConcurrentCount", LoopsAtOnce);
    }
    add(key, "AudioResourceAsset", std::move(resource));
    const size_t end = key.find_last_not_of("0123456789");
    if (end + 1 < key.size() && key[end] == '_') variants[key.substr(0, end)].push_back(key);
  }
  for (auto& [key, members] : variants)
    add(key, "AudioCollectionAsset", ValueMap{{"SelectionType", "Shuffle"}, {"Resources", std::move(members)}});
  return sounds;
});

void AddGroups(const Node& groups, std::set<std::string>& names) {
  for (const Node::Entry& group : groups.Entries()) {
    names.insert(group.Key);
    AddGroups(group.Value, names);
  }
}

void CheckGroups(const Node& node, const std::set<std::string>& names, Mistakes& mistakes) {
  for (const Node& item : node.Items()) CheckGroups(item, names, mistakes);
  for (const Node::Entry& entry : node.Entries())
    if (entry.Key != "MixerGroupID")
      CheckGroups(entry.Value, names, mistakes);
    else if (!names.contains(std::string(entry.Value.Text())))
      mistakes.Add(entry.Value, "MixerGroupID: no mixer has a group " + entry.Value.Shown());
}

// In a group that there is not, a sound would be as loud as whatever its source has played before. Sounds stand in
// files of their own, and in the components of templates and scenes.
const SourceCheck s_mixerGroups([](const SourceFiles& files, Mistakes& mistakes) {
  std::set<std::string> names;
  Mistakes toldWhenCompiled;
  for (const auto& file : files)
    if (file->Path().ends_with(MixerEnding))
      if (const auto mixer = ParseAuthored(file->Text(), file->Path(), toldWhenCompiled))
        if (const Node* groups = mixer->Find("groups")) AddGroups(*groups, names);
  for (const auto& file : files)
    if (file->Path().ends_with(JsonEnding) && file->Text().find("MixerGroupID") != std::string_view::npos)
      if (const auto authored = ParseAuthored(file->Text(), file->Path(), toldWhenCompiled))
        CheckGroups(*authored, names, mistakes);
});
}  // namespace
