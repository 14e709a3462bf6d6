// The cook book: assets/Recipes/*.recipes.csv, read in the order of their names. Each is a grid: what lies there and
// what comes to it make what stands where their lines cross.
//
//   ,        Knife,       Oven             # a comment begins like this
//   Apple,   AppleSliced, AppleCooked      # columns and lines count in the order of the alphabet
//   Cheese,  NA,          CheeseCooked     # NA, or nothing: they make nothing together
//
// Of two recipes that fit, the first one counts: pairs that are named stand in the first file, those of whole classes
// behind them. What a recipe makes is the one thing whose file bears that tag. Several things come of it when there is
// a NAME.template.json with the tag and a ProxyPayload: then that is taken. From all this the build makes the
// configuration "Alchemy", and "Recipes/AlchemyAssetMap". The former also lies in build/generated/Alchemy.json, for
// whoever lets a server change a recipe.
#include <algorithm>
#include <map>
#include <set>

#include "authored/node_text.h"
#include "data/json.h"
#include "data/text.h"
#include "game/alchemy/recipes/combination.h"
#include "game/alchemy/recipes/configuration_surrogate.h"
#include "game/core/values/texts.h"
#include "game/scene/tags/prop_tags.h"
#include "tools/asset_compiler/source_export.h"

namespace {
constexpr std::string_view BookEnding = ".recipes.csv", ThingEnding = ".template.json",
                           ThingContentEnding = ".content.template.json", FoodFileEnding = ".food.json";

struct BookRow {
  std::vector<std::string> Input;
  std::string Output;
  std::string_view File;
  int Line = 0;
};

struct BookCell {
  std::string Word;  // empty: nothing
  int Line = 0;
};
using BookGrid = std::vector<std::vector<BookCell>>;

// Only its letters and digits.
std::string WordOf(std::string_view field) {
  std::string word;
  std::ranges::copy_if(field, std::back_inserter(word), [](unsigned char letter) { return std::isalnum(letter); });
  return Compare(word, "NA", TextOrder::IgnoreCase) == 0 ? std::string() : word;
}

BookGrid ReadBookGrid(std::string_view text) {
  BookGrid grid;
  int number = 0;
  while (!text.empty()) {
    std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    ++number;
    line = line.substr(0, line.find('#'));
    if (line.find_first_not_of(" \t\r") == std::string_view::npos) continue;
    auto& cells = grid.emplace_back();
    for (bool isLast = false; !isLast;) {
      const size_t end = line.find(',');
      cells.push_back({WordOf(line.substr(0, end)), number});
      isLast = end == std::string_view::npos;
      if (!isLast) line.remove_prefix(end + 1);
    }
  }
  return grid;
}

std::vector<BookRow> ReadCookBook(const SourceFiles& files) {
  std::map<std::string_view, std::string_view> books;
  for (const auto& file : files)
    if (file->Path().ends_with(BookEnding)) books[file->Path()] = file->Text();
  const auto byWord = [](const BookRow& a, const BookRow& b) {
    for (const size_t input : {0, 1})
      if (const int order = Compare(a.Input[input], b.Input[input], TextOrder::IgnoreCase)) return order < 0;
    return false;
  };
  std::vector<BookRow> all;
  for (const auto& [path, text] : books) {
    const BookGrid grid = ReadBookGrid(text);
    std::vector<BookRow> rows;
    for (size_t y = 1; y < grid.size(); ++y)
      for (size_t x = 1; x < grid[y].size(); ++x) {
        const std::string other = x < grid[0].size() ? grid[0][x].Word : std::string();
        if (!grid[y][x].Word.empty())
          rows.push_back({{grid[y][0].Word, other}, grid[y][x].Word, path, grid[y][x].Line});
      }
    std::ranges::stable_sort(rows, byWord);
    all.insert(all.end(), rows.begin(), rows.end());
  }
  return all;
}

// By each tag that their own files name: the templates that recipes put into the room, payloads first.
std::map<std::string, std::vector<std::string>> ThingsByTag(const SourceFiles& files) {
  std::map<std::string, std::vector<std::string>> payloads, things;
  Mistakes toldWhenCompiled;
  for (const auto& file : files) {
    const std::string& path = file->Path();
    if (!path.starts_with("props/") || !path.ends_with(ThingEnding)) continue;
    const std::optional<Node> text = ParseAuthored(file->Text(), path, toldWhenCompiled);
    const Node* components = text ? text->Find("components") : nullptr;
    const Node* bearer = components ? components->Find("SceneObjectTags") : nullptr;
    const Node* tags = bearer ? bearer->Find("Tags+") : nullptr;
    if (bearer && !tags) tags = bearer->Find("Tags");
    if (!tags) continue;
    const bool isThing = path.ends_with(ThingContentEnding);
    const std::string key = path.substr(0, path.size() - (isThing ? ThingContentEnding : ThingEnding).size());
    for (const Node& tag : tags->Items()) (isThing ? things : payloads)[std::string(tag.Text())].push_back(key);
  }
  payloads.merge(things);
  return payloads;
}

Vantor::Alchemy::ConfigurationSurrogate SurrogateOf(const std::vector<BookRow>& rows) {
  Vantor::Alchemy::ConfigurationSurrogate book;
  for (const BookRow& row : rows) book.Combinations.push_back({row.Input, {row.Output}});
  return book;
}

const SourceFeed s_cookBook([](const SourceFiles& files) {
  const std::vector<BookRow> rows = ReadCookBook(files);
  if (rows.empty()) return std::vector<FedFile>();
  const auto things = ThingsByTag(files);
  ValueList entries;
  std::set<std::string> results;
  for (const BookRow& row : rows) {
    const auto thing = things.find(row.Output);
    if (thing != things.end() && results.insert(row.Output).second)
      entries.push_back(ValueList{row.Output, thing->second.front()});
  }
  return std::vector<FedFile>{{.Path = "Configs/Alchemy.json", .File = {}, .Text = SurrogateOf(rows).ToJson()},
                              {.Path = "Recipes/AlchemyAssetMap.asset.json",
                               .File = {},
                               .Text = WriteJson(ValueMap{{"type", "AlchemyAssetMapAsset"}, {"Entries", entries}}, 1)}};
});

// ---- What a book may not say ----

struct TaggedThing {
  std::string Path;
  int Line = 0;
  std::vector<Tag> Tags;
};

class CookBookCheck {
 public:
  CookBookCheck(const SourceFiles& files, Mistakes& mistakes) : _mistakes(mistakes) {
    std::vector<BookRow> rows = ReadCookBook(files);
    for (const std::string& name : SurrogateOf(rows).GetUniqueTagNames())
      if (!Tag::TryGetValue(name)) _noTags.insert(name);
    for (BookRow& row : rows) AddRow(row);
    for (const auto& [file, unknown] : _unknown)
      _mistakes.Add(file, unknown.Line,
                    "there is no tag \"" + unknown.Words +
                        "\": a food has its own by props/KIND/NAME.food.json, others stand in game/scene/tags");
    if (_rows.empty()) return;
    for (const auto& file : files)
      if (file->Path().ends_with(FoodFileEnding))
        _foods.push_back(file->Path().substr(0, file->Path().size() - FoodFileEnding.size()));
    for (const auto& file : files) AddIngredient(*file);
    for (const auto& file : files) AddThing(*file);
    _results = ThingsByTag(files);
  }

