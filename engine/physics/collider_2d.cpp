/*
 * Finds which flat colliders overlap and which lie over a point, by testing outlines of world
 * corners. Each collider works out its outline when asked and keeps it until its shape or its
 * object's pose version changes. Enabled colliders stand in the list of one shared world. A change
 * of shape marks a collider as touched there, and RenewContacts tests the touched ones against the
 * whole list.
 */
#include "physics/collider_2d.h"

#include <algorithm>

#include "loop/session.h"
#include "object/type.h"
#include "physics/sorted_buffer.h"
#include "physics/world.h"
#include "physics/world_2d.h"

TYPE(Collider2D, "Vantor.Engine.Collider2D") {
  type.Base<Component>();
  // Written through the setters, so that a value set by way of the type also drops the kept
  // outline.
  type.Field("IsTrigger", &Collider2D::IsTrigger, &Collider2D::SetTrigger);
  type.Field("Offset", &Collider2D::Offset, &Collider2D::SetOffset);
}
TYPE(BoxCollider2D, "Vantor.Engine.BoxCollider2D") {
  type.Base<Collider2D>();
  type.Field("Size", &BoxCollider2D::Size, &BoxCollider2D::SetSize);
}
TYPE(PolygonCollider2D, "Vantor.Engine.PolygonCollider2D") {
  type.Base<Collider2D>();
  type.Field("Points", &PolygonCollider2D::Points, &PolygonCollider2D::SetPoints);
}

namespace {
std::unique_ptr<ColliderWorld2D> s_world2D;
const EnginePart s_collider2dPart(PartOrder::Physics, nullptr, [] { s_world2D.reset(); });

using Outline = std::vector<Vec2>;

// Positive where b lies counterclockwise from a. Doubles hold the product of two floats exactly,
// so only the subtraction rounds.
double Cross(Vec2 a, Vec2 b) { return double(a.x) * b.y - double(a.y) * b.x; }

bool IsOnEdge(Vec2 point, Vec2 from, Vec2 to) {
  const bool isInBox = glm::all(glm::lessThanEqual(glm::min(from, to), point)) &&
                       glm::all(glm::lessThanEqual(point, glm::max(from, to)));
  // The cross product is 0 along the whole line; the box cuts that down to the edge.
  return isInBox && Cross(to - from, point - from) == 0;
}

// Calls visit(from, to) for each edge until it says true.
template <class Visit>
bool AnyEdge(const Outline& outline, Visit visit) {
  for (size_t i = 0; i < outline.size(); ++i)
    if (visit(outline[i], outline[(i + 1) % outline.size()])) return true;
  return false;
}

bool IsInside(Vec2 point, const Outline& outline) {
  bool isInside = false;
  // Counts the edges that a ray towards +x passes: an odd number means inside. For a 1 x 1 box
  // around the origin and the point (0, 0), only the right edge flips it. Both ends are compared
  // with >, so a corner shared by two passing edges counts once. Stopping early leaves the count
  // unfinished, but then the point is on an edge and the answer is true.
  const bool isOnEdge = AnyEdge(outline, [&](Vec2 from, Vec2 to) {
    const bool passes = (from.y > point.y) != (to.y > point.y);
    if (passes && (Cross(to - from, point - from) > 0) == (to.y > from.y)) isInside = !isInside;
    return IsOnEdge(point, from, to);
  });
  return isInside || isOnEdge;
}

bool DoCross(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
  return (Cross(b - a, c - a) > 0) != (Cross(b - a, d - a) > 0) &&
         (Cross(d - c, a - c) > 0) != (Cross(d - c, b - c) > 0);
}

bool Overlap(const Outline& a, const Outline& b) {
  if (a.empty() || b.empty()) return false;
  const auto touches = [](const Outline& one, const Outline& other) {
    return std::any_of(one.begin(), one.end(), [&](Vec2 corner) { return IsInside(corner, other); });
  };
  // Corners find a shape that lies within the other, where no edges cross. Edges find the plus
  // sign of a 4 x 1 and a 1 x 4 box, where no corner lies inside.
  return touches(a, b) || touches(b, a) || AnyEdge(a, [&](Vec2 from, Vec2 to) {
           return AnyEdge(b, [&](Vec2 c, Vec2 d) { return DoCross(from, to, c, d); });
         });
}
}  // namespace

