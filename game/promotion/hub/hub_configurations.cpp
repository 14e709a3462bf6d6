/*
 * Reads the hub's campaigns from the server's values and finds the one for a place. Each campaign
 * also keeps whose turn it is among its games, and saves that between runs if its cycle resumes.
 */
#include "game/promotion/hub/hub_configurations.h"

#include <algorithm>

#include "game/persistence/saves/save_manager.h"
#include "game/promotion/network/distribution_configuration.h"
#include "game/serialization/json/typed_reads.h"

// Type, Cycle and Apps must be set before, since the save key and the range come from them.
void HubCampaign::LoadAppCyclePosition() { _appIndex = size_t(PlaceInCycle(Cycle, SaveKey(), 0, int(Apps.size()))); }

void HubCampaign::SaveAppCyclePosition() {
  // Wraps around: with three games, 2 is followed by 0. An empty list is caught first, as the
  // remainder by zero is undefined.
  _appIndex = Cycle == AppCycle::NoCycle || Apps.empty() ? 0 : (_appIndex + 1) % Apps.size();
  if (Cycle == AppCycle::ResumeCycle) SaveManager::Instance().Save(SaveKey(), int32_t(_appIndex));
}

std::shared_ptr<HubCampaign> VantorNetworkHubCampaignConfiguration::CampaignAt(const std::string& location) const {
  constexpr const char* HubButton = "HubButton";
  // "MainMenuHubButton" is looked up as "HubButton"; a place without that part must match exactly.
  const std::string place = location.find(HubButton) == location.npos ? location : HubButton;
  const auto found = std::ranges::find_if(
      _campaigns, [&](const auto& campaign) { return std::ranges::count(campaign->Locations, place) > 0; });
  return found == _campaigns.end() ? nullptr : *found;
}

void VantorNetworkHubCampaignConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  // Empty content keeps the campaigns read before, whereas content without "Campaigns" clears
  // them.
  if (values.empty()) return;
  const AppLists::Rules ofAll{.MovesInstalled = GetValue(values, "ReprioritizeInstalledApps", true),
                              .ShowsInstalled = GetValue(values, "ShowInstalledApps", false)};
  _campaigns.clear();
  for (const auto& [key, value] : GetValue(values, "Campaigns", ValueMap())) {
    const std::string name = ConvertValue<std::string>(key).value_or("");
    const ValueMap* content = value.Get<ValueMap>();
    if (!content) {
      // One misread campaign is noted by its name and does not stop the others.
      MisreadKeys::Add(name);
      continue;
    }
    if (!VantorNetworkDistributionUtility::IsAppAvailable(name)) continue;
    auto campaign = std::make_shared<HubCampaign>();
    campaign->Type = name;
    campaign->Locations = GetValue(*content, "Locations", std::vector<std::string>());
    campaign->Cycle = CycleNamed(GetValue(*content, "CycleType", "ResumeCycle"));
    campaign->SuppressExitGate = GetValue(*content, "SuppressExitGateOnSuccess", false);
    AppLists::Rules rules = ofAll;
    rules.MaxNbIconToShow = GetValue(*content, "MaxNbIconToShow", 0);
    campaign->Apps = AppLists::ForHub(GetValue(*content, "Apps", std::vector<std::string>()), rules);
    campaign->LoadAppCyclePosition();
    _campaigns.push_back(std::move(campaign));
  }
}
