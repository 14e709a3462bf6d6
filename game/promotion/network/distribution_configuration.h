#pragma once
// The settings "VantorNetworkDistribution": which brands may not be shown in which countries.
//
//   VantorNetworkDistributionUtility::Updated.Add(this, &Chain::OnDistributionKnown);
//   VantorNetworkDistributionUtility::LoadConfiguration();
#include <set>
#include <string>
#include <unordered_map>

#include "game/persistence/configurations/dynamic_configuration.h"

class VantorNetworkDistributionConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "VantorNetworkDistribution"; }

  Event<Ref<DynamicConfiguration>> OnDataServerError;  // in place of ErrorReceived

  bool IsAppAvailable(const std::string& app, const std::string& country) const;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
  void OnServerResponseError(DataServerRequest& request) override { OnDataServerError(this); }

 private:
  std::unordered_map<std::string, std::string> _appBrands;
  std::unordered_map<std::string, std::set<std::string>> _brandBlocked;  // with countries
};

// The one configuration that all ask.
namespace VantorNetworkDistributionUtility {
extern Event<Ref<DynamicConfiguration>> Updated;  // there is new content, or the server has none
void LoadConfiguration();                         // once; later calls do nothing
bool IsAppAvailable(const std::string& app);      // in the player's country; true while nothing is known
}  // namespace VantorNetworkDistributionUtility
