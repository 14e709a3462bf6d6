#pragma once
// One value for each locale, by its ID in any letter case.
#include <map>
#include <optional>

#include "game/content/localization/locale.h"
#include "game/core/values/texts.h"

template <class T>
class Localized {
 public:
  void Set(const Locale& locale, T value) { _content.insert_or_assign(locale.ID(), std::move(value)); }
  const T* Find(const Locale& locale) const {  // null if there is none
    const auto found = _content.find(locale.ID());
    return found == _content.end() ? nullptr : &found->second;
  }

 private:
  std::map<std::string, T, IgnoringCase> _content;
};
