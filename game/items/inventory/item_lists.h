#pragma once
// assets/Items/NAME.items.json, as the asset compiler reads it; item_lists_compile.cpp explains the files.
//
// Items are templates, unless whoever declares their records says what else they are:
//
//   const ItemRecords s_garments({.Record = "AppearanceItemData", .Make = [](const ListedItem& item, ...) {...}});
#include <string>
#include <vector>

#include "authored/node.h"
#include "object/value.h"
#include "tools/asset_compiler/source_kind.h"

struct ListedItem {
  std::string ID, CollectionID, Asset;  // the last may be empty
  Node Entry;                           // its line, with what its whole collection shares
};

struct ItemList {
  std::string Pack, Record;
  std::vector<ListedItem> Items;
  std::vector<std::string> OnlyMade;  // patterns
};

// "props/toys/toy_car" is the "ToyCar".
std::string NameOfItem(std::string_view asset);

std::vector<ItemList> ReadItemLists(const SourceFiles& files, Mistakes& mistakes);

struct ItemRecords {
  using Maker = ValueMap (*)(const ListedItem& item, const std::vector<ItemList>& lists, const SourceFiles& files);
  ItemRecords(const char* record, Maker make);
  static Maker Of(const std::string& record);  // null: its items are templates
};
