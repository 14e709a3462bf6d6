// AdvertisementIntroView: a film of the maker's before the very first map. What has not begun to show in time does
// not show: the map follows.
#include "game/ads/road/road_to_map.h"
#include "game/ads/services/ad_status_listener.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/time/pause_manager.h"
#include "game/ui/flow/view.h"
#include "loop/time.h"
#include "object/type.h"

class AdvertisementIntroView : public View {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;

 protected:
  void OnUpdate() override;

 private:
  void OnPreloaded(bool isReady, const std::string& location);
  void OnAdStatus(Ref<AdStatusListener> listener);
  void OnShown();
  void GoToNextScene();

  // None lasts until the view opens. Waiting is the one step in which time runs; Showing has
  // stopped the clock, Leaving asks for the map each frame, and Gone asks no more.
  enum class Step { None, Waiting, Showing, Leaving, Gone } _step = Step::None;
  float _timeLeft = 0;  // seconds
  std::string _actionKey = RoadToMap::ToMap;
};

TYPE(AdvertisementIntroView, "Vantor.Network.AdvertisementIntroView") {
  type.Base<View>();
  type.Field("ActionKey", &AdvertisementIntroView::_actionKey);
}

void AdvertisementIntroView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  RoadToMap::HideCurtain();
}

void AdvertisementIntroView::OnViewOpened() {
  View::OnViewOpened();
  if (!AdvertisementHelper::CanShowAdvertisement(RoadToMap::IntroLocation)) return GoToNextScene();
  // Step and time are set before the preload is requested: OnPreloaded drops an answer that finds
  // any step but Waiting.
  _step = Step::Waiting;
  _timeLeft = float(AdvertisementHelper::Configuration().IntroAdvertisementTimeOutTime);
  AdvertisementHelper::OnPreloadResult.Add(this, &AdvertisementIntroView::OnPreloaded);
  AdvertisementHelper::OnAdSuccess.Add(this, &AdvertisementIntroView::OnShown);
  AdvertisementHelper::OnAdFailure.Add(this, &AdvertisementIntroView::OnShown);
  AdvertisementStatusHandler::RegisterAdvertisementCallbacks({this, &AdvertisementIntroView::OnAdStatus});
  AdvertisementHelper::PreloadAdvertisement(RoadToMap::IntroLocation);
}

void AdvertisementIntroView::OnUpdate() {
  // The order of the conditions keeps the clock still during a pause and once the film shows: with
  // 5 seconds left, a pause of 10 still leaves 5.
  if (_step == Step::Waiting && !PauseManager::Instance().IsPaused() && (_timeLeft -= Time::Delta()) <= 0)
    GoToNextScene();
  // A busy flow refuses the action, so Leaving stays and the next frame tries again. A timeout
  // above gets its first try in this same frame.
  if (_step == Step::Leaving && RoadToMap::LeadOn(_actionKey)) _step = Step::Gone;
}

void AdvertisementIntroView::OnPreloaded(bool isReady, const std::string& location) {
  if (location != RoadToMap::IntroLocation || _step != Step::Waiting) return;  // somebody else's
  // A ready film leaves the step at Waiting, so the same clock also covers the time until the
  // service reports AdDisplayed.
  isReady ? AdvertisementHelper::ShowAdvertisement(location) : GoToNextScene();
}

void AdvertisementIntroView::OnAdStatus(Ref<AdStatusListener> listener) {
  if (_step == Step::Waiting && listener->Status() == AdvertisementServiceStatus::AdDisplayed) _step = Step::Showing;
}

void AdvertisementIntroView::OnShown() {
  // Success and failure both end here, since the map follows either. The location check ignores
  // what was shown for another place.
  if (AdvertisementHelper::LocationBeingShown() == RoadToMap::IntroLocation) GoToNextScene();
}

// This only marks the step; OnUpdate triggers the action. The callbacks go at once, so that a late
// answer cannot lead on a second time.
void AdvertisementIntroView::GoToNextScene() {
  _step = Step::Leaving;
  AdvertisementHelper::OnPreloadResult.RemoveAll(this);
  AdvertisementHelper::OnAdSuccess.RemoveAll(this);
  AdvertisementHelper::OnAdFailure.RemoveAll(this);
  AdvertisementStatusHandler::UnRegisterAdvertisementCallbacks({this, &AdvertisementIntroView::OnAdStatus});
}
