#include "game/interaction/surfaces/carried.h"

#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
#include "game/interaction/containers/container.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "physics/collider.h"

// Of what stands askew the foot is smaller than its bounding box.
static Box FootOf(const Collider& shape, Vec3 place) {
  constexpr float Upright = 0.99f, Touch = 0.005f;
  const Bounds bounds = shape.WorldBounds();
  Box foot{bounds.Center + place - shape.OwnObject().Position() - Vec3(0, bounds.Extents.y, 0), bounds.Extents, {}};
  const auto* box = dynamic_cast<const BoxCollider*>(&shape);
  if (box && std::abs((shape.OwnObject().Rotation() * Vec3(0, 1, 0)).y) > Upright) {
    foot.HalfExtents = box->Size() * shape.OwnObject().Scale() / 2.0f;
    foot.Rotation = shape.OwnObject().Rotation();
  }
  foot.HalfExtents = glm::max(foot.HalfExtents - Touch, Vec3());
  foot.HalfExtents.y = 0;
  return foot;
}

bool IsCarried(const Collider& shape, Vec3 place) {
  constexpr float Above = 0.012f, Below = 0.012f;  // the tops of tables lie a little higher than their boards
  Box foot = FootOf(shape, place);
  foot.Center.y += Above;
  std::array<RayHit, 64> buffer;
  const auto below = Physics::BoxCastAll(foot, {0, -1, 0}, buffer,
                                         {.Layers = HouseLayers::UnderFinger | HouseLayers::Surfaces}, Above + Below);
  return std::ranges::any_of(below, [&](const RayHit& hit) {
    const SceneObject& other = hit.Hit->OwnObject();
    const bool isTop = other.Layer() == HouseLayers::Surfaces;
    return hit.Distance > 0 && (isTop || !hit.Hit->IsTrigger()) && !other.IsBelow(shape.OwnObject());
  });
}

bool CanStay(const Collider& shape, Vec3 place, bool wasThere) {
  constexpr float Near = 0.005f;
  const SceneObject& thing = shape.OwnObject();
  const Bounds own = shape.WorldBounds();
  const auto isLoose = [](const Collider& other) {  // or a door that has opened over it since
    return other.GetAbove<DollhouseDragAndDroppable>() || other.GetAbove<Container>();
  };
  const auto isInside = [&](const Ref<Collider>& other) {  // what stands askew has a box that reaches into others
    if (other->OwnObject().IsBelow(thing) || (wasThere && isLoose(*other))) return false;
    const auto way = Separation(shape, place, thing.Rotation(), *other);
    return way && way->Distance > Near;
  };
  std::array<Ref<Collider>, 64> buffer;
  const Box there{own.Center + place - thing.Position(), glm::max(own.Extents - Near, Vec3()), {}};
  return std::ranges::none_of(Physics::OverlapBox(there, buffer, {HouseLayers::UnderFinger, Triggers::Skip}),
                              isInside) &&
         IsCarried(shape, place);
}
