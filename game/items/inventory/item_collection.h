#pragma once
// ItemCollection: a named list of items: what a tray shows, the dolls, a child's designs. Each is a file of its own in
// the RecordStore, Inventory/ID.bin, which changes only when somebody says Save.
//
//   ItemCollection& designs = inventory->GetCollection("ClothingDesigner");      // always the same object in a run
//   designs.Add(design);
//   ItemCollection::Save(designs);                                               // on disk with the next commit
//
// A kind that stacks has one entry with a quantity; one at 0 stays until it is purged.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/items/inventory/item.h"
#include "object/event.h"

class ItemCollection : public Object {
 public:
  using ItemPtr = std::shared_ptr<IItem>;
  explicit ItemCollection(std::string id) : _id(std::move(id)) {}

  Event<ItemCollection&, IItem&> ItemAdded, ItemRemoved, ItemUpdated;  // the last: another quantity

  const std::string& ID() const { return _id; }
  bool IsReadOnly() const { return _isReadOnly; }
  void SetReadOnly(bool isReadOnly) { _isReadOnly = isReadOnly; }  // changes throw NotSupportedError then

  auto begin() const { return _items.begin(); }
  auto end() const { return _items.end(); }
  size_t Count() const { return _items.size(); }
  bool Contains(const IItem& item) const;  // this very one

  // By their definition's ID, whatever the letters' case.
  ItemPtr Get(std::string_view id) const;  // the first one; null: none
  ItemPtr Get(std::string_view id, std::string_view instanceID) const;
  std::vector<ItemPtr> GetAll(std::string_view id) const;
  int32_t GetQuantity(std::string_view id) const;
  std::vector<ItemPtr> GetNewItems() const;
  template <class Predicate>
  ItemPtr GetWhere(Predicate predicate) const {  // the first one; null: none
    for (const ItemPtr& item : _items)
      if (predicate(*item)) return item;
    return nullptr;
  }
  template <class Predicate>
  std::vector<ItemPtr> GetAllWhere(Predicate predicate) const {
    std::vector<ItemPtr> found;
    for (const ItemPtr& item : _items)
      if (predicate(*item)) found.push_back(item);
    return found;
  }

  void Add(ItemPtr item);                // one more of it, if its kind is there
  bool Remove(IItem& item);              // one of it; false: there is none left
  bool Remove(IItem& item, bool purge);  // with `purge` all of it; whether its entry has left
  void Clear();                          // without events
  void Clear(std::string_view id);
  void TransferTo(ItemCollection& other, IItem& item, int32_t count);

  static std::string GetFilePath(std::string_view id);  // throws ArgumentError for one that cannot be a name
  static std::unique_ptr<ItemCollection> Load(std::string_view id);  // null: no file. Throws FormatError
  static void Save(const ItemCollection& collection);
  static void Delete(std::string_view id);

  // As the file holds it.
  static std::unique_ptr<ItemCollection> Read(ByteStream& stream,
                                              const ISerializer& serializer = MessagePackSerializer());
  void Write(ByteStream& stream, const ISerializer& serializer = MessagePackSerializer()) const;
  void AddWhatIsLeftOf(Bytes damaged);  // all items of such a file that can still be read

 private:
  using Items = std::vector<ItemPtr>;
  Items::const_iterator Find(const IItem& item) const;  // the entry with its key
  void CheckWritable() const;

  std::string _id;
  Items _items;
  bool _isReadOnly = false;
};
