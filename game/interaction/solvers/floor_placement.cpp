#include "game/interaction/solvers/floor_placement.h"

#include <algorithm>
#include <array>
#include <unordered_set>

#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/containers/container.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/faces.h"
#include "game/interaction/placing/nearby_places.h"
#include "game/interaction/placing/placement_blocker.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/placing_rules.h"
#include "game/interaction/placing/raycast_helper.h"
#include "game/interaction/placing/sight.h"
#include "game/interaction/solvers/friends_make_way.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "loop/session.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(FloorPlacement, "Vantor.VIX.InteractionSolvers.FloorPlacement") {
  type.Field("PlacementLayerMask", &FloorPlacement::_placementLayerMask);
  type.Field("SidesFirst", &FloorPlacement::_sidesFirst);
}

namespace {
constexpr float MarginOfError = 0.0025f, Floor = 0.05f;  // metres
const Vec3 Down(0, -1, 0);

// What found no place when its room was opened: it stays there, and does not look around again at each visit.
std::unordered_set<SerializableGuid> s_crowded;
const SessionReset s_crowdedReset([] { s_crowded.clear(); });

// A finger is always in the picture, also where it holds a thing half outside.
bool IsInHand(const SceneObject& thing) {
  const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
  return held && held->EventData() && held->EventData()->Hit.Source;
}

// A doll, and the cushion on which it sits: on the edge of that nothing would lie well.
Bounds WithCushion(const Collider& doll) {
  Bounds both = doll.WorldBounds();
  const Ref<SceneObject> seat = SupportOf(doll.OwnObject());
  const auto shape = seat && MakesWayFor(doll.OwnObject(), *seat) ? seat->GetComponent<Collider>() : nullptr;
  if (shape) both.Include(shape->WorldBounds());
  return both;
}

// Or the floor that she dances on.
Ref<SceneObject> SeatOf(const SceneObject& doll) {
  const Ref<IAnchor> holder = HolderOf(doll);
  return holder && !holder->Root()->GetComponent<ISurface>() ? ThingOf(*holder) : nullptr;
}

SerializableGuid IdOf(const SceneObject& thing) {
  const Ref<ObjectProxy> placeholder = thing.GetAbove<ObjectProxy>();
  return placeholder ? placeholder->ID() : SerializableGuid();
}
}  // namespace

class FloorPlacement::Search {
 public:
  Search(const FloorPlacement& settings, const LetGo& thing, Occasion occasion);
  std::optional<RestingPlace> Find();
  std::optional<RestingPlace> FindAgain();  // its room opens
  std::optional<RestingPlace> WhereItIsHeld() { return IsReachable(_start) ? At(_start) : std::nullopt; }

 private:
  bool IsOver() const { return _thing.Patience && *_thing.Patience <= 0; }
  bool IsReachable(Vec3 place) const;
  bool IsTaken(Vec3 place) const;
  std::optional<RestingPlace> At(Vec3 place);
  std::optional<RestingPlace> AtOldPlace();
  std::optional<RestingPlace> AtFront();
  std::optional<RestingPlace> AmongToys();
  std::optional<RestingPlace> AmongFriends();
  std::optional<RestingPlace> WhereFriendsMakeWay();
  std::optional<HopsAside> FindHopsFor(Vec3 place);
  bool MayHopTo(const RestingPlace& rest) const;
  std::optional<RestingPlace> Nearest(float farthest = Unlimited);
  std::optional<RestingPlace> NowhereInSight();
  Vec3 FromAbove(Vec3 place) const;
  bool SitsBeforeFace(const RestingPlace& rest) const;
  Vec3 AwayFromDoll(Vec3 from, const Bounds& doll) const;
  float OutOfToys(Vec3 from) const;
  std::optional<RestingPlace> OntoPile(Vec3 from) const;

  const FloorPlacement& _settings;
  const LetGo& _thing;
  const SceneObject& _root;
  Vec3 _start;
  Occasion _occasion;
  std::vector<std::pair<IPlacementSolver*, PlacingRules>> _solvers;
  PlacingRules _rules;
  Sight _seen;
  bool _isInPicture;                       // where it starts; then so must all places be
  std::optional<FriendsMakeWay> _friends;  // none: nobody is asked
  std::vector<Vec3> _inVain;               // places from which toys were to make way, and have found no other
};

