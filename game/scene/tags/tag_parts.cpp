#include "game/scene/tags/tag_parts.h"

#include "game/core/services/game_event_dispatcher.h"
#include "object/log.h"
#include "object/type.h"

void ComponentTag::OnWake() {
  if (_componentToSubscribe) return;
  Log::Error("Null serialized component", OwnObject());
  SetEnabled(false);
}

void ComponentTag::OnEnabled() {
  _tagToSubscribeTo.Add(_componentToSubscribe);
  GameEventDispatcher::DispatchEvent(
      ComponentTagGameEvent{ComponentTagGameEvent::Added, _tagToSubscribeTo, _componentToSubscribe});
}

void ComponentTag::OnDisabled() {
  if (!_componentToSubscribe) return;
  _tagToSubscribeTo.Remove(*_componentToSubscribe);
  GameEventDispatcher::DispatchEvent(
      ComponentTagGameEvent{ComponentTagGameEvent::Removed, _tagToSubscribeTo, _componentToSubscribe});
}

Ref<SceneObject> TaggedTransformGetter::Get(std::span<const Tag> tags) const {
  if (!tags.empty())
    for (const TaggedTransform& tagged : _taggedTransforms)
      if (tagged.TagComparison.AreTagsMatching(tags)) return tagged.Transform;
  return OwnObject();
}

bool TagComparisonBehaviour::CompareTags(const std::vector<Tag>& tags) {
  const bool isPassed = _tagComparison.AreTagsMatching(tags);
  (isPassed ? TagComparisonPassed : TagComparisonFailed)(_id);
  return isPassed;
}

void TaggedSceneObjectEvent::TryTriggerEvent(Ref<SceneObject> object) {
  if (object && _tagComparison.AreTagsMatching(*object)) Triggered();
}

TYPE(ComponentTag, "Vantor.Game.Tags.ComponentTag") {
  type.Base<Component>();
  type.Field("Component", &ComponentTag::_componentToSubscribe);
  type.Field("Tag", &ComponentTag::_tagToSubscribeTo);
}

TYPE(TaggedTransformGetter::TaggedTransform, "Vantor.Game.Tags.TaggedTransform") {
  type.Field("TagComparison", &TaggedTransformGetter::TaggedTransform::TagComparison);
  type.Field("Transform", &TaggedTransformGetter::TaggedTransform::Transform);
}

TYPE(TaggedTransformGetter, "Vantor.Game.Tags.TaggedTransformGetter") {
  type.Base<Component>();
  type.Field("TaggedTransforms", &TaggedTransformGetter::_taggedTransforms);
}

TYPE(TagComparisonBehaviour, "Vantor.Game.Tags.TagComparisonBehaviour") {
  type.Base<Component>();
  type.Field("Id", &TagComparisonBehaviour::_id);
  type.Field("TagComparison", &TagComparisonBehaviour::_tagComparison);
  type.Event("TagComparisonPassed", &TagComparisonBehaviour::TagComparisonPassed);
  type.Event("TagComparisonFailed", &TagComparisonBehaviour::TagComparisonFailed);
  type.Method("CompareTags", &TagComparisonBehaviour::CompareTags);
}

TYPE(TaggedSceneObjectEvent, "Vantor.Game.Tags.TaggedSceneObjectEvent") {
  type.Base<Component>();
  type.Field("TagComparison", &TaggedSceneObjectEvent::_tagComparison);
  type.Event("Triggered", &TaggedSceneObjectEvent::Triggered);
  type.Method("TryTriggerEvent", &TaggedSceneObjectEvent::TryTriggerEvent);
}
