#include "game/promotion/tray/cross_promo_controller.h"

#include <algorithm>
#include <cmath>

#include "game/core/services/format.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/network/internet_reachability.h"
#include "game/promotion/apps/activity_collector.h"
#include "game/promotion/apps/app_page.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/promotion/tray/cross_promo_drawer.h"
#include "game/promotion/tray/cross_promo_ui.h"
#include "game/promotion/tray/drawer_user_activity.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/touch/widgets/lists/scroll_item_controller.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(CrossPromoItem, "Vantor.CrossPromo.CrossPromoItem") {
  type.Base<ScrollDataItem>();
  type.Field("Image", &CrossPromoItem::_image);
  type.Field("Size", &CrossPromoItem::_size);
}
TYPE(CrossPromoScrollData, "Vantor.CrossPromo.CrossPromoScrollData") { type.Base<ScrollData>(); }
TYPE(CrossPromoController, "Vantor.CrossPromo.CrossPromoController") {
  type.Base<Component>();
  type.Field("CrossPromoUI", &CrossPromoController::_crossPromoUI);
  type.Field("ScrollItemController", &CrossPromoController::_scrollItemController);
  type.Field("ItemTemplate", &CrossPromoController::_itemTemplate);
  type.Field("ScrollSpeed", &CrossPromoController::_scrollSpeed);
}

namespace {
constexpr const char *Automatic = "automatic", *ByPlayer = "player", *StartOpen = "startOpen";
constexpr float Rest = 3;  // seconds after which the list scrolls by itself

CrossPromoConfiguration& Configuration() { return CrossPromoDrawer::Instance().Configuration(); }
}  // namespace

void CrossPromoItem::SetTextures(const Handle<Texture>& icon, const Handle<Texture>& mask,
                                 const Handle<Texture>& highlight) {
  _ageGateImage = icon;
  if (!icon) return;
  ShowIcon(*_image, icon, _size);
  FrameIcon(*_image->OwnMaterials().at(0), mask, highlight);
}

void CrossPromoScrollData::RefreshComponentList() {
  ScrollData::RefreshComponentList();
  std::erase_if(ComponentList, [](const Ref<ScrollDataItem>& item) { return !item->OwnObject().IsActiveItself(); });
}

void CrossPromoController::OnWake() {
  _crossPromoUI->TrayButtonFired.Add(this, &CrossPromoController::OnTrayButtonFired);
  _crossPromoUI->Invisible.Add(this, [this](bool) { StopScrolling(); });
  _crossPromoUI->TrayScaleChange.Add(this, &CrossPromoController::OnTrayScaleChange);
  _scrollItemController->ItemFired.Add(this, &CrossPromoController::OnIconItemFired);
  _scrollItemController->ListTouched.Add(this, &CrossPromoController::OnListTouched);
  _gate.Closed.Add(this, &CrossPromoController::OnGateClosed);
  VantorInternetReachability::Instance().ReachabilityChanged.Add(this,
                                                                 &CrossPromoController::OnInternetReachabilityChanged);
}

// ---- Where it is ----

void CrossPromoController::Enable(const std::string& locationName) {
  const std::shared_ptr<CrossPromoLocation> location = Configuration().LocationAt(locationName);
  if (!location)
    return Log::Error(
        Format("Location '{0}' was triggered to be Enabled but that location was not found in the "
               "CrossPromo.json",
               locationName));
  if (location == _currentLocation)
    return Log::Error(
        Format("Location '{0}' has already been Enabled and another Enable on this location was "
               "attempted. Make sure to call Disable() before trying to Enable another location.",
               locationName));
  if (_currentLocation) Disable();
  if (!location->Enabled) return;
  _currentLocation = location;
  _currentLocationName = locationName;
  _crossPromoUI->SetToAnchor(location->TrayOrientation);
  _crossPromoUI->Configure(Configuration());
  if (!location->TrayIsAvailable()) return;
  ++location->CurrentCountTrayWasAvailable;
  if (!VantorInternetReachability::Instance().IsInternetReachable()) return;
  _pauseAutoOpen = false;
  EvaluateStartState(_state);
  if (_state == TrayState::SHOW) return;  // it looks for its icons by itself
  _showingIcons.Stop();
  _showingIcons = StartRoutine(ShowIcons());
}

