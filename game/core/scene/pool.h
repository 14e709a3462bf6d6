#pragma once
// Pool: idle objects that wait to be used again. It makes a new one when none is idle, and never destroys any.
#include <functional>
#include <utility>
#include <vector>

#include "object/event.h"

template <class T>
class Pool {
 public:
  explicit Pool(std::function<Ref<T>()> factoryFunction) : _factoryFunction(std::move(factoryFunction)) {}

  Event<Ref<T>> ActionOnCreate, ActionOnGet, ActionOnRelease;

  int CountAll() const { return _countAll; }  // ever made
  int CountInactive() const { return int(_instances.size()); }
  int CountActive() const { return CountAll() - CountInactive(); }

  void Create() {
    const Ref<T> made = _factoryFunction ? _factoryFunction() : Ref<T>();
    _instances.push_back(made);
    ++_countAll;
    ActionOnCreate(made);
  }

  Ref<T> Get() {
    while (!_instances.empty() && !_instances.back()) _instances.pop_back();  // destroyed while they were idle
    if (_instances.empty()) Create();
    if (_instances.empty()) return {};
    const Ref<T> instance = _instances.back();
    _instances.pop_back();
    ActionOnGet(instance);
    return instance;
  }
  std::vector<Ref<T>> Get(int count) {
    std::vector<Ref<T>> all;
    for (int i = 0; i < count; ++i)
      if (const Ref<T> instance = Get()) all.push_back(instance);
    return all;
  }

  void Release(Ref<T> instance) {
    if (!instance) return;
    if (!_instances.empty() && _instances.back() == instance)
      throw InvalidOperationError("Attempted to release an object that is already released to Pool.");
    ActionOnRelease(instance);
    if (instance) _instances.push_back(instance);
  }
  void Release(const std::vector<Ref<T>>& instances) {
    for (const Ref<T>& instance : instances) Release(instance);
  }

  void Fill(int count) { Release(Get(count)); }  // at least so many are idle then
  void Clear() { _instances.clear(); }

 private:
  std::function<Ref<T>()> _factoryFunction;
  std::vector<Ref<T>> _instances;  // the last one goes first
  int _countAll = 0;
};
