// CharacterEditorContextManager: as long as a doll is dressed, the room's own context rests.
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/scene/contexts/stage_contexts.h"
#include "object/log.h"
#include "object/type.h"

// Pushes a stage context when the editor begins to open and pops it once the editor is closed. It
// listens from OnEnabled to OnDisabled, and does nothing where the editor service or the context
// service is absent. An opening that is taken back ends in EditorClosed too, which undoes the
// push.
class CharacterEditorContextManager : public Component {
 protected:
  void OnEnabled() override {
    const auto editor = CoreServices::Get<ICharacterEditorService>();
    if (!editor) return;
    editor->EditorOpening.Add(this, &CharacterEditorContextManager::OnEditorOpening);
    editor->EditorClosed.Add(this, &CharacterEditorContextManager::OnEditorClosed);
  }
  void OnDisabled() override {
    const auto editor = CoreServices::Get<ICharacterEditorService>();
    if (!editor) return;
    editor->EditorOpening.Remove(this, &CharacterEditorContextManager::OnEditorOpening);
    editor->EditorClosed.Remove(this, &CharacterEditorContextManager::OnEditorClosed);
  }

 private:
  static inline const StageContext s_context{"CharacterEditor"};

  void OnEditorOpening() {
    const auto contexts = CoreServices::Get<IStageContextService>();
    if (contexts && !contexts->IsActive(s_context)) contexts->PushContext(s_context);  // a second tap opens nothing
  }
  void OnEditorClosed() {
    const auto contexts = CoreServices::Get<IStageContextService>();
    if (!contexts) return;
    // PopContext is not told which context to take away, so it is called only while s_context is
    // active; otherwise the contexts stay as they are.
    if (contexts->IsActive(s_context)) {
      contexts->PopContext();
    } else {
      Log::Error("Trying to pop CharacterEditorContext while it is not active. Revisit flow.", this);
    }
  }
};

TYPE(CharacterEditorContextManager, "Vantor.VIX.CharacterEditor.CharacterEditorContextManager") {
  type.Base<Component>();
}
