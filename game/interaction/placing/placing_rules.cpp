#include "game/interaction/placing/placing_rules.h"

#include <algorithm>
#include <array>

#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/placement_blocker.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/raycast_helper.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "physics/collider.h"

namespace {
constexpr float ContactOffset = Physics::ContactOffset;
constexpr float Slack = 0.0025f;  // by which things that have stood there before may touch

// When a room opens, what a finger held when it was left hangs in the air, and makes way for what stood there.
bool IsStillToCome(const Collider& other) {
  const auto thing = other.GetAbove<DollhouseDragAndDroppable>();
  return thing && !thing->HasAppeared();
}

Vec3 FootOf(const Collider& part) {
  const Bounds box = part.WorldBounds();
  return box.Center - Vec3(0, box.Extents.y, 0);
}

RayHit TopBelow(const RayHit& top) {
  constexpr float Thickness = 0.02f;
  return Physics::Raycast({top.Point - Vec3(0, Thickness, 0), {0, -1, 0}}, {.Layers = HouseLayers::Surfaces});
}

// Nobody sits on a plate.
RayHit TableBelow(RayHit top) {
  while (top) {
    const auto thing = top.Hit->GetAbove<DollhouseDragAndDroppable>();
    if (!thing || HasTag(thing->OwnObject(), PropTags::FloorBound)) break;
    top = TopBelow(top);
  }
  return top;
}

// On a block in a drawer a mug would be too tall: it comes to stand on the drawer's floor, beside the block.
RayHit UnderRoof(const RayHit& top, float height) {
  for (RayHit floor = top; floor && Surface::WallsAround(floor.Hit->OwnObject()); floor = TopBelow(floor))
    if (height <= Surface::HeadroomOn(floor.Hit->OwnObject(), floor.Hit->WorldBounds().Center.y)) return floor;
  return top;
}
}  // namespace

const char* NameOf(Fault fault) {
  constexpr const char* Names[] = {"None",     "OtherRoom", "OutOfPicture", "Refused",    "StillComing",
                                   "InTheWay", "Hidden",    "HidesFace",    "HidesTarget"};
  return Names[size_t(fault)];
}

Event<const SceneObject&, Vec3, Fault> PlacingRules::Judged;

PlacingRules::PlacingRules(const SceneObject& thing, const PlacingNeeds& needs)
    : _thing(thing),
      _shape(thing.GetComponent<Collider>()),
      _droppable(thing.GetComponent<DollhouseDragAndDroppable>()),
      _needs(needs) {}

// ---- Where on a top ----

// What is broader than that stands in its middle.
Vec3 PlacingRules::Within(const Bounds& top, const Bounds& own, Vec3 place) const {
  const Vec3 room = glm::max(top.Extents - own.Extents, Vec3());
  const Vec3 middle = top.Center - own.Center + _shape->WorldBounds().Center;
  const Vec3 within = glm::clamp(place, middle - room, middle + room);
  return {within.x, place.y, within.z};
}

// As near as there is room between what stands there; without any, toys make way.
Vec3 PlacingRules::OnEdge(const Bounds& top, Vec3 place) const {
  constexpr float Thigh = 0.15f, Hips = 0.12f, Step = 0.06f, Reach = 0.6f;  // metres
  const float room = std::max(top.Extents.x - Hips, 0.0f), depth = top.Min().z + std::min(Thigh, top.Extents.z);
  const auto edge = [&](float side) {
    return Vec3(std::clamp(place.x + side, top.Center.x - room, top.Center.x + room), place.y, depth);
  };
  for (const Toys toys : {Toys::Stay, Toys::MakeWay})
    for (float way = 0; way < Reach; way += Step)
      for (const float side : {way, -way})
        if (HasRoom(edge(side), Occasion::LetGo, toys)) return edge(side);
  return edge(0);
}

