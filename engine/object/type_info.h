#pragma once
// What the program knows about one of its own types, and the table of them all.
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "object/object.h"

class TypeInfo;

namespace detail {
struct TypeTraits;
struct TypeEntry;
struct TypeBuilder;
// Whether a thrown null pointer of this type is caught as a Base*: a test that needs no declared interfaces.
using Caught = bool (*)(void (*throwNull)());
}  // namespace detail

class TypeInfo {
 public:
  std::string_view FullName() const { return _fullName; }   // "Vantor.VIX.Lamp"
  std::string_view Name() const;                            // "Lamp"
  std::string_view Module() const { return _module; }       // "Vantor.VIX", unless the description names another
  std::string_view ModuleVersion() const { return _version; }
  int Index() const { return _index; }                      // 0, 1, 2...: for tables with a place for each type

  // Classes and interfaces; nothing to declare.
  template <class Base>
  bool Is() const {
    return IsCaught(typeid(Base), [](void (*throwNull)()) {
      try {
        throwNull();
      } catch (const Base*) {
        return true;
      } catch (...) {
      }
      return false;
    });
  }

  bool IsConcrete() const { return _make != nullptr; }      // whether Make can make one
  template <class Base>
  std::unique_ptr<Base> Make() const {
    return std::unique_ptr<Base>(static_cast<Base*>(MakeAs(typeid(Base), [](void (*throwIt)(void*), void* made) -> void* {
      try {
        throwIt(made);
      } catch (Base* base) {
        return base;
      } catch (...) {
      }
      return nullptr;
    })));
  }

  int Order() const { return _order; }                      // in each pass of the frame; 0 unless described

 private:
  friend struct detail::TypeBuilder;
  using AsBase = void* (*)(void (*throwIt)(void*), void* made);
  bool IsCaught(const std::type_info& base, detail::Caught caught) const;
  void* MakeAs(const std::type_info& base, AsBase asBase) const;

  std::string _fullName, _module, _version;
  int _index = 0, _order = 0;
  const std::type_info* _type = nullptr;
  void (*_throwNull)() = nullptr;
  void (*_throwIt)(void*) = nullptr;
  void* (*_make)() = nullptr;
  void (*_delete)(void*) = nullptr;
};

namespace Types {
// The most derived type. A class without description answers too, with its name in the code and no fields.
const TypeInfo& Of(const Object& object);
const TypeInfo& Of(const std::type_info& type);
template <class T>
const TypeInfo& Of();

// By full name, or by short name where only one type bears it.
const TypeInfo* Find(std::string_view name);

std::vector<const TypeInfo*> All();
// The concrete classes of a base or interface, sorted by full name.
template <class Base>
std::vector<const TypeInfo*> All() {
  std::vector<const TypeInfo*> found;
  for (const TypeInfo* type : All())
    if (type->IsConcrete() && type->Is<Base>()) found.push_back(type);
  return found;
}
}  // namespace Types
