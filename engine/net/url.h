#pragma once
// Addresses on the web.
//
//   const auto page = Url::Parse("https://example.org/a/b?x=1");
//   page->Resolve("../c")->Text();                      // "https://example.org/c"
//   "https://example.org/search?q=" + Url::Escape(text);
#include <optional>
#include <string>
#include <string_view>

struct Url {
  std::string Scheme, Host;     // lower case
  std::string Port;             // "" unless it is written
  std::string Path;             // begins with "/"; still escaped
  std::string Query, Fragment;  // without "?" and "#"

  static std::optional<Url> Parse(std::string_view text);  // absolute addresses with a host
  std::optional<Url> Resolve(std::string_view reference) const;
  std::string Text() const;

  static std::string Escape(std::string_view value);  // all but letters, digits and -._~
  // Names for files come out of this and then go through Files::JoinInside: "%2e%2e" is "..".
  static std::string Unescape(std::string_view text);
};
