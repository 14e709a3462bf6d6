/*
 * Decides what a bin accepts, keeps count of what is over it and tells listeners when things come,
 * leave or are thrown away. EnterZone makes a handler for each accepted thing, ExitZone lets that
 * handler grow the thing back, and ObjectDroppedInZone takes the handler out and lets it destroy
 * the thing. Both collections go by instance id, but a handler outlasts its thing's stay until the
 * thing is whole again, so only _objectsWithinZone tells whether the bin is occupied.
 */
#include "game/interaction/bins/destruction_zone.h"

#include <algorithm>

#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/bins/destruction_handler.h"
#include "game/scene/tags/scene_object_tags.h"
#include "object/type.h"

TYPE(ObjectBehaviourInZoneFlags, "Vantor.Game.Destruction.ObjectBehaviourInZoneFlags") {
  type.Flags();
  type.Member("None", ObjectBehaviourInZoneFlags::None);
  type.Member("Immobilize", ObjectBehaviourInZoneFlags::Immobilize);
  type.Member("Shrink", ObjectBehaviourInZoneFlags::Shrink);
}
TYPE(DestructionZone, "Vantor.VIX.Destruction.DestructionZone") {
  type.Base<Component>();
  type.Field("ID", &DestructionZone::_id);
  type.Field("ValidateStackDestructibility", &DestructionZone::_validateStackDestructibility);
  type.Field("Tags", &DestructionZone::_tags);
  type.Field("TagComparisonMode", &DestructionZone::_tagComparisonMode);
  type.Field("ObjectBehaviourInZone", &DestructionZone::_objectBehaviourInZone);
  type.Field("ScaleDuration", &DestructionZone::_scaleDuration);
  type.Event("ZoneEntered", &DestructionZone::ZoneEntered);
  type.Event("ZoneExited", &DestructionZone::ZoneExited);
  type.Event("ObjectDestroyed", &DestructionZone::ObjectDestroyed);
  type.Event("ZoneActivated", &DestructionZone::ZoneActivated);
  type.Event("ZoneDeactivated", &DestructionZone::ZoneDeactivated);
}

DestructionZone::DestructionZone() = default;
DestructionZone::~DestructionZone() = default;

// The thing's own tags are compared first, an empty list if it has no SceneObjectTags. Then each
// thing in the stack on it must fit too; an empty stack passes. With stack checking on, a thing
// without an attachment is refused.
bool DestructionZone::IsDestructible(const SceneObject& object) const {
  const auto fits = [&](const std::vector<Tag>& tags) {
    return TagsComparer::AreTagsMatching(_tagComparisonMode, _tags, tags);
  };
  const auto own = object.GetComponent<SceneObjectTags>();
  if (!fits(own ? own->Tags() : std::vector<Tag>())) return false;
  if (!_validateStackDestructibility) return true;
  const auto attachment = object.GetComponent<IAttachment>();
  if (!attachment) return false;
  const std::vector<Ref<IAttachment>> stack = AttachmentsExtensions::GetChildren(*attachment, true);
  return std::all_of(stack.begin(), stack.end(),
                     [&](const Ref<IAttachment>& above) { return fits(AttachmentsExtensions::GetTags(*above)); });
}

void DestructionZone::EnterZone(SceneObject& object) {
  if (!IsDestructible(object)) return;
  _objectsWithinZone.insert(object.InstanceId());
  // The lookup makes an empty entry for an unknown id, so a null pointer here means a new thing
  // and a set one means that it was still growing back.
  std::unique_ptr<DestructionHandler>& handler = _handlers[object.InstanceId()];
  if (handler) {
    handler->ZoneReentered();
  } else {
    handler = std::make_unique<DestructionHandler>(object, *this, _scaleDuration);
    handler->HandlerElapsed.Add(this, [this](Ref<SceneObject> whole) { _handlers.erase(whole.InstanceId()); });
    handler->ZoneEntered();
  }
  ZoneEntered(this, object);
  // Counted after the insert: a tray alone gives 1 and activates the bin, a cup that follows gives
  // 2 and does not.
  if (_objectsWithinZone.size() == 1) ZoneActivated(this, object);
}

void DestructionZone::ExitZone(SceneObject& object) {
  const auto found = _handlers.find(object.InstanceId());
  // What EnterZone refused has no handler, so it leaves without any event.
  if (found == _handlers.end()) return;
  _objectsWithinZone.erase(object.InstanceId());
  // This may end the handler at once if the thing is no longer dragged, which erases the entry:
  // found must not be used below.
  found->second->ZoneExited();
  ZoneExited(this, object);
  if (_objectsWithinZone.empty()) ZoneDeactivated(this, object);
}

void DestructionZone::ObjectDroppedInZone(SceneObject& object) {
  // Taken out of the map but kept alive by the node until this method returns. A listener that
  // calls ExitZone meanwhile finds nothing to leave.
  const auto found = _handlers.extract(object.InstanceId());
  if (!found) return;
  _objectsWithinZone.erase(object.InstanceId());
  ObjectDestroyed(this, object);
  if (_objectsWithinZone.empty()) ZoneDeactivated(this, object);
  // Comes after the events, so listeners get the object before its destruction begins.
  found.mapped()->DroppedInZone();
}

void DestructionZone::OnDestroyed() {
  _handlers.clear();
  _objectsWithinZone.clear();
}
