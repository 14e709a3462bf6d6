// Cuts: what the clothing designer offers. art/clothes/designs.py makes the model and its pictures; beside them stands
// dress.cut.json:
//
//   {
//     "ID": "Dress",
//     "Category": ["OnePiece"], "Region": ["Torso", "Legs"],
//     "Colors": ["#EADCC3", "#F3E8D4"],              // of undyed cloth, in the order in which taps dye it
//     "StickerTurns": [0, 180],                      // degrees: sleeves lie head down on the texture
//     "Tags": ["WideArms"],                          // of the model, if it needs any
//     "Former": "clothes/former_designs/dress"       // its model from before its cloth lay otherwise on the texture
//   }
//
// The build makes of it the piece for each doll (dress_howlina), the model that they wear, and the
// ClothingDesignerTemplate "dress" with all places for stickers.
//
// A finished design is a picture that fits the texture of one model. So a cut whose cloth comes to lie otherwise on it
// gets new identities, and its former model keeps the old ones: what children made before stays as it was.
#include "authored/node_text.h"
#include "data/crypto.h"
#include "data/json.h"
#include "game/characters/listed_dolls.h"
#include "game/designer/rendering/decal_detector.h"
#include "tools/asset_compiler/model_text.h"

namespace {
constexpr std::string_view CutEnding = ".cut.json";
constexpr size_t MostDyes = 4;
constexpr double PrintWidth = 0.16;  // metres of cloth that a print covers before it repeats

// As studio/designs.py paints the places, by their numbers.
const std::vector<DecalDetectionSetting> s_keys{{{1, 0, 0}}, {{0, 1, 0}}, {{0, 0, 1}}, {{1, 1, 0}}};

struct Cut {
  Node Text;
  std::string Path;   // "clothes/designs/dress"
  double Metres = 1;  // how much cloth its texture would show from side to side
  bool HidesBody = false;
  std::string Mesh;
  ValueList Stickers;  // as ClothingDesignerDecalSettings

