// What data needs to open and close a room's editor, and to hear of it.
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "object/type.h"
#include "scene/component.h"

// Hands the doll's id and the doll itself to the room's editor service. The service is looked up
// at each call, so a service that is set after the button was made is still found, and without one
// the call does nothing.
class CharacterEditorOpenButton : public Component {
  DESCRIBED;

 public:
  void OpenCharacterEditor() {
    if (const auto editor = CoreServices::Get<ICharacterEditorService>())
      editor->OpenEditor(_characterID, _characterRoot);
  }

 private:
  std::string _characterID;
  Ref<SceneObject> _characterRoot;
};

// Needs neither id nor doll, since the service keeps the state of what is open.
class CharacterEditorCloseButton : public Component {
 public:
  void CloseCharacterEditor() {
    if (const auto editor = CoreServices::Get<ICharacterEditorService>()) editor->CloseEditor();
  }
};

// Passes on what the service tells, if there is one when it starts.
class CharacterEditorServiceEventBroadcaster : public Component {
  DESCRIBED;

 protected:
  void OnStart() override {
    const auto editor = CoreServices::Get<ICharacterEditorService>();
    // The lookup happens only here: without a service nothing is added, and the four events stay
    // silent.
    if (!editor) return;
    // Each lambda raises the event of the same stage and hands the service on, so a listener wired
    // to this component gets the argument that a listener of the service would get.
    editor->EditorOpening.Add(this, [this](auto told) { _editorOpening(told); });
    editor->EditorOpened.Add(this, [this](auto told) { _editorOpened(told); });
    editor->EditorClosing.Add(this, [this](auto told) { _editorClosing(told); });
    editor->EditorClosed.Add(this, [this](auto told) { _editorClosed(told); });
  }

 private:
  Event<Ref<ICharacterEditorService>> _editorOpening, _editorOpened, _editorClosing, _editorClosed;
};

// Data fills the fields and calls the method by the names given here, so a changed name has to be
// changed in the data as well.
TYPE(CharacterEditorOpenButton, "Vantor.Game.CharacterEditor.UI.CharacterEditorOpenButton") {
  type.Base<Component>();
  type.Field("CharacterID", &CharacterEditorOpenButton::_characterID);
  type.Field("CharacterRoot", &CharacterEditorOpenButton::_characterRoot);
  type.Method("OpenCharacterEditor", &CharacterEditorOpenButton::OpenCharacterEditor);
}
TYPE(CharacterEditorCloseButton, "Vantor.Game.CharacterEditor.UI.CharacterEditorCloseButton") {
  type.Base<Component>();
  type.Method("CloseCharacterEditor", &CharacterEditorCloseButton::CloseCharacterEditor);
}
TYPE(CharacterEditorServiceEventBroadcaster, "Vantor.Game.CharacterEditor.CharacterEditorServiceEventBroadcaster") {
  type.Base<Component>();
  type.Event("EditorOpening", &CharacterEditorServiceEventBroadcaster::_editorOpening);
  type.Event("EditorOpened", &CharacterEditorServiceEventBroadcaster::_editorOpened);
  type.Event("EditorClosing", &CharacterEditorServiceEventBroadcaster::_editorClosing);
  type.Event("EditorClosed", &CharacterEditorServiceEventBroadcaster::_editorClosed);
}
