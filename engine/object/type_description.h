#pragma once
// What may stand inside TYPE(...) { ... }.
#include <cstring>
#include <type_traits>

#include "object/event.h"
#include "object/type_info.h"

template <class T>
class Description;

// The friend that DESCRIBED lets in.
template <class T>
struct TypeDescriber {
  static void Describe(Description<T>& type);
  static const detail::TypeEntry Entry;
};

namespace detail {

struct TypeTraits {
  const std::type_info* Type;
  void (*ThrowNull)();
  void (*ThrowIt)(void*);
  void* (*Make)();
  void (*Delete)(void*);
  void (*Describe)(TypeBuilder&);
};

struct TypeEntry {
  TypeEntry(const char* fullName, const TypeTraits& traits);
};

struct TypeBuilder {
  TypeInfo& Info;
  void Module(const char* name, const char* version);
  void Order(int order) { Info._order = order; }
  static TypeInfo& Register(std::string fullName, const TypeTraits& traits);
};

template <class T, class Describer>
TypeTraits TraitsOf() {
  TypeTraits traits{};
  traits.Type = &typeid(T);
  if constexpr (std::is_class_v<T>) {
    traits.ThrowNull = [] { throw static_cast<T*>(nullptr); };
    traits.ThrowIt = [](void* made) { throw static_cast<T*>(made); };
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
      traits.Make = []() -> void* { return new T(); };
      traits.Delete = [](void* made) { delete static_cast<T*>(made); };
    }
  }
  if constexpr (!std::is_void_v<Describer>) {
    traits.Describe = [](TypeBuilder& builder) {
      Description<T> description(builder);
      Describer::Describe(description);
    };
  }
  return traits;
}

}  // namespace detail

// "type" for a class or a record.
template <class T>
class Description {
 public:
  explicit Description(detail::TypeBuilder& builder) : _builder(builder) {}

  // Everything described there belongs to this type too, and stands first.
  template <class B>
  void Base() {
    static_assert(std::is_base_of_v<B, T>);
  }

  template <class M, class C>
    requires(!std::is_function_v<M>)
  void Field(const char* name, M C::*field) {
    static_assert(std::is_base_of_v<C, T>);
    (void)name, (void)field;
  }
  // A property: set after reading and when copied, as any caller would.
  template <class M, class C, class S, class D>
  void Field(const char* name, M (C::*get)() const, void (D::*set)(S)) {
    (void)name, (void)get, (void)set;
  }
  // A field that may stand for the whole value: "Tags": ["Mug"] instead of "Tags": { "Names": ["Mug"] }.
  template <class M, class C>
  void ShortForm(const char* name, M C::*field) {
    Field(name, field);
  }

  template <class C, class... A>
  void Event(const char* name, ::Event<A...> C::*event) {
    (void)name, (void)event;
  }
  // Of no argument or one; what it returns is dropped.
  template <class F, class C>
    requires std::is_function_v<F>
  void Method(const char* name, F C::*method) {
    (void)name, (void)method;
  }

  // Called when the fields of a value were filled, from data or by a copy.
  template <class C>
  void AfterLoad(void (C::*method)()) {
    (void)method;
  }
  // Called on a live value before its fields are copied.
  template <class C>
  void BeforeStore(void (C::*method)()) {
    (void)method;
  }
  // Called in the asset compiler only: fills what the data leaves out, and reports mistakes.
  template <class C, class A>
  void Authoring(void (C::*method)(A&)) {
    (void)method;
  }

  void Order(int order) { _builder.Order(order); }
  void Module(const char* name, const char* version) { _builder.Module(name, version); }

 private:
  detail::TypeBuilder& _builder;
};

// "type" for an enumeration.
template <class T>
  requires std::is_enum_v<T>
class Description<T> {
 public:
  explicit Description(detail::TypeBuilder& builder) : _builder(builder) {}

  void Member(const char* name, T value) { (void)name, (void)value; }
  void Flags() {}  // values are sums of members: a list in data
  void Module(const char* name, const char* version) { _builder.Module(name, version); }

 private:
  detail::TypeBuilder& _builder;
};

template <class T>
const TypeInfo& Types::Of() {
  static const TypeInfo& info = Of(typeid(T));
  return info;
}
