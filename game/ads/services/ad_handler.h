#pragma once
// AdHandler: one request at one service: it gets an advertisement ready, or shows one that is. It tries the entries of
// the place one after another, gives each some seconds, answers once, and is gone. A service derives its own:
//
//   class HubHandler : public AdHandler {
//     void LoadInterstitialAd(const std::string& id) override { _hub.Load(AdBeingProcessed()); }
//     void OnHubLoaded(bool isReady) { isReady ? CacheSuccess("") : CacheFailed(""); }
//     void CallService() override {
//       AdHandler::CallService();                                                          // begins to wait
//       _hub.Show();
//     }
//     void OnHubShown() { SendServiceStatus(AdvertisementServiceStatus::AdDisplayed); }    // no more waiting
//     void OnHubClosed() { AdShowSuccess(AdRewardInfo::RewardResult::None); }
//   };
//
// There is never more than one. Its object is kept across loads: leaving a room ends no request.
#include <string>
#include <vector>

#include "game/ads/configurations/ad_config.h"
#include "game/ads/services/ad_request.h"
#include "game/ads/services/ad_reward_info.h"
#include "game/ads/services/ad_status_listener.h"
#include "scene/component.h"

class AdWrapper;

class AdHandler : public Component {
  DESCRIBED;

 public:
  // Entries in the order of trying. The answer comes when the handler is gone.
  void ManageAd(std::vector<AdConfig::AdEntry> entries, AdCallback callback);
  void ManagePreloadAd(std::vector<AdConfig::AdEntry> entries, AdCallback callback);
  // Gets each of them ready, one after another, and tells of each.
  using EntryCallback = std::function<void(const AdConfig::AdEntry& entry, bool isReady)>;
  void ManageRefresh(std::vector<AdConfig::AdEntry> entries, EntryCallback onRefreshed, AdCallback callback);
  void StartTimedCleanUp();       // it ends by itself in "AdHandlerCleanupTimer" seconds: a show counts as seen then
  virtual void CleanUpHandler();  // ends the request
  void SetService(AdWrapper& service) { _service = service; }  // by the wrapper that makes it

 protected:
  // Begin to get `id` ready; end in CacheSuccess or CacheFailed, at once or later.
  virtual void LoadInterstitialAd(const std::string& id) {}
  virtual void LoadVideoAd(const std::string& id) {}
  virtual void LoadRewardedAd(const std::string& id) {}
  virtual void LoadHubButtonAd(const std::string& id) {}
  // Shows the entry being processed; ends in AdShowSuccess or AdShowFailed.
  virtual void CallService();

  void CacheSuccess(const std::string& info);
  void CacheFailed(const std::string& error);
  void AdShowSuccess(AdRewardInfo::RewardResult result);
  void AdShowFailed(AdRewardInfo::RewardResult result);

  virtual void EndShow();  // of which nobody has said that it is over: whoever saw it gets the reward

  // Tells everybody who listens to the service; then this handler reacts.
  void SendServiceStatus(AdvertisementServiceStatus status);
  virtual void OnCallbackReceived(AdStatusListener& listener);

  bool IsRequestInProgress() const { return _isInProgress; }  // from its start until it ends
  const AdConfig::AdEntry& AdBeingProcessed() const { return _adBeingProcessed; }
  AdConfig::AdType AdType() const { return _adBeingProcessed.Kind(); }
  double GetAdDuration() const;  // seconds since the show was requested
  void PauseAudio();             // speech; and for films music and sounds too
  void UnPauseAudio();           // what PauseAudio has paused; at its end a handler does so by itself

  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  void Start(std::vector<AdConfig::AdEntry> entries, AdCallback callback, bool isPreload);
  void TryNextEntry();
  void EndEntry(bool isReady);
  void OnTimeOver();
  void PreLoadAdService();
  void Wait();
  void LogTelemetry(const std::string& eventName, bool trackPreviousService = false) const;
  void LogError(const std::string& eventName, const std::string& error) const;
  void HandleRewardResult(AdRewardInfo::RewardResult result) const;
  void OnFocusChanged(bool hasFocus) { _skipsTick = hasFocus; }

  Ref<AdWrapper> _service;
  std::vector<AdConfig::AdEntry> _entries;
  AdCallback _callback;
  EntryCallback _onRefreshed;  // none: the first entry that is ready is enough
  AdConfig::AdEntry _adBeingProcessed;
  size_t _nextEntry = 0;
  bool _isInProgress = false, _isPreload = false, _isTrying = false, _isSuccess = false;
  float _waitTime = 0;      // seconds left to the present entry; 0: nothing is waited for
  float _cleanUpTime = 0;   // seconds left to the request; 0: any number
  bool _skipsTick = false;  // the frame that brings the game back has all the time that it was away
  double _startTime = 0, _duration = 0;
  bool _isMusicPaused = false, _areSoundsPaused = false, _isSpeechPaused = false;
};
