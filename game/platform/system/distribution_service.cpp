/*
 * Opens an app's page in the store that the build setting "store" names. Google and Amazon share
 * one path: Open puts the identifier into the query under the store's own name for it and passes
 * the address to the host. Apple takes two steps: a lookup by bundle id, then OnLookedUp, which
 * takes the number from the reply and opens the page. Meanwhile the identifier stands in _opening,
 * which turns away repeated calls, so each way out of the lookup has to remove it.
 */
#include "game/platform/system/distribution_service.h"

#include <algorithm>
#include <regex>

#include "device/host.h"
#include "game/core/time/delay_call.h"
#include "net/http.h"
#include "net/url.h"
#include "object/log.h"

std::string DistributionService::StoreName() { return Host::Current().Settings.Get("store", "google"); }

// A name that is neither "amazon" nor "apple" gets Google's service, not an error.
std::unique_ptr<DistributionService> DistributionService::Make() {
  const std::string store = StoreName();
  if (store == "amazon") return std::make_unique<AmazonDistributionService>();
  if (store == "apple") return std::make_unique<AppleDistributionService>();
  return std::make_unique<GoogleDistributionService>();
}

std::string DistributionService::ToQueryString(const LinkParameters& parameters) {
  std::string query;
  // A name with several values is repeated for each of them; one whose list is empty does not
  // appear at all.
  for (const auto& [name, values] : parameters)
    for (const std::string& value : values)
      query += (query.empty() ? "" : "&") + Url::Escape(name) + "=" + Url::Escape(value);
  return query;
}

void DistributionService::Open(const std::string& page, const std::string& idName, const std::string& appIdentifier,
                               LinkParameters parameters) const {
  if (appIdentifier.empty()) throw ArgumentError("appIdentifier");
  // The app's identifier replaces a parameter of the same name from the caller and keeps its place
  // in the order.
  const auto known = std::find_if(parameters.begin(), parameters.end(),
                                  [&](const auto& parameter) { return parameter.first == idName; });
  if (known == parameters.end())
    parameters.push_back({idName, {appIdentifier}});
  else
    known->second = {appIdentifier};
  Host::Current().Links->Open((BaseProductPageUri.empty() ? page : BaseProductPageUri) + "?" +
                              ToQueryString(parameters));
}

void GoogleDistributionService::OpenProductPage(const std::string& appIdentifier, LinkParameters parameters) {
  Open("https://play.google.com/store/apps/details", "id", appIdentifier, std::move(parameters));
}

void AmazonDistributionService::OpenProductPage(const std::string& appIdentifier, LinkParameters parameters) {
  Open("https://www.amazon.com/gp/mas/dl/android", "p", appIdentifier, std::move(parameters));
}

void AppleDistributionService::OpenProductPage(const std::string& appIdentifier, LinkParameters parameters) {
  if (appIdentifier.empty()) throw ArgumentError("appIdentifier");
  if (!_opening.insert(appIdentifier).second)
    return Log::Warning("Cannot open " + appIdentifier + " product page due to it already opening or being open.");
  parameters.push_back({"bundleId", {appIdentifier}});
  const std::string lookup = Host::Current().Settings.Get("apple_lookup", "https://itunes.apple.com/lookup");
  const std::shared_ptr<HttpRequest> request = HttpRequest::Make("GET", lookup + "?" + ToQueryString(parameters));
  const Request<> sent = request->Send();
  // The lambda holds the request itself, so it is still there when its reply is read. The list
  // passed on already contains bundleId, which therefore ends up in the page's address too.
  sent.Completed().Add(this, [=, this] { OnLookedUp(appIdentifier, parameters, *request); });
  // A page that comes later was not just asked for.
  constexpr float LongestWait = 10;
  DelayCall::BySeconds(LongestWait, this, [=, this] {
    // A request that has ended was left to OnLookedUp, and by now the identifier may stand there
    // for a newer call, so it is not touched.
    if (request->Outcome() != HttpOutcome::Running) return;
    request->Abort();
    _opening.erase(appIdentifier);
  });
}

void AppleDistributionService::OnLookedUp(const std::string& appIdentifier, const LinkParameters& parameters,
                                          HttpRequest& lookup) {
  constexpr float Seconds = 0.5f;  // until the page is in front
  // With bounds: each letter that a pattern without them takes costs a piece of the stack.
  static const std::regex number("\"trackId\"\\s{0,9}:\\s{0,9}([0-9]{1,20})");
  // The match refers to places inside this string, so it has to live until the number has been
  // taken out.
  const std::string reply(AsText(lookup.Reply()));
  std::smatch found;
  // Without a number no page opens, and the identifier is freed at once so that the next call can
  // try again.
  if (lookup.Outcome() != HttpOutcome::Success || !std::regex_search(reply, found, number)) {
    _opening.erase(appIdentifier);
    return;
  }
  // The number follows directly, so a page address from a server has to end where the number
  // begins. A reply with "trackId": 123 gives an address that ends in id123 before the query.
  const std::string page = BaseProductPageUri.empty() ? "https://apps.apple.com/app/id" : BaseProductPageUri;
  Host::Current().Links->Open(page + found[1].str() + "?" + ToQueryString(parameters));
  DelayCall::BySeconds(Seconds, this, [this, appIdentifier] { _opening.erase(appIdentifier); });
}
