// CharacterHoverSolver: for what tickles a doll that it is held over: a powder brush. Let go there, the doll takes it.
//
//   { "type": "CharacterHoverSolver", "Reaction": "dolls/Powdering",
//     "SpeciallyAllowedAnchorTags": { "Tags": ["Seat"], "Mode": "Or" },     // there even with its hands full
//     "CallbackReceiver": "SolverCallbackReceiver" }
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/character_hover_reaction_data.h"
#include "game/stage_characters/hands/rig_handler_vix.h"
#include "game/stage_characters/solvers/character_solver.h"
#include "object/type.h"

// Comes near to dolls in some places also when they would not take what it is.
class CharacterSolverMakeup : public CharacterSolver {
  DESCRIBED;

 public:
  bool ValidateInteraction(const SolverInput& input) override {
    if (CharacterSolver::ValidateInteraction(input)) return true;
    if (!IsInSpecialPlace(*Hands())) return false;
    Place();
    return true;
  }

 protected:
  bool IsWelcome(const RigHandlerVIX& hands, const Collider& zone) const override {
    return CharacterSolver::IsWelcome(hands, zone) || IsInSpecialPlace(hands);
  }

 private:
  bool IsInSpecialPlace(const RigHandlerVIX& hands) const {
    const auto character = hands.GetComponent<CharacterHandler>();
    const Ref<IAnchor> anchor = character ? character->CurrentAnchor() : nullptr;
    return anchor && _speciallyAllowedAnchorTags.AreTagsMatching(AttachmentsExtensions::GetTags(*anchor, true));
  }
  TagComparison _speciallyAllowedAnchorTags;
};

class CharacterHoverSolver : public CharacterSolverMakeup {
  DESCRIBED;

 public:
  bool ValidateInteraction(const SolverInput& input) override {
    const bool isNear = CharacterSolverMakeup::ValidateInteraction(input);
    SetTickled(isNear ? Hands()->GetComponent<CharacterHandler>() : nullptr);
    return isNear;
  }
  void EndPreview() override {
    SetTickled({});
    CharacterSolverMakeup::EndPreview();
  }
  void ClearInformation() override {
    SetTickled({});
    CharacterSolverMakeup::ClearInformation();
  }

 private:
  void SetTickled(const Ref<CharacterHandler>& character) {
    if (character != _tickled) {
      if (_tickled) _tickled->OnHoverEnd();
      _tickled = character;
    }
    // Who is busy with an apple feels it afterwards.
    if (_tickled && _tickled->StateName() != "CharacterPropHoverState") _tickled->OnHoverStart(_reaction);
  }
  Handle<CharacterHoverReactionData> _reaction;
  Ref<CharacterHandler> _tickled;
};

TYPE(CharacterSolverMakeup, "Vantor.VIX.Characters.Solver.CharacterSolverMakeup") {
  type.Base<CharacterSolver>();
  type.Field("SpeciallyAllowedAnchorTags", &CharacterSolverMakeup::_speciallyAllowedAnchorTags);
}
TYPE(CharacterHoverSolver, "Vantor.VIX.Characters.Solver.CharacterHoverSolver") {
  type.Base<CharacterSolverMakeup>();
  type.Field("Reaction", &CharacterHoverSolver::_reaction);
}
