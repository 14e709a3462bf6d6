#pragma once
// For tests: does a thing lie well, and would a finger find it there?
#include <optional>

#include "canvas/canvas_raycaster.h"
#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/touch/pointer_trigger.h"
#include "game/ui/pointer/room_raycaster.h"
#include "input/event_system.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"

using Thing = DollhouseDragAndDroppable;
using namespace HouseLayers;

inline bool IsUnderButton(Vec2 place) {
  const auto finger = std::make_shared<PointerEvent>();
  finger->Position = place;
  std::vector<PointerHit> hits;
  EventSystem::Current()->Raycast(finger, hits);
  return !hits.empty() && hits[0].Source.As<CanvasRaycaster>();
}

// What fingers meet of it: a balloon's skin is broader than the foot of its string.
inline Bounds TouchedPart(const Thing& thing) {
  Bounds box = thing.Shape()->WorldBounds();
  for (const Ref<Collider>& part : thing.GetAllBelow<Collider>())
    if (HandlerOf<IPointerDown>(part->OwnObject()) == thing.Trigger()->OwnObject()) box.Include(part->WorldBounds());
  return box;
}

// Whether a finger takes it there, at that part of its box; or would, if all that can be taken away had gone.
inline std::optional<Vec2> GripAt(const Thing& thing, const Bounds& box, Vec2 part, bool othersAreAway) {
  const Vec2 place = Camera::Main()->WorldToScreen(box.Center + box.Extents * Vec3(part, 0));
  if (glm::clamp(place, Vec2(1), Vec2(Screen::Size() - 1)) != place) return {};
  if (!othersAreAway && IsUnderButton(place)) return {};
  std::array<RayHit, 16> hits;
  const Ray ray = Camera::Main()->ScreenRay(place);
  for (const RayHit& hit : Physics::RaycastAll(ray, hits, {.Layers = Touchable}, ReachInRoom(ray))) {
    const bool isHeldBy = HandlerOf<IPointerDown>(hit.Hit->OwnObject()) == thing.Trigger()->OwnObject();
    if (isHeldBy) return place;
    const Ref<Thing> other = hit.Hit->GetAbove<Thing>();
    if (!othersAreAway || !other || other.Get() == &thing) break;  // a part of it may be pulled by itself
  }
  return {};
}

// A place in the picture where a finger takes it. What is only hidden by others that can be taken away has one then.
inline std::optional<Vec2> FindGrip(const Thing& thing, bool othersAreAway = false) {
  const Bounds box = TouchedPart(thing);
  for (const float height : {0.0f, 0.3f, -0.3f, 0.6f, -0.6f, 0.9f, -0.9f})
    for (const float side : {0.0f, 0.25f, -0.25f, 0.5f, -0.5f, 0.7f, -0.7f, 0.9f, -0.9f})
      if (const auto grip = GripAt(thing, box, {side, height}, othersAreAway)) return grip;
  // Between toys a finger's breadth of it may show.
  constexpr int Steps = 20;
  for (int height = -Steps; height <= Steps; ++height)
    for (int side = -Steps; side <= Steps; ++side)
      if (const auto grip = GripAt(thing, box, Vec2(side, height) / float(Steps), othersAreAway)) return grip;
  return {};
}

inline bool SitsOrHangs(const Thing& thing) {
  const Ref<IAnchor> holder = HolderOf(thing.OwnObject());
  return holder && !holder->Root()->GetComponent<ISurface>();
}

// Its own parts, and who sits on it, also at its edge; and for who sits at an edge with dangling legs what is below.
inline bool IsPartOf(const Thing& thing, const Collider& other) {
  const Ref<Thing> owner = other.GetAbove<Thing>();
  const Ref<SceneObject> seat = SupportOf(thing.OwnObject());
  if (seat && HasTag(thing.OwnObject(), CharacterTags::Character) &&
      (seat->IsBelow(other.OwnObject()) || other.OwnObject().IsBelow(*seat)))
    return true;
  if (owner.Get() == &thing) return true;
  return owner && owner->OwnObject().IsBelow(thing.OwnObject()) &&
         (SitsOrHangs(*owner) || HasTag(owner->OwnObject(), CharacterTags::Character));
}

// What is put into a basket or a pan looks over the rim, whatever stands beside that.
inline bool IsInVessel(const Collider& part) {
  const Ref<Thing> thing = part.GetAbove<Thing>();
  if (!thing || !SitsOrHangs(*thing) || HasTag(thing->OwnObject(), CharacterTags::Character)) return false;
  const Ref<SceneObject> vessel = SupportOf(thing->OwnObject());
  return vessel && vessel->GetComponent<Thing>();
}

// What is wrong with the way it lies there; empty: nothing.
inline std::string FaultOf(const Thing& thing, float aim, float slack = 0.006f) {
  if (thing.IsDragging() || thing.IsDropping()) return "is not at rest";
  const Bounds box = thing.Shape()->WorldBounds();
  constexpr float Arm = 0.3f;  // of a doll at the edge of the floor
  const float front = SitsOrHangs(thing) ? -Arm : 0;
  const float back =
      SitsOrHangs(thing) ? box.Center.z : box.Max().z;  // an umbrella closes on its hook, its box does not
  if (box.Center.z < front || back > 2 + slack || box.Min().y < -slack) return "is outside the house";
  for (const float wall : {-6, -2, 2, 6})
    if (std::abs(aim - wall) > 0.2f + box.Extents.x * 2 && (aim < wall) != (box.Center.x < wall))
      return "is in another room";
  if (SitsOrHangs(thing)) return "";
  std::array<Ref<Collider>, 16> met;
  for (const Ref<Collider>& other :
       Physics::OverlapBox({box.Center, box.Extents, {}}, met, {Terrain | Walls | Touchable, Triggers::Skip})) {
    const auto inside =
        IsPartOf(thing, *other) || IsInVessel(*other) ? std::nullopt : Separation(*thing.Shape(), *other);
    if (inside && inside->Distance > slack)
      return "is " + std::to_string(inside->Distance) + " m inside " + GetRelativePath(other->OwnObject());
  }
  const Box foot{box.Center, {box.Extents.x, 0.001f, box.Extents.z}, {}};
  std::array<RayHit, 16> below;
  const auto found =
      Physics::BoxCastAll(foot, {0, -1, 0}, below, {.Layers = Terrain | Touchable | Surfaces}, box.Extents.y + 0.02f);
  if (std::all_of(found.begin(), found.end(),
                  [&](const RayHit& hit) { return hit.Hit->OwnObject().IsBelow(thing.OwnObject()); }))
    return "hangs in the air";
  const float across = Camera::Main()->WorldToScreen(box.Center).x;
  const bool isInView = across > 0 && across < float(Screen::Size().x);  // else the view goes there
  return !isInView || FindGrip(thing, true) ? "" : "can be reached by no finger";
}