FloorPlacement::Search::Search(const FloorPlacement& settings, const LetGo& thing, Occasion occasion)
    : _settings(settings),
      _thing(thing),
      _root(thing.Thing),
      _start(thing.From.x, std::max(thing.From.y, Physics::ContactOffset), thing.From.z),  // a ray down meets the floor
      _occasion(occasion),
      _rules(thing.Thing) {
  const bool isOpening = occasion == Occasion::Returns;  // the view may be elsewhere yet
  _isInPicture = !isOpening && (IsInHand(_root) || _seen.IsBetweenSides(_start));
  for (IPlacementSolver* solver : thing.Solvers) _solvers.emplace_back(solver, PlacingRules(_root, solver->Needs()));
}

std::optional<RestingPlace> FloorPlacement::Search::At(Vec3 place) {
  if (_thing.Patience) --*_thing.Patience;
  const Vec3 above(place.x, std::max(place.y, Physics::ContactOffset), place.z);
  QueryFilter filter{.Layers = _settings._placementLayerMask};
  RayHit hit = RaycastHelper::RaycastExceptSelf(_root, above, Down, filter);
  if (!hit || HasTag(hit.Hit->OwnObject(), PropTags::PlacementIgnored)) return {};
  const auto blocker = hit.Hit->IsTrigger() ? hit.Hit->GetComponent<PlacementBlocker>() : nullptr;
  if (blocker) {
    if (blocker->IsPlacementBlocked(_root)) return {};
    filter.OnTriggers = Triggers::Skip;
    hit = RaycastHelper::RaycastExceptSelf(_root, above, Down, filter);
    if (!hit) return {};
  }
  for (const auto& [solver, rules] : _solvers) {
    std::optional<RestingPlace> rest = solver->FindRest({place, hit, _occasion, rules});
    if (!rest || !MayHopTo(*rest)) continue;
    rest->Solver = solver;
    if (!MovesToys(_occasion)) return rest;
    const auto hops = FindHopsFor(rest->Position);
    if (!hops) return {};
    rest->MakeWay = *hops;
    return rest;
  }
  return {};
}

// Whoever makes way stays near: a child looks for it where it stood. Who stands goes on standing, and who dances there.
bool FloorPlacement::Search::MayHopTo(const RestingPlace& rest) const {
  if (!_thing.IsHop) return true;
  const Vec3 here = _root.Position();
  if (glm::distance(rest.Position, here) > FriendsMakeWay::Farthest || (here.y < Floor && rest.Position.y > Floor))
    return false;
  return !HasTag(_root, CharacterTags::Character) || (rest.Holder ? ThingOf(*rest.Holder) : nullptr) == SeatOf(_root);
}

// That takes long: few toys are asked in vain, and not again from almost the same place.
std::optional<HopsAside> FloorPlacement::Search::FindHopsFor(Vec3 place) {
  constexpr size_t MostInVain = 4;
  constexpr float Near = 0.3f;  // metres
  std::optional<HopsAside> hops = _friends ? _friends->FindHops(place) : HopsAside();
  const std::vector<Ref<SceneObject>> toys = ToysInTheWay(_root, place);
  if (!hops || toys.empty()) return hops;
  const auto isNear = [&](Vec3 other) { return glm::distance(place, other) < Near; };
  if (_inVain.size() == MostInVain || std::ranges::any_of(_inVain, isNear)) return {};
  std::vector<AssumedPlace> friends;
  for (const ToyHop& hop : *hops) friends.emplace_back(*hop.Toy, hop.Place.Position);
  const auto more = FindHops(toys, _root, place, _thing.Patience);
  if (more)
    hops->insert(hops->end(), more->begin(), more->end());
  else
    _inVain.push_back(place), hops.reset();
  return hops;
}

bool FloorPlacement::Search::IsReachable(Vec3 place) const {
  return _rules.WhyNotFrom(_start, place, _isInPicture ? &_seen : nullptr) == Fault::None;
}

// By what is still coming. Told at once: a toy that makes way for a doll looks first where she will stand.
bool FloorPlacement::Search::IsTaken(Vec3 place) const {
  const auto locks = CoreServices::Get<PlacementLockService>();
  const auto shape = _root.GetComponent<Collider>();
  if (!locks || !shape) return false;
  const Bounds own = shape->WorldBounds();
  return locks->IsPlacementLocked({own.Center + place - _root.Position(), own.Extents});
}

// What is held before the house comes in at the same place of the picture.
std::optional<RestingPlace> FloorPlacement::Search::AtFront() {
  constexpr float Edge = 0.02f;
  const auto shape = _root.GetComponent<Collider>();
  const float depth = shape ? shape->WorldBounds().Extents.z + Edge : 0;
  if (_start.z >= depth) return {};
  _start.z = depth;
  return WhereItIsHeld();
}

