#pragma once
// Versions of programs and files: "1.2" to "1.2.3.4".
#include <array>
#include <compare>
#include <optional>
#include <string>
#include <string_view>

struct Version {
  std::array<int, 4> Numbers{0, 0, -1, -1};  // -1: not written, and below 0: 1.2 comes before 1.2.0

  static std::optional<Version> Parse(std::string_view text);  // none for "14"
  std::string Text() const;
  auto operator<=>(const Version&) const = default;
};
