#pragma once
// SceneObjectTags: what kind of thing its object is. While it is switched on, the object is found under each of its
// tags.
//
//   "SceneObjectTags": { "Tags": ["DrinkingVessel", "OneHanded"] }
//   if (const auto tags = hit->GetComponent<SceneObjectTags>(); tags && tags->Contains(PropTags::Food)) ...
//
// The tags change in play, and are saved with the object.
#include "game/scene/tags/tag.h"
#include "object/event.h"
#include "scene/component.h"

class SceneObjectTags : public Component {
  DESCRIBED;

 public:
  Event<Ref<SceneObjectTags>, const Tag&> TagAdded, TagRemoved;

  const std::vector<Tag>& Tags() const { return _tags; }
  bool Contains(const Tag& tag) const;
  void Add(const Tag& tag);     // not a second time
  void Remove(const Tag& tag);  // its first entry
  void Clear();

  // The names that saved records hold. One that this build lacks is logged and kept, so that it is saved again.
  std::vector<std::string> ToStrings() const;
  void FromStrings(const std::vector<std::string>& names);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void TellRemoved(const Tag& tag);
  std::vector<Tag> _tags;
};
