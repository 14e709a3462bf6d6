#include "game/ads/services/advertisement_helper.h"

#include "game/ads/services/ad_wrapper.h"
#include "loop/session.h"

namespace AdvertisementHelper {
Event<> OnAdSuccess, OnAdFailure, OnAdResult, AdvertisementsReady, OnServerResponseReceivedCallback;
Event<bool, const std::string&> OnPreloadResult;

namespace {
std::vector<std::unique_ptr<AdWrapper>> s_services;
const SessionReset s_advertisingReset([] {
  for (Event<>* event :
       {&OnAdSuccess, &OnAdFailure, &OnAdResult, &AdvertisementsReady, &OnServerResponseReceivedCallback})
    event->Clear();
  OnPreloadResult.Clear();
  s_services.clear();
});
}  // namespace

void Initialize() {}
bool Initialized() { return false; }

// Nothing is allowed yet, so each request is refused.
void PreloadAdvertisement(const std::string& location, bool) { OnPreloadResult(false, location); }
void ShowAdvertisement(const std::string&, float, const std::string&, bool) {
  OnAdFailure();
  OnAdResult();
}
bool CanShowAdvertisement(const std::string&, bool) { return false; }

bool AreAdvertisementsEnabled() { return false; }
bool IsAttemptingToShowAd() { return false; }
std::string LocationBeingShown() { return {}; }

std::vector<Ref<AdWrapper>> RegisteredServices() { return {s_services.begin(), s_services.end()}; }
Ref<AdWrapper> GetAdServiceFromName(std::string_view moduleKey) {
  for (const std::unique_ptr<AdWrapper>& service : s_services)
    if (service->ModuleKey() == moduleKey) return service;
  return {};
}
void RegisterAdvertisement(std::unique_ptr<AdWrapper> service) { s_services.push_back(std::move(service)); }
}  // namespace AdvertisementHelper
