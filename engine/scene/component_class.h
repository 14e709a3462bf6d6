#pragma once
// What the engine knows about each class of component: how to make one, and which callbacks it overrides.
#include <cstdint>
#include <limits>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "object/object.h"
#include "object/used_by_code.h"

class Component;
class TypeInfo;
enum class Callback : uint8_t {
  Wake,
  Enabled,
  Start,
  PhysicsStep,
  Update,
  LateUpdate,
  Disabled,
  Destroyed,
  ParentChanged,
  ChildrenChanged,
  FieldsAnimated
};
template <class T>
struct OverriddenCallbacks;  // defined beside Component

class ComponentClass {
 public:
  template <class T>
  static const ComponentClass& Of() {
    UsedByCode::Note<T>();
    static const ComponentClass& known =
        Register(typeid(T), OverriddenCallbacks<T>::Bits, [] { return std::unique_ptr<Component>(new T()); });
    return known;
  }
  static const ComponentClass& Of(const TypeInfo& type);  // by name, for data
  static const ComponentClass& Of(const Component& component);

  std::unique_ptr<Component> Make() const;
  const TypeInfo& Type() const { return *_type; }
  bool Overrides(Callback callback) const { return (_callbacks >> int(callback)) & 1; }
  int Order() const { return _order; }
  int Index() const { return _index; }

 private:
  using Maker = std::unique_ptr<Component> (*)();
  static const ComponentClass& Register(const std::type_info& type, uint32_t callbacks, Maker make);

  static std::vector<std::unique_ptr<ComponentClass>> s_all;
  const TypeInfo* _type = nullptr;
  Maker _make = nullptr;  // null: the type makes it
  int _order = 0;
  uint32_t _callbacks = 0;
  uint16_t _index = 0;
};

// Whether components are a T, class or interface. The first answer for each class of component is remembered.
class ComponentTest {
 public:
  template <class T>
  static ComponentTest& For() {
    static ComponentTest test([](Object& component) -> void* { return dynamic_cast<T*>(&component); });
    return test;
  }
  void* As(Component& component);  // the T, or null
  static const Object& AsObject(const Component& component);

 private:
  using DynamicCast = void* (*)(Object&);
  explicit ComponentTest(DynamicCast cast) : _cast(cast) {}
  int32_t FindOffset(Component& component) const;

  static constexpr int32_t Unknown = std::numeric_limits<int32_t>::min(), IsNone = Unknown + 1;
  DynamicCast _cast;
  std::vector<int32_t> _offsets;  // by class: from the component to its T
};
