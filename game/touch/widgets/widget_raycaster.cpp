// WidgetRaycaster: beside a camera, it tells the event system of the widgets that stand before it and take their
// fingers from the TouchManager. So a finger on one does not also open the room behind it.
#include <algorithm>
#include <array>

#include "canvas/canvas.h"
#include "game/touch/touch_manager.h"
#include "input/event_system.h"
#include "object/type.h"
#include "physics/collider.h"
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
  std::array<RayHit, 32> found;
  const RayHit* first = nullptr;
  TouchPriority priority{};
  for (const RayHit& met : Physics::RaycastAll(camera->ScreenRay(event->Position), found, {camera->Mask})) {
    const Ref<TouchHandler> handler = TouchManager::Instance().HandlerOf(met.Hit->OwnObject());
    if (!handler || !handler->SwallowsTouches || !handler->IsEnabled) continue;
    if (first && std::pair(priority, first->Distance) <= std::pair(handler->Priority, met.Distance)) continue;
    first = &met;
    priority = handler->Priority;
  }
  // A canvas tells of its own parts.
  if (!first || first->Hit->OwnObject().GetAbove<Canvas>()) return;
  PointerHit& hit = hits.emplace_back();
  hit.Object = first->Hit->OwnObject();
  hit.Source = this;
  hit.Distance = first->Distance;
  hit.CameraDepth = camera->Depth;
  hit.Point = first->Point;
  hit.Normal = first->Normal;
  hit.Screen = event->Position;
}
