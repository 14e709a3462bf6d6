#pragma once
// Which types the program has, in the order of their full names. Only described ones are sure to be among them.
//
//   for (const TypeInfo* kind : GetSubclassTypes<Item>(false)) ...
#include <vector>

#include "data/version.h"
#include "object/type_info.h"

template <class Predicate>
std::vector<const TypeInfo*> GetTypes(Predicate predicate) {
  std::vector<const TypeInfo*> types = Types::All();
  std::erase_if(types, [&](const TypeInfo* type) { return !predicate(*type); });
  return types;
}

// T itself, and all that derive from it or implement it.
template <class T>
std::vector<const TypeInfo*> GetDerivedTypes() {
  return GetTypes([](const TypeInfo& type) { return type.Is<T>(); });
}

// Without T itself. Abstract are those that can't be made by name.
template <class T>
std::vector<const TypeInfo*> GetSubclassTypes(bool includeAbstract = true) {
  const TypeInfo& base = Types::Of(typeid(T));
  return GetTypes(
      [&](const TypeInfo& type) { return &type != &base && type.Is<T>() && (includeAbstract || type.IsConcrete()); });
}

// That of its module, as type names in files have it.
inline Version GetAssemblyVersion(const TypeInfo& type) {
  return Version::Parse(type.ModuleVersion()).value_or(Version{{0, 0, 0, 0}});
}
