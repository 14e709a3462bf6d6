/*
 * Throws arbitrary bytes, taken as text, at the two advertising configurations, then asks each for
 * what it works out from the loaded content. Results are dropped: what counts is that reading
 * comes to an end whatever the input.
 */
#include "data/fuzz_fixture.h"
#include "game/ads/configurations/ad_wrapper_configuration.h"
#include "game/ads/configurations/advertisement_helper_configuration.h"
#include "game/persistence/configurations/content_fixture.h"
#include "object/log.h"

namespace {
class AnyServiceConfiguration : public AdWrapperConfiguration {
  std::string Key() const override { return "AnyService"; }
};

// Whatever a server says about advertisements.
void ReadAdvertising(ByteView data) {
  Log::Print = Log::Printing::Nothing;
  const auto scheduler = WithContent<AdvertisementHelperConfiguration>(AsText(data));
  // The filter entries are kept as they came and looked into only on request, so loading alone
  // would not reach that code.
  scheduler->CountriesFilteredByAction("EnabledMixedAudienceAgeGate");
  const auto service = WithContent<AnyServiceConfiguration>(AsText(data));
  for (const AdConfig::AdEntry& entry : service->Locations()) entry.Kind();
  AssetLife::FreeUnheld();
  Log::Print = Log::Printing::All;
}

FuzzSeeds SampleAdvertising() {
  // One seed is shaped for each configuration, though both read both. They mix sound members with
  // the limits of 32 bits, a negative key and list entries of the wrong type.
  return {
      FuzzText(
          R"({"Enabled":true,"BaseTimedAdCooldown":2147483647,"CooldownIntervals":{"1":2147483647,"-5":-1},)"
          R"("ListOfAdServices":["a",1],"PriorityType":"cycle","WarningViewAction":"AGE_GATE","FilterActions":)"
          R"({"EnabledMixedAudienceAgeGate":{"Countries":["CA"]}},"ConditionalLocations":[{"ServicesToCheck":["a"]},1]})"),
      FuzzText(R"({"ShowStaticInterstitialsOnly":["CA"],"IgnoreTimeLocations":["a"],"Locations":[{"Location":"a",)"
               R"("Type":"Video","Enabled":true,"PaidFrequency":-2147483648,"RequiredKeys":{"a":1}},null,[]]})")};
}

const FuzzSubject s_advertising({.Name = "Advertising", .Read = ReadAdvertising, .Seeds = SampleAdvertising});
}  // namespace
