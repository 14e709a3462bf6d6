#include "game/dollhouse/place_in_sight.h"

#include <algorithm>
#include <array>
#include <unordered_map>

#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/sight.h"
#include "game/interaction/dragdrop/stack_boxes.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "game/stage_characters/character_handler.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "render/camera.h"
#include "scene/scenes.h"

namespace {
constexpr float Ceiling = 2.1f, Carpet = 0.06f;  // one stands on that

// What a place is worth, and what it loses: for a toy that can no longer be seen, for the upper and lower parts of the
// newcomer itself, behind furniture that one can look through, where toys stand, where they make way, high up, on a
// chair, so close beside another doll that no third one would look out between them.
constexpr int Perfect = 200, HidesToy = 3, HalfHidden = 16, FootHidden = 8, BehindFurniture = 12, OnToys = 45,
              AmongToys = 20, TooHigh = 2, Seated = 15, Tight = 22;

// Of a doll's face no more can be seen than so many of six points.
int LossOfFace(size_t seen) {
  constexpr int Losses[] = {130, 80, 45, 25, 10, 3, 0};
  return Losses[std::min(seen, std::size(Losses) - 1)];
}

bool IsDoll(const SceneObject& thing) { return bool(thing.GetComponent<CharacterHandler>()); }

// Small things lie about where a doll can stand: it finds its place among them.
bool IsToy(const SceneObject& thing) {
  constexpr float Tallest = 0.35f;
  return BoundsOf(thing.GetAllBelow<Collider>()).Size().y < Tallest;
}
bool IsToy(const Collider& collider) {
  const auto held = collider.GetAbove<DollhouseDragAndDroppable>();
  return held && IsToy(held->OwnObject());
}

Bounds BoxOf(const SceneObject& thing) {
  constexpr float Head = 0.7f;  // is broad, and arms may touch
  Bounds box = BoundsOf(thing.GetComponents<Collider>());
  box.Extents.x = std::max(box.Extents.x, Head * GetCompositeRendererBounds(thing, true).Extents.x);
  return box;
}

bool IsOverEdge(const Bounds& body, const Bounds& carpet) {
  const Vec3 over = glm::abs(body.Center - carpet.Center) + body.Extents - carpet.Extents;
  return over.x > 0 || over.z > 0;
}

std::vector<Vec3> Face(const Bounds& doll) {
  std::vector<Vec3> points;
  for (const float x : {-0.5f, 0.0f, 0.5f})
    for (const float y : {0.2f, 0.7f}) points.push_back(doll.Center + doll.Extents * Vec3(x, y, 0));
  return points;
}
std::vector<Vec3> Sides(const Bounds& toy) {
  const auto at = [&](float x, float y) { return toy.Center + toy.Extents * Vec3(x, y, 0); };
  return {at(-0.6f, 0), at(0, 0.7f), at(0.6f, 0)};
}

// What can be seen now of a thing that a newcomer could hide.
struct Neighbour {
  bool IsDoll;
  float Across;  // where in the picture
  std::vector<Vec3> Seen;
};

// A new thing, and how it is judged where it might stand.
class Newcomer {
 public:
  explicit Newcomer(SceneObject& thing);
  bool StaysOnFloor() const { return _staysOnFloor; }
  bool IsDoll() const { return _isDoll; }
  int Judge(const RayHit& ground, int best) const;
  int JudgeSeat(const Anchor& seat, int best) const;

 private:
  void LookAround();
  bool IsClear(Vec3 place, const SceneObject& of) const;
  bool IsKnownToy(const Collider& collider) const;
  bool IsSeen(Vec3 place) const { return !_eye || (IsClear(place, _thing) && !_picture.IsCovered(place)); }
  int LossAround(const Bounds& there) const;
  int OwnLoss(const Bounds& there) const;
  std::optional<int> LossOfRoom(const Bounds& there, bool isOnFloor) const;

