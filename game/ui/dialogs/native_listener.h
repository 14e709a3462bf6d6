#pragma once
// Tells the family something, with one button that closes it; for calls wired in data.
#include <string>

#include "object/described.h"
#include "scene/component.h"

class NativeListener : public Component {
  DESCRIBED;

 public:
  void BuildDialogBox(const std::string& confirmText, const std::string& messageText);  // both are keys
};
