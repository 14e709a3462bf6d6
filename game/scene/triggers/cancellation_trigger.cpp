// CancellationTrigger: its object, while it is selected, is left by a key.
#include "input/roles.h"
#include "object/type.h"

class CancellationTrigger : public Component, public ICancel {
 public:
  Event<Ref<CancellationTrigger>, const BasePtr&> Cancelled;
  void OnCancel(const BasePtr& event) override { Cancelled(this, event); }
};

TYPE(CancellationTrigger, "Vantor.Triggers.Behaviours.CancellationTrigger") {
  type.Base<Component>();
  type.Event("Cancelled", &CancellationTrigger::Cancelled);
}
