/*
 * Respells names by decoding UTF-8 into whole code points, walking them from left to right and
 * encoding the result again. Case comes from ICU's simple mappings, which know no locale and give
 * one code point for one, so "ß" stays as it is in capitals. The walkers remember little of what
 * came before: a flag, the previous sign or the end of the result.
 */
#include "game/core/values/letter_case.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <utility>

namespace {
std::u32string Letters(std::string_view text) {
  const auto wide = icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
  // Counted in code points, not UTF-16 units, so the conversion fills it exactly. ICU reports the
  // lack of room for a terminator merely as a warning.
  std::u32string letters(size_t(wide.countChar32()), 0);
  UErrorCode error = U_ZERO_ERROR;
  wide.toUTF32(reinterpret_cast<UChar32*>(letters.data()), int32_t(letters.size()), error);
  return letters;
}
std::string Text(const std::u32string& letters) {
  std::string text;
  icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(letters.data()), int32_t(letters.size()))
      .toUTF8String(text);
  return text;
}
bool IsLetter(char32_t sign) { return u_isalpha(UChar32(sign)); }
bool IsLetterOrDigit(char32_t sign) { return u_isalnum(UChar32(sign)); }
bool IsCapital(char32_t sign) { return u_isupper(UChar32(sign)); }
char32_t Large(char32_t sign) { return char32_t(u_toupper(UChar32(sign))); }
char32_t Small(char32_t sign) { return char32_t(u_tolower(UChar32(sign))); }
}  // namespace

std::string ToLowerInvariant(std::string_view text) {
  std::u32string letters = Letters(text);
  for (char32_t& sign : letters) sign = Small(sign);
  return Text(letters);
}

std::string ToConstantCaseInvariant(std::string_view text) {
  std::u32string result;
  bool isGap = false;
  for (const char32_t sign : Letters(text)) {
    if (IsLetterOrDigit(sign)) {
      // A gap is written once another letter or digit follows, so a run gives one underscore and
      // none stands at either end.
      if (std::exchange(isGap, false) && !result.empty()) result += '_';
      result += Large(sign);
    } else {
      isGap = true;
    }
  }
  return Text(result);
}

std::string ToKebabCaseInvariant(std::string_view text) {
  std::u32string result;
  for (const char32_t sign : Letters(text)) {
    // Looking at the result's end keeps "My Asset" from getting two hyphens, as the blank has
    // already written one.
    if (IsCapital(sign) && !result.empty() && IsLetterOrDigit(result.back())) result += '-';
    result += IsLetterOrDigit(sign) ? Small(sign) : '-';
  }
  return Text(result);
}

std::string ToPascalCaseInvariant(std::string_view text) {
  std::u32string result;
  bool isFirst = true;
  for (const char32_t sign : Letters(text)) {
    if (IsLetterOrDigit(sign)) result += isFirst ? Large(sign) : Small(sign);
    // A sign that is left out still makes the next letter a first one.
    isFirst = !IsLetterOrDigit(sign);
  }
  return Text(result);
}

std::string ToTitleCaseInvariant(std::string_view text, char32_t delimiter) {
  std::u32string letters = Letters(text);
  char32_t before = delimiter;
  for (char32_t& sign : letters) {
    sign = before == delimiter && sign != delimiter ? Large(sign) : Small(sign);
    before = sign;
  }
  return Text(letters);
}

std::string AssetNameToEnum(std::string_view text) {
  std::u32string result;
  char32_t before = 0;
  for (const char32_t sign : Letters(text)) {
    // In "level12" the break falls between "l" and "1"; the "2" follows a digit, so the result is
    // "LEVEL_12".
    const bool isNewWord = IsLetter(before) && (!IsLetter(sign) || IsCapital(sign));
    if (isNewWord) result += '_';
    result += isNewWord ? sign : Large(sign);
    before = sign;
  }
  return Text(result);
}

std::string EnumToAssetName(std::string_view text) {
  std::u32string result;
  // Begins as if behind an underscore, which makes the first letter large.
  char32_t before = '_';
  for (const char32_t sign : Letters(text)) {
    if (sign != '_') result += before == '_' ? Large(sign) : Small(sign);
    before = sign;
  }
  return Text(result);
}
