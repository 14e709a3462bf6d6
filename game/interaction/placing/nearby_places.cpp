#include "game/interaction/placing/nearby_places.h"

#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/raycast_helper.h"
#include "game/interaction/placing/sight.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/interaction/surfaces/surface.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "physics/collider.h"

namespace {
constexpr float Widest = 4, Deep = 2, Highest = 1.8f;  // a room, and what a child still takes for a table in it

// What stands askew fills less than its box.
Vec3 CoreOf(const Collider& shape) {
  constexpr float Touch = 0.005f, Turned = 0.7f, Slack = 0.0001f;
  Vec3 core = shape.WorldBounds().Extents;
  if (const auto* box = dynamic_cast<const BoxCollider*>(&shape)) {
    const Vec3 half = box->Size() * shape.OwnObject().Scale() / 2.0f;
    const float least = Turned * std::min(half.x, half.z);
    if (core.x * core.z > half.x * half.z + Slack) core = {least, core.y, least};
  }
  return glm::max(core - Touch, Vec3());
}

// Every few centimetres from the middle to both ends, and these.
std::vector<float> Rows(float middle, float low, float high) {
  constexpr float Step = 0.05f;
  if (low >= high) return {(low + high) / 2};
  const float first = std::clamp(middle, low, high);
  std::vector<float> rows{first};
  for (float row = first + Step; row < high; row += Step) rows.push_back(row);
  for (float row = first - Step; row > low; row -= Step) rows.push_back(row);
  if (first < high) rows.push_back(high);
  if (first > low) rows.push_back(low);
  return rows;
}

class Finder {
 public:
  Finder(const PlaceWish& wish, float farthest) : _wish(wish), _farthest(farthest) {
    const std::vector<Ref<Collider>> stack = CollidersInStack(wish.Thing);
    const Bounds own = BoundsOf(stack);
    _half = own.Extents;
    _core = stack.size() == 1 ? CoreOf(*stack[0]) : _half;
    _pivot = wish.Thing.Position() - own.Center;
    _hand = wish.Hand - _pivot;
    _weights = !wish.IsLetGo ? Vec3(1, 2, 2) : wish.SidesFirst ? Vec3(0.5f, 1, 1) : Vec3(1, 0.5f, 1);
    const float reach = farthest / _weights.x + _half.x;
    const float left = _hand.x - std::min(WayToWall(-1), reach), right = _hand.x + std::min(WayToWall(1), reach);
    _floor = Bounds::FromCorners({left, 0, 0}, {right, 0, Deep});
    FindBelow();
    FindOthers();
  }

  std::vector<NearbyPlace> Find() {
    constexpr float Front = 0.15f, Edge = 0.004f;
    if (_wish.Where != PlaceWish::OnSeats) ConsiderTop(_floor, {_half.x, 0, std::min(_half.z, Front)});
    std::array<Ref<Collider>, 256> buffer;
    const bool isDoll = HasTag(_wish.Thing, CharacterTags::Character);  // no table is cleared for her
    if (_wish.Where == PlaceWish::Anywhere && !HasTag(_wish.Thing, PropTags::FloorBound) &&
        !(isDoll && _wish.MovesToys))
      for (const Ref<Collider>& top : Physics::OverlapBox(Room(), buffer, {.Layers = HouseLayers::Surfaces}))
        if (!top->OwnObject().IsBelow(_wish.Thing) && !IsStillComing(top->OwnObject())) {
          const auto board = top->GetComponent<Surface>();
          const bool isInside = board && Surface::WallsAround(board->OwnObject());
          if (!isInside || board->HasRoomFor(_wish.Thing))
            ConsiderTop(top->WorldBounds(), isInside ? Vec3(_half.x, 0, _half.z) : Vec3(Edge));
        }
    if (_wish.Where != PlaceWish::OnFloor && isDoll) ConsiderSeats();
    std::ranges::sort(_places, {}, &NearbyPlace::Way);
    return std::move(_places);
  }

