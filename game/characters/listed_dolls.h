/*
 * Lists the items recorded as CharacterItemData, pairing each ID with the last part of its asset
 * path.
 */
#pragma once
// Whom the asset compiler makes clothes for.
#include <string>
#include <vector>

#include "game/items/inventory/item_lists.h"

struct ListedDoll {
  std::string ID, Folder;  // "Velvetine", "velvetine"
};

inline std::vector<ListedDoll> ListedDolls(const std::vector<ItemList>& lists) {
  std::vector<ListedDoll> dolls;
  // A path without a slash is taken whole, as npos + 1 is 0.
  for (const ItemList& list : lists)
    for (const ListedItem& item : list.Items)
      if (list.Record == "CharacterItemData") dolls.push_back({item.ID, item.Asset.substr(item.Asset.rfind('/') + 1)});
  return dolls;
}
