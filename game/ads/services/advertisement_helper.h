#pragma once
// AdvertisementHelper: whether, when and by whom something is shown at a place of the game.
//
//   AdvertisementHelper::OnPreloadResult.Add(this, &Button::OnPreloaded);   // (isReady, location): others ask too
//   AdvertisementHelper::PreloadAdvertisement("MainMenuHubButton");
//   ...
//   AdvertisementHelper::ShowAdvertisement("MainMenuHubButton");
//
// Requests are served one after another, and each gets one answer before the next begins. A show is refused once the
// screen that asked for it is no longer in front. Without a signed word from the server in this run nothing ever shows,
// nor while the parents have switched it off.
#include <memory>
#include <string>
#include <vector>

#include "game/ads/configurations/ad_config.h"
#include "game/ads/configurations/advertisement_helper_configuration.h"
#include "game/ads/services/ad_reward_info.h"

class AdWrapper;

namespace AdvertisementHelper {
extern Event<> OnAdSuccess, OnAdFailure;  // one of them ends each show: LocationBeingShown() says which
extern Event<> OnAdResult;                // follows both
extern Event<bool, const std::string&> OnPreloadResult, OnRewardPreloadResult;   // success, location
extern Event<AdRewardInfo::RewardResult, const AdRewardInfo&> OnAdRewardResult;  // before the show ends
extern Event<> AdvertisementsReady;               // all services are; perhaps more than once
extern Event<> OnServerResponseReceivedCallback;  // its configuration has been answered

void Initialize();   // asks the server
bool Initialized();  // it has answered
AdvertisementHelperConfiguration& Configuration();

void PreloadAdvertisement(const std::string& location, bool ignorePlaytimeTimer = false);
void ShowAdvertisement(const std::string& location, float reward = 0, const std::string& locationPrefix = {},
                       bool ignoreTimers = false);
void PreloadRewardAdvertisement(const std::string& location, bool ignorePlaytimeTimer = false);
void ShowRewardAdvertisement(const std::string& location, bool ignoreTimers = false);
// At a reported event, if the server names that as a place. Returns whether it was asked for.
bool ShowTelemetryInterstitial(const std::string& eventName, const std::string& locationPrefix = {});
// Whether getting it ready is worth while.
bool CanShowAdvertisement(const std::string& location, bool ignoreTimers = false);

bool AreAdvertisementsEnabled();           // the server allows them, and so do the parents
bool IsAttemptingToShowAd();               // from a request to show until its answer
bool IsAdBeingDisplayed();                 // it is seen
const std::string& LocationBeingShown();   // empty while nothing is
const std::string& LastServedService();    // also of an earlier run
Ref<AdWrapper> LastSuccessfulAdService();  // in this run
double LastShownTime();                    // of Time::RealTime: when something last showed by itself
void ResetAll();  // all that was asked for ends, and Initialize begins anew. Services and counts stay

// ---- What parents are asked and told ----
bool ShouldShowAdvertisementWarning();  // counts: ask once, when it could be shown
bool IsAdvertisementWarningDue();       // what that would say now
bool IsUnderage();                      // also as long as no year of birth is known
bool CanToggleAdvertisement();          // whether the settings offer a switch
bool IsAdvertisementMixedAudienceGateEnabledByCountry();
bool ShouldRemoveAdvertisementOnAgeGateFail();
const std::string& RemoveAdsBannerOverrideKey();
void OnAdPromptShown(const std::string& location);  // reports it

// ---- Rewards: of what was made ready last, or else of the first entry for that place ----
int GetRewardCurrencyValue(const std::string& location);
std::string GetRewardCurrencyType(const std::string& location);

// ---- For services (ad_wrapper.h) ----
std::vector<Ref<AdWrapper>> RegisteredServices();  // in the order of their registration
Ref<AdWrapper> GetAdServiceFromName(std::string_view moduleKey);
void RegisterAdvertisement(std::unique_ptr<AdWrapper> service);
void InitializeServices();  // the server has answered one more
void UpdateReadyStatus();   // a service has become ready
void PreloadService(const std::string& moduleKey);
void PreloadAllServices();
void RefreshCache();  // all services try all places anew; nothing while a request is in progress
bool IsCacheRefreshing();
// One that another service has shown through the present one: the next report names both.
const std::string& SecondaryAdService();
void SetSecondaryAdService(const std::string& name);
void MoveToNextService();               // the next request begins with another service, if they take turns
void OnAdShown(AdConfig::AdType type);  // to its end
void AdRewardResult(AdRewardInfo::RewardResult result, const std::string& currencyType);
}  // namespace AdvertisementHelper