void CrossPromoController::Disable() {
  _pauseAutoOpen = true;
  _gate.SuppressUntilLeft(false);
  if (!_crossPromoUI->IsVisible()) _crossPromoUI->SetVisible(true, true);
  Close(Automatic, TrayState::HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON);
  _currentLocation = nullptr;
  _currentLocationName.clear();
}

void CrossPromoController::EvaluateStartState(TrayState otherwise) {
  const bool countsLaunches = _currentLocation->FrequencyCountType == FrequencyType::LAUNCHES;
  const int32_t count = SaveManager::Instance().Load(
      countsLaunches ? CrossPromoDrawer::LaunchCountKey : CrossPromoDrawer::GameLoopsCountKey, 0);
  const std::optional<TrayState> state = _currentLocation->StartState(count);
  if (state != TrayState::SHOW) return ChangeState(state.value_or(otherwise));
  ++_currentLocation->CurrentCountTrayStartedOpen;
  Open(StartOpen);
}

// ---- Open and closed ----

void CrossPromoController::Open(const char* reason) {
  _openReason = reason;
  _openTime.BeginInMilliseconds();
  VantorTelemetry::LogEvent("DisplayCrossPromoDrawer", {{"location", _currentLocationName},
                                                        {"open_reason", reason},
                                                        {"nb_icon_displayed", std::to_string(_numberOfActiveItems)}});
  ChangeState(TrayState::SHOW);
}

void CrossPromoController::Close(const char* reason, TrayState state) {
  if (_state == TrayState::SHOW)
    VantorTelemetry::LogEvent(
        "CloseCrossPromoDrawer",
        {{"location", _currentLocationName},
         {"duration", std::to_string(int64_t(std::nearbyint(_openTime.EndInMilliseconds() / 1000)))},
         {"open_reason", _openReason},
         {"close_reason", reason},
         {"nb_icon_displayed", std::to_string(_numberOfActiveItems)},
         {"nb_icon_tapped", std::to_string(_tappedApps.size())}});
  ChangeState(state);
}

bool CrossPromoController::TrayHasContent() const { return _hasIcons || !Configuration().HideTrayIfNoContent; }

void CrossPromoController::ChangeState(TrayState state) {
  if (std::exchange(_state, state) == state) return;
  if (state == TrayState::SHOW) {
    DownloadTextures();
    return ShowPanels();
  }
  using enum TrayState;
  _autoOpenTimer = 0;
  OnCrossPromoControllerCloseAction(std::exchange(_tappedApps, {}));
  StopScrolling();
  _crossPromoUI->Hide(
      {.Immediately = state == HIDE_IMMEDIATE_WITH_TRAY_BUTTON || state == HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON,
       .HidesButton =
           state == HIDE_WITHOUT_TRAY_BUTTON || state == HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON || !TrayHasContent()});
}

// While there is nothing in it yet, the last icon to come opens it.
void CrossPromoController::ShowPanels() {
  if (!TrayHasContent()) return;
  _scrollTimer = Rest;
  _crossPromoUI->Show(_currentLocation->AllowTrayToClose);
}

void CrossPromoController::OnTrayButtonFired() {
  if (!_currentLocation) return;
  if (_state != TrayState::SHOW) return Open(ByPlayer);
  if (_currentLocation->AllowTrayToClose) Close(ByPlayer, TrayState::HIDE_WITH_TRAY_BUTTON);
}

