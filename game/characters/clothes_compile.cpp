// Clothes: whoever makes dress.glb writes dress.asset.json, which says what kind of piece it is. The template that a
// doll wears is the same for all but for the model; so the build writes it, unless there is one written by hand.
#include <algorithm>

#include "authored/node_text.h"
#include "data/json.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view ClothesFolder = "clothes/", ClothesModel = ".glb";

const SourceFile* FileAt(const SourceFiles& files, const std::string& path) {
  const auto found = std::ranges::find_if(files, [&](const auto& file) { return file->Path() == path; });
  return found == files.end() ? nullptr : found->get();
}

const SourceFeed s_wornModels([](const SourceFiles& files) {
  std::vector<FedFile> worn;
  for (const auto& model : files) {
    if (!model->Path().starts_with(ClothesFolder) || !model->Path().ends_with(ClothesModel)) continue;
    const std::string path = model->Path().substr(0, model->Path().size() - ClothesModel.size()) + ".template.json";
    if (FileAt(files, path) || (!worn.empty() && worn.back().Path == path))
      continue;  // a model is listed for each kind
    const ValueMap components{{"CharacterCustomizationComponent", ValueMap()}};
    worn.push_back({.Path = path, .Text = WriteJson(ValueMap{{"extends", model->Path()}, {"components", components}})});
  }
  return worn;
});

// Pieces name their regions and categories as these lists do: a misspelt region would let a doll wear two skirts.
const SourceCheck s_clothesNames([](const SourceFiles& files, Mistakes& mistakes) {
  for (const auto& [field, list] :
       {std::pair("Region", "CharacterCustomizationRegions"), {"Category", "CharacterCustomizationCategories"}}) {
    const SourceFile* listed = FileAt(files, std::string(ClothesFolder) + list + ".json");
    if (!listed) continue;
    const std::optional<Node> names = ParseAuthored(listed->Text(), listed->Path(), mistakes);
    for (const auto& file : files) {
      if (!names || !file->Path().starts_with(ClothesFolder) || !file->Path().ends_with(".asset.json")) continue;
      const std::optional<Node> piece = file->Authored();
      const Node* chosen = piece ? piece->Find(field) : nullptr;
      for (const Node& name : chosen ? chosen->Items() : Node::List())
        if (std::ranges::none_of(names->Items(), [&](const Node& known) { return known.Text() == name.Text(); }))
          mistakes.Add(name, std::string(field) + ": " + name.Shown() + " is not in " + listed->Path());
    }
  }
});
}  // namespace
