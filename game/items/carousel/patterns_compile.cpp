// Patterns for walls, floors and felt in assets/Items. "Pattern" names the endless picture; what lies in the tray and
// in the hand is its roll, the picture beside it:
//
//   { "ID": "Texture001", "Pattern": "screens/wallpapers/garden" }
#include "authored/node_text.h"
#include "game/items/inventory/item_lists.h"

namespace {
ValueMap PatternRecord(const ListedItem& item, const std::vector<ItemList>&, const SourceFiles&) {
  ValueMap record;
  for (const Node::Entry& member : item.Entry.Entries())
    if (member.Key.ends_with("Guid")) record.Set(member.Key, ToValue(member.Value));
  if (const Node* pattern = item.Entry.Find("Pattern")) {
    const std::string picture(pattern->Text());
    record.Set("TextureGuid", "asset:Texture:" + picture);
    for (const char* roll : {"DraggableTextureGuid", "IconTextureGuid"})
      record.Set(roll, "asset:Sprite:" + picture + "_roll");
  }
  return record;
}

const ItemRecords s_patterns("StageEditTextureItemData", &PatternRecord);
}  // namespace
