#include "data/text.h"

#include <unicode/casemap.h>
#include <unicode/ubrk.h>
#include <unicode/ucol.h>
#include <unicode/ucurr.h>
#include <unicode/uloc.h>
#include <unicode/unum.h>
#include <unicode/ustring.h>
#include <unicode/utext.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "object/error.h"

namespace {
// Digits and exponent laid out as %g does it for that many significant digits, with a capital E.
std::string Layout(std::string_view scientific, int significant) {
  std::string text;
  if (scientific.front() == '-') {
    text = '-';
    scientific.remove_prefix(1);
  }
  const size_t mark = scientific.find('e');
  const int exponent = std::atoi(scientific.data() + mark + 1);
  std::string digits(1, scientific.front());
  if (mark > 2) digits += scientific.substr(2, mark - 2);
  digits.erase(std::max<size_t>(digits.find_last_not_of('0'), 0) + 1);
  if (digits.empty()) digits = "0";

  const int count = int(digits.size());
  if (exponent < -4 || exponent >= significant) {
    text += digits[0];
    if (count > 1) text.append(1, '.').append(digits, 1);
    text += exponent < 0 ? "E-" : "E+";
    const int size = std::abs(exponent);
    if (size < 10) text += '0';
    return text += std::to_string(size);
  }
  if (exponent < 0) return text.append("0.").append(size_t(-exponent - 1), '0').append(digits);
  if (exponent >= count - 1) return text.append(digits).append(size_t(exponent - count + 1), '0');
  return text.append(digits, 0, size_t(exponent + 1)).append(1, '.').append(digits, size_t(exponent + 1));
}

const char* Unwritable(double value) { return std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity"; }

struct Utf16 {
  explicit Utf16(std::string_view text) : Units(text.size() + 1) {
    UErrorCode status = U_ZERO_ERROR;
    u_strFromUTF8WithSub(Units.data(), int32_t(Units.size()), &Length, text.data(), int32_t(text.size()), 0xFFFD,
                         nullptr, &status);
  }
  std::vector<UChar> Units;
  int32_t Length = 0;
};

std::string FromUtf16(const UChar* units, int32_t length) {
  std::string text(size_t(length) * 3, '\0');
  int32_t size = 0;
  UErrorCode status = U_ZERO_ERROR;
  u_strToUTF8(text.data(), int32_t(text.size()), &size, units, length, &status);
  text.resize(size_t(size));
  return text;
}

int CompareIgnoringCase(std::string_view a, std::string_view b) {
  const auto next = [](std::string_view text, int32_t& i) {
    UChar32 c;
    U8_NEXT_OR_FFFD(text.data(), i, int32_t(text.size()), c);
    return u_toupper(c);
  };
  int32_t i = 0, k = 0;
  while (i < int32_t(a.size()) && k < int32_t(b.size())) {
    const UChar32 left = next(a, i), right = next(b, k);
    if (left != right) return left < right ? -1 : 1;
  }
  return int(i < int32_t(a.size())) - int(k < int32_t(b.size()));
}

int CompareAsDictionary(std::string_view a, std::string_view b) {
  static const std::unique_ptr<UCollator, void (*)(UCollator*)> collator = [] {
    UErrorCode status = U_ZERO_ERROR;
    return std::unique_ptr<UCollator, void (*)(UCollator*)>(ucol_open("", &status), ucol_close);
  }();
  UErrorCode status = U_ZERO_ERROR;
  return ucol_strcollUTF8(collator.get(), a.data(), int32_t(a.size()), b.data(), int32_t(b.size()), &status);
}

// ICU's own name of a locale: "pt-BR" -> "pt_BR".
std::string LocaleName(std::string_view locale) {
  std::string name(locale);
  std::replace(name.begin(), name.end(), '-', '_');
  return name;
}
}  // namespace

std::string NumberText(double value) {
  if (!std::isfinite(value)) return Unwritable(value);
  char buffer[40];
  for (int digits : {15, 17}) {
    char* end = std::to_chars(buffer, buffer + sizeof buffer - 1, value, std::chars_format::scientific, digits - 1).ptr;
    double back = 0;
    std::from_chars(buffer, end, back);
    if (back != value && digits == 15) continue;
    *end = '\0';
    return Layout({buffer, end}, digits);
  }
  return {};
}

std::string NumberText(float value) {
  if (!std::isfinite(value)) return Unwritable(value);
  char buffer[40];
  char* end = std::to_chars(buffer, buffer + sizeof buffer - 1, value, std::chars_format::scientific).ptr;
  *end = '\0';
  const int digits = int(std::count_if(buffer, std::find(buffer, end, 'e'), [](char c) { return c >= '0'; }));
  return Layout({buffer, end}, std::max(7, digits));
}

std::string FixedText(double value, int decimals) {
  if (!std::isfinite(value)) return Unwritable(value);
  char buffer[400];
  const auto end =
      std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, std::min(decimals, 80)).ptr;
  std::string text(buffer, end);
  if (text.find_first_not_of("-0.") == std::string::npos && text.front() == '-') text.erase(0, 1);
  return text;
}

