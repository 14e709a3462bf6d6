// SubmissionTrigger: its object, while it is selected, is chosen by a key.
#include "input/roles.h"
#include "object/type.h"

class SubmissionTrigger : public Component, public ISubmit {
 public:
  Event<Ref<SubmissionTrigger>, const BasePtr&> Submitted;
  void OnSubmit(const BasePtr& event) override { Submitted(this, event); }
};

TYPE(SubmissionTrigger, "Vantor.Triggers.Behaviours.SubmissionTrigger") {
  type.Base<Component>();
  type.Event("Submitted", &SubmissionTrigger::Submitted);
}