// Whoever is lifted from among instruments and let go there again stands there again. What a finger points at may well
// be before that. What was carried up from the floor is not meant to go back there.
std::optional<RestingPlace> FloorPlacement::Search::AtOldPlace() {
  constexpr float Aside = 0.3f, Near = 0.4f, Before = 0.8f, Step = 0.05f, Lower = 0.8f;
  if (!_thing.Before) return {};
  const Vec3 before = *_thing.Before, way = before - _start;
  const bool stood = HasTag(_root, CharacterTags::Character) && before.y < Step;  // moved a step, she goes there
  if (std::abs(way.x) > Aside || std::abs(way.z) > (stood ? Near : Before) || !IsReachable(before)) return {};
  if (way.y > Lower) return {};  // taken down from the fridge
  const RayHit below = RaycastHelper::RaycastExceptSelf(_root, _start, Down, {HouseLayers::Ground});
  if (below && before.y < Step && below.Point.y > before.y + Step) return {};
  return At(before);
}

// A child that puts a chair among toys wants it there, and not in the next free corner.
std::optional<RestingPlace> FloorPlacement::Search::AmongToys() {
  constexpr float Beside = 0.2f, Near = 0.8f;
  if (!HasTag(_root, PropTags::FloorBound)) return {};
  if (auto place = Nearest(Beside)) return place;
  _occasion = Occasion::Crowded;
  std::optional<RestingPlace> place = WhereItIsHeld();
  if (!place) place = Nearest(Near);
  _occasion = Occasion::LetGo;
  return place;
}

// Rather arm in arm, where toys hop aside, or in the place of a friend, than at the other end of the room.
std::optional<RestingPlace> FloorPlacement::Search::AmongFriends() {
  constexpr float Near = 0.55f, ArmInArm = 0.4f;  // metres
  if (!HasTag(_root, CharacterTags::Character)) return {};
  std::optional<RestingPlace> place = Nearest(Near);
  _occasion = Occasion::Crowded;
  if (!place) place = Nearest(ArmInArm);
  if (!place) place = WhereFriendsMakeWay();
  _occasion = Occasion::LetGo;
  return place;
}

// As toys do: whoever does nothing else, and would hide a face then, or be hidden.
std::optional<RestingPlace> FloorPlacement::Search::WhereFriendsMakeWay() {
  Search without(_settings, _thing, Occasion::Crowded);
  Search theirs(_settings, _thing, Occasion::LetGo);  // no toy makes way for a friend who does
  without._friends.emplace(_thing.Thing, _start, [&](Vec3 place) { return theirs.At(place); });
  return without.Nearest();
}

// As high as it was held, if nothing but a rim is in the way: a sink takes a plate from above.
Vec3 FloorPlacement::Search::FromAbove(Vec3 place) const {
  constexpr float Rim = 0.1f;
  const Vec3 above(place.x, _start.y, place.z);
  if (above.y <= place.y) return place;
  const RayHit below =
      RaycastHelper::RaycastExceptSelf(_root, above, Down, {.Layers = HouseLayers::Ground | HouseLayers::Touchable});
  return below && below.Point.y < place.y + Rim ? above : place;
}

// Nobody has pointed at that seat or bed.
bool FloorPlacement::Search::SitsBeforeFace(const RestingPlace& rest) const {
  const auto shape = _root.GetComponent<Collider>();
  if (!rest.Holder || _occasion == Occasion::Unseen || _occasion == Occasion::Returns || !shape ||
      !HasTag(_root, CharacterTags::Character))
    return false;
  if (AttachmentsExtensions::IsPlaceOfKind(*rest.Holder, PropTags::Bed)) return true;
  const Vec3 half = shape->WorldBounds().Extents;
  return AttachmentsExtensions::IsPlaceOfKind(*rest.Holder, PropTags::Seat) &&
         Faces(_root).Loss({rest.Position + Vec3(0, half.y - Sitting, 0), half}) > Faces::Corner;
}

