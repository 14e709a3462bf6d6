#pragma once
// A version as data holds it: any text, and whether it is the head of development.
#include <string>
#include <string_view>

#include "data/version.h"
#include "object/described.h"

class SerializableVersion {
  DESCRIBED;

 public:
  static constexpr std::string_view DevSuffix = "-dev";

  SerializableVersion() = default;
  explicit SerializableVersion(const Version& version) : Value(version.Text()) {}

  // Finds the version in names such as "flow_1.4.2-dev"; 0.0 if there is none.
  static SerializableVersion Parse(std::string_view text);
  std::string ToString() const { return Value + std::string(IsDev ? DevSuffix : ""); }  // "1.4.2-dev"

  std::string Value;
  bool IsDev = false;
};
