/*
 * Reads a server's tag, length and first bytes strictly, and gives nothing for a form it does not
 * know.
 */
#include "game/content/downloads/server_hash.h"

#include "data/text.h"
#include "game/core/values/letter_case.h"

std::string HashOfTag(const std::string& tag) {
  // 34 is 32 digits and two quotes.
  if (tag.size() != 34 || tag.front() != '"' || tag.back() != '"') return {};
  const std::string hash = tag.substr(1, 32);
  return hash.find_first_not_of("0123456789ABCDEFabcdef") == hash.npos ? ToLowerInvariant(hash) : "";
}

std::optional<int64_t> ParseContentLength(const std::string& length) {
  constexpr double Largest = 1e15;
  const auto told = ParseNumber(length);
  // Below this limit a double holds whole numbers exactly and the cast cannot overflow.
  return told && *told >= 0 && *told < Largest ? std::optional(int64_t(*told)) : std::nullopt;
}

bool IsWebPage(ByteView start) {
  const std::string_view text = AsText(start);
  // A UTF-8 byte order mark is skipped like blanks.
  const size_t first = text.find_first_not_of(" \t\r\n\xEF\xBB\xBF");
  return first != text.npos && text[first] == '<';
}
