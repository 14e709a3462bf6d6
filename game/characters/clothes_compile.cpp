// Clothes: whoever makes crown.glb and its picture adds a line to Items/outfits.items.json:
//
//   "WardrobeHats": ["clothes/hats/crown", { "Asset": "clothes/hair/plaits", "Region": ["Hair"] }]
//
// The build writes all else, unless there is a file written by hand: the piece (crown.asset.json), the template that a
// doll wears, and which dolls it fits: all of them. What is made for each head is models of their own,
// crown_velvetine.glb and so on, beside one picture. A model without bones is worn on the head.
#include <algorithm>
#include <map>

#include "authored/node_text.h"
#include "data/json.h"
#include "game/characters/listed_dolls.h"
#include "game/items/inventory/item_lists.h"
#include "tools/asset_compiler/model_text.h"

namespace {
constexpr std::string_view ClothesFolder = "clothes/", FacesFolder = "clothes/faces/", HatsFolder = "clothes/hats/",
                           ClothesModel = ".glb", Head = "Head_skn", CoversNothing = R"({\"Body\": [])";
constexpr const char* Garments = "AppearanceItemData";

// The piece that this doll wears of an item: one of its own, or the one for all.
std::string PieceOf(const std::string& asset, const ListedDoll& doll, const SourceFiles& files) {
  const std::string own = asset + '_' + doll.Folder;
  return SourceAt(files, own + std::string(ClothesModel)) ? own : asset;
}

bool IsSewn(const ListedItem& item, const std::string& piece, const SourceFiles& files) {
  return item.Entry.Find("ModelReference") || SourceAt(files, piece + std::string(ClothesModel)) ||
         SourceAt(files, piece + AssetEnding);
}

ValueMap GarmentRecord(const ListedItem& item, const std::vector<ItemList>& lists, const SourceFiles& files) {
  ValueMap ids, pieces;
  for (const ListedDoll& doll : ListedDolls(lists)) {
    const std::string piece = PieceOf(item.Asset, doll, files);
    if (item.Asset.empty() || !IsSewn(item, piece, files)) continue;
    ids.Set(doll.ID, ValueList{item.ID});
    pieces.Set(doll.ID, ValueList{"asset:CharacterCustomizationAsset:" + piece});
  }
  return {{"ItemGuids", std::move(ids)}, {"CharacterCustomizationAssetGuids", std::move(pieces)}};
}

const ItemRecords s_garments(Garments, &GarmentRecord);

// clothes/velvetine_default/dress and clothes/hats/crown_velvetine were made for her, whoever else wears them.
std::string OwnerOf(const std::string& piece, const std::vector<ItemList>& lists) {
  for (const ListedDoll& doll : ListedDolls(lists))
    if (piece.ends_with('_' + doll.Folder) || piece.find('/' + doll.Folder + '_') != piece.npos) return doll.ID;
  return "";
}

std::string PieceText(const ListedItem& item, const std::string& piece, const std::string& owner,
                      const SourceFile* model) {
  ValueMap text{
      {"type", "CharacterCustomizationAsset"}, {"ID", item.ID}, {"CharacterID", owner}, {"ModelReference", piece}};
  for (const char* member : {"Category", "Region", "ModelReference"})
    if (const Node* own = item.Entry.Find(member)) text.Set(member, ToValue(*own));
  if (model && ModelText(model->Data()).find("\"hides\"") != std::string_view::npos)
    text.Set("OmittedPolygons", model->Path() + "#hides_Body");
  return WriteJson(text);
}

const SourceFeed s_pieces([](const SourceFiles& files) {
  std::map<std::string, FedFile> pieces;  // by path
  Mistakes toldWithTheLists;
  const std::vector<ItemList> lists = ReadItemLists(files, toldWithTheLists);
  for (const ItemList& list : lists)
    for (const ListedItem& item : list.Items) {
      if (list.Record != Garments || item.Asset.empty()) continue;
      for (const ListedDoll& doll : ListedDolls(lists)) {
        const std::string piece = PieceOf(item.Asset, doll, files), path = piece + AssetEnding;
        if (SourceAt(files, path) || !IsSewn(item, piece, files)) continue;
        const SourceFile* model = SourceAt(files, piece + std::string(ClothesModel));
        // One that hangs under several tabs is named by its first line.
        const std::string text = PieceText(item, piece, OwnerOf(piece, lists), model);
        pieces.try_emplace(path, FedFile{.Path = path, .File = {}, .Text = text});
      }
    }
  std::vector<FedFile> fed;
  for (auto& [path, file] : pieces) fed.push_back(std::move(file));
  return fed;
});

const SourceCheck s_wardrobe([](const SourceFiles& files, Mistakes& mistakes) {
  const std::vector<ItemList> lists = ReadItemLists(files, mistakes);
  for (const ItemList& list : lists)
    for (const ListedItem& item : list.Items) {
      if (list.Record != Garments || item.Asset.empty()) continue;
      for (const ListedDoll& doll : ListedDolls(lists))
        if (!IsSewn(item, PieceOf(item.Asset, doll, files), files))
          mistakes.Add(item.Entry, "there is no model \"" + item.Asset + "\" for " + doll.ID);
      if (!SourceAt(files, item.Asset + ".png") && !item.Entry.Find("IconGuid"))
        mistakes.Warn(item.Entry, "there is no picture \"" + item.Asset + ".png\" for its tile");
    }
});

ValueMap Touch(ValueMap collider) {
  return {{"Touch", ValueMap{{"layer", "Touchable"}, {"components", ValueMap{{"MeshCollider", std::move(collider)}}}}}};
}

// A model without a skeleton follows the head, from where it is modelled on a doll that rests. A finger can take the
// doll by all that stands out from it: by its hat, and by its wings, which cover nothing of the body.
ValueMap WornModel(const SourceFile& file) {
  ValueMap worn{{"extends", file.Path()}}, components{{"CharacterCustomizationComponent", ValueMap()}};
  const std::string_view text = ModelText(file.Data());
  const bool hasBones = text.find("\"skins\"") != std::string_view::npos;
  Mistakes unread;
  const Node model = ParseAuthored(text, file.Path(), unread).value_or(Node());
  const Node* meshes = model.Find("meshes");
  const Node* name = meshes && !meshes->Items().empty() ? meshes->Items()[0].Find("name") : nullptr;
  if (!hasBones)
    components.Set("BoneReparent", ValueMap{{"BoneDatas", ValueList{ValueMap{{"ParentName", Head}, {"Bone", "."}}}}});
  if (name && !hasBones)
    worn.Set("children", Touch({{"Mesh", file.Path() + '#' + std::string(name->Text())}}));
  else if (name && text.find(CoversNothing) != std::string_view::npos)
    worn.Set("children", ValueMap{{name->Text(), ValueMap{{"children", Touch({{"Followed", ".."}})}}}});
  for (const std::string covered : {"Head", "Tail"})
    if (text.find("\\\"" + covered + "\\\": [") != std::string_view::npos)
      components.Set("HeadCover", ValueMap{{"Covered", covered}, {"Hidden", file.Path() + "#hides_" + covered}});
  if (file.Path().starts_with(HatsFolder))
    components.Set("SceneObjectTags", ValueMap{{"Tags", ValueList{"HoldsEars"}}});
  // What lies close on a face throws no shadow that one would see.
  if (file.Path().starts_with(FacesFolder)) components.Set("MeshRenderer", ValueMap{{"CastsShadows", false}});
  worn.Set("components", std::move(components));
  return worn;
}

const SourceFeed s_wornModels([](const SourceFiles& files) {
  std::vector<FedFile> worn;
  for (const auto& model : files) {
    if (!model->Path().starts_with(ClothesFolder) || !model->Path().ends_with(ClothesModel)) continue;
    const std::string path = model->Path().substr(0, model->Path().size() - ClothesModel.size()) + ".template.json";
    if (SourceAt(files, path) || (!worn.empty() && worn.back().Path == path))
      continue;  // a model is listed for each kind
    worn.push_back({.Path = path, .Text = WriteJson(WornModel(*model))});
  }
  return worn;
});

// Pieces name their regions and categories as these lists do: a misspelt region would let a doll wear two skirts.
const SourceCheck s_clothesNames([](const SourceFiles& files, Mistakes& mistakes) {
  for (const auto& [field, list] :
       {std::pair("Region", "CharacterCustomizationRegions"), {"Category", "CharacterCustomizationCategories"}}) {
    const SourceFile* listed = SourceAt(files, std::string(ClothesFolder) + list + ".json");
    if (!listed) continue;
    const std::optional<Node> names = ParseAuthored(listed->Text(), listed->Path(), mistakes);
    for (const auto& file : files) {
      if (!names || !file->Path().starts_with(ClothesFolder) || !file->Path().ends_with(AssetEnding)) continue;
      const std::optional<Node> piece = file->Authored();
      const Node* chosen = piece ? piece->Find(field) : nullptr;
      for (const Node& name : chosen ? chosen->Items() : Node::List())
        if (std::ranges::none_of(names->Items(), [&](const Node& known) { return known.Text() == name.Text(); }))
          mistakes.Add(name, std::string(field) + ": " + name.Shown() + " is not in " + listed->Path());
    }
  }
});
}  // namespace
