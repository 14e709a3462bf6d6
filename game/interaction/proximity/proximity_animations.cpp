// ProximityZoneAnimations: a place moves when somebody comes near or leaves, by the tags of that one.
// ProximityTriggerAnimations: who comes near moves, by the tags of the place.
//
//   "ProximityZoneAnimations": { "StartReactionAnimations": "props/plants/Snap" }         // beside its ProximityZone
#include "authored/authoring.h"
#include "game/interaction/proximity/proximity_zone.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "object/type.h"

template <class Side>
class ProximityAnimations : public Component {
  DESCRIBED;

 protected:
  virtual std::vector<Tag> OtherTags(const ProximityZone& zone, const ProximityTrigger& trigger) const = 0;

  void OnEnabled() override {
    if (!_side) return;
    _side->ReactionStarted.Add(this, &ProximityAnimations::OnStarted);
    _side->ReactionEnded.Add(this, &ProximityAnimations::OnEnded);
  }
  void OnDisabled() override {
    if (!_side) return;
    _side->ReactionStarted.Remove(this, &ProximityAnimations::OnStarted);
    _side->ReactionEnded.Remove(this, &ProximityAnimations::OnEnded);
  }

  void Author(Authoring& authoring) {
    authoring.Default(_side, GetComponent<Side>());
    authoring.Default(_animatorHandler, GetComponent<AnimatorHandler>());
  }

  Ref<Side> _side;
  Ref<AnimatorHandler> _animatorHandler;
  Handle<TagAnimatorAsset> _startReactionAnimations, _endReactionAnimations;

 private:
  void OnStarted(Ref<ProximityZone> zone, Ref<ProximityTrigger> trigger) {
    Play(_startReactionAnimations, *zone, *trigger);
  }
  void OnEnded(Ref<ProximityZone> zone, Ref<ProximityTrigger> trigger) {
    Play(_endReactionAnimations, *zone, *trigger);
  }
  void Play(const Handle<TagAnimatorAsset>& animations, const ProximityZone& zone, const ProximityTrigger& trigger) {
    if (animations && _animatorHandler)
      TagAnimations::ProcessTags(*_animatorHandler, OtherTags(zone, trigger), *animations);
  }
};

class ProximityZoneAnimations : public ProximityAnimations<ProximityZone> {
  DESCRIBED;

 protected:
  std::vector<Tag> OtherTags(const ProximityZone&, const ProximityTrigger& trigger) const override {
    return trigger.Tags();
  }
};

class ProximityTriggerAnimations : public ProximityAnimations<ProximityTrigger> {
  DESCRIBED;

 protected:
  std::vector<Tag> OtherTags(const ProximityZone& zone, const ProximityTrigger&) const override {
    const auto tags = zone.Root() ? zone.Root()->GetComponent<SceneObjectTags>() : Ref<SceneObjectTags>();
    return tags ? tags->Tags() : std::vector<Tag>();
  }
};

TYPE(ProximityZoneAnimations, "Vantor.Game.Proximity.ProximityZoneAnimations") {
  type.Base<Component>();
  type.Field("ProximityZone", &ProximityZoneAnimations::_side);
  type.Field("AnimatorHandler", &ProximityZoneAnimations::_animatorHandler);
  type.Field("StartReactionAnimations", &ProximityZoneAnimations::_startReactionAnimations);
  type.Field("EndReactionAnimations", &ProximityZoneAnimations::_endReactionAnimations);
  type.Authoring(&ProximityZoneAnimations::Author);
}
TYPE(ProximityTriggerAnimations, "Vantor.Game.Proximity.ProximityTriggerAnimations") {
  type.Base<Component>();
  type.Field("ProximityTrigger", &ProximityTriggerAnimations::_side);
  type.Field("AnimatorHandler", &ProximityTriggerAnimations::_animatorHandler);
  type.Field("StartReactionAnimations", &ProximityTriggerAnimations::_startReactionAnimations);
  type.Field("EndReactionAnimations", &ProximityTriggerAnimations::_endReactionAnimations);
  type.Authoring(&ProximityTriggerAnimations::Author);
}
