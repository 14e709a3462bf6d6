#include "game/interaction/solvers/place_in_sight.h"

#include <algorithm>
#include <array>
#include <limits>
#include <queue>
#include <set>
#include <tuple>

#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/faces.h"
#include "game/interaction/placing/nearby_places.h"
#include "game/interaction/placing/placing_rules.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/tagged_locator.h"
#include "game/scene/things.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "render/camera.h"
#include "scene/scenes.h"

namespace {
// What a place is worth, and what it loses.
constexpr int Perfect = 200;
constexpr int HidesFace = 500;       // wholly; of a corner little
constexpr int HidesToy = 3;          // a third of one
constexpr int BeforeBed = 40;        // there a finger would meet her, and not the bed
constexpr int BehindFurniture = 12;  // that one can look through
constexpr int AmongToys = 20;        // which make way for what is large
constexpr int OnToys = 45;           // which make way for another toy
constexpr int Cramped = 100;         // a doll's arms touch something
constexpr int UnderBoard = 60;
constexpr int AtSide = 30;  // of the picture
constexpr int TooHigh = 2;
constexpr int Seated = 15;
constexpr int Tight = 22;  // beside another doll, but with a gap that is lost, since no third one would look out of it

constexpr int Crowded = 140;  // worth less than that, she rather sits high up
constexpr int Refused =
    std::numeric_limits<int>::min();  // in a full room the best place may be worth less than nothing

// Of anything else that many of nine points are hidden: more than half of it is worse than toys that make way.
int LossOfParts(int hidden) { return hidden * hidden * 8 / 5; }

bool IsDoll(const SceneObject& thing) { return HasTag(thing, CharacterTags::Character); }

Bounds BoxOf(const SceneObject& thing) {
  constexpr float Head = 0.7f;  // is broad, and arms may touch
  Bounds box = BoundsOf(thing.GetComponents<Collider>());
  box.Extents.x = std::max(box.Extents.x, Head * GetCompositeRendererBounds(thing, true).Extents.x);
  return box;
}

std::vector<Vec3> Sides(const Bounds& toy) {
  const auto at = [&](float x, float y) { return toy.Center + toy.Extents * Vec3(x, y, 0); };
  return {at(-0.6f, 0), at(0, 0.7f), at(0.6f, 0)};
}

// Where it could stand, and what that is worth at most. Each further question costs more time, and can only lower it.
struct Spot {
  RayHit Ground;
  Bounds There;
  int Worth = Refused;
  int Number = 0;  // the nearest comes first
  enum { IsFree, IsAllowed, IsTaken } Next = IsFree;
  bool operator<(const Spot& better) const {
    return Worth == better.Worth ? Number > better.Number : Worth < better.Worth;
  }
};

// A new thing, and where a child would like it best. The rules say where it may stand; all else only ranks that.
class Newcomer {
 public:
  Newcomer(const SceneObject& thing, Vec3 start);
  std::optional<RestingPlace> FindPlace();

 private:
  void LookAround();
  void SearchRoom();
  void Search(Occasion occasion);
  Spot LookAt(Vec3 pivot) const;
  void Ask(Spot& spot, Occasion occasion);  // the next question
  void Take(Spot& spot, Occasion occasion);
  enum class Seats { Ordinary, All };
  void JudgeSeat(Vec3 above, Seats seats);
  void SitAnywhere();
  bool IsInThisRoom(Vec3 place) const {
    return _rules.WhyNotFrom(_start, place, _staysInPicture ? &_picture : nullptr) == Fault::None;
  }
  LayerMask Grounds() const { return _staysOnFloor ? LayerMask(HouseLayers::Terrain) : HouseLayers::Ground; }
  Vec3 PivotOn(const RayHit& ground) const {  // which need not be above the middle of its foot
    return ground.Point + Vec3(-_box.Center.x, Physics::ContactOffset, -_box.Center.z);
  }
  bool IsHidden(Vec3 part, const SceneObject& thing) const;
  int LossAround(const Bounds& there) const;
  int OwnLoss(const Bounds& there) const;
  int LossOfRoom(const Bounds& there) const;

