#pragma once
// A tree of boxes that finds colliders by place. Its boxes are a little larger than they need to be, so that small
// moves change nothing: whoever asks tests the shapes themselves.
#include <memory>
#include <vector>

#include "physics/shape.h"

class Collider;
struct btDbvt;
struct btDbvtNode;

class BoxTree {
 public:
  using Leaf = btDbvtNode*;
  BoxTree();
  ~BoxTree();

  Leaf Add(const ShapeLimits& box, Collider& collider);
  void Move(Leaf leaf, const ShapeLimits& box);
  void Remove(Leaf leaf);
  void Balance();  // after changes; a room whose things came in rows would make searches long

  // Replaces what `found` held.
  void Find(const ShapeLimits& box, std::vector<Collider*>& found) const;

  struct Passed {
    double Distance;  // where the moving box may first touch it
    Collider* Target;
  };
  void FindAlong(const ShapeLimits& moved, glm::dvec3 direction, double length,
                 std::vector<Passed>& found) const;  // by distance

 private:
  std::unique_ptr<btDbvt> _tree;
  int _added = 0;                                // since it was built anew
  mutable std::vector<const btDbvtNode*> _open;  // kept, so that queries allocate nothing
};
