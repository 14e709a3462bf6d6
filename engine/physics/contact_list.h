#pragma once
// ContactList: who is in contact with whom, and telling the components about it. One for Collider, one for Collider2D.
#include <algorithm>
#include <vector>

#include "object/guard.h"
#include "physics/contact_mark.h"
#include "scene/component.h"
#include "scene/object_tree.h"

template <class C, class Listener>
class ContactList {
 public:
  void Touch(C& collider) {
    ContactMark& mark = collider._mark;
    if (!mark.IsTouched) _touched.push_back(collider);
    mark.IsTouched = true;
  }
  void Restart(C& collider) {
    Touch(collider);
    collider._mark.Restarts = true;
  }

  // find(collider, add) calls add(other) for each that is in contact with it now. Only touched colliders are asked.
  template <class Find>
  void Renew(Find find) {
    if (_touched.empty()) return;
    _found.clear();
    for (const Ref<C>& touched : _touched) {
      C* const collider = touched.Get();
      if (!collider || !collider->IsActiveAndEnabled()) continue;
      find(*collider, [&](C& other) {
        const bool findsItself = other._mark.IsTouched && other.InstanceId() < collider->InstanceId();
        if (!findsItself) _found.push_back(Pair(*collider, other));
      });
    }
    std::sort(_found.begin(), _found.end());
    Compare();
    for (const Ref<C>& touched : _touched)
      if (C* collider = touched.Get()) collider->_mark = {};
    _touched.clear();
  }

  // Handlers may destroy, move and switch whatever they like: whose collider is gone by then is left out.
  void Tell() {
    for (const Pair& pair : _ended) Tell(pair, &Listener::OnContactEnded);
    _ended.clear();
    for (const Pair& pair : _pairs)
      if (pair.IsNew) Tell(pair, &Listener::OnContactBegan);
    for (Pair& pair : _pairs)
      if (!std::exchange(pair.IsNew, false)) Tell(pair, &Listener::OnContactStayed);
  }

 private:
  using Report = void (Listener::*)(C&);

  struct Pair {
    Pair(C& a, C& b) : Older(a), Younger(b), OlderId(a.InstanceId()), YoungerId(b.InstanceId()) {
      if (OlderId < YoungerId) return;
      std::swap(Older, Younger);
      std::swap(OlderId, YoungerId);
    }
    Ref<C> Older, Younger;
    int32_t OlderId, YoungerId;  // also of the dead
    bool IsNew = true;
    bool operator<(const Pair& other) const {
      return OlderId != other.OlderId ? OlderId < other.OlderId : YoungerId < other.YoungerId;
    }
  };

  // Both lists are sorted: what was there and what was found become what is there and what has ended.
  void Compare() {
    _next.clear();
    auto found = _found.begin();
    for (const Pair& pair : _pairs) {
      for (; found != _found.end() && *found < pair; ++found) _next.push_back(*found);
      const C *older = pair.Older.Get(), *younger = pair.Younger.Get();
      if (!older || !younger) continue;
      const bool isTouched = older->_mark.IsTouched || younger->_mark.IsTouched;
      const bool restarts = older->_mark.Restarts || younger->_mark.Restarts;
      const bool isFound = found != _found.end() && !(pair < *found);
      if (isTouched && (restarts || !isFound)) {
        _ended.push_back(pair);  // if it was found, it begins anew
      } else {
        _next.push_back(pair);
        if (isFound) ++found;
      }
    }
    _next.insert(_next.end(), found, _found.end());
    std::swap(_pairs, _next);
  }

  void Tell(const Pair& pair, Report report) {
    Tell(pair.Older, pair.Younger, report);
    Tell(pair.Younger, pair.Older, report);
  }
  void Tell(const Ref<C>& hearer, const Ref<C>& other, Report report) {
    if (!hearer || !other || !hearer->OwnObject().IsActive()) return;
    ComponentTest& isListener = ComponentTest::For<Listener>();
    _hearers.clear();
    ObjectTree::ForEachComponent(hearer->OwnObject(), [&](Component& component) {
      if (void* listener = isListener.As(component)) _hearers.push_back({component, static_cast<Listener*>(listener)});
    });
    for (const Hearer& each : _hearers)
      if (each.Part && hearer && other) Guarded(each.Part, [&] { (each.Role->*report)(*other); });
  }

  struct Hearer {
    Ref<Component> Part;
    Listener* Role;
  };
  std::vector<Ref<C>> _touched;
  std::vector<Pair> _pairs, _ended;  // by age
  std::vector<Pair> _found, _next;   // kept, so that steps allocate nothing
  std::vector<Hearer> _hearers;
};
