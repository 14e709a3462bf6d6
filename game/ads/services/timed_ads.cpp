/*
 * Closing or dismissing an advertisement starts a countdown. When it runs out, a preload is
 * requested, and a successful result for this location raises TimedAdReady and starts the
 * countdown afresh. An advertisement on display stops it. Init makes the one Countdown, which
 * lasts until the session reset drops it together with the listeners of the event.
 */
#include "game/ads/services/timed_ads.h"

#include "game/ads/services/ad_status_listener.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/time/timer.h"
#include "loop/session.h"

namespace TimedAdService {
Event<const std::string&> TimedAdReady;

namespace {
class Countdown : public Object {
 public:
  Countdown() {
    _timer.Completed.Add(this, &Countdown::OnCompleted);
    AdvertisementHelper::OnPreloadResult.Add(this, &Countdown::OnPreloadComplete);
  }
  void OnAdStatusReceived(Ref<AdStatusListener> listener) {
    using enum AdvertisementServiceStatus;
    const AdvertisementServiceStatus status = listener->Status();
    if (status == AdDisplayed) _timer.Stop();
    if (status == AdClosedByUser || status == AdDismissed) Start();
  }

 private:
  void Start() {
    const int interval = AdvertisementHelper::Configuration().TimedAdInterval;
    _timer.Stop();
    // An interval below 1 turns the countdown off; a running timer has been stopped by then.
    if (interval < 1) return;
    _timer.SetDuration(float(interval));
    _timer.Start();
  }
  void OnCompleted() {
    // Runs on before the preload is asked for, so a failed preload, which OnPreloadComplete
    // ignores, is tried again after another interval.
    _timer.Start();
    AdvertisementHelper::PreloadAdvertisement(LocationName);
  }
  void OnPreloadComplete(bool isReady, const std::string& location) {
    if (!isReady || location != LocationName) return;
    TimedAdReady(location);
    Start();
  }

  AutoTimer _timer{this};
};
std::unique_ptr<Countdown> s_countdown;
const SessionReset s_countdownReset([] {
  TimedAdReady.Clear();
  s_countdown.reset();
});
}  // namespace

void Init() {
  if (!s_countdown) s_countdown = std::make_unique<Countdown>();
  AdvertisementStatusHandler::RegisterAdvertisementCallbacks({s_countdown.get(), &Countdown::OnAdStatusReceived});
}
}  // namespace TimedAdService
