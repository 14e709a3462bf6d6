#pragma once
// The tags that texts may hold: <b>, <i>, <color=#7A4B2A>, <color=red> and <link=terms>, each with its end, nested at
// will. Whatever is no complete pair of tags is shown as it is written.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "object/maths.h"

struct TextFormat {
  bool IsBold = false, IsItalic = false;
  std::optional<Color> Tint;
  int Link = -1;  // among RichText::Links
  bool operator==(const TextFormat&) const = default;
};

struct RichText {
  // `base` is the format outside of all tags.
  void Read(std::u32string_view source, bool hasTags, const TextFormat& base);

  std::u32string Letters;        // without tags
  std::vector<int> Source;       // for each letter, its place in the source
  std::vector<uint16_t> Format;  // for each letter, its place in Formats
  std::vector<TextFormat> Formats;
  std::vector<std::string> Links;
};

// "#RGB", "#RRGGBB", "#RRGGBBAA" or one of the common names.
std::optional<Color> ReadColor(std::string_view text);
