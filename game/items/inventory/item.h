#pragma once
// IItem: something that a child owns: an entry of an ItemCollection. Its whole state is one record, which is saved.
//
//   std::shared_ptr<IItem> mug = inventory->CreateItem("Mug", 1);
//   if (const auto* tile = mug->TryGetData<OrderedItemData>()) PutAt(tile->TrayOrder);
//
// One item may stand in several collections at once, so they share it.
#include <compare>
#include <memory>
#include <string>

#include "game/serialization/records/vix_inventory.h"
#include "game/serialization/serializer.h"
#include "object/described.h"
#include "object/object.h"

class IItem : public Object {
 public:
  virtual ItemData& Data() = 0;
  const ItemData& Data() const { return const_cast<IItem*>(this)->Data(); }
  template <class T>
  T* TryGetData() {  // null when its record is no T
    return dynamic_cast<T*>(&Data());
  }

  std::string ID() const { return Data().ID.value_or(""); }                  // that of its definition
  std::string InstanceID() const { return Data().InstanceID.value_or(""); }  // empty for a kind whose items stack
  int32_t Quantity() const { return Data().Quantity; }
  void SetQuantity(int32_t quantity) { Data().Quantity = quantity; }

  virtual std::shared_ptr<IItem> Clone() const = 0;  // for another collection: what it is and how many, nothing else
  virtual void Read(const ISerializer& serializer,
                    ByteStream& stream) = 0;  // throws FormatError when there is no record
  virtual void Write(const ISerializer& serializer, ByteStream& stream) const = 0;
};

template <class TData>
class Item : public IItem {
 public:
  using IItem::Data;
  TData& Data() override { return _data; }

  std::shared_ptr<IItem> Clone() const override {
    auto clone = std::make_shared<Item>();
    CopyTo(*clone);
    return clone;
  }
  void Read(const ISerializer& serializer, ByteStream& stream) override {
    std::optional<TData> data = serializer.ReadObject<TData>(stream);
    if (!data) throw FormatError("An item without its record");
    _data = std::move(*data);
  }
  void Write(const ISerializer& serializer, ByteStream& stream) const override {
    serializer.WriteObject(stream, _data);
  }

 protected:
  void CopyTo(Item& clone) const {
    clone._data.ID = _data.ID;
    clone._data.InstanceID = _data.InstanceID;
    clone._data.Quantity = _data.Quantity;
  }

  TData _data;
};

// An item that has its place in a tray. In order of UnlockOrder, which says when a child gets it.
template <class TData = OrderedItemData>
class OrderedItem : public Item<TData> {
  DESCRIBED;

 public:
  std::shared_ptr<IItem> Clone() const override {
    auto clone = std::make_shared<OrderedItem>();
    this->CopyTo(*clone);
    clone->_data.UnlockOrder = this->_data.UnlockOrder;
    return clone;
  }
  friend std::weak_ordering operator<=>(const OrderedItem& a, const OrderedItem& b) {
    return a._data.UnlockOrder <=> b._data.UnlockOrder;
  }
};
