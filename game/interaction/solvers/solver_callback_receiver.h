#pragma once
// SolverCallbackReceiver: stands on a thing and tells others there what its solver shows and does. A solver names it in
// its data: "CallbackReceiver": "SolverCallbackReceiver".
#include <string>

#include "object/event.h"
#include "scene/component.h"

class IAnchor;

class SolverCallbackReceiver : public Component {
  DESCRIBED;

 public:
  Event<bool> ConfirmedInteraction;  // whether it could be done
  Event<> StartedPreview, EndedPreview;
  Event<const std::string&> ManuallyTriggered;  // a step of the solver's own

  void ConfirmInteraction(bool result) { ConfirmedInteraction(result); }
  void StartPreview() { StartedPreview(); }
  void EndPreview() { EndedPreview(); }
  void ManualTrigger(const std::string& type) { ManuallyTriggered(type); }
};

// The same for things that hang and stick; it knows the anchor as long as that is shown.
class AnchoringSolverCallbackReceiver : public SolverCallbackReceiver {
  DESCRIBED;

 public:
  Event<Ref<AnchoringSolverCallbackReceiver>> AnchorChanged;  // from one anchor to another, while it is held
  Ref<IAnchor> Anchor;

  void OnAnchorChanged() { AnchorChanged(this); }
};
