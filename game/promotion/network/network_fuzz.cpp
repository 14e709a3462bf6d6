/*
 * Feeds the same arbitrary bytes to each reader of the network: its three configurations and the
 * saved record. After loading, it also uses what was read, so that odd values are met in drawing,
 * in the blocking rules and in writing back, not just in parsing. The seeds give one well-formed
 * text for each reader.
 */
#include "data/fuzz_fixture.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/promotion/network/creatives_configuration.h"
#include "game/promotion/network/distribution_configuration.h"
#include "game/promotion/network/network_configuration.h"
#include "game/promotion/network/vantor_network_tracking.h"
#include "object/error.h"
#include "object/log.h"

namespace {
// What a server says about the maker's games, and the record that a backup brings back.
void ReadNetwork(ByteView data) {
  // Broken input would fill the log; printing is turned on again at the end.
  Log::Print = Log::Printing::Nothing;
  WithContent<VantorNetworkConfiguration>(AsText(data));
  WithContent<VantorNetworkCreativesConfiguration>(AsText(data));
  // The names come from the configuration just loaded, and an app may have no films.
  for (const auto& app : VantorNetworkCreativesConfiguration::AppNames())
    if (app->VideoURIInfo) AppMetadata::SetWeightSelectedURI(*app->VideoURIInfo);
  // The third seed gives app "A" the brand "B" and blocks it in "CA", so this question reaches a
  // blocked pair.
  const auto rules = WithContent<VantorNetworkDistributionConfiguration>(AsText(data));
  rules->IsAppAvailable("A", "CA");
  // Only a FormatError is an expected answer to unreadable text; any other exception leaves this
  // function.
  try {
    VantorNetworkTracking::FromJson(std::string(AsText(data))).ToJson();
  } catch (const FormatError&) {  // begins anew
  }
  // Frees the assets that nothing holds any more, so that they do not pile up from one input to
  // the next.
  AssetLife::FreeUnheld();
  Log::Print = Log::Printing::All;
}

FuzzSeeds SampleNetwork() {
  return {FuzzText(R"({"BaseURI":"https://a.b/{0}","ResumeLaunchInterval":3600,"PackageIdMap":{"a.b":"ABC"}})"),
          FuzzText(R"({"Tiers":{"A":{"Resolution":"360","Countries":["XX"]}},"Creatives":{"A":{"Brand":"B","VideoURI":)"
                   R"([{"URI":"a_240.webm","Weight":3},{"URI":"a_.webm"}],"IconURI":[{"URI":"i.png","Weight":0}]}}})"),
          FuzzText(R"({"APP_BRANDS":{"A":"B"},"BRAND_BLOCKED":{"B":["CA"]}})"),
          FuzzText(R"({"ProjectID":"VIX","TotalNbInstall":1,"FirstTimeInstallDate":null,"TotalRevenue":0.5})")};
}

const FuzzSubject s_network({.Name = "MakersGames", .Read = ReadNetwork, .Seeds = SampleNetwork});
}  // namespace
