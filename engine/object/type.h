#pragma once
// Types describe themselves once, beside their code. Templates, settings, event wiring, type names in saved files and
// error texts all come from this one description.
//
//   class Lamp : public Component { DESCRIBED; ... };       // opens the class to its description
//
//   TYPE(Lamp, "Vantor.VIX.Lamp") {                         // in the .cpp file, outside of all functions
//     type.Base<Component>();
//     type.Field("Brightness", &Lamp::_brightness);         // absent in data: keeps the constructor's value
//     type.Event("Switched", &Lamp::Switched);              // data may wire calls to it
//     type.Method("Toggle", &Lamp::Toggle);                 // data may call it
//   }
//
//   TYPE(Ease, "Vantor.Ease") { type.Member("Linear", Ease::Linear); ... }     // an enumeration
//
// The same serves classes, plain records and enumerations. What a field's type refers to must be a complete class
// there.
#include "object/described.h"
#include "object/type_description.h"
#include "object/type_info.h"

#define TYPE(T, fullName)                                                            \
  template <>                                                                        \
  void TypeDescriber<T>::Describe(Description<T>& type);                             \
  template <>                                                                        \
  const TypeEntry TypeDescriber<T>::Entry{fullName, Traits(), &TypeDescriber::Fill}; \
  template <>                                                                        \
  void TypeDescriber<T>::Describe([[maybe_unused]] Description<T>& type)
