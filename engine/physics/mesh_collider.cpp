/*
 * Gives a collider the shape of a mesh: a solid hull if it is convex, else hollow triangles for
 * rays. Place says where the shape lies and creates the hull or the triangles when they are first
 * needed; MeetHollow then tests rays against those triangles and finds nothing before Place has
 * made them. A followed renderer goes before the collider's own mesh and is never treated as
 * convex.
 */
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/hull.h"
#include "physics/posed_mesh.h"
#include "render/renderer.h"

TYPE(MeshCollider, "Vantor.Engine.MeshCollider") {
  type.Base<Collider>();
  type.Field("Mesh", &MeshCollider::_mesh);
  type.Field("IsConvex", &MeshCollider::_isConvex);
  type.Field("Followed", &MeshCollider::_followed);
  type.AfterLoad(&MeshCollider::ShapeChanged);
}

using glm::dvec3;

MeshCollider::MeshCollider() = default;
MeshCollider::~MeshCollider() = default;

void MeshCollider::SetMesh(Handle<Mesh> mesh, bool isConvex) {
  _mesh = std::move(mesh);
  _isConvex = isConvex;
  _hull.reset();
  ShapeChanged();
}

void MeshCollider::Follow(Ref<SkinnedMeshRenderer> renderer) {
  _followed = renderer;
  ShapeChanged();
}

ColliderShape MeshCollider::Place(const Pose& pose) const {
  ColliderShape shape;
  shape.Center = dvec3(pose.Position);
  shape.IsHollow = true;
  const Mesh* mesh = _followed ? _followed->GetMesh().Get() : _mesh.Get();
  if (!mesh || !mesh->IsReadable() || mesh->VertexCount() == 0) return shape;
  if (_isConvex && !_followed) {
    // The scale is handed to the hull and not built into its points, so moving or scaling the
    // object needs no new hull; SetMesh drops the old one.
    if (!_hull) _hull = std::make_unique<ConvexHull>(mesh->Vertices());
    _hull->SetScale(pose.Scale);
    shape.Axes = glm::mat3_cast(glm::normalize(glm::dquat(pose.Rotation)));
    shape.Core = _hull.get();
    shape.IsHollow = false;
    return shape;
  }
  if (!_triangles || !_triangles->IsOf(*mesh)) _triangles = std::make_unique<PosedMesh>(*mesh);
  const ShapeLimits limits = _followed ? _triangles->Follow(*_followed) : _triangles->Place(pose);
  shape.Center = (limits.Low + limits.High) / 2.0;
  shape.Extents = (limits.High - limits.Low) / 2.0;
  return shape;
}

std::optional<ShapeMeeting> MeshCollider::MeetHollow(const RayPath& ray) const {
  // The triangles can outlive the mesh that they were copied from, so having them is not enough.
  const bool hasMesh = _triangles && (_followed || _mesh);
  return hasMesh ? _triangles->Meet(ray, _followed.Get()) : std::nullopt;
}
