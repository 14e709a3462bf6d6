/*
 * Shrinks one thing while it is held over a bin, lets it grow back when it is drawn off, and hands
 * it to the destruction service when it is dropped. The zone calls the steps and owns the handler;
 * a single tween carries the size, and each new direction replaces it. A handler ends either
 * through HandlerElapsed, once the thing is whole again, or after DroppedInZone, when the zone
 * lets go of it.
 */
#include "game/interaction/bins/destruction_handler.h"

#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/touch/pointer_trigger.h"
#include "physics/collider.h"

DestructionHandler::DestructionHandler(SceneObject& object, IDestructionZone& zone, float scaleDuration)
    : _sceneObject(object),
      _zone(zone),
      _pointerTrigger(object.GetComponent<PointerTrigger>()),
      _scaleDuration(scaleDuration) {}

bool DestructionHandler::Shrinks() const {
  return _scaleDuration >= 0 && _zone && _zone->ObjectBehaviour() & ObjectBehaviourInZoneFlags::Shrink;
}

// Stops the running tween first, so that two never pull at the same scale. If the zone does not
// shrink things, or the duration is negative, an empty tween takes its place.
Tween& DestructionHandler::ScaleTo(float size, float seconds) {
  _scaleTween.Stop();
  _scaleTween = Shrinks() ? Tweens::Scale(_sceneObject, Vec3(size), seconds).With(Ease::OutExpo) : Tween();
  return _scaleTween;
}

// The way back takes as long as the way there has taken, unless nobody holds it any more.
void DestructionHandler::ZoneExited() {
  const auto droppable = _sceneObject ? _sceneObject->GetComponent<DragAndDroppable>() : nullptr;
  if (droppable && !droppable->IsDragging()) return OnReleased();
  if (_pointerTrigger) _pointerTrigger->Released.Add(this, &DestructionHandler::OnReleased);
  // The fraction is read before ScaleTo replaces the tween: 0.2 s into a shrinking of 0.5 s gives
  // 0.4, and so 0.2 s for the way back.
  ScaleTo(1, _scaleDuration * _scaleTween.Fraction()).Then({this, &DestructionHandler::OnReleased});
}

void DestructionHandler::ZoneReentered() {
  if (_pointerTrigger) _pointerTrigger->Released.Remove(this, &DestructionHandler::OnReleased);
  ScaleTo(0, _scaleDuration * _scaleTween.Fraction());
}

// The finger may have let it go while it was still growing.
void DestructionHandler::OnReleased() {
  _scaleTween.Stop();
  if (_pointerTrigger) _pointerTrigger->Released.Remove(this, &DestructionHandler::OnReleased);
  if (!_sceneObject) return;
  _sceneObject->SetLocalScale(Vec3(1));
  // The zone's listener deletes this handler during the call, so it has to stay the last statement
  // and no member may be touched after it.
  HandlerElapsed(_sceneObject);  // ends this handler
}

void DestructionHandler::DroppedInZone() {
  _scaleTween.Stop();
  if (!_sceneObject) return;
  SceneObject& object = *_sceneObject;
  object.SetLocalScale(Vec3(1));
  const auto service = CoreServices::Get<IDestructionService>();
  // Marked before the drag is cancelled, so that whatever Cancel sets off can already see that the
  // object is going.
  if (service) service->MarkObjectToBeDestroyed(object);
  if (const auto droppable = object.GetComponent<DragAndDroppable>()) droppable->Cancel();
  // Nothing can be put onto it any more.
  for (const Ref<Collider>& collider : object.GetAllBelow<Collider>(Inactive::Include))
    if (collider->OwnObject().Layer() == HouseLayers::Surfaces)
      collider->OwnObject().SetLayer(HouseLayers::IgnoredByRays);
  if (!service) return;
  if (HasTag(object, CharacterTags::Character)) {
    service->HandleDestruction(object, true, _zone);
  } else {
    service->HandleStackDestruction(object, _zone);
  }
  service->MarkObjectToBeDestroyed(object);  // whoever ends its drag still finds it, until the frame's end
}
