// Small tabs about the game itself: other views in the place of some, the interface for films, colours for testers.
#include "animation/camera_rig.h"
#include "assets/template.h"
#include "canvas/label.h"
#include "canvas/selectable.h"
#include "canvas/toggle.h"
#include "game/core/services/core_services.h"
#include "game/dashboard/alternate_stages.h"
#include "game/dollhouse/dollhouse_ui.h"
#include "game/grownups/settings/settings_button.h"
#include "game/promotion/button/hub_button_view_components.h"
#include "game/scene/registry/registry_service.h"
#include "game/ui/flow/flow_manager.h"
#include "game/visuals/outlines/interaction_colors.h"
#include "object/type.h"

class AlternateStagesTabBuilder : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  static void RefreshUI(const std::string& viewKey, Label& state);
  Ref<Label> _defaultText;
  Ref<SceneObject> _button;  // switched off: each view has a copy
};

class MarketingToolsUI : public Component {
  DESCRIBED;

 public:
  void SetCameraScrollingStatus(bool isEnabled);
  void SetDollhouseUIStatus(bool isEnabled);
  void SetMainMenuUIStatus(bool isEnabled);

 protected:
  void OnWake() override;

 private:
  Ref<Toggle> _scrolling, _dollhouse, _mainMenu;
};

class GeneralDebuggingContentTabUI : public Component {
  DESCRIBED;

 public:
  void ToggleDebugColors(bool useDebug);

 protected:
  void OnWake() override;

 private:
  Ref<Toggle> _debugColorsToggle;
};

TYPE(AlternateStagesTabBuilder, "Vantor.VIX.Debugging.AlternateStagesTabBuilder") {
  type.Base<Component>();
  type.Field("DefaultText", &AlternateStagesTabBuilder::_defaultText);
  type.Field("Button", &AlternateStagesTabBuilder::_button);
}
TYPE(MarketingToolsUI, "Vantor.VIX.Marketing.MarketingToolsUI") {
  type.Base<Component>();
  type.Field("Scrolling", &MarketingToolsUI::_scrolling);
  type.Field("Dollhouse", &MarketingToolsUI::_dollhouse);
  type.Field("MainMenu", &MarketingToolsUI::_mainMenu);
  type.Method("SetCameraScrollingStatus", &MarketingToolsUI::SetCameraScrollingStatus);
  type.Method("SetDollhouseUIStatus", &MarketingToolsUI::SetDollhouseUIStatus);
  type.Method("SetMainMenuUIStatus", &MarketingToolsUI::SetMainMenuUIStatus);
}
TYPE(GeneralDebuggingContentTabUI, "Vantor.VIX.Debugging.GeneralDebuggingContentTabUI") {
  type.Base<Component>();
  type.Field("DebugColorsToggle", &GeneralDebuggingContentTabUI::_debugColorsToggle);
  type.Method("ToggleDebugColors", &GeneralDebuggingContentTabUI::ToggleDebugColors);
}

void AlternateStagesTabBuilder::OnWake() {
  const auto service = CoreServices::Get<AlternateStagesRedirect>();
  if (!service)
    return _defaultText->SetText("The AlternateStagesRedirect service was missing and the tab failed to build.");
  if (service->GetRedirects().empty()) return;
  _defaultText->OwnObject().SetActive(false);
  for (const auto& [viewKey, alternates] : service->GetRedirects()) {
    SceneObject& button = Copy(*_button, {.Parent = _button->Parent()});
    button.SetName(viewKey);
    button.Find("Word")->GetComponent<Label>()->SetText(viewKey);
    const Ref<Label> state = button.Find("State")->GetComponent<Label>();
    RefreshUI(viewKey, *state);
    button.GetComponent<Button>()->Clicked.Add(this, [key = viewKey, state] {
      CoreServices::Get<AlternateStagesRedirect>()->ChooseNext(key);
      RefreshUI(key, *state);
    });
    button.SetActive(true);
  }
}

void AlternateStagesTabBuilder::RefreshUI(const std::string& viewKey, Label& state) {
  const std::string alternate = CoreServices::Get<AlternateStagesRedirect>()->AlternateOf(viewKey);
  state.SetText(alternate.empty() ? "Disabled" : alternate);
  state.SetOwnColor(alternate.empty() ? Color(1, 0, 0) : Color(0, 1, 0));
}

namespace {
template <class T>
Ref<T> InRoom(const char* key) {
  const auto registry = CoreServices::Get<IRegistryService>();
  const Ref<SceneObject> object = registry ? registry->Get<SceneObject>(key) : nullptr;
  return object ? object->GetComponent<T>() : Ref<T>();
}

Ref<SceneObject> SettingsButtonOfMap() {
  const auto view = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().CurrentViewNode();
  if (!view || view->Key != "MAIN_MENU") return {};
  const auto button = FlowManager::Instance().CurrentView()->GetBelow<VUISettingsButton>(Inactive::Include);
  return button ? Ref<SceneObject>(button->OwnObject()) : nullptr;
}

void SetHubButton(bool isEnabled) {
  const Ref<View> view = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().CurrentView();
  const auto button = view ? view->GetBelow<VantorNetworkHubButtonViewComponent>(Inactive::Include) : nullptr;
  if (button) button->SetEnabled(isEnabled);
}
}  // namespace

void MarketingToolsUI::SetCameraScrollingStatus(bool isEnabled) {
  if (const auto camera = InRoom<VirtualCamera>("StageVirtualCamera")) camera->SetEnabled(isEnabled);
}

void MarketingToolsUI::SetDollhouseUIStatus(bool isEnabled) {
  const auto screen = InRoom<DollhouseUI>("DollhouseUI");
  if (!screen) return;
  screen->SetVisible(isEnabled);
  SetHubButton(isEnabled);
}

void MarketingToolsUI::SetMainMenuUIStatus(bool isEnabled) {
  const Ref<SceneObject> button = SettingsButtonOfMap();
  if (!button) return;
  button->SetActive(isEnabled);
  SetHubButton(isEnabled);
}

// As the last tester has left it.
void MarketingToolsUI::OnWake() {
  const auto camera = InRoom<VirtualCamera>("StageVirtualCamera");
  const auto screen = InRoom<DollhouseUI>("DollhouseUI");
  const Ref<SceneObject> button = SettingsButtonOfMap();
  _scrolling->SetQuietly(!camera || camera->IsEnabled());
  _dollhouse->SetQuietly(!screen || screen->IsVisible());
  _mainMenu->SetQuietly(!button || button->IsActiveItself());
}

void GeneralDebuggingContentTabUI::OnWake() {
  if (const auto visuals = CoreServices::Get<InteractionVisualsService>())
    _debugColorsToggle->SetQuietly(visuals->IsDebugging);
}

void GeneralDebuggingContentTabUI::ToggleDebugColors(bool useDebug) {
  if (const auto visuals = CoreServices::Get<InteractionVisualsService>()) visuals->IsDebugging = useDebug;
}
