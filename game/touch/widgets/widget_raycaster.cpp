// WidgetRaycaster: beside a camera, it tells the event system of the widgets that stand before it and take their
// fingers from the TouchManager. So a finger on one does not also open the room behind it.
#include <algorithm>
#include <array>

#include "canvas/canvas.h"
#include "game/touch/touch_manager.h"
#include "input/event_system.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/collider_2d.h"
#include "render/camera.h"

class WidgetRaycaster : public Raycaster {
 public:
  Ref<Camera> EventCamera() const override { return GetComponent<Camera>(); }
  bool CanSee() const override { return EventCamera() && EventCamera()->IsActiveAndEnabled(); }
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) override;
};

TYPE(WidgetRaycaster, "Vantor.TouchInput.WidgetRaycaster") { type.Base<Component>(); }

void WidgetRaycaster::Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) {
  const Ref<Camera> camera = EventCamera();
  if (TouchManager::IsInstanceNull() || !camera->PixelRect().Contains(event->Position)) return;
  Ref<SceneObject> first;
  std::pair<TouchPriority, float> place;
  Vec3 point, normal;
  const auto offer = [&](SceneObject& object, float distance, Vec3 at, Vec3 side) {
    const Ref<TouchHandler> handler = TouchManager::Instance().HandlerOf(object);
    if (!handler || !handler->SwallowsTouches || !handler->IsEnabled) return;
    if (first && place <= std::pair(handler->Priority, distance)) return;
    first = object, place = {handler->Priority, distance}, point = at, normal = side;
  };
  std::array<RayHit, 32> solid;
  for (const RayHit& met : Physics::RaycastAll(camera->ScreenRay(event->Position), solid, {camera->Mask}))
    offer(met.Hit->OwnObject(), met.Distance, met.Point, met.Normal);
  std::array<Ref<Collider2D>, 32> flat;
  const Vec3 finger = camera->ScreenToWorld({event->Position, 0});
  for (const Ref<Collider2D>& met : Physics::OverlapPoint(Vec2(finger), flat, camera->Mask)) {
    const float depth = met->OwnObject().Position().z;
    offer(met->OwnObject(), depth - camera->OwnObject().Position().z, {Vec2(finger), depth}, {0, 0, -1});
  }
  // A canvas tells of its own parts.
  if (!first || first->GetAbove<Canvas>()) return;
  PointerHit& hit = hits.emplace_back();
  hit.Object = first;
  hit.Source = this;
  hit.Distance = place.second;
  hit.CameraDepth = camera->Depth;
  hit.Point = point;
  hit.Normal = normal;
  hit.Screen = event->Position;
}
