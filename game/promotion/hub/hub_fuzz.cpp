/*
 * Feeds arbitrary bytes to both hub configurations, then looks up the button's campaign and asks
 * it for its game. Only running through matters; the results are dropped.
 */
#include "data/fuzz_fixture.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/promotion/hub/hub_configurations.h"
#include "object/log.h"

namespace {
// What a server says about the hub.
void ReadHub(ByteView data) {
  // Broken input is the rule here, so the log is silent until the end of the reading.
  Log::Print = Log::Printing::Nothing;
  WithContent<VantorNetworkHubConfiguration>(AsText(data));
  const auto campaigns = WithContent<VantorNetworkHubCampaignConfiguration>(AsText(data));
  if (const std::shared_ptr<HubCampaign> campaign = campaigns->CampaignAt("MainMenuHubButton")) campaign->GetApp();
  AssetLife::FreeUnheld();
  Log::Print = Log::Printing::All;
}

FuzzSeeds SampleHub() {
  // One seed for each configuration; "HubButton" is the place that ReadHub looks up.
  return {FuzzText(R"({"Campaigns":{"A":{"Apps":["A","AAB","B"],"Locations":["HubButton"],"CycleType":"NoCycle",)"
                   R"("MaxNbIconToShow":2,"SuppressExitGateOnSuccess":false}},"ShowInstalledApps":true})"),
          FuzzText(R"({"Enabled":true,"Locations":[{"Location":"A","Type":"Interstitial","PaidFrequency":1}]})")};
}

const FuzzSubject s_hub({.Name = "Hub", .Read = ReadHub, .Seeds = SampleHub});
}  // namespace
