#include "game/characters/editor/character_editor_service.h"

#include "game/core/time/update_runner.h"
#include "game/ui/flow/flow_manager.h"

void CharacterEditorService::Enter(EditorState state, StateEvent event) {
  _state = state;
  (this->*event)(*this);
}

void CharacterEditorService::OpenEditor(const std::string& characterID, Ref<SceneObject> stageCharacter) {
  _characterID = characterID;
  _hasChanges = false;
  Enter(EditorState::Opening, &ICharacterEditorService::EditorOpening);
  Ask(CharacterEditorFlowActions::OpenView,
      {{CharacterEditorFlowParameters::Subject, characterID},
       {CharacterEditorFlowParameters::StageCharacter, stageCharacter}},
      EditorState::Opened);
}

void CharacterEditorService::CloseEditor() {
  Enter(EditorState::Closing, &ICharacterEditorService::EditorClosing);
  Ask(CharacterEditorFlowActions::CloseView, {}, EditorState::Closed);
}

void CharacterEditorService::Ask(const char* action, const FlowParameters& parameters, EditorState goal) {
  if (FlowManager::IsInstanceNull()) return;
  const Ref<CharacterEditorService> self(*this);  // the room may close meanwhile
  const auto displayed = [self, goal] {
    if (self) self->Settle(goal);
  };
  if (FlowManager::Instance().TriggerAction(action, parameters, displayed)) {
    _isChanging = true;
    UpdateRunner::UpdateCallback.Add(this, &CharacterEditorService::WatchFlow);
  } else if (!_isChanging) {  // else it is a second tap, and the first one is being answered
    Settle(_settled);
  }
}

void CharacterEditorService::Settle(EditorState state) {
  _isChanging = false;
  UpdateRunner::UpdateCallback.Remove(this, &CharacterEditorService::WatchFlow);
  _settled = state;
  if (state == EditorState::Opened) return Enter(state, &ICharacterEditorService::EditorOpened);
  if (_state == EditorState::Opening) Enter(EditorState::Closing, &ICharacterEditorService::EditorClosing);
  Enter(state, &ICharacterEditorService::EditorClosed);
}

// The flow says nothing of a screen that it could not open.
void CharacterEditorService::WatchFlow() {
  if (FlowManager::IsInstanceNull() || !FlowManager::Instance().IsBusy()) Settle(_settled);
}
