/*
 * Declares the wrapper that answers the advertisement system's questions about the hub, and the
 * module initializer that registers this wrapper.
 */
#pragma once
// VantorNetworkHubWrapper: the hub as a service of advertisements, "CROSSPROMO". It is the only one that there is.
#include "game/ads/services/ad_wrapper.h"
#include "game/core/startup/module_initializer.h"

class VantorNetworkHubWrapper : public AdWrapper {
 public:
  // Registration and IsModuleInitialized both use this key, so they must go on sharing it.
  static constexpr const char* MODULE_KEY = "CROSSPROMO";

  void Initialize() override;
  // All three kinds get the same answer from IsReady. The optional is always filled: a missing
  // service counts as false, not as unknown.
  std::optional<bool> IsInterstitialLoaded(const AdConfig::AdEntry& entry) override { return IsReady(entry); }
  std::optional<bool> IsVideoAdLoaded(const AdConfig::AdEntry& entry) override { return IsReady(entry); }
  std::optional<bool> IsHubButtonAdLoaded(const AdConfig::AdEntry& entry) override { return IsReady(entry); }
  bool IsAdsSDK() const override;

 protected:
  AdHandler& CreateInstance() override;
  Handle<AdWrapperConfiguration> GetWrapperConfiguration() override;

 private:
  static bool IsReady(const AdConfig::AdEntry& entry);
  void OnSDKInitializeComplete();
};

class VantorNetworkHubInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
