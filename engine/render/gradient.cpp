#include "render/gradient.h"

#include <algorithm>

template <class Key, class Blend>
static auto Between(const std::vector<Key>& keys, float time, Blend blend) {
  auto after = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.first > time; });
  if (after == keys.begin()) return after->second;
  auto before = after - 1;
  if (after == keys.end()) return before->second;
  return blend(before->second, after->second, (time - before->first) / (after->first - before->first));
}

Color Gradient::At(float time) const {
  Color color = Colors.empty() ? Color{} : Between(Colors, time, [](Color a, Color b, float t) { return Mix(a, b, t); });
  color.A = Alphas.empty() ? 1 : Between(Alphas, time, [](float a, float b, float t) { return a + (b - a) * t; });
  return color;
}
