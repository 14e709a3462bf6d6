// Clips are packed as they are, short ones with what is known of them; mixers as authored data. Both are read once
// here, so that mistakes are told by the build.
#include <algorithm>

#include "assets/packed_reader.h"
#include "audio/audio_clip.h"
#include "audio/mixer.h"
#include "authored/node_text.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
constexpr const char* ClipType = "Vantor.Engine.AudioClip";
constexpr const char* MixerType = "Vantor.Engine.AudioMixer";
constexpr const char* GroupType = "Vantor.Engine.AudioGroup";

void CompileClip(SourceFile& file) {
  // A clip of exactly 100'000 bytes is still packed; from 100'001 on it is added raw.
  constexpr size_t LargestCopied = 100'000;  // bytes; music is read where it lies
  const bool isRaw = file.Data().size() > LargestCopied;
  const Bytes sound(file.Data().begin(), file.Data().end());
  try {
    Bytes packed = ClipSound::Pack(sound);
    file.Add(ClipType, isRaw ? sound : std::move(packed), {}, {}, isRaw);
  } catch (const FormatError& error) {
    file.Mistake(1, error.what());
  }
}

// Each name once: it means the first group that bears it.
void AddGroupNames(const Node& groups, std::vector<std::string>& names) {
  for (const Node::Entry& group : groups.Entries()) {
    // Parents come before what is below them, and a repeated name is dropped but its own children
    // are still walked: {"A": {"B": {}}, "B": {"C": {}}} gives A, B, C.
    if (std::find(names.begin(), names.end(), group.Key) == names.end()) names.push_back(group.Key);
    AddGroupNames(group.Value, names);
  }
}

std::vector<std::string> GroupNames(const SourceFile& file) {
  // What the parser complains of stays in this local list and is not reported from here. Text that
  // does not parse, or has no "groups", gives no names.
  Mistakes toldWhenCompiled;
  const std::optional<Node> text = ParseAuthored(file.Text(), file.Path(), toldWhenCompiled);
  std::vector<std::string> names;
  if (const Node* groups = text ? text->Find("groups") : nullptr) AddGroupNames(*groups, names);
  return names;
}

// The mixer itself has the empty name. CompileMixer takes its group names from the same
// GroupNames, so what is declared and what is added agree.
std::vector<DeclaredAsset> DeclareMixer(SourceFile& file) {
  std::vector<DeclaredAsset> assets = {{MixerType, ""}};
  for (const std::string& name : GroupNames(file)) assets.push_back({GroupType, name});
  return assets;
}

void CompileMixer(SourceFile& file) {
  std::optional<Node> authored = file.Authored();
  if (!authored) return;
  try {
    // The mixer that is made is thrown away; only the MixerError matters.
    AudioMixer::Make(file.Key(), *authored);
  } catch (const MixerError& error) {
    return file.Mistake(error.Line, error.what());
  }
  CheckedReader reader(file);
  if (Node* output = authored->Find("output")) {
    // The '#' belongs to the comparison: without it, the key "hall" would also match
    // "hallway#Music".
    if (output->Text().starts_with(file.Key() + '#')) file.Mistake(*output, "A mixer cannot feed itself");
    reader.Hold(*output, "a group of a mixer", [](const TypeInfo& type) { return type.FullName() == GroupType; });
  }
  file.Add(MixerType, authored->Pack(), std::move(reader.Held));
  for (const std::string& name : GroupNames(file))
    file.Add(GroupType, Node(Node::Map{{"Mixer", HeldNumber(0)}, {"Group", name}}).Pack(), {file.Own(MixerType)}, name);
}

const SourceKind s_clips({.Suffix = ".ogg", .Types = {ClipType}, .Compile = &CompileClip, .OnWorkers = true});
const SourceKind s_mixers(
    {.Suffix = ".mixer.json", .Types = {}, .Declare = &DeclareMixer, .Compile = &CompileMixer, .StatesId = true});
}  // namespace
