// AxisTrigger: the arrow keys or a joystick ask its object, while that is selected, to move the selection on.
#include "input/roles.h"
#include "object/type.h"

class AxisTrigger : public Component, public IMove {
 public:
  Event<Ref<AxisTrigger>, const MovePtr&> AxisMoved;
  void OnMove(const MovePtr& event) override { AxisMoved(this, event); }
};

TYPE(AxisTrigger, "Vantor.Triggers.Behaviours.AxisTrigger") {
  type.Base<Component>();
  type.Event("AxisMoved", &AxisTrigger::AxisMoved);
}
