/*
 * Keeps collections and kinds of items under upper-cased IDs, and changes collections by single
 * kinds, packs and exchanges. A collection is loaded, rebuilt or begun when it is first asked for,
 * and then stays in memory. Redeem, Revoke and Exchange come down to Add and Remove by ID, which
 * lead back to Redeem and Revoke when the ID is that of a pack; _openPacks ends that recursion.
 */
#include "game/items/inventory/inventory_service.h"

#include <algorithm>

#include "data/text.h"
#include "game/persistence/records/record_store.h"
#include "object/log.h"

namespace {
// One that cannot be read gives way to its copy. Without one it keeps the items that still can be.
std::unique_ptr<ItemCollection> LoadOrBegin(std::string_view id) {
  const std::string path = ItemCollection::GetFilePath(id);
  std::optional<Bytes> damaged;
  // At most two tries: the file, then what Replace has put in its place. Where there is no file,
  // Load gives null and the break leaves the loop without an error.
  for (const bool isCopy : {false, true}) {
    try {
      std::unique_ptr<ItemCollection> collection = ItemCollection::Load(id);
      if (collection && collection->ID() != id) throw FormatError("it is that of " + collection->ID());
      if (collection) return collection;
      break;
    } catch (const Error& error) {
      Log::Error(path + " is damaged: " + error.what());
      // Taken before Replace can change the file. Only the bytes of the first try are kept for
      // salvage.
      if (!isCopy) damaged = RecordStore::Read(path);
      if (!RecordStore::Replace(path)) break;
    }
  }
  if (!damaged) damaged = RecordStore::Remains(path);
  auto begun = std::make_unique<ItemCollection>(std::string(id));
  if (!damaged) return begun;
  begun->AddWhatIsLeftOf(std::move(*damaged));
  ItemCollection::Save(*begun);  // or the next start would find nothing
  return begun;
}

void CheckCount(int32_t count) {
  if (count < 1) throw RangeError("count");
}
}  // namespace

// Without a Loss it is satisfied. With a Loss of 3 Mugs, 2 are too few and 4 will do.
bool IsSatisfied(const ItemExchange& exchange, const ItemCollection& collection) {
  return !exchange.Loss || std::ranges::all_of(*exchange.Loss, [&](const auto& loss) {
    return collection.GetQuantity(loss.first) >= loss.second;
  });
}

InventoryService::InventoryService(std::vector<std::unique_ptr<ItemDefinition>> definitions,
                                   std::unique_ptr<InventoryConfiguration> configuration)
    : _collections([](const auto& collection) { return Upper(collection->ID()); }),
      _definitions([](const auto& definition) { return Upper(definition->ID()); }),
      _configuration(std::move(configuration)) {
  for (auto& definition : definitions) _definitions.Add(std::move(definition));
  _configuration->Load();
  // Called by hand because the subscription comes after Load; the rows just loaded would otherwise
  // not reach the kinds.
  OnItemDefinitionsUpdated();
  _configuration->ItemDefinitionsUpdated.Add(this, &InventoryService::OnItemDefinitionsUpdated);
}

// A row with an unknown ID makes no new kind, and a kind without a row keeps the parameters it
// has.
void InventoryService::OnItemDefinitionsUpdated() {
  for (const auto& definition : _definitions)
    if (const ValueMap* parameters = _configuration->GetDefinitionParameters(definition->ID()))
      definition->SetParameters(*parameters);
}

ItemCollection& InventoryService::GetCollection(std::string_view id) {
  const std::string key = Upper(id);
  // The ID is passed as it was asked for, so the first caller's spelling is the one used for the
  // file; later spellings meet at the key.
  if (!_collections.Contains(key)) _collections.Add(LoadOrBegin(id));
  return *_collections.Get(key);
}

void InventoryService::Remove(ItemCollection& collection) { _collections.RemoveKey(Upper(collection.ID())); }

Ref<ItemDefinition> InventoryService::GetDefinition(std::string_view id) const {
  const auto* found = _definitions.Find(Upper(id));
  return found ? Ref<ItemDefinition>(*found) : nullptr;
}

std::shared_ptr<IItem> InventoryService::CreateItem(std::string_view id, int32_t quantity) const {
  if (quantity < 0) throw ArgumentError("quantity");
  const Ref<ItemDefinition> definition = GetDefinition(id);
  if (!definition) return nullptr;
  std::shared_ptr<IItem> item = definition->Create();
  item->SetQuantity(quantity);
  return item;
}

void InventoryService::Redeem(ItemCollection& collection, const ItemPack& pack) {
  ForEachItem(pack, [&](std::string_view id, int32_t count) { Add(collection, id, count); });
}

void InventoryService::Revoke(ItemCollection& collection, const ItemPack& pack) {
  ForEachItem(pack, [&](std::string_view id, int32_t count) { Remove(collection, id, count); });
}

// One that holds itself is not opened again inside.
template <class F>
void InventoryService::ForEachItem(const ItemPack& pack, F call) {
  // Packs are told apart by address, which holds because GetPack points to the same record until a
  // reload.
  if (!pack.Items || std::ranges::find(_openPacks, &pack) != _openPacks.end()) return;
  _openPacks.push_back(&pack);
  for (const auto& [id, count] : *pack.Items) call(id, count);
  _openPacks.pop_back();
}

void InventoryService::Exchange(ItemCollection& collection, const ItemExchange& exchange) {
  if (exchange.Gain)
    for (const auto& [id, count] : *exchange.Gain) Add(collection, id, count);
  if (exchange.Loss)
    for (const auto& [id, count] : *exchange.Loss) Remove(collection, id, count);
}

// Packs are looked up before kinds, so a pack hides a kind of the same ID. An instanced kind gets
// one new item for each count, a stacking kind a single entry; an unknown ID changes nothing.
void InventoryService::Add(ItemCollection& collection, std::string_view id, int32_t count) {
  CheckCount(count);
  if (const ItemPack* pack = GetPack(id)) return Redeem(collection, *pack);
  const Ref<ItemDefinition> definition = GetDefinition(id);
  if (!definition) return;
  if (definition->IsInstanced()) {
    for (; count > 0; --count) collection.Add(definition->Create());
  } else if (const std::shared_ptr<IItem> known = collection.Get(id)) {
    // Set on the item itself, so this raises no ItemUpdated, and other collections that share the
    // item show the new count too.
    known->SetQuantity(known->Quantity() + count);
  } else {
    collection.Add(CreateItem(id, count));
  }
}

void InventoryService::Remove(ItemCollection& collection, std::string_view id, int32_t count) {
  CheckCount(count);
  if (const ItemPack* pack = GetPack(id)) return Revoke(collection, *pack);
  const Ref<ItemDefinition> definition = GetDefinition(id);
  // An item whose kind is no more takes the stacking branch, so its count can still be lowered.
  if (definition && definition->IsInstanced()) {
    for (const std::shared_ptr<IItem>& item : collection.GetAll(id))
      if (count > 0 && collection.Remove(*item)) --count;
  } else if (const std::shared_ptr<IItem> known = collection.Get(id)) {
    // Not stopped at zero: 1 less 2 leaves -1, and the entry stays.
    known->SetQuantity(known->Quantity() - count);
  }
}
