#pragma once
// Parts that answer to tags, for data to place.
#include "game/scene/tags/tag_comparison.h"
#include "object/event.h"
#include "scene/component.h"

// A game event: a component was registered under a tag, or no longer is.
struct ComponentTagGameEvent {
  enum EventType { Added, Removed } Type;
  ::Tag Tag;
  Ref<::Component> Component;
};

// While switched on, another component is found under the tag.
//
//   "ComponentTag": { "Component": "HintBehaviour", "Tag": "GlobalHint" }
class ComponentTag : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<Component> _componentToSubscribe;
  Tag _tagToSubscribeTo;
};

// Chooses by tags: which end of a spoon goes into a paw, and which into a bowl.
class TaggedTransformGetter : public Component {
  DESCRIBED;

 public:
  struct TaggedTransform {
    ::TagComparison TagComparison;
    Ref<SceneObject> Transform;
  };
  // That of the first entry that fits; its own object if there is none, and for no tags.
  Ref<SceneObject> Get(std::span<const Tag> tags) const;

 private:
  std::vector<TaggedTransform> _taggedTransforms;
};

// Passes on which way a question about tags goes.
class TagComparisonBehaviour : public Component {
  DESCRIBED;

 public:
  Event<const std::string&> TagComparisonPassed, TagComparisonFailed;  // with its ID
  bool CompareTags(const std::vector<Tag>& tags);

 private:
  std::string _id;
  TagComparison _tagComparison;
};

// The same for an object, when that bears tags at all.
class TaggedSceneObjectEvent : public Component {
  DESCRIBED;

 public:
  Event<> Triggered;
  void TryTriggerEvent(Ref<SceneObject> object);

 private:
  TagComparison _tagComparison;
};
