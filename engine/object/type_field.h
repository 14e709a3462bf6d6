#pragma once
// A described field of a class or record.
#include <functional>
#include <string>
#include <typeinfo>
#include <vector>

#include "object/field_kind.h"

// What a description says besides a field's name and place:
//
//   type.Field("Delay", &Bell::_delay).NonNegative().DisplayName("Seconds until it rings");
//
// The asset compiler refuses data that breaks a limit. The rest is for tools that show fields.
struct FieldNotes {
  bool IsNonNegative = false;                         // nor has it negative numbers inside
  const std::type_info* Enumeration = nullptr;        // whose members data lists for a whole number, or names in a text
  std::vector<const std::type_info*> ExceptionTypes;  // that an owned object may not have
  std::string DisplayName;
  bool IsHidden = false, IsReadOnly = false;
  std::string ConditionalFieldName;  // shown while that field holds, or, inverted, while it does not
  bool IsInverted = false;
};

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

  FieldNotes Notes;
  FieldInfo& NonNegative() { return Notes.IsNonNegative = true, *this; }
  template <class E>
  FieldInfo& Bitmask() {
    return Notes.Enumeration = &typeid(E), *this;
  }
  template <class E>
  FieldInfo& NamedValue() {
    return Notes.Enumeration = &typeid(E), *this;
  }
  template <class... Types>
  FieldInfo& Except() {
    return Notes.ExceptionTypes = {&typeid(Types)...}, *this;
  }
  FieldInfo& DisplayName(std::string name) { return Notes.DisplayName = std::move(name), *this; }
  FieldInfo& HideInInspector() { return Notes.IsHidden = true, *this; }
  FieldInfo& ReadOnly() { return Notes.IsReadOnly = true, *this; }
  FieldInfo& ConditionalShow(std::string field) { return Notes.ConditionalFieldName = std::move(field), *this; }
  FieldInfo& ConditionalHide(std::string field) { return Notes.IsInverted = true, ConditionalShow(std::move(field)); }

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
