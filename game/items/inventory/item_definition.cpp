/*
 * Fills the data of new items and reads a kind's place in the trays from its row.
 */
#include "game/items/inventory/item_definition.h"

#include "game/serialization/json/typed_reads.h"

void ItemDefinition::Fill(ItemData& data) const {
  data.ID = _id;
  data.Quantity = 1;
  // A new instance ID gives the item a key of its own, so ItemCollection::Add makes a separate
  // entry instead of counting it.
  if (_isInstanced) data.InstanceID = Guid::Make().Text();
}

void TrayPlace::Read(const ValueMap& parameters) {
  if (std::string id; TryGetValue(parameters, "CollectionID", id)) CollectionID = id;
  if (std::string source; TryGetValue(parameters, "Source", source)) Source = source;
  UnlockOrder = GetValue(parameters, "UnlockOrder", UnlockOrder);
  TrayOrder = GetValue(parameters, "TrayOrder", TrayOrder);
}
