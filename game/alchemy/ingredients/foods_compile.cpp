// Foods: whoever makes plum.glb, plum_cooked.glb, plum_slice.glb, plum_slice_cooked.glb and the picture plum.png (one
// script in art/props) writes plum.food.json beside them:
//
//   { "Class": "Fruit", "Color": "#7C4A8C", "Juice": "#9A4F86", "StewLiquid": "#84466B", "Icing": "#B98CC0" }
//
// The build makes all else that follows from the name, unless a file is written by hand: the templates of the food and
// its slices, raw and cooked, what a knife makes of them, and its ingredient. The tags are those of
// game/scene/tags/CMakeLists.txt. What a knife, an oven or a pan makes of it says the cook book, Recipes/.
#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <tuple>

#include "authored/node_text.h"
#include "data/json.h"
#include "game/core/values/texts.h"
#include "game/items/inventory/item_lists.h"
#include "game/scene/tags/prop_tags.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view FoodEnding = ".food.json", FoodContent = ".content.template.json",
                           FoodTemplate = ".template.json", IngredientFolder = "ingredients/",
                           IngredientEnding = ".asset.json";
// CheckFood reports a field that is not listed here, so a new field has to be added here as well
// as where WrittenFood reads it.
constexpr std::array<std::string_view, 6> Fields = {"Class", "Color", "Juice", "StewLiquid", "Icing", "IngredientTags"};

bool IsTag(const Node& name) { return Tag::TryGetValue(name.Text()).has_value(); }

// Lets a field hold one name or a list: "Fruit" is treated as ["Fruit"].
Node::List NamesIn(const Node& oneOrSeveral) {
  return oneOrSeveral.As<Node::List>() ? oneOrSeveral.Items() : Node::List{oneOrSeveral};
}

// What is no tag is told at the food, not at each file that follows from it.
ValueList TagsIn(const Node* names) {
  ValueList tags;
  if (!names) return tags;
  for (const Node& name : NamesIn(*names))
    if (IsTag(name)) tags.push_back(ToValue(name));
  return tags;
}

// Works out all files that follow from one food. It borrows the set of paths, which must outlive
// it, and Files() moves the result out, so it is meant to be called once for each object.
class WrittenFood {
 public:
  // The key is the path without its ending: "props/plum.food.json" gives "props/plum", the stem of
  // all models and templates. The name is derived from the key, so _key has to stay declared
  // before _name.
  WrittenFood(const SourceFile& file, const std::set<std::string_view>& paths)
      : _key(file.Path().substr(0, file.Path().size() - FoodEnding.size())), _name(NameOfItem(_key)), _paths(paths) {
    // These mistakes are dropped because CheckFood parses the same text again and reports them. A
    // text that can't be parsed counts as an empty map, so the files are still made, only without
    // tags and colours.
    Mistakes toldByTheCheck;
    _text = ParseAuthored(file.Text(), file.Path(), toldByTheCheck).value_or(Node(Node::Map()));
  }

  std::vector<FedFile> Files() {
    // The tag "Any" plus the name is on all four forms, so a rule can ask for the food in whatever
    // state it is. The last tag of each form names that state alone. Only the two raw forms are
    // Cookable and PanCookable.
    Form("", {"WholeFood", "Cuttable", "Cookable", "PanCookable", "Any" + _name, _name});
    Form("_cooked", {"Cooked", "Any" + _name, _name + "Cooked"});
    Form("_slice", {"SlicedFood", "Cookable", "PanCookable", _name + "Sliced", "Any" + _name});
    Form("_slice_cooked", {"SlicedFood", "Cooked", "Any" + _name, _name + "SlicedCooked"});
    Halves("_slices", "_slice", _name + "Sliced");
    Halves("_cooked_slices", "_slice_cooked", _name + "CookedSlices");
    Ingredient();
    return std::move(_files);
  }

 private:
  void Add(const std::string& path, ValueMap text) {
    // A path that is among the sources already was written by hand and wins over the made one. The
    // set isn't extended here, so it knows nothing of files made by this feed.
    if (!_paths.contains(path)) _files.push_back({.Path = path, .File = {}, .Text = WriteJson(text)});
  }

  void Form(const std::string& form, std::vector<std::string> own) {
    ValueList tags = TagsIn(_text.Find("Class"));
    // The order is "Food", then the tags of the class, then those of the form: a raw plum of class
    // Fruit begins with Food, Fruit, WholeFood.
    tags.insert(tags.begin(), "Food");
    tags.insert(tags.end(), own.begin(), own.end());
    ValueMap components{{"IngredientProvider", ValueMap{{"ID", _name}}},
                        {"SceneObjectTags", ValueMap{{"Tags+", std::move(tags)}}}};
    // The empty form lands as "fruit", "_slice" and "_slice_cooked" as "slice". "_cooked" matches
    // neither and gets no Landing of its own.
    const char* manner = form.empty() ? "fruit" : form.starts_with("_slice") ? "slice" : nullptr;
    if (manner) components.Set("Landing", ValueMap{{"Manner", "props/landings/" + std::string(manner)}});
    Add(_key + form + std::string(FoodContent), {{"extends", "props/base/food"},
                                                 {"components", std::move(components)},
                                                 {"children", ValueMap{{"Model", Model(_key + form + ".glb")}}}});
  }

