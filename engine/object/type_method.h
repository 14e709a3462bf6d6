#pragma once
// Methods that data may call by name.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "object/field_kind.h"
#include "object/object.h"

class Value;

class MethodInfo {
 public:
  std::string Name;
  std::vector<const FieldKind*> Parameters;

  // `object` is a whole object of the described type; `values` point to values of exactly the parameters' types.
  void Invoke(void* object, const void* const* values) const { _call(static_cast<char*>(object) + _offset, values); }

  // Whether an event's arguments can be passed on: as many, and each of the same type, a number for a number, or a
  // reference to a class that fits.
  bool Takes(const std::vector<const FieldKind*>& arguments) const;

 private:
  friend class TypeTable;
  template <class T>
  friend class Description;
  std::function<void(void* owner, const void* const* values)> _call;
  ptrdiff_t _offset = 0;  // of the base class that describes it
};

// A call that data has wired to an event.
struct WiredCall {
  Ref<Object> Target;
  const MethodInfo* Method = nullptr;
  std::shared_ptr<void> Constant;  // passed instead of the event's arguments

  // Passes the arguments on if the method takes them, else drops them.
  void Run(const std::vector<const FieldKind*>& kinds, const void* const* values) const;
  // The same call inside the copy of a tree.
  WiredCall Renewed(FieldCopy& copy) const;
};

// Calls a described method by name. False if the object has none of that name.
bool CallMethod(Object& object, std::string_view method, const Value& argument);