  SceneObject& _thing;
  Bounds _box;  // around its foot
  Vec3 _shape;  // half of it, as hands know it
  bool _isDoll, _staysOnFloor;
  Ref<Camera> _eye;
  Sight _picture;
  std::vector<Neighbour> _neighbours;
  std::vector<Bounds> _furniture;
  mutable std::unordered_map<const Collider*, bool> _toys;  // each place asks about the same ones
};

Newcomer::Newcomer(SceneObject& thing)
    : _thing(thing),
      _box(BoxOf(thing)),
      _shape(BoundsOf(thing.GetComponents<Collider>()).Extents),
      _isDoll(::IsDoll(thing)),
      _eye(Camera::Main()) {
  _box.Center -= thing.Position();
  _staysOnFloor = _isDoll || HasTag(thing, PropTags::FloorBound);
  LookAround();
}

void Newcomer::LookAround() {
  if (!_eye) return;
  for (const Ref<DollhouseDragAndDroppable>& held : Scenes::FindAll<DollhouseDragAndDroppable>()) {
    SceneObject& other = held->OwnObject();
    const bool isDoll = ::IsDoll(other);
    const float side = _eye->WorldToViewport(other.Position()).x;
    if (&other == &_thing || side < 0 || side > 1) continue;
    const bool isToy = !isDoll && IsToy(other);
    if (!isDoll && !isToy) _furniture.push_back(BoundsOf(other.GetAllBelow<Collider>()));
    if (!isDoll && (_isDoll || !isToy)) continue;
    std::vector<Vec3> seen = isDoll ? Face(BoxOf(other)) : Sides(BoundsOf(other.GetComponents<Collider>()));
    std::erase_if(seen, [&](Vec3 part) { return !IsClear(part, other); });
    if (!seen.empty()) _neighbours.push_back({isDoll, side, std::move(seen)});
  }
}

bool Newcomer::IsClear(Vec3 place, const SceneObject& of) const {
  const RayHit before =
      Physics::Linecast(_eye->OwnObject().Position(), place, {HouseLayers::Touchable, Triggers::Skip});
  return !before || before.Hit->OwnObject().IsBelow(of);
}

bool Newcomer::IsKnownToy(const Collider& collider) const {
  const auto [known, isNew] = _toys.try_emplace(&collider);
  if (isNew) known->second = IsToy(collider);
  return known->second;
}

int Newcomer::LossAround(const Bounds& there) const {
  constexpr float Gap = 0.15f;  // of the picture's width
  const auto isBefore = [&](const Bounds& box) { return Crosses(box, _eye->OwnObject().Position(), there.Center); };
  int loss = std::ranges::any_of(_furniture, isBefore) ? BehindFurniture : 0;
  const float across = _eye ? _eye->WorldToViewport(there.Center).x : 0;
  if (_isDoll && std::ranges::any_of(_neighbours, [&](const Neighbour& other) {
        return other.IsDoll && std::abs(other.Across - across) < Gap;
      }))
    loss += Tight;
  for (const Neighbour& other : _neighbours) {
    const auto hidden = size_t(std::ranges::count_if(
        other.Seen, [&](Vec3 part) { return Crosses(there, _eye->OwnObject().Position(), part); }));
    const size_t seen = other.Seen.size(), left = seen - hidden;
    loss += other.IsDoll ? LossOfFace(left) - LossOfFace(seen) : int(hidden) * HidesToy * (left ? 1 : 3);
  }
  return loss;
}

int Newcomer::OwnLoss(const Bounds& there) const {
  int loss = 0;
  const auto isClear = [&](Vec3 part) { return IsClear(part, _thing); };
  if (_isDoll && _eye)  // trays may hide its feet
    loss = LossOfFace(size_t(std::ranges::count_if(Face(there), isClear)));
  for (const float side : {-0.8f, 0.8f}) {
    const Vec3 foot = there.Center + there.Extents * Vec3(side, -0.5f, -0.8f);
    if (!(_isDoll && _eye ? isClear(foot) : IsSeen(foot))) loss += _isDoll ? 2 : FootHidden;
    if (!_isDoll && !IsSeen(there.Center + there.Extents * Vec3(side, 0.5f, 0))) loss += HalfHidden;
  }
  return loss;
}

// None: it cannot stand there. What is hollow answers rays only, and what stands under a board is hard to take.
std::optional<int> Newcomer::LossOfRoom(const Bounds& there, bool isOnFloor) const {
  int loss = 0;
  const Bounds body{there.Center, _shape};
  const auto isInTheWay = [&](const Ref<Collider>& met) {
    if (met->OwnObject().IsBelow(_thing)) return false;
    const Bounds box = met->WorldBounds();
    const bool isMet = box.Overlaps(body);
    if (IsKnownToy(*met)) {  // it makes way, for a toy only if there is no room beside it
      if (isMet) loss = _staysOnFloor ? AmongToys : OnToys;
      return false;
    }
    return box.Max().y < there.Min().y + Carpet ? isMet && IsOverEdge(body, box) : true;
  };
  std::array<Ref<Collider>, 8> met;
  const auto all = Physics::OverlapBox({there.Center, there.Extents, {}}, met,
                                       {HouseLayers::Walls | HouseLayers::Touchable, Triggers::Skip});
  if (std::ranges::any_of(all, isInTheWay)) return {};
  const float above = isOnFloor ? 2 : there.Center.y + 0.6f;
  for (const float x : {-0.9f, 0.0f, 0.9f})
    for (const float z : {-0.9f, 0.9f}) {
      const Vec3 foot = there.Center + there.Extents * Vec3(x, -0.9f, z);
      std::array<RayHit, 8> hits;
      for (const RayHit& hit : Physics::RaycastAll({{foot.x, above, foot.z}, {0, -1, 0}}, hits,
                                                   {HouseLayers::Touchable, Triggers::Skip}, above - foot.y))
        if (isInTheWay(hit.Hit)) return {};
    }
  return loss;
}

// What the place is worth, if that may be more than the best one so far. What is quickly told comes first.
int Newcomer::Judge(const RayHit& ground, int best) const {
  constexpr float High = 1;
  const bool isOnFloor = ground.Hit->OwnObject().Layer() == HouseLayers::Terrain;
  const Bounds there{ground.Point + Vec3(0, Physics::ContactOffset, 0) + _box.Center, _box.Extents};
  if (!isOnFloor) {  // all of it, and not in a bowl
    const Bounds top = ground.Hit->WorldBounds();
    if (IsOverEdge(there, top) || IsKnownToy(*ground.Hit)) return 0;
  }
  int worth = Perfect - LossAround(there) - (ground.Point.y > High ? TooHigh : 0);
  if (worth <= best) return 0;
  const std::optional<int> room = LossOfRoom(there, isOnFloor);
  if (!room || (worth -= *room) <= best) return 0;
  // Nothing is put down behind a tray: it would look for another place, and be it on a cake.
  if (!_isDoll && _picture.IsCovered(there.Center - Vec3(0, there.Extents.y / 2, 0))) return 0;
  return worth - OwnLoss(there);
}

// One on which it looks at the child. In a full room dolls sit down.
int Newcomer::JudgeSeat(const Anchor& seat, int best) const {
  constexpr float Highest = 0.7f, Hips = 0.27f;  // metres: how much lower it is than if it stood there
  const auto doll = _thing.GetComponent<IAttachment>();
  if (!doll || seat.PreviewAttachment() || !AttachmentsExtensions::IsPlaceOfKind(seat, PropTags::Seat)) return 0;
  const std::optional<AttachmentPlace> place = seat.IsAttachable(*doll);
  if (!place || place->Position.y > Highest || (place->Rotation * Vec3(0, 0, 1)).z > -0.7f) return 0;
  const Bounds there{place->Position - Vec3(0, Hips, 0) + _box.Center, _box.Extents};
  const int worth = Perfect - Seated - LossAround(there);
  return worth <= best ? 0 : worth - OwnLoss(there);
}

// On a broad screen that can be seen, too.
bool IsInNextRoom(Vec3 start, Vec3 place) {
  constexpr float Height = 1;
  return bool(
      Physics::Linecast({start.x, Height, start.z}, {place.x, Height, place.z}, {HouseLayers::Walls, Triggers::Skip}));
}
}  // namespace

