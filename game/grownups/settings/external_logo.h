#pragma once
// The logo of a board that rates games: whether it is shown, and where a tap on it leads. Configurations hold it as
// JSON inside a text:
//
//   "ESRB": "{ \"Show\": true, \"CanTap\": true, \"Url\": \"https://...\", \"UseAgeGate\": false }"
#include <string>

#include "object/value.h"

struct ExternalLogo {
  bool Show = false, CanTap = false;
  std::string Url;
  bool UseAgeGate = false;

  static ExternalLogo Read(const ValueMap& configuration, const ExternalLogo& otherwise);
};
