#include "physics/world.h"

#include "loop/session.h"
#include "object/log.h"
#include "physics/body.h"
#include "physics/collider_2d.h"
#include "physics/world_2d.h"
#include "scene/object_tree.h"

namespace {
std::unique_ptr<ColliderWorld> s_world;
const EnginePart s_worldPart(PartOrder::Physics, nullptr, [] { s_world.reset(); });

bool IsFinite(const ShapeLimits& limits) {
  constexpr double Widest = 1e6;  // metres; whatever reaches farther was never meant
  return glm::all(glm::greaterThan(limits.Low, glm::dvec3(-Widest))) &&
         glm::all(glm::lessThan(limits.High, glm::dvec3(Widest)));
}

std::string PathOf(const SceneObject& object) {
  const Ref<SceneObject> parent = object.Parent();
  return parent ? PathOf(*parent) + "/" + object.Name() : object.Name();
}

bool AreInContact(const Collider& a, const Collider& b) { return (a.IsTrigger() || b.IsTrigger()) && Separation(a, b); }
}  // namespace

ColliderWorld& ColliderWorld::Get() {
  if (!s_world) s_world = std::make_unique<ColliderWorld>();
  return *s_world;
}

void ColliderWorld::Add(Collider& collider) {
  collider._isInWorld = true;
  _moved.Watch(collider.OwnObject());
  Changed(collider);
}

void ColliderWorld::Remove(Collider& collider) {
  collider._isInWorld = false;
  TakeOut(collider);
  _contacts.Restart(collider);
}

void ColliderWorld::Changed(Collider& collider) {
  if (!collider._isInWorld || collider._isListed) return;
  collider._isListed = true;
  _changed.push_back(collider);
}

void ColliderWorld::Restart(Collider& collider) {
  if (!collider._isInWorld) return;
  Changed(collider);
  _contacts.Restart(collider);
}

void ColliderWorld::Sync() {
  for (const Ref<SceneObject>& object : _moved.Take()) {
    ObjectTree::ForEachComponent(*object, [this](Component& component) {
      if (void* collider = ComponentTest::For<Collider>().As(component)) {
        Changed(*static_cast<Collider*>(collider));
      } else if (void* body = ComponentTest::For<Body>().As(component)) {
        static_cast<Body*>(body)->NoticePose();
      } else if (void* flat = ComponentTest::For<Collider2D>().As(component)) {
        ColliderWorld2D::Get().Touch(*static_cast<Collider2D*>(flat));
      }
    });
  }
  if (_changed.empty()) return;
  for (size_t i = 0; i < _changed.size(); ++i) {  // who hears what is logged here may change more
    const Ref<Collider> changed = _changed[i];
    if (!changed) continue;
    changed->_isListed = false;
    if (changed->_isInWorld) Refresh(*changed);
  }
  _changed.clear();
  _tree.Balance();
}

void ColliderWorld::Refresh(Collider& collider) {
  const SceneObject& object = collider.OwnObject();
  collider._layer = uint8_t(object.Layer());
  collider._body = collider.AttachedBody();
  _contacts.Touch(collider);
  if (collider.IsPosedByOthers()) {
    TakeOut(collider);
    return _posedByOthers.push_back(&collider);
  }
  const ShapeLimits limits = LimitsOf(collider.Placed());
  const bool wasUnsound = std::exchange(collider._isUnsound, !IsFinite(limits));
  if (collider._isUnsound) {
    TakeOut(collider);
    if (!wasUnsound)
      Log::Error(PathOf(object) + " has a collider of no finite size or place; it is left out", collider);
  } else if (collider._leaf) {
    _tree.Move(collider._leaf, limits);
  } else {
    collider._leaf = _tree.Add(limits, collider);
  }
}

void ColliderWorld::TakeOut(Collider& collider) {
  if (collider._leaf) _tree.Remove(std::exchange(collider._leaf, nullptr));
  std::erase(_posedByOthers, &collider);
}

const std::vector<Collider*>& ColliderWorld::Near(const ShapeLimits& box) {
  Sync();
  return FindNear(box);
}
const std::vector<Collider*>& ColliderWorld::FindNear(const ShapeLimits& box) {
  _tree.Find({box.Low - RestDistance, box.High + RestDistance}, _near);
  return _near;
}

const std::vector<BoxTree::Passed>& ColliderWorld::Along(const ShapeLimits& moved, glm::dvec3 direction,
                                                         double length) {
  Sync();
  _tree.FindAlong(moved, direction, length, _along);
  return _along;
}

void ColliderWorld::RenewContacts() {
  Sync();
  _contacts.Renew([this](Collider& collider, auto add) {
    if (!collider._leaf) return;
    for (Collider* other : FindNear(LimitsOf(collider._shape))) {
      const bool areApart = collider._body != other->_body;  // at least one has a body, and it is not the same
      if (areApart && AreInContact(collider, *other)) add(*other);
    }
  });
}
