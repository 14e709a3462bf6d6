#include "game/interaction/dragdrop/held_place.h"

#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
#include "game/core/services/zezozeda.h"
#include "game/interaction/containers/container.h"
#include "game/interaction/dragdrop/ceiling.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/faces.h"
#include "game/interaction/placing/sight.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"

TYPE(DragPositionType, "Vantor.VIX.DragAndDrop.DragPositionType") {
  type.Member("Default", DragPositionType::Default);
  type.Member("FromPointerHit", DragPositionType::FromPointerHit);
  type.Member("RelativeHeight", DragPositionType::RelativeHeight);
  type.Member("DefaultOffset", DragPositionType::DefaultOffset);
}

namespace {
const Vec3 Downwards(0, -1, 0);

// ---- Where the finger points ----

// Where a ray through that point of the camera's lower or upper edge ends.
RayHit LookThrough(const Camera& camera, float height, QueryFilter filter) {
  const Rect view = camera.PixelRect();
  return Physics::Raycast(camera.ScreenRay({view.X + view.Width / 2, view.Y + view.Height * height}), filter);
}

// Whoever carries a cup to a plate points at the plate, not at where the cup's foot is in the picture. What is lifted
// but hardly moved keeps its place below the finger.
Vec3 LoosenedGrip(const PointerEvent& event, const Hold& hold) {
  constexpr float WayToLoosen = 0.06f;  // of the picture's height
  const float way = glm::distance(event.Position, event.PressPosition) / float(Screen::Size().y);
  const float length = glm::length(hold.Grip);
  const float loosened = std::min(length, hold.Height) * std::min(way / WayToLoosen, 1.0f);
  return length > 0 ? hold.Grip * (1 - loosened / length) : Vec3();
}

// A thing that was taken by its ear hangs below the finger: the finger then points at what lies under its foot. The
// pointer moves by as much as the pivot lies away, on a plane that goes through where it was taken.
Vec2 FootBelow(const Camera& camera, Vec2 position, Vec3 grip, const SceneObject& held) {
  Ray ray = camera.ScreenRay(position);
  if (ray.Direction.y == 0) ray.Direction.y = -0.001f;
  float height;
  if (ray.Direction.y < 0) {
    height = LookThrough(camera, 0, {.Layers = HouseLayers::Terrain}).Point.y - grip.y;
  } else {
    const RayHit wall = LookThrough(camera, 1, {.Layers = HouseLayers::Walls});
    if (!wall) {
      Zezozeda::LogError("Raycast Dollhouse Drag Drop",
                         "Could not raycast Wall from top of viewport. Verify wall setup.", held);
      return position;
    }
    height = wall.Point.y;
  }
  Vec3 point = ray.At((height - ray.Origin.y) / ray.Direction.y);
  if (const RayHit wall = Physics::Linecast(ray.Origin, point, {.Layers = HouseLayers::Walls})) point = wall.Point;
  const Vec3 shifted = camera.WorldToScreen(point + grip);
  return {shifted.x, std::max(shifted.y, 0.0f)};
}

// Back where it was taken, a doll hangs over its place again.
Vec2 Shifted(const Camera& camera, const PointerEvent& event, const SceneObject& held, const Hold& hold) {
  constexpr float Near = 0.06f;  // of the picture's height
  const Vec2 shifted = FootBelow(camera, event.Position, LoosenedGrip(event, hold), held);
  const float way = glm::distance(event.Position, event.PressPosition) / float(Screen::Size().y);
  const bool wasTaken = event.Pressed && event.Pressed->IsBelow(held);
  if (!wasTaken || way >= Near || !HasTag(held, CharacterTags::Character)) return shifted;
  const Vec2 place = camera.WorldToScreen(hold.TakenFrom);
  return shifted + (1 - way / Near) * (place - FootBelow(camera, event.PressPosition, hold.Grip, held));
}

// ---- Which board or drawer it means ----

// A shut door, and the board behind it.
bool IsShutIn(const Collider& board, Vec3 before, Vec3 above) {
  const RayHit door = Physics::Linecast(before, above, {HouseLayers::Things, Triggers::Skip});
  return door && &door.Hit->OwnObject() != &board.OwnObject() && door.Hit->OwnObject().IsBelow(board.OwnObject()) &&
         door.Hit->GetAbove<DragAndDroppable>() == board.GetAbove<DragAndDroppable>();
}

// The front of a shelf's board is a few pixels high, and a cloth hangs from a table: whoever points there means the
// top.
RayHit OntoTheBoard(const RayHit& hit, const Collider& held) {
  const Bounds board = hit.Hit->WorldBounds();
  const float top = board.Max().y, edge = std::clamp(0.3f * board.Size().y, 0.08f, 0.13f);
  if (hit.Normal.y > 0.5f || top - hit.Point.y > edge) return hit;
  const Vec3 reach = glm::min(held.WorldBounds().Extents, hit.Hit->WorldBounds().Extents);
  RayHit onTop = hit;
  onTop.Point = hit.Point - hit.Normal * Vec3(reach.x, 0, reach.z);
  onTop.Point.y = top;
  onTop.Normal = {0, 1, 0};
  const Vec3 above = onTop.Point + Vec3(0, 2 * Physics::ContactOffset, 0);
  const bool isSurface =
      bool(Physics::Raycast({above, Downwards}, {.Layers = HouseLayers::Surfaces}, 3 * Physics::ContactOffset));
  constexpr float Way = 0.1f, Height = 0.03f;
  const Vec3 front(hit.Point.x + Way * hit.Normal.x, top + Height, hit.Point.z + Way * hit.Normal.z);
  return isSurface && !IsShutIn(*hit.Hit, front, onTop.Point + Vec3(0, Height, 0)) ? onTop : hit;
}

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

// The front of an open drawer hides its floor: whoever holds something to that front, or over it, means the drawer.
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

// ---- Over the table ----

Ref<Collider> TopOf(Vec3 place, float above, float below) {
  return Physics::Raycast({place + Vec3(0, above, 0), Downwards}, {.Layers = HouseLayers::Surfaces}, above + below).Hit;
}

// The top on which it stands, if that is a small thing.
Ref<Collider> TableUnder(Ref<DollhouseDragAndDroppable> thing) {
  constexpr float Slack = 0.004f, Reach = 0.02f;
  if (!thing || !thing->Shape() || HasTag(thing->OwnObject(), PropTags::FloorBound)) return {};
  const Bounds bounds = thing->Shape()->WorldBounds();
  return TopOf({bounds.Center.x, bounds.Min().y, bounds.Center.z}, Slack, Reach);
}

// The top of what hides a thing that falls down there.
Ref<Collider> TableBefore(Vec3 foot, const Collider& shape) {
  constexpr float Above = 0.02f;
  const RayHit below = Physics::Raycast({foot + Vec3(0, Above, 0), Downwards}, {.Layers = HouseLayers::Ground});
  const Ref<Collider> hiding = below ? HiddenBehind(shape, below, HouseLayers::Things) : nullptr;
  if (!hiding) return {};
  const Bounds bounds = hiding->WorldBounds();
  return TopOf({std::clamp(foot.x, bounds.Min().x, bounds.Max().x), bounds.Max().y, bounds.Center.z}, Above, Above);
}

// Whoever points past a table, or at what stands on one, means a place over it, not one before or behind it.
Vec3 OverTheTable(const Ray& finger, const RayHit& pointed, Vec3 foot, const Collider& shape) {
  if (pointed.Normal.y > 0.5f || finger.Direction.z <= 0) return foot;
  if (HasTag(shape.OwnObject(), PropTags::FloorBound)) return foot;
  const auto thing = pointed.Hit->GetAbove<DollhouseDragAndDroppable>();
  if (thing && HasTag(thing->OwnObject(), CharacterTags::Character)) return foot;  // it is held out to a doll
  Ref<Collider> table = TableUnder(thing);
  const float least = table ? pointed.Hit->WorldBounds().Max().y : 0;
  if (!table) table = TableBefore(foot, shape);
  if (!table) return foot;
  const Bounds top = table->WorldBounds();
  const Vec3 room = glm::max(top.Extents - shape.WorldBounds().Extents, Vec3());
  const float depth = std::clamp(foot.z, top.Center.z - room.z, top.Center.z + room.z);
  if (least > 0 && depth == foot.z) return foot;
  const Vec3 place = finger.At((depth - finger.Origin.z) / finger.Direction.z);
  return {std::clamp(place.x, top.Center.x - room.x, top.Center.x + room.x), std::max({place.y, top.Max().y, least}),
          depth};
}

// ---- Out of what stands there ----

// Back to the side on which the finger points, also if the wall's front edge is nearer: behind that lies the next room.
Vec3 OutOfWall(const Bounds& thing, Vec3 pointed, const Bounds& wall) {
  const int across = wall.Extents.x < wall.Extents.z ? 0 : 2;
  const float side = pointed[across] < wall.Center[across] ? -1 : 1;
  Vec3 move;
  move[across] = wall.Center[across] + side * (thing.Extents[across] + wall.Extents[across]) - thing.Center[across];
  return move;
}

// How far a thing put at `position` has to move to stand in none of those layers.
// A cupboard beside a wall pushes nothing through that: what finds no room between them is held before the cupboard.
Vec3 ComputePenetration(Vec3 position, Vec3 pointed, const Collider& shape, LayerMask layers) {
  constexpr float Touching = 1e-4f;  // the table on which it stands is not in its way
  const Bounds own = shape.WorldBounds();
  const Vec3 middle = position + own.Center - shape.OwnObject().Position();
  std::array<Ref<Collider>, 64> buffer;
  const auto around = Physics::OverlapSphere({position, glm::length(own.Extents) * 2}, buffer,
                                             {.Layers = layers, .OnTriggers = Triggers::Skip});
  Vec3 total;
  const auto leave = [&](LayerMask met, const auto& findWay) {
    for (const Ref<Collider>& other : around) {
      if (other->AttachedBody() == shape.AttachedBody() || !met.Has(other->OwnObject().Layer())) continue;
      const auto move = Separation(shape, position + total, shape.OwnObject().Rotation(), *other);
      if (move && move->Distance > Touching) total += findWay(other->WorldBounds(), move->Direction * move->Distance);
    }
  };
  const auto there = [&] { return Bounds{middle + total, own.Extents}; };
  leave(HouseLayers::Terrain | HouseLayers::Things, [](const Bounds&, Vec3 least) { return least; });
  const Vec3 besideThings = total;
  leave(HouseLayers::Walls, [&](const Bounds& wall, Vec3) { return OutOfWall(there(), pointed, wall); });
  if (total != besideThings)
    leave(HouseLayers::Things, [&](const Bounds& thing, Vec3) { return Vec3(0, 0, thing.Min().z - there().Max().z); });
  return total;
}

bool IsOverTable(Vec3 foot) {
  const RayHit below =
      Physics::Raycast({foot + Vec3(0, 2 * Physics::ContactOffset, 0), Downwards}, {.Layers = HouseLayers::Ground});
  return below && below.Hit->OwnObject().Layer() == HouseLayers::Surfaces;
}

// A microphone pushes no doll off its stage.
Vec3 OverWhatStandsThere(Vec3 foot, const Collider& held) {
  std::array<Ref<Collider>, 32> buffer;
  const Vec3 half = held.WorldBounds().Extents;
  const Box standing{foot + Vec3(0, half.y + Physics::ContactOffset, 0), half, {}};
  for (const Ref<Collider>& met :
       Physics::OverlapBox(standing, buffer, {.Layers = HouseLayers::Things, .OnTriggers = Triggers::Skip}))
    if (met->AttachedBody() != held.AttachedBody()) foot.y = std::max(foot.y, met->WorldBounds().Max().y);
  return foot;
}

// ---- In the air ----

// What is held by its spout comes no farther than to the wall.
Vec3 UpToTheWall(Vec3 from, Vec3 way, const Collider& held) {
  constexpr float Slack = 0.002f;
  const Bounds own = held.WorldBounds();
  const Box there{own.Center + from - held.OwnObject().Position(), glm::max(own.Extents - Slack, Vec3()), {}};
  const float length = glm::length(way);
  const RayHit wall = Physics::BoxCast(there, way, {HouseLayers::Walls, Triggers::Skip}, length);
  return wall ? way * (wall.Distance / length) : way;
}

// Where that is lower than what stands there, before it.
Vec3 UnderRoof(Vec3 position, const Collider& held) {
  Bounds box = held.WorldBounds();
  const Vec3 middle = box.Center - held.OwnObject().Position();
  box.Center = position + middle;
  const float highest = std::max(Ceiling::Above(box) - middle.y - box.Extents.y, Physics::ContactOffset);
  if (position.y <= highest) return position;
  position.y = highest;
  std::array<Ref<Collider>, 16> buffer;
  for (const Ref<Collider>& met : Physics::OverlapBox({position + middle, box.Extents, {}}, buffer,
                                                      {.Layers = HouseLayers::Things, .OnTriggers = Triggers::Skip}))
    position.z = std::min(position.z, met->WorldBounds().Min().z - box.Extents.z - middle.z);
  return position;
}

// A curtain or a lamp under the ceiling would hide it, or a doll's face: it comes before that, at the same place in the
// picture.
Vec3 BeforeWhatHangs(Vec3 held, const Collider& shape) {
  constexpr float Lowest = 1.4f, Highest = 2.6f, Widest = 0.6f, Gap = 0.02f;  // metres
  constexpr float Short = 0.5f, Folds = 0.1f;  // of a curtain: what is shorter is a garland, and one looks through it
  const Ref<Camera> camera = Camera::Main();
  const Bounds own = shape.WorldBounds();
  const Vec3 middle = own.Center - shape.OwnObject().Position();
  const Bounds there{held + middle, own.Extents};
  if (!camera || there.Min().z <= 0) return held;
  const Vec3 eye = camera->OwnObject().Position();
  const Bounds face = HasTag(shape.OwnObject(), CharacterTags::Character) ? FaceOfUpright(there) : there;
  const auto hides = [&](const Bounds& hanging, std::initializer_list<float> sides) {
    for (const float side : sides)
      for (const float height : {-0.8f, 0.0f, 0.8f})
        if (Crosses(hanging, eye, face.Center + face.Extents * Vec3(side, height, -1))) return true;
    return false;
  };
  float depth = held.z;
  std::array<Ref<Collider>, 32> buffer;
  const bool isHigh = there.Max().y >= Lowest;  // what is held lower only curtains hide
  const float back = there.Max().z;
  const Box way{{there.Center.x, (Lowest + Highest) / 2, back / 2}, {Widest, (Highest - Lowest) / 2, back / 2}, {}};
  for (const Ref<Collider>& met : Physics::OverlapBox(way, buffer, {HouseLayers::Things, Triggers::Find})) {
    if (met->GetAbove<DollhouseDragAndDroppable>() || (met->IsTrigger() && !IsHanging(*met))) continue;
    Bounds hanging = met->WorldBounds();
    const bool isCurtain = met->IsTrigger() && hanging.Size().y > Short && !met->GetAbove<CompositeObject>();
    const bool isLamp = isHigh && hanging.Min().y > Lowest && hanging.Size().x < Widest;
    if (isCurtain) hanging.Include(hanging.Center - Vec3(0, 0, hanging.Extents.z + Folds));
    if ((isCurtain && hides(hanging, {0})) || (isLamp && hides(hanging, {-0.8f, 0, 0.8f})))
      depth = std::min(depth, hanging.Min().z - own.Extents.z - middle.z - Gap);
  }
  return depth < held.z ? eye + (held - eye) * ((depth - eye.z) / (held.z - eye.z)) : held;
}
}  // namespace

