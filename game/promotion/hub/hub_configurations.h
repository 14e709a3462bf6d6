#pragma once
// What a server says about the hub: whether and where it may open ("VantorNetworkHub"), and which games it shows there
// ("VantorNetworkHubCampaign"):
//
//   { "Campaigns": { "PUD": { "Apps": ["PUD", "BEE"], "Locations": ["HubButton"], "CycleType": "NoCycle" } } }
#include <memory>
#include <string>
#include <vector>

#include "game/ads/configurations/ad_wrapper_configuration.h"
#include "game/promotion/apps/app_lists.h"

class VantorNetworkHubConfiguration : public AdWrapperConfiguration {
 public:
  std::string Key() const override { return "VantorNetworkHub"; }
};

// The games for some places of ours. Where there is room for one, it is the current one's turn.
class HubCampaign {
 public:
  std::string Type;  // its name
  std::vector<std::string> Apps, Locations;
  AppCycle Cycle = AppCycle::ResumeCycle;
  bool SuppressExitGate = false;  // one right answer is enough until the hub closes

  std::string GetApp() const { return _appIndex < Apps.size() ? Apps[_appIndex] : Apps.empty() ? "" : Apps.front(); }
  void LoadAppCyclePosition();
  void SaveAppCyclePosition();  // the next one's turn, as the cycle has it

 private:
  std::string SaveKey() const { return Type + "_VANTOR_NETWORK_CAMPAIGN_INDEX"; }
  size_t _appIndex = 0;
};

class VantorNetworkHubCampaignConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "VantorNetworkHubCampaign"; }

  const std::vector<std::shared_ptr<HubCampaign>>& Campaigns() const { return _campaigns; }
  // The first for that place; null if there is none. All places of the more-apps button count as "HubButton".
  std::shared_ptr<HubCampaign> CampaignAt(const std::string& location) const;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::vector<std::shared_ptr<HubCampaign>> _campaigns;
};
