#include "game/dollhouse/map/main_menu_view.h"

#include "assets/assets.h"
#include "game/ads/interstitials/interstitials.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/core/time/delay_call.h"
#include "game/dollhouse/map/main_menu_button.h"
#include "game/grownups/device/ratings_monitor.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/input/input_service.h"
#include "game/ui/loading/loading_transitions.h"
#include "loop/session.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(MainMenuView, "Vantor.VIX.UI.MainMenuView") {
  type.Base<View>();
  type.Field("MainMenuButtons", &MainMenuView::_mainMenuButtons);
  type.Field("SettingsButton", &MainMenuView::_settingsButton);
  type.Field("RatingsMonitor", &MainMenuView::_ratingsMonitor);
  type.Field("EntryInterstitialComponent", &MainMenuView::_entryInterstitialComponent);
  type.Field("NameRibbon", &MainMenuView::_nameRibbon);
  type.Field("NameOnPicture", &MainMenuView::_nameOnPicture);
  type.Event("Entered", &MainMenuView::Entered);
}

namespace {
const SessionReset s_mapReset([] { MainMenuView::s_haveEnteredView = false; });
constexpr const char *SpawnPointKey = "SPAWN_POINT", *TouchLockId = "WorldMapTouchLockId";
}  // namespace

void MainMenuView::SetTouch(bool enabled) {
  if (const auto input = CoreServices::Get<InputService>()) input->SetInputEnabled(enabled, TouchLockId, true);
}

void MainMenuView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  Scenes::SetActive(OwnObject().GetScene());
  if (!VoiceoverManager::IsInstanceNull()) VoiceoverManager::Instance().Stop();
  ShowName();
  if (const auto localization = CoreServices::Get<ILocalizationService>())
    localization->LocaleUpdated.Add(this, &MainMenuView::ShowName);
  if (IsLoadingScreenActive()) {
    const auto screens = CoreServices::Get<ILoadingScreensService>();
    screens->LoadingScreenHidden.Add(this, &MainMenuView::OnMapOpened);
    screens->HideScreen();
  } else {
    OnMapOpened();
  }
  SetTouch(true);
  ListenToButtons(true);  // rooms answer as soon as a finger reaches them, long before all has settled
}

// Nothing stops fingers here: one that is down already has seen its room.
void MainMenuView::OnMapOpened() {
  StopWaitingForLoadingScreen();
  if (MainMenuButton::IsReleased) {
    s_haveEnteredView = true;
    return GoToRoom();
  }
  if (FromViewKey == "SETTINGS") return;
  DelayCall::ByOneFrame(this, [this] { CheckForPopups(); });
  Entered();
}

// From the second visit on something may show by itself, unless grown-ups are asked for a rating, or a room is chosen.
void MainMenuView::CheckForPopups() {
  const bool wasEntered = std::exchange(s_haveEnteredView, true);
  if (MainMenuButton::IsReleased) return;
  const bool wereAsked = _ratingsMonitor && _ratingsMonitor->Initialize();
  if (wasEntered && !wereAsked && _entryInterstitialComponent) _entryInterstitialComponent->PrepareAd();
}

void MainMenuView::OnViewOpened() {
  View::OnViewOpened();
  ListenToButtons(true);
  Assets::ExpectRoom();
}

void MainMenuView::OnFocusGain() {
  View::OnFocusGain();
  ListenToButtons(true);
}

void MainMenuView::LoseFocus(const FlowParameters& parameters) {
  ListenToButtons(false);
  View::LoseFocus(parameters);
}

void MainMenuView::CloseView(const FlowParameters& parameters) {
  ListenToButtons(false);
  View::CloseView(parameters);
}

void MainMenuView::OnViewClosed() {
  StopWaitingForLoadingScreen();
  ListenToButtons(false);
  SetTouch(true);
  View::OnViewClosed();
}

void MainMenuView::ListenToButtons(bool listens) {
  for (const Ref<MainMenuButton>& button : _mainMenuButtons) {
    if (!button) continue;
    button->Released.Remove(this, &MainMenuView::OnWorldMapButtonReleased);
    if (listens) button->Released.Add(this, &MainMenuView::OnWorldMapButtonReleased);
  }
}

void MainMenuView::OnWorldMapButtonReleased(const std::string& flowAction, const std::string& spawnPoint) {
  SetTouch(false);
  if (_settingsButton) _settingsButton->SetActive(false);
  _chosenAction = flowAction;
  _chosenSpawnPoint = spawnPoint;
  if (!IsLoadingScreenActive()) GoToRoom();  // else once that one has gone
}

void MainMenuView::GoToRoom() {
  FlowParameters parameters;
  if (!_chosenSpawnPoint.empty()) parameters.Set(SpawnPointKey, _chosenSpawnPoint);
  if (!LoadingScreenTransitionOperation::Execute(_chosenAction, parameters)) return OnStayed();
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenHidden.Add(this, &MainMenuView::OnStayed);
}

// The room did not open, and the map must not stay locked.
void MainMenuView::OnStayed() {
  StopWaitingForLoadingScreen();
  MainMenuButton::IsReleased = false;
  if (_settingsButton) _settingsButton->SetActive(true);
  SetTouch(true);
}

void MainMenuView::StopWaitingForLoadingScreen() {
  const auto screens = CoreServices::Get<ILoadingScreensService>();
  if (!screens) return;
  screens->LoadingScreenHidden.Remove(this, &MainMenuView::OnMapOpened);
  screens->LoadingScreenHidden.Remove(this, &MainMenuView::OnStayed);
}

void MainMenuView::ShowName() {
  if (_nameRibbon) _nameRibbon->SetActive(TranslatedText("APP_TITLE", _nameOnPicture) != _nameOnPicture);
}
