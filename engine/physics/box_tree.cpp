#include "physics/box_tree.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <algorithm>

static_assert(sizeof(btScalar) == 8);
using glm::dvec3;

namespace {
constexpr double Spare = 0.02;

btDbvtVolume Volume(const ShapeLimits& box, double spare) {
  const dvec3 low = box.Low - spare, high = box.High + spare;
  return btDbvtVolume::FromMM({low.x, low.y, low.z}, {high.x, high.y, high.z});
}
Collider* ColliderOf(const btDbvtNode& leaf) { return static_cast<Collider*>(leaf.data); }
}  // namespace

BoxTree::BoxTree() : _tree(std::make_unique<btDbvt>()) {}
BoxTree::~BoxTree() = default;

BoxTree::Leaf BoxTree::Add(const ShapeLimits& box, Collider& collider) {
  ++_added;
  return _tree->insert(Volume(box, Spare), &collider);
}

void BoxTree::Balance() {
  constexpr int Few = 16;
  if (_added * 4 < _tree->m_leaves + Few) return;
  _tree->optimizeTopDown();
  _added = 0;
}

void BoxTree::Move(Leaf leaf, const ShapeLimits& box) {
  if (leaf->volume.Contain(Volume(box, 0))) return;
  btDbvtVolume volume = Volume(box, Spare);
  _tree->update(leaf, volume);
  _tree->optimizeIncremental(1);
}

void BoxTree::Remove(Leaf leaf) { _tree->remove(leaf); }

void BoxTree::Find(const ShapeLimits& box, std::vector<Collider*>& found) const {
  found.clear();
  _open.clear();
  if (_tree->m_root) _open.push_back(_tree->m_root);
  const btDbvtVolume wanted = Volume(box, 0);
  while (!_open.empty()) {
    const btDbvtNode& node = *_open.back();
    _open.pop_back();
    if (!Intersect(node.volume, wanted)) continue;
    if (node.isleaf()) {
      found.push_back(ColliderOf(node));
    } else {
      _open.push_back(node.childs[0]);
      _open.push_back(node.childs[1]);
    }
  }
}

void BoxTree::FindAlong(const ShapeLimits& moved, dvec3 direction, double length, std::vector<Passed>& found) const {
  found.clear();
  _open.clear();
  if (_tree->m_root) _open.push_back(_tree->m_root);
  const dvec3 from = (moved.Low + moved.High) / 2.0, half = (moved.High - moved.Low) / 2.0 + TouchDistance;
  double perMetre[3];
  for (int i = 0; i < 3; ++i) perMetre[i] = std::abs(direction[i]) > 1e-30 ? 1 / direction[i] : 1e30;
  while (!_open.empty()) {
    const btDbvtNode& node = *_open.back();
    _open.pop_back();
    double enter = 0, leave = length;
    for (int i = 0; i < 3; ++i) {
      const double a = (node.volume.Mins()[i] - half[i] - from[i]) * perMetre[i];
      const double b = (node.volume.Maxs()[i] + half[i] - from[i]) * perMetre[i];
      enter = std::max(enter, std::min(a, b));
      leave = std::min(leave, std::max(a, b));
    }
    if (enter > leave) continue;
    if (node.isleaf()) {
      found.push_back({enter, ColliderOf(node)});
    } else {
      _open.push_back(node.childs[0]);
      _open.push_back(node.childs[1]);
    }
  }
  std::sort(found.begin(), found.end(), [](const Passed& x, const Passed& y) { return x.Distance < y.Distance; });
}
