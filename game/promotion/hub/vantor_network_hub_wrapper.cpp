/*
 * Brings the hub into the advertisement system as one more service. The initializer registers the
 * wrapper, and the wrapper's Initialize creates one service object that outlives scene loads and
 * puts it into CoreServices, where handlers and readiness questions find it. A handler asks that
 * service to cache or play, and the outcome comes back through the event HubAdStatusUpdated, which
 * OnAdStatusReceived turns into success or failure of the request. A hub opened by button and one
 * shown as an interstitial share this path and differ in the telemetry they write.
 */
#include "game/promotion/hub/vantor_network_hub_wrapper.h"

#include <algorithm>

#include "data/text.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/services/core_services.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/platform/network/internet_reachability.h"
#include "game/promotion/hub/user_activity.h"
#include "game/promotion/hub/vantor_network_hub_ad_service.h"
#include "game/promotion/network/vantor_network_service.h"
#include "object/type.h"
#include "scene/scenes.h"

// One request: makes a hub ready, or shows the one that is.
class VantorNetworkHubAdHandler : public AdHandler {
  DESCRIBED;

 protected:
  void LoadInterstitialAd(const std::string&) override { Load(); }
  void LoadVideoAd(const std::string&) override { Load(); }
  void LoadHubButtonAd(const std::string&) override { Load(); }
  void CallService() override;
  void OnCallbackReceived(AdStatusListener& listener) override;
  void EndShow() override;
  void CleanUpHandler() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Load();
  void OnAdStatusReceived(AdvertisementServiceStatus status);
  void OnAdDisplayed();
  void OnAdDismissed();
  bool IsForButton() const { return AdType() == AdConfig::AdType::HubButton; }

  // Taken from CoreServices in OnEnabled and null if no service was registered by then, so the
  // methods below test it before use.
  Ref<VantorNetworkHubAdService> _hubs;
};

TYPE(VantorNetworkHubAdHandler, "Vantor.VantorNetwork.VantorNetworkHubAdHandler") { type.Base<AdHandler>(); }
TYPE(VantorNetworkHubInitializer, "Vantor.VantorNetwork.VantorNetworkHubInitializer") {
  type.Base<ModuleInitializer<>>();
}

// The handler listens between OnEnabled and OnDisabled; RemoveAll(this) takes back what is added
// here, so a handler that is enabled again does not hear a status twice.
void VantorNetworkHubAdHandler::OnEnabled() {
  _hubs = CoreServices::Get<VantorNetworkHubAdService>();
  if (_hubs) _hubs->HubAdStatusUpdated.Add(this, &VantorNetworkHubAdHandler::OnAdStatusReceived);
}
void VantorNetworkHubAdHandler::OnDisabled() {
  if (_hubs) _hubs->HubAdStatusUpdated.RemoveAll(this);
}

// The outcome of CacheAd is not read here but arrives as a status in OnAdStatusReceived. Without a
// service no status could come, so the request fails at once.
void VantorNetworkHubAdHandler::Load() { _hubs ? _hubs->CacheAd(AdBeingProcessed()) : CacheFailed(""); }

void VantorNetworkHubAdHandler::CallService() {
  AdHandler::CallService();
  const char* reason = IsForButton() ? "Player" : "Automatic";
  UserActivity::AddToHubTelemetry("open_reason", reason);
  // A button leaves Trigger and "icon_button_tapped" as they are; an automatic show overwrites
  // both before PlayAd, so that the hub opens with the new values.
  if (!IsForButton()) {
    VantorNetworkHubAdService::Trigger = HubTrigger::Automatic;
    UserActivity::AddToHubTelemetry("icon_button_tapped", reason);
  }
  // A refused PlayAd ends the request as failed; after an accepted one, AdDisplayed and
  // AdDismissed carry it on.
  if (!_hubs || !_hubs->PlayAd()) AdShowFailed(AdRewardInfo::RewardResult::None);
}

void VantorNetworkHubAdHandler::OnAdStatusReceived(AdvertisementServiceStatus status) {
  // The service's event is shared by the enabled handlers, so one without a request must ignore
  // it, or it would report a result for an ad it did not ask for.
  if (!IsRequestInProgress()) return;
  switch (status) {
    case AdvertisementServiceStatus::AdCacheSucess: return CacheSuccess("");
    case AdvertisementServiceStatus::AdCacheFailed: return CacheFailed("");
    case AdvertisementServiceStatus::AdDisplayed: return OnAdDisplayed();
    case AdvertisementServiceStatus::AdDismissed: return OnAdDismissed();
    default: return;
  }
}

void VantorNetworkHubAdHandler::OnAdDisplayed() {
  const std::string place = UserActivity::PlaceOf(AdBeingProcessed().Location);
  UserActivity::AddToHubTelemetry("entry_point", AdBeingProcessed().EntryPoint);
  UserActivity::AddToHubTelemetry("entry_point_details", place);
  PauseAudio();
  if (IsForButton()) {
    UserActivity::OpenHub();
  } else {
    UserActivity::OpenInterstitial();
    // Read after OpenInterstitial, so the count is the one which that call leaves behind.
    AgeGateTelemetry::AddProperty(AgeGateTelemetry::ParentPositionNumber,
                                  UserActivity::GetCurrentSessionInterstitialCount());
    if (const Ref<VantorNetworkUser> user = VantorNetworkService::User()) user->OnAdSeenByUser();
  }
  SendServiceStatus(AdvertisementServiceStatus::AdDisplayed);
}

