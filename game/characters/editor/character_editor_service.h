#pragma once
// ICharacterEditorService: the room's switch for dressing one of its dolls. Whoever has to make way, or to look
// different afterwards, hears its events. Each room has its own; elsewhere there is none.
//
//   if (const auto editor = CoreServices::Get<ICharacterEditorService>()) editor->OpenEditor("Velvetine", doll);
#include <string>

#include "object/event.h"
#include "object/maths.h"

class FlowParameters;
class SceneObject;

class ICharacterEditorService {
 public:
  enum class EditorState : int32_t { Closed, Closing, Opened, Opening };

  virtual ~ICharacterEditorService() = default;
  Event<Ref<ICharacterEditorService>> EditorClosed, EditorClosing, EditorOpened, EditorOpening;

  virtual const std::string& CharacterID() const = 0;  // who was dressed last, until it is back in its room
  virtual void SetCharacterID(const std::string& id) = 0;
  virtual bool HasChanges() const = 0;  // since the editor opened
  virtual void SetHasChanges(bool hasChanges) = 0;
  virtual NameHash LastReactionTrigger() const = 0;  // how the doll has answered to its last piece
  virtual void SetLastReactionTrigger(NameHash trigger) = 0;
  virtual EditorState State() const = 0;

  virtual void CloseEditor() = 0;
  // `stageCharacter` is the doll itself, as it stands in the room, not its placeholder.
  virtual void OpenEditor(const std::string& characterID, Ref<SceneObject> stageCharacter) = 0;
};

struct CharacterEditorFlowActions {
  static constexpr const char *OpenView = "GO_TO_CHARACTER_EDITOR", *CloseView = "CLOSE";
};
struct CharacterEditorFlowParameters {
  static constexpr const char *Subject = "SUBJECT",  // std::string, the doll's id
      *StageCharacter = "STAGE_CHARACTER";           // Ref<SceneObject>
};

// A change of screens that does not come about is taken back, with its events: nothing waits for an editor that never
// opens. The device's back key, pressed while it opens, closes it as soon as it has.
class CharacterEditorService : public Object, public ICharacterEditorService {
 public:
  const std::string& CharacterID() const override { return _characterID; }
  void SetCharacterID(const std::string& id) override { _characterID = id; }
  bool HasChanges() const override { return _hasChanges; }
  void SetHasChanges(bool hasChanges) override { _hasChanges = hasChanges; }
  NameHash LastReactionTrigger() const override { return _lastReactionTrigger; }
  void SetLastReactionTrigger(NameHash trigger) override { _lastReactionTrigger = trigger; }
  EditorState State() const override { return _state; }
  void CloseEditor() override;
  void OpenEditor(const std::string& characterID, Ref<SceneObject> stageCharacter) override;

 private:
  using StateEvent = Event<Ref<ICharacterEditorService>> ICharacterEditorService::*;
  void Enter(EditorState state, StateEvent event);
  void Ask(const char* action, const FlowParameters& parameters, EditorState goal);
  void Settle(EditorState state);
  void WatchFlow();
  void OnBackKey() { _isToLeave = true; }
  void LeaveWhenOpen();

  EditorState _state = EditorState::Closed, _settled = EditorState::Closed;  // _settled: before what goes on now
  bool _isChanging = false;                                                  // the flow is doing what was asked for
  bool _isToLeave = false;
  std::string _characterID;
  bool _hasChanges = false;
  NameHash _lastReactionTrigger;
};