// The nearest place of the room that the thing's solvers take.
std::optional<RestingPlace> FloorPlacement::Search::Nearest(float farthest) {
  constexpr float AtFirst = 0.6f, OnFloor = 0.1f;                              // few have to look at the whole room
  const float near = HasTag(_root, CharacterTags::Character) ? 0.15f : 0.08f;  // no use to look there again
  constexpr int MostTries = 1000;
  PlaceWish wish{.Thing = _root,
                 .Hand = _start,
                 .IsLetGo = _occasion != Occasion::Returns,
                 .SidesFirst = _settings._sidesFirst,
                 .MovesToys = MovesToys(_occasion)};
  if (_thing.IsHop) farthest = std::min(farthest, FriendsMakeWay::Farthest);
  if (_thing.IsHop && _root.Position().y < Floor) wish.Where = PlaceWish::OnFloor;
  if (_thing.IsHop && SeatOf(_root)) wish.Where = PlaceWish::OnSeats;
  for (const IPlacementSolver* solver : _thing.Solvers)
    wish.SitsAbove = std::min(wish.SitsAbove, solver->Needs().SitsAbove);
  std::vector<Vec3> refused;
  for (float tried = -1, reach = std::min(AtFirst, farthest); tried < farthest;
       tried = std::exchange(reach, farthest)) {
    for (const auto& [place, way, isSpecial, isSeat] : NearbyPlaces(wish, reach)) {
      if (IsOver() || refused.size() == MostTries) return {};
      const auto isNear = [&](Vec3 other) { return glm::distance(place, other) < near; };
      if (way <= tried || (!isSpecial && std::ranges::any_of(refused, isNear))) continue;
      const bool isFloor = !isSeat && place.y < OnFloor;
      if (isFloor && (IsTaken(place) || _rules.HidesFaces(place, _occasion))) continue;
      if (!IsReachable(place)) continue;
      refused.push_back(place);
      if (auto rest = At(FromAbove(place)); rest && !SitsBeforeFace(*rest)) return rest;
    }
  }
  return {};
}

// Before the doll whose hand it leaves, or who sits down in its place; beside her where the floor ends before that.
Vec3 FloorPlacement::Search::AwayFromDoll(Vec3 from, const Bounds& doll) const {
  constexpr float Step = 0.1f, Reach = 1.2f;  // metres
  const Bounds own = _root.GetComponent<Collider>()->WorldBounds();
  const Vec3 middle = own.Center - _root.Position();
  const float front = own.Extents.z - middle.z, before = doll.Min().z - own.Extents.z - middle.z;
  if (before >= front) return {from.x, from.y, std::min(from.z, before)};
  const auto isFree = [&](Vec3 place) {
    std::array<Ref<Collider>, 32> buffer;
    const Box room{place + middle, glm::max(own.Extents - MarginOfError, Vec3()), {}};
    return IsReachable(place) &&
           std::ranges::all_of(Physics::OverlapBox(room, buffer, {HouseLayers::Things, Triggers::Skip}),
                               [&](const auto& other) { return other->OwnObject().IsBelow(_root); });
  };
  const float depth = std::max(from.z, front), away = doll.Extents.x + own.Extents.x + MarginOfError;
  for (float way = away; way < away + Reach; way += Step)
    for (const float side : {way, -way})
      if (const Vec3 place(doll.Center.x + side - middle.x, from.y, depth); isFree(place)) return place;
  return {from.x, from.y, front};
}

// A dish that the next one pushes out of the oven comes down on the pot that stands there, and not in it.
float FloorPlacement::Search::OutOfToys(Vec3 from) const {
  constexpr int MostToys = 8;  // one above the other
  const Bounds own = _root.GetComponent<Collider>()->WorldBounds();
  for (int i = 0; i < MostToys; ++i) {
    const Bounds there{own.Center + from - _root.Position(), own.Extents};
    float foot = there.Min().y;
    std::array<Ref<Collider>, 32> buffer;
    for (const Ref<Collider>& met :
         Physics::OverlapBox({there.Center, glm::max(own.Extents - MarginOfError, Vec3()), {}}, buffer,
                             {HouseLayers::Things, Triggers::Skip})) {
      const auto toy = met->GetAbove<DollhouseDragAndDroppable>();
      if (toy && MakesWayFor(_root, toy->OwnObject())) foot = std::max(foot, met->WorldBounds().Max().y);
    }
    if (foot == there.Min().y) break;
    from.y += foot - there.Min().y + Physics::ContactOffset;
  }
  return from.y;
}