Vec3 FindPlaceInSight(SceneObject& thing, Vec3 start) {
  constexpr float Row = 0.1f, Reach = 5.2f;  // metres; to the left and right together
  constexpr int Good = Perfect - TooHigh, Crowded = Perfect - 30;
  thing.SetPosition(start);
  const Newcomer newcomer(thing);
  float sight = newcomer.IsDoll() ? 0.35f : 0.32f;  // of the picture, to each side
  const auto isInPicture = [&, eye = Camera::Main()](Vec3 place) {
    return !eye || std::abs(eye->WorldToViewport({place.x, start.y, place.z}).x - 0.5f) <= sight;
  };
  Vec3 best = start;
  int merit = 0;
  const auto search = [&](float step, int rowsAtOnce) {
    // Toys come to the front, where fingers are; what is large leaves that free.
    constexpr int Front = 10, Back = -4;
    const bool isLarge = newcomer.StaysOnFloor();
    for (int passed = 0; passed <= (isLarge ? Front : Front - Back) && merit < Good; passed += rowsAtOnce) {
      const int row = isLarge ? passed : Front - passed;
      for (int i = 0; float(i) * step <= Reach && merit < Perfect; ++i) {  // to both sides, in turn
        const Vec3 above(start.x + step * float(i % 2 ? (i + 1) / 2 : -i / 2), Ceiling, start.z - Row * float(row));
        if (!isInPicture(above) || IsInNextRoom(start, above)) continue;
        std::array<RayHit, 8> grounds;
        for (const RayHit& ground : Physics::RaycastAll(
                 {above, {0, -1, 0}}, grounds,
                 {newcomer.StaysOnFloor() ? HouseLayers::Terrain : HouseLayers::Ground, Triggers::Find}))
          if (const int worth = newcomer.Judge(ground, merit); worth > merit)
            merit = worth, best = ground.Point + Vec3(0, Physics::ContactOffset, 0);
      }
    }
  };
  search(0.1f, newcomer.IsDoll() ? 2 : 1);
  if (newcomer.IsDoll() && merit < Crowded) {
    sight = 0.42f;
    search(0.05f, 1);
  }
  if (newcomer.IsDoll() && merit < Perfect - Seated)
    for (const Ref<Anchor>& seat : Scenes::FindAll<Anchor>()) {
      const int worth = newcomer.JudgeSeat(*seat, merit);
      const Vec3 place = seat->OwnObject().Position();
      if (worth > merit && isInPicture(place) && !IsInNextRoom(start, place))
        merit = worth, best = place + Vec3(0, 0.05f, 0);
    }
  return best;
}

