// CharacterPropHoverState: something tickles the doll, a powder brush. When that has gone, it shows how it looks now.
#include "assets/template.h"
#include "game/stage_characters/acting_state.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/character_hover_reaction_data.h"
#include "game/visuals/animators/animator_handler.h"
#include "loop/request.h"
#include "object/random.h"
#include "object/type.h"

using HoverData = CharacterHoverReactionData;

TYPE(HoverData::ReactionType, "Vantor.VIX.Characters.Reactions.CharacterHoverReactionData.ReactionType") {
  type.Member("Makeup", HoverData::ReactionType::Makeup);
}
TYPE(HoverData::PostReactionType, "Vantor.VIX.Characters.Reactions.CharacterHoverReactionData.PostReactionType") {
  type.Member("SoCute", HoverData::PostReactionType::SoCute);
}
TYPE(HoverData, "Vantor.VIX.Characters.Reactions.CharacterHoverReactionData") {
  type.Base<Asset>();
  type.Field("ReactionTypePool", &HoverData::_reactionTypePool);
  type.Field("PostReactionPool", &HoverData::_postReactionPool);
  type.Field("VfxReference", &HoverData::_vfxReference);
}

namespace {
template <class Reaction>
int DrawReaction(const std::vector<Reaction>& pool) {
  return pool.empty() ? HoverData::None : int(pool[Random::Range(0, int(pool.size()))]);
}
}  // namespace

int HoverData::GetReaction() const { return DrawReaction(_reactionTypePool); }
int HoverData::GetPostReaction() const { return DrawReaction(_postReactionPool); }

class CharacterPropHoverState : public ActingState {
 public:
  ~CharacterPropHoverState() override { _effect.Release(); }
  void Enter() override {
    ActingState::Enter();
    BeginHover();
  }
  std::string Update() override {
    if (Handler().HoverReaction()) {
      if (_isOver) BeginHover();  // once more
      return Name();
    }
    if (!_isOver) EndHover();
    return HasMore() ? ActingState::Update() : Next();
  }
  void Exit() override {
    if (IsActing()) _effect.Release();
    if (Animators()) Animators()->SetInt("PostHoverReactionType", HoverData::None);  // whatever still plays ends
    ActingState::Exit();
  }
  CharacterInteractions Allows() const override {
    return {.AnimateHeldItem = true, .HoldItems = true, .BeHovered = true};
  }

 protected:
  std::string Next() override {
    const std::string next = Handler().HoldingOrIdleState();
    return next == "CharacterIdleState" ? Handler().ProcessAnchorsForState() : next;
  }

 private:
  void BeginHover() {
    _isOver = false;
    _effect.Release();
    _reaction = Handler().HoverReaction();
    if (!_reaction || !Animators()) return;
    Animators()->SetInt("HoverType", _reaction->GetReaction());
    Animators()->SetInt("PostHoverReactionType", _reaction->GetPostReaction());
    Act("Hover", &CharacterAnimatorEvents::PostHoverReactionComplete, {.While = "IsHoveringReaction"});
  }
  void EndHover() {
    _isOver = true;
    if (Animators()) Animators()->SetBool("IsHoveringReaction", false);
    if (HasMore() && _reaction && _reaction->VfxReference().HasKey())
      _effect = _reaction->VfxReference().Instantiate({.Parent = Handler().OwnObject(), .Pose = Keep::Local});
  }
  bool HasMore() const { return Animators() && Animators()->GetInt("PostHoverReactionType") != HoverData::None; }

  Handle<HoverData> _reaction;
  Request<Ref<SceneObject>> _effect;
  bool _isOver = false;
};

TYPE(CharacterPropHoverState, "Vantor.VIX.Characters.Controller.States.CharacterPropHoverState") {}