  std::string PieceFor(const ListedDoll& doll) const { return Path + '_' + doll.Folder; }
};

std::string FormerPath(const Cut& cut) {
  const Node* path = cut.Text.Find("Former");
  return path ? std::string(path->Text()) : "";
}

void ReadModel(Cut& cut, const SourceFile& file) {
  Mistakes toldWithTheModel;
  const Node model = ParseAuthored(ModelText(file.Data()), file.Path(), toldWithTheModel).value_or(Node());
  for (const Node& node : model.Find("nodes") ? model.Find("nodes")->Items() : Node::List()) {
    const Node *extras = node.Find("extras"), *metres = extras ? extras->Find("metres") : nullptr;
    if (!metres) continue;
    cut.Metres = metres->Number().value_or(1);
    cut.HidesBody = extras->Find("hides");
    cut.Mesh = node.Find("name") ? node.Find("name")->Text() : "";
  }
}

void FindStickers(Cut& cut, const SourceFile& painted, Mistakes& mistakes) {
  const std::optional<Picture> picture = DecodePicture(painted.Data());
  if (!picture || picture->Channels != 4) return mistakes.Add(cut.Text, painted.Path() + " is no coloured picture");
  const Node* turns = cut.Text.Find("StickerTurns");
  for (const DetectedDecal& decal : DecalDetector::Detect(*picture, s_keys)) {
    const std::string place = "the place for sticker " + std::to_string(decal.Region + 1);
    if (decal.Low.x == decal.High.x || decal.Low.y == decal.High.y) {
      mistakes.Add(cut.Text, place + " is but a line in " + painted.Path());
    } else if (decal.Region != int(cut.Stickers.size())) {
      const bool isTwice = decal.Region < int(cut.Stickers.size());
      mistakes.Add(cut.Text,
                   place + (isTwice ? " is there twice in " : " comes without those before it in ") + painted.Path());
    } else {
      const Vec2 middle = decal.Position(*picture), scale = decal.TextureScale(*picture);
      const bool isTurned = turns && size_t(decal.Region) < turns->Items().size();
      const double turn = isTurned ? turns->Items()[size_t(decal.Region)].Number().value_or(0) : 0;
      cut.Stickers.push_back(ValueMap{{"Position", ValueList{double(middle.x), double(middle.y)}},
                                      {"Rotation", turn},
                                      {"TextureScale", ValueList{double(scale.x), double(scale.y)}}});
    }
  }
  for (size_t index = 0; turns && index < turns->Items().size(); ++index) {
    const Node& turn = turns->Items()[index];
    if (!turn.Number()) mistakes.Add(turn, "a sticker is turned by degrees, not by " + turn.Shown());
    if (index >= cut.Stickers.size())
      mistakes.Add(turn, "it turns sticker " + std::to_string(index + 1) + ", which has no place in " + painted.Path());
  }
}

// Undyed cloth must not look like a dye, or who chose that would have dyed nothing.
void CheckDyes(const Cut& cut, const SourceFiles& files, Mistakes& mistakes) {
  const Node* colors = cut.Text.Find("Colors");
  if (!colors || colors->Items().empty()) return mistakes.Add(cut.Text, "it has no \"Colors\": nothing could be dyed");
  if (colors->Items().size() > MostDyes)
    mistakes.Add(colors->Items()[MostDyes], "a garment has at most " + std::to_string(MostDyes) + " dyes");
  for (const auto& file : files) {
    if (!file->Path().ends_with(AssetEnding) || file->Text().find("\"ColorPalettes\"") == std::string_view::npos)
      continue;
    Mistakes toldByItself;
    const std::optional<Node> data = ParseAuthored(file->Text(), file->Path(), toldByItself);
    const Node* palettes = data ? data->Find("ColorPalettes") : nullptr;
    for (const Node& palette : palettes ? palettes->Items() : Node::List())
      for (const Node& dye : palette.Find("Colors") ? palette.Find("Colors")->Items() : Node::List())
        for (const Node& undyed : colors->Items())
          if (undyed.Text() == dye.Text())
            mistakes.Add(undyed, "undyed cloth has the colour " + undyed.Shown() + ", which " + file->Path() +
                                     " offers as a dye");
  }
}

std::vector<Cut> ReadCuts(const SourceFiles& files, Mistakes& mistakes) {
  std::vector<Cut> cuts;
  for (const auto& file : files) {
    if (!file->Path().ends_with(CutEnding)) continue;
    std::optional<Node> text = ParseAuthored(file->Text(), file->Path(), mistakes);
    if (!text) continue;
    Cut cut{std::move(*text), file->Path().substr(0, file->Path().size() - CutEnding.size())};
    bool isWhole = true;
    for (const char* part : {".glb", ".png", "_cloth.png", "_dyes.png", "_stickers.png"})
      if (!SourceAt(files, cut.Path + part)) {
        mistakes.Add(cut.Text, "there is no " + cut.Path + part);
        isWhole = false;
      }
    if (const Node* former = cut.Text.Find("Former"); former && !SourceAt(files, FormerPath(cut) + ".glb"))
      mistakes.Add(*former, "there is no " + FormerPath(cut) + ".glb");
    if (!isWhole) continue;
    ReadModel(cut, *SourceAt(files, cut.Path + ".glb"));
    FindStickers(cut, *SourceAt(files, cut.Path + "_stickers.png"), mistakes);
    cuts.push_back(std::move(cut));
  }
  return cuts;
}

Value Member(const Cut& cut, const char* name) {
  const Node* found = cut.Text.Find(name);
  return found ? ToValue(*found) : Value();
}

ValueMap PieceOf(const Cut& cut, const ListedDoll& doll, const Guid& id) {
  ValueMap piece{{"type", "CharacterCustomizationAsset"},
                 {"id", id.Digits()},
                 {"CharacterID", doll.ID},
                 {"ModelReference", cut.Path}};
  for (const char* member : {"ID", "Category", "Region"})
    if (const Node* own = cut.Text.Find(member)) piece.Set(member, ToValue(*own));
  if (cut.HidesBody) piece.Set("OmittedPolygons", cut.Path + ".glb#hides_Body");
  return piece;
}

ValueMap WornModelOf(const Cut& cut) {
  ValueMap worn{{"extends", cut.Path + ".glb"}, {"components", ValueMap{{"ClothingDesignerClothing", ValueMap()}}}};
  if (cut.Text.Find("Tags")) {
    ValueMap tags{{"SceneObjectTags", ValueMap{{"Tags", Member(cut, "Tags")}}}};
    worn.Set("children", ValueMap{{cut.Mesh, ValueMap{{"components", std::move(tags)}}}});
  }
  return worn;
}

ValueMap TemplateOf(const Cut& cut, const std::vector<ListedDoll>& dolls) {
  ValueList pieces;
  for (const ListedDoll& doll : dolls) pieces.push_back(cut.PieceFor(doll));
  const double repeats = cut.Metres / PrintWidth;
  ValueMap print{{"TextureScale", ValueList{repeats, repeats}}};
  if (!cut.Stickers.empty()) print.Set("CenterPoint", *cut.Stickers[0].Get<ValueMap>()->Find("Position"));
  return {{"type", "ClothingDesignerTemplate"},
          {"ID", Member(cut, "ID")},
          {"Picture", cut.Path},
          {"CustomizationAssets", std::move(pieces)},
          {"Cloth", cut.Path + "_cloth"},
          {"SplatMap", cut.Path + "_dyes"},
          {"Colors", Member(cut, "Colors")},
          {"DecalSettings", cut.Stickers},
          {"PatternSettings", ValueList{std::move(print)}}};
}

std::optional<Cut> FormerOf(const Cut& cut, const SourceFiles& files) {
  const SourceFile* model = SourceAt(files, FormerPath(cut) + ".glb");
  if (!model) return {};
  Cut former = cut;
  former.Path = FormerPath(cut);
  ReadModel(former, *model);
  return former;
}

// What dolls wear of it. Each piece has the identity that it would have below the path `known`.
void FeedWorn(const Cut& cut, const std::string& known, const std::vector<ListedDoll>& dolls,
              std::vector<FedFile>& fed) {
  for (const ListedDoll& doll : dolls) {
    const Guid id = GuidOfPath(known + '_' + doll.Folder + AssetEnding);
    fed.push_back({.Path = cut.PieceFor(doll) + AssetEnding, .File = {}, .Text = WriteJson(PieceOf(cut, doll, id))});
  }
  fed.push_back({.Path = cut.Path + ".template.json", .File = {}, .Text = WriteJson(WornModelOf(cut))});
}

// Before what makes the templates of all other clothes.
const SourceFeed s_cuts(
    [](const SourceFiles& files) {
      Mistakes toldByTheCheck;
      const std::vector<ListedDoll> dolls = ListedDolls(ReadItemLists(files, toldByTheCheck));
      std::vector<FedFile> fed;
      for (const Cut& cut : ReadCuts(files, toldByTheCheck)) {
        const std::optional<Cut> former = FormerOf(cut, files);
        if (former) FeedWorn(*former, cut.Path, dolls, fed);
        FeedWorn(cut, former ? cut.Path + " after " + former->Path : cut.Path, dolls, fed);
        fed.push_back({.Path = cut.Path + AssetEnding, .File = {}, .Text = WriteJson(TemplateOf(cut, dolls))});
      }
      return fed;
    },
    SourceFeed::First);

const SourceCheck s_cutCheck([](const SourceFiles& files, Mistakes& mistakes) {
  for (const Cut& cut : ReadCuts(files, mistakes)) CheckDyes(cut, files, mistakes);
});

// The file itself stays behind.
const SourceKind s_cutFiles({.Suffix = CutEnding.data(), .Types = {}});
}  // namespace
