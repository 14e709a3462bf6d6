#pragma once
// CompositeObject: stands on the root of a prop and knows its parts, so that others need not search its branches.
//
//   if (const auto shade = lamp->GetCachedComponent<LampShade>()) shade->Light();
//   for (const Ref<IAnchor>& anchor : shelf->GetCachedComponents<IAnchor>()) ...
//
// Parts are found by class or interface, in listed order. Data that lists none gets all components of the object and of
// everything below it, up to the next composite.
#include <initializer_list>
#include <vector>

#include "scene/component.h"

class Authoring;
class CompositeObject;

// A part that wants to know its prop. It is told before the first look-up, which may come before it wakes.
class ICompositeElement {
 public:
  virtual ~ICompositeElement() = default;
  virtual void SetComposite(CompositeObject& composite) = 0;
};

class CompositeObject : public Component {
  DESCRIBED;

 public:
  using Exceptions = std::initializer_list<Ref<const Object>>;  // parts to skip

  void AddComponent(Component& part);
  void RemoveComponent(const Component& part);

  bool HasWoken() const { return _hasWoken; }

  // The first one; empty if there is none. Allocates nothing.
  template <class T>
  Ref<T> GetCachedComponent(Exceptions exceptions = {}) {
    for (size_t i = 0; i < Parts().size(); ++i)
      if (const Ref<T> part = PartAs<T>(i, exceptions)) return part;
    return {};
  }
  template <class T>
  std::vector<Ref<T>> GetCachedComponents(Exceptions exceptions = {}) {
    std::vector<Ref<T>> parts;
    ForEachCachedComponent<T>([&](Ref<T> part) { parts.push_back(part); }, exceptions);
    return parts;
  }
  // The visitor may add and remove parts.
  template <class T, class F>
  void ForEachCachedComponent(F visit, Exceptions exceptions = {}) {
    for (size_t i = 0; i < Parts().size(); ++i)
      if (const Ref<T> part = PartAs<T>(i, exceptions)) visit(part);
  }

 protected:
  void OnWake() override {
    Parts();
    _hasWoken = true;
  }
  void OnDestroyed() override;  // also ends the parts that can be disposed

 private:
  const std::vector<Ref<Component>>& Parts() {
    if (!_isSetUp) SetUp();
    return _components;
  }
  void SetUp();
  template <class T>
  Ref<T> PartAs(size_t index, Exceptions exceptions) const {
    Component* part = _components[index].Get();
    void* wanted = part ? ComponentTest::For<T>().As(*part) : nullptr;
    if (!wanted) return {};
    for (const Ref<const Object>& exception : exceptions)
      if (exception == _components[index]) return {};
    return Ref<T>(static_cast<T*>(wanted), *part);
  }
  void Author(Authoring& authoring);

  std::vector<Ref<Component>> _components;
  bool _isSetUp = false, _hasWoken = false;
};