 private:
  Box Room() const { return {_floor.Center + Vec3(0, Highest / 2, 0), _floor.Extents + Vec3(0, Highest / 2, 0), {}}; }

  float WayToWall(float side) const {
    const Vec3 from(_hand.x, std::min(_hand.y, Highest), std::max(_hand.z, _half.z));
    const RayHit wall = Physics::Raycast({from, {side, 0, 0}}, {HouseLayers::Walls, Triggers::Skip}, Widest);
    return wall ? wall.Distance : Widest;
  }

  // What a child sees below the hand: a table under the toys that stand there, or what carries the cake that no knife
  // may lie on. Of what is held behind a sofa it sees none.
  void FindBelow() {
    constexpr float Thickness = 0.02f;
    const bool isLarge = HasTag(_wish.Thing, PropTags::FloorBound);
    const LayerMask layers = isLarge ? LayerMask(HouseLayers::Terrain) : HouseLayers::Ground | HouseLayers::Touchable;
    const auto shape = _wish.Thing.GetComponent<Collider>();
    const auto carries = [&](const Collider& top) {
      const auto thing = top.GetAbove<DollhouseDragAndDroppable>();
      const auto surface = top.GetComponent<ISurface>();
      const Vec3 way = _wish.Hand - _wish.Thing.Position();
      if (surface) return !shape || surface->CanBePlaced(*shape, ValidationMode::Center, way);
      return !thing || HasTag(thing->OwnObject(), PropTags::FloorBound);
    };
    RayHit below;
    for (Vec3 from = _wish.Hand;; from = below.Point - Vec3(0, Thickness, 0)) {
      below = RaycastHelper::RaycastExceptSelf(_wish.Thing, from, RaycastHelper::Down(), {layers, Triggers::Find});
      if (!below || carries(*below.Hit)) break;
    }
    if (!below) return;
    _below = below.Point.y;
    _isBelowSeen = !_wish.IsLetGo || !shape || !HiddenBehind(*shape, below, HouseLayers::Things | HouseLayers::Walls);
  }

  void FindOthers() {
    std::array<Ref<Collider>, 512> buffer;
    for (const Ref<Collider>& other : Physics::OverlapBox(Room(), buffer, {HouseLayers::Things, Triggers::Skip})) {
      const auto toy = other->GetAbove<DollhouseDragAndDroppable>();
      if (!toy || !other.As<BoxCollider>() || other->OwnObject().IsBelow(_wish.Thing)) continue;
      if (IsStillComing(toy->OwnObject())) continue;
      if (_wish.MovesToys && MakesWayFor(_wish.Thing, toy->OwnObject())) continue;
      _others.push_back({other->WorldBounds().Center, CoreOf(*other)});
    }
    if (const auto locks = CoreServices::Get<PlacementLockService>())
      for (const auto& [id, area] : locks->LockedAreas())
        if (id != _wish.Thing.InstanceId()) _others.push_back(area);
  }

  void Consider(Vec3 foot, float more, bool isTried = false, bool isSeat = false) {
    const float depth = foot.z - _hand.z;
    const float way =
        std::hypot(_weights.x * (foot.x - _hand.x), std::max(_weights.y * -depth, _weights.z * depth)) + more;
    if (way <= _farthest)
      _places.push_back({foot + Vec3(0, Lift + _half.y, 0) + _pivot, way, isTried || way < NearbyPlace::Close, isSeat});
  }

