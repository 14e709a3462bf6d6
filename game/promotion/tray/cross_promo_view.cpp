// CrossPromoView: the landing page, the garden before the house. It has one large play button, which leads into the
// house, and the drawer of the maker's other games at its lower edge.
//
//   "CrossPromoView": { "PlayButton": "Canvas/SafeArea/Play/VUIButton", "Cover": "Canvas/Backdrop/Cover/Image" }
#include <algorithm>

#include "canvas/graphic.h"
#include "device/app.h"
#include "game/ads/road/road_to_map.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/persistence/saves/save_manager.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/promotion/tray/cross_promo_drawer.h"
#include "game/promotion/tray/drawer_user_activity.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/dialogs/vui_view.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/time.h"
#include "object/type.h"

class CrossPromoView : public VUIView {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewClosed() override;

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  static bool ShouldSkipLandingPage();
  void ConfigurationUpdated();
  void OnPlay() { _isLeaving = true; }
  void OnAppPaused(bool isPaused);
  void LeadOn();

  Ref<VUIButton> _playButton;
  Ref<Graphic> _cover;  // fades away, behind the button
  float _fadeTimer = 0, _fadeDuration = 1;
  bool _isLeaving = false;
};

TYPE(CrossPromoView, "Vantor.CrossPromo.CrossPromoView") {
  type.Base<VUIView>();
  type.Field("PlayButton", &CrossPromoView::_playButton);
  type.Field("Cover", &CrossPromoView::_cover);
}

namespace {
constexpr const char* TimeSpent = "CrossPromo.CrossPromoScene.TimeSpent";
}  // namespace

bool CrossPromoView::ShouldSkipLandingPage() {
  if (!CrossPromoDrawer::IsReady()) return false;
  const CrossPromoDrawer& drawer = CrossPromoDrawer::Instance();
  return drawer.Configuration().SkipLandingPage || drawer.ShouldSkipLocation(CrossPromoConfiguration::LandingPage);
}

void CrossPromoView::OnWake() {
  VUIView::OnWake();
  if (CrossPromoDrawer::IsReady())
    _fadeDuration = CrossPromoDrawer::Instance().Configuration().CrossPromoSceneFadeInTime;
  DrawerUserActivity::AddTelemetry("entry_point", CrossPromoConfiguration::LandingPage);
  if (SaveManager::Instance().Load(CrossPromoDrawer::LaunchCountKey, 0) == 2)
    VantorTelemetry::LogEvent("LandingPageSession2");
  _playButton->Released.Add(this, &CrossPromoView::OnPlay);
  App::Paused.Add(this, &CrossPromoView::OnAppPaused);
}

void CrossPromoView::OnViewLoaded(const FlowParameters& parameters) {
  VUIView::OnViewLoaded(parameters);
  RoadToMap::HideCurtain();
  _isLeaving = ShouldSkipLandingPage();
  if (_isLeaving) return;
  VantorTelemetry::StartTimedEvent(TimeSpent);
  VantorTelemetry::LogEvent("CrossPromo.CrossPromoScene.Impressions");
  if (CrossPromoDrawer::IsReady()) return ConfigurationUpdated();
  CrossPromoDrawer::ConfigurationUpdated.Add(this, &CrossPromoView::ConfigurationUpdated);
}

void CrossPromoView::ConfigurationUpdated() {
  CrossPromoDrawer::ConfigurationUpdated.RemoveAll(this);
  CrossPromoDrawer::Instance().Enable(CrossPromoConfiguration::LandingPage);
}

void CrossPromoView::OnUpdate() {
  if (_fadeTimer < _fadeDuration) {
    _fadeTimer += Time::Delta();
    _cover->SetTintAlpha(std::max(0.0f, 1 - _fadeTimer / _fadeDuration));
  } else if (_cover->OwnObject().IsActive()) {
    _cover->OwnObject().SetActive(false);
  }
  if (_isLeaving) LeadOn();
}

void CrossPromoView::OnAppPaused(bool isPaused) {
  if (!isPaused || _isLeaving || State() == ViewStateId::Closed) return;
  const Ref<IAppDistributor> store = VantorNetworkService::Distributor();
  DrawerUserActivity::AddTelemetry("close_reason", store && store->StoreViewActive() ? "PromptOpen" : "CloseApp");
  _isLeaving = true;
}

// Asks until the flow can take it: a busy one drops what it is asked. A gate in front goes first.
void CrossPromoView::LeadOn() {
  if (FlowManager::IsInstanceNull() || FlowManager::Instance().IsBusy()) return;
  if (FlowManager::Instance().CurrentView().Get() == this) {
    FlowManager::Instance().TriggerAction("NEXT_ACTION");
  } else if (!CrossPromoDrawer::IsInstanceNull()) {
    CrossPromoDrawer::Instance().CloseGate();
  }
}

void CrossPromoView::OnViewClosed() {
  _isLeaving = false;
  VantorTelemetry::EndTimedEvent(TimeSpent);
  CrossPromoDrawer::ConfigurationUpdated.RemoveAll(this);
  if (!CrossPromoDrawer::IsInstanceNull()) CrossPromoDrawer::Instance().Disable();
  DrawerUserActivity::CloseVNLandingPage();
  AgeGateTelemetry::ClearAgeGateTelemetry();
  VUIView::OnViewClosed();
}
