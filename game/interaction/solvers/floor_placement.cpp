#include "game/interaction/solvers/floor_placement.h"

#include <algorithm>
#include <array>
#include <unordered_set>

#include "game/core/house_layers.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/stack_boxes.h"
#include "game/interaction/solvers/placement_blocker.h"
#include "game/interaction/solvers/raycast_helper.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(FloorPlacement, "Vantor.VIX.InteractionSolvers.FloorPlacement") {
  type.Field("PlacementLayerMask", &FloorPlacement::_placementLayerMask);
  type.Field("SidesFirst", &FloorPlacement::_sidesFirst);
}

namespace {
constexpr float MaxRadius = 10, Room = 4, SmallestStep = 0.24f, MarginOfError = 0.0025f;
constexpr float LowestTable = 0.4f, WayToTable = 0.8f, Ceiling = 2;
const Vec3 Down(0, -1, 0);

// What found no place when its room was opened: it stays there, and does not look around again at each visit.
std::unordered_set<SerializableGuid> s_crowded;
const SessionReset s_crowdedReset([] { s_crowded.clear(); });

SerializableGuid IdOf(const SceneObject& thing) {
  const Ref<ObjectProxy> placeholder = thing.GetAbove<ObjectProxy>();
  return placeholder ? placeholder->ID() : SerializableGuid();
}
}  // namespace

bool FloorPlacement::Search::IsOver() const { return Time::RealTime() > GivesUpAt; }

bool FloorPlacement::TryHere(const Search& search, Vec3 place) const {
  SceneObject& root = search.Root;
  place.y = std::max(place.y, Physics::ContactOffset);
  QueryFilter filter{.Layers = _placementLayerMask};
  RayHit hit = RaycastHelper::RaycastExceptSelf(root, place, RaycastHelper::Down(), filter);
  if (!hit) return false;
  if (hit.Point.y < search.Lowest) return false;
  if (HasTag(hit.Hit->OwnObject(), PropTags::PlacementIgnored)) return false;
  const auto blocker = hit.Hit->IsTrigger() ? hit.Hit->GetComponent<PlacementBlocker>() : nullptr;
  if (blocker) {
    if (blocker->IsPlacementBlocked(root)) return false;
    filter.OnTriggers = Triggers::Skip;
    hit = RaycastHelper::RaycastExceptSelf(root, place, RaycastHelper::Down(), filter);
    if (!hit) return false;
  }
  const SolverInput input{.Hit = hit};
  for (IPlacementSolver* solver : search.Solvers) {
    if (!solver->IsCompatible(input)) continue;
    if (!solver->ValidateInteraction(input)) return false;
    solver->StartPreview();
    return solver->ConfirmInteraction();
  }
  return false;
}

bool FloorPlacement::IsOverFloor(Search& search, Vec3 place) {
  if (search.Floor) {
    const Vec3 point(place.x, search.Floor->WorldBounds().Center.y, place.z);
    if (glm::length(search.Floor->ClosestPoint(point) - point) < 1e-5f) return true;
  }
  search.Floor = Physics::Raycast({place, Down}, {.Layers = HouseLayers::Terrain}).Hit;
  return bool(search.Floor);
}

// Neither behind a wall, nor in one, nor in the next room: what was held in front of the house could go around the
// wall.
bool FloorPlacement::IsReachable(const Search& search, Vec3 place) {
  const auto shape = search.Root.GetComponent<Collider>();
  const Vec3 middle = shape ? shape->WorldBounds().Center - search.Root.Position() : Vec3();
  const Vec3 from = search.Start + middle, to = place + middle;
  if (search.IsInPicture && !search.Seen.Shows(to)) return false;
  const float height = std::min(from.y, Ceiling);  // walls end above that
  for (const float depth : {from.z, to.z})
    if (Physics::Linecast({from.x, height, depth}, {to.x, height, to.z},
                          {.Layers = HouseLayers::Walls, .OnTriggers = Triggers::Skip}))
      return false;
  if (!shape) return true;
  std::array<Ref<Collider>, 1> wall;
  const Vec3 half = glm::max(shape->WorldBounds().Extents - MarginOfError, Vec3());
  return Physics::OverlapBox({place + middle, half, {}}, wall,
                             {.Layers = HouseLayers::Walls, .OnTriggers = Triggers::Skip})
      .empty();
}

