#include "game/serialization/serializable_type.h"

#include "data/text.h"
#include "game/serialization/type_names.h"
#include "object/type_info.h"

SerializableType::SerializableType(const TypeInfo& value)
    : AssemblyName(TypeNames::Assembly(value)), TypeName(value.FullName()) {}

const TypeInfo* SerializableType::Type() const { return TypeNames::Find(ToString()); }

std::string SerializableType::ToString() const { return TypeName.value_or("") + ", " + AssemblyName.value_or(""); }

bool operator==(const SerializableType& a, const SerializableType& b) {
  const auto same = [](const std::optional<std::string>& x, const std::optional<std::string>& y) {
    return x.has_value() == y.has_value() && (!x || Compare(*x, *y, TextOrder::IgnoreCase) == 0);
  };
  return same(a.AssemblyName, b.AssemblyName) && same(a.TypeName, b.TypeName);
}

size_t std::hash<SerializableType>::operator()(const SerializableType& type) const {
  const auto hashOf = [](const std::optional<std::string>& name) {
    return name ? uint32_t(std::hash<std::string>()(Upper(*name))) : 0;  // as equality sees it
  };
  return (17 * 23 + hashOf(type.AssemblyName)) * 23 + hashOf(type.TypeName);
}
