#pragma once
// Numbers as text, order, letter case, money and breaks: the same on every device, whatever its language, unless a
// locale is given.
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// 15 significant digits if they read back the same, else 17: "100000", "0.1", "1E+15", "1E-05".
std::string NumberText(double value);
// The fewest digits that read back the same: "0.1", "1E+07".
std::string NumberText(float value);
std::string FixedText(double value, int decimals);  // FixedText(2, 1) is "2.0"

enum class NumberStyle {
  Plain,  // sign, digits, point, exponent
  Any     // also blanks around it, the sign behind it, and commas between groups of digits
};
std::optional<double> ParseNumber(std::string_view text, NumberStyle style = NumberStyle::Plain);

enum class TextOrder {
  Ordinal,     // by character code: the order of files, keys and lists
  IgnoreCase,  // the same with all letters as capitals
  Root         // as a dictionary has it, in no particular language
};
// Below 0 if a comes first, 0 only for equal texts (but for letter case with IgnoreCase).
int Compare(std::string_view a, std::string_view b, TextOrder order);

std::string Upper(std::string_view text, std::string_view locale = {});

// An amount as that country writes it. A bare language stands for its usual region, "en" for "en-US".
std::string Currency(std::string_view locale, double amount);
std::string CurrencyCode(std::string_view locale);  // "CAD" for "fr-CA"; empty without a known region

// The text with every damaged UTF-8 sequence replaced by U+FFFD.
std::string RepairUtf8(std::string_view text);

enum class BreakKind { Character, Word, Line };

// Finds where text may be parted. Making one is costly: keep one for each locale.
class TextBreaker {
 public:
  TextBreaker(BreakKind kind, std::string_view locale);
  ~TextBreaker();
  TextBreaker(TextBreaker&&) noexcept;
  TextBreaker& operator=(TextBreaker&&) noexcept;

  // The byte offsets behind each piece, the text's end included. Valid until the next call.
  std::span<const uint32_t> Find(std::string_view text);

 private:
  struct Iterator;
  std::unique_ptr<Iterator> _iterator;
  std::vector<uint32_t> _breaks;
};
