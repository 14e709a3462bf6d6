// JointTrigger: a joint of its object breaks, by that force.
#include "object/type.h"
#include "physics/listeners.h"
#include "scene/component.h"

class JointTrigger : public Component, public IJointListener {
 public:
  Event<Ref<JointTrigger>, float> Broke;
  void OnJointBroke(float force) override { Broke(this, force); }
};

TYPE(JointTrigger, "Vantor.Triggers.Behaviours.JointTrigger") {
  type.Base<Component>();
  type.Event("Broke", &JointTrigger::Broke);
}
