#pragma once
// Numbers brought to the nearest one that will do.
#include <span>

float ToNearestMultiple(float value, float factor);  // halves go away from zero
// On a logarithmic scale: 48 is nearer to 64 than to 32. The value is above 0, the base above 1.
float ToNearestPower(float value, float base);
float ToNearestValue(float value, std::span<const float> values);  // the first of equally near ones; itself for none