// Onto the highest of what lies below any part of it.
std::optional<RestingPlace> FloorPlacement::Search::OntoPile(Vec3 from) const {
  const Ref<Collider> shape = _root.GetComponent<DollhouseDragAndDroppable>()->Shape();
  const Bounds own = shape->WorldBounds();
  const Vec3 middle = own.Center - _root.Position();
  std::array<Ref<Collider>, 32> around;
  // A doll has held it half through a chair or the wall, or one door has pushed it into the next.
  const auto isFurniture = [&](const Collider& other) {
    const auto thing = other.GetAbove<DollhouseDragAndDroppable>();
    return thing ? HasTag(thing->OwnObject(), PropTags::FloorBound) && !other.OwnObject().IsBelow(_root)
                 : bool(other.GetAbove<Container>());
  };
  for (const LayerMask layers : {HouseLayers::Things, LayerMask(HouseLayers::Walls)})
    for (const Ref<Collider>& other :
         Physics::OverlapBox({from + middle, own.Extents, {}}, around, {layers, Triggers::Skip}))
      if (other->OwnObject().Layer() == HouseLayers::Walls || isFurniture(*other))
        if (const auto out = Separation(*shape, from, _root.Rotation(), *other)) from += out->Direction * out->Distance;
  for (const Ref<Collider>& other :
       Physics::OverlapBox({from + middle, own.Extents, {}}, around, {HouseLayers::Things, Triggers::Skip}))
    if (HasTag(other->OwnObject(), CharacterTags::Character) && !other->OwnObject().IsBelow(_root))
      from = AwayFromDoll(from, WithCushion(*other));
  from.y = OutOfToys(from);
  constexpr float Edge = 0.006f;  // what only just reaches over another thing does not lie on it
  const Box foot{from + Vec3(middle.x, Physics::ContactOffset, middle.z),
                 glm::max(own.Extents - Edge, Vec3()) * Vec3(1, 0, 1),
                 {}};
  std::array<RayHit, 64> buffer;
  for (const RayHit& below : Physics::BoxCastAll(
           foot, Down, buffer, {.Layers = _settings._placementLayerMask, .OnTriggers = Triggers::Skip})) {
    if (below.Hit->OwnObject().IsBelow(_root) || HasTag(below.Hit->OwnObject(), CharacterTags::Character)) continue;
    if (below.Distance <= 0 && below.Hit->WorldBounds().Max().y > foot.Center.y) continue;  // it stands beside
    return RestingPlace{from - Vec3(0, std::max(below.Distance - Physics::ContactOffset, 0.0f), 0)};
  }
  return {};
}

// A table finds no room in a crowd: it goes back to where it was taken from, or to whatever lies below that by now.
std::optional<RestingPlace> FloorPlacement::Search::NowhereInSight() {
  if (IsOver() || !_thing.Before) return {};
  if (_occasion != Occasion::Returns) _occasion = Occasion::Unseen;
  std::optional<RestingPlace> place = At(*_thing.Before);
  if (!place && _occasion == Occasion::Unseen) place = Nearest();
  return place;
}

std::optional<RestingPlace> FloorPlacement::Search::Find() {
  std::optional<RestingPlace> place = WhereItIsHeld();
  if (!place) place = AtOldPlace();
  if (!place) place = AtFront();
  if (!place) place = AmongToys();
  if (!place) place = AmongFriends();
  if (!place && !(_thing.IsHop && HasTag(_root, CharacterTags::Character))) place = Nearest();
  if (!place) place = NowhereInSight();
  return place || !_thing.Before || IsOver() ? place : OntoPile(*_thing.Before);
}

std::optional<RestingPlace> FloorPlacement::Search::FindAgain() {
  std::optional<RestingPlace> place = WhereItIsHeld();
  if (place) return place;
  const auto droppable = _root.GetComponent<DollhouseDragAndDroppable>();
  if (droppable->CanStay() || s_crowded.contains(IdOf(_root))) return RestingPlace{droppable->PositionBeforeDrag()};
  place = Nearest();
  if (!place) place = NowhereInSight();
  if (place || !_thing.Before) return place;
  s_crowded.insert(IdOf(_root));
  return OntoPile(*_thing.Before);
}

std::optional<RestingPlace> FloorPlacement::FindRest(const LetGo& thing) const {
  return thing.Here ? Search(*this, thing, *thing.Here).WhereItIsHeld() : Search(*this, thing, Occasion::LetGo).Find();
}

bool FloorPlacement::FindPlacement(SceneObject& root, std::span<IPlacementSolver* const> solvers) {
  const auto droppable = root.GetComponent<DollhouseDragAndDroppable>();
  const LetGo thing{root, solvers, root.Position(), droppable ? droppable->FormerPlace() : std::nullopt};
  const bool isOpening = droppable && droppable->IsSimulatingStartTouch();
  const std::optional<RestingPlace> place =
      isOpening ? Search(*this, thing, Occasion::Returns).FindAgain() : FindRest(thing);
  return place && PutDownAt(root, *place);
}

bool PutDownAt(SceneObject& thing, const RestingPlace& place) {
  HopAside(place.MakeWay);
  if (place.Solver) return place.Solver->PutDown(place);
  const auto droppable = thing.GetComponent<DollhouseDragAndDroppable>();
  if (!droppable) return false;
  droppable->DropTargetPosition = place.Position;
  LockPlace(thing, place.Position);
  return true;
}
