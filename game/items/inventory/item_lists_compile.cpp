// Lists of items, in the order in which trays show them: assets/Items/NAME.items.json. Of all of them the build makes
// the configurations "ItemDefinitions", "ItemPacks" and "Custom_PropItemData" with its like.
//
//   {
//     "Pack": "Props",                              // what a child gets together
//     "Record": "PropItemData",                     // what its items have besides their place
//     "Collections": {
//       "PropsKitchen": [
//         "props/mug/mug",                          // the item "Mug": this template, with the picture beside it
//         { "Asset": "props/pans/pot", "UnlockOrder": 1 },
//         { "ID": "Paint001", "AssetGuid": "asset:Template:props/brush", "Color": "#FFC46B" }
//       ]
//     },
//     // A collection "" has kinds that lie in none: nobody gets them.
//     "Shared": { "PropsKitchen": { "Source": "House" } },   // stands in each line of that collection
//     "OnlyMade": ["props/*/*_cooked"]              // these come of play, so no tray need have them
//   }
#include <fnmatch.h>

#include <algorithm>
#include <map>
#include <set>

#include "authored/node_text.h"
#include "data/json.h"
#include "game/items/inventory/item_lists.h"

namespace {
constexpr std::string_view ListEnding = ".items.json", TemplateEnding = ".template.json",
                           ContentEnding = ".content.template.json";

// The map is made at the first call. ItemRecords objects in other source files register while
// statics are still being set up, in no fixed order, so a plain global might not exist yet.
std::map<std::string, ItemRecords::Maker>& Makers() {
  static std::map<std::string, ItemRecords::Maker> s_makers;
  return s_makers;
}

// A missing key and an empty text look the same to the callers, which test with empty().
std::string TextAt(const Node& node, std::string_view key) {
  const Node* found = node.Find(key);
  return found ? std::string(found->Text()) : std::string();
}

// A line with all that its collection shares. A text alone is its asset.
Node WholeEntry(const Node& line, const Node* shared) {
  // Begins with a copy of the shared members and sets the line's own after them, so the line has
  // the last word where both name the same key.
  Node whole = shared ? *shared : Node(Node::Map());
  // Mistakes are told at the entry, so it must point to its own line and not to the shared block.
  whole.SetPlace(line);
  if (!line.Text().empty()) whole.Set("Asset", line, line.Line());
  for (const Node::Entry& member : line.Entries()) whole.Set(member.Key, member.Value, member.Line);
  return whole;
}
}  // namespace

std::string NameOfItem(std::string_view asset) {
  std::string name;
  bool isFirst = true;
  // Without a slash rfind gives npos, and npos + 1 is 0, so the whole text is the name.
  for (const char letter : asset.substr(asset.rfind('/') + 1)) {
    // An underscore is left out and makes the next letter a capital: "pot_lid_2" becomes
    // "PotLid2", the digit staying as it is.
    if (letter != '_') name += isFirst ? char(std::toupper(letter)) : letter;
    isFirst = letter == '_';
  }
  return name;
}

// The object itself keeps nothing; making it enters the function under its record's name, and a
// later one for the same record takes its place.
ItemRecords::ItemRecords(const char* record, Maker make) { Makers()[record] = make; }

ItemRecords::Maker ItemRecords::Of(const std::string& record) {
  // Looks with find, because [] would enter an empty maker for each record asked about.
  const auto found = Makers().find(record);
  return found == Makers().end() ? nullptr : found->second;
}

// Gives one list for each file that has "Collections", with the items in the order of their lines.
// The numbering of the trays rests on that order.
std::vector<ItemList> ReadItemLists(const SourceFiles& files, Mistakes& mistakes) {
  std::vector<ItemList> lists;
  for (const auto& file : files) {
    if (!file->Path().ends_with(ListEnding)) continue;
    const std::optional<Node> text = ParseAuthored(file->Text(), file->Path(), mistakes);
    const Node* collections = text ? text->Find("Collections") : nullptr;
    if (!collections) continue;
    ItemList& list = lists.emplace_back(ItemList{TextAt(*text, "Pack"), TextAt(*text, "Record"), {}, {}});
    if (const Node* made = text->Find("OnlyMade"))
      for (const Node& pattern : made->Items()) list.OnlyMade.emplace_back(pattern.Text());
    const Node* shared = text->Find("Shared");
    for (const Node::Entry& collection : collections->Entries())
      for (const Node& line : collection.Value.Items()) {
        Node entry = WholeEntry(line, shared ? shared->Find(collection.Key) : nullptr);
        // Both texts are copies, taken before the entry is moved into the list. An ID in the line
        // goes before the name made from the asset.
        const std::string asset = TextAt(entry, "Asset"), id = TextAt(entry, "ID");
        list.Items.push_back({id.empty() ? NameOfItem(asset) : id, collection.Key, asset, std::move(entry)});
      }
  }
  return lists;
}

