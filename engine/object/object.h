#pragma once
// Object: anything that can be referred to after it has died.
//
//   Ref<Lamp> lamp = room->Find("Lamp")->GetComponent<Lamp>();
//   if (lamp) lamp->Toggle();                  // false once the lamp is destroyed, everywhere
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <typeinfo>

#include "object/error.h"

class Object {
 public:
  Object();
  Object(const Object&) : Object() {}  // a copy is somebody else
  Object& operator=(const Object&) { return *this; }
  virtual ~Object();

  // Positive and never used twice in a run; the key for maps, because a Ref forgets whom it meant.
  int32_t InstanceId() const { return _id; }

 protected:
  // Empties all references now, before the memory goes.
  void Retire();
  bool IsRetired() const;

 private:
  template <class>
  friend class Ref;
  uint32_t _slot;
  int32_t _id;
};

namespace detail {
extern constinit int32_t* s_lives;  // slot -> id of the object living there; slot 0 is nobody's
[[noreturn]] void ThrowMissing(const std::type_info& type);
}  // namespace detail

// Points at an Object (or at an interface that an Object implements), never owns it, and is empty once it is gone.
// 16 bytes. Copying is legal on any thread; testing and using belong to the main thread.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) {
    if (target) Point(target);
  }
  Ref(T& target) { Point(&target); }
  template <class U>
  requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& derived) : Ref(derived.Get()) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const std::unique_ptr<U>& owner) : Ref(owner.get()) {}
  Ref(T* part, const Object& whole) : _target(part), _slot(whole._slot), _id(whole._id) {}  // for who knows both

  explicit operator bool() const { return IsAlive(); }
  T* Get() const { return IsAlive() ? _target : nullptr; }
  T* operator->() const {
    if (!IsAlive()) [[unlikely]]
      detail::ThrowMissing(typeid(T));
    return _target;
  }
  T& operator*() const { return *operator->(); }

  // The same object as a U; empty when it is none.
  template <class U>
  Ref<U> As() const {
    if constexpr (std::is_convertible_v<T*, U*>) {
      return Ref<U>(Get());
    } else {
      T* target = Get();
      return target ? Ref<U>(dynamic_cast<U*>(target)) : Ref<U>();
    }
  }

  int32_t InstanceId() const { return IsAlive() ? _id : 0; }  // 0: empty

  // Two empty ones are equal.
  friend bool operator==(const Ref& a, const Ref& b) { return a.InstanceId() == b.InstanceId(); }
  template <class U>
  requires(!std::is_same_v<U, T>) friend bool operator==(const Ref& a, const Ref<U>& b) {
    return a.InstanceId() == b.InstanceId();
  }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  bool IsAlive() const { return detail::s_lives[_slot] == _id; }
  void Point(T* target) {
    const Object* object;
    if constexpr (std::is_convertible_v<T*, const Object*>) {
      object = target;
    } else {
      object = dynamic_cast<const Object*>(target);
      if (!object) return;
    }
    _target = target;
    _slot = object->_slot;
    _id = object->_id;
  }

  T* _target = nullptr;
  uint32_t _slot = 0;
  int32_t _id = -1;
};
