#include "game/interaction/placing/faces.h"

#include <algorithm>
#include <bit>

#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/sight.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(HeadShape, "Vantor.VIX.Characters.HeadShape") {
  type.Base<Component>();
  type.Field("Center", &HeadShape::Center);
  type.Field("HalfSize", &HeadShape::HalfSize);
}

namespace {
Bounds HeadOf(const SceneObject& doll) {
  const auto shape = doll.GetComponent<HeadShape>();
  return shape ? Bounds{shape->Center, shape->HalfSize} : HeadShape::Usual;
}

// Whoever lies is as flat as her box.
bool IsBehind(const Bounds& doll, const Bounds& head, Vec3 eye, Vec3 point) {
  constexpr Vec3 Clothes(0.2f, 0.35f, 0.1f);  // half their size
  // Most look past her on one side.
  if (doll.Center.z - head.Extents.z > point.z) return false;
  const float passed = (point.z - doll.Center.z) / (point.z - eye.z);
  const float aside = std::abs(glm::mix(point.x, eye.x, passed) - doll.Center.x);
  if (aside > std::max(doll.Extents.x, head.Extents.x) + doll.Extents.z) return false;
  if (doll.Extents.y < std::max(doll.Extents.x, doll.Extents.z)) return Crosses(doll, eye, point);
  const Vec3 feet = doll.Center - Vec3(0, doll.Extents.y, 0);
  if (Crosses({feet + Vec3(0, Clothes.y, 0), Clothes}, eye, point)) return true;
  // Into the head, as if that were a ball of size 1.
  const Vec3 from = (point - feet - head.Center) / head.Extents, way = (eye - point) / head.Extents;
  const float a = glm::dot(way, way), b = glm::dot(from, way), c = glm::dot(from, from) - 1, root = b * b - a * c;
  return root > 0 && -b - std::sqrt(root) > 0;
}

constexpr float Whole = 15;  // parts of a face
float LossOf(int hidden, int before) {
  const float now = float(before + hidden) / Whole, then = float(before) / Whole;
  return now * now - then * then;
}

std::array<Vec3, 15> PartsOf(const Bounds& face) {
  std::array<Vec3, 15> parts;
  size_t next = 0;
  for (const float side : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f})
    for (const float height : {-1, 0, 1}) parts[next++] = face.Center + face.Extents * Vec3(side, height, -1);
  return parts;
}

// Of whoever lies, that is the end where the head is: one may well stand before the cover. It reaches beyond the neck,
// since a pillow raises the head.
Bounds FaceOf(SceneObject& doll, const Bounds& body) {
  constexpr float Chin = 0.25f, Within = 0.8f;
  const int along = body.Extents.x > body.Extents.z ? 0 : 2;
  if (body.Extents.y >= body.Extents[along]) return FaceOfUpright(body);
  const std::vector<Ref<SceneObject>> heads = FindChildrenByName(doll, "Head_skn");
  if (heads.empty()) return FaceOfUpright(body);
  const float neck = heads.front()->Position()[along];
  const bool isFirst = neck < body.Center[along];
  const float crown = isFirst ? body.Min()[along] : body.Max()[along], end = isFirst ? neck + Chin : neck - Chin;
  Bounds face = body;
  face.Center[along] = (end + crown) / 2;
  face.Extents[along] = std::abs(crown - end) / 2;
  face.Extents *= Within;
  return face;
}
}  // namespace

DollShape::DollShape(SceneObject& doll)
    : Body(BoundsAtRest(*doll.GetComponent<Collider>())), Head(HeadOf(doll)), Face(PartsOf(FaceOf(doll, Body))) {}

DollShape DollShape::MovedBy(Vec3 way) const {
  DollShape there = *this;
  there.Body.Center += way;
  for (Vec3& part : there.Face) part += way;
  return there;
}

bool DollShape::Hides(Vec3 point, Vec3 eye) const { return IsBehind(Body, Head, eye, point); }

bool DollShape::Disturbs(const DollShape& other, Vec3 eye) const {
  constexpr int Corner = 2;  // parts
  const auto hides = [&](const DollShape& front, const DollShape& behind) {
    return std::ranges::count_if(behind.Face, [&](Vec3 part) { return front.Hides(part, eye); }) > Corner;
  };
  return Body.Overlaps(other.Body) || hides(*this, other) || hides(other, *this);
}

Bounds FaceOfUpright(const Bounds& body) {
  constexpr Vec3 Above(0, 0.2f, 0), Half(0.16f, 0.13f, 0.12f);  // metres: all dolls have one body
  return {body.Center + Above, Half};
}

std::vector<Ref<Collider>> BeforeFace(SceneObject& doll) {
  std::vector<Ref<Collider>> hiding;
  if (const auto shape = doll.GetComponent<Collider>())
    for (const Vec3& part : PartsOf(FaceOf(doll, shape->WorldBounds())))
      if (const auto before = StandsBefore(part, doll)) hiding.push_back(before);
  return hiding;
}

