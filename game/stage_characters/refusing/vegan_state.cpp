// CharacterVeganState: a doll that holds food which it does not eat shakes its head, thinks of a leaf, and has
// something else in its hand.
#include "game/scene/attachments/attachment_graph.h"
#include "game/stage_characters/acting_state.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/character_menu.h"
#include "game/stage_characters/company/conversation_bubble.h"
#include "game/stage_characters/held/held_things.h"
#include "game/stage_characters/meals/doll_meals.h"
#include "game/stage_characters/refusing/vegan_diet.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"

class CharacterVeganState : public ActingState {
 public:
  bool IsFor(const CharacterHandler& handler) const override { return bool(handler.GetComponent<VeganDiet>()); }
  int ClaimStart(const std::string&) override { return Refused() ? 1 : 0; }
  void Enter() override {
    ActingState::Enter();
    const std::optional<HandSide> side = Refused();
    _isSubstituted = !side;
    _isSwapDue = false;
    if (!side) return;
    if (const auto menu = Handler().GetCharacterMenu()) menu->Hide(), menu->SetActive(false);
    const HeldThings& things = *Handler().GetComponent<HeldThings>();
    Diet()->Prepare(*things.Held(*side));
    const bool isShared = things.Held(HandSide::Left) == things.Held(HandSide::Right);
    if (Animators()) Animators()->SetInt("VeganSide", isShared ? 0 : *side == HandSide::Left ? -1 : 1);
    Act("Vegan", &CharacterAnimatorEvents::VeganComplete, {.While = "IsEating"});
    Hear(&CharacterAnimatorEvents::VeganSwap, [this] { _isSwapDue = true; });
    const auto bubble = Diet()->Bubble();
    if (!bubble || !IsActing()) return;
    bubble->SetTopic(0);
    bubble->Show();
  }
  std::string Update() override {
    const std::string next = ActingState::Update();
    if (_isSwapDue) Substitute();
    return next;
  }
  void Exit() override {
    if (const auto menu = Handler().GetCharacterMenu()) menu->SetActive(true);
    if (const auto bubble = Diet()->Bubble()) bubble->Hide();
    if (!_isSubstituted) Diet()->IsPrepared() ? Diet()->Substitute() : Diet()->Abandon();
    ActingState::Exit();
  }
  CharacterInteractions Allows() const override { return {}; }

 private:
  Ref<VeganDiet> Diet() const { return Handler().GetComponent<VeganDiet>(); }
  std::optional<HandSide> Refused() const {
    const auto meals = Handler().GetComponent<DollMeals>();
    return meals ? meals->HoldsRefused() : std::nullopt;
  }
  std::string Next() override {
    Substitute();
    return _isSubstituted ? Handler().ProcessAnchorsForState() : Name();
  }
  void Substitute() {
    if (_isSubstituted || !Diet()->IsPrepared()) return;
    _isSubstituted = true;
    Diet()->Substitute();
  }

  bool _isSwapDue = false, _isSubstituted = false;
};

TYPE(CharacterVeganState, "Vantor.VIX.Characters.Controller.States.CharacterVeganState") {}