// A knife that a cake refuses comes to lie on what carries the cake.
RayHit FloorPlacement::FindGround(const Search& search) const {
  constexpr float Thickness = 0.02f;
  const auto shape = search.Root.GetComponent<Collider>();
  for (Vec3 from = search.Start;;) {
    const RayHit below = RaycastHelper::RaycastExceptSelf(search.Root, from, Down, {.Layers = HouseLayers::Ground});
    const auto surface = below && shape && _sidesFirst ? below.Hit->GetComponent<ISurface>() : nullptr;
    if (!surface || surface->CanBePlaced(*shape, ValidationMode::Center)) return below;
    from = below.Point - Vec3(0, Thickness, 0);
  }
}

// On the shelf whose jars were in the way: a finger saw the shadow there. On the floor a child takes what lies before
// or behind a place for nearer than what lies beside it.
bool FloorPlacement::SearchBeside(const Search& search, int directions, float farthest) const {
  constexpr float Step = 0.05f, SameHeight = 0.02f, ReachOnFurniture = 0.8f, Depth = 2;
  const bool isLarge = HasTag(search.Root, PropTags::FloorBound);
  const LayerMask tops = isLarge ? LayerMask(HouseLayers::Terrain) : HouseLayers::Ground | HouseLayers::Touchable;
  const auto look = [&](Vec3 from) {
    return RaycastHelper::RaycastExceptSelf(search.Root, from, Down, {.Layers = tops});
  };
  const RayHit below = isLarge ? look(search.Start) : FindGround(search);
  if (!below) return false;
  const bool isOnFloor = below.Hit->OwnObject().Layer() == HouseLayers::Terrain;
  const auto droppable = search.Root.GetComponent<DollhouseDragAndDroppable>();
  const bool isLetGo = droppable && !droppable->IsSimulatingStartTouch();
  const float depth = isOnFloor && isLetGo ? Depth : 1;
  const Vec3 size = BoundsOf(search.Root.GetComponents<Collider>()).Size();
  const float reach = std::min(farthest, isOnFloor ? std::max(size.x, size.z) + SmallestStep : ReachOnFurniture);
  for (float radius = Step; radius < reach; radius += Step)
    for (int i = 0; i < directions && !search.IsOver(); ++i) {
      const float angle = 2 * glm::pi<float>() * float(i) / float(directions);
      const Vec3 way(std::cos(angle), 0, depth * std::sin(angle));
      const Vec3 place = search.Start + radius * way;
      const RayHit top = look(place);
      if (!top || std::abs(top.Point.y - below.Point.y) > SameHeight || !IsReachable(search, place)) continue;
      search.Root.SetPosition(place);
      if (!TryHere(search, place)) continue;
      if (droppable && droppable->DropTargetPosition) search.Root.SetPosition(search.Start);  // it glides there
      return true;
    }
  return false;
}

// What is held before the house comes in at the same place of the picture.
bool FloorPlacement::SearchAtFront(Search& search) const {
  constexpr float Edge = 0.02f;
  const auto shape = search.Root.GetComponent<Collider>();
  const float depth = shape ? shape->WorldBounds().Extents.z + Edge : 0;
  if (search.Start.z >= depth) return false;
  search.Start.z = depth;
  search.Root.SetPosition(search.Start);
  return IsReachable(search, search.Start) && TryHere(search, search.Start);
}

// Whoever is lifted from among instruments and let go there again stands there again. What a finger points at may well
// be before that.
bool FloorPlacement::TryOldPlace(const Search& search) const {
  constexpr float Aside = 0.3f, Before = 0.8f;
  const auto droppable = search.Root.GetComponent<DollhouseDragAndDroppable>();
  if (!droppable || droppable->IsSimulatingStartTouch() || droppable->IsCreatedFromTray) return false;
  const Vec3 before = droppable->PositionBeforeDrag(), way = before - search.Start;
  if (std::abs(way.x) > Aside || std::abs(way.z) > Before || !IsReachable(search, before)) return false;
  search.Root.SetPosition(before);
  const bool isPlaced = TryHere(search, before);
  if (!isPlaced || droppable->DropTargetPosition) search.Root.SetPosition(search.Start);  // it glides there
  return isPlaced;
}

