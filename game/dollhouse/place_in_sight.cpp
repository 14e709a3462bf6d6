#include "game/dollhouse/place_in_sight.h"

#include <array>

#include "canvas/canvas_raycaster.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/stack_boxes.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/stage_characters/character_handler.h"
#include "input/event_system.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "render/camera.h"

namespace {
const LayerMask Terrain = LayerMask::Of(3), Walls = LayerMask::Of(6), Touchable = LayerMask::Of(7),
                Surfaces = LayerMask::Of(10);
constexpr float Ceiling = 2.1f;

// A new thing, and how it is judged where it might stand.
struct Newcomer {
  SceneObject& Thing;
  Bounds Box;  // around its foot
  bool IsDoll, StaysOnFloor;

  explicit Newcomer(SceneObject& thing);
  bool IsSeen(Vec3 place) const;
  int HiddenBy(const Bounds& there) const;
  int ViewOf(const Bounds& there) const;
  int RoomAt(const Bounds& there, bool isOnFloor) const;
  int Judge(const RayHit& ground, int best) const;
};
constexpr int FreeRoom = 15, FullView = 27, TooHigh = 2;  // what a place can be worth, and what a high one loses

// Small things lie about where a doll can stand: it finds its place among them.
bool IsToy(const Collider& collider) {
  constexpr float Tallest = 0.35f;
  const auto held = collider.GetAbove<DollhouseDragAndDroppable>();
  return held && 2 * BoundsOf(held->OwnObject().GetComponents<Collider>()).Extents.y < Tallest;
}

Newcomer::Newcomer(SceneObject& thing) : Thing(thing), Box(BoundsOf(thing.GetComponents<Collider>())) {
  constexpr float Head = 0.7f;  // is broad, and arms may touch
  Box.Extents.x = std::max(Box.Extents.x, Head * GetCompositeRendererBounds(thing, true).Extents.x);
  Box.Center -= thing.Position();
  const auto tags = thing.GetComponent<SceneObjectTags>();
  IsDoll = bool(thing.GetComponent<CharacterHandler>());
  StaysOnFloor = IsDoll || (tags && tags->Contains(PropTags::FloorBound));
}

// Neither things nor trays stand before it.
bool Newcomer::IsSeen(Vec3 place) const {
  const Ref<Camera> eye = Camera::Main();
  if (!eye || !EventSystem::Current()) return true;
  const RayHit before = Physics::Linecast(eye->OwnObject().Position(), place, {Touchable, Triggers::Skip});
  if (before && !before.Hit->OwnObject().IsBelow(Thing)) return false;
  const auto finger = std::make_shared<PointerEvent>();
  finger->Position = eye->WorldToScreen(place);
  std::vector<PointerHit> hits;
  EventSystem::Current()->Raycast(finger, hits);
  return hits.empty() || !hits[0].Source.As<CanvasRaycaster>();
}

// Of six looks past it, how many would meet a doll that it hides, or another thing if it is one.
int Newcomer::HiddenBy(const Bounds& there) const {
  constexpr float Behind = 1.4f;  // times as far from the eye
  const Ref<Camera> eye = Camera::Main();
  if (!eye) return 0;
  const Vec3 from = eye->OwnObject().Position();
  int hidden = 0;
  for (const float x : {-0.8f, 0.0f, 0.8f})
    for (const float y : {0.0f, 0.8f}) {
      const Vec3 way = there.Center + there.Extents * Vec3(x, y, 1) - from;
      const RayHit hit = Physics::Linecast(from + way, from + way * Behind, {Touchable, Triggers::Skip});
      if (!hit || hit.Hit->OwnObject().IsBelow(Thing)) continue;
      if (hit.Hit->GetAbove<CharacterHandler>() || (!IsDoll && IsToy(*hit.Hit))) ++hidden;
    }
  return hidden;
}

// How well a child would see it there, and what is around it.
int Newcomer::ViewOf(const Bounds& there) const {
  const auto isSeen = [&](Vec3 side) {
    return IsSeen(there.Center + there.Extents * side) && IsSeen(there.Center + there.Extents * side * Vec3(-1, 1, 1));
  };
  const int shown = 19 - HiddenBy(there) * (IsDoll ? 3 : 1);  // rather among toys than before another doll's face
  if (!isSeen({0.8f, 0.5f, 0})) return shown;
  const bool isFootSeen = isSeen({0.8f, -0.5f, -0.8f}) && isSeen({0.8f, -0.2f, -0.8f});  // not only under a table
  return shown + (isFootSeen ? 8 : 7);
}

// Whether it would stand there alone; 0: among toys; less: not at all. What is hollow answers rays only, and what
// stands under a board is hard to take.
int Newcomer::RoomAt(const Bounds& there, bool isOnFloor) const {
  int room = FreeRoom;
  const auto isInTheWay = [&](const Ref<Collider>& met) {
    if (met->OwnObject().IsBelow(Thing)) return false;
    room = 0;
    return !IsToy(*met);
  };
  std::array<Ref<Collider>, 8> met;
  const auto all = Physics::OverlapBox({there.Center, there.Extents, {}}, met, {Walls | Touchable, Triggers::Skip});
  if (std::ranges::any_of(all, isInTheWay)) return -1;
  const float above = isOnFloor ? 2 : there.Center.y + 0.6f;
  for (const float x : {-0.9f, 0.0f, 0.9f})
    for (const float z : {-0.9f, 0.9f}) {
      const Vec3 foot = there.Center + there.Extents * Vec3(x, -0.9f, z);
      const RayHit hit = Physics::Linecast({foot.x, above, foot.z}, foot, {Touchable, Triggers::Skip});
      if (hit && isInTheWay(hit.Hit)) return -1;
    }
  return room;
}

// What the place is worth, if that may be more than the best one so far.
int Newcomer::Judge(const RayHit& ground, int best) const {
  constexpr float High = 1;
  const bool isOnFloor = Terrain.Has(ground.Hit->OwnObject().Layer());
  const Bounds there{ground.Point + Vec3(0, Physics::ContactOffset, 0) + Box.Center, Box.Extents};
  if (!isOnFloor) {  // all of it, and not in a bowl
    const Bounds top = ground.Hit->WorldBounds();
    const Vec3 overhang = glm::abs(there.Center - top.Center) + there.Extents - top.Extents;
    if (overhang.x > 0 || overhang.z > 0 || IsToy(*ground.Hit)) return 0;
  }
  const int room = RoomAt(there, isOnFloor) - (ground.Point.y > High ? TooHigh : 0);
  return room < 0 || room + FullView <= best ? 0 : room + ViewOf(there);
}
}  // namespace

