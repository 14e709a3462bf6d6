#pragma once
// AdvertisementHelper: whether, when and by whom something is shown at a place of the game.
//
//   AdvertisementHelper::OnPreloadResult.Add(this, &Button::OnPreloaded);   // (isReady, location): others ask too
//   AdvertisementHelper::PreloadAdvertisement("MainMenuHubButton");
//   ...
//   AdvertisementHelper::ShowAdvertisement("MainMenuHubButton");            // OnAdSuccess or OnAdFailure, then
//   OnAdResult
//
// Requests are served one after another, and each gets one answer before the next begins. A show is refused once the
// screen that asked for it is no longer in front. Without a signed word from the server in this run nothing ever shows.
#include <memory>
#include <string>
#include <vector>

#include "game/ads/services/ad_reward_info.h"
#include "object/event.h"

class AdWrapper;

namespace AdvertisementHelper {
extern Event<> OnAdSuccess, OnAdFailure, OnAdResult;     // of a show that has ended
extern Event<bool, const std::string&> OnPreloadResult;  // success, location
extern Event<> AdvertisementsReady;                      // all services are
extern Event<> OnServerResponseReceivedCallback;         // its configuration has been answered

void Initialize();   // asks the server
bool Initialized();  // it has answered

void PreloadAdvertisement(const std::string& location, bool ignorePlaytimeTimer = false);
void ShowAdvertisement(const std::string& location, float reward = 0, const std::string& locationPrefix = {},
                       bool ignoreTimers = false);
bool CanShowAdvertisement(const std::string& location, bool ignoreTimers = false);

bool AreAdvertisementsEnabled();   // the server allows them, and so do the parents
bool IsAttemptingToShowAd();       // from a request to show until its answer
std::string LocationBeingShown();  // empty while nothing is

// Services, in the order of their registration (ad_wrapper.h).
std::vector<Ref<AdWrapper>> RegisteredServices();
Ref<AdWrapper> GetAdServiceFromName(std::string_view moduleKey);
void RegisterAdvertisement(std::unique_ptr<AdWrapper> service);
}  // namespace AdvertisementHelper