void Collider2D::SetTrigger(bool isTrigger) {
  _isTrigger = isTrigger;
  ShapeChanged();
}
void Collider2D::SetOffset(Vec2 offset) {
  _offset = offset;
  ShapeChanged();
}
void BoxCollider2D::SetSize(Vec2 size) {
  _size = size;
  ShapeChanged();
}
void PolygonCollider2D::SetPoints(std::vector<Vec2> points) {
  _points = std::move(points);
  ShapeChanged();
}

std::vector<Vec2> BoxCollider2D::Corners() const {
  const Vec2 half = _size / 2.0f;
  return {{-half.x, -half.y}, {-half.x, half.y}, {half.x, half.y}, {half.x, -half.y}};
}

void Collider2D::OnEnabled() { ColliderWorld2D::Get().Add(*this); }
void Collider2D::OnDisabled() { ColliderWorld2D::Get().Remove(*this); }

void Collider2D::ShapeChanged() {
  // Makes Placed work the outline out again. Outside the world no touch is needed, as Add does it.
  _outlinePose = 0;
  if (_isInWorld) ColliderWorld2D::Get().Touch(*this);
}

const std::vector<Vec2>& Collider2D::Placed() const {
  const SceneObject& object = OwnObject();
  if (_outlinePose == object.PoseVersion()) return _outline;
  _outlinePose = object.PoseVersion();
  const Vec2 position(object.Position()), scale(object.Scale());
  const float angle = glm::radians(object.Angles().z);
  const Vec2 x(std::cos(angle), std::sin(angle)), y(-x.y, x.x);
  _outline = Corners();
  for (Vec2& corner : _outline) {
    // The offset is scaled and turned too: corner 0.5, offset 1 and scale 2 give 3.
    const Vec2 local = (corner + _offset) * scale;
    corner = position + x * local.x + y * local.y;
  }
  return _outline;
}

Bounds Collider2D::WorldBounds() const {
  // Placed also brings _outline up to date for the lines below.
  if (!OwnObject().IsActive() || Placed().empty()) return {};
  Bounds all{Vec3(_outline.front(), 0), {}};
  for (Vec2 corner : _outline) all.Include(Vec3(corner, 0));
  return all;
}

bool Collider2D::Contains(Vec2 point) const { return IsInside(point, Placed()); }

std::span<Ref<Collider2D>> Physics::OverlapPoint(Vec2 point, std::span<Ref<Collider2D>> buffer, LayerMask layers) {
  return ColliderWorld2D::Get().Find(point, buffer, layers);
}

ColliderWorld2D& ColliderWorld2D::Get() {
  if (!s_world2D) s_world2D = std::make_unique<ColliderWorld2D>();
  return *s_world2D;
}

void ColliderWorld2D::Add(Collider2D& collider) {
  collider._isInWorld = true;
  _colliders.push_back(&collider);
  ColliderWorld::Get().Watch(collider.OwnObject());
  Touch(collider);
}

void ColliderWorld2D::Remove(Collider2D& collider) {
  collider._isInWorld = false;
  std::erase(_colliders, &collider);
  // Its pairs end at the next renewal, even if it is added again before that.
  _contacts.Restart(collider);
}

void ColliderWorld2D::Touch(Collider2D& collider) { _contacts.Touch(collider); }

void ColliderWorld2D::RenewContacts() {
  _contacts.Renew([this](Collider2D& collider, auto add) {
    for (Collider2D* other : _colliders) {
      const bool hasTrigger = collider.IsTrigger() || other->IsTrigger();
      if (other != &collider && hasTrigger && Overlap(collider.Placed(), other->Placed())) add(*other);
    }
  });
}

std::span<Ref<Collider2D>> ColliderWorld2D::Find(Vec2 point, std::span<Ref<Collider2D>> buffer,
                                                 LayerMask layers) const {
  SortedBuffer found(buffer, OldestFirst());
  for (Collider2D* collider : _colliders)
    if (layers.Has(collider->OwnObject().Layer()) && collider->Contains(point)) found.Add(*collider);
  return found.Finish();
}
