// StageObject: what a part of the room itself is, for whoever looks for it by its tags.
//
//   "StageObject": { "IsScenery": true, "Tags": ["Scenery"] }
#include "game/scene/tags/tag.h"
#include "object/type.h"
#include "scene/component.h"

class StageObject : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    for (const Tag& tag : _tags) tag.Add(OwnObject());
  }
  void OnDisabled() override {
    for (const Tag& tag : _tags) tag.Remove(OwnObject());
  }

 private:
  bool _hasChildren = false, _isScenery = false, _isLightmapObject = false;  // kept for tools
  std::vector<Tag> _tags;
};

TYPE(StageObject, "Vantor.Theatre.StageObject") {
  type.Base<Component>();
  type.Field("HasChildren", &StageObject::_hasChildren);
  type.Field("IsScenery", &StageObject::_isScenery);
  type.Field("IsLightmapObject", &StageObject::_isLightmapObject);
  type.Field("Tags", &StageObject::_tags);
}
