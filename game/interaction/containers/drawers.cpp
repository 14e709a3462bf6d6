#include "game/interaction/containers/drawers.h"

#include <algorithm>

#include "game/interaction/containers/container.h"
#include "game/interaction/dragdrop/sight.h"
#include "game/interaction/dragdrop/stack_boxes.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/composites/composite_object.h"
#include "physics/collider.h"

namespace {
Ref<Surface> FloorOf(const Ref<Container>& drawer) {
  return drawer && drawer->IsOpen() ? drawer->GetBelow<Surface>() : nullptr;
}

Bounds OpeningAbove(const Surface& floor, const Container& drawer) {
  Bounds opening = floor.GetComponent<Collider>()->WorldBounds();
  opening.Include(opening.Center +
                  Vec3(0, BoundsOf(drawer.OwnObject().GetComponents<Collider>()).Max().y - opening.Center.y, 0));
  return opening;
}

Ref<Surface> FloorBehind(const Ray& finger, const RayHit& pointed) {
  // Its front, or what lies in it.
  if (const Ref<Surface> floor = FloorOf(pointed.Hit->GetAbove<Container>())) return floor;
  const auto furniture = pointed.Hit->GetAbove<CompositeObject>();
  if (!furniture) return {};
  for (const Ref<Container>& drawer : furniture->GetAllBelow<Container>())
    if (const Ref<Surface> floor = FloorOf(drawer))
      if (Crosses(OpeningAbove(*floor, *drawer), finger.Origin, pointed.Point)) return floor;
  return {};
}
}  // namespace

RayHit IntoDrawer(const Ray& finger, const RayHit& pointed, const Collider& held) {
  const Ref<Surface> floor = FloorBehind(finger, pointed);
  if (!floor || !floor->HasRoomFor(held.OwnObject())) return pointed;
  const Bounds inside = floor->GetComponent<Collider>()->WorldBounds();
  const float room = std::max(inside.Extents.x - held.WorldBounds().Extents.x, 0.0f);
  RayHit there = pointed;
  there.Point = {std::clamp(pointed.Point.x, inside.Center.x - room, inside.Center.x + room), inside.Max().y,
                 inside.Center.z};
  there.Normal = {0, 1, 0};
  return there;
}
