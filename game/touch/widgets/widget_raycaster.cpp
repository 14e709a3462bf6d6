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
  PointerHit first;
  TouchPriority priority{};
  const auto offer = [&](SceneObject& object, float distance, Vec3 point, Vec3 normal) {
    const Ref<TouchHandler> handler = TouchManager::Instance().HandlerOf(object);
    if (!handler || !handler->SwallowsTouches || !handler->IsEnabled) return;
    if (first.Object && std::pair(priority, first.Distance) <= std::pair(handler->Priority, distance)) return;
    priority = handler->Priority;
    first.Object = object;
    first.Distance = distance;
    first.Point = point;
    first.Normal = normal;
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
  if (!first.Object || first.Object->GetAbove<Canvas>()) return;
  first.Source = this;
  first.CameraDepth = camera->Depth;
  first.Screen = event->Position;
  hits.push_back(first);
}
