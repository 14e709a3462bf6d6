#pragma once
#include "data/value.h"

// Whether two contents are the same. The order of keys does not count, nor does ":hash" at any depth.
bool IsEqualByValue(const Value& a, const Value& b);
bool IsEqualByValue(const ValueMap& a, const ValueMap& b);
