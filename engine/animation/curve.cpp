/*
 * Describes curves to the loader and evaluates them as cubic Hermite pieces between neighbouring
 * keys.
 */
#include "animation/curve.h"

#include <algorithm>

#include "object/type.h"

TYPE(CurveKey, "Vantor.Engine.CurveKey") {
  type.Field("Time", &CurveKey::Time);
  type.Field("Value", &CurveKey::Value);
  type.Field("In", &CurveKey::In);
  type.Field("Out", &CurveKey::Out);
}
TYPE(Curve, "Vantor.Engine.Curve") { type.Field("Keys", &Curve::Keys); }

// Keys must ascend in time; outside them the end values hold. Out and In are slopes per unit of
// time, hence the factor span. Between values 0 and 4 with flat slopes, halfway gives 0.25 * 2 * 4
// = 2.
float Curve::At(float time) const {
  if (Keys.empty()) return 0;
  const auto next =
      std::upper_bound(Keys.begin(), Keys.end(), time, [](float t, const CurveKey& key) { return t < key.Time; });
  if (next == Keys.begin()) return Keys.front().Value;
  const CurveKey& from = next[-1];
  if (next == Keys.end()) return from.Value;
  const float span = next->Time - from.Time, u = (time - from.Time) / span, left = 1 - u;
  return left * left * ((1 + 2 * u) * from.Value + u * span * from.Out) +
         u * u * ((3 - 2 * u) * next->Value - left * span * next->In);
}
