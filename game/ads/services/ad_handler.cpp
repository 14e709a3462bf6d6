#include "game/ads/services/ad_handler.h"

#include "game/ads/services/ad_wrapper.h"
#include "object/type.h"

TYPE(AdHandler, "Vantor.Network.AdHandler") { type.Base<Component>(); }

void AdHandler::ManageAd(std::vector<AdConfig::AdEntry> entries, Callback callback) {
  _entries = std::move(entries);
  _callback = std::move(callback);
  _isInProgress = true;
}
void AdHandler::ManagePreloadAd(std::vector<AdConfig::AdEntry> entries, Callback callback) {
  _isPreload = true;
  ManageAd(std::move(entries), std::move(callback));
}

void AdHandler::OnUpdate() {
  if (!_isInProgress || _isTrying) return;
  _isTrying = true;
  if (_nextEntry == _entries.size()) return CleanUpHandler();
  _adBeingProcessed = _entries[_nextEntry++];
  if (!_isPreload) return CallService();
  switch (AdType()) {
    case AdConfig::AdType::Interstitial: return LoadInterstitialAd(_adBeingProcessed.Id);
    case AdConfig::AdType::Video: return LoadVideoAd(_adBeingProcessed.Id);
    case AdConfig::AdType::Reward: return LoadRewardedAd(_adBeingProcessed.Id);
    case AdConfig::AdType::HubButton: return LoadHubButtonAd(_adBeingProcessed.Id);
    default: return CacheFailed("Unknown type");
  }
}

void AdHandler::CallService() { SendServiceStatus(AdvertisementServiceStatus::AdDisplayRequested); }

void AdHandler::CacheSuccess(const std::string&) {
  _isSuccess = true;
  CleanUpHandler();
}
void AdHandler::CacheFailed(const std::string&) { SendServiceStatus(AdvertisementServiceStatus::AdCacheFailed); }
void AdHandler::AdShowSuccess(AdRewardInfo::RewardResult) {
  _isSuccess = true;
  SendServiceStatus(AdvertisementServiceStatus::AdDismissed);
}
void AdHandler::AdShowFailed(AdRewardInfo::RewardResult) {
  SendServiceStatus(AdvertisementServiceStatus::AdDisplayFailed);
}

void AdHandler::SendServiceStatus(AdvertisementServiceStatus status) {
  _service->Listener().SendServiceStatus(status);
  OnCallbackReceived(_service->Listener());
}

void AdHandler::OnCallbackReceived(AdStatusListener& listener) {
  using enum AdvertisementServiceStatus;
  const AdvertisementServiceStatus status = listener.Status();
  if (status == AdCacheFailed || status == AdDisplayFailed) _isTrying = false;
  if (status == AdDismissed) CleanUpHandler();
}

double AdHandler::GetAdDuration() const { return 0; }
void AdHandler::PauseAudio() {}
void AdHandler::UnPauseAudio() {}

void AdHandler::CleanUpHandler() {
  if (!_isInProgress) return;
  _isInProgress = false;
  DestroyLater(OwnObject());
}

void AdHandler::OnDestroyed() {
  if (const Callback callback = std::exchange(_callback, {})) callback(_isSuccess);
}
