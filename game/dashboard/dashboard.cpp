#include "game/dashboard/dashboard.h"

#include <algorithm>

#include "assets/assets.h"
#include "canvas/drop_down.h"
#include "canvas/graphic.h"
#include "canvas/label.h"
#include "canvas/layout.h"
#include "canvas/scroll_view.h"
#include "game/core/services/core_services.h"
#include "game/dashboard/dashboard_configuration.h"
#include "game/ui/input/input_service.h"
#include "game/ui/input/input_system_handler.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"

TYPE(Dashboard, "Vantor.Debugging.Dashboard.Dashboard") {
  type.Base<Component>();
  type.Field("CanvasGroup", &Dashboard::_canvasGroup);
  type.Field("Display", &Dashboard::_display);
  type.Field("TabButton", &Dashboard::_tabButton);
  type.Field("TabDropdown", &Dashboard::_tabDropdown);
  type.Field("TabScrollView", &Dashboard::_tabScrollView);
  type.Field("FPSDisplay", &Dashboard::_fpsDisplay);
  type.Field("FPSBackground", &Dashboard::_fpsBackground);
  type.Method("Deactivate", &Dashboard::Deactivate);
  type.Method("OnLockedButtonFired", &Dashboard::OnLockedButtonFired);
  type.Method("OnDropdownChanged", &Dashboard::OnDropdownChanged);
}

namespace {
constexpr const char *InputSystem = "DashboardInput", *HomeTab = "Home";

std::vector<std::string> s_authorizedTabNames;
Handle<ContentTabs> s_tabs;
}  // namespace

struct DashboardReset {
  static void Run() {
    s_authorizedTabNames.clear();
    s_tabs = nullptr;
    Dashboard::s_current = nullptr;
    Dashboard::s_isLocked = false;
  }
};
static const SessionReset s_dashboardReset(&DashboardReset::Run);

void Dashboard::UpdateConfiguration(const DashboardConfiguration& configuration) {
  s_authorizedTabNames = configuration.AuthorizedTabNames;
  s_authorizedTabNames.emplace_back(HomeTab);
}

std::vector<Ref<ContentTab>> Dashboard::Contents() {
  if (!s_tabs) s_tabs = Packaged::Find<ContentTabs>("UI/Dashboard/Tabs");
  std::vector<Ref<ContentTab>> authorized;
  if (!s_tabs) return authorized;
  for (const auto& tab : s_tabs->Tabs())
    if (std::ranges::count(s_authorizedTabNames, tab->ContentName())) authorized.emplace_back(*tab);
  return authorized;
}

Ref<ContentTab> Dashboard::GetContent(std::string_view contentName) {
  for (const Ref<ContentTab>& tab : Contents())
    if (tab->ContentName() == contentName) return tab;
  return {};
}

void Dashboard::Prewarm() {
  for (const std::string& name : ContentTab::TabsToPrewarm()) {
    if (const Ref<ContentTab> tab = GetContent(name)) {
      tab->Load();
    } else {
      Log::Warning("The dashboard has no tab \"" + name + "\" to begin with");
    }
  }
}

void Dashboard::OnWake() {
  s_current = this;
  _display->SetActive(false);
}

void Dashboard::OnDestroyed() {
  for (const Ref<ContentTab>& tab : Contents()) tab->Save();
}

void Dashboard::Activate() {
  if (s_isLocked) return ResetLockState();
  if (_display->IsActive()) return;
  std::vector<std::string> names{"No Content Selected"};
  std::vector<Ref<ContentTab>> opened;
  for (const Ref<ContentTab>& tab : Contents()) {
    tab->Load();
    if (tab->DisplayInDashboard()) names.push_back(tab->ContentName());
    if (tab->TabIndex() >= 0) opened.push_back(tab);
  }
  _tabDropdown->SetOptions(std::move(names));
  std::ranges::stable_sort(opened, {}, [](const Ref<ContentTab>& tab) { return tab->TabIndex(); });
  for (const Ref<ContentTab>& tab : opened) AddTabButton(*tab);
  _display->SetActive(true);
  HoldGame(true);
  LoadContent(HomeTab);
}

void Dashboard::Deactivate() {
  if (!_display->IsActive()) return;
  UnloadContent();
  for (const Ref<ContentTab>& tab : Contents()) tab->Save();
  for (const TabButton& button : std::exchange(_tabButtons, {})) DestroyLater(button.Shown);
  _display->SetActive(false);
  s_isLocked ? SetLocked(false) : HoldGame(false);
}