  // That one is missing is told once, by the check below.
  ValueMap Model(const std::string& path) const {
    return _paths.contains(path) ? ValueMap{{"extends", path}} : ValueMap{{"components", ValueMap()}};
  }

  void Halves(const char* form, const char* half, const std::string& tag) {
    // Left and Right extend the same half, so "_slices" shows two of "_slice" and "_cooked_slices"
    // two of "_slice_cooked". Those names must match the forms made in Files().
    const ValueMap one{{"extends", _key + half}};
    Add(_key + form + std::string(FoodTemplate),
        {{"extends", "props/base/two_slices"},
         {"components", ValueMap{{"SceneObjectTags", ValueMap{{"Tags", ValueList{tag}}}}}},
         {"children", ValueMap{{"Left", one}, {"Right", one}}}});
  }

  void Ingredient() {
    // Only the part after the last slash counts: "props/fruit/plum" gives "plum". Without a slash
    // rfind returns npos, and npos + 1 is 0, so the whole key is taken.
    const std::string name = _key.substr(_key.rfind('/') + 1);
    const auto file = [&](const char* folder) { return std::string(IngredientFolder) + folder + name; };
    const std::string ending(IngredientEnding);
    ValueList parts;
    // The first tuple is spelled out because the type of the list is deduced from it; the second
    // can then be bare braces.
    for (const auto& [folder, type, member, model] :
         {std::tuple("pieces/", "ChunkIngredientData", "ChunkAssetReference", _key + "_slice.glb"),
          {"whole/", "WholeIngredientData", "WholeAssetReference", _key + ".glb"}}) {
      // A part whose model is missing is neither written nor listed, so the ingredient never
      // refers to a part that this loop left out.
      if (!_paths.contains(model)) continue;
      Add(file(folder) + ending, {{"type", type}, {member, model}});
      parts.push_back(file(folder));
    }
    // Nothing here makes a magic part; it is listed only if somebody has written its file. Parts
    // are listed by path without the ending.
    if (_paths.contains(file("magic/") + ending)) parts.push_back(file("magic/"));
    ValueMap colours;
    // Liquids that the food doesn't name are left out of the overrides, not set to some default.
    for (const char* liquid : {"Juice", "StewLiquid", "Icing"})
      if (const Node* colour = _text.Find(liquid)) colours.Set(liquid, ToValue(*colour));
    ValueMap ingredient{
        {"type", "IngredientAsset"}, {"ID", _name}, {"ColorOverrides", colours}, {"IngredientDatas", parts}};
    const Node *kind = _text.Find("Class"), *tags = _text.Find("IngredientTags"), *colour = _text.Find("Color");
    // IngredientTags replace the tags of the class here, they don't add to them; "Food" comes last
    // in either case. Without a Class no tags are set at all.
    if (kind) {
      ValueList own = TagsIn(tags ? tags : kind);
      own.emplace_back("Food");
      ingredient.Set("IngredientTags", std::move(own));
    }
    if (colour) ingredient.Set("DefaultColor", ToValue(*colour));
    // With no folder the path is, for example, "ingredients/plum.asset.json", directly in the
    // folder, which is what IsIngredient looks for.
    Add(file("") + ending, std::move(ingredient));
  }

  std::string _key, _name;
  Node _text;
  const std::set<std::string_view>& _paths;
  std::vector<FedFile> _files;
};

// The views point into the paths of the files, so the set may be used only as long as these files
// live.
std::set<std::string_view> PathsOf(const SourceFiles& files) {
  std::set<std::string_view> paths;
  for (const auto& file : files) paths.insert(file->Path());
  return paths;
}

// The pantry below lists just the ingredient files it is given, so those made here have to be fed
// before it runs.
const SourceFeed s_foods(
    [](const SourceFiles& files) {
      const std::set<std::string_view> paths = PathsOf(files);
      std::vector<FedFile> fed;
      for (const auto& file : files)
        if (file->Path().ends_with(FoodEnding))
          std::ranges::move(WrittenFood(*file, paths).Files(), std::back_inserter(fed));
      return fed;
    },
    SourceFeed::First);

// True only for files directly in the folder: "ingredients/plum.asset.json" is an ingredient,
// "ingredients/whole/plum.asset.json" is a part of one, as another slash follows the prefix.
bool IsIngredient(const SourceFile& file) {
  const std::string_view path = file.Path();
  return path.starts_with(IngredientFolder) && path.ends_with(IngredientEnding) &&
         path.find('/', IngredientFolder.size()) == path.npos;
}