Vec3 FindPlaceInSight(SceneObject& thing, Vec3 start) {
  constexpr float Step = 0.1f;
  thing.SetPosition(start);
  const Newcomer newcomer(thing);
  const float sight = newcomer.IsDoll ? 0.33f : 0.27f;  // of the picture, to each side: this room and not the next
  const Ref<Camera> eye = Camera::Main();
  Vec3 best = start;
  int merit = 0;
  for (int row = newcomer.StaysOnFloor ? 0 : -4; row <= 10 && merit < FreeRoom + FullView - 1; ++row)
    for (int i = 0; i <= 40 && merit < FreeRoom + FullView; ++i) {  // to both sides, in turn
      const Vec3 above(start.x + Step * float(i % 2 ? (i + 1) / 2 : -i / 2), Ceiling, start.z - Step * float(row));
      if (eye && std::abs(eye->WorldToViewport({above.x, start.y, above.z}).x - 0.5f) > sight) continue;
      std::array<RayHit, 8> grounds;
      for (const RayHit& ground : Physics::RaycastAll(
               {above, {0, -1, 0}}, grounds, {newcomer.StaysOnFloor ? Terrain : Terrain | Surfaces, Triggers::Find}))
        if (const int worth = newcomer.Judge(ground, merit); worth > merit)
          merit = worth, best = ground.Point + Vec3(0, Physics::ContactOffset, 0);
    }
  return best;
}