std::optional<double> ParseNumber(std::string_view text, NumberStyle style) {
  std::string plain;
  if (style == NumberStyle::Any) {
    const size_t first = text.find_first_not_of(" \t\r\n\v\f"), last = text.find_last_not_of(" \t\r\n\v\f");
    if (first == std::string_view::npos) return {};
    text = text.substr(first, last - first + 1);
    const size_t whole = std::min(text.find_first_of(".eE"), text.size());
    if (text.front() != ',') {
      for (size_t i = 0; i < text.size(); ++i)
        if (text[i] != ',' || i >= whole) plain += text[i];
      const char sign = plain.back();
      if ((sign == '-' || sign == '+') && plain.front() != '-' && plain.front() != '+') {
        plain.pop_back();
        plain.insert(0, 1, sign);
      }
      text = plain;
    }
  }
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  const size_t digit = text.starts_with('-') ? 1 : 0;
  if (text.size() <= digit || (text[digit] != '.' && (text[digit] < '0' || text[digit] > '9'))) return {};  // "inf"
  double value;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

int Compare(std::string_view a, std::string_view b, TextOrder order) {
  if (order == TextOrder::IgnoreCase) return CompareIgnoringCase(a, b);
  if (order == TextOrder::Root)
    if (const int result = CompareAsDictionary(a, b)) return result;
  return a.compare(b);
}

std::string Upper(std::string_view text, std::string_view locale) {
  std::string upper;
  icu::StringByteSink<std::string> sink(&upper);
  UErrorCode status = U_ZERO_ERROR;
  icu::CaseMap::utf8ToUpper(LocaleName(locale).c_str(), 0, icu::StringPiece(text.data(), int32_t(text.size())), sink,
                            nullptr, status);
  return upper;
}

std::string Currency(std::string_view locale, double amount) {
  char full[ULOC_FULLNAME_CAPACITY];
  UErrorCode status = U_ZERO_ERROR;
  uloc_addLikelySubtags(LocaleName(locale).c_str(), full, sizeof full, &status);

  UChar code[4] = u"USD";
  UErrorCode known = U_ZERO_ERROR;
  UChar found[4];
  if (ucurr_forLocale(full, found, 4, &known) == 3 && U_SUCCESS(known)) std::copy_n(found, 4, code);

  const std::unique_ptr<UNumberFormat, void (*)(UNumberFormat*)> format(
      reinterpret_cast<UNumberFormat*>(unum_open(UNUM_CURRENCY, nullptr, 0, full, nullptr, &status)),
      [](UNumberFormat* opened) { unum_close(opened); });
  UChar units[400];
  const int32_t length = unum_formatDoubleCurrency(format.get(), amount, code, units, 400, nullptr, &status);
  if (U_FAILURE(status)) return FixedText(amount, 2);
  return FromUtf16(units, length);
}

std::string CurrencyCode(std::string_view locale) {
  UErrorCode status = U_ZERO_ERROR;
  UChar code[4];
  const int32_t length = ucurr_forLocale(LocaleName(locale).c_str(), code, 4, &status);
  return status == U_ZERO_ERROR && length == 3 ? FromUtf16(code, length) : std::string();
}

std::string RepairUtf8(std::string_view text) {
  std::string repaired;
  repaired.reserve(text.size());
  for (int32_t i = 0; i < int32_t(text.size());) {
    const int32_t start = i;
    UChar32 c;
    U8_NEXT(text.data(), i, int32_t(text.size()), c);
    if (c < 0)
      repaired += "\uFFFD";
    else
      repaired += text.substr(size_t(start), size_t(i - start));
  }
  return repaired;
}

struct TextBreaker::Iterator {
  std::unique_ptr<UBreakIterator, void (*)(UBreakIterator*)> Breaks;
};

TextBreaker::TextBreaker(BreakKind kind, std::string_view locale) {
  constexpr UBreakIteratorType Types[] = {UBRK_CHARACTER, UBRK_WORD, UBRK_LINE};
  UErrorCode status = U_ZERO_ERROR;
  const std::string name = LocaleName(locale) + "@lb=strict";  // no Japanese line begins with a small kana
  UBreakIterator* breaks = ubrk_open(Types[int(kind)], name.c_str(), nullptr, 0, &status);
  if (U_FAILURE(status)) throw NotSupportedError("No text breaks for this locale");
  _iterator.reset(new Iterator{{breaks, ubrk_close}});
}
TextBreaker::~TextBreaker() = default;
TextBreaker::TextBreaker(TextBreaker&&) noexcept = default;
TextBreaker& TextBreaker::operator=(TextBreaker&&) noexcept = default;

std::span<const uint32_t> TextBreaker::Find(std::string_view text) {
  UErrorCode status = U_ZERO_ERROR;
  UText view = UTEXT_INITIALIZER;
  utext_openUTF8(&view, text.data(), int64_t(text.size()), &status);
  UBreakIterator* breaks = _iterator->Breaks.get();
  ubrk_setUText(breaks, &view, &status);
  _breaks.clear();
  ubrk_first(breaks);
  for (int32_t at = ubrk_next(breaks); at != UBRK_DONE; at = ubrk_next(breaks)) _breaks.push_back(uint32_t(at));
  utext_close(&view);
  return _breaks;
}
