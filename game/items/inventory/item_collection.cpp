/*
 * Holds items in memory, tells listeners about single changes, and turns the whole list into bytes
 * and back. Add and Remove look for an entry with Find, by its exact key, while the lookups by
 * text ignore the letters' case. Both ask CheckWritable before they touch the list. The bytes are
 * the collection's ID, then a class name and a record for each item until they end. Read builds a
 * collection from them through Add, and Load and Save carry them from and to the RecordStore.
 */
#include "game/items/inventory/item_collection.h"

#include <algorithm>

#include "data/files.h"
#include "data/message_pack.h"
#include "data/text.h"
#include "game/persistence/records/record_store.h"
#include "game/serialization/type_names.h"
#include "object/type_info.h"

static bool IsSameID(std::string_view a, std::string_view b) { return Compare(a, b, TextOrder::IgnoreCase) == 0; }

// The key is the ID with the instance ID behind it, letter for letter. Items without an instance
// ID thus share one entry for each kind, and those with one of their own stand apart.
ItemCollection::Items::const_iterator ItemCollection::Find(const IItem& item) const {
  return std::ranges::find_if(_items, [key = item.ID() + item.InstanceID()](const ItemPtr& entry) {
    return entry->ID() + entry->InstanceID() == key;
  });
}

void ItemCollection::CheckWritable() const {
  if (_isReadOnly) throw NotSupportedError("The collection " + _id + " is read-only");
}

// Compares addresses, so a clone with the same key does not count.
bool ItemCollection::Contains(const IItem& item) const {
  return std::ranges::any_of(_items, [&](const ItemPtr& entry) { return entry.get() == &item; });
}

ItemCollection::ItemPtr ItemCollection::Get(std::string_view id) const {
  return GetWhere([&](const IItem& item) { return IsSameID(item.ID(), id); });
}

ItemCollection::ItemPtr ItemCollection::Get(std::string_view id, std::string_view instanceID) const {
  return GetWhere(
      [&](const IItem& item) { return IsSameID(item.ID(), id) && IsSameID(item.InstanceID(), instanceID); });
}

std::vector<ItemCollection::ItemPtr> ItemCollection::GetAll(std::string_view id) const {
  return GetAllWhere([&](const IItem& item) { return IsSameID(item.ID(), id); });
}

std::vector<ItemCollection::ItemPtr> ItemCollection::GetNewItems() const {
  return GetAllWhere([](const IItem& item) { return item.Data().IsNew; });
}

// Adds up all entries of the kind: three instanced items with a quantity of 1 give 3, and an entry
// at 0 adds nothing.
int32_t ItemCollection::GetQuantity(std::string_view id) const {
  int32_t quantity = 0;
  for (const ItemPtr& item : GetAll(id)) quantity += item->Quantity();
  return quantity;
}

void ItemCollection::Add(ItemPtr item) {
  CheckWritable();
  if (!item) throw NullArgumentError("item");
  // A known key means one more, whatever quantity the new item bears: an entry at 2 goes to 3 even
  // if the item comes with 5.
  if (const auto known = Find(*item); known != _items.end()) {
    (*known)->SetQuantity((*known)->Quantity() + 1);
    return ItemUpdated(*this, *item);
  }
  if (Contains(*item)) return;  // its ID has changed since
  _items.push_back(item);
  ItemAdded(*this, *item);
}

bool ItemCollection::Remove(IItem& item) {
  CheckWritable();
  const auto entry = Find(item);
  // An entry at 1 goes to 0 and gives true; the next call finds it at 0 and gives false.
  if (entry == _items.end() || (*entry)->Quantity() < 1) return false;
  (*entry)->SetQuantity((*entry)->Quantity() - 1);
  ItemUpdated(*this, item);
  return true;
}

bool ItemCollection::Remove(IItem& item, bool purge) {
  // False even when one was taken, since the entry itself stays in the list.
  if (!purge) return Remove(item), false;
  CheckWritable();
  const auto entry = Find(item);
  if (entry == _items.end()) return false;
  // This pointer keeps the item alive after the erase, so that listeners still get a whole object.
  const ItemPtr removed = *entry;
  _items.erase(entry);
  ItemRemoved(*this, *removed);
  return true;
}

void ItemCollection::Clear() {
  CheckWritable();
  _items.clear();
}

void ItemCollection::Clear(std::string_view id) {
  CheckWritable();
  // A copy, because each Remove changes _items. Unlike the other Clear, this one raises
  // ItemRemoved for each entry.
  std::vector<ItemPtr> removed = GetAll(id);
  for (; !removed.empty(); removed.pop_back()) Remove(*removed.back(), true);
}

