/*
 * Registers OrderedItem<> under the type name and module given here, and lists it among the saved
 * types.
 */
#include "game/items/inventory/item.h"

#include "game/serialization/type_names.h"
#include "object/type.h"

TYPE(OrderedItem<>,
     "Vantor.VIX.Inventory.OrderedItem`1[[Vantor.VIX.Inventory.OrderedItemData, Vantor.VIX.Inventory]]") {
  type.Module("Vantor.VIX.Inventory", "0.0.0.0");
}

static const SavedTypes s_savedItems{&typeid(OrderedItem<>)};
