#include "game/promotion/tray/cross_promo_drawer.h"

#include <algorithm>
#include <limits>

#include "assets/assets.h"
#include "game/ads/road/road_to_map.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/network/internet_reachability.h"
#include "game/promotion/apps/creative.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/network/creatives_configuration.h"
#include "game/promotion/tray/cross_promo_controller.h"
#include "game/promotion/tray/cross_promo_ui.h"
#include "game/ui/flow/flow_manager.h"

Event<> CrossPromoDrawer::ConfigurationUpdated, CrossPromoDrawer::TrayOpened, CrossPromoDrawer::TrayClosed;
Event<const std::vector<std::string>&> CrossPromoDrawer::OnCrossPromoControllerCloseAction;

TYPE(CrossPromoDrawer, "Vantor.CrossPromo.CrossPromoDrawer") { type.Base<Component>(); }

// What is known from an earlier run comes inside the call, and a page may wait for it: the start is counted first.
void CrossPromoDrawer::Load() {
  IncrementAndSaveCounter(LaunchCountKey);
  if (!FlowManager::IsInstanceNull())
    FlowManager::Instance().RedirectAction.Add(this, &CrossPromoDrawer::LeadToLandingPage);
  _configuration = DynamicConfiguration::Create<CrossPromoConfiguration>();
  _configuration->Updated.Add(this, &CrossPromoDrawer::OnConfigurationUpdated);
  _keptPictures.Announce();
  _configuration->ServerResponseReceived.Add(this,
                                             [this] { _keptPictures.Tell(_configuration->GetRemoteTextureUris()); });
  _configuration->Load();
}

int32_t CrossPromoDrawer::IncrementAndSaveCounter(const std::string& key) {
  const int32_t count = SaveManager::Instance().Load(key, 0);
  const int32_t next = count >= std::numeric_limits<int32_t>::max() - 1 ? 0 : count + 1;
  SaveManager::Instance().Save(key, next);
  return next;
}

void CrossPromoDrawer::OnConfigurationUpdated() {
  if (_configuration->Enabled && !_configuration->SkipLandingPage) FetchPictures();
  if (!std::exchange(_isReady, true)) ConfigurationUpdated();
}

void CrossPromoDrawer::FetchPictures() const { PictureDownloads().Fetch(_configuration->GetRemoteTextureUris()); }

bool CrossPromoDrawer::ShouldSkipLocation(const std::string& name) const {
  const auto location = _configuration->LocationAt(name);
  return location && SaveManager::Instance().Load(LaunchCountKey, 1) < location->SkipUntilSessionCount;
}

bool CrossPromoDrawer::HasFetchedIcons() const {
  return std::ranges::any_of(_configuration->AppDetails(),
                             [](const std::string& app) { return Creative::IconOf(app).IsFetched(); });
}

// The first map of a run, whatever leads to it: no later one has the page. What parents are to be told comes before.
void CrossPromoDrawer::LeadToLandingPage(const ActionNode& action, std::string& viewKey) {
  if (action.View != "MAIN_MENU" || !viewKey.empty() || RoadToMap::IsWarningDue()) return;
  if (std::exchange(_hasLedToMap, true)) return;
  const auto location = _configuration->LocationAt(CrossPromoConfiguration::LandingPage);
  if (_isReady && _configuration->Enabled && !_configuration->SkipLandingPage && location && location->Enabled &&
      !ShouldSkipLocation(CrossPromoConfiguration::LandingPage) && UserPreferences::AdvertisementsEnabled() &&
      VantorInternetReachability::Instance().IsInternetReachable() && HasFetchedIcons())
    viewKey = "LANDING_PAGE";
}

void CrossPromoDrawer::Enable(const std::string& location) {
  if (!_configuration->Enabled || ShouldSkipLocation(location) || !UserPreferences::AdvertisementsEnabled())
    return Disable();
  if (_controller) return _controller->Enable(location);
  if (!std::exchange(_location, location).empty()) return;
  const Request<Handle<Template>> load = Assets::Load<Template>("Prefabs/CrossPromoController");
  load.Completed().Add(this, &CrossPromoDrawer::OnTemplateLoaded);
}

void CrossPromoDrawer::OnTemplateLoaded(const Request<>& loaded) {
  const Handle<Template> tray = loaded.As<Handle<Template>>().Result();
  const std::string location = std::exchange(_location, "");
  if (!tray || location.empty()) return;
  _controller = Copy(tray->Root(), {.Parent = OwnObject()}).GetComponent<CrossPromoController>();
  _controller->Ui().TrayOpened.Add(this, [] { TrayOpened(); });
  _controller->Ui().TrayClosed.Add(this, [] { TrayClosed(); });
  _controller->OnCrossPromoControllerCloseAction.Add(
      this, [](const std::vector<std::string>& apps) { OnCrossPromoControllerCloseAction(apps); });
  _controller->Enable(location);
}

void CrossPromoDrawer::Disable() {
  _location.clear();
  if (_controller) _controller->Disable();
  if (_configuration->DestroyCrossPromoOnDisable) DestroyLater(Ref<SceneObject>(OwnObject()));
}

void CrossPromoDrawer::SetVisible(bool visible, bool instant) {
  if (_controller) _controller->Ui().SetVisible(visible, instant);
}

void CrossPromoDrawer::CloseGate() {
  if (_controller) _controller->CloseGate();
}

class CrossPromoInitializer : public ModuleInitializer<> {
  DESCRIBED;

 protected:
  void InitializeModule() override {
    CrossPromoDrawer::Instance().Load();
    OnSuccess();
  }
  bool IsModuleInitialized() const override { return !CrossPromoDrawer::IsInstanceNull(); }
};

TYPE(CrossPromoInitializer, "Vantor.CrossPromo.CrossPromoInitializer") { type.Base<ModuleInitializer<>>(); }
