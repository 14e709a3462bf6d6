#include "render/gradient.h"

#include <algorithm>

#include "object/type.h"

TYPE(ColorKey, "Vantor.Engine.ColorKey") {
  type.Field("Time", &ColorKey::Time);
  type.Field("Tint", &ColorKey::Tint);
}
TYPE(RampKey, "Vantor.Engine.RampKey") {
  type.Field("Time", &RampKey::Time);
  type.Field("Value", &RampKey::Value);
}
TYPE(Gradient, "Vantor.Engine.Gradient") {
  type.Field("Colors", &Gradient::Colors);
  type.Field("Alphas", &Gradient::Alphas);
}

// The keys around a time, and how far it is from the first to the second.
template <class Key>
static std::pair<const Key*, const Key*> Around(const std::vector<Key>& keys, float time, float& part) {
  auto after = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.Time > time; });
  part = 0;
  if (after == keys.begin()) return {&keys.front(), &keys.front()};
  if (after == keys.end()) return {&keys.back(), &keys.back()};
  const Key& before = *(after - 1);
  part = (time - before.Time) / (after->Time - before.Time);
  return {&before, &*after};
}

float RampAt(const std::vector<RampKey>& keys, float time, float otherwise) {
  if (keys.empty()) return otherwise;
  float part;
  auto [a, b] = Around(keys, time, part);
  return a->Value + (b->Value - a->Value) * part;
}

Color Gradient::At(float time) const {
  Color color;
  if (!Colors.empty()) {
    float part;
    auto [a, b] = Around(Colors, time, part);
    color = Mix(a->Tint, b->Tint, part);
  }
  color.A = RampAt(Alphas, time);
  return color;
}
