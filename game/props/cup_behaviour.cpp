// CupBehaviour: a cup that has something in it gets its lid.
//
//   "CupBehaviour": {}
//   "wire": [{ "on": "TaggedAttachmentEvents.Detached", "call": "CupBehaviour.SetLidOnIfFilled" }]
#include "authored/authoring.h"
#include "game/alchemy/liquids/liquid_vessel.h"
#include "game/scene/composites/state_toggle.h"
#include "object/type.h"
#include "scene/component.h"

class CupBehaviour : public Component {
  DESCRIBED;

 public:
  void SetLidOnIfFilled() {
    if (_liquidVessel && _stateToggle && _liquidVessel->FillAmount() > 0) _stateToggle->SetState("LidOn");
  }

 private:
  void Author(Authoring& authoring) {
    authoring.Default(_liquidVessel, GetBelow<LiquidVessel>(Inactive::Include));
    authoring.Default(_stateToggle, GetComponent<StateToggle>());
  }
  Ref<LiquidVessel> _liquidVessel;
  Ref<StateToggle> _stateToggle;
};
TYPE(CupBehaviour, "Vantor.VIX.Content.Cups.CupBehaviour") {
  type.Base<Component>();
  type.Field("LiquidVessel", &CupBehaviour::_liquidVessel);
  type.Field("StateToggle", &CupBehaviour::_stateToggle);
  type.Method("SetLidOnIfFilled", &CupBehaviour::SetLidOnIfFilled);
  type.Authoring(&CupBehaviour::Author);
}
