#pragma once
// ColliderWorld: all colliders that are switched on, brought up to date before anybody asks.
//
// Objects that move tell it through a MovedList, colliders that change tell it themselves. It keeps the tree of boxes
// that queries search (queries.cpp) and the contacts that steps report.
#include <vector>

#include "physics/box_tree.h"
#include "physics/collider.h"
#include "physics/contact_list.h"
#include "physics/listeners.h"
#include "scene/moved_list.h"

class ColliderWorld {
 public:
  static ColliderWorld& Get();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Changed(Collider& collider);  // its shape, its switches or its body
  void Restart(Collider& collider);  // its contacts end in the next step, and begin anew
  void Watch(SceneObject& object) { _moved.Watch(object); }

  void Sync();
  void RenewContacts();
  void TellContacts() { _contacts.Tell(); }

  // Synchronised first. The buffer belongs to the world and holds until the next question.
  const std::vector<Collider*>& Near(const ShapeLimits& box);
  const std::vector<BoxTree::Passed>& Along(const ShapeLimits& moved, glm::dvec3 direction, double length);
  const std::vector<Collider*>& PosedByOthers() const { return _posedByOthers; }  // in neither of them

 private:
  void Refresh(Collider& collider);
  void TakeOut(Collider& collider);
  const std::vector<Collider*>& FindNear(const ShapeLimits& box);  // as things are known

  MovedList _moved;
  BoxTree _tree;
  std::vector<Collider*> _posedByOthers;  // they move unnoticed: no tree can hold them
  std::vector<Ref<Collider>> _changed;
  ContactList<Collider, IContactListener> _contacts;
  std::vector<Collider*> _near;
  std::vector<BoxTree::Passed> _along;
};
