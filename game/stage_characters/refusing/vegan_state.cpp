// CharacterVeganState: a doll that holds food which it does not eat shakes its head, thinks of a leaf, and has
// something else in its hand.
#include "game/stage_characters/character_animator_events.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/refusing/conversation_bubble.h"
#include "game/stage_characters/refusing/vegan_diet.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"

class CharacterVeganState : public CharacterRootState {
 public:
  bool IsFor(const CharacterHandler& handler) const override { return bool(handler.GetComponent<VeganDiet>()); }
  int ClaimStart(const std::string&) override { return Refused() ? 1 : 0; }
  void Enter() override {
    CharacterRootState::Enter();
    const std::optional<HandSide> side = Refused();
    const Ref<RigHandlerVIX> hands = Rig().As<RigHandlerVIX>();
    if (side) Diet()->Prepare(*hands->Held(*side));
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    _isSubstituted = !side;
    _isSwapDue = _isShown = !side || !Animators() || !events || !events->VeganSwap || !events->VeganComplete;
    if (_isShown) return;
    events->VeganSwap->Invoked.Add(this, &CharacterVeganState::OnSwap);
    events->VeganComplete->Invoked.Add(this, &CharacterVeganState::OnComplete);
    const bool isShared = hands->Held(HandSide::Left) == hands->Held(HandSide::Right);
    Animators()->SetInt("VeganSide", isShared ? 0 : *side == HandSide::Left ? -1 : 1);
    Animators()->SetBool("IsEating", true);
    Animators()->SetTrigger("Vegan");
    if (const auto bubble = Diet()->Bubble()) {
      bubble->SetTopic(0);
      bubble->Show();
    }
  }
  std::string Update() override {
    if (_isSwapDue && !_isSubstituted && Diet()->IsPrepared()) {
      _isSubstituted = true;
      Diet()->Substitute();
    }
    return _isSubstituted && _isShown ? Handler().ProcessAnchorsForState() : Name();
  }
  void Exit() override {
    const Handle<CharacterAnimatorEvents>& events = Handler().AnimatorEvents();
    if (events && events->VeganSwap) events->VeganSwap->Invoked.Remove(this, &CharacterVeganState::OnSwap);
    if (events && events->VeganComplete) events->VeganComplete->Invoked.Remove(this, &CharacterVeganState::OnComplete);
    if (Animators()) {
      Animators()->SetBool("IsEating", false);
      Animators()->ResetTrigger("Vegan");
    }
    if (const auto bubble = Diet()->Bubble()) bubble->Hide();
    if (!_isSubstituted) Diet()->IsPrepared() ? Diet()->Substitute() : Diet()->Abandon();
    CharacterRootState::Exit();
  }
  CharacterInteractions Allows() const override { return {}; }

 private:
  Ref<VeganDiet> Diet() const { return Handler().GetComponent<VeganDiet>(); }
  std::optional<HandSide> Refused() const {
    const Ref<RigHandlerVIX> hands = Rig().As<RigHandlerVIX>();
    return hands ? hands->HoldsRefused() : std::nullopt;
  }
  void OnSwap(const AnimatorStateEventArgs& arguments) {
    if (IsOwnBody(arguments.Animator)) _isSwapDue = true;
  }
  void OnComplete(const AnimatorStateMachineEventArgs& arguments) {
    if (IsOwnBody(arguments.Animator)) _isSwapDue = _isShown = true;
  }

  bool _isSwapDue = false, _isSubstituted = false, _isShown = false;
};

TYPE(CharacterVeganState, "Vantor.VIX.Characters.Controller.States.CharacterVeganState") {}
