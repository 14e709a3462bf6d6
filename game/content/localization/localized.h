#pragma once
// One value for each locale, by its ID in any letter case.
#include <map>
#include <optional>

#include "data/text.h"
#include "game/content/localization/locale.h"

template <class T>
class Localized {
 public:
  void Set(const Locale& locale, T value) { _content.insert_or_assign(locale.ID(), std::move(value)); }
  const T* Find(const Locale& locale) const {  // null if there is none
    const auto found = _content.find(locale.ID());
    return found == _content.end() ? nullptr : &found->second;
  }

 private:
  struct IgnoreCase {
    bool operator()(const std::string& a, const std::string& b) const {
      return Compare(a, b, TextOrder::IgnoreCase) < 0;
    }
  };
  std::map<std::string, T, IgnoreCase> _content;
};
