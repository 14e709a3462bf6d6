#pragma once
// AdStatusListener: what a service of advertisements is doing, for everybody who wants to know.
//
//   AdvertisementStatusHandler::RegisterAdvertisementCallbacks({this, &IntroView::OnAdStatus});   // of all services
#include <string>
#include <vector>

#include "object/event.h"

// Reports name them exactly so.
enum class AdvertisementServiceStatus {
  Unknown,
  AdCacheRequested,
  AdDisplayRequested,
  AdDisplayTimedOut,
  AdDisplayed,
  AdClosedByUser,
  AdDisplayFailed,
  AdDismissed,
  AdCacheSucess,
  AdCacheFailed,
  AdCacheTimedOut,
  AdClickedByUser,
  AdPaused,
  AdPlaying,
  AdStopped,
  AdRewardRecieved,
  AdStatusCheck
};

class AdStatusListener : public Object {
 public:
  explicit AdStatusListener(std::string serviceName) : _serviceName(std::move(serviceName)) {}

  Event<Ref<AdStatusListener>> OnAdStatusReceived;

  const std::string& ServiceName() const { return _serviceName; }
  AdvertisementServiceStatus Status() const { return _status; }
  const std::string& LastShownLocation() const { return _lastShownLocation; }

  // A handler sends its statuses by its own SendServiceStatus, which also reacts to them.
  void SendServiceStatus(AdvertisementServiceStatus status);

  bool DidSucceedLastAttempt = false;  // the latest advertisement was this service's

 private:
  std::string _serviceName, _lastShownLocation;
  AdvertisementServiceStatus _status = AdvertisementServiceStatus::Unknown;
};

namespace AdvertisementStatusHandler {
void RegisterAdvertisementCallbacks(const Handler<Ref<AdStatusListener>>& callback);
void UnRegisterAdvertisementCallbacks(const Handler<Ref<AdStatusListener>>& callback);

// Where something was shown in this run, the latest first, then "DEFAULT". All services share the list.
const std::vector<std::string>& LocationsServed();
// Only the service that was registered first counts, and it must be among `services`, unless that is empty.
bool DidShowAdAtLocation(const std::string& location, const std::vector<std::string>& services);
}  // namespace AdvertisementStatusHandler