// Less below a board: what is held in a cupboard stays under the shelf that the finger points below.
Vec3 Lifted(Vec3 position, const Ref<Collider>& shape, const Hold& hold) {
  float height = hold.Height;
  if (shape) {
    constexpr float Slack = 0.002f;
    const Vec3 half = shape->WorldBounds().Extents;
    const Box standing{position + Vec3(0, half.y + Slack, 0), half - Slack, {}};
    const RayHit above = Physics::BoxCast(standing, {0, 1, 0}, {hold.Solid, Triggers::Skip}, height);
    if (above) height = above.Distance;
  }
  return position + Vec3(0, height + Physics::ContactOffset, 0);
}

std::optional<HeldPlace> FindHeldPlace(const PointerEvent& finger, const Camera& camera, const HeldThing& held,
                                       const Hold& hold, std::span<RayHit> hits) {
  const Collider& shape = *held.Shape;
  const bool isShifted = hold.By == DragPositionType::FromPointerHit || hold.By == DragPositionType::RelativeHeight;
  const Vec2 pointed = (isShifted ? Shifted(camera, finger, shape.OwnObject(), hold) : finger.Position) - hold.Behind;
  RayHit hit = GetTargetHit(camera, pointed, held, hits);
  if (!hit) return {};
  const Ray ray = camera.ScreenRay(pointed);
  hit = IntoDrawer(ray, OntoTheBoard(hit, shape), shape);
  const Vec3 foot = OverTheTable(ray, hit, StandingBefore(hit, shape), shape);
  Vec3 free = foot + ComputePenetration(foot, hit.Point, shape, hold.Solid);
  if (HasTag(shape.OwnObject(), CharacterTags::Character) && IsOverTable(foot) && !IsOverTable(free))
    free = OverWhatStandsThere(foot, shape);
  if (hit.Normal.y > 0.5f) free.y = std::max(free.y, foot.y);  // a plate does not slip under what stands beside it
  Vec3 place = Lifted(free, held.Shape, hold);
  if (hold.By == DragPositionType::DefaultOffset) place += UpToTheWall(place, hold.Offset, shape);
  return HeldPlace{BeforeWhatHangs(UnderRoof(place, shape), shape), hit};
}
