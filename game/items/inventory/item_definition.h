#pragma once
// ItemDefinition: a kind of item. It makes the items of its kind, and bears what all of them share.
//
//   const Ref<ItemDefinition> mug = inventory->GetDefinition("Mug");
//   if (const auto* prop = mug->GetCustomData<PropItemData>()) Load(prop->IconGuid);
//
// Most kinds are rows of the configuration "ItemDefinitions", and need no class: each row becomes a VIXItemDefinition.
// A class of its own, for items with more to remember, is found by its description and must be made without arguments.
#include <any>
#include <map>
#include <typeindex>

#include "game/items/inventory/item.h"

class ItemDefinition : public Object {
 public:
  explicit ItemDefinition(std::string id, bool isInstanced = false) : _id(std::move(id)), _isInstanced(isInstanced) {}

  const std::string& ID() const { return _id; }
  bool IsInstanced() const { return _isInstanced; }  // each item stands by itself, instead of being counted
  // Texts or their keys; most kinds have none.
  const std::string& Name() const { return _name; }
  const std::string& Description() const { return _description; }

  virtual std::shared_ptr<IItem> Create() const = 0;
  virtual void SetParameters(const ValueMap& parameters) {}  // its row of the configuration; may come again

  // One record of each class: those of the configurations "Custom_PropItemData" and so on.
  template <class T>
  void AppendCustomData(T data) {
    _customData[typeid(T)] = std::move(data);
  }
  template <class T>
  void DetachCustomData() {
    _customData.erase(typeid(T));
  }
  template <class T>
  const T* GetCustomData() const {  // null: none has been attached, or not yet
    const auto found = _customData.find(typeid(T));
    return found == _customData.end() ? nullptr : std::any_cast<T>(&found->second);
  }

 protected:
  void Fill(ItemData& data) const;
  std::string _name, _description;

 private:
  std::string _id;
  bool _isInstanced;
  std::map<std::type_index, std::any> _customData;
};

// What places a kind in a tray.
struct TrayPlace {
  std::optional<std::string> CollectionID;  // where its items belong
  int32_t UnlockOrder = 0;                  // 0 or less: a child has it from the beginning
  std::optional<std::string> Source;        // where it comes from, for reports
  int32_t TrayOrder = 0;

  void Read(const ValueMap& parameters);  // what is missing or no such value stays
};

template <class TItem = OrderedItem<>>
class VIXItemDefinition : public ItemDefinition {
 public:
  using ItemDefinition::ItemDefinition;

  const TrayPlace& Place() const { return _place; }

  std::shared_ptr<IItem> Create() const override {
    auto item = std::make_shared<TItem>();
    OrderedItemData& data = item->Data();
    Fill(data);
    data.CollectionID = _place.CollectionID;
    data.UnlockOrder = _place.UnlockOrder;
    data.Source = _place.Source;
    data.TrayOrder = _place.TrayOrder;
    return item;
  }
  void SetParameters(const ValueMap& parameters) override { _place.Read(parameters); }

 private:
  TrayPlace _place;
};
