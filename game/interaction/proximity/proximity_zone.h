#pragma once
// ProximityZone: a volume that notices who comes into it and bears the right tags: an oven opens for food.
// ProximityTrigger stands beside the collider of what is noticed.
//
//   "ProximityZone": { "Tags": ["Cookable"], "TagComparisonMode": "Or" }            // with an IntersectionTrigger
//   "wire": [{ "on": "ProximityZone.ReactionStarted", "call": "Door/Container.Open" }, ... ]
//
// Both hear when a reaction starts and ends. One that left another zone while it stands in this one is refreshed: for
// the trigger this is now the current one. Tags count at the moment of coming in.
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/scene/triggers/intersection_trigger.h"

class ProximityZone;

class ProximityTrigger : public Component {
  DESCRIBED;

 public:
  using Reaction = Event<Ref<ProximityZone>, Ref<ProximityTrigger>>;
  Reaction ReactionStarted, ReactionRefreshed, ReactionEnded;

  const std::string& ID() const { return _id; }
  Ref<SceneObject> Root() const { return _root; }  // what it belongs to
  std::vector<Tag> Tags() const { return _triggerTags ? _triggerTags->Tags() : std::vector<Tag>(); }
  Ref<ProximityZone> CurrentZone() const;  // the one entered last, of those that it stands in

 protected:
  void OnDisabled() override;

 private:
  friend class ProximityZone;
  void StartReaction(ProximityZone& zone);
  void EndReaction(ProximityZone& zone);

  std::string _id;
  Ref<SceneObject> _root;
  Ref<SceneObjectTags> _triggerTags;
  std::vector<Ref<ProximityZone>> _proximityZones;
};

class ProximityZone : public Component {
  DESCRIBED;

 public:
  ProximityTrigger::Reaction ReactionStarted, ReactionRefreshed, ReactionEnded;  // after the trigger's

  const std::string& ID() const { return _id; }
  Ref<SceneObject> Root() const { return _root; }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class ProximityTrigger;
  void OnIntersectionEntered(Ref<IntersectionTrigger> volume, Ref<SceneObject> other);
  void OnIntersectionExited(Ref<IntersectionTrigger> volume, Ref<SceneObject> other);
  void EndReaction(ProximityTrigger& trigger);
  void Author(Authoring& authoring);

  std::string _id;
  Ref<SceneObject> _root;
  Ref<IntersectionTrigger> _intersectionTrigger;
  std::vector<Tag> _tags;
  TagComparisonMode _tagComparisonMode = TagComparisonMode::Not;
  std::vector<Ref<ProximityTrigger>> _activeTriggers;
};
