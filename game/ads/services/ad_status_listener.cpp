/*
 * Keeps the latest status of a service, tells whoever listens, and remembers in which places
 * something was displayed during the session. SendServiceStatus stores the status and the place
 * before it raises the event, so a callback that reads them back finds the new values. The list of
 * places is shared by all services, and the rules of AdWrapper ask it through DidShowAdAtLocation.
 */
#include "game/ads/services/ad_status_listener.h"

#include <algorithm>

#include "game/ads/services/ad_wrapper.h"
#include "game/ads/services/advertisement_helper.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(AdvertisementServiceStatus, "Vantor.Network.AdvertisementServiceStatus") {
  using enum AdvertisementServiceStatus;
  type.Member("Unknown", Unknown);
  type.Member("AdCacheRequested", AdCacheRequested);
  type.Member("AdDisplayRequested", AdDisplayRequested);
  type.Member("AdDisplayTimedOut", AdDisplayTimedOut);
  type.Member("AdDisplayed", AdDisplayed);
  type.Member("AdClosedByUser", AdClosedByUser);
  type.Member("AdDisplayFailed", AdDisplayFailed);
  type.Member("AdDismissed", AdDismissed);
  type.Member("AdCacheSucess", AdCacheSucess);
  type.Member("AdCacheFailed", AdCacheFailed);
  type.Member("AdCacheTimedOut", AdCacheTimedOut);
  type.Member("AdClickedByUser", AdClickedByUser);
  type.Member("AdPaused", AdPaused);
  type.Member("AdPlaying", AdPlaying);
  type.Member("AdStopped", AdStopped);
  type.Member("AdRewardRecieved", AdRewardRecieved);
  type.Member("AdStatusCheck", AdStatusCheck);
}

namespace {
std::vector<std::string> s_locationsServed{"DEFAULT"};
const SessionReset s_locationsReset([] { s_locationsServed = {"DEFAULT"}; });
}  // namespace

void AdStatusListener::SendServiceStatus(AdvertisementServiceStatus status) {
  _status = status;
  if (status == AdvertisementServiceStatus::AdDisplayed) {
    // The place comes from the request in work, so AdDisplayed must be sent before the scheduler
    // has answered it; afterwards the name is empty.
    _lastShownLocation = AdvertisementHelper::LocationBeingShown();
    // Erased first, so a place stands in the list once: after A and then B, showing A again gives
    // A, B, DEFAULT.
    std::erase(s_locationsServed, _lastShownLocation);
    s_locationsServed.insert(s_locationsServed.begin(), _lastShownLocation);
  }
  OnAdStatusReceived(*this);
}

namespace AdvertisementStatusHandler {
// Reaches the services registered by now; one that is registered later needs another call.
void RegisterAdvertisementCallbacks(const Handler<Ref<AdStatusListener>>& callback) {
  for (const Ref<AdWrapper>& service : AdvertisementHelper::RegisteredServices())
    service->Listener().OnAdStatusReceived.Add(callback);
}
void UnRegisterAdvertisementCallbacks(const Handler<Ref<AdStatusListener>>& callback) {
  for (const Ref<AdWrapper>& service : AdvertisementHelper::RegisteredServices())
    service->Listener().OnAdStatusReceived.Remove(callback);
}

const std::vector<std::string>& LocationsServed() { return s_locationsServed; }
bool DidShowAdAtLocation(const std::string& location, const std::vector<std::string>& services) {
  const std::vector<Ref<AdWrapper>> registered = AdvertisementHelper::RegisteredServices();
  if (registered.empty()) return false;
  const bool counts = services.empty() || std::ranges::find(services, registered[0]->ModuleKey()) != services.end();
  return counts && std::ranges::find(s_locationsServed, location) != s_locationsServed.end();
}
}  // namespace AdvertisementStatusHandler
