#pragma once
// AdWrapper: a service of advertisements: what the scheduler (advertisement_helper.h) asks, and the rules by which a
// place may show something now. A service derives its own and registers it:
//
//   class HubWrapper : public AdWrapper {
//     void Initialize() override { AdWrapper::Initialize(); ... SetInitComplete(); }          // when it is ready, also
//     later std::optional<bool> IsInterstitialLoaded(const AdConfig::AdEntry& entry) const override { return
//     _hub.IsReady(); } AdHandler& CreateInstance() override { return MakeHandler<HubHandler>(); }
//     Handle<AdWrapperConfiguration> GetWrapperConfiguration() override { return DynamicConfiguration::Create<...>(); }
//   };
//   AdWrapper::RegisterService<HubWrapper>("CROSSPROMO");                                       // in capitals
#include <memory>
#include <optional>
#include <string>

#include "game/ads/configurations/ad_wrapper_configuration.h"
#include "game/ads/services/ad_handler.h"

class AdWrapper : public Object {
 public:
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

 protected:
  virtual AdHandler& CreateInstance() = 0;
  virtual Handle<AdWrapperConfiguration> GetWrapperConfiguration() = 0;

  template <class T>
  AdHandler& MakeHandler() {
    AdHandler& handler = MakeHandlerObject().AddComponent<T>();
    handler.SetService(*this);
    return handler;
  }
  void SetInitComplete();  // the service is ready to be asked

 private:
  static void Register(std::unique_ptr<AdWrapper> service, const std::string& moduleKey);
  SceneObject& MakeHandlerObject() const;
  void OnResponseReceivedFromServer();

  std::string _moduleKey;
  std::unique_ptr<AdStatusListener> _listener;
  Handle<AdWrapperConfiguration> _configuration;
  bool _isUpdatedFromServer = false, _isInitialized = false;
};
