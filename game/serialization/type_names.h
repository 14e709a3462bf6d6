#pragma once
// Types as saved files name them.
//
//   TypeNames::Long(type)      "Vantor.Proxies.ObjectProxyData, Vantor.Proxies, Version=1.0.0.0, Culture=neutral, ..."
//   TypeNames::Short(type)     "Vantor.Proxies.ObjectProxyData, Vantor.Proxies"
//   TypeNames::Find(text)      reads both
//
// A name only ever selects a type that was taken down with SavedTypes: records do that by themselves, other classes
// that files name beside their code:
//
//   static const SavedTypes s_saved{&typeid(ClothingDesignerItem)};
#include <initializer_list>
#include <string>
#include <string_view>
#include <typeinfo>

class TypeInfo;

struct SavedTypes {
  SavedTypes(std::initializer_list<const std::type_info*> types);
};

namespace TypeNames {
std::string Assembly(const TypeInfo& type);  // "Vantor.Proxies, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null"
std::string Long(const TypeInfo& type);
std::string Short(const TypeInfo& type);
const TypeInfo* Find(std::string_view name);  // null: no such type in files
}  // namespace TypeNames
