#pragma once
// AdWrapper: a service of advertisements: what the scheduler (advertisement_helper.h) asks, and the rules by which a
// place may show something now. A service derives its own and registers it:
//
//   class HubWrapper : public AdWrapper {
//     void Initialize() override { AdWrapper::Initialize(); ... SetInitComplete(); }  // when it is ready, also later
//     std::optional<bool> IsInterstitialLoaded(const AdConfig::AdEntry& entry) override { return _hub.IsReady(); }
//     AdHandler& CreateInstance() override { return MakeHandler<HubHandler>(); }
//     Handle<AdWrapperConfiguration> GetWrapperConfiguration() override { return DynamicConfiguration::Create<...>(); }
//   };
//   AdWrapper::RegisterService<HubWrapper>("CROSSPROMO");                                  // in capitals
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/ads/configurations/ad_wrapper_configuration.h"
#include "game/ads/services/ad_handler.h"
#include "game/ads/services/ad_request.h"

class AdWrapper : public Object {
 public:
  // Why nothing shows: one flag for each rule that is broken.
  enum eShowInterstitialResult {
    SUCCESS = 0,
    ADVERTISEMENT_DISABLED = 1,
    INTERNET_UNREACHABLE = 2,
    FIRST_LAUNCH_CHECK_FAILED = 4,
    SHOW_MINUTES_BEFORE_FIRST_AD_FAILED = 8,
    NO_ADS_IN_LOCATION_ENABLED = 16,
    LOCATION_PREFIX_UNDEFINED = 32,
    GLOBAL_TIMER_FAILED = 128,
    FREQUENCY_CHECK_FAILED = 256,
    AD_TIMER_FAILED = 512,
    REQUIRED_KEY_CHECK_FAILED = 1024,
    CONDITIONAL_LOCATION_SHOWN = 2048,
    MAX_ADS_SHOWN_TODAY = 4096,
    SESSION_PLAY_TIME_BEFORE_FIRST_AD_FAILED = 8192
  };
  enum class eCacheStatus { UNKNOWN, SUCCESS, FAILED };
  using Entries = std::vector<AdConfig::AdEntry>;

  ~AdWrapper() override;
  // A key that is taken stays with its service.
  template <class T>
  static void RegisterService(const std::string& moduleKey) {
    Register(std::make_unique<T>(), moduleKey);
  }

  const std::string& ModuleKey() const { return _moduleKey; }
  AdStatusListener& Listener() { return *_listener; }
  const Handle<AdWrapperConfiguration>& Configuration() const { return _configuration; }
  bool Initialized() const { return _isInitialized; }

  // Called when the server has answered for the scheduler and for this service, until Initialized().
  virtual void Initialize();
  // Whether it could be shown at once; none: nobody knows.
  virtual std::optional<bool> IsInterstitialLoaded(const AdConfig::AdEntry& entry) { return false; }
  virtual std::optional<bool> IsVideoAdLoaded(const AdConfig::AdEntry& entry) { return false; }
  virtual std::optional<bool> IsRewardAdLoaded(const AdConfig::AdEntry& entry) { return false; }
  virtual std::optional<bool> IsHubButtonAdLoaded(const AdConfig::AdEntry& entry) { return false; }
  virtual bool IsAdsSDK() const { return true; }  // an advertising network, which serves rewards

  // ---- For the scheduler. Each calls back once, at once or later ----
  void ShowInterstitial(const AdRequest& request, AdCallback callback);
  void PreloadAdvertisement(const std::string& location, AdCallback callback);
  void PreloadService(AdCallback callback);  // all places
  void RefreshCache(AdCallback callback);    // all of them, whatever is ready; CacheStatusOf tells how each went
  void TriggerTimedCleanUp();                // the request in progress ends, at the latest in some seconds
  void CleanHandlerInstance();               // or at once
  // Attempt 0 passes every frequency but "never".
  int CanShowInterstitial(const AdRequest& request, int attempt) const;
  static void UpdateMaxAdsTimeStamp(AdConfig::AdType type);  // begins a new day of rewards
  eCacheStatus CacheStatusOf(const AdConfig::AdEntry& entry) const;
  const AdConfig::AdEntry& CachedAd() const { return _cachedAd; }  // the last that was made ready
  void OnCacheSuccess(const AdConfig::AdEntry& entry) { _cachedAd = entry; }

 protected:
  virtual AdHandler& CreateInstance() = 0;
  virtual Handle<AdWrapperConfiguration> GetWrapperConfiguration() = 0;

  template <class T>
  AdHandler& MakeHandler() {
    AdHandler& handler = MakeHandlerObject().AddComponent<T>();
    handler.SetService(*this);
    _currentAdHandler = handler;
    return handler;
  }
  void SetInitComplete();  // the service is ready to be asked

 private:
  static void Register(std::unique_ptr<AdWrapper> service, const std::string& moduleKey);
  SceneObject& MakeHandlerObject() const;
  void OnResponseReceivedFromServer();

  int ServiceRules(const AdRequest& request) const;
  int LocationRules(const AdRequest& request, int attempt, Entries& entries) const;
  int CheckRules(const AdRequest& request, int attempt, Entries& entries) const;
  Entries EntriesAt(const std::string& location) const;
  Entries DistinctEntries() const;
  bool TimerCheck(const AdConfig::AdEntry& entry) const;
  bool KnowsNoTimers(const std::string& location) const;
  static bool MaxAdsPerDayShown(const Entries& entries);
  std::optional<bool> CheckAdLoadStatus(const Entries& entries);
  void Show(Entries entries, AdCallback callback);

  std::string _moduleKey;
  std::unique_ptr<AdStatusListener> _listener;
  Ref<AdHandler> _currentAdHandler;
  Handle<AdWrapperConfiguration> _configuration;
  std::map<std::string, double> _locationTimer;  // of Time::RealTime: when each place was last to show
  std::map<std::pair<std::string, std::string>, eCacheStatus> _cacheMap;  // by Id and Type: what is alike loads once
  AdConfig::AdEntry _cachedAd;
  double _initializationTime = 0;  // the same clock
  bool _isFirstLaunch = true, _isUpdatedFromServer = false, _isInitialized = false;
};
