#pragma once
// What may stand inside TYPE(...) { ... }.
#include <cstring>

#include "object/described.h"
#include "object/field_kinds.h"
#include "object/type_info.h"

template <class T>
class Description;
template <class T>
struct OverriddenCallbacks;  // in scene/component.h

// Takes a type down in the table when the program starts.
class TypeEntry {
 public:
  using Describe = void (*)(TypeInfo&);
  TypeEntry(const char* fullName, const TypeInfo::Traits& traits, Describe describe);
};

// The friend that DESCRIBED lets in.
template <class T>
struct TypeDescriber {
  static void Describe(Description<T>& type);
  static void Fill(TypeInfo& info);
  static TypeInfo::Traits Traits();
  static const TypeEntry Entry;
};

// "type" for a class or a record.
template <class T>
class Description {
 public:
  explicit Description(TypeInfo& info) : _info(info) {}

  // Everything described there belongs to this type too, and stands first.
  template <class B>
  void Base() {
    static_assert(std::is_base_of_v<B, T>);
    _info.AddBase(typeid(B), Distance<B>());
  }

  // More words about it may follow: see FieldNotes.
  template <class M, class C>
  requires(!std::is_function_v<M>) FieldInfo& Field(const char* name, M C::*field) {
    M T::*own = field;
    ptrdiff_t offset;  // which is all that a pointer to a field holds
    static_assert(sizeof own == sizeof offset);
    std::memcpy(&offset, &own, sizeof offset);
    return _info.AddField(name, KindOf<M>(), offset);
  }
  // A property: set after reading and copying, as any caller would.
  template <class Read, class C, class Written, class D>
  FieldInfo& Field(const char* name, Read (C::*get)() const, void (D::*set)(Written)) {
    using M = std::remove_cvref_t<Read>;
    FieldInfo& added = _info.AddField(name, KindOf<M>());
    added._get = [get](const void* owner, void* value) {
      *static_cast<M*>(value) = (static_cast<const T*>(owner)->*get)();
    };
    added._set = [set](void* owner, void* value) {
      (static_cast<T*>(owner)->*set)(std::move(*static_cast<M*>(value)));
    };
    return added;
  }
  // A field that may stand for the whole value: "Tags": ["Mug"] instead of "Tags": { "Names": ["Mug"] }.
  template <class M, class C>
  void ShortForm(const char* name, M C::*field) {
    Field(name, field);
    _info._shortForm = name;
  }
  // The same for another way to write what other fields hold; only data is read through it.
  template <class Read, class C, class Written, class D>
  void ShortForm(const char* name, Read (C::*get)() const, void (D::*set)(Written)) {
    Field(name, get, set);
    _info._fields.back()._isOtherForm = true;
    _info._shortForm = name;
  }

  template <class C, class... A>
  void Event(const char* name, ::Event<A...> C::*event) {
    Field(name, event);
  }

  // What it returns is dropped.
  template <class F, class C>
  requires std::is_function_v<F>
  void Method(const char* name, F C::*method) {
    F T::*own = method;
    AddMethod(name, own);
  }

  // When all fields of a value are filled, from data or by a copy.
  template <class C>
  void AfterLoad(void (C::*method)()) {
    _info._afterLoad.push_back({HookTo(method)});
  }
  // Before the fields of a value are copied.
  template <class C>
  void BeforeStore(void (C::*method)()) {
    _info._beforeStore.push_back({HookTo(method)});
  }
  // In the asset compiler only: fills what the data leaves out, and reports mistakes.
  template <class C>
  void Authoring(void (C::*method)(::Authoring&)) {
    _info._authoring.push_back(
        {[method](void* owner, ::Authoring* authoring) { (static_cast<T*>(owner)->*method)(*authoring); }});
  }

  void Order(int order) { _info._order = order; }
  void Module(const char* name, const char* version) {
    _info._module = name;
    _info._version = version;
  }

 private:
  // How far from the start of a T its part B lies.
  template <class B>
  static ptrdiff_t Distance() {
    constexpr uintptr_t anywhere = 1 << 16;
    return ptrdiff_t(reinterpret_cast<uintptr_t>(static_cast<B*>(reinterpret_cast<T*>(anywhere))) - anywhere);
  }

  template <class Method, class... A>
  void AddMethod(const char* name, Method method, std::type_identity<void(A...)>) {
    _info.AddMethod(name, detail::PassedKinds<A...>())._call = [method]<size_t... I>(std::index_sequence<I...>) {
      return [method](void* owner, const void* const* values) {
        (static_cast<T*>(owner)->*method)(detail::Unpass<A>(values[I])...);
      };
    }
    (std::index_sequence_for<A...>());
  }
  template <class R, class... A>
  void AddMethod(const char* name, R (T::*method)(A...)) {
    AddMethod(name, method, std::type_identity<void(A...)>());
  }
  template <class R, class... A>
  void AddMethod(const char* name, R (T::*method)(A...) const) {
    AddMethod(name, method, std::type_identity<void(A...)>());
  }

  template <class C>
  static TypeInfo::Hook HookTo(void (C::*method)()) {
    return [method](void* owner, ::Authoring*) { (static_cast<T*>(owner)->*method)(); };
  }

  TypeInfo& _info;
};

// "type" for an enumeration.
template <class T>
requires std::is_enum_v<T>
class Description<T> {
 public:
  explicit Description(TypeInfo& info) : _info(info) {}

  void Member(const char* name, T value) { _info.AddMember(name, int64_t(value)); }
  void Flags() { _info._hasFlags = true; }  // values are sums of members; data lists them
  void Module(const char* name, const char* version) {
    _info._module = name;
    _info._version = version;
  }

 private:
  TypeInfo& _info;
};

template <class T>
void TypeDescriber<T>::Fill(TypeInfo& info) {
  Description<T> description(info);
  Describe(description);
}

template <class T>
TypeInfo::Traits TypeDescriber<T>::Traits() {
  TypeInfo::Traits traits;
  traits.Type = &typeid(T);
  traits.Kind = &KindOf<T>();
  if constexpr (std::is_class_v<T>) {
    traits.ThrowNull = [] { throw static_cast<T*>(nullptr); };
    traits.Throw = [](void* object) { throw static_cast<T*>(object); };
    if constexpr (std::is_base_of_v<Object, T>) {
      traits.AsObject = [](void* object) -> Object* { return static_cast<T*>(object); };
    }
    if constexpr (requires { OverriddenCallbacks<T>::Bits; }) traits.Callbacks = OverriddenCallbacks<T>::Bits;
    if constexpr (!std::is_abstract_v<T> && requires { new T(); }) {
      traits.Make = []() -> void* { return new T(); };
    }
  }
  return traits;
}

namespace Types {
namespace detail {
const TypeInfo& Known(const TypeInfo::Traits& traits);
}

// Also for a class without description: from then on the program can make one by name.
template <class T>
const TypeInfo& Of() {
  static const TypeInfo& info = detail::Known(TypeDescriber<T>::Traits());
  return info;
}

// "Linear" for Ease::Linear; empty for a value without a member.
template <class E>
requires std::is_enum_v<E> std::string_view NameOf(E value) { return Of<E>().MemberName(int64_t(value)); }
template <class E>
requires std::is_enum_v<E> std::optional<E> Named(std::string_view name) {
  const auto value = Of<E>().FindMember(name);
  return value ? std::optional(E(*value)) : std::nullopt;
}
}  // namespace Types
