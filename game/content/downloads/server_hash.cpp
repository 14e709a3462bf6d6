#include "game/content/downloads/server_hash.h"

#include <cctype>

#include "data/text.h"

std::string HashOfTag(const std::string& tag) {
  if (tag.size() != 34 || tag.front() != '"' || tag.back() != '"') return {};
  std::string hash = tag.substr(1, 32);
  for (char& letter : hash) {
    if (!std::isxdigit(uint8_t(letter))) return {};
    letter = char(std::tolower(uint8_t(letter)));
  }
  return hash;
}

std::optional<int64_t> ParseContentLength(const std::string& length) {
  constexpr double Largest = 1e15;
  const auto told = ParseNumber(length);
  return told && *told >= 0 && *told < Largest ? std::optional(int64_t(*told)) : std::nullopt;
}
