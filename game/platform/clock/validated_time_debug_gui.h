#pragma once
// For developers: what the ValidatedTime says, over everything at the lower edge; green while it is trusted, else red.
#include "canvas/label.h"

class ValidatedTimeDebugGUI : public Component {
 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  Ref<Label> _label;
};
