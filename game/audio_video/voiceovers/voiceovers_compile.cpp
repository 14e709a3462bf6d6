// Whoever makes voices/narrator/NarratorFridge_1.ogg and NarratorFridge_2.ogg has written enough: the build adds a line
// for each in Voiceovers/, and "Voiceovers/NarratorFridge", of which they take turns. Clips of dolls are sounds, as
// those in sounds/ are; greetings and thanks are lines too, as "Voiceovers/VelvetineGreeting".
//
// How lines get on with others stands in Voiceovers/NAME.lines.json, for all whose names fit, without their numbers:
//
//   { "Narrator*Greeting": { "IsQueueable": true } }
//
// What is written by hand counts instead.
#include <fnmatch.h>

#include <algorithm>
#include <map>
#include <set>

#include "authored/node_text.h"
#include "data/json.h"
#include "game/interaction/regions/stage_regions.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view VoicesFolder = "voices/", LinesFolder = "Voiceovers/", Narrator = "narrator",
                           MannersEnding = ".lines.json";
const std::set<std::string, std::less<>> SpokenByDolls{"greeting", "thanks"};  // in place of the narrator
constexpr double GlowSeconds = 4;                                              // of what a line points at

// "fridge_2" is one of "fridge".
std::string WithoutNumber(const std::string& name) {
  const size_t end = name.find_last_not_of("0123456789");
  return end + 1 < name.size() && name[end] == '_' ? name.substr(0, end) : name;
}

std::vector<Node::Entry> ReadManners(const SourceFiles& files, Mistakes& mistakes) {
  std::vector<Node::Entry> manners;
  for (const auto& file : files) {
    if (!file->Path().ends_with(MannersEnding)) continue;
    const std::optional<Node> text = ParseAuthored(file->Text(), file->Path(), mistakes);
    if (text) manners.insert(manners.end(), text->Entries().begin(), text->Entries().end());
  }
  return manners;
}

bool Fits(const Node::Entry& manner, const std::string& line) {
  return fnmatch(manner.Key.c_str(), line.c_str(), 0) == 0;
}

// The line that a clip is spoken as; none: it is only a sound.
std::string LineOf(const std::string& key) {
  const size_t slash = key.rfind('/');
  std::string speaker = key.substr(VoicesFolder.size(), slash - VoicesFolder.size()), name = key.substr(slash + 1);
  if (speaker == Narrator) return name;
  if (!SpokenByDolls.contains(WithoutNumber(name))) return {};
  speaker[0] = char(std::toupper(speaker[0]));
  name[0] = char(std::toupper(name[0]));
  return speaker + name;
}

const SourceFeed s_voices([](const SourceFiles& files) {
  Mistakes toldLater;
  const std::vector<Node::Entry> manners = ReadManners(files, toldLater);
  std::set<std::string> written;
  for (const auto& file : files) written.insert(file->Path());
  std::vector<FedFile> made;
  const auto add = [&](const std::string& key, ValueMap asset) {
    if (written.insert(key + AssetEnding).second)
      made.push_back({.Path = key + AssetEnding, .File = {}, .Text = WriteJson(asset)});
  };

  const auto withManners = [&](const std::string& name, ValueMap line) {
    for (const Node::Entry& manner : manners)
      if (Fits(manner, name))
        for (const Node::Entry& member : manner.Value.Entries()) line.Set(member.Key, ToValue(member.Value));
    return line;
  };

  std::map<std::string, ValueList> sounds, lines;  // those that differ only in their number
  for (const auto& file : files) {
    const std::string& key = file->Key();
    if (!key.starts_with(VoicesFolder) || !file->Path().ends_with(ClipEnding)) continue;
    if (!key.starts_with(std::string(VoicesFolder) + std::string(Narrator))) {
      add(key, {{"type", "AudioResourceAsset"}, {"Resource", ValueMap{{"Clip", key}, {"MixerGroupID", "Dolls"}}}});
      if (WithoutNumber(key) != key) sounds[WithoutNumber(key)].push_back(key);
    }
    const std::string name = LineOf(key), common = WithoutNumber(name);
    if (name.empty()) continue;
    add(std::string(LinesFolder) + name,
        withManners(common, {{"type", "TimedAddressedVoiceover"}, {"AudioClip", key}, {"Duration", GlowSeconds}}));
    if (common != name) lines[common].push_back(std::string(LinesFolder) + name);
  }
  for (auto& [key, members] : sounds)
    add(key, {{"type", "AudioCollectionAsset"},
              {"Resource", ValueMap{{"SelectionType", "Shuffle"}, {"Resources", std::move(members)}}}});
  for (auto& [name, members] : lines)
    add(std::string(LinesFolder) + name, withManners(name, {{"type", "RandomVoiceover"},
                                                            {"RandomMode", "PreviousExcluded"},
                                                            {"Voiceovers", std::move(members)}}));
  return made;
});

// Rules, outlines and saved values know a line by its name alone.
const SourceCheck s_lines([](const SourceFiles& files, Mistakes& mistakes) {
  std::map<std::string, std::string> paths;  // by name
  for (const auto& file : files) {
    if (!file->Path().starts_with(LinesFolder) || !file->Path().ends_with(AssetEnding)) continue;
    const std::string name = file->Key().substr(file->Key().rfind('/') + 1);
    if (const auto [known, isNew] = paths.try_emplace(name, file->Path()); !isNew)
      mistakes.Add(known->second, 1, "there is another line called \"" + name + '"');
  }
  for (const Node::Entry& manner : ReadManners(files, mistakes))
    if (std::ranges::none_of(paths, [&](const auto& line) { return Fits(manner, WithoutNumber(line.first)); }))
      mistakes.Add(manner.Value, "no line is called \"" + manner.Key + '"');
});

// A corner without a line would stay silent, and nobody would miss it.
const SourceCheck s_corners([](const SourceFiles& files, Mistakes& mistakes) {
  constexpr std::string_view Corner = "SubRegion";
  for (const auto& file : files) {
    if (!file->Path().ends_with(AssetEnding) || file->Text().find("TagVoiceoverMapAsset") == std::string_view::npos)
      continue;
    const std::optional<Node> map = file->Authored();
    const Node* entries = map ? map->Find("Entries") : nullptr;
    if (!entries) continue;
    std::set<std::string_view> keys;
    for (const Node& entry : entries->Items())
      if (const Node* key = entry.Find("Key")) keys.insert(key->Text());
    if (std::ranges::none_of(keys, [&](std::string_view key) { return key.starts_with(Corner); })) continue;
    for (const Tag& corner : TagsOf(RegionTrackingTags()))
      if (corner.Value().starts_with(Corner) && corner != RegionTrackingTags::SubRegionNone &&
          !keys.contains(corner.Value()))
        mistakes.Add(*entries, "there is no line for " + corner.Value());
  }
});

// The manners themselves stay behind.
const SourceKind s_manners({.Suffix = MannersEnding.data(), .Types = {}});
}  // namespace
