#pragma once
// For tests: gives a described field the value that data would.
//
//   SetField(toggle, "AnimationDuration", 0.2f);       // of exactly the field's type
#include "object/type.h"

template <class T, class V>
void SetField(T& object, const char* name, V value) {
  Types::Of<T>().FindField(name)->Edit(&object, [&](void* place) { *static_cast<V*>(place) = value; });
}