// The closing properties are added before CloseHub or CloseInterstitial and the age gate's are
// cleared after it, so both are still there when the closing is noted. AdShowSuccess comes last,
// since the steps before it still ask about the request. A hub that was seen brings no reward.
void VantorNetworkHubAdHandler::OnAdDismissed() {
  UnPauseAudio();
  const VantorInternetReachability& network = VantorInternetReachability::Instance();
  constexpr int LocalNetwork = 2;
  UserActivity::AddToHubTelemetry("connection_status", network.IsInternetReachable() ? "online" : "offline");
  // Whatever is not 2 counts as "cellular", even no connection: a value of 0 gives "cellular"
  // beside "offline", so read the type together with the status.
  UserActivity::AddToHubTelemetry("connection_type",
                                  network.NetworkReachability() == LocalNetwork ? "wifi" : "cellular");
  UserActivity::AddToHubTelemetry("total_duration", NumberText(GetAdDuration()));
  IsForButton() ? UserActivity::CloseHub() : UserActivity::CloseInterstitial();
  AgeGateTelemetry::ClearAgeGateTelemetry();
  AdShowSuccess(AdRewardInfo::RewardResult::None);
}

void VantorNetworkHubAdHandler::OnCallbackReceived(AdStatusListener& listener) {
  // Cleared before the base class handles the time-out, so that a hub this request gave up is not
  // kept as cached.
  if (_hubs && listener.Status() == AdvertisementServiceStatus::AdCacheTimedOut) _hubs->ClearAdCache();
  AdHandler::OnCallbackReceived(listener);
}

void VantorNetworkHubAdHandler::EndShow() {
  _hubs && _hubs->MoreVantorHubIsShowing() ? _hubs->Close() : AdHandler::EndShow();
}

// No window stays that nobody waits for.
void VantorNetworkHubAdHandler::CleanUpHandler() {
  if (IsRequestInProgress() && _hubs) _hubs->Close();
  AdHandler::CleanUpHandler();
}

void VantorNetworkHubWrapper::Initialize() {
  AdWrapper::Initialize();
  // An existing service is kept, so a second Initialize creates no second object and no second
  // subscription.
  if (!Configuration() || !Configuration()->Enabled || CoreServices::Get<VantorNetworkHubAdService>()) return;
  SceneObject& object = SceneObject::Create("VantorNetworkHub");
  Scenes::KeepAcrossLoads(object);
  object.SetActive(false);  // its icons may be there inside the call
  VantorNetworkHubAdService& hubs = object.AddComponent<VantorNetworkHubAdService>();
  hubs.OnIntialized.Add(this, &VantorNetworkHubWrapper::OnSDKInitializeComplete);
  CoreServices::Set<VantorNetworkHubAdService>(hubs);
  // Must come last: the hub may report OnIntialized inside this call, and OnSDKInitializeComplete
  // then needs both the subscription and the entry in CoreServices.
  object.SetActive(true);
}

void VantorNetworkHubWrapper::OnSDKInitializeComplete() {
  // Relies on Initialize having registered the service. Unsubscribing first means that a repeated
  // report does not complete the initialization twice.
  CoreServices::Get<VantorNetworkHubAdService>()->OnIntialized.RemoveAll(this);
  SetInitComplete();
}

bool VantorNetworkHubWrapper::IsReady(const AdConfig::AdEntry& entry) {
  const Ref<VantorNetworkHubAdService> hubs = CoreServices::Get<VantorNetworkHubAdService>();
  return hubs && hubs->IsAdCached(entry);
}

// True as soon as one enabled entry is of the kind Reward; false without a configuration.
bool VantorNetworkHubWrapper::IsAdsSDK() const {
  return Configuration() && std::ranges::any_of(Configuration()->Locations(), [](const AdConfig::AdEntry& entry) {
           return entry.Enabled && entry.Kind() == AdConfig::AdType::Reward;
         });
}

AdHandler& VantorNetworkHubWrapper::CreateInstance() { return MakeHandler<VantorNetworkHubAdHandler>(); }

Handle<AdWrapperConfiguration> VantorNetworkHubWrapper::GetWrapperConfiguration() {
  return DynamicConfiguration::Create<VantorNetworkHubConfiguration>();
}

void VantorNetworkHubInitializer::InitializeModule() {
  AdWrapper::RegisterService<VantorNetworkHubWrapper>(VantorNetworkHubWrapper::MODULE_KEY);
  // Success here means that the wrapper is registered. The hub's own start is reported later,
  // through SetInitComplete.
  OnSuccess();
}

bool VantorNetworkHubInitializer::IsModuleInitialized() const {
  return bool(AdvertisementHelper::GetAdServiceFromName(VantorNetworkHubWrapper::MODULE_KEY));
}
