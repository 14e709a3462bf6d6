#include "game/characters/editor/character_editor_service.h"

#include "game/core/time/update_runner.h"
#include "game/platform/system/back_button.h"
#include "game/ui/flow/flow_manager.h"

void CharacterEditorService::Enter(EditorState state, StateEvent event) {
  _state = state;
  (this->*event)(*this);
}

void CharacterEditorService::OpenEditor(const std::string& characterID, Ref<SceneObject> stageCharacter) {
  _characterID = characterID;
  _hasChanges = false;
  _isToLeave = false;
  const Ref<IButton> back = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().GetBackButton();
  if (back) back->Released.Add(this, &CharacterEditorService::OnBackKey);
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
  const Ref<IButton> back = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().GetBackButton();
  if (back) back->Released.Remove(this, &CharacterEditorService::OnBackKey);
  if (state == EditorState::Opened) {
    if (_isToLeave) UpdateRunner::UpdateCallback.Add(this, &CharacterEditorService::LeaveWhenOpen);
    return Enter(state, &ICharacterEditorService::EditorOpened);
  }
  if (_state == EditorState::Opening) Enter(EditorState::Closing, &ICharacterEditorService::EditorClosing);
  Enter(state, &ICharacterEditorService::EditorClosed);
}

// The flow says nothing of a screen that it could not open.
void CharacterEditorService::WatchFlow() {
  if (FlowManager::IsInstanceNull() || !FlowManager::Instance().IsBusy()) Settle(_settled);
}

// Screens cannot change while they change.
void CharacterEditorService::LeaveWhenOpen() {
  if (!FlowManager::IsInstanceNull() && FlowManager::Instance().IsBusy()) return;
  UpdateRunner::UpdateCallback.Remove(this, &CharacterEditorService::LeaveWhenOpen);
  if (std::exchange(_isToLeave, false) && _state == EditorState::Opened) CloseEditor();
}
