#pragma once
// Colliders: the shapes by which objects are found and touched. They follow their object's pose and scale; every setter
// counts at once.
//
//   BoxCollider& box = mug.AddComponent<BoxCollider>();
//   box.SetSize({0.14f, 0.16f, 0.14f});
//   if (box.WorldBounds().Contains(finger)) ...
#include <memory>
#include <optional>

#include "assets/asset.h"
#include "physics/contact_mark.h"
#include "physics/physics.h"
#include "physics/shape.h"
#include "scene/component.h"

class Authoring;
class Body;
class Mesh;
class PosedMesh;
class SkinnedMeshRenderer;
struct IContactListener;
struct SeparatingMove;
struct btDbvtNode;

class Collider : public Component {
  DESCRIBED;

 public:
  bool IsTrigger() const { return _isTrigger; }
  void SetTrigger(bool isTrigger);

  Bounds WorldBounds() const;  // exact; while the object is inactive, empty at the origin
  // The point itself when it lies inside. A mesh that is not convex answers for its bounds.
  Vec3 ClosestPoint(Vec3 point) const;

  // This collider alone, whatever its layer and switches.
  RayHit Raycast(const Ray& ray, float distance = Unlimited) const;

  Ref<Body> AttachedBody() const;  // on its object, or on the nearest one above

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

  virtual ColliderShape Place(const Pose& pose) const = 0;                                 // its shape in the world
  virtual std::optional<ShapeMeeting> MeetHollow(const RayPath& ray) const { return {}; }  // if that shape is hollow
  virtual bool IsPosedByOthers() const { return false; }  // its shape changes while its object stands still
  void ShapeChanged();

 private:
  friend class ColliderWorld;
  friend class ContactList<Collider, IContactListener>;
  friend struct ColliderQuery;
  friend std::optional<SeparatingMove> Separation(const Collider&, Vec3, Quat, const Collider&);
  friend std::optional<SeparatingMove> Separation(const Collider&, const Collider&);
  const ColliderShape& Placed() const;  // brings _shape up to date

  // What queries read stands together. It is right after ColliderWorld::Sync.
  mutable ColliderShape _shape;
  mutable uint32_t _shapePose = 0;  // the pose version that _shape was made for; 0: none
  uint8_t _layer = 0;
  bool _isTrigger = false;
  bool _isInWorld = false, _isListed = false;  // switched on; and changed since the last look
  bool _isUnsound = false;                     // not finite: left out of the world
  ContactMark _mark;
  btDbvtNode* _leaf = nullptr;  // in the world's tree
  Ref<Body> _body;
};

// Local and unscaled. One whose data says neither Size nor Center stands around the meshes of its object and of those
// below it.
class BoxCollider : public Collider {
  DESCRIBED;

 public:
  Vec3 Center() const { return _center; }
  void SetCenter(Vec3 center);
  Vec3 Size() const { return _size; }
  void SetSize(Vec3 size);

 protected:
  ColliderShape Place(const Pose& pose) const override;

 private:
  void Author(Authoring& authoring);
  Vec3 _center, _size{1, 1, 1};
};

class SphereCollider : public Collider {
  DESCRIBED;

 public:
  Vec3 Center() const { return _center; }
  void SetCenter(Vec3 center);
  float Radius() const { return _radius; }
  void SetRadius(float radius);  // grows with the largest scale

 protected:
  ColliderShape Place(const Pose& pose) const override;

 private:
  Vec3 _center;
  float _radius = 0.5f;
};

class CapsuleCollider : public Collider {
  DESCRIBED;

 public:
  Vec3 Center() const { return _center; }
  void SetCenter(Vec3 center);
  float Radius() const { return _radius; }
  void SetRadius(float radius);
  float Height() const { return _height; }  // with both caps
  void SetHeight(float height);
  Axis Direction() const { return _direction; }
  void SetDirection(Axis direction);

 protected:
  ColliderShape Place(const Pose& pose) const override;

 private:
  Vec3 _center;
  float _radius = 0.5f, _height = 1;
  Axis _direction = Axis::Y;
};

// A convex one is the hull of its mesh. One that is not convex answers rays only, on both sides of its triangles.
class MeshCollider : public Collider {
  DESCRIBED;

 public:
  MeshCollider();
  ~MeshCollider() override;
  const Handle<Mesh>& GetMesh() const { return _mesh; }
  bool IsConvex() const { return _isConvex; }
  void SetMesh(Handle<Mesh> mesh, bool isConvex);

  // Rays meet what this renderer shows, in its present pose; its mesh takes the place of the collider's own.
  void Follow(Ref<SkinnedMeshRenderer> renderer);
  Ref<SkinnedMeshRenderer> Followed() const { return _followed; }

 protected:
  ColliderShape Place(const Pose& pose) const override;
  std::optional<ShapeMeeting> MeetHollow(const RayPath& ray) const override;
  bool IsPosedByOthers() const override { return bool(_followed); }

 private:
  Handle<Mesh> _mesh;
  bool _isConvex = false;
  Ref<SkinnedMeshRenderer> _followed;
  mutable std::unique_ptr<ConvexHull> _hull;
  mutable std::unique_ptr<PosedMesh> _triangles;
};

// The shortest move that takes a collider out of another.
struct SeparatingMove {
  Vec3 Direction;
  float Distance = 0;  // 0: they touch, with less than a millimetre between them
};
// None when they are apart. The first one may stand somewhere else than it does.
std::optional<SeparatingMove> Separation(const Collider& moved, Vec3 position, Quat rotation, const Collider& from);
std::optional<SeparatingMove> Separation(const Collider& moved, const Collider& from);