  void ConsiderTop(const Bounds& top, Vec3 edge) {
    const bool isFloor = &top == &_floor;
    constexpr float OtherTop = 0.5f, Steep = 4, HigherOrLower = 0.25f;
    const float height = top.Max().y, way = std::abs(height - _below);
    const float more = HigherOrLower * way + (_isBelowSeen ? std::min(Steep * way, OtherTop) : 0);
    if (more > _farthest) return;
    const Vec3 inner = glm::max(top.Extents - _half, Vec3());
    const Vec3 whole = glm::clamp(_hand, top.Center - inner, top.Center + inner);
    Consider({whole.x, height, whole.z}, more, true);
    if (height > _wish.SitsAbove) return ConsiderEdge(top, whole, more);
    const Vec3 low = top.Min() + edge, high = top.Max() - edge;
    std::vector<Bounds> others;  // on that top
    const Bounds room = Bounds::FromCorners(low - _core + Vec3(0, height + Lift + _half.y - low.y, 0),
                                            high + _core + Vec3(0, height + Lift + _half.y - high.y, 0));
    std::ranges::copy_if(_others, std::back_inserter(others),
                         [&](const Bounds& other) { return other.Overlaps(room); });
    const auto isFull = [&](float x, float z) {
      const Bounds there{{x, height + Lift + _half.y, z}, _core};
      return std::ranges::any_of(others, [&](const Bounds& other) { return other.Overlaps(there); });
    };
    for (const float x : Rows(_hand.x, low.x, high.x))
      for (const float z : Rows(_hand.z, low.z, high.z))
        if (glm::length(Vec2(x - _hand.x, z - _hand.z)) < NearbyPlace::Close || !isFull(x, z))
          Consider({x, height, z}, more, !isFloor);
    if (way > Lift) return;

    // Below the hand each finger's breadth counts.
    constexpr int Reach = 4;
    constexpr float Fine = 0.025f;
    for (int i = -Reach; i <= Reach; ++i)
      for (int j = -Reach; j <= Reach; ++j) {
        const float x = _hand.x + Fine * float(i), z = _hand.z + Fine * float(j);
        const bool isNew = i % 2 != 0 || j % 2 != 0;
        if (isNew && x >= low.x && x <= high.x && z >= low.z && z <= high.z && !isFull(x, z))
          Consider({x, height, z}, more, true);
      }
  }

  // There a doll comes to the front, as near as there is room.
  void ConsiderEdge(const Bounds& top, Vec3 nearest, float more) {
    constexpr float Apart = 0.5f;
    for (float x = nearest.x + Apart; x < top.Max().x; x += Apart) Consider({x, top.Max().y, nearest.z}, more, true);
    for (float x = nearest.x - Apart; x > top.Min().x; x -= Apart) Consider({x, top.Max().y, nearest.z}, more, true);
  }

  void ConsiderSeats() {
    constexpr float SeatCost = 0.15f;
    const auto doll = _wish.Thing.GetComponent<IAttachment>();
    std::array<Ref<Collider>, 512> buffer;
    for (const Ref<Collider>& seat : Physics::OverlapBox(Room(), buffer, {.Layers = HouseLayers::UnderFinger})) {
      const auto places = seat->GetComponent<IAnchoringContainer>();
      const Bounds box = seat->WorldBounds();
      if (!doll || !places || !places->GetNearestAttachableAnchor(box.Center, *doll)) continue;
      const Vec3 place = glm::clamp(_hand, box.Center - box.Extents / 2.0f, box.Center + box.Extents / 2.0f);
      Consider({place.x, box.Max().y, place.z}, SeatCost, true, true);
    }
  }

  static constexpr float Lift = 0.03f;  // a ray from there meets the top
  const PlaceWish& _wish;
  float _farthest;
  Vec3 _half, _core;   // half the size of its box, and what it fills of that
  Vec3 _hand, _pivot;  // the middle of its box while it is held, and the way from there to its pivot
  Vec3 _weights;       // of ways across, towards the child, and away from it
  Bounds _floor;
  float _below = 0;
  bool _isBelowSeen = true;
  std::vector<Bounds> _others;
  std::vector<NearbyPlace> _places;
};
}  // namespace

std::vector<NearbyPlace> NearbyPlaces(const PlaceWish& wish, float farthest) { return Finder(wish, farthest).Find(); }