RayHit PlacingRules::RestOn(RayHit ground) const {
  if (!_needs.Surfaces.Has(ground.Hit->OwnObject().Layer())) return ground;
  ground = UnderRoof(ground, _shape->WorldBounds().Size().y);
  if (!ground.Hit->GetComponent<ISurface>()) return ground;
  if (SitsAt(ground.Point)) {
    const RayHit table = TableBelow(ground);
    if (!table) return ground;
    ground = table;
    ground.Point = OnEdge(table.Hit->WorldBounds(), table.Point);
  } else if (const std::optional<Bounds> inside = Surface::WallsAround(ground.Hit->OwnObject())) {
    ground.Point = Within(*inside, WholeOf(*_thing), ground.Point);
  } else {
    RayHit slid = ground;
    slid.Point = Within(ground.Hit->WorldBounds(), _shape->WorldBounds(), ground.Point);
    if (slid.Point == ground.Point) return ground;
    const bool isDoll = _needs.SitsAbove < Unlimited;  // would step off it
    if (isDoll || (HasRoom(slid.Point, Occasion::LetGo, Toys::Stay) && !IsHidden(slid, Enough::Most))) return slid;
  }
  return ground;
}

// ---- The rules ----

Fault PlacingRules::WhyNot(const RayHit& ground, Occasion occasion, std::optional<float> foot) const {
  const Fault fault = Judge(ground, occasion, foot ? *foot : _shape->WorldBounds().Min().y);
  Judged(*_thing, ground.Point, fault);
  return fault;
}

Fault PlacingRules::Judge(const RayHit& ground, Occasion occasion, float foot) const {
  if (!_needs.Surfaces.Has(ground.Hit->OwnObject().Layer())) return Fault::InTheWay;
  const Vec3 place = ground.Point, half = _shape->WorldBounds().Extents;
  const Bounds there{place + Vec3(0, half.y, 0), half};
  const auto locks = CoreServices::Get<PlacementLockService>();
  if (IsRefused(ground, occasion, foot)) return Fault::Refused;
  if (locks && locks->IsPlacementLocked(there)) return Fault::StillComing;
  const bool movesToys = MovesToys(occasion) || (occasion != Occasion::Returns && SitsAt(place));
  if (!HasRoom(place, occasion, movesToys ? Toys::MakeWay : Toys::Stay)) return Fault::InTheWay;
  if (MovesToys(occasion) && !FewMakeWay(place)) return Fault::InTheWay;
  if (occasion == Occasion::Returns) return Fault::None;
  if (place.z < 0) return Fault::OtherRoom;  // on a cake at the edge of the floor: it would hang out of the house
  if (IsStillComing(ground.Hit->OwnObject())) return Fault::StillComing;
  const bool isLetGo = occasion != Occasion::Held;
  // Asked first, for this takes the least time, and in a full room most places fail here.
  if (isLetGo && occasion != Occasion::Unseen && IsAmongDolls(ground) && !ShowsFaces(place, occasion))
    return Fault::HidesFace;
  // Nobody looks for it behind a shut door.
  const bool mayHide = occasion == Occasion::Unseen && !Surface::WallsAround(ground.Hit->OwnObject());
  if (IsHidden(ground, mayHide ? Enough::Corner : Enough::Most)) return Fault::Hidden;
  if (occasion != Occasion::Unseen) {
    if (IsBesideComing(there)) return Fault::Hidden;
    if (isLetGo && HidesTarget(there)) return Fault::HidesTarget;
  }
  // At the ends of a floor the view cannot glide on, and no finger would get it out from behind a button. While it is
  // held these are out of the way.
  if (!isLetGo) return Fault::None;
  if (!_picture) _picture.emplace();
  return _picture->IsCovered(there.Center) ? Fault::OutOfPicture : Fault::None;
}

Bounds PlacingRules::BoxAt(Vec3 place) const {
  const Vec3 half = _shape->WorldBounds().Extents;
  return {place + Vec3(0, half.y - (SitsAt(place) ? Sitting : 0), 0), half};
}

const Faces& PlacingRules::FacesAround() const {
  if (!_faces) _faces.emplace(*_thing);
  return *_faces;
}

bool PlacingRules::HidesFaces(Vec3 place, Occasion occasion) const {
  if (!HasTag(*_thing, CharacterTags::Character) || (occasion != Occasion::LetGo && occasion != Occasion::Crowded))
    return false;
  const Bounds there = BoxAt(place);
  return (occasion == Occasion::LetGo && FacesAround().TouchesArms(there)) ||
         FacesAround().LossAmongFriends(there) > Faces::Corner;
}

bool PlacingRules::ShowsFaces(Vec3 place, Occasion occasion) const {
  const Bounds there = BoxAt(place);
  if (HasTag(*_thing, CharacterTags::Character))
    return occasion == Occasion::Appears ||
           (!HidesFaces(place, occasion) && FacesAround().Loss(there) <= Faces::Corner);
  const auto isBehindDoll = [&](float side) {
    return FacesAround().IsBehindDoll(there.Center + there.Extents * Vec3(side, 0, 0));
  };
  return FacesAround().Loss(there) == 0 && !isBehindDoll(-0.5f) && !isBehindDoll(0) && !isBehindDoll(0.5f);
}