void CrossPromoController::OnInternetReachabilityChanged(bool isReachable) {
  if (!_currentLocation) return;
  _pauseAutoOpen = !isReachable;
  if (isReachable) {
    ChangeState(TrayState::HIDE_WITH_TRAY_BUTTON);
    return DownloadTextures();
  }
  _gate.Close();
  if (const Ref<IAppDistributor> store = VantorNetworkService::Distributor()) store->CloseStore();
  _showingIcons.Stop();
  Close(Automatic, TrayState::HIDE_WITHOUT_TRAY_BUTTON);
}

void CrossPromoController::OnUpdate() {
  if (!_currentLocation) return;
  if (_state == TrayState::SHOW) {
    if (!_crossPromoUI->IsTrayOpen() || !_crossPromoUI->IsVisible() || !Configuration().AutoScrollingEnabled ||
        _scrolling || !_scrollItemController->IsScrollable() || !_scrollItemController->IsLoopable() ||
        _scrollItemController->IsScrolling())
      return;
    _scrollTimer += Time::Delta();
    if (_scrollTimer > Rest) _scrolling = StartRoutine(ScrollByItself());
  } else if (!_pauseAutoOpen && Configuration().AutoOpenTime > 0) {
    _autoOpenTimer += Time::Delta();
    if (_autoOpenTimer > Configuration().AutoOpenTime) Open(Automatic);
  }
}

// ---- Its icons ----

// What an earlier run has fetched is there in a moment; what comes now is seen when the drawer opens next.
void CrossPromoController::DownloadTextures() {
  CrossPromoDrawer::Instance().FetchPictures();
  Configuration().Load();
  Configuration().SaveAppCycleSettings();
  _showingIcons.Stop();
  _showingIcons = StartRoutine(ShowIcons());
}

Routine CrossPromoController::ShowIcons() {
  for (const std::string& app : Configuration().AppDetails()) {
    if (std::ranges::count(_items, app, &std::pair<std::string, Ref<CrossPromoItem>>::first) > 0) continue;
    SceneObject& object = Copy(_itemTemplate->Root(), {.Parent = _scrollItemController->GetScrollData()->OwnObject()});
    object.SetActive(false);
    const Ref<CrossPromoItem> item = object.GetComponent<CrossPromoItem>();
    item->ItemID = app;
    _items.emplace_back(app, item);
  }
  const auto maskLoad = Creative::Named(Configuration().MaskImagePath).LoadTexture();
  const auto highlightLoad = Creative::Named(Configuration().HighlightImagePath).LoadTexture();
  std::vector<Request<Handle<Texture>>> loads;
  for (const auto& [app, item] : _items) {
    item->Icon = Configuration().IsListed(app) ? Creative::IconOf(app) : Creative();
    loads.push_back(item->Icon.IsFetched() ? item->Icon.LoadTexture() : Request<Handle<Texture>>());
  }
  const Handle<Texture> mask = co_await maskLoad;
  const Handle<Texture> highlight = co_await highlightLoad;
  for (size_t i = 0; i < loads.size(); ++i) {
    const Request<Handle<Texture>> load = loads[i];
    const Handle<Texture> icon = co_await load;
    _items[i].second->SetTextures(icon, mask, highlight);
  }
  UpdateScrollData();
}

void CrossPromoController::UpdateScrollData() {
  std::vector<std::string> displayed;
  bool hasChanged = false;
  for (const auto& [app, item] : _items) {
    const bool isShown = bool(item->AgeGateImage());
    if (isShown) displayed.push_back(app);
    hasChanged |= item->OwnObject().IsActiveItself() != isShown;
    item->OwnObject().SetActive(isShown);
  }
  if (hasChanged) {
    _scrollItemController->GetScrollData()->RefreshComponentList();
    _scrollItemController->ResetScrollController();
  }
  const bool hadContent = TrayHasContent();
  _numberOfActiveItems = int(displayed.size());
  _hasIcons = !displayed.empty();
  DrawerUserActivity::AddTelemetry("nb_icons_displayed", std::to_string(displayed.size()));
  DrawerUserActivity::AddTelemetry("list_icons_displayed", ActivityCollector::Join(displayed, ""));
  if (!_currentLocation) return;
  if (!TrayHasContent()) return Close(Automatic, TrayState::HIDE_WITHOUT_TRAY_BUTTON);
  if (hadContent) return;
  if (_state == TrayState::SHOW) return ShowPanels();
  EvaluateStartState(std::exchange(_state, TrayState::HIDE_WITHOUT_TRAY_BUTTON));  // as it was, with nothing in it
}

