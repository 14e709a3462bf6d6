#include "game/interaction/placing/sight.h"

#include <algorithm>
#include <array>

#include "canvas/canvas_raycaster.h"
#include "game/core/house_layers.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/kept_free.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/touch/pointer_trigger.h"
#include "input/event_system.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"

Ref<Collider> FirstBefore(Vec3 point, LayerMask layers, const std::function<bool(const Collider&)>& hides) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return {};
  const std::function<bool(const Collider&)> counts = [&](const Collider& met) {
    return (!met.IsTrigger() || IsHanging(met)) && hides(met) && !IsStillComing(met.OwnObject());
  };
  return Physics::Linecast(point, camera->OwnObject().Position(), {.Layers = layers, .Only = &counts}).Hit;
}

namespace {
// What stays in the room and takes the finger that is meant for something behind it.
Ref<Collider> SceneryBefore(Vec3 point, LayerMask layers) {
  return FirstBefore(point, layers, [](const Collider& met) { return !met.GetAbove<DollhouseDragAndDroppable>(); });
}

// Of a crate the boards lift it, and the apples do not: they must not be all that can be seen past a rail.
Ref<Collider> OutOfReachBehind(const Collider& shape, Vec3 place, LayerMask layers) {
  const Vec3 eye = Camera::Main()->OwnObject().Position();
  const Bounds own = shape.WorldBounds();
  const Vec3 way = place - own.Center + Vec3(0, own.Extents.y, 0);
  const Vec3 front = own.Center + way - Vec3(0, 0, own.Extents.z);
  const Ref<Collider> scenery = SceneryBefore(front, layers);
  if (!scenery) return {};
  std::vector<Ref<Collider>> parts = shape.GetAllBelow<Collider>();
  std::erase_if(parts,
                [](const Ref<Collider>& part) { return part->IsTrigger() && !part->GetComponent<PointerTrigger>(); });
  for (const float height : {-0.6f, 0.0f, 0.6f, 0.9f})
    for (const float side : {-0.8f, -0.4f, 0.0f, 0.4f, 0.8f}) {
      const Vec3 look = glm::normalize(own.Center + way + own.Extents * Vec3(side, height, 0) - eye);
      RayHit nearest;
      for (const Ref<Collider>& part : parts)
        if (const RayHit hit = part->Raycast({eye - way, look}); hit && (!nearest || hit.Distance < nearest.Distance))
          nearest = hit;
      const bool isLifted = nearest && HandlerOf<IPointerDown>(nearest.Hit->OwnObject()) == shape.OwnObject();
      if (isLifted && !SceneryBefore(eye + look * nearest.Distance, layers)) return {};
    }
  return scenery;
}
}  // namespace

bool IsHanging(const Collider& trigger) {
  return trigger.GetComponent<PointerTrigger>() && !trigger.GetAbove<DollhouseDragAndDroppable>();
}

Ref<Collider> StandsBefore(Vec3 point, const SceneObject& thing, LayerMask layers,
                           const DollhouseDragAndDroppable* carrier) {
  return FirstBefore(point, layers, [&](const Collider& met) {
    return !met.OwnObject().IsBelow(thing) && (!carrier || met.GetAbove<DollhouseDragAndDroppable>().Get() != carrier);
  });
}

Ref<Collider> HiddenBehind(const Collider& shape, const RayHit& surface, LayerMask layers, Enough least) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return {};
  const Vec3 half = shape.WorldBounds().Extents;
  const auto carrier = surface.Hit->GetAbove<DollhouseDragAndDroppable>();
  // Of nine points. A tall thing shows its upper third; models are a little broader than what hands know of them.
  constexpr float Small = 0.1f, Beside = 0.8f, Within = 0.6f;
  const bool isSmall = half.y < Small;
  const int enough = least == Enough::Corner ? 1 : isSmall ? 5 : 3;
  const float aside = isSmall ? Beside : Within;
  Ref<Collider> hiding;
  int seen = 0;
  for (const float height : {1.5f, 1.0f, 0.5f})
    for (const float side : {0.0f, -aside, aside}) {
      const Vec3 part = surface.Point + half * Vec3(side, height, 0);
      if (const Ref<Collider> before = StandsBefore(part, shape.OwnObject(), layers, carrier.Get())) {
        hiding = before;
      } else if (++seen == enough) {
        return OutOfReachBehind(shape, surface.Point, layers);
      }
    }
  return hiding;
}

Sight::Sight() : _eye(Camera::Main()) {
  const auto middle = std::make_shared<PointerEvent>();
  middle->Position = Vec2(Screen::Size()) / 2.0f;
  for (const Ref<Raycaster>& raycaster : Raycaster::Enabled()) {
    const auto canvas = raycaster.As<CanvasRaycaster>();
    if (!canvas || !canvas->CanSee()) continue;
    std::vector<PointerHit> hits;
    canvas->Raycast(middle, hits);
    if (hits.empty()) _canvases.push_back(canvas);  // else it is the curtain of a room that is being opened
  }
}

bool Sight::IsBetweenSides(Vec3 place) const {
  constexpr float Margin = 0.03f;
  if (!_eye) return true;
  const float across = _eye->WorldToViewport(place).x;
  return across >= Margin && across <= 1 - Margin;
}

bool Sight::IsCovered(Vec3 place) const {
  if (!_eye) return false;
  const auto finger = std::make_shared<PointerEvent>();
  finger->Position = _eye->WorldToScreen(place);
  if (KeptFree::Covers(finger->Position)) return true;
  std::vector<PointerHit> hits;
  for (const Ref<CanvasRaycaster>& canvas : _canvases) canvas->Raycast(finger, hits);
  return !hits.empty();
}

bool Crosses(const Bounds& box, Vec3 from, Vec3 to) {
  const Vec3 way = to - from, low = (box.Min() - from) / way, high = (box.Max() - from) / way;
  const Vec3 in = glm::min(low, high), out = glm::max(low, high);
  return std::max({in.x, in.y, in.z, 0.0f}) <= std::min({out.x, out.y, out.z, 1.0f});
}

bool Covers(const Bounds& front, const Bounds& behind) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return false;
  int hidden = 0;
  for (const float side : {-0.8f, 0.0f, 0.8f})
    for (const float height : {-0.8f, 0.0f, 0.8f})
      hidden += Crosses(front, camera->OwnObject().Position(), behind.Center + behind.Extents * Vec3(side, height, 0));
  return hidden > 2;
}
