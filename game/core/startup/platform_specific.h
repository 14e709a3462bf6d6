#pragma once
// A value that differs by the store that a build is made for. This one is made for Google Play.
//
//   PlatformSpecificString _initialView{"SPLASH"};             // in data: "InitialView": "SPLASH", or each by its name
//   Open(_initialView.Value());
#include <string>
#include <utility>

#include "object/described.h"

template <class T>
class PlatformSpecific {
  DESCRIBED;

 public:
  PlatformSpecific() = default;
  PlatformSpecific(T value) { SetAll(std::move(value)); }

  T Amazon{}, Apple{}, GooglePlay{}, Standalone{};

  const T& Value() const { return GooglePlay; }
  void SetValue(T value) { GooglePlay = std::move(value); }
  void SetAll(T value) { Amazon = Apple = GooglePlay = Standalone = std::move(value); }

  template <class Type>
  static void Describe(Type& type) {
    type.Field("Amazon", &PlatformSpecific::Amazon);
    type.Field("Apple", &PlatformSpecific::Apple);
    type.Field("GooglePlay", &PlatformSpecific::GooglePlay);
    type.Field("Standalone", &PlatformSpecific::Standalone);
    type.ShortForm("All", &PlatformSpecific::Value, &PlatformSpecific::SetAll);
  }
};

using PlatformSpecificString = PlatformSpecific<std::string>;
