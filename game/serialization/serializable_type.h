#pragma once
// A type's name as a record.
//
//   const SerializableType named(Types::Of<ObjectProxyData>());
//   const TypeInfo* type = named.Type();                               // null when files may not name it
#include <optional>
#include <string>

class TypeInfo;

class SerializableType {
 public:
  SerializableType() = default;
  explicit SerializableType(const TypeInfo& value);

  std::optional<std::string> AssemblyName;  // with version, culture and key
  std::optional<std::string> TypeName;

  const TypeInfo* Type() const;
  std::string ToString() const;                                                  // "TypeName, AssemblyName"
  friend bool operator==(const SerializableType& a, const SerializableType& b);  // whatever the letters' case
};

template <>
struct std::hash<SerializableType> {
  size_t operator()(const SerializableType& type) const;
};
