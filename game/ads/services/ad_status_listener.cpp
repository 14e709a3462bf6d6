#include "game/ads/services/ad_status_listener.h"

#include "game/ads/services/ad_wrapper.h"
#include "game/ads/services/advertisement_helper.h"

void AdStatusListener::SendServiceStatus(AdvertisementServiceStatus status) {
  _status = status;
  if (status == AdvertisementServiceStatus::AdDisplayed) _lastShownLocation = AdvertisementHelper::LocationBeingShown();
  OnAdStatusReceived(*this);
}

namespace AdvertisementStatusHandler {
void RegisterAdvertisementCallbacks(const Handler<Ref<AdStatusListener>>& callback) {
  for (const Ref<AdWrapper>& service : AdvertisementHelper::RegisteredServices())
    service->Listener().OnAdStatusReceived.Add(callback);
}
void UnRegisterAdvertisementCallbacks(const Handler<Ref<AdStatusListener>>& callback) {
  for (const Ref<AdWrapper>& service : AdvertisementHelper::RegisteredServices())
    service->Listener().OnAdStatusReceived.Remove(callback);
}
}  // namespace AdvertisementStatusHandler