  const SceneObject& _thing;
  Vec3 _start;
  Bounds _box;  // around its foot
  bool _isDoll, _staysOnFloor, _staysInPicture = true;
  Ref<InteractionHandler> _handler;
  PlacingRules _rules;
  Sight _picture;
  Ref<Camera> _eye;
  Faces _faces;
  std::vector<float> _dolls;             // where in the picture
  std::vector<std::vector<Vec3>> _toys;  // what is seen now of each that it could hide
  std::vector<Bounds> _furniture;
  std::vector<Vec3> _beds;               // their middles: there a finger points that puts somebody to bed
  std::vector<Ref<SceneObject>> _stuck;  // toys that would find no other place
  std::optional<RestingPlace> _best;
  int _merit = Refused;  // of that
};

Newcomer::Newcomer(const SceneObject& thing, Vec3 start)
    : _thing(thing),
      _start(start),
      _box(BoxOf(thing)),
      _isDoll(::IsDoll(thing)),
      _staysOnFloor(_isDoll || HasTag(thing, PropTags::FloorBound)),
      _handler(thing.GetComponent<InteractionHandler>()),
      _rules(thing, {.Surfaces = Grounds(), .Obstacles = HouseLayers::Things}),
      _eye(Camera::Main()),
      _faces(thing) {
  _box.Center -= thing.Position();
  if (_isDoll) _box.Center.y = _box.Extents.y;  // whoever has sat elsewhere stands up
  LookAround();
}

void Newcomer::LookAround() {
  constexpr float Room = 4;  // metres
  if (!_eye) return;
  if (_isDoll)
    for (const Ref<SceneObject>& bed : TaggedSceneObjectLocator().GetAllInRange(PropTags::Bed, _start, Room))
      _beds.push_back(BoundsOf(bed->GetComponents<Collider>()).Center);
  for (const auto& held : Scenes::FindAll<DollhouseDragAndDroppable>()) {
    SceneObject& other = held->OwnObject();
    const bool isFurniture = HasTag(other, PropTags::FloorBound);
    const float side = _eye->WorldToViewport(other.Position()).x;
    if (&other == &_thing || side < 0 || side > 1) continue;
    if (isFurniture) _furniture.push_back(BoundsOf(other.GetAllBelow<Collider>()));
    if (::IsDoll(other)) {
      _dolls.push_back(side);
    } else if (!_isDoll && !isFurniture) {
      std::vector<Vec3> seen = Sides(BoundsOf(other.GetComponents<Collider>()));
      std::erase_if(seen, [&](Vec3 part) { return IsHidden(part, other); });
      if (!seen.empty()) _toys.push_back(std::move(seen));
    }
  }
}

bool Newcomer::IsHidden(Vec3 part, const SceneObject& thing) const {
  return StandsBefore(part, thing) || _faces.IsBehindDoll(part);
}

int Newcomer::LossAround(const Bounds& there) const {
  constexpr float Face = 0.165f, TwoFaces = 0.3f, Side = 0.33f;  // of the picture's height, and of its width
  if (!_eye) return 0;
  const Vec3 eye = _eye->OwnObject().Position();
  const auto isBefore = [&](const Bounds& box) { return Crosses(box, eye, there.Center); };
  int loss = std::ranges::any_of(_furniture, isBefore) ? BehindFurniture : 0;
  if (std::ranges::any_of(_beds, [&](Vec3 bed) { return Crosses(there, eye, bed); })) loss += BeforeBed;
  const float across = _eye->WorldToViewport(there.Center).x;
  if (std::abs(across - 0.5f) > Side) loss += AtSide;
  const bool isWide = _eye->Aspect() > 1;  // in an upright picture there is no third place to keep free
  if (_isDoll && isWide && std::ranges::any_of(_dolls, [&](float other) {
        const float apart = std::abs(other - across) * _eye->Aspect();
        return apart > Face && apart < TwoFaces;
      }))
    loss += Tight;
  for (const std::vector<Vec3>& seen : _toys) {
    const auto hidden = std::ranges::count_if(seen, [&](Vec3 part) { return Crosses(there, eye, part); });
    loss += int(hidden) * HidesToy * (hidden == int(seen.size()) ? 3 : 1);
  }
  return loss + int(HidesFace * _faces.LossAmongFriends(there));
}

int Newcomer::OwnLoss(const Bounds& there) const {
  if (_isDoll) return int(HidesFace * _faces.LossBehindThings(there));
  int hidden = 0;
  for (const float side : {-0.8f, 0.0f, 0.8f})
    for (const float height : {-0.7f, 0.0f, 0.7f})
      hidden += IsHidden(there.Center + there.Extents * Vec3(side, height, 0), _thing);
  return LossOfParts(hidden);
}

int Newcomer::LossOfRoom(const Bounds& there) const {
  constexpr float Slack = 0.005f, Hand = 0.3f;  // metres; that takes it from there
  int loss = 0;
  std::array<Ref<Collider>, 32> buffer;
  for (const Ref<Collider>& met : Physics::OverlapBox({there.Center, there.Extents - Slack, {}}, buffer,
                                                      {HouseLayers::Things | HouseLayers::Walls, Triggers::Skip})) {
    if (met->OwnObject().IsBelow(_thing)) continue;
    const auto toy = met->GetAbove<DollhouseDragAndDroppable>();
    const bool makesWay = toy && MakesWayFor(_thing, toy->OwnObject());
    loss = std::max(loss, _staysOnFloor ? (makesWay ? AmongToys : Cramped) : (makesWay ? OnToys : 0));
  }
  const RayHit board = Physics::Raycast({there.Center, {0, 1, 0}}, {HouseLayers::Surfaces}, there.Extents.y + Hand);
  return board && !board.Hit->OwnObject().IsBelow(_thing) ? loss + UnderBoard : loss;
}

Spot Newcomer::LookAt(Vec3 pivot) const {
  constexpr float High = 1, Below = 0.2f;
  const RayHit top =
      Physics::Raycast({pivot + Vec3(_box.Center.x, 0, _box.Center.z), {0, -1, 0}}, {Grounds(), Triggers::Find}, Below);
  const auto below = top ? top.Hit->GetAbove<DollhouseDragAndDroppable>() : nullptr;
  if (!top || (below && MakesWayFor(_thing, below->OwnObject()))) return {};  // not in a bowl
  const RayHit ground = _rules.RestOn(top);
  const Bounds there{PivotOn(ground) + _box.Center, _box.Extents};
  return {ground, there, Perfect - LossAround(there) - (ground.Point.y > High ? TooHigh : 0)};
}

void Newcomer::Ask(Spot& spot, Occasion occasion) {
  const Vec3 place = PivotOn(spot.Ground);
  switch (spot.Next) {
    case Spot::IsFree:
      spot.Worth -= LossOfRoom(spot.There);
      spot.Next = Spot::IsAllowed;
      break;
    case Spot::IsAllowed:
      if (_rules.WhyNot(spot.Ground, occasion, spot.There.Max().y) == Fault::None && IsInThisRoom(place)) {
        spot.Worth -= OwnLoss(spot.There);
        spot.Next = Spot::IsTaken;
      } else {
        spot.Worth = Refused;
      }
      break;
    default: Take(spot, occasion);
  }
}

// Each toy looks for another place in vain only once, and few do: that takes long.
void Newcomer::Take(Spot& spot, Occasion occasion) {
  constexpr size_t MostInVain = 2;
  int patience = 80;  // looks
  const Vec3 place = PivotOn(spot.Ground);
  const auto toys = occasion == Occasion::Appears ? ToysInTheWay(_thing, place) : std::vector<Ref<SceneObject>>();
  const auto isStuck = [&](const Ref<SceneObject>& toy) { return std::ranges::count(_stuck, toy) > 0; };
  const bool isInVain = !toys.empty() && (_stuck.size() >= MostInVain || std::ranges::any_of(toys, isStuck));
  const auto rest = isInVain ? std::nullopt : _handler->FindRestBelow(place, occasion, &patience);
  if (rest) {
    _best = rest;
    _merit = spot.Worth;
  } else {
    if (!isInVain && !toys.empty()) _stuck.push_back(toys.front());
    spot.Worth = Refused;
  }
}

// In a full room dolls sit down, where they look at the child, and where nothing lies; or they dance.
void Newcomer::JudgeSeat(Vec3 above, Seats seats) {
  constexpr float Highest = 0.7f, Above = 0.02f, Cushion = 0.5f;  // metres
  const auto rest = _handler->FindRestBelow(above, Occasion::LetGo);
  const auto isOfKind = [&](const Tag& kind) {
    return rest->Holder && AttachmentsExtensions::IsPlaceOfKind(*rest->Holder, kind);
  };
  if (!rest || isOfKind(PropTags::Bed)) return;  // behind friends nobody would see who lies there
  const bool isSeat = isOfKind(PropTags::Seat), dances = isOfKind(PropTags::DanceAnchorPoint);
  if (seats == Seats::Ordinary && (!(isSeat || dances) || rest->Position.y > Highest)) return;
  const Vec3 place = rest->Position;
  if (isSeat && (rest->Holder->Root()->Rotation() * Vec3(0, 0, 1)).z > -0.7f) return;
  if (!IsInThisRoom(place)) return;
  if (Physics::Raycast({place + Vec3(0, Above, 0), {0, 1, 0}}, {HouseLayers::Things, Triggers::Skip}, Cushion)) return;
  const Bounds there{place - Vec3(0, dances ? 0 : Sitting, 0) + _box.Center, _box.Extents};
  int worth = Perfect - Seated - LossAround(there);
  if (worth <= _merit || (worth -= OwnLoss(there)) <= _merit) return;
  _merit = worth;
  _best = rest;
}

// Every few centimetres one place is looked at.
std::tuple<int, int, int> CellOf(Vec3 place, float size) {
  const Vec3 cell = glm::floor(place / size);
  return {int(cell.x), int(cell.y), int(cell.z)};
}

// When each place on the floor would hide a friend: at the edge of a table, or on the fridge.
void Newcomer::SitAnywhere() {
  constexpr float Lowest = 0.3f, Step = 0.3f;  // metres
  std::set<std::tuple<int, int, int>> seen;
  for (const NearbyPlace& place : NearbyPlaces({.Thing = _thing, .Hand = _start, .IsLetGo = false}))
    if (place.Pivot.y > Lowest && seen.insert(CellOf(place.Pivot, Step)).second) JudgeSeat(place.Pivot, Seats::All);
}

void Newcomer::Search(Occasion occasion) {
  constexpr float Front = 1, AtFirst = 0.6f, Near = 0.08f, Fine = 0.05f, Coarse = 0.1f, Coarser = 0.2f;  // metres
  constexpr int Good = Perfect - TooHigh;
  // Toys come to the front, where fingers are; what is large leaves that free.
  const PlaceWish wish{.Thing = _thing,
                       .Hand = _staysOnFloor ? _start : _start - Vec3(0, 0, Front),
                       .IsLetGo = false,
                       .Where = _staysOnFloor ? PlaceWish::OnFloor : PlaceWish::Anywhere,
                       .MovesToys = occasion == Occasion::Appears};
  const float step = occasion != Occasion::Appears ? (_isDoll ? Fine : Coarse) : _staysOnFloor ? Coarse : Coarser;
  std::priority_queue<Spot> spots;
  std::set<std::tuple<int, int, int>> seen;
  std::vector<Vec3> refused;
  const auto isNearRefused = [&](Vec3 place) {
    return std::ranges::any_of(refused, [&](Vec3 other) { return glm::distance(place, other) < Near; });
  };
  const auto ask = [&](Spot& spot) {
    Ask(spot, occasion);
    if (spot.Worth == Refused) refused.push_back(spot.There.Center);
  };
  for (float tried = -1, reach = AtFirst; tried < Unlimited; tried = std::exchange(reach, Unlimited))
    for (const NearbyPlace& place : NearbyPlaces(wish, reach)) {
      if (place.Way <= tried || !seen.insert(CellOf(place.Pivot, step)).second) continue;
      Spot spot = LookAt(place.Pivot);
      if (spot.Worth <= _merit || isNearRefused(spot.There.Center)) continue;
      spot.Number = int(seen.size());
      while (spot.Worth >= Good && _merit < Good) ask(spot);
      if (_merit >= Good) return;
      if (spot.Worth > _merit) spots.push(spot);
    }
  while (!spots.empty() && spots.top().Worth > _merit) {
    Spot best = spots.top();
    spots.pop();
    if (best.Next == Spot::IsFree && isNearRefused(best.There.Center)) continue;
    ask(best);
    if (best.Worth > _merit) spots.push(best);
  }
}

void Newcomer::SearchRoom() {
  Search(Occasion::LetGo);
  if (_merit < Perfect - (_staysOnFloor ? AmongToys : OnToys)) Search(Occasion::Appears);
}

std::optional<RestingPlace> Newcomer::FindPlace() {
  if (!_handler || !_thing.GetComponent<Collider>()) return {};
  if (_isDoll)
    for (const NearbyPlace& seat : NearbyPlaces({.Thing = _thing, .Hand = _start, .Where = PlaceWish::OnSeats}))
      JudgeSeat(seat.Pivot, Seats::Ordinary);
  SearchRoom();
  if (_isDoll && _merit < Crowded) SitAnywhere();
  if (_isDoll && _merit < 0) {  // most of a face would be hidden
    _staysInPicture = false;
    SearchRoom();
  }
  return _best;
}
}  // namespace

std::optional<RestingPlace> FindPlaceInSight(const SceneObject& thing, Vec3 start) {
  return Newcomer(thing, start).FindPlace();
}