void CrossPromoController::OnTrayScaleChange() { _scrollItemController->ResetScrollController(); }

void CrossPromoController::StopScrolling() {
  _scrollTimer = 0;
  if (!_scrolling && !_scrollItemController->IsScrolling()) return;
  _scrolling.Stop();
  if (!_scrollItemController->IsScrollingMomentum()) _scrollItemController->StopScroll();
}

// It comes into motion slowly, and goes on until a finger or its end stops it.
Routine CrossPromoController::ScrollByItself() {
  constexpr float Acceleration = 2;  // seconds
  for (float passed = 0; passed < Acceleration;) {
    passed += Time::Delta();
    const float speed = _scrollSpeed * std::clamp(passed / Acceleration, 0.01f, 1.0f);
    _scrollItemController->CurrentScrollBehaviour()->ScrollLoop(speed, true);
    co_await NextFrame();
  }
}

// ---- A tap on a game ----

void CrossPromoController::OnIconItemFired(const std::string& app) {
  const auto found = std::ranges::find(_items, app, &std::pair<std::string, Ref<CrossPromoItem>>::first);
  const auto details = VantorNetworkCreativesConfiguration::GetAppMetadata(app);
  if (found == _items.end() || !details || !_currentLocation || _gate.IsOpen()) return;
  if (!details->HasPage()) return;
  const CrossPromoItem& item = *found->second;
  const int position = int(found - _items.begin()) + 1;
  _tappedApp = app;
  _tappedApps.push_back(app);
  AgeGateTelemetry::AddProperty(AgeGateTelemetry::ParentPositionNumber, std::to_string(position));
  DrawerUserActivity::AddDrawerAppTappedPosition(position);
  DrawerUserActivity::AddTelemetry("app_name", item.Icon.Name.substr(0, item.Icon.Name.find('_')));
  DrawerUserActivity::AddTelemetry("app_name_details", item.Icon.Name);
  DrawerUserActivity::IconTapped(app, item.Icon.Name);
  VantorTelemetry::LogEvent("TapIconCrossPromoDrawer", {{"app", app}});
  if (!Configuration().ShowAgeGate || _gate.IsSuppressed()) return OpenProductPage();
  _gate.Show({.EntryPoint = "Drawer",
              .EntryPointDetails = _currentLocationName,
              .HubType = "Drawer",
              .AppName = app,
              .CreativeName = item.Icon.Name,
              .Icon = Configuration().ShowAgeGateImage ? item.AgeGateImage() : Handle<Texture>(),
              .Title = details->EndCardText,
              .IsAddress = !details->Url.empty(),
              .Layer = {},
              .MessageDelay = Configuration().AgeGateMessageDisplayDelay,
              .FiringLocation = _currentLocationName});
}

void CrossPromoController::OnGateClosed(AgeGateChallengeResult result) {
  if (result != AgeGateChallengeResult::Success || !_currentLocation) return;
  _gate.SuppressUntilLeft(Configuration().SuppressExitGate);
  OpenProductPage();
}

void CrossPromoController::OpenProductPage() {
  const auto details = VantorNetworkCreativesConfiguration::GetAppMetadata(_tappedApp);
  if (!details) return;
  const AppPage page{.StoreKey = details->StoreKey,
                     .Url = details->Url,
                     .Medium = "Ico",
                     .Place = "Dra_" + _currentLocationName,
                     .Source = "Drawer"};
  DrawerUserActivity::PromptStore(page.CampaignName());
  DrawerUserActivity::OpenVNPromptDrawer();
  page.Open();
}
