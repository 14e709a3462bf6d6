#include "game/interaction/surfaces/surface.h"

#include <algorithm>

#include "game/interaction/placing/stack_boxes.h"
#include "object/type.h"
#include "physics/body.h"
#include "physics/collider.h"

TYPE(ValidationMode, "Vantor.VIX.Surfaces.ValidationMode") {
  type.Member("Center", ValidationMode::Center);
  type.Member("AxisX", ValidationMode::AxisX);
  type.Member("Corners", ValidationMode::Corners);
}
TYPE(Surface, "Vantor.VIX.Surfaces.Surface") {
  type.Base<Component>();
  type.Field("Collider", &Surface::_collider);
  type.Field("ValidationMode", &Surface::_validationMode);
  type.Field("Headroom", &Surface::_headroom);
  type.Field("Longest", &Surface::_longest);
  type.Field("IsShutIn", &Surface::_isShutIn);
  type.Field("IsRound", &Surface::_isRound);
  type.Event("ColliderEntered", &Surface::ColliderEntered);
  type.Event("ColliderExited", &Surface::ColliderExited);
  type.Method("SetEnabled", &Surface::SetEnabled);
}

Ref<Collider> Surface::Shape() const { return _collider ? _collider : GetComponent<Collider>(); }

bool Surface::IsEnabled() const { return Shape() && Shape()->IsEnabled(); }
void Surface::SetEnabled(bool isEnabled) {
  if (const Ref<Collider> shape = Shape()) shape->SetEnabled(isEnabled);
}

// Height does not matter: a point of its own middle stands for the whole column.
bool Surface::Holds(float x, float z) const {
  const Bounds box = Shape()->WorldBounds();
  const Vec3 probe(x, box.Center.y, z);
  if (_isRound) return glm::distance(probe, box.Center) <= std::max(box.Extents.x, box.Extents.z);
  const Vec3 way = Shape()->ClosestPoint(probe) - probe;
  return glm::dot(way, way) < 1e-10f;
}

bool Surface::HoldsCorners(const Collider& other, Vec3 way, bool onlyAcross) const {
  const auto* box = dynamic_cast<const BoxCollider*>(&other);
  if (!box) return false;
  const Mat4 toWorld = other.OwnObject().ToWorld();
  const float depth = Shape()->WorldBounds().Center.z;
  for (const Vec2& corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)}) {
    const Vec3 local = box->Center() + Vec3(corner.x, 0, corner.y) * box->Size() / 2.0f;
    const Vec3 point = Vec3(toWorld * Vec4(local, 1)) + way;
    if (!Holds(point.x, onlyAcross ? depth : point.z)) return false;
  }
  return true;
}

float Surface::HeadroomOn(const SceneObject& place, float height) {
  float headroom = Unlimited;
  for (Ref<const SceneObject> object = place; object; object = object->Parent()) {
    const Ref<Surface> surface = object->GetComponent<Surface>();
    if (surface && surface->_headroom < Unlimited && surface->Shape())
      headroom = std::min(headroom, surface->Shape()->WorldBounds().Center.y + surface->_headroom - height);
  }
  return headroom;
}

std::optional<Bounds> Surface::WallsAround(const SceneObject& place) {
  for (Ref<const SceneObject> object = place; object; object = object->Parent()) {
    const Ref<Surface> surface = object->GetComponent<Surface>();
    if (surface && surface->_isShutIn && surface->Shape()) return surface->Shape()->WorldBounds();
  }
  return {};
}

bool Surface::HasRoomFor(const SceneObject& thing) const {
  constexpr float Slack = 0.01f;  // a cake fits into the fridge
  const std::optional<Bounds> inside = WallsAround(OwnObject());
  const Vec3 size = WholeOf(thing).Size();
  return size.y <= HeadroomOn(OwnObject(), Shape()->WorldBounds().Center.y) &&
         (!inside || (size.x <= inside->Size().x + Slack && size.z <= inside->Size().z + Slack));
}

bool Surface::CanBePlaced(const Collider& toBePlaced, ValidationMode mode, Vec3 way) const {
  constexpr float Level = 0.9f;  // a plate that stands in a rack carries nothing on its edge
  const Vec3 size = toBePlaced.WorldBounds().Size();
  if (!Shape() || (OwnObject().Rotation() * Vec3(0, 1, 0)).y < Level ||
      size.y > HeadroomOn(OwnObject(), Shape()->WorldBounds().Center.y) || std::max(size.x, size.z) > _longest)
    return false;
  const Vec3 pivot = toBePlaced.OwnObject().Position() + way;
  switch (std::max(mode, _validationMode)) {
    case ValidationMode::Center: return Holds(pivot.x, pivot.z);
    case ValidationMode::AxisX: return HoldsCorners(toBePlaced, way, true);
    case ValidationMode::Corners: return HoldsCorners(toBePlaced, way, false);
  }
  throw RangeError("mode");
}

void Surface::OnContactBegan(Collider& other) {
  const Ref<Body> body = other.AttachedBody();
  const Ref<Body> own = Shape() ? Shape()->AttachedBody() : nullptr;
  if (!body || !body->IsKinematic() || (own && !(own->IsKinematic() && own->IsAsleep()))) return;
  if (OwnObject().IsBelow(other.OwnObject()) || !CanBePlaced(other, ValidationMode::Center)) return;
  // A table out of the tray appears beside the picture, perhaps around a doll in the next room.
  constexpr float Sunk = 0.05f;
  if (other.WorldBounds().Min().y < Shape()->WorldBounds().Min().y - Sunk) return;
  ColliderEntered(this, other);
}

void Surface::OnContactEnded(Collider& other) {
  const Ref<Body> body = other.AttachedBody();
  if (body && !body->IsKinematic()) ColliderExited(this, other);
}
