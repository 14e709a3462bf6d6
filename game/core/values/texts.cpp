/*
 * Matches texts against candidates, trims and cuts them, and turns console colour codes into rich
 * text. The three matching functions share one helper that folds case on both sides and differ in
 * the comparison they hand it. Lengths are counted in UTF-8 characters, not bytes. Both colour
 * functions walk the same table, so its order decides their results.
 */
#include "game/core/values/texts.h"

#include <algorithm>

#include "object/error.h"

namespace {
constexpr std::pair<std::string_view, std::string_view> s_colors[] = {
    {"[0m", "white"}, {"[90m", "grey"}, {"[91m", "red"}, {"[92m", "green"}, {"[93m", "yellow"}, {"[94m", "blue"}};

template <class Fits>
bool Any(std::string_view text, Texts candidates, TextOrder order, Fits fits) {
  const auto folded = [&](std::string_view some) {
    return order == TextOrder::IgnoreCase ? Upper(some) : std::string(some);
  };
  const std::string whole = folded(text);
  // An empty candidate fits every text, while an empty list of candidates fits none.
  return std::ranges::any_of(candidates, [&](std::string_view one) { return fits(whole, folded(one)); });
}

// Bytes of the form 10xxxxxx continue a character; all others start one.
bool BeginsCharacter(char byte) { return (uint8_t(byte) & 0xC0) != 0x80; }
int Length(std::string_view text) { return int(std::ranges::count_if(text, &BeginsCharacter)); }

std::string_view FirstCharacters(std::string_view text, int count) {
  // Stops at the first byte of the character after the last wanted one, so no character is split.
  // With "éàüö" and 2 it stops at "ü", byte 4.
  const auto end = std::ranges::find_if(text, [&](char byte) { return BeginsCharacter(byte) && count-- == 0; });
  return text.substr(0, size_t(end - text.begin()));
}
}  // namespace

bool ContainsAny(std::string_view text, Texts substrings, TextOrder order) {
  return Any(text, substrings, order,
             [](const std::string& whole, const std::string& one) { return whole.find(one) != std::string::npos; });
}
bool StartsWithAny(std::string_view text, Texts prefixes, TextOrder order) {
  return Any(text, prefixes, order, [](auto& whole, const std::string& one) { return whole.starts_with(one); });
}
bool EndsWithAny(std::string_view text, Texts suffixes, TextOrder order) {
  return Any(text, suffixes, order, [](auto& whole, const std::string& one) { return whole.ends_with(one); });
}

std::string_view TrimPrefix(std::string_view text, std::string_view prefix) {
  return text.starts_with(prefix) ? text.substr(prefix.size()) : text;
}
std::string_view TrimSuffix(std::string_view text, std::string_view suffix) {
  return text.ends_with(suffix) ? text.substr(0, text.size() - suffix.size()) : text;
}

std::string Truncate(std::string_view text, int length, std::string_view suffix) {
  // Comes before the check of the suffix, so a text that fits is returned even if the suffix alone
  // would be too long.
  if (length >= Length(text)) return std::string(text);
  if (length < Length(suffix)) throw RangeError("length");
  return std::string(FirstCharacters(text, length - Length(suffix))).append(suffix);
}

std::string ConvertAnsiColorToRichText(std::string_view text) {
  for (const auto& [code, color] : s_colors) {
    if (text.find(code) == text.npos) continue;
    std::string rest(text);
    for (size_t at = 0; (at = rest.find(code, at)) != rest.npos;) rest.erase(at, code.size());
    return rest.empty() ? rest : "<color=" + std::string(color) + ">" + rest + "</color>";
  }
  return std::string(text);
}

std::string_view TrimEndAnsiColors(std::string_view text) {
  // One pass in table order: behind a removed "[0m" a colour code can still go, but not the other
  // way round.
  for (const auto& [code, color] : s_colors) text = TrimSuffix(text, code);
  return text;
}
