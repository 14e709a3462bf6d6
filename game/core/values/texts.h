#pragma once
// Texts against several candidates, joined, cut to length, and with a console's colours.
#include <initializer_list>
#include <string>
#include <string_view>

#include "data/text.h"

struct IgnoringCase {  // an order for sets and maps
  bool operator()(std::string_view a, std::string_view b) const { return Compare(a, b, TextOrder::IgnoreCase) < 0; }
};

using Texts = std::initializer_list<std::string_view>;
bool ContainsAny(std::string_view text, Texts substrings, TextOrder order = TextOrder::IgnoreCase);
bool StartsWithAny(std::string_view text, Texts prefixes, TextOrder order = TextOrder::IgnoreCase);
bool EndsWithAny(std::string_view text, Texts suffixes, TextOrder order = TextOrder::IgnoreCase);

// "Milk, Honey"
template <class List>
std::string Joined(const List& texts, std::string_view separator) {
  std::string joined;
  for (const std::string_view text : texts) {
    if (!joined.empty()) joined += separator;
    joined += text;
  }
  return joined;
}

// As it is where it does not begin or end so.
std::string_view TrimPrefix(std::string_view text, std::string_view prefix);
std::string_view TrimSuffix(std::string_view text, std::string_view suffix);

// So many characters at most, the suffix included: Truncate("qrstuvwx", 5, "...") is "qr...".
std::string Truncate(std::string_view text, int length, std::string_view suffix = {});

// "[91mError" becomes "<color=red>Error</color>". Of several codes only the first of white, grey, red, green, yellow
// and blue is obeyed.
std::string ConvertAnsiColorToRichText(std::string_view text);
std::string_view TrimEndAnsiColors(std::string_view text);
