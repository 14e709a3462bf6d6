#pragma once
// Field values as data of no particular type: for printing, comparing and calls by name.
#include <functional>

#include "object/value.h"

class FieldKind;
class Object;

// Records become maps, references what `name` answers for their target (none for an empty one).
Value ToValue(const FieldKind& kind, const void* value, const std::function<Value(const Object&)>& name);

// A switch, number, text or member of an enumeration. None leaves the value as it is; false if it does not fit.
bool FromValue(const FieldKind& kind, void* value, const Value& data);