// A doll anywhere, all else on the floor, or on the catwalk, which is one step higher.
bool PlacingRules::IsAmongDolls(const RayHit& ground) const {
  constexpr float Step = 0.15f;  // metres
  const SceneObject& top = ground.Hit->OwnObject();
  if (top.Layer() == HouseLayers::Terrain || HasTag(*_thing, CharacterTags::Character)) return true;
  return !top.GetAbove<DollhouseDragAndDroppable>() && ground.Point.y < Step;
}

// The wall to the next room hides things, too: at the side of the picture one sees a strip of that.
bool PlacingRules::IsHidden(const RayHit& ground, Enough seen) const {
  const LayerMask layers = _needs.Obstacles | HouseLayers::Walls;
  if (HiddenBehind(*_shape, ground, layers, seen)) return true;
  if (HasTag(*_thing, PropTags::FloorBound)) return false;
  return std::ranges::any_of(_stack, [&](const Ref<Collider>& part) {  // the mug on a plate is seen, too
    if (!part || part->GetAbove<DollhouseDragAndDroppable>() == _droppable || !part->OwnObject().IsActive())
      return false;
    RayHit there = ground;
    there.Point += FootOf(*part) - FootOf(*_shape);
    const Ref<Collider> hiding = HiddenBehind(*part, there, layers, seen);
    return hiding && !hiding->OwnObject().IsBelow(*_thing);  // but not what lies there beside it
  });
}

// What still falls hides as much as if it were there; and no doll comes to stand before it. Friends are judged by
// their faces.
bool PlacingRules::IsBesideComing(const Bounds& there) const {
  const auto locks = CoreServices::Get<PlacementLockService>();
  const bool isDoll = HasTag(*_thing, CharacterTags::Character);
  const auto isFriend = [&](int32_t id) {
    return isDoll && std::ranges::any_of(Tag(CharacterTags::Character).GetElements<SceneObject>(),
                                         [&](const auto& doll) { return doll->InstanceId() == id; });
  };
  return locks && std::ranges::any_of(locks->LockedAreas(), [&](const auto& locked) {
           const auto& [id, other] = locked;
           return (Covers(other, there) || (isDoll && Covers(there, other))) && id != _thing->InstanceId() &&
                  !isFriend(id);
         });
}

// A jug does not come to stand before the glass that it has filled.
bool PlacingRules::HidesTarget(const Bounds& there) const {
  const auto handler = _thing->GetComponent<InteractionHandler>();
  return handler && std::ranges::any_of(handler->Solvers(), [&](const auto& solver) {
           const auto* hovering = dynamic_cast<const HoverSolver*>(&solver->Acting());
           const Ref<SceneObject> target = hovering ? hovering->Target() : nullptr;
           const auto shape = target ? target->GetComponent<Collider>() : nullptr;
           return shape && Covers(there, shape->WorldBounds());
         });
}

bool PlacingRules::IsRefused(const RayHit& ground, Occasion occasion, float foot) const {
  const auto surface = ground.Hit->GetComponent<ISurface>();
  const Vec3 way = ground.Point - _shape->WorldBounds().Center;
  if (surface && !surface->CanBePlaced(*_shape, _needs.Mode, {way.x, 0, way.z})) return true;
  if (IsBlocked(ground.Point, foot)) return true;
  if (occasion == Occasion::Returns) return false;
  const auto board = ground.Hit->GetComponent<Surface>();
  if (board && Surface::WallsAround(board->OwnObject()) && !board->HasRoomFor(*_thing)) return true;
  const auto top = HasTag(*_thing, CharacterTags::Character) ? ground.Hit->GetComponent<IAnchor>() : nullptr;
  const Ref<SceneObject> support = top ? ThingOf(*top) : nullptr;
  if (support && HasTag(*support, PropTags::Seat)) return true;  // nobody stands on a chair
  // A cake in a hand goes with the doll, and what fell on it would stay behind in the air.
  const auto carrier = ground.Hit->GetAbove<DollhouseDragAndDroppable>();
  return carrier && IsCarriedByDoll(carrier->OwnObject());
}