// With what it lies on, such as a tray; none: a doll has it.
static Ref<SceneObject> WholeToy(Ref<SceneObject> toy) {
  const Ref<SceneObject> below = SupportOf(*toy);
  if (!below || !below->GetComponent<DollhouseDragAndDroppable>()) return toy;
  return IsDoll(*below) ? nullptr : WholeToy(below);
}

std::vector<Ref<SceneObject>> ToysUnder(const SceneObject& newcomer) {
  constexpr float Beside = 0.005f;
  std::vector<Ref<SceneObject>> toys;
  const Bounds body = BoundsOf(newcomer.GetComponents<Collider>());
  std::array<Ref<Collider>, 32> met;
  for (const Ref<Collider>& collider :
       Physics::OverlapBox({body.Center, body.Extents - Beside, {}}, met, {HouseLayers::Touchable, Triggers::Skip})) {
    const auto held = collider->GetAbove<DollhouseDragAndDroppable>();
    if (!held || held->OwnObject().IsBelow(newcomer) || held->IsDragging() || !IsToy(held->OwnObject())) continue;
    const Ref<SceneObject> toy = WholeToy(held->OwnObject());
    if (toy && IsToy(*toy) && std::ranges::count(toys, toy) == 0) toys.push_back(toy);
  }
  return toys;
}
