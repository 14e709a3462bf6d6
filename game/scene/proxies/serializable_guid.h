#pragma once
// What names a placed object in saved files: a GUID, and beside it a hash that files keep.
//
//   const SerializableGuid id = SerializableGuid::NewGuid();
//   if (data.ID && !SerializableGuid::IsNullOrEmpty(data.ID)) ...
#include <cstdint>
#include <optional>
#include <string>

#include "object/guid.h"

class SerializableGuid {
 public:
  SerializableGuid() = default;  // empty: all zero
  explicit SerializableGuid(const Guid& value) : _guid(value), _hashCode(int32_t(value.Hash32())) {}
  // Any form that a GUID has. None is a NullArgumentError, another text a FormatError.
  explicit SerializableGuid(const std::optional<std::string>& value);

  static SerializableGuid NewGuid() { return SerializableGuid(Guid::Make()); }
  static std::optional<SerializableGuid> TryParse(std::string_view text);
  static bool IsNullOrEmpty(const std::optional<SerializableGuid>& value) { return !value || !value->_guid; }

  std::string Value() const { return _guid.Text(); }  // "01234567-89ab-cdef-0123-456789abcdef"
  void SetValue(const std::optional<std::string>& value) { *this = SerializableGuid(value); }
  const Guid& Id() const { return _guid; }

  // That of the GUID, unless a file said otherwise; it is written back as it was read.
  int32_t HashCode() const { return _hashCode; }
  void SetHashCode(int32_t hashCode) { _hashCode = hashCode; }

  // By the whole GUID: two can have one hash.
  friend bool operator==(const SerializableGuid& a, const SerializableGuid& b) { return a._guid == b._guid; }
  friend bool operator<(const SerializableGuid& a, const SerializableGuid& b) { return a.Value() < b.Value(); }

 private:
  Guid _guid;
  int32_t _hashCode = 0;
};

template <>
struct std::hash<SerializableGuid> {
  size_t operator()(const SerializableGuid& id) const { return std::hash<Guid>()(id.Id()); }
};
