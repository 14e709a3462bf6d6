#pragma once
// JSON as text of a Value.
#include <string>
#include <string_view>

#include "object/value.h"

// Strict. Whole numbers are int64_t, all others double; members keep their order, a later duplicate wins.
// Throws FormatError with line and column; also when nested deeper than 128.
Value ParseJson(std::string_view text);

// Whole numbers without a point, all others with one (5 and 5.0), bytes as Base64, dates in ISO form.
// With an indentation, one member a line. What JSON has no word for (not a number, infinite) becomes null.
std::string WriteJson(const Value& value, int indent = 0);
