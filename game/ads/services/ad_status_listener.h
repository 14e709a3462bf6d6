#pragma once
// AdStatusListener: what a service of advertisements is doing, for everybody who wants to know.
//
//   AdvertisementStatusHandler::RegisterAdvertisementCallbacks({this, &IntroView::OnAdStatus});   // of all services
#include <list>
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
}  // namespace AdvertisementStatusHandler