// The game's own input is held, not only covered: who holds a mug puts it down, and the back key rests.
void Dashboard::HoldGame(bool holds) {
  const Ref<InputService> input = CoreServices::Get<InputService>();
  if (!holds) InputSystemHandler::DeactivateCurrentSystem();
  if (input) input->SetInputEnabled(!holds, "Dashboard", holds);
  if (holds) InputSystemHandler::ActivateSystem(InputSystem);
}

void Dashboard::SetLocked(bool isLocked) {
  s_isLocked = isLocked;
  _canvasGroup->SetAlpha(isLocked ? 0.3f : 1);
  _canvasGroup->SetInteractable(!isLocked);
  _canvasGroup->SetBlocksRaycasts(!isLocked);
}

void Dashboard::OnLockedButtonFired() {
  if (s_isLocked || !_display->IsActive()) return;
  SetLocked(true);
  HoldGame(false);
}

void Dashboard::ResetLockState() {
  if (!s_isLocked) return;
  SetLocked(false);
  HoldGame(true);
}

void Dashboard::LoadContent(const std::string& contentName) {
  const Ref<ContentTab> tab = GetContent(contentName);
  if (!tab || tab == _activeTab) return;
  UnloadContent();
  _activeTab = tab;
  tab->Load();
  AddTabButton(*tab);
  SelectTabButton(contentName);

  tab->LoadElements(_tabScrollView->Viewport->OwnObject());
  if (!tab->Content()) return;
  _tabScrollView->Content = tab->Content()->GetComponent<CanvasRect>();
  _tabScrollView->SetVerticalPosition(1);
}

void Dashboard::UnloadContent() {
  _tabScrollView->Content = nullptr;
  const Ref<ContentTab> tab = std::exchange(_activeTab, nullptr);
  if (!tab) return;
  tab->UnloadElements();
  tab->Save();
}

void Dashboard::OnDropdownChanged(int option) {
  const std::string name = _tabDropdown->Options()[size_t(option)];
  SelectTabButton("");
  UnloadContent();
  LoadContent(name);
}

void Dashboard::AddTabButton(ContentTab& tab) {
  const std::string name = tab.ContentName();
  if (std::ranges::count(_tabButtons, name, &TabButton::TabName)) return;
  SceneObject& shown = Copy(*_tabButton, {.Parent = _tabButton->Parent()});
  shown.SetName(name);
  shown.GetBelow<Label>(Inactive::Include)->SetText(name);
  shown.GetComponent<Button>()->Clicked.Add(this, [this, name] { LoadContent(name); });
  shown.Find("Close")->GetComponent<Button>()->Clicked.Add(this, [this, name] { OnTabRemoveFired(name); });
  shown.SetActive(true);
  tab.SetTabIndex(int(_tabButtons.size()));
  _tabButtons.push_back({name, shown});
}

// The chosen one cannot be pressed again, which is how it looks different.
void Dashboard::SelectTabButton(const std::string& contentName) {
  for (const TabButton& button : _tabButtons)
    button.Shown->GetComponent<Button>()->SetInteractable(button.TabName != contentName);
  const auto& options = _tabDropdown->Options();
  const auto option = std::ranges::find(options, contentName);
  _tabDropdown->SetQuietly(option == options.end() ? 0 : int(option - options.begin()));
  const auto chosen = std::ranges::find(_tabButtons, contentName, &TabButton::TabName);
  if (chosen == _tabButtons.end() || _tabButtons.size() < 2) return;
  CanvasRect& row = *_tabButton->Parent()->GetComponent<CanvasRect>();
  Layout::Rebuild(row);
  row.GetAbove<ScrollView>()->SetHorizontalPosition(float(chosen - _tabButtons.begin()) /
                                                    float(_tabButtons.size() - 1));
}

// Its page stays open.
void Dashboard::OnTabRemoveFired(const std::string& contentName) {
  const auto removed = std::ranges::find(_tabButtons, contentName, &TabButton::TabName);
  if (removed == _tabButtons.end()) return;
  DestroyLater(removed->Shown);
  _tabButtons.erase(removed);
  if (const Ref<ContentTab> tab = GetContent(contentName)) tab->SetTabIndex(-1);
  for (size_t i = 0; i < _tabButtons.size(); ++i)
    if (const Ref<ContentTab> tab = GetContent(_tabButtons[i].TabName)) tab->SetTabIndex(int(i));
}

void Dashboard::ToggleFPSDisplay(bool on) { _fpsDisplay->SetActive(on); }
void Dashboard::ToggleFPSDisplayBackground(bool on) { _fpsBackground->GetComponent<Image>()->SetEnabled(on); }
bool Dashboard::GetFPSDisplayState() const { return _fpsDisplay->IsActiveItself(); }
bool Dashboard::GetFPSDisplayBackgroundState() const { return _fpsBackground->GetComponent<Image>()->IsEnabled(); }