  void Run() {
    for (size_t i = 0; i < _rows.size(); ++i) Check(i);
    for (const TaggedThing& thing : _things)
      for (const auto& [promise, tool] : {std::pair(PropTags::Cuttable, PropTags::Knife),
                                          {PropTags::Cookable, PropTags::Oven},
                                          {PropTags::PanCookable, PropTags::Stovetop},
                                          {PropTags::NotVegan, PropTags::Vegan}})
        CheckPromise(thing, promise, tool);
    for (const TaggedThing& thing : _things)  // what a food becomes can be cut, too
      if (std::ranges::any_of(
              _foods, [&](const auto& key) { return thing.Path == key + "_cooked" + std::string(ThingContentEnding); }))
        CheckPromise(thing, PropTags::Cooked, PropTags::Knife);
    for (const auto& [path, broken] : _brokenPromises)
      _mistakes.Add(path, broken.Line,
                    "it is " + broken.Words +
                        ", but no recipe says what it becomes: it needs rows in Recipes/, as its neighbours have");
  }

 private:
  struct Row {
    BookRow Written;
    Combination Recipe;
  };
  struct ToldTogether {  // where the first of them stands
    std::string Words;
    int Line = 0;
    void Add(const std::string& word, int line) {
      if (Words.empty()) Line = line;
      if ((", " + Words + ',').find(", " + word + ',') == Words.npos) Words += (Words.empty() ? "" : ", ") + word;
    }
  };

