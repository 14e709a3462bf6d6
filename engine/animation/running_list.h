#pragma once
#include <vector>

#include "object/guard.h"

// Components of one kind that are switched on, in that order. Members may come and go while it is walked: new ones wait
// for the next walk.
template <class T>
class RunningList {
 public:
  void Add(T& member) { _members.push_back(member); }
  void Remove(T& member) {
    for (Ref<T>& known : _members)
      if (known.Get() == &member) known = nullptr;
  }
  void Clear() { _members.clear(); }

  // An error in one is logged, and the others go on.
  template <class F>
  void ForEach(F&& call) {
    const bool isOutermost = !std::exchange(_isWalked, true);
    const size_t count = _members.size();
    for (size_t i = 0; i < count && i < _members.size(); ++i)
      if (T* member = _members[i].Get()) Guarded(_members[i], [&] { call(*member); });
    if (!isOutermost) return;
    _isWalked = false;
    std::erase_if(_members, [](const Ref<T>& member) { return !member; });
  }

  auto begin() const { return _members.begin(); }
  auto end() const { return _members.end(); }

 private:
  std::vector<Ref<T>> _members;
  bool _isWalked = false;
};
