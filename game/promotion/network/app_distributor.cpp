/*
 * Leads the player to a store page and notices when the game is in front again. Make picks the
 * distributor for the store, its OpenProductPage builds an address, and OpenUrl opens it and
 * starts to watch the focus and the frames. Whichever ends the visit first, regained focus or the
 * time limit in Watch, goes through OnFocusChanged, which stops both. The asset functions below
 * are separate: they build addresses from the network's configuration.
 */
#include "game/promotion/network/app_distributor.h"

#include <algorithm>

#include "device/app.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/core/services/format.h"
#include "game/core/time/update_runner.h"
#include "game/platform/system/distribution_service.h"
#include "game/promotion/network/creatives_configuration.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/telemetry/vantor_telemetry.h"
#include "loop/time.h"
#include "net/url.h"

void AppDistributor::OpenUrl(const std::string& address) {
  Host::Current().Links->Open(address);
  // Reset even if a view is already active, so a second page gets its full time. The exchange
  // below then keeps the callbacks from being added twice and the opening from being announced
  // twice.
  _secondsInFront = 0;
  if (std::exchange(_isStoreViewActive, true)) return;
  App::FocusChanged.Add(this, &AppDistributor::OnFocusChanged);
  UpdateRunner::UpdateCallback.Add(this, &AppDistributor::Watch);
  StoreViewOpened(true);
}

// Where no page comes, nobody comes back from it.
void AppDistributor::Watch() {
  constexpr float LongestWay = 5;  // seconds until a page is in front
  // Counts frames with focus and takes at most 0.1 seconds from each, so a single long frame
  // cannot end the visit: a frame of 3 seconds adds 0.1, and the limit needs about 50 such frames.
  if (App::HasFocus()) _secondsInFront += std::min(Time::RawDelta(), 0.1f);
  if (_secondsInFront > LongestWay) OnFocusChanged(true);
}

void AppDistributor::OnFocusChanged(bool hasFocus) {
  if (!hasFocus) return;
  App::FocusChanged.RemoveAll(this);
  UpdateRunner::UpdateCallback.RemoveAll(this);
  // Cleared before the event, so a listener that asks StoreViewActive gets false and may open the
  // next page, which subscribes anew.
  _isStoreViewActive = false;
  StoreViewOpened(false);
}

void GooglePlay::OpenProductPage(const std::string& appIdentifier, const StoreParameters& parameters) {
  if (appIdentifier.empty()) throw ArgumentError("appIdentifier");
  // The three values are looked up before anything is logged or opened, so a missing one throws
  // without leaving the game.
  const auto parameter = [&](const char* name) {
    const auto found = parameters.find(name);
    return found == parameters.end() ? throw ArgumentError("parameters", name) : found->second;
  };
  const std::string link =
      Format("https://play.google.com/store/apps/details?id={0}&utm_campaign={1}&utm_medium={2}&utm_source={3}",
             appIdentifier, parameter("utm_campaign"), parameter("utm_medium"), parameter("utm_source"));
  VantorTelemetry::LogDebug("DEBUG", {{"url", link}});
  OpenUrl(link);
}

void AmazonAppStore::OpenProductPage(const std::string& appIdentifier, const StoreParameters&) {
  if (appIdentifier.empty()) throw ArgumentError("appIdentifier");
  OpenUrl("amzn://apps/android?p=" + appIdentifier);
}

void AppleAppStore::OpenProductPage(const std::string& appIdentifier, const StoreParameters& parameters) {
  const auto id = parameters.find("id");
  const Ref<VantorNetworkConfiguration> network = VantorNetworkService::Configuration();
  // Without a configuration the address is still opened, with nothing after "pt=".
  OpenUrl(Format("https://apps.apple.com/app/id{0}?mt=8&pt={1}", id == parameters.end() ? appIdentifier : id->second,
                 network ? network->ProviderToken : ""));
}

// Any other store name, also an empty one, gives GooglePlay.
std::unique_ptr<AppDistributor> AppDistributor::Make() {
  const std::string store = DistributionService::StoreName();
  if (store == "amazon") return std::make_unique<AmazonAppStore>();
  if (store == "apple") return std::make_unique<AppleAppStore>();
  return std::make_unique<GooglePlay>();
}

std::string UriExtensions::BuildAssetUri(const std::string& name) {
  const Ref<VantorNetworkConfiguration> network = VantorNetworkService::Configuration();
  if (!CoreServices::Get<IVantorNetworkService>() || !network) return "";
  std::string uri = network->BaseUri;
  // Replaces the first "{0}", three characters long; a base without it is used as it stands,
  // whatever the name. The parse below turns an unusable result into an empty string.
  if (const size_t place = uri.find("{0}"); place != uri.npos) uri.replace(place, 3, name);
  return Url::Parse(uri) ? uri : "";
}

// Names that give no address are skipped, so positions in uris need not match those in Creatives.
void UriExtensions::BuildAssetUri(const ConfigURIs& creatives, std::vector<std::string>& uris) {
  if (!CoreServices::Get<IVantorNetworkService>()) return;
  for (const CreativeInfo& creative : creatives.Creatives)
    if (std::string uri = BuildAssetUri(creative.URI); !uri.empty()) uris.push_back(std::move(uri));
}
