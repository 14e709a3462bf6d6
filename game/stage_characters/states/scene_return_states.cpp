// How a doll shows its new clothes when it is back in its room: once round, a hop and hearts. Who sits or has its hands
// full is simply dressed.
#include "game/characters/character_instance.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/core/time/update_runner.h"
#include "game/stage_characters/acting_state.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"
#include "render/particles/particles.h"

class CharacterSceneReturnState : public ActingState {
 public:
  void Exit() override {
    if (IsActing() && Handler().Hearts()) Handler().Hearts()->Stop();  // those that are still to come
    _nextState.clear();
    ActingState::Exit();
  }
  CharacterInteractions Allows() const override { return {.AnimateHeldItem = true}; }

 protected:
  void ShowOff() {
    const bool isSeated = Animators() && Animators()->GetFloat("Attached") > 0.5f;  // or lies, or is busy there
    if (isSeated || !Rig() || Rig()->IsHoldingAnything()) return;
    Act("ClothingDesignerPayoff", &CharacterAnimatorEvents::ClothingDesignerPayoffComplete);
    if (Handler().Hearts()) Handler().Hearts()->Play();
  }
  std::string Next() override { return _nextState.empty() ? Handler().HoldingOrIdleState() : _nextState; }

  std::string _nextState;
};

// From the wardrobe. The doll is in its room again before the other one, which was dressed, has left the screen: until
// then nobody sees it, nor what it holds, wherever it has its place.
class CharacterPostDressUpState : public CharacterSceneReturnState {
 public:
  int ClaimStart(const std::string& asked) override {
    const auto editor = CoreServices::Get<ICharacterEditorService>();
    const Ref<ICharacterInstance> doll = Handler().CharacterInstance();
    if (!editor || !doll || editor->CharacterID() != doll->ID()) return 0;
    editor->SetCharacterID("");
    if (editor->State() != ICharacterEditorService::EditorState::Closing && !editor->HasChanges()) return 0;
    _nextState = asked;
    _isBack = true;
    if (IsEditorOpen()) {
      UpdateRunner::LateUpdateCallback.Add(this, &CharacterPostDressUpState::KeepHidden);
      KeepHidden();
    }
    return 2;
  }

  void Enter() override {
    ActingState::Enter();
    if (!IsEditorOpen()) ShowClothes();
  }
  std::string Update() override {
    if (_isBack && !IsEditorOpen()) ShowClothes();
    return ActingState::Update();
  }

 private:
  static bool IsEditorOpen() {
    const auto editor = CoreServices::Get<ICharacterEditorService>();
    return editor && editor->State() != ICharacterEditorService::EditorState::Closed;
  }
  std::string Next() override { return _isBack ? Name() : CharacterSceneReturnState::Next(); }

  // Once: whoever comes into this state later has nothing new on.
  void ShowClothes() {
    const auto editor = CoreServices::Get<ICharacterEditorService>();
    if (!std::exchange(_isBack, false) || !editor || !editor->HasChanges()) return;
    editor->SetHasChanges(false);
    ShowOff();
  }

  // Also what comes back into its hands meanwhile.
  void KeepHidden() {
    if (IsEditorOpen()) {
      for (const Ref<Renderer>& renderer : Handler().GetAllBelow<Renderer>()) {
        if (!renderer->IsEnabled()) continue;
        renderer->SetEnabled(false);
        _hidden.push_back(renderer);
      }
      return;
    }
    UpdateRunner::LateUpdateCallback.Remove(this, &CharacterPostDressUpState::KeepHidden);
    for (const Ref<Renderer>& renderer : std::exchange(_hidden, {}))
      if (renderer) renderer->SetEnabled(true);
    if (Handler().CurrentState() != this) _isBack = false;
  }

  bool _isBack = false;  // and has not shown itself yet
  std::vector<Ref<Renderer>> _hidden;
};

// From the table where clothes are made.
class CharacterPostClothingDesignerState : public CharacterSceneReturnState {
 public:
  void Enter() override {
    ActingState::Enter();
    ShowOff();
  }
};

TYPE(CharacterPostDressUpState, "Vantor.VIX.Characters.Controller.States.CharacterPostDressUpState") {}
TYPE(CharacterPostClothingDesignerState, "Vantor.VIX.Characters.Controller.States.CharacterPostClothingDesignerState") {
}
