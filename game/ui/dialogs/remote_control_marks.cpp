#include "object/type.h"
#include "scene/component.h"

// These mark objects and hold settings for devices with a remote control. They do nothing by themselves.
class AutoSelectCloseButton : public Component {};
class AutoSelectScrollBar : public Component {};
class ScrollInputModifier : public Component {
  DESCRIBED;

 public:
  float ScrollActionsPerSecond = 100, ScrollRepeatDelay = 0.5f;
};

TYPE(AutoSelectCloseButton, "Vantor.VUI.AutoSelectCloseButton") { type.Base<Component>(); }
TYPE(AutoSelectScrollBar, "Vantor.VUI.AutoSelectScrollBar") { type.Base<Component>(); }
TYPE(ScrollInputModifier, "Vantor.VUI.ScrollInputModifier") {
  type.Base<Component>();
  type.Field("ScrollActionsPerSecond", &ScrollInputModifier::ScrollActionsPerSecond);
  type.Field("ScrollRepeatDelay", &ScrollInputModifier::ScrollRepeatDelay);
}
