#include "game/characters/dress_up/dress_up_buttons.h"

#include <map>

#include "game/characters/customization_set.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"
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

namespace {
constexpr float HintDelayTime = 3;
constexpr const char* DesignerAction = "GO_TO_CLOTHING_DESIGNER";
}  // namespace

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
  OwnObject().SetActive(bool(FlowManager::Instance().Definitions().FindAction(DesignerAction)));
}

void DressUpClothingDesignerButton::OpenClothingDesigner() {
  if (_button) _button->SetInteractable(false);
  if (FlowManager::Instance().IsBusy()) Log::Error("Opening ClothingDesigner while FlowManager is busy.", this);
  FlowParameters parameters{{"REVERT_ACTION", _revertAction}, {"CHARACTER_ID", _characterId}};
  if (const auto regions = CoreServices::Get<StageRegions>()) {
    parameters.Add("FROM_ROOM_ID", regions->ActiveRoom().Value());
  } else {
    Log::Error("No region service found. This shouldn't happen", this);
  }
  StageLoadingScreenTransitionOperation::Execute(DesignerAction, parameters);
}
