// Controllers and their overrides.
#include "animation/controller_data.h"
#include "object/type.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
// The deepest part of the text on the way there.
const Node& PlaceIn(const Node& text, const std::vector<std::string>& keys) {
  const Node* place = &text;
  for (const std::string& key : keys) {
    const Node::List& items = place->Items();
    const Node* next = items.empty() ? place->Find(key) : &items[std::stoul(key)];
    if (!next) break;
    place = next;
  }
  return *place;
}

template <class T>
void Compile(SourceFile& file, const char* type) {
  std::optional<Node> text = file.Authored();
  if (!text) return;
  CheckedReader reader(file);
  const std::unique_ptr<Asset> asset = Types::Find(type)->Make<Asset>();
  reader.ReadAuthoredAsset(*text, *asset);
  if constexpr (std::is_same_v<T, AuthoredController>)
    for (const auto& mistake : static_cast<T&>(*asset).Mistakes)
      file.Mistake(PlaceIn(*text, mistake.Place), mistake.What);
  file.Add(type, text->Pack(), std::move(reader.Held));
}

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
