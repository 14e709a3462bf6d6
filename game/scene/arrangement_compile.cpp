// Who furnishes a room writes a file of its own, NAME.arrangement.json. The build lists all those of a room as its
// default saves, in ROOM.furniture.part.json, which the room's scene draws in.
#include <map>

#include "authored/node_text.h"
#include "data/json.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr std::string_view ArrangementEnding = ".arrangement.json";
constexpr const char* FirstVersion = "1.0.0";

template <class F>
void ForEachArrangement(const SourceFiles& files, Mistakes& mistakes, F&& use) {
  for (const auto& file : files) {
    if (!file->Path().ends_with(ArrangementEnding)) continue;
    const std::optional<Node> text = ParseAuthored(file->Text(), file->Path(), mistakes);
    const Node* room = text ? text->Find("Room") : nullptr;
    if (room) use(*file, std::string(room->Text()), *text);
  }
}

const SourceFeed s_furniture([](const SourceFiles& files) {
  std::map<std::string, ValueList> saves;  // by room
  Mistakes toldLater;
  ForEachArrangement(files, toldLater, [&](const SourceFile& file, const std::string& room, const Node& text) {
    const Node* addedIn = text.Find("AddedIn");
    saves[room].push_back(ValueMap{{"AssetReference", "generated/" + file.Key() + ".tar"},
                                   {"Version", addedIn ? std::string(addedIn->Text()) : FirstVersion}});
  });
  std::vector<FedFile> parts;
  for (auto& [room, all] : saves) {
    const ValueMap stage{{"Stage", ValueMap{{"DefaultSaveFiles", std::move(all)}}}};
    parts.push_back(
        {.Path = room + ".furniture.part.json", .File = {}, .Text = WriteJson(ValueMap{{"components", stage}})});
  }
  return parts;
});

// Layer and name are all that saves know of a thing: of two, a child would get one.
class NamesOfLaterThings {
 public:
  explicit NamesOfLaterThings(Mistakes& mistakes) : _mistakes(mistakes) {}

  void Add(const Node& thing, const std::string& layer, const std::string& file) {
    if (const Node* name = thing.Find("Name")) {
      const auto [other, isNew] = _files.try_emplace({layer, std::string(name->Text())}, file);
      if (!isNew && other->second != file)
        _mistakes.Add(*name, other->second + " adds a " + name->Shown() + " already: this one needs another name");
    }
    if (const Node* children = thing.Find("Children"))
      for (const Node& child : children->Items()) Add(child, layer, file);
  }

 private:
  Mistakes& _mistakes;
  std::map<std::pair<std::string, std::string>, std::string> _files;  // which one adds it, by layer and name
};

const SourceCheck s_names([](const SourceFiles& files, Mistakes& mistakes) {
  NamesOfLaterThings names(mistakes);
  ForEachArrangement(files, mistakes, [&](const SourceFile& file, const std::string& room, const Node& text) {
    const Node* things = text.Find("Objects");
    if (!text.Find("AddedIn") || !things) return;
    for (const Node& thing : things->Items()) {
      const Node* layer = thing.Find("Layer");
      names.Add(thing, room + '/' + std::string(layer ? layer->Text() : "Props"), file.Path());
    }
  });
});
}  // namespace
