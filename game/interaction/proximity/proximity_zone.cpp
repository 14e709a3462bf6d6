#include "game/interaction/proximity/proximity_zone.h"

#include <algorithm>

#include "authored/authoring.h"
#include "object/type.h"

Ref<ProximityZone> ProximityTrigger::CurrentZone() const {
  return _proximityZones.empty() ? Ref<ProximityZone>() : _proximityZones.back();
}

void ProximityTrigger::StartReaction(ProximityZone& zone) {
  _proximityZones.emplace_back(zone);
  ReactionStarted(zone, this);
}

void ProximityTrigger::EndReaction(ProximityZone& zone) {
  std::erase(_proximityZones, Ref<ProximityZone>(zone));
  ReactionEnded(zone, this);
  if (!OwnObject().IsActive()) return;
  for (const Ref<ProximityZone>& other : std::vector(_proximityZones)) {
    ReactionRefreshed(other, this);
    if (other) other->ReactionRefreshed(other, this);
  }
}

void ProximityTrigger::OnDisabled() {
  const std::vector<Ref<ProximityZone>> zones = _proximityZones;
  for (auto zone = zones.rbegin(); zone != zones.rend(); ++zone)
    if (*zone) (*zone)->EndReaction(*this);
  _proximityZones.clear();
}

void ProximityZone::OnEnabled() {
  if (!_intersectionTrigger) return;
  _intersectionTrigger->Entered.Add(this, &ProximityZone::OnIntersectionEntered);
  _intersectionTrigger->Exited.Add(this, &ProximityZone::OnIntersectionExited);
}

void ProximityZone::OnDisabled() {
  if (_intersectionTrigger) {
    _intersectionTrigger->Entered.Remove(this, &ProximityZone::OnIntersectionEntered);
    _intersectionTrigger->Exited.Remove(this, &ProximityZone::OnIntersectionExited);
  }
  const std::vector<Ref<ProximityTrigger>> triggers = _activeTriggers;
  for (auto trigger = triggers.rbegin(); trigger != triggers.rend(); ++trigger)
    if (*trigger) EndReaction(**trigger);
  _activeTriggers.clear();
}

void ProximityZone::OnIntersectionEntered(Ref<IntersectionTrigger>, Ref<SceneObject> other) {
  const Ref<ProximityTrigger> trigger = other ? other->GetComponent<ProximityTrigger>() : nullptr;
  if (!trigger || std::ranges::find(_activeTriggers, trigger) != _activeTriggers.end()) return;
  if (!TagsComparer::AreTagsMatching(_tagComparisonMode, _tags, trigger->Tags())) return;
  _activeTriggers.push_back(trigger);
  trigger->StartReaction(*this);
  ReactionStarted(this, trigger);
}

void ProximityZone::OnIntersectionExited(Ref<IntersectionTrigger>, Ref<SceneObject> other) {
  if (const Ref<ProximityTrigger> trigger = other ? other->GetComponent<ProximityTrigger>() : nullptr)
    EndReaction(*trigger);
}

void ProximityZone::EndReaction(ProximityTrigger& trigger) {
  if (std::erase(_activeTriggers, Ref<ProximityTrigger>(trigger)) == 0) return;
  trigger.EndReaction(*this);
  ReactionEnded(this, trigger);
}

void ProximityZone::Author(Authoring& authoring) {
  authoring.Default(_intersectionTrigger, GetComponent<IntersectionTrigger>());
  if (!_intersectionTrigger) authoring.Mistake("IntersectionTrigger", "without one nobody comes in");
}

TYPE(ProximityTrigger, "Vantor.Game.Proximity.ProximityTrigger") {
  type.Base<Component>();
  type.Field("Id", &ProximityTrigger::_id);
  type.Field("Root", &ProximityTrigger::_root);
  type.Field("TriggerTags", &ProximityTrigger::_triggerTags);
  type.Event("ReactionStarted", &ProximityTrigger::ReactionStarted);
  type.Event("ReactionRefreshed", &ProximityTrigger::ReactionRefreshed);
  type.Event("ReactionEnded", &ProximityTrigger::ReactionEnded);
}

TYPE(ProximityZone, "Vantor.Game.Proximity.ProximityZone") {
  type.Base<Component>();
  type.Field("Id", &ProximityZone::_id);
  type.Field("Root", &ProximityZone::_root);
  type.Field("IntersectionTrigger", &ProximityZone::_intersectionTrigger);
  type.Field("Tags", &ProximityZone::_tags);
  type.Field("TagComparisonMode", &ProximityZone::_tagComparisonMode);
  type.Event("ReactionStarted", &ProximityZone::ReactionStarted);
  type.Event("ReactionRefreshed", &ProximityZone::ReactionRefreshed);
  type.Event("ReactionEnded", &ProximityZone::ReactionEnded);
  type.Authoring(&ProximityZone::Author);
}