bool FloorPlacement::SearchAround(Search& search, float maxRadius) const {
  const Bounds bounds = BoundsOf(search.Root.GetComponents<Collider>());
  const float size = std::max({bounds.Size().x, bounds.Size().z, SmallestStep});
  float angle = 0;
  for (float radius = SmallestStep; radius < maxRadius && !search.IsOver();) {
    const float step = SmallestStep + (size - SmallestStep) * radius / MaxRadius;
    const Vec3 place = search.Start + Vec3(radius * std::cos(angle), 0, -radius * std::sin(angle));
    if (IsOverFloor(search, place) && IsReachable(search, place)) {
      search.Root.SetPosition(place);
      if (TryHere(search, place)) return true;
    }
    angle += step / (2 * radius);
    if (angle <= 2 * glm::pi<float>()) continue;
    radius += step;
    angle = 0;
  }
  return false;
}

// Among many toys a child still sees the gap into which a cup fits.
bool FloorPlacement::SearchGaps(Search& search) const {
  if (search.IsOver()) return false;
  constexpr float Step = 0.04f, Depth = 2, Front = 0.15f, Rug = 0.03f, Near = 0.12f;  // metres
  constexpr int MostTries = 60;
  const Bounds own = BoundsOf(CollidersInStack(search.Root));
  const Vec3 middle = own.Center - search.Root.Position(), half = own.Extents + MarginOfError;
  const auto wallAt = [&](float side) {
    const RayHit wall = Physics::Raycast({own.Center, {side, 0, 0}}, {HouseLayers::Walls, Triggers::Skip}, Room);
    return wall ? wall.Point.x : own.Center.x + side * Room;
  };
  const float left = wallAt(-1), right = wallAt(1);
  std::array<Ref<Collider>, 256> buffer;
  std::vector<Bounds> others;
  const Box floor{{(left + right) / 2, Rug + half.y, Depth / 2}, {(right - left) / 2, half.y, Depth / 2}, {}};
  for (const Ref<Collider>& other : Physics::OverlapBox(floor, buffer, {HouseLayers::Things, Triggers::Skip}))
    if (!other->OwnObject().IsBelow(search.Root)) others.push_back(other->WorldBounds());

  std::vector<Vec3> gaps;
  for (float x = left + half.x; x <= right - half.x; x += Step)
    for (float z = std::min(half.z, Front); z <= Depth - half.z; z += Step)
      if (std::ranges::none_of(others, [&](const Bounds& other) {
            return std::abs(other.Center.x - x) < other.Extents.x + half.x &&
                   std::abs(other.Center.z - z) < other.Extents.z + half.z;
          }))
        gaps.push_back(Vec3(x, 0, z) - Vec3(middle.x, -Rug, middle.z));
  const auto way = [&](Vec3 gap) { return glm::distance(Vec2(gap.x, gap.z), Vec2(search.Start.x, search.Start.z)); };
  std::ranges::sort(gaps, {}, way);
  std::vector<Vec3> refused;  // what hides one place hides those beside it
  for (const Vec3& gap : gaps) {
    if (std::ranges::any_of(refused, [&](Vec3 other) { return glm::distance(gap, other) < Near; })) continue;
    if (!IsOverFloor(search, gap) || !IsReachable(search, gap)) continue;
    if (refused.size() == MostTries || search.IsOver()) return false;
    refused.push_back(gap);
    search.Root.SetPosition(gap);
    if (!TryHere(search, gap)) continue;
    search.Root.SetPosition({gap.x, std::max(search.Start.y, gap.y), gap.z});
    return true;
  }
  return false;
}

// A child that puts a chair among toys wants it there, and not in the next free corner.
bool FloorPlacement::SearchAmongToys(Search& search) const {
  constexpr float Beside = 0.2f, Near = 0.8f;
  const auto droppable = search.Root.GetComponent<DollhouseDragAndDroppable>();
  if (!droppable || droppable->IsSimulatingStartTouch() || !HasTag(search.Root, PropTags::FloorBound)) return false;
  if (SearchBeside(search, 12, Beside)) return true;
  droppable->MovesToys = true;
  search.Root.SetPosition(search.Start);
  const bool isPlaced = (IsReachable(search, search.Start) && TryHere(search, search.Start)) ||
                        SearchBeside(search, 12) || SearchAround(search, Near);
  droppable->MovesToys = false;
  return isPlaced;
}

