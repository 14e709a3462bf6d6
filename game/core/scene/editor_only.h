#pragma once
// Marks what only authors should see. In the game its object goes before it is ever shown.
#include "scene/component.h"

class EditorOnly : public Component {
 protected:
  void OnWake() override { DestroyNow(OwnObject()); }
};
