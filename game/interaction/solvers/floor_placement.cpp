#include "game/interaction/solvers/floor_placement.h"

#include <algorithm>
#include <array>
#include <unordered_set>

#include "game/core/house_layers.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/stack_boxes.h"
#include "game/interaction/placing/nearby_places.h"
#include "game/interaction/solvers/placement_blocker.h"
#include "game/interaction/solvers/raycast_helper.h"
#include "game/interaction/solvers/stacking_solver.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(FloorPlacement, "Vantor.VIX.InteractionSolvers.FloorPlacement") {
  type.Field("PlacementLayerMask", &FloorPlacement::_placementLayerMask);
  type.Field("SidesFirst", &FloorPlacement::_sidesFirst);
}

namespace {
constexpr float MarginOfError = 0.0025f;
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
  if (IsStillComing(hit.Hit->OwnObject())) return false;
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

bool FloorPlacement::IsReachable(const Search& search, Vec3 place) {
  return search.Rules.WhyNotFrom(search.Start, place, search.IsInPicture ? &search.Seen : nullptr) == Fault::None;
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
// be before that. What was carried up from the floor is not meant to go back there.
bool FloorPlacement::TryOldPlace(const Search& search) const {
  constexpr float Aside = 0.3f, Before = 0.8f, Step = 0.05f;
  const auto droppable = search.Root.GetComponent<DollhouseDragAndDroppable>();
  if (!droppable || droppable->IsSimulatingStartTouch() || droppable->IsCreatedFromTray) return false;
  const Vec3 before = droppable->PositionBeforeDrag(), way = before - search.Start;
  if (std::abs(way.x) > Aside || std::abs(way.z) > Before || !IsReachable(search, before)) return false;
  const RayHit below = RaycastHelper::RaycastExceptSelf(search.Root, search.Start, Down, {HouseLayers::Ground});
  if (below && before.y < Step && below.Point.y > before.y + Step) return false;
  search.Root.SetPosition(before);
  const bool isPlaced = TryHere(search, before);
  if (!isPlaced || droppable->DropTargetPosition) search.Root.SetPosition(search.Start);  // it glides there
  return isPlaced;
}

// A child that puts a chair among toys wants it there, and not in the next free corner.
bool FloorPlacement::SearchAmongToys(Search& search) const {
  constexpr float Beside = 0.2f, Near = 0.8f;
  const auto droppable = search.Root.GetComponent<DollhouseDragAndDroppable>();
  if (!droppable || droppable->IsSimulatingStartTouch() || !HasTag(search.Root, PropTags::FloorBound)) return false;
  if (SearchNearest(search, Beside)) return true;
  droppable->MovesToys = true;
  search.Root.SetPosition(search.Start);
  const bool isPlaced =
      (IsReachable(search, search.Start) && TryHere(search, search.Start)) || SearchNearest(search, Near);
  droppable->MovesToys = false;
  return isPlaced;
}

// As high as it was held, if nothing but a rim is in the way: a sink takes a plate from above.
Vec3 FloorPlacement::FromAbove(const Search& search, Vec3 place) {
  constexpr float Rim = 0.1f;
  const Vec3 above(place.x, search.Start.y, place.z);
  if (above.y <= place.y) return place;
  const RayHit below = RaycastHelper::RaycastExceptSelf(search.Root, above, Down,
                                                        {.Layers = HouseLayers::Ground | HouseLayers::Touchable});
  return below && below.Point.y < place.y + Rim ? above : place;
}

// The nearest place of the room that the thing's solvers take.
bool FloorPlacement::SearchNearest(Search& search, float farthest) const {
  constexpr float Near = 0.08f, AtFirst = 0.6f;  // few have to look at the whole room
  constexpr int MostTries = 400;
  const auto droppable = search.Root.GetComponent<DollhouseDragAndDroppable>();
  PlaceWish wish{.Thing = search.Root,
                 .Hand = search.Start,
                 .IsLetGo = !droppable || !droppable->IsSimulatingStartTouch(),
                 .SidesFirst = _sidesFirst,
                 .MovesToys = droppable && droppable->MovesToys};
  for (const IPlacementSolver* solver : search.Solvers)
    if (const auto* stacking = dynamic_cast<const StackingSolver*>(solver)) wish.SitsAbove = stacking->SitsAbove();
  std::vector<Vec3> refused;
  for (float tried = -1, reach = std::min(AtFirst, farthest); tried < farthest;
       tried = std::exchange(reach, farthest)) {
    search.Root.SetPosition(search.Start);
    for (const auto& [place, way, isSpecial] : NearbyPlaces(wish, reach)) {
      if (search.IsOver() || refused.size() == MostTries) return false;
      const auto isNear = [&](Vec3 other) { return glm::distance(place, other) < Near; };
      if (way <= tried || (!isSpecial && std::ranges::any_of(refused, isNear)) || !IsReachable(search, place)) continue;
      refused.push_back(place);
      const Vec3 from = FromAbove(search, place);
      search.Root.SetPosition(from);
      if (!TryHere(search, from)) continue;
      if (droppable && droppable->DropTargetPosition) search.Root.SetPosition(search.Start);  // it glides there
      return true;
    }
  }
  return false;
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
  // A doll has held it half through the wall.
  for (const Ref<Collider>& wall :
       Physics::OverlapBox({from + middle, own.Extents, {}}, around, {HouseLayers::Walls, Triggers::Skip}))
    if (const auto out = Separation(*droppable->Shape(), from, search.Root.Rotation(), *wall))
      from += out->Direction * out->Distance;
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
    if (below.Distance <= 0 && below.Hit->WorldBounds().Max().y > foot.Center.y) continue;  // it stands beside
    droppable->DropTargetPosition = from - Vec3(0, std::max(below.Distance - Physics::ContactOffset, 0.0f), 0);
    return;
  }
}

bool FloorPlacement::FindPlacement(SceneObject& root, std::span<IPlacementSolver* const> solvers, double patience) {
  Vec3 start = root.Position();
  start.y = std::max(start.y, Physics::ContactOffset);  // else no ray from there would meet the floor
  const auto droppable = root.GetComponent<DollhouseDragAndDroppable>();
  const bool isOpening = droppable && droppable->IsSimulatingStartTouch();  // the view may be elsewhere yet
  Search search{root, solvers, start, PlacingRules(root), {}, Time::RealTime() + patience, false};
  search.IsInPicture = !isOpening && search.Seen.Shows(start);
  if (IsReachable(search, search.Start) && TryHere(search, search.Start)) return true;
  if (isOpening && droppable->CanStay()) {
    droppable->DropTargetPosition = droppable->PositionBeforeDrag();
    return true;
  }
  if (isOpening && s_crowded.contains(IdOf(root))) {
    droppable->DropTargetPosition = droppable->PositionBeforeDrag();
    return false;
  }
  if (TryOldPlace(search) || (!isOpening && SearchAtFront(search)) || SearchAmongToys(search)) return true;
  if (SearchNearest(search)) return true;
  if (search.IsOver()) return false;

  // A table finds no room in a crowd: it goes back to where it was taken from, or to whatever lies below that by now.
  if (!droppable) return false;
  droppable->HasNoPlace = true;
  root.SetPosition(search.Start);
  if (droppable->IsCreatedFromTray || droppable->MakesWay) return false;
  const Vec3 before = droppable->PositionBeforeDrag();
  root.SetPosition(before);
  const bool returns = TryHere(search, before);
  droppable->HasNoPlace = !returns;
  if (returns && !droppable->DropTargetPosition) return true;  // it sits in its slot again
  root.SetPosition(search.Start);
  if (returns) return true;
  if (isOpening) s_crowded.insert(IdOf(root));
  if (!isOpening && SearchNearest(search)) {
    droppable->HasNoPlace = false;
    return true;
  }
  FallOntoPile(search, before);
  return false;
}
