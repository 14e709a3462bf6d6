#include "game/grownups/device/ratings_monitor.h"

#include <algorithm>

#include "data/text.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/grownups/device/rate_this_app_manager.h"
#include "game/grownups/device/total_playtime.h"
#include "game/grownups/settings/advertisements.h"
#include "game/persistence/configurations/configuration_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

TYPE(RatingsMonitor, "Vantor.VIX.Ratings.RatingsMonitor") {
  type.Base<Component>();
  type.Field("SelfInitializeAfterLoadingScreen", &RatingsMonitor::_selfInitializeAfterLoadingScreen);
}

std::function<int()> TotalPlaytime;

namespace {
constexpr const char *Dollhouse = "Dollhouse", *MainMenu = "MainMenu";

struct Minutes {
  float MinAppTime, FireTime;
};
std::optional<Minutes> s_minutes;  // read once a run
int s_playtimeLastTriggered = 0;
const SessionReset s_monitorReset([] {
  s_minutes.reset();
  s_playtimeLastTriggered = 0;
  TotalPlaytime = nullptr;
});

const Minutes& Configured() {
  const ConfigurationManager& settings = ConfigurationManager::Instance();
  if (!s_minutes)
    s_minutes = {settings.GetFloatValue("RTAMinimumAppTime", 15), settings.GetFloatValue("RTAFireTime", 10)};
  return *s_minutes;
}

int MinutesPlayed() { return TotalPlaytime ? TotalPlaytime() : 0; }
}  // namespace

bool VIXRatingsHelper::CanFireRTA() { return Configured().FireTime != 0; }

float VIXRatingsHelper::TimeUntilNextRTA() {
  const float played = float(MinutesPlayed());
  return std::max(
      {0.0f, Configured().MinAppTime - played, Configured().FireTime - (played - float(s_playtimeLastTriggered))});
}

// The first look of a run only sets the starting point.
bool VIXRatingsHelper::TriggerRTA() {
  const int played = MinutesPlayed();
  if (s_playtimeLastTriggered == 0) {
    s_playtimeLastTriggered = played;
    return false;
  }
  const bool isTime =
      float(played) >= Configured().MinAppTime && float(played - s_playtimeLastTriggered) >= Configured().FireTime;
  if (!CanFireRTA() || !isTime) return false;
  s_playtimeLastTriggered = played;
  return RateThisAppManager::Instance().TriggerPopup();
}

void RatingsMonitor::OnWake() {
  if (!_selfInitializeAfterLoadingScreen) return;
  if (!IsLoadingScreenActive()) return void(Initialize());
  CoreServices::Get<ILoadingScreensService>()->LoadingScreenHidden.Add(this, &RatingsMonitor::OnLoadingScreenHidden);
}

void RatingsMonitor::OnLoadingScreenHidden() {
  CoreServices::Get<ILoadingScreensService>()->LoadingScreenHidden.Remove(this, &RatingsMonitor::OnLoadingScreenHidden);
  Initialize();
}

bool RatingsMonitor::Initialize() {
  const bool wasTriggered = TriggerRta();
  if (VIXRatingsHelper::CanFireRTA()) {
    const float seconds = VIXRatingsHelper::TimeUntilNextRTA() * 60;
    _fireTimer = std::make_unique<AutoTimer>(this, seconds);
    _fireTimer->Completed.Add(this, &RatingsMonitor::OnTimerCompleted);
    if (seconds > 0) _fireTimer->Start();
  }
  if (const auto contexts = CoreServices::Get<IStageContextService>()) {
    if (!contexts->IsActive({Dollhouse})) _inBlockingContext = true;
    contexts->ContextChanged.Add(this, &RatingsMonitor::OnContextChanged);
  }
  Ref<View> view = GetAbove<View>();  // it may still be opening
  if (!view && !FlowManager::IsInstanceNull()) view = FlowManager::Instance().CurrentView();
  if (view && view->OwnObject().Name() == MainMenu)
    GameEventDispatcher::AddEventHandler<ViewGameEvent>(this, &RatingsMonitor::OnViewGameEvent);
  return wasTriggered;
}

bool RatingsMonitor::TriggerRta() {
  const bool wasTriggered = !IsLoadingScreenActive() && VIXRatingsHelper::TriggerRTA();
  Restart(VIXRatingsHelper::TimeUntilNextRTA() * 60);
  return wasTriggered;
}

void RatingsMonitor::Restart(float seconds) {
  if (!_fireTimer) return;
  _fireTimer->Reset();
  _fireTimer->SetDuration(seconds);
  _fireTimer->Start();
}

void RatingsMonitor::OnTimerCompleted() {
  constexpr float Rest = 30;  // seconds
  if (_inBlockingContext) return;
  // Behind a shop window nobody would see it, and it would stand before whoever closes that.
  const auto advertisements = CoreServices::Get<IAdvertisements>();
  if (advertisements && advertisements->IsAttemptingToShowAd()) return Restart(Rest);
  TriggerRta();
}

void RatingsMonitor::TryAgain() {
  _inBlockingContext = false;
  if (_fireTimer && _fireTimer->IsCompleted()) TriggerRta();
}

void RatingsMonitor::OnContextChanged(const StageContext& context, ContextChangeType change) {
  if (Compare(context.ID, Dollhouse, TextOrder::IgnoreCase) != 0) return;
  if (change == ContextChangeType::Suspended) _inBlockingContext = true;
  if (change == ContextChangeType::Resumed) TryAgain();
}

void RatingsMonitor::OnViewGameEvent(const ViewGameEvent& event) {
  if (!event.View || event.View->OwnObject().Name() != MainMenu) return;
  const bool isInFront = event.EventType == ViewEventType::ViewOpened || event.EventType == ViewEventType::FocusGained;
  isInFront ? TryAgain() : void(_inBlockingContext = true);
}

void RatingsMonitor::OnDestroyed() {
  if (_fireTimer) _fireTimer->Dispose();
  if (const auto contexts = CoreServices::Get<IStageContextService>())
    contexts->ContextChanged.Remove(this, &RatingsMonitor::OnContextChanged);
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenHidden.Remove(this, &RatingsMonitor::OnLoadingScreenHidden);
  GameEventDispatcher::RemoveEventHandler<ViewGameEvent>(this, &RatingsMonitor::OnViewGameEvent);
}
