#pragma once
// ScriptableTag: a tag that lists what bears it. Assets of any kind can be found by it, which cannot bear tags
// themselves.
//
//   { "type": "ScriptableTag", "Items": ["screens/pictograms/balloon", "screens/pictograms/apple"] }
//
//   for (const Handle<Texture>& picture : tag->GetElements<Texture>()) ...
#include <string>
#include <vector>

#include "game/core/values/collection_assets.h"
#include "object/described.h"

class ScriptableTag : public SetAsset<Handle<Asset>> {
  DESCRIBED;

 public:
  // Those made by name, until the game ends.
  static std::vector<Handle<ScriptableTag>> All();
  static Handle<ScriptableTag> GetOrCreate(const std::string& name);

  // Those of one class or interface, in the order of adding.
  template <class T>
  std::vector<Handle<T>> GetElements() const {
    return GetElements<T>([](const T&) { return true; });
  }
  template <class T, class Condition>
  std::vector<Handle<T>> GetElements(Condition accepts) const {
    std::vector<Handle<T>> elements;
    for (const Handle<Asset>& item : Items())
      if (Handle<T> element = item.As<T>(); element && accepts(*element)) elements.push_back(std::move(element));
    return elements;
  }
};