// What would fall behind a television comes down before it, at the same place of the picture.
bool FloorPlacement::SearchInFront(Search& search) const {
  constexpr float Aside = 0.1f, Reach = 0.6f, Forward = 0.12f, Front = 0.15f;  // metres
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !search.IsInPicture) return false;
  const Vec3 eye = camera->OwnObject().Position();
  for (float way = 0; way < Reach; way += Aside)
    for (const float side : {way, -way})
      for (float depth = search.Start.z - Forward; depth >= Front && !search.IsOver(); depth -= Forward) {
        const float across = glm::mix(eye.x, search.Start.x, (depth - eye.z) / (search.Start.z - eye.z)) + side;
        const Vec3 place(across, search.Start.y, depth);
        if (!IsOverFloor(search, place) || !IsReachable(search, place)) continue;
        search.Root.SetPosition(place);
        if (!TryHere(search, place)) continue;
        const auto droppable = search.Root.GetComponent<DollhouseDragAndDroppable>();
        if (droppable && droppable->DropTargetPosition) search.Root.SetPosition(search.Start);  // it glides there
        return true;
      }
  return false;
}

bool FloorPlacement::SearchTables(Search& search) const {
  const RayHit below = RaycastHelper::RaycastExceptSelf(search.Root, search.Start, Down,
                                                        {.Layers = _placementLayerMask, .OnTriggers = Triggers::Skip});
  if (!below || below.Point.y < LowestTable) return false;
  search.Lowest = LowestTable;
  const bool isPlaced = SearchAround(search, WayToTable);
  search.Lowest = -1;
  return isPlaced;
}

// Where the whole floor is full there may be room on a table, a shelf or a chair.
bool FloorPlacement::SearchAbove(Search& search) const {
  constexpr float Highest = 1.4f;
  const Vec3 start = search.Start;
  if (HasTag(search.Root, PropTags::FloorBound) || start.y >= Highest) return false;
  search.Start.y = Highest;
  search.Lowest = 0.1f;
  const bool isPlaced = SearchAround(search, Room);
  search.Start = start;
  search.Lowest = -1;
  return isPlaced;
}

// It fell there when there was no room. What stands askew has a bounding box that reaches into others.
bool FloorPlacement::RestsOnPile(const Search& search, Vec3 place) {
  constexpr float Near = 0.005f;
  const auto shape = search.Root.GetComponent<Collider>();
  if (!shape) return false;
  const Bounds own = shape->WorldBounds();
  const Vec3 middle = place + own.Center - search.Root.Position();
  const auto meets = [&](Vec3 center, Vec3 half, auto&& counts) {
    std::array<Ref<Collider>, 64> buffer;
    const auto found =
        Physics::OverlapBox({center, glm::max(half, Vec3()), {}}, buffer, {HouseLayers::UnderFinger, Triggers::Skip});
    return std::ranges::any_of(
        found, [&](const auto& other) { return !other->OwnObject().IsBelow(search.Root) && counts(*other); });
  };
  const auto isInside = [&](const Collider& other) {
    const auto way = Separation(*shape, place, search.Root.Rotation(), other);
    return way && way->Distance > Near;
  };
  return !meets(middle, own.Extents - Near, isInside) &&
         meets(middle - Vec3(0, own.Extents.y, 0), {own.Extents.x - Near, Near, own.Extents.z - Near},
               [](const Collider&) { return true; });
}

// Before the doll whose hand it leaves, or who sits down in its place; beside her where the floor ends before that.
Vec3 FloorPlacement::AwayFromDoll(const Search& search, Vec3 from, const Bounds& doll) const {
  constexpr float Step = 0.1f, Reach = 1.2f;  // metres
  const Bounds own = search.Root.GetComponent<Collider>()->WorldBounds();
  const Vec3 middle = own.Center - search.Root.Position();
  const float front = own.Extents.z - middle.z, before = doll.Min().z - own.Extents.z - middle.z;
  if (before >= front) return {from.x, from.y, std::min(from.z, before)};
  const auto isFree = [&](Vec3 place) {
    std::array<Ref<Collider>, 32> buffer;
    const Box room{place + middle, glm::max(own.Extents - MarginOfError, Vec3()), {}};
    return IsReachable(search, place) &&
           std::ranges::all_of(Physics::OverlapBox(room, buffer, {HouseLayers::Things, Triggers::Skip}),
                               [&](const auto& other) { return other->OwnObject().IsBelow(search.Root); });
  };
  const float depth = std::max(from.z, front), away = doll.Extents.x + own.Extents.x + MarginOfError;
  for (float way = away; way < away + Reach; way += Step)
    for (const float side : {way, -way})
      if (const Vec3 place(doll.Center.x + side - middle.x, from.y, depth); isFree(place)) return place;
  return {from.x, from.y, front};
}