// In the room that the child looks into. Wide pictures show a strip of the next one, too, where nobody plays.
static bool IsWatched(Vec3 place) {
  const Ref<Camera> eye = Camera::Main();
  const Vec3 before(eye ? eye->OwnObject().Position().x : place.x, place.y, place.z);
  return Sight().IsBetweenSides(place) && !Physics::Linecast(before, place, {HouseLayers::Walls, Triggers::Skip});
}

float HiddenFaces(const SceneObject& doll) {
  const auto body = doll.GetComponent<Collider>();
  if (!body) return 0;
  const Bounds there = BoundsAtRest(*body);
  return IsWatched(there.Center) ? Faces(doll).Loss(there) : 0;
}

Faces::Faces(const SceneObject& newcomer)
    : _newcomer(newcomer),
      _eye(Camera::Main()),
      _isDoll(HasTag(newcomer, CharacterTags::Character)),
      _head(HeadOf(newcomer)) {
  const auto shape = newcomer.GetComponent<Collider>();
  if (!_eye || !shape) return;
  const bool isFurniture = HasTag(newcomer, PropTags::FloorBound);  // stays where a child puts it
  for (const Ref<Collider>& part : CollidersInStack(newcomer)) {
    const Bounds box = part->WorldBounds();
    if (part != shape || !(_isDoll || isFurniture))
      _load.push_back({box.Center - shape->WorldBounds().Center, box.Extents});
  }
  for (const Ref<SceneObject>& other : Tag(CharacterTags::Character).GetElements<SceneObject>()) {
    const auto doll = other->GetComponent<DollhouseDragAndDroppable>();
    if (!doll || !doll->Shape() || other->IsBelow(newcomer)) continue;
    if (doll->IsDragging() && !IsStillComing(*other)) continue;  // who knows where that finger goes
    _friends.push_back({other, DollShape(*other)});
  }
}

// The wall to the next room hides whoever is there. What else stands before her can be taken away.
uint16_t Faces::SeenOf(const Friend& doll) const {
  if (doll.Seen) return *doll.Seen;
  doll.Seen = 0;
  const auto& face = doll.Shape.Face;
  const Vec3 eye = _eye->OwnObject().Position();
  for (size_t i = 0; i < face.size(); ++i) {
    const auto hides = [&](const Friend& other) { return &other != &doll && other.Shape.Hides(face[i], eye); };
    if (!StandsBefore(face[i], *doll.Doll, HouseLayers::Walls) && std::ranges::none_of(_friends, hides))
      *doll.Seen |= uint16_t(1 << i);
  }
  return *doll.Seen;
}

int Faces::BehindFriends(const std::array<Vec3, 15>& face) const {
  return _isDoll ? int(std::ranges::count_if(face, [&](Vec3 part) { return IsBehindDoll(part); })) : 0;
}

float Faces::LossAmongFriends(const Bounds& there) const {
  if (!_eye) return 0;
  const Vec3 eye = _eye->OwnObject().Position();
  const auto isHidden = [&](Vec3 part) {
    return (_isDoll && IsBehind(there, _head, eye, part)) || std::ranges::any_of(_load, [&](const Bounds& load) {
             return Crosses({there.Center + load.Center, load.Extents}, eye, part);
           });
  };
  float loss = LossOf(BehindFriends(PartsOf(FaceOfUpright(there))), 0);
  for (const Friend& doll : _friends) {
    uint16_t hidden = 0;
    for (size_t i = 0; i < doll.Shape.Face.size(); ++i) hidden |= uint16_t(isHidden(doll.Shape.Face[i]) << i);
    if (hidden == 0) continue;
    const int seen = std::popcount(SeenOf(doll));
    loss += LossOf(std::popcount(uint16_t(hidden & SeenOf(doll))), int(Whole) - seen);
  }
  return loss;
}

float Faces::LossBehindThings(const Bounds& there) const {
  if (!_eye || !_isDoll) return 0;
  const auto hides = [&](const Collider& met) {
    const SceneObject& part = met.OwnObject();
    return !part.IsBelow(*_newcomer) &&
           std::ranges::none_of(_friends, [&](const Friend& doll) { return part.IsBelow(*doll.Doll); }) &&
           !met.WorldBounds().Overlaps(there);
  };
  const std::array<Vec3, 15> face = PartsOf(FaceOfUpright(there));
  const auto hidden = std::ranges::count_if(
      face, [&](Vec3 part) { return !IsBehindDoll(part) && FirstBefore(part, HouseLayers::Things, hides); });
  return LossOf(int(hidden), BehindFriends(face));
}

bool Faces::TouchesArms(const Bounds& there) const {
  constexpr Vec3 Sleeves(0.1f, 0, 0.04f);
  const Bounds own{there.Center, there.Extents + Sleeves};
  return std::ranges::any_of(_friends, [&](const Friend& doll) {
    return own.Overlaps({doll.Shape.Body.Center, doll.Shape.Body.Extents + Sleeves});
  });
}

bool Faces::IsBehindDoll(Vec3 point) const {
  if (!_eye) return false;
  const Vec3 eye = _eye->OwnObject().Position();
  return std::ranges::any_of(_friends, [&](const Friend& doll) { return doll.Shape.Hides(point, eye); });
}
