#pragma once
// KeptFree: a button that makes room for what is held, and then comes back: nothing is put down behind it meanwhile.
//
//   "CanvasRect": { ... }, "Panel": { "HideTransition": "UI/Transitions/Ducks" }, "KeptFree": {}
#include "scene/component.h"

class KeptFree : public Component {
  DESCRIBED;

 public:
  static bool Covers(Vec2 screen);  // does one of them, once it is back?

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool Contains(Vec2 screen) const;
};
