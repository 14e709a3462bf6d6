#pragma once
// AdWrapperConfiguration: what a server says about one service of advertisements, and at which places it may show.
//
//   class VantorNetworkHubConfiguration : public AdWrapperConfiguration {
//     std::string Key() const override { return "VantorNetworkHub"; }
//   };
//
// Nothing is kept from an earlier run: what the server has not said in this one does not show.
#include <string>
#include <vector>

#include "game/ads/configurations/ad_config.h"
#include "game/persistence/configurations/dynamic_configuration.h"

class AdWrapperConfiguration : public FilterableConfiguration {
 public:
  bool IsCacheEnabled() const override { return false; }

  bool Enabled = false;
  bool PreloadRequired = true;  // it shows only what is ready
  bool PreloadOnInitialize = false;
  int32_t MinutesBeforeFirstAd = 0;            // of play in all
  int32_t SecondsBeforeFirstAdForSession = 0;  // since the service is ready
  bool ShowExitGate = true;                    // of every entry
  bool InterstitialsFirstRun = false;          // also on the service's first launch
  int32_t AdHandlerWaitTime = 10;              // seconds for each attempt to get ready, and to show
  int32_t AdHandlerCleanupTimer = 30;          // seconds that a request still has when it is to end
  std::vector<std::string> IgnoreTimeLocations;

  const std::vector<AdConfig::AdEntry>& Locations() const { return _locations; }
  void AddLocation(AdConfig::AdEntry entry);  // unless there is one for its place

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;  // one that overrides this calls it

 private:
  std::vector<AdConfig::AdEntry> _locations{AdConfig::AdEntry{}};
};
