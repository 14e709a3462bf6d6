// FingerRaycaster: a small finger misses small things by a few millimetres, and means them all the same. It stands
// beside the RoomRaycaster of a room's camera and speaks only where that finds nobody who would answer:
//
//   "RoomRaycaster": { "Layers": ["Touchable"] }, "FingerRaycaster": { "Layers": ["Touchable"] }
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/touch/pointer_trigger.h"
#include "game/ui/pointer/around_finger.h"
#include "game/ui/pointer/room_raycaster.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

class FingerRaycaster : public PhysicsRaycaster {
  DESCRIBED;

 public:
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) override;

 private:
  bool Answers(const RayHit& hit) const;
  RayHit InRoom(const Ray& ray) const { return Physics::Raycast(ray, {Layers, OnTriggers}, ReachInRoom(ray)); }
  RayHit FindAround(const Camera& camera, Vec2 finger) const;
  float _reach = 4;  // millimetres
};

TYPE(FingerRaycaster, "Vantor.VIX.DragAndDrop.FingerRaycaster") {
  type.Base<PhysicsRaycaster>();
  type.Field("Reach", &FingerRaycaster::_reach);
}

// What hears of taps but does nothing about them, does not. The key of a piano and the knob of a drinks machine answer
// before there is a tap; what hands something out answers to being pulled.
bool FingerRaycaster::Answers(const RayHit& hit) const {
  if (!hit) return false;
  const SceneObject& object = hit.Hit->OwnObject();
  if (!object.GetComponent<PointerTrigger>() && Plays<IPointerDown>(object)) return true;
  const auto trigger = hit.Hit->GetAbove<PointerTrigger>();
  if (!trigger) return false;
  const auto heard = trigger->EventMask & (PointerTriggerEventFlags::Clicked | PointerTriggerEventFlags::Pressed);
  return heard == PointerTriggerEventFlags::Pressed || !trigger->Clicked.IsEmpty() || !trigger->DragStarted.IsEmpty();
}

RayHit FingerRaycaster::FindAround(const Camera& camera, Vec2 finger) const {
  const float wall = ReachInRoom(camera.ScreenRay(finger));  // a finger on a post reaches nothing behind it
  RayHit nearest;
  for (const float reach : {_reach / 2, _reach}) {
    for (const Vec2& beside : AroundFinger(finger, reach)) {
      const RayHit hit = InRoom(camera.ScreenRay(beside));
      if (!hit || hit.Distance > wall || !hit.Hit->GetAbove<DollhouseDragAndDroppable>()) continue;
      if (!nearest || hit.Distance < nearest.Distance) nearest = hit;
    }
    if (nearest) break;
  }
  return nearest;
}

// Until the press becomes a drag: at the end of a tap the finger has to meet the same thing.
void FingerRaycaster::Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) {
  const Ref<Camera> camera = EventCamera();
  if (event->Dragging || !camera || !camera->PixelRect().Contains(event->Position)) return;
  if (Answers(InRoom(camera->ScreenRay(event->Position)))) return;
  const RayHit found = FindAround(*camera, event->Position);
  if (!found) return;
  PointerHit& hit = hits.emplace_back();
  hit.Object = found.Hit->OwnObject();
  hit.Source = this;
  hit.Distance = found.Distance;
  hit.SortOrder = std::numeric_limits<int>::min() + 1;  // in front of whatever lies under the finger
  hit.CameraDepth = camera->Depth;
  hit.Point = found.Point;
  hit.Normal = found.Normal;
  hit.Screen = event->Position;
}
