#pragma once
// Flat colliders, for screens: they lie in x and y, turned by their object's z angle; depth does not count. They meet
// other flat ones only.
#include <vector>

#include "physics/contact_mark.h"
#include "physics/physics.h"
#include "scene/component.h"

struct IContactListener2D;

class Collider2D : public Component {
  DESCRIBED;

 public:
  bool IsTrigger() const { return _isTrigger; }
  void SetTrigger(bool isTrigger);
  Vec2 Offset() const { return _offset; }
  void SetOffset(Vec2 offset);

  Bounds WorldBounds() const;  // flat; while the object is inactive, empty at the origin
  bool Contains(Vec2 point) const;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual std::vector<Vec2> Corners() const = 0;  // local, without the offset
  void ShapeChanged();

 private:
  friend class ColliderWorld2D;
  friend class ContactList<Collider2D, IContactListener2D>;
  const std::vector<Vec2>& Placed() const;  // its outline in the world

  Vec2 _offset;
  bool _isTrigger = false, _isInWorld = false;
  ContactMark _mark;
  mutable std::vector<Vec2> _outline;
  mutable uint32_t _outlinePose = 0;  // the pose version that it was made for; 0: none
};

class BoxCollider2D : public Collider2D {
  DESCRIBED;

 public:
  Vec2 Size() const { return _size; }
  void SetSize(Vec2 size);

 protected:
  std::vector<Vec2> Corners() const override;

 private:
  Vec2 _size{1, 1};
};

class PolygonCollider2D : public Collider2D {  // one outline, which may be concave
  DESCRIBED;

 public:
  const std::vector<Vec2>& Points() const { return _points; }
  void SetPoints(std::vector<Vec2> points);

 protected:
  std::vector<Vec2> Corners() const override { return _points; }

 private:
  std::vector<Vec2> _points;
};
