#pragma once
// A described field of a class or record.
#include <functional>
#include <string>

#include "object/field_kind.h"

class FieldInfo {
 public:
  std::string Name;
  const FieldKind* Kind = nullptr;

  // Calls `use` with the value's place in `object`, a whole object of the described type. A property, which has a
  // getter and a setter instead of a place, is read into a value of its own, and set again after the use.
  void Edit(void* object, const std::function<void(void* value)>& use) const;
  void Look(const void* object, const std::function<void(const void* value)>& use) const;

  bool IsProperty() const { return _get != nullptr; }
  bool IsOtherForm() const { return _isOtherForm; }  // says what other fields hold already
  // The value's place; null for a property.
  const void* Place(const void* object) const {
    return IsProperty() ? nullptr : static_cast<const char*>(object) + _offset;
  }

 private:
  friend class TypeInfo;
  friend class TypeTable;
  template <class T>
  friend class Description;
  std::function<void(const void* owner, void* value)> _get;
  std::function<void(void* owner, void* value)> _set;
  bool _isOtherForm = false;
  ptrdiff_t _offset = 0;  // of the value; for a property, of the base class that describes it
};
