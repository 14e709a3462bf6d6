#include "game/characters/dress_up/dress_up_buttons.h"

#include <map>

#include "game/characters/customization_set.h"
#include "game/characters/designs/open_clothing_designer.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/ui/buttons/vui_button.h"
#include "object/type.h"

TYPE(DressUpCloseButton, "Vantor.VIX.DressUp.DressUpCloseButton") {
  type.Base<Component>();
  type.Method("CloseCharacterEditor", &DressUpCloseButton::CloseCharacterEditor);
  type.Method("StartHintDelayTimer", &DressUpCloseButton::StartHintDelayTimer);
}
TYPE(DressUpClothingDesignerButton, "Vantor.VIX.DressUp.DressUpClothingDesignerButton") {
  type.Base<Component>();
  type.Field("Button", &DressUpClothingDesignerButton::_button);
  type.Method("OpenClothingDesigner", &DressUpClothingDesignerButton::OpenClothingDesigner);
}

static constexpr float HintDelayTime = 3;

DressUpCloseButton::DressUpCloseButton() : _hintDelayTimer(this, HintDelayTime) {
  _hintDelayTimer.Completed.Add(this, &DressUpCloseButton::PlayHint);
}

void DressUpCloseButton::StartHintDelayTimer() {
  _hintDelayTimer.Stop();
  _hintDelayTimer.Start();
}

void DressUpCloseButton::CloseCharacterEditor() {
  const auto appearance = CoreServices::Get<IAppearanceEditorService>();
  const Ref<CustomizationSet> outfit = appearance ? appearance->GetCustomizationSet() : nullptr;
  if (!appearance || (outfit && outfit->IsLoading())) return;
  _hintDelayTimer.Dispose();
  if (const auto editor = CoreServices::Get<ICharacterEditorService>()) editor->CloseEditor();
}

void DressUpClothingDesignerButton::Initialize(const std::string& characterId, const std::string& fromView) {
  static const std::map<std::string, std::string> s_actionMap{{"MAIN_FLOOR", "GO_TO_MAIN_FLOOR"},
                                                              {"DORMROOM", "GO_TO_DORMROOM"}};
  _characterId = characterId;
  if (const auto found = s_actionMap.find(fromView); found != s_actionMap.end()) _revertAction = found->second;
  OwnObject().SetActive(HasClothingDesigner());
}

void DressUpClothingDesignerButton::OpenClothingDesigner() {
  if (_button) _button->SetInteractable(false);
  ::OpenClothingDesigner(_characterId, _revertAction);
}