void ItemCollection::TransferTo(ItemCollection& other, IItem& item, int32_t count) {
  if (count < 0) throw RangeError("count");
  if (!Contains(item)) return;
  // The clone goes to the other collection, because the item itself either stays here with the
  // rest or leaves with its entry. Of 5 with a count of 2, 3 stay and 2 move; with a count of 9
  // all 5 move and the entry is purged.
  const ItemPtr moved = item.Clone();
  moved->SetQuantity(std::min(count, item.Quantity()));
  if (count < item.Quantity()) {
    item.SetQuantity(item.Quantity() - count);
    ItemUpdated(*this, item);
  } else {
    Remove(item, true);
  }
  const auto known = other.Find(*moved);
  // Add puts in an entry that is new there with its whole quantity. For a known one it would count
  // just one more, so the sum is made below.
  if (known == other._items.end()) return other.Add(moved);
  (*known)->SetQuantity((*known)->Quantity() + moved->Quantity());
  other.ItemUpdated(other, **known);
}

// IDs come from servers.
std::string ItemCollection::GetFilePath(std::string_view id) {
  if (id.find('/') != id.npos) throw ArgumentError("id", "No name of a file: " + std::string(id));
  return Files::JoinInside("Inventory", std::string(id) + ".bin");
}

std::unique_ptr<ItemCollection> ItemCollection::Load(std::string_view id) {
  std::optional<Bytes> file = RecordStore::Read(GetFilePath(id));
  if (!file) return nullptr;
  ByteStream stream(std::move(*file));
  return Read(stream);
}

void ItemCollection::Save(const ItemCollection& collection) {
  // A collection without an ID has no file name, so it stays in memory.
  if (collection.ID().empty()) return;
  ByteStream stream;
  collection.Write(stream);
  RecordStore::Put(GetFilePath(collection.ID()), stream.Take());
}

void ItemCollection::Delete(std::string_view id) { RecordStore::Remove(GetFilePath(id)); }

static ItemCollection::ItemPtr ReadItem(ByteStream& stream, const ISerializer& serializer) {
  const std::optional<std::string> name = serializer.ReadObject<std::string>(stream);
  // No name means no item; both callers pass over it and go on with what follows.
  if (!name) return nullptr;
  const TypeInfo* type = TypeNames::Find(*name);
  if (!type || !type->Is<IItem>()) throw FormatError('"' + *name + "\" is no kind of item");
  ItemCollection::ItemPtr item = type->Make<IItem>();
  item->Read(serializer, stream);
  return item;
}

std::unique_ptr<ItemCollection> ItemCollection::Read(ByteStream& stream, const ISerializer& serializer) {
  const std::optional<std::string> id = serializer.ReadObject<std::string>(stream);
  if (!id) throw FormatError("A collection without an ID");
  auto collection = std::make_unique<ItemCollection>(*id);
  // The file holds no count, so the end of the stream ends the list. An error in one item gives up
  // the whole collection here, unlike in AddWhatIsLeftOf.
  while (!stream.AtEnd())
    if (ItemPtr item = ReadItem(stream, serializer)) collection->Add(std::move(item));
  return collection;
}

void ItemCollection::AddWhatIsLeftOf(Bytes damaged) {
  const MessagePackSerializer serializer;
  ByteStream stream(std::move(damaged));
  try {
    // Bytes that begin with another ID, or with none, add nothing.
    if (serializer.ReadObject<std::string>(stream) != _id) return;
    while (!stream.AtEnd()) {
      // The inner try gives up one item, the outer one the rest of the bytes; what was added
      // before stays.
      const size_t start = stream.Position();
      try {
        if (ItemPtr item = ReadItem(stream, serializer)) Add(std::move(item));
      } catch (const Error&) {
        // A failed read may stop in the middle of an item, so this goes back to its start and
        // steps over both of its values. With a start at 40 and values of 3 and 20 bytes, the next
        // item is read from 63.
        stream.Seek(start);
        PackReader in(stream.Rest());
        in.Skip();  // its class
        in.Skip();  // its record
        stream.Skip(in.Position());
      }
    }
  } catch (const Error&) {  // here it is cut off
  }
}

void ItemCollection::Write(ByteStream& stream, const ISerializer& serializer) const {
  serializer.WriteObject(stream, _id);
  for (const ItemPtr& item : _items) {
    const auto& written = *item;
    // Through the reference, typeid gives the item's real class instead of IItem; ReadItem needs
    // that name to make the same kind again.
    serializer.WriteObject(stream, TypeNames::Short(Types::Of(typeid(written))));
    item->Write(serializer, stream);
  }
}
