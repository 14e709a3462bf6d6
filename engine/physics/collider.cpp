#include "physics/collider.h"

#include "authored/authoring.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/body.h"
#include "physics/world.h"
#include "render/measure.h"

TYPE(Collider, "Vantor.Engine.Collider") {
  type.Base<Component>();
  type.Field("IsTrigger", &Collider::IsTrigger, &Collider::SetTrigger);
}
TYPE(BoxCollider, "Vantor.Engine.BoxCollider") {
  type.Base<Collider>();
  type.Field("Center", &BoxCollider::Center, &BoxCollider::SetCenter);
  type.Field("Size", &BoxCollider::Size, &BoxCollider::SetSize);
  type.Authoring(&BoxCollider::Author);
}
TYPE(SphereCollider, "Vantor.Engine.SphereCollider") {
  type.Base<Collider>();
  type.Field("Center", &SphereCollider::Center, &SphereCollider::SetCenter);
  type.Field("Radius", &SphereCollider::Radius, &SphereCollider::SetRadius);
}
TYPE(CapsuleCollider, "Vantor.Engine.CapsuleCollider") {
  type.Base<Collider>();
  type.Field("Center", &CapsuleCollider::Center, &CapsuleCollider::SetCenter);
  type.Field("Radius", &CapsuleCollider::Radius, &CapsuleCollider::SetRadius);
  type.Field("Height", &CapsuleCollider::Height, &CapsuleCollider::SetHeight);
  type.Field("Direction", &CapsuleCollider::Direction, &CapsuleCollider::SetDirection);
}

using glm::dvec3;

namespace {
ColliderShape PlaceCore(const Pose& pose, Vec3 center, dvec3 extents, double radius = 0) {
  ColliderShape shape;
  shape.Axes = glm::mat3_cast(glm::normalize(glm::dquat(pose.Rotation)));
  shape.Center = dvec3(pose.Position) + shape.Axes * (dvec3(pose.Scale) * dvec3(center));
  shape.Extents = extents;
  shape.Radius = radius;
  return shape;
}
}  // namespace

void Collider::SetTrigger(bool isTrigger) {
  if (_isTrigger == isTrigger) return;
  _isTrigger = isTrigger;
  ShapeChanged();
}

void Collider::OnEnabled() { ColliderWorld::Get().Add(*this); }
void Collider::OnDisabled() { ColliderWorld::Get().Remove(*this); }

void Collider::ShapeChanged() {
  _shapePose = 0;
  if (_isInWorld) ColliderWorld::Get().Changed(*this);
}

const ColliderShape& Collider::Placed() const {
  const SceneObject& object = OwnObject();
  const uint32_t pose = object.PoseVersion();
  if (pose != _shapePose || IsPosedByOthers()) {
    _shape = Place(object.WorldPose());
    _shapePose = pose;
  }
  return _shape;
}

Bounds Collider::WorldBounds() const {
  if (!OwnObject().IsActive()) return {};
  const ShapeLimits limits = LimitsOf(Placed());
  return {Vec3((limits.Low + limits.High) / 2.0), Vec3((limits.High - limits.Low) / 2.0)};
}

Vec3 Collider::ClosestPoint(Vec3 point) const {
  const dvec3 exact(point), closest = ::ClosestPoint(Placed(), exact);
  return closest == exact ? point : Vec3(closest);
}

Ref<Body> Collider::AttachedBody() const { return GetAbove<Body>(); }

// Kinds

void BoxCollider::Author(Authoring& authoring) {
  if (authoring.IsGiven("Size") || authoring.IsGiven("Center")) return;
  const std::optional<Bounds> shown = MeasureMeshes(OwnObject());
  if (!shown) return;
  SetCenter(shown->Center);
  SetSize(shown->Size());
}

void BoxCollider::SetCenter(Vec3 center) {
  _center = center;
  ShapeChanged();
}
void BoxCollider::SetSize(Vec3 size) {
  _size = size;
  ShapeChanged();
}
ColliderShape BoxCollider::Place(const Pose& pose) const {
  return PlaceCore(pose, _center, glm::abs(dvec3(pose.Scale) * dvec3(_size)) / 2.0);
}

void SphereCollider::SetCenter(Vec3 center) {
  _center = center;
  ShapeChanged();
}
void SphereCollider::SetRadius(float radius) {
  _radius = radius;
  ShapeChanged();
}
ColliderShape SphereCollider::Place(const Pose& pose) const {
  const dvec3 scale = glm::abs(dvec3(pose.Scale));
  return PlaceCore(pose, _center, {}, std::max({scale.x, scale.y, scale.z}) * std::abs(double(_radius)));
}

void CapsuleCollider::SetCenter(Vec3 center) {
  _center = center;
  ShapeChanged();
}
void CapsuleCollider::SetRadius(float radius) {
  _radius = radius;
  ShapeChanged();
}
void CapsuleCollider::SetHeight(float height) {
  _height = height;
  ShapeChanged();
}
void CapsuleCollider::SetDirection(Axis direction) {
  _direction = direction;
  ShapeChanged();
}
ColliderShape CapsuleCollider::Place(const Pose& pose) const {
  const int along = int(_direction);
  const dvec3 scale = glm::abs(dvec3(pose.Scale));
  const double radius = std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]) * std::abs(double(_radius));
  dvec3 extents;
  extents[along] = std::max(scale[along] * std::abs(double(_height)) / 2 - radius, 0.0);
  return PlaceCore(pose, _center, extents, radius);
}

// Separation

static std::optional<SeparatingMove> SeparationOf(const ColliderShape& moved, const ColliderShape& from) {
  constexpr double Rounding = 1e-5;
  if (moved.IsHollow || from.IsHollow) return {};
  const ShapeGap gap = Between(moved, from, RestDistance);
  if (gap.Distance > RestDistance) return {};
  return SeparatingMove{Vec3(gap.Direction), gap.Distance < -Rounding ? float(-gap.Distance) : 0};
}

std::optional<SeparatingMove> Separation(const Collider& moved, Vec3 position, Quat rotation, const Collider& from) {
  return SeparationOf(moved.Place({position, rotation, moved.OwnObject().Scale()}), from.Placed());
}
std::optional<SeparatingMove> Separation(const Collider& moved, const Collider& from) {
  return SeparationOf(moved.Placed(), from.Placed());
}