namespace {
FedFile Configuration(const std::string& key, const char* member, Value content) {
  return {.Path = "Configs/" + key + ".json", .File = {}, .Text = WriteJson(ValueMap{{member, std::move(content)}}, 1)};
}

const SourceFeed s_itemConfigurations([](const SourceFiles& files) {
  const auto has = [&](const std::string& path) { return SourceAt(files, path) != nullptr; };
  std::map<std::string, ValueMap> packs, records;
  // [] enters an empty map for each name, so these configurations are written even if no list has
  // items for them.
  for (const char* record :
       {"AppearanceItemData", "CharacterItemData", "PaintItemData", "PropItemData", "StageEditTextureItemData"})
    records[record];
  ValueMap definitions;
  // Counts on through all lists: if the first has 3 items, the second begins at 4. A new line
  // therefore moves all items behind it, and RewardsInitializer::ValidateCollection replaces those
  // whose number differs from the child's.
  int64_t order = 0;
  // Dropped here, since s_itemLists reads the same lists again and reports their mistakes.
  Mistakes toldLater;
  const std::vector<ItemList> lists = ReadItemLists(files, toldLater);
  if (lists.empty()) return std::vector<FedFile>();
  for (const ItemList& list : lists)
    for (const ListedItem& item : list.Items) {
      ValueMap place{{"TrayOrder", ++order}}, record;
      // An item of the collection "" gets no CollectionID, and RewardsInitializer::Grant stops at
      // a place without one.
      if (!item.CollectionID.empty()) place.Set("CollectionID", item.CollectionID);
      const ItemRecords::Maker make = ItemRecords::Of(list.Record);
      if (make) {
        record = make(item, lists, files);
      } else if (has(item.Asset + std::string(TemplateEnding)) || has(item.Asset + std::string(ContentEnding))) {
        record.Set("AssetGuid", "asset:Template:" + item.Asset);
      }
      // The picture beside the asset fills in where a maker has set no icon. For templates an
      // "IconGuid" in the line is set later, in the loop below.
      if (has(item.Asset + ".png") && !record.Find("IconGuid")) record.Set("IconGuid", "asset:Sprite:" + item.Asset);
      if (has(item.Asset + "_rim.png")) record.Set("OutlineGuid", "asset:Texture:" + item.Asset + "_rim");
      for (const Node::Entry& member : item.Entry.Entries()) {
        // The ID is already the key of the rows, and the asset has been turned into references
        // above.
        if (member.Key == "ID" || member.Key == "Asset") continue;
        const bool isPlace = member.Key == "UnlockOrder" || member.Key == "Source";
        // Place members go to the definition and the others to the record, unless a maker has
        // already been given the whole entry. For the pot with "UnlockOrder": 1, the 1 goes to
        // "ItemDefinitions" and the record gets nothing from the line.
        if (isPlace || !make) (isPlace ? place : record).Set(member.Key, ToValue(member.Value));
      }
      definitions.Set(item.ID, std::move(place));
      records[list.Record].Set(item.ID, std::move(record));
      // Lists with the same "Pack" fill one pack together, with one of each item.
      packs[list.Pack].Set(item.ID, int64_t(1));
    }
  ValueList allPacks;
  for (const auto& [id, items] : packs) allPacks.push_back(ValueMap{{"ID", id}, {"Items", items}});
  std::vector<FedFile> configurations{Configuration("ItemDefinitions", "Parameters", std::move(definitions)),
                                      Configuration("ItemPacks", "Packs", std::move(allPacks))};
  for (auto& [name, items] : records)
    configurations.push_back(Configuration("Custom_" + name, "CustomData", std::move(items)));
  return configurations;
});

// Each item once, with a template that is there; and whatever a child can carry is in a tray.
const SourceCheck s_itemLists([](const SourceFiles& files, Mistakes& mistakes) {
  std::set<std::string> ids, assets, templates, pictures, made;
  for (const auto& file : files) {
    if (const size_t end = file->Path().rfind(TemplateEnding); end != std::string::npos)
      templates.insert(file->Path().substr(0, end));
    if (file->Path().ends_with(".png")) pictures.insert(file->Path().substr(0, file->Path().size() - 4));
  }
  for (const ItemList& list : ReadItemLists(files, mistakes)) {
    made.insert(list.OnlyMade.begin(), list.OnlyMade.end());
    for (const ListedItem& item : list.Items) {
      // IDs are the keys in the configurations, so two items with the same one would share a row,
      // even from different lists.
      if (!ids.insert(item.ID).second) mistakes.Add(item.Entry, '"' + item.ID + "\" is in these lists twice");
      // Lists whose record has a maker are left out, as their assets need not be templates.
      if (!item.Asset.empty() && !templates.contains(item.Asset) && !ItemRecords::Of(list.Record))
        mistakes.Add(item.Entry, "there is no template \"" + item.Asset + "\": it needs " + item.Asset +
                                     std::string(ContentEnding) + ", or a food " + item.Asset + ".food.json");
      // Asked only of assets under props/; an "IconGuid" in the line will do instead of the
      // picture.
      if (!item.Asset.empty() && item.Asset.starts_with("props/") && !pictures.contains(item.Asset) &&
          !item.Entry.Find("IconGuid"))
        mistakes.Add(item.Entry,
                     "there is no picture \"" + item.Asset +
                         ".png\" for its tile, and children can't read its name: art/make draws it with the model");
      assets.insert(item.Asset);
    }
  }
  // Without any items there is nothing to compare with, and each prop that can be carried would
  // bring a warning.
  if (ids.empty()) return;
  const auto isOnlyMade = [&](const std::string& asset) {
    return std::ranges::any_of(made, [&](const auto& pattern) { return !fnmatch(pattern.c_str(), asset.c_str(), 0); });
  };
  // Needs the assets and patterns of all lists, so it comes after the loop above. The path is
  // tested first, and only what passes is parsed.
  for (const auto& file : files) {
    const std::string& path = file->Path();
    if (!path.starts_with("props/") || !path.ends_with(ContentEnding)) continue;
    const std::optional<Node> content = file->Authored();
    const Node* components = content ? content->Find("components") : nullptr;
    const std::string asset = path.substr(0, path.size() - ContentEnding.size());
    if (components && components->Find("DollhouseDragAndDroppable") && !assets.contains(asset) && !isOnlyMade(asset))
      mistakes.Warn(*components, "a child can carry it, but no tray has it: add \"" + asset + "\" to Items/");
  }
});

// The lists themselves stay behind.
const SourceKind s_lists({.Suffix = ListEnding.data(), .Types = {}});
}  // namespace
