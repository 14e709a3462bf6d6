// The module that shows the maker's other games. One word of the server leads to the next: the games, where they may be
// shown, and whether and where anything may be shown at all. Without them nothing of it exists. Only minutes of play
// are counted in any case; their record is opened by LaunchTelemetryAction (telemetry/play).
#include "game/ads/play_time/play_time_tracker_events.h"
#include "game/ads/road/road_to_map.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/platform/network/internet_reachability.h"
#include "game/promotion/apps/cross_promotion_service.h"
#include "game/promotion/apps/kept_pictures.h"
#include "game/promotion/network/creatives_configuration.h"
#include "game/promotion/network/distribution_configuration.h"
#include "object/type.h"

class VantorNetworkCrossPromotionInitializer : public ModuleInitializer<> {
  DESCRIBED;

 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return bool(CoreServices::Get<ICrossPromotionService>()); }
  void OnUnloaded() override;

 private:
  void LoadCreatives();
  void OnCreativesKnown();
  void OnDistributionKnown();
  void OnAdvertisementsReady();

  std::vector<Handle<ModuleInitializer<>>> _withGames;  // as soon as there are games: the tray, services
  std::vector<Handle<ModuleInitializer<>>> _withAds;    // when all services are ready: the more-apps button
  Handle<VantorNetworkCreativesConfiguration> _creatives;
  KeptPictures _keptPictures;  // none; but the modules that have some begin one after another
};

TYPE(VantorNetworkCrossPromotionInitializer, "Vantor.VantorNetwork.VantorNetworkCrossPromotionInitializer") {
  type.Base<ModuleInitializer<>>();
  type.Field("WithGames", &VantorNetworkCrossPromotionInitializer::_withGames);
  type.Field("WithAds", &VantorNetworkCrossPromotionInitializer::_withAds);
}

void VantorNetworkCrossPromotionInitializer::InitializeModule() {
  CoreServices::Own<ICrossPromotionService>(std::make_unique<CrossPromotionService>());
  _keptPictures = {};
  _keptPictures.Announce();
  VantorInternetReachability::Instance().ReachabilityChanged.Add(
      this, &VantorNetworkCrossPromotionInitializer::LoadCreatives);
  LoadCreatives();
  PlayTimeTrackerEvents::StartTimer();
  OnSuccess();
}

void VantorNetworkCrossPromotionInitializer::OnUnloaded() {
  ModuleInitializer<>::OnUnloaded();
  _creatives = nullptr;
}

void VantorNetworkCrossPromotionInitializer::LoadCreatives() {
  if (_creatives || !VantorInternetReachability::Instance().IsInternetReachable()) return;
  _creatives = DynamicConfiguration::Create<VantorNetworkCreativesConfiguration>();
  _creatives->Updated.Add(this, &VantorNetworkCrossPromotionInitializer::OnCreativesKnown);
  _creatives->Load();
}

void VantorNetworkCrossPromotionInitializer::OnCreativesKnown() {
  _creatives->Updated.RemoveAll(this);
  VantorNetworkDistributionUtility::Updated.Add(this, &VantorNetworkCrossPromotionInitializer::OnDistributionKnown);
  VantorNetworkDistributionUtility::LoadConfiguration();
}

void VantorNetworkCrossPromotionInitializer::OnDistributionKnown() {
  VantorNetworkDistributionUtility::Updated.RemoveAll(this);
  AdvertisementHelper::AdvertisementsReady.Add(this, &VantorNetworkCrossPromotionInitializer::OnAdvertisementsReady);
  for (const Handle<ModuleInitializer<>>& module : _withGames) module->Initialize();
  AdvertisementHelper::Initialize();
  RoadToMap::Open();
}

void VantorNetworkCrossPromotionInitializer::OnAdvertisementsReady() {
  AdvertisementHelper::AdvertisementsReady.RemoveAll(this);
  for (const Handle<ModuleInitializer<>>& module : _withAds) module->Initialize();
  // Which pictures a game has is known from an earlier run, too, but may have changed since.
  if (_creatives->DidReceiveDataFromServer()) _keptPictures.Tell({});
}
