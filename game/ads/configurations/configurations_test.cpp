/*
 * Loads written-out JSON into the advertising configurations and checks what is left of it: sound
 * values are converted, wrong ones give way to defaults, and names are brought to one form. Each
 * test loads twice or adds to what was loaded, to show what a later step may change.
 */
#include <gmock/gmock.h>

#include "game/ads/configurations/ad_wrapper_configuration.h"
#include "game/ads/configurations/advertisement_helper_configuration.h"
#include "game/core/game_run_fixture.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/persistence/data_server/data_server_client.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
class PlacesConfiguration : public AdWrapperConfiguration {
  std::string Key() const override { return "Places"; }
};
}  // namespace

TEST(AdvertisingConfigurations, EntriesKeepTheirDefaultsWhereTheyAreWrong) {
  const GameRun game;
  DataServerClient::Locale().SetCountryCode("CA");
  const auto places = DynamicConfiguration::Create<PlacesConfiguration>();
  EXPECT_EQ(places->Locations().size(), 1u);
  // The content takes the place of the one entry that was there before. The country is set as CA
  // and listed as ca, so case must not matter.
  TakeContent(*places, R"({ "ShowExitGate": false, "ShowStaticInterstitialsOnly": ["ca"], "Locations": [
    { "Location": "IntroVideo", "Type": "Video", "Enabled": true, "Priority": "2", "PaidFrequency": 3.0 },
    { "Location": 5, "Enabled": "yes", "PaidFrequency": [], "RequiredKeys": "none", "Priority": "" }, "no entry" ] })");
  // Even the bare text "no entry" yields an entry, one with defaults.
  ASSERT_EQ(places->Locations().size(), 3u);
  AdConfig::AdEntry expected;
  expected.Location = "IntroVideo";
  expected.Type = expected.EntryPoint = "Interstitial";  // this country sees no films
  expected.Enabled = true;
  expected.ShowExitGate = false;
  expected.Priority = 2;
  expected.PaidFrequency = 3;
  EXPECT_EQ(places->Locations()[0], expected);
  EXPECT_FALSE(places->Locations()[1].Enabled);
  EXPECT_EQ(places->Locations()[1].Location, "");
  EXPECT_EQ(places->Locations()[1].PaidFrequency, 0);

  AdConfig::AdEntry other = expected;
  other.Type = "HubButton";
  places->AddLocation(other);
  EXPECT_EQ(places->Locations().size(), 3u) << "there is one for this place";
  other.Location = "HubButton";
  places->AddLocation(other);
  EXPECT_EQ(places->Locations().back().Kind(), AdConfig::AdType::HubButton);
}

TEST(AdvertisingConfigurations, ServicesCooldownsAndRules) {
  const GameRun game;
  const auto settings = DynamicConfiguration::Create<AdvertisementHelperConfiguration>();
  EXPECT_THAT(settings->AdServices, IsEmpty());
  TakeContent(*settings, R"({ "ListOfAdServices": ["CrossPromo", "VantorNetworkHub"], "PriorityType": "circle",
    "CooldownIntervals": { "5": 30, "0": "45", "x": [] }, "BaseTimedAdCooldown": 60, "WarningViewAction": "AGE_GATE",
    "ConditionalLocations": [{ "LocationsCheckedForCondition": ["A"], "ServicesToCheck": ["fair"] }, 7] })");
  // Both names end as the same service, and the double is kept. "circle" is no known priority, so
  // the default stays.
  EXPECT_THAT(settings->AdServices, ElementsAre("CROSSPROMO", "CROSSPROMO"));
  EXPECT_EQ(settings->PriorityType, AdPriorityType::WATERFALL);
  EXPECT_EQ(settings->WarningViewAction, WarningViewAction::AGE_GATE);
  // The 7 is no rule, yet it counts as one with the default lists.
  ASSERT_EQ(settings->ConditionalLocations.size(), 2u);
  EXPECT_THAT(settings->ConditionalLocations[0].ServicesToCheck, ElementsAre("FAIR"));
  EXPECT_THAT(settings->ConditionalLocations[0].SkipDisplayForTheseLocations, ElementsAre("LocationName2"));
  EXPECT_THAT(settings->CountriesFilteredByAction("Anything"), IsEmpty());
  // What the first content gave is remembered. The second offers a cooldown under key 1 alone,
  // which must not apply here, so the seconds stay and the interval is the base of 60 plus them.
  const int seconds = settings->SecondsBetweenInterstitials;
  TakeContent(*settings, R"({ "CooldownIntervals": { "1": 60 } })");
  EXPECT_EQ(settings->SecondsBetweenInterstitials, seconds) << "this device has never started the game";
  EXPECT_EQ(settings->TimedAdInterval, 60 + seconds);
}
