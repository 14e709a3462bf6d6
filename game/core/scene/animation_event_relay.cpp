/*
 * Passes values on: a call to one of the three private methods raises the public event of the same
 * value type at once, within that call. Nothing is stored, so the methods need no order.
 */
#include <string>

#include "object/event.h"
#include "object/type.h"
#include "scene/component.h"

// For clips, whose events can only call a method beside the player.
class AnimationEventRelay : public Component {
  DESCRIBED;

 public:
  Event<int> IntEvent;
  Event<float> FloatEvent;
  Event<std::string> StringEvent;

 private:
  void OnIntEvent(int value) { IntEvent(value); }
  void OnFloatEvent(float value) { FloatEvent(value); }
  void OnStringEvent(const std::string& value) { StringEvent(value); }
};

// The methods are described beside the events because callers reach them by these strings; the C++
// names can change without them, the strings cannot.
TYPE(AnimationEventRelay, "Vantor.Utilities.AnimationEventRelay") {
  type.Base<Component>();
  type.Event("IntEvent", &AnimationEventRelay::IntEvent);
  type.Event("FloatEvent", &AnimationEventRelay::FloatEvent);
  type.Event("StringEvent", &AnimationEventRelay::StringEvent);
  type.Method("OnIntEvent", &AnimationEventRelay::OnIntEvent);
  type.Method("OnFloatEvent", &AnimationEventRelay::OnFloatEvent);
  type.Method("OnStringEvent", &AnimationEventRelay::OnStringEvent);
}
