/*
 * Changes a colour's lightness as in the HSL model. Darkened and Lightened each pass WithLightness
 * a function that says how lightness moves, and it rebuilds the channels around the new value;
 * Inverted needs none of this and flips each channel.
 */
#include "game/ui/styles/color_tones.h"

#include <algorithm>

namespace {
// Moves its lightness, the mean of the strongest and the weakest channel.
Color WithLightness(Color color, float (*change)(float lightness, float amount), float amount) {
  const auto [low, high] = std::minmax({color.R, color.G, color.B});
  const float lightness = (high + low) / 2;
  const float chroma = high - low;
  const float room = 1 - std::abs(2 * lightness - 1);
  // Black and white leave no room for chroma, and dividing by it would fail.
  const float saturation = room > 0 ? chroma / room : 0;

  const float wanted = std::clamp(change(lightness, amount), 0.0f, 1.0f);
  // Darkening (0.8, 0.4, 0.4) by 0.5 takes lightness from 0.6 to 0.3. Saturation is 0.4 / 0.8 =
  // 0.5, the scale 0.5 * 0.6 / 0.4 = 0.75, and the result (0.45, 0.15, 0.15). A grey has no
  // chroma, so its channels all become the wanted lightness.
  const float scale = chroma > 0 ? saturation * (1 - std::abs(2 * wanted - 1)) / chroma : 0;
  const auto moved = [&](float channel) { return std::clamp(wanted + (channel - lightness) * scale, 0.0f, 1.0f); };
  return {moved(color.R), moved(color.G), moved(color.B), color.A};
}
}  // namespace

Color Darkened(Color color, float amount) {
  return WithLightness(
      color, [](float lightness, float by) { return lightness - lightness * by; }, amount);
}
Color Lightened(Color color, float amount) {
  return WithLightness(
      color, [](float lightness, float by) { return lightness + (1 - lightness) * by; }, amount);
}
Color Inverted(Color color) { return {1 - color.R, 1 - color.G, 1 - color.B, color.A}; }
