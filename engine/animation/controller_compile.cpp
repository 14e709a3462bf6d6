// Controllers and their overrides.
#include <set>

#include "animation/controller_data.h"
#include "object/type.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
// The deepest part of the text on the way there.
const Node& PlaceIn(const Node& text, const std::vector<std::string>& keys) {
  // Keys are followed as far as they lead; in a list they are indices. For {"layers", "0",
  // "transitions", "2", "to"} without a "to" in the text, the result is the transition itself, so
  // a mistake about an absent key still has a place.
  const Node* place = &text;
  for (const std::string& key : keys) {
    const Node::List& items = place->Items();
    const Node* next = items.empty() ? place->Find(key) : &items[std::stoul(key)];
    if (!next) break;
    place = next;
  }
  return *place;
}

// Keeps what follows the last "/" or "#": "doll/moves.glb#Walk" gives "Walk". Without either, npos
// + 1 wraps to 0 and the whole text is the name.
void AddClip(const Node& key, std::set<std::string>& names) {
  const std::string_view path = key.Text();
  if (!path.empty()) names.emplace(path.substr(path.find_last_of("/#") + 1));
}

// Goes through the whole tree, since machines may nest states to any depth.
void AddClips(const Node& part, std::set<std::string>& names) {
  for (const Node& item : part.Items()) AddClips(item, names);
  for (const auto& [key, value, line] : part.Entries()) {
    if (key == "clip") AddClip(value, names);
    if (key == "clips")
      for (const Node::Entry& clip : value.Entries()) AddClip(clip.Value, names);
    AddClips(value, names);
  }
}

// What the states of that controller name, itself an override or not. None if its file cannot be found by the key.
std::optional<std::set<std::string>> ClipsOf(SourceFile& file, std::string controller) {
  // Follows "base" from override to override until a controller turns up. A name seen before means
  // that the overrides form a circle, which ends the search without a result instead of looping
  // forever.
  std::set<std::string> names, seen;
  while (seen.insert(controller).second) {
    if (const auto text = file.AuthoredOf(controller + ".controller.json")) {
      AddClips(*text, names);
      return names;
    }
    const auto text = file.AuthoredOf(controller + ".override.json");
    const Node* base = text ? text->Find("base") : nullptr;
    if (!base) break;
    controller = base->Text();
  }
  return {};
}

void CheckOverrides(SourceFile& file, const Node& text) {
  const Node *base = text.Find("base"), *clips = text.Find("clips");
  if (!base || !clips) return;
  const auto known = ClipsOf(file, std::string(base->Text()));
  // Unknown is not the same as empty: with an empty set, every clip would be reported.
  if (!known) return;
  for (const Node::Entry& clip : clips->Entries())
    if (!known->contains(clip.Key))
      file.Mistake(clip.Value, "clips: " + std::string(base->Text()) + " plays no \"" + clip.Key + '"');
}

template <class T>
void Compile(SourceFile& file, const char* type) {
  std::optional<Node> text = file.Authored();
  if (!text) return;
  // Has to come before the reading, because it follows "base" as a path and the reader puts
  // numbers in place of such names.
  if constexpr (std::is_same_v<T, OverrideController>) CheckOverrides(file, *text);
  CheckedReader reader(file);  // from here on the text names held assets by number

  const std::unique_ptr<Asset> asset = Types::Find(type)->Make<Asset>();
  reader.ReadAuthoredAsset(*text, *asset);
  if constexpr (std::is_same_v<T, AuthoredController>)
    for (const auto& mistake : static_cast<T&>(*asset).Mistakes)
      file.Mistake(PlaceIn(*text, mistake.Place), mistake.What);
  // What is stored is the packed text with the assets it holds; the object made above serves only
  // to check it and is dropped.
  file.Add(type, text->Pack(), std::move(reader.Held));
}

// The type name must be the one T is described under, as Compile casts the object made by that
// name to T.
const SourceKind s_controllers(
    {.Suffix = ".controller.json",
     .Types = {"Vantor.Engine.Controller"},
     .Compile = [](SourceFile& file) { Compile<AuthoredController>(file, "Vantor.Engine.Controller"); },
     .StatesId = true});
const SourceKind s_overrides(
    {.Suffix = ".override.json",
     .Types = {"Vantor.Engine.OverrideController"},
     .Compile = [](SourceFile& file) { Compile<OverrideController>(file, "Vantor.Engine.OverrideController"); },
     .StatesId = true});
}  // namespace
