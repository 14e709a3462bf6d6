#pragma once
// What comes of an entry that is pulled out of a list and let go somewhere.
//
//   SceneObject& object = SceneObject::Create("Puppet", stage);
//   object.AddComponent<DroppedItem>().LoadDropItem("fish");
//
// DroppedItem asks the ScrollItemAssetManager for the thing itself, takes its place for fingers, and lets them move,
// pinch and turn it.
#include <map>
#include <string>

#include "game/core/services/singleton.h"
#include "game/touch/touch_handler.h"
#include "object/event.h"

class AudioClip;

// Brings the templates of a folder, by the entries' ItemIDs: "PrefabPath": "UI/WidgetSample/Puppets". Put it into the
// scene; one that is made on demand has none.
class ScrollItemAssetManager : public SingletonComponent<ScrollItemAssetManager> {
  DESCRIBED;

 public:
  std::string PrefabPath;
  bool UseDefaultLoadDropItem = true;  // else whoever hears of it makes the object
  Event<const std::string&, Ref<SceneObject>&> OnLoadedDropItem;

  virtual Ref<SceneObject> LoadDropItem(const std::string& itemId);  // none: there is none
};

class DroppedItem : public Component {
  DESCRIBED;

 public:
  using Parameters = std::map<std::string, std::string>;

  ::TouchPriority TouchPriority = ::TouchPriority::High;
  Handle<AudioClip> SfxTouchBegin, SfxTouchEnd;

  const std::string& ItemId() const { return _itemId; }
  bool LoadDropItem(const std::string& itemId);  // false: there is none, and this object goes
  bool LoadDropItem(const std::string& itemId, const Parameters& parameters);

 protected:
  // For derived ones that keep more than where they are.
  virtual Parameters GetParameters() const { return {}; }
  virtual void LoadParameters(const Parameters&) {}

 private:
  void TakeOverCollider(const SceneObject& loaded);
  std::string _itemId;
};