  void AddRow(BookRow& row) {
    std::vector<Tag> input, output;
    const auto read = [&](const std::string& word, std::vector<Tag>& tags) {
      if (_noTags.contains(word)) {
        _unknown[std::string(row.File)].Add(word, row.Line);
      } else {
        tags.push_back(*Tag::TryGetValue(word));
      }
    };
    if (row.Input[0].empty() || row.Input[1].empty())
      return _mistakes.Add(row.File, row.Line, row.Output + " would be made of one thing alone");
    for (const std::string& word : row.Input) read(word, input);
    read(row.Output, output);
    if (input.size() == 2 && output.size() == 1) _rows.push_back({std::move(row), {input, output}});
  }

  void AddIngredient(SourceFile& file) {
    if (!file.Path().starts_with("ingredients/") || !file.Path().ends_with(AssetEnding)) return;
    const std::optional<Node> ingredient = file.Authored();
    const Node *id = ingredient ? ingredient->Find("ID") : nullptr,
               *tags = ingredient ? ingredient->Find("IngredientTags") : nullptr;
    if (!id || !tags) return;
    for (const Node& tag : tags->Items())
      if (tag.Text() == Tag(PropTags::NotVegan).Value()) _notVegan.emplace(id->Text());
  }

  void AddThing(SourceFile& file) {
    if (!file.Path().starts_with("props/") || !file.Path().ends_with(ThingContentEnding)) return;
    const std::optional<Node> content = file.Authored();
    const Node* components = content ? content->Find("components") : nullptr;
    const Node* bearer = components ? components->Find("SceneObjectTags") : nullptr;
    const Node* names = bearer && components->Find("CombinableBehaviour") ? bearer->Find("Tags") : nullptr;
    if (!names) return;
    TaggedThing& thing = _things.emplace_back(TaggedThing{file.Path(), names->Line(), {}});
    for (const Node& name : names->Items())
      if (const auto tag = Tag::TryGetValue(name.Text())) thing.Tags.push_back(*tag);
    // Food is what its ingredient is.
    const Node* provider = components->Find("IngredientProvider");
    const Node* ingredient = provider ? provider->Find("ID") : nullptr;
    if (ingredient && _notVegan.contains(ingredient->Text())) thing.Tags.push_back(PropTags::NotVegan);
  }

  const Row* Find(const std::vector<Tag>& tags) const {
    const auto found = std::ranges::find_if(_rows, [&](const Row& row) { return row.Recipe.ContainsInput(tags); });
    return found == _rows.end() ? nullptr : &*found;
  }

