#include "game/core/values/colors.h"

#include <array>
#include <charconv>
#include <cmath>
#include <vector>

#include "data/text.h"
#include "object/log.h"

namespace {
float Unit(float value) { return std::clamp(value, 0.0f, 1.0f); }

float InTurn(float degrees) { return std::clamp(degrees - std::floor(degrees / 360) * 360, 0.0f, 360.0f); }

float Channel(float low, float high, float hue) {
  hue = InTurn(hue);
  if (hue < 60) return (high - low) * hue / 60 + low;
  if (hue < 180) return high;
  if (hue < 240) return (high - low) * (240 - hue) / 60 + low;
  return low;
}

Color WithLightness(const HSLColor& color, float lightness) {
  return HSLColor(color.H(), color.S(), lightness, color.A());
}
Color WithSaturation(const HSLColor& color, float saturation) {
  return HSLColor(color.H(), saturation, color.L(), color.A());
}
}  // namespace

Color32 ToColor32(const Color& color) {
  const auto byte = [](float value) { return uint8_t(std::nearbyint(Unit(value) * 255)); };
  return {byte(color.R), byte(color.G), byte(color.B), byte(color.A)};
}
Color ToColor(Color32 color) {
  return {float(color.R) / 255, float(color.G) / 255, float(color.B) / 255, float(color.A) / 255};
}

HSLColor::HSLColor(float hue, float saturation, float lightness, float alpha)
    : _h(std::clamp(hue, 0.0f, 360.0f)), _s(Unit(saturation)), _l(Unit(lightness)), _a(Unit(alpha)) {}

HSLColor::HSLColor(const Color& color) : HSLColor(0, 0, 0, color.A) {
  const auto [r, g, b, a] = color;
  const float low = std::min({r, g, b}), high = std::max({r, g, b}), range = high - low;
  const float lightness = (low + high) * 0.5f;
  _l = Unit(lightness);
  if (range == 0) return;
  _s = Unit(range / (lightness <= 0.5f ? low + high : 2 - (low + high)));
  const float sector = r == high ? (g - b) / range : g == high ? (b - r) / range + 2 : (r - g) / range + 4;
  _h = InTurn(sector * 60);
}

HSLColor::operator Color() const {
  if (_s == 0) return {_l, _l, _l, _a};
  const float high = _l <= 0.5f ? _l * (1 + _s) : _l + _s - _l * _s;
  const float low = 2 * _l - high;
  return {Channel(low, high, _h + 120), Channel(low, high, _h), Channel(low, high, _h - 120), _a};
}

Color Lighten(const Color& color, float amount) {
  const HSLColor hsl(color);
  return WithLightness(hsl, hsl.L() + (1 - hsl.L()) * amount);
}
Color Darken(const Color& color, float amount) {
  const HSLColor hsl(color);
  return WithLightness(hsl, hsl.L() - hsl.L() * amount);
}
Color Saturate(const Color& color, float amount) {
  const HSLColor hsl(color);
  return WithSaturation(hsl, hsl.S() + (1 - hsl.S()) * amount);
}
Color Desaturate(const Color& color, float amount) {
  const HSLColor hsl(color);
  return WithSaturation(hsl, hsl.S() - hsl.S() * amount);
}
Color32 Lighten(Color32 color, float amount) { return ToColor32(Lighten(ToColor(color), amount)); }
Color32 Darken(Color32 color, float amount) { return ToColor32(Darken(ToColor(color), amount)); }

Color ToLuminosity(const Color& color) {
  const float grey = 0.21f * color.R + 0.71f * color.G + 0.07f * color.B;
  return {grey, grey, grey, color.A};
}

Color Invert(const Color& color, bool includeAlpha) {
  return {1 - color.R, 1 - color.G, 1 - color.B, includeAlpha ? 1 - color.A : color.A};
}
Color32 Invert(Color32 color, bool includeAlpha) {
  const auto inverted = [](uint8_t byte) { return uint8_t(255 - byte); };
  return {inverted(color.R), inverted(color.G), inverted(color.B), includeAlpha ? inverted(color.A) : color.A};
}
Color Premultiply(const Color& color) { return {color.R * color.A, color.G * color.A, color.B * color.A, color.A}; }

HSLColor Average(const HSLColor& from, const HSLColor& to, float t) {
  float first = from.H(), second = to.H();
  if (second - first > 180) first += 360;
  if (first - second > 180) second += 360;
  return {std::fmod(std::lerp(first, second, t), 360.0f), std::lerp(from.S(), to.S(), t),
          std::lerp(from.L(), to.L(), t), std::lerp(from.A(), to.A(), t)};
}

HSLColor Average(std::span<const HSLColor> colors) {
  if (colors.empty()) return Color();
  Vec2 direction;
  Vec3 rest;
  for (const HSLColor& color : colors) {
    const float angle = glm::radians(color.H());
    direction += Vec2(std::cos(angle), std::sin(angle));
    rest += Vec3(color.S(), color.L(), color.A());
  }
  rest /= float(colors.size());
  return {InTurn(glm::degrees(std::atan2(direction.y, direction.x))), rest.x, rest.y, rest.z};
}

Color AverageColor(std::span<const Color> colors) {
  return Average(std::vector<HSLColor>(colors.begin(), colors.end()));
}

Color ParseColor(std::string_view text) {
  std::array<float, 4> parts;
  size_t count = 0;
  const size_t open = text.find('(');
  for (size_t start = open + 1; open != text.npos && start < text.size();) {
    const size_t end = std::min(text.find(',', start), text.size() - 1);
    const auto number = ParseNumber(text.substr(start, end - start), NumberStyle::Any);
    if (!number || count == parts.size()) {
      count = 0;
      break;
    }
    parts[count++] = float(*number);
    start = end + 1;
  }
  if (count == parts.size()) return {parts[0], parts[1], parts[2], parts[3]};
  Log::Warning("Invalid color from parsing: " + std::string(text) + " returning white instead.");
  return {};
}

Color ColorFromHex(std::string_view hex, float alpha) {
  constexpr Color ClearBlack{0, 0, 0, 0};
  if (hex.size() != 6) {
    Log::Error("ColorExtensions FromHex: string passed in is not 6 characters long!");
    return ClearBlack;
  }
  uint32_t bits = 0;
  const auto [end, error] = std::from_chars(hex.data(), hex.data() + hex.size(), bits, 16);
  if (error != std::errc() || end != hex.data() + hex.size()) return ClearBlack;
  return {float(bits >> 16) / 255, float(bits >> 8 & 255) / 255, float(bits & 255) / 255, alpha};
}

std::string ToHex(const Color& color) {
  std::string text;
  for (const float channel : {color.R, color.G, color.B}) {
    const int byte = int(Unit(channel) * 255);
    for (const int digit : {byte / 16, byte % 16}) text += "0123456789ABCDEF"[digit];
  }
  return text;
}
