#pragma once
// ColliderWorld2D: all flat colliders that are switched on. There are few; each question looks at them all.
#include <vector>

#include "physics/collider_2d.h"
#include "physics/contact_list.h"
#include "physics/listeners.h"

class ColliderWorld2D {
 public:
  static ColliderWorld2D& Get();

  void Add(Collider2D& collider);
  void Remove(Collider2D& collider);
  void Touch(Collider2D& collider);  // it changed or moved

  void RenewContacts();  // after ColliderWorld's: that hears who moved
  void TellContacts() { _contacts.Tell(); }
  std::span<Ref<Collider2D>> Find(Vec2 point, std::span<Ref<Collider2D>> buffer, LayerMask layers) const;

 private:
  std::vector<Collider2D*> _colliders;
  ContactList<Collider2D, IContactListener2D> _contacts;
};