// All ingredients that there are, as the game learns of them when it starts.
const SourceFeed s_pantry([](const SourceFiles& files) {
  // The set sorts the names and drops duplicates, so the text written doesn't depend on the order
  // of the files.
  std::set<std::string> ingredients;
  for (const auto& file : files)
    if (IsIngredient(*file)) ingredients.insert(file->Path().substr(0, file->Path().size() - IngredientEnding.size()));
  // Without ingredients no initializer is made, rather than one with an empty list.
  if (ingredients.empty()) return std::vector<FedFile>();
  const ValueMap initializer{{"type", "IngredientsServiceInitializer"},
                             {"Ingredients", ValueList(ingredients.begin(), ingredients.end())}};
  return std::vector<FedFile>{{.Path = "Initialization/game/IngredientsServiceInitializer.asset.json",
                               .File = {},
                               .Text = WriteJson(initializer, 1)}};
});

// Each food file says what it must, and its models are there.
void CheckFood(const SourceFile& file, const std::set<std::string_view>& paths, Mistakes& mistakes) {
  const std::optional<Node> text = ParseAuthored(file.Text(), file.Path(), mistakes);
  if (!text) return;
  // Only these two are required; the liquids and IngredientTags may be absent.
  for (const char* member : {"Class", "Color"})
    if (!text->Find(member)) mistakes.Add(*text, std::string("\"") + member + "\" is missing");
  for (const auto& [field, value, line] : text->Entries()) {
    if (std::ranges::find(Fields, field) == Fields.end()) {
      mistakes.Add(value, "there is no field called \"" + field + "\", only " + Joined(Fields, ", "));
    } else if (field == "Class" || field == "IngredientTags") {
      // Each wrong name is reported at its own node, so one bad tag in a list is pointed out
      // exactly.
      for (const Node& name : NamesIn(value))
        if (!IsTag(name)) mistakes.Add(name, field + ": expected the name of a tag, got " + name.Shown());
    }
  }
  const std::string key = file.Path().substr(0, file.Path().size() - FoodEnding.size());
  // Missing models are gathered first, so a food without any model gives one mistake and not four.
  std::string missing;
  for (const char* model : {".glb", "_cooked.glb", "_slice.glb", "_slice_cooked.glb"})
    if (!paths.contains(key + model)) missing += (missing.empty() ? "" : ", ") + key + model;
  if (!missing.empty())
    mistakes.Add(*text, "there is no " + missing + ": a function under @food in art/props makes all four of them");
}

bool IsWholeFood(const Node& components) {
  const Node* bearer = components.Find("SceneObjectTags");
  const Node* tags = bearer ? bearer->Find("Tags") : nullptr;
  return tags && std::ranges::any_of(tags->Items(),
                                     [](const Node& tag) { return tag.Text() == Tag(PropTags::WholeFood).Value(); });
}

// Goes over the files twice: the first pass checks the foods and collects the IDs of all
// ingredients, the second looks up the IDs that templates use. One pass would report an ingredient
// that merely comes later in the list.
const SourceCheck s_foodsCheck([](const SourceFiles& files, Mistakes& mistakes) {
  const std::set<std::string_view> paths = PathsOf(files);
  std::map<std::string, std::string> ingredients;  // by ID: who said it first
  for (const auto& file : files) {
    if (file->Path().ends_with(FoodEnding)) CheckFood(*file, paths, mistakes);
    const std::optional<Node> ingredient = IsIngredient(*file) ? file->Authored() : std::nullopt;
    const Node* id = ingredient ? ingredient->Find("ID") : nullptr;
    if (!id) continue;
    // try_emplace leaves an existing entry alone, so the mistake is put at the later file and
    // names the one that had the ID first.
    const auto [first, isNew] = ingredients.try_emplace(std::string(id->Text()), file->Path());
    if (!isNew)
      mistakes.Add(*id, first->second + " has the ID \"" + first->first + "\" already; give this one another");
  }
  // With no ingredients at all, the templates go unchecked.
  if (ingredients.empty()) return;
  for (const auto& file : files) {
    if (!file->Path().starts_with("props/") || !file->Path().ends_with(FoodContent)) continue;
    const std::optional<Node> thing = file->Authored();
    const Node* components = thing ? thing->Find("components") : nullptr;
    const Node* provider = components ? components->Find("IngredientProvider") : nullptr;
    const Node* id = provider ? provider->Find("ID") : nullptr;
    // An unknown ID is a mistake for whatever template has it, while a provider without an ID is
    // one only for a whole food. A template with no provider passes.
    if (id && !ingredients.contains(std::string(id->Text()))) {
      mistakes.Add(*id,
                   "there is no ingredient " + id->Shown() + ": write one, ingredients/NAME.asset.json, with this ID");
    } else if (provider && !id && IsWholeFood(*components)) {
      mistakes.Add(
          *components,
          "it is a whole food of no ingredient, and no pot would take it: add \"IngredientProvider\": { \"ID\": ... }");
    }
  }
});

// The file itself stays behind.
const SourceKind s_foodFiles({.Suffix = FoodEnding.data(), .Types = {}});
}  // namespace
