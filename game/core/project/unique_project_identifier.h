#pragma once
// Which project this build belongs to, if it is one of several: its own packaged configurations come first.
#include <string>

#include "assets/asset.h"
#include "object/described.h"

class UniqueProjectIdentifier : public Asset {
  DESCRIBED;

 public:
  static std::string GlobalIdentifier();  // empty without the packaged "ProjectNaming/UniqueProjectIdentifier"
  const std::string& Identifier() const { return _uniqueIdentifier; }

 private:
  std::string _uniqueIdentifier;
};