  void Check(size_t index) {
    const Row& row = _rows[index];
    const auto complain = [&](std::string text) { _mistakes.Add(row.Written.File, row.Written.Line, std::move(text)); };
    const auto results = _results.find(row.Written.Output);
    if (results == _results.end()) {
      complain("no template in props/ bears the tag " + row.Written.Output);
    } else if (results->second.size() > 1) {
      complain(results->second[0] + " and " + results->second[1] + " both bear the tag " + row.Written.Output);
    }
    for (const TaggedThing& thing : _things)
      if (row.Recipe.ContainsInput(thing.Tags))
        return complain(thing.Path + " is both " + row.Written.Input[0] + " and " + row.Written.Input[1] +
                        ", and would turn into " + row.Written.Output + " with whatever it meets");
    for (const TaggedThing& thing : _things)
      if ((*row.Recipe.Input)[1] == PropTags::Vegan && Bears(thing, (*row.Recipe.Output)[0]) &&
          Bears(thing, PropTags::NotVegan))
        return complain(thing.Path + " is NotVegan itself");
    const Row* quicker = nullptr;
    for (const TaggedThing& first : _things)
      for (const TaggedThing& second : _things) {
        if (!Bears(first, (*row.Recipe.Input)[0]) || !Bears(second, (*row.Recipe.Input)[1])) continue;
        std::vector<Tag> both = first.Tags;
        both.insert(both.end(), second.Tags.begin(), second.Tags.end());
        quicker = Find(both);
        if (quicker == &row) return;
      }
    if (quicker) complain(row.Written.Output + " is never made: " + quicker->Recipe.ToString() + " always comes first");
  }

  static bool Bears(const TaggedThing& thing, const Tag& tag) {
    return std::ranges::find(thing.Tags, tag) != thing.Tags.end();
  }

  void CheckPromise(const TaggedThing& thing, const Tag& promise, const Tag& tool) {
    if (!Bears(thing, promise)) return;
    std::vector<Tag> both = thing.Tags;
    both.push_back(tool);
    const auto keepsIt = [&](const Row& row) {
      return row.Recipe.ContainsInput(both) && std::ranges::find(*row.Recipe.Input, tool) != row.Recipe.Input->end();
    };
    if (std::ranges::any_of(_rows, keepsIt)) return;
    // All forms of a food together are one mistake.
    const auto food = std::ranges::find_if(_foods, [&](const std::string& key) {
      return thing.Path.starts_with(key) && (thing.Path[key.size()] == '.' || thing.Path[key.size()] == '_');
    });
    const std::string path = food == _foods.end() ? thing.Path : *food + std::string(FoodFileEnding);
    _brokenPromises[path].Add(promise.Value(), food == _foods.end() ? thing.Line : 1);
  }

  Mistakes& _mistakes;
  std::vector<Row> _rows;
  std::set<std::string, IgnoringCase> _noTags;
  std::vector<TaggedThing> _things;
  std::set<std::string, std::less<>> _notVegan;  // ingredients
  std::map<std::string, std::vector<std::string>> _results;
  std::vector<std::string> _foods;                                // paths of food files, without their ending
  std::map<std::string, ToldTogether> _unknown, _brokenPromises;  // tags, by file
};
const SourceCheck s_cookBookCheck([](const SourceFiles& files, Mistakes& mistakes) {
  CookBookCheck(files, mistakes).Run();
});

const SourceExport s_cookBookText([](const SourceFiles& files, const std::string& folder) {
  std::vector<Combination> recipes;
  for (const BookRow& row : ReadCookBook(files)) {
    std::vector<Tag> input;
    for (const std::string& word : row.Input) input.push_back(*Tag::TryGetValue(word));
    recipes.push_back({std::move(input), std::vector<Tag>{*Tag::TryGetValue(row.Output)}});
  }
  if (!recipes.empty()) JsonConfigurationFileWriter::WriteFile(folder + "/Alchemy.json", recipes);
});

// The book itself stays behind.
const SourceKind s_books({.Suffix = BookEnding.data(), .Types = {}});
}  // namespace
