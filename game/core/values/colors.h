#pragma once
// Lighter, darker, stronger and paler colours, and colours as texts.
//
//   button.SetTint(Darken(colour, 0.2f));          // amounts from 0, nothing, to 1: black, white, full or grey
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "object/maths.h"

// A colour in four bytes.
struct Color32 {
  uint8_t R = 255, G = 255, B = 255, A = 255;
  bool operator==(const Color32&) const = default;
};
Color32 ToColor32(const Color& color);
Color ToColor(Color32 color);

// Hue, saturation and lightness: what eyes tell apart. Converts to and from Color by itself.
class HSLColor {
 public:
  HSLColor(float hue, float saturation, float lightness, float alpha = 1);  // each is clamped
  HSLColor(const Color& color);
  operator Color() const;

  float H() const { return _h; }  // 0 to 360
  float S() const { return _s; }  // these from 0 to 1
  float L() const { return _l; }
  float A() const { return _a; }

 private:
  float _h, _s, _l, _a;
};

Color Lighten(const Color& color, float amount);
Color Darken(const Color& color, float amount);
Color Saturate(const Color& color, float amount);
Color Desaturate(const Color& color, float amount);
Color32 Lighten(Color32 color, float amount);
Color32 Darken(Color32 color, float amount);
Color ToLuminosity(const Color& color);  // the grey that is as bright

Color Invert(const Color& color, bool includeAlpha = false);
Color32 Invert(Color32 color, bool includeAlpha = false);
Color Premultiply(const Color& color);

// The hue goes the shorter way round the circle.
HSLColor Average(const HSLColor& from, const HSLColor& to, float t);
HSLColor Average(std::span<const HSLColor> colors);  // white if there are none
Color AverageColor(std::span<const Color> colors);

Color ParseColor(std::string_view text);  // "RGBA(1.000, 0.500, 0.000, 1.000)"; else white, with a warning
Color ColorFromHex(std::string_view hex, float alpha = 1);  // "FF8000"; else clear black
std::string ToHex(const Color& color);                      // "FF8000", without alpha