// Onto the highest of what lies below any part of it.
void FloorPlacement::FallOntoPile(const Search& search, Vec3 from) const {
  const auto droppable = search.Root.GetComponent<DollhouseDragAndDroppable>();
  const Bounds own = droppable->Shape()->WorldBounds();
  const Vec3 middle = own.Center - search.Root.Position();
  std::array<Ref<Collider>, 32> around;
  for (const Ref<Collider>& other :
       Physics::OverlapBox({from + middle, own.Extents, {}}, around, {HouseLayers::Things, Triggers::Skip}))
    if (HasTag(other->OwnObject(), CharacterTags::Character) && !other->OwnObject().IsBelow(search.Root))
      from = AwayFromDoll(search, from, other->WorldBounds());
  const Box foot{from + Vec3(middle.x, Physics::ContactOffset, middle.z),
                 glm::max(own.Extents - MarginOfError, Vec3()) * Vec3(1, 0, 1),
                 {}};
  std::array<RayHit, 64> buffer;
  for (const RayHit& below :
       Physics::BoxCastAll(foot, Down, buffer, {.Layers = _placementLayerMask, .OnTriggers = Triggers::Skip})) {
    if (below.Hit->OwnObject().IsBelow(search.Root) || HasTag(below.Hit->OwnObject(), CharacterTags::Character))
      continue;
    droppable->DropTargetPosition = from - Vec3(0, std::max(below.Distance - Physics::ContactOffset, 0.0f), 0);
    return;
  }
}

bool FloorPlacement::FindPlacement(SceneObject& root, std::span<IPlacementSolver* const> solvers, double patience) {
  Vec3 start = root.Position();
  start.y = std::max(start.y, Physics::ContactOffset);  // else no ray from there would meet the floor
  const auto droppable = root.GetComponent<DollhouseDragAndDroppable>();
  const bool isOpening = droppable && droppable->IsSimulatingStartTouch();  // the view may be elsewhere yet
  Search search{root, solvers, start, {}, Time::RealTime() + patience, false, {}};
  search.IsInPicture = !isOpening && search.Seen.Shows(start);
  if (IsReachable(search, search.Start) && TryHere(search, search.Start)) return true;
  if (isOpening && RestsOnPile(search, droppable->PositionBeforeDrag())) {
    droppable->DropTargetPosition = droppable->PositionBeforeDrag();
    return true;
  }
  if (isOpening && s_crowded.contains(IdOf(root))) {
    droppable->DropTargetPosition = droppable->PositionBeforeDrag();
    return false;
  }
  if (TryOldPlace(search) || (!isOpening && SearchAtFront(search)) || SearchAmongToys(search)) return true;
  if ((_sidesFirst && SearchBeside(search, 2)) || SearchBeside(search, 12)) return true;
  search.Floor = Physics::Raycast({search.Start, Down}, {.Layers = HouseLayers::Terrain}).Hit;
  if (!search.Floor)
    search.Floor = Physics::BoxCast({search.Start, {0.1f, 0, 5}, {}}, Down, {.Layers = HouseLayers::Terrain}).Hit;
  if (SearchTables(search) || SearchInFront(search)) return true;
  if (SearchAround(search, Room) || SearchGaps(search) || SearchAbove(search)) return true;
  if (search.IsOver()) return false;

  // A table finds no room in a crowd: it goes back to where it was taken from, or to whatever lies below that by now.
  if (!droppable) return false;
  droppable->HasNoPlace = true;
  root.SetPosition(search.Start);
  if (droppable->IsCreatedFromTray) return false;
  const Vec3 before = droppable->PositionBeforeDrag();
  root.SetPosition(before);
  const bool returns = TryHere(search, before);
  droppable->HasNoPlace = !returns;
  if (returns && !droppable->DropTargetPosition) return true;  // it sits in its slot again
  root.SetPosition(search.Start);
  if (returns) return true;
  if (isOpening) s_crowded.insert(IdOf(root));
  if (!isOpening && SearchGaps(search)) {
    droppable->HasNoPlace = false;
    return true;
  }
  FallOntoPile(search, before);
  return false;
}
