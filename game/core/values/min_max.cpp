/*
 * Describes the float and int ranges to the type system: both ends as fields, and a short form of
 * two numbers, minimum first.
 */
#include "game/core/values/min_max.h"

#include "object/type.h"

TYPE(MinMaxFloat, "Vantor.Types.MinMaxFloat") {
  type.Field("Min", &MinMaxFloat::Min);
  type.Field("Max", &MinMaxFloat::Max);
  type.ShortForm("Bounds", &MinMaxFloat::Bounds, &MinMaxFloat::SetBounds);
}
TYPE(MinMaxInt, "Vantor.Types.MinMaxInt") {
  type.Field("Min", &MinMaxInt::Min);
  type.Field("Max", &MinMaxInt::Max);
  type.ShortForm("Bounds", &MinMaxInt::Bounds, &MinMaxInt::SetBounds);
}
