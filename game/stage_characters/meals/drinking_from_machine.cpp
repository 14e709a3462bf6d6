// CharacterDrinkingFromMachineBehaviour: a doll that sits at a drinks machine sips through its straw while that pours.
// The seat's anchor names the machine's body.
#include "game/alchemy/liquids/liquid_dispenser_sequencer.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"
#include "physics/body.h"

class CharacterDrinkingFromMachineBehaviour : public Component {
  DESCRIBED;

 public:
  void OnAttachedToAnchor(Ref<IAttachment>, Ref<IAnchor> anchor) {
    ClearListeners();
    const Ref<Body> machine = anchor ? anchor->Rigidbody() : nullptr;
    if (!machine) return;
    _taps = machine->GetAllBelow<LiquidDispenserSequencer>();
    for (const Ref<LiquidDispenserSequencer>& tap : _taps) {
      tap->OnSequenceStarted.Add(this, &CharacterDrinkingFromMachineBehaviour::OnPoured);
      tap->OnSequenceStopped.Add(this, &CharacterDrinkingFromMachineBehaviour::OnStopped);
    }
  }
  void OnDetachedFromAnchor() { ClearListeners(); }

 protected:
  void OnDestroyed() override { ClearListeners(); }

 private:
  void ClearListeners() {
    for (const Ref<LiquidDispenserSequencer>& tap : std::exchange(_taps, {})) {
      if (!tap) continue;
      tap->OnSequenceStarted.Remove(this, &CharacterDrinkingFromMachineBehaviour::OnPoured);
      tap->OnSequenceStopped.Remove(this, &CharacterDrinkingFromMachineBehaviour::OnStopped);
    }
    Sip(0);
  }
  void OnPoured() { Sip(_numPouring + 1); }
  void OnStopped() { Sip(std::max(_numPouring - 1, 0)); }  // one that began before the doll came counts for nothing
  void Sip(int numPouring) {
    _numPouring = numPouring;
    const auto animators = GetComponent<AnimatorHandler>();
    if (animators) animators->SetBool("DrinkFromMachine", numPouring > 0);
  }

  std::vector<Ref<LiquidDispenserSequencer>> _taps;
  int _numPouring = 0;
};

TYPE(CharacterDrinkingFromMachineBehaviour, "Vantor.VIX.Characters.CharacterDrinkingFromMachineBehaviour") {
  type.Base<Component>();
  type.Method("OnAttachedToAnchor", &CharacterDrinkingFromMachineBehaviour::OnAttachedToAnchor);
  type.Method("OnDetachedFromAnchor", &CharacterDrinkingFromMachineBehaviour::OnDetachedFromAnchor);
}