bool PlacingRules::IsBlocked(Vec3 place, float foot) const {
  const Vec3 above(place.x, std::max(foot, place.y + ContactOffset), place.z);
  const RayHit met =
      RaycastHelper::RaycastExceptSelf(*_thing, above, RaycastHelper::Down(), {HouseLayers::PlacementBlockers});
  const auto blocker = met ? met.Hit->GetComponent<PlacementBlocker>() : nullptr;
  return blocker && met.Point.y > place.y && blocker->IsPlacementBlocked(*_thing);
}

// For the thing and all that it carries.
bool PlacingRules::HasRoom(Vec3 place, Occasion occasion, Toys toys) const {
  if (_stack.empty()) _stack = SolidsInStack(*_thing);
  return std::ranges::none_of(_stack, [&](const Ref<Collider>& part) {
    if (!part || !part->OwnObject().IsActive()) return false;  // what still sleeps on it looks for itself
    const Vec3 way = place + Vec3(0, ContactOffset, 0) - FootOf(*_shape);
    return Overlaps(*part, part->WorldBounds().Center + way, occasion, toys);
  });
}

bool PlacingRules::Overlaps(const Collider& part, Vec3 center, Occasion occasion, Toys toys) const {
  const auto* box = dynamic_cast<const BoxCollider*>(&part);
  Vec3 half = box ? box->Size() * part.OwnObject().Scale() / 2.0f : part.WorldBounds().Extents;
  const Vec3 inner = glm::max(half - Slack, Vec3());
  if (occasion == Occasion::Returns) half = inner;
  std::array<Ref<Collider>, 64> buffer;  // a table meets all that stands on it, too
  const Quat rotation = box ? part.OwnObject().Rotation() : Quat();
  // What was pushed out of a wall still touches it.
  if (!Physics::OverlapBox({center, inner, rotation}, buffer, {HouseLayers::Walls, Triggers::Skip}).empty())
    return true;
  const auto found = Physics::OverlapBox({center, half, rotation}, buffer, {_needs.Obstacles});
  return std::ranges::any_of(found, [&](const Ref<Collider>& other) {
    if (other->OwnObject().IsBelow(*_thing) || IsStillComing(other->OwnObject())) return false;
    if (occasion == Occasion::Returns && IsStillToCome(*other)) return false;
    const auto toy = toys == Toys::MakeWay ? other->GetAbove<DollhouseDragAndDroppable>() : nullptr;
    return !toy || !MakesWayFor(*_thing, toy->OwnObject());
  });
}

// A few small things find another place; a pile of cushions with all that lies on it may not.
bool PlacingRules::FewMakeWay(Vec3 place) const {
  constexpr size_t MostToys = 3;
  const auto toys = ToysInTheWay(*_thing, _thing->Position() + place - FootOf(*_shape));
  return toys.size() <= MostToys && std::ranges::all_of(toys, [](const Ref<SceneObject>& toy) {
           const auto attachment = toy->GetComponent<IAttachment>();
           return attachment && AttachmentsExtensions::GetChildren(*attachment, true).empty();
         });
}

Fault PlacingRules::WhyNotFrom(Vec3 hand, Vec3 place, const Sight* picture) const {
  const Vec3 middle = _shape ? _shape->WorldBounds().Center - _thing->Position() : Vec3();
  const bool isShown = !picture || picture->IsBetweenSides(place + middle);
  const Fault fault = !isShown                                      ? Fault::OutOfPicture
                      : !IsReachable(hand + middle, place + middle) ? Fault::OtherRoom
                                                                    : Fault::None;
  if (fault != Fault::None) Judged(*_thing, place, fault);
  return fault;
}

// What was held in front of the house could go around the wall.
bool PlacingRules::IsReachable(Vec3 from, Vec3 to) const {
  constexpr float Ceiling = 2;  // walls end above that
  const QueryFilter walls{HouseLayers::Walls, Triggers::Skip};
  const float height = std::min(from.y, Ceiling);
  for (const float depth : {from.z, to.z})
    if (Physics::Linecast({from.x, height, depth}, {to.x, height, to.z}, walls)) return false;
  std::array<Ref<Collider>, 1> wall;
  const Vec3 half = _shape ? glm::max(_shape->WorldBounds().Extents - Slack, Vec3()) : Vec3();
  return Physics::OverlapBox({to, half, {}}, wall, walls).empty();
}
