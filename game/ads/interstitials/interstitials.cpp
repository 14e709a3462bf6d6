/*
 * Takes a page through the steps None, Loading, Ready and Showing, for a screen that is entered
 * again, a while of play or a trigger. Prepare asks the scheduler to preload, OnPreloaded and
 * OnUpdate wait for a quiet moment, Show hands over, and the result leads to End. Every way back
 * to None runs through Cancel, which takes back listeners, sounds and context. The subclasses
 * decide when to call Prepare, and whether the end of a page matters to them.
 */
#include "game/ads/interstitials/interstitials.h"

#include "game/ads/road/road_to_map.h"
#include "game/ads/services/ad_status_listener.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/audio_video/service/audio_service.h"
#include "game/core/services/core_services.h"
#include "game/persistence/configurations/configuration_manager.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/ui/flow/flow_manager.h"
#include "input/input.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/type.h"

namespace {
constexpr const char *AllSounds = "Master", *Context = "VantorNetwork_Interstitial", *Play = "Dollhouse";
constexpr float Rest = 1;  // seconds without a finger

bool s_hasEnteredView = false;  // a screen that is entered again has been left before, in this run
const SessionReset s_enteredReset([] { s_hasEnteredView = false; });

bool IsTouched() { return !Input::Touches().empty() || Input::Mouse().Held; }
}  // namespace

// ---- What all have in common ----

void InterstitialComponent::Prepare(const std::string& location) {
  if (_step != Step::None) return;
  // A warning that is due goes first. Nothing is asked for, but OnEnded still runs, so that a
  // timeout component starts its count again.
  if (RoadToMap::IsWarningDue()) return OnEnded();
  _location = location;
  _waited = _rested = 0;
  Ask();
}

bool InterstitialComponent::IsInFront() const {
  // Without the test for null, a component without a view would match a manager that has none
  // either.
  return CurrentView && FlowManager::IsSettled() && FlowManager::Instance().CurrentView() == CurrentView;
}

// By what is no screen of its own: another page, dressing up, drawing.
bool InterstitialComponent::IsCovered() const {
  // With no service or no context at all, nothing counts as a cover.
  const auto contexts = CoreServices::Get<IStageContextService>();
  return AdvertisementHelper::IsAttemptingToShowAd() ||
         (contexts && !contexts->Contexts().empty() && !contexts->IsActive({Play}));
}

void InterstitialComponent::OnUpdate() {
  // Showing is left out: the page itself may count as a cover, and Pass would then end it.
  if (_step != Step::Loading && _step != Step::Ready) return;
  if (IsCovered()) return Pass();
  _waited += Time::Delta();
  // A touch starts the rest over: 0.9 seconds and a tap make 0.
  _rested = IsTouched() || !IsInFront() ? 0 : _rested + Time::Delta();
  // A patience of 0 waits without limit. Only loading is timed, so a page that is ready may wait
  // longer for the finger to lift.
  if (_step == Step::Loading && _patience > 0 && _waited > _patience) return End();
  // There is room for one page only: meanwhile the more-apps button may have taken it.
  if (_step == Step::Ready && _rested >= Rest) Ask();
}

// Never right behind a gate, the settings or another page.
void InterstitialComponent::Pass() {
  if (_step == Step::Loading || _step == Step::Ready) End();
}

void InterstitialComponent::Ask() {
  _step = Step::Loading;
  // Listening comes before asking, or an answer given within the call would be missed.
  AdvertisementHelper::OnPreloadResult.Add(this, &InterstitialComponent::OnPreloaded);
  AdvertisementHelper::PreloadAdvertisement(_location);
}

void InterstitialComponent::OnPreloaded(bool isReady, const std::string& location) {
  if (location != _location || _step != Step::Loading) return;  // somebody else's
  if (!isReady) return End();
  _step = Step::Ready;
  // An answer after 0.4 seconds finds too little rest and leaves the step at Ready. Once the rest
  // reaches 1, OnUpdate asks again, and that second answer gets through here. The other conditions
  // are tested anew because they may have changed in between.
  if (_rested >= Rest && !IsTouched() && IsInFront() && !IsCovered()) Show();
}

void InterstitialComponent::Show() {
  // The step and the listeners are set before the call, since its results may arrive before it
  // returns.
  _step = Step::Showing;
  AdvertisementHelper::OnAdSuccess.Add(this, &InterstitialComponent::OnShown);
  AdvertisementHelper::OnAdFailure.Add(this, &InterstitialComponent::OnShown);
  AdvertisementStatusHandler::RegisterAdvertisementCallbacks({this, &InterstitialComponent::OnAdStatus});
  AdvertisementHelper::ShowAdvertisement(_location);
}

// The room goes on until there is something to see.
void InterstitialComponent::OnAdStatus(Ref<AdStatusListener> listener) {
  // The flag lets a repeated status through only once, so one pause and one pushed context match
  // the single GiveBack.
  if (listener->Status() != AdvertisementServiceStatus::AdDisplayed || _hasTaken) return;
  if (AdvertisementHelper::LocationBeingShown() != _location) return;
  _hasTaken = true;
  if (const auto audio = CoreServices::Get<IAudioService>()) audio->Pause(AllSounds);
  if (const auto contexts = CoreServices::Get<IStageContextService>()) contexts->PushContext({Context});
}

void InterstitialComponent::OnShown() {
  if (AdvertisementHelper::LocationBeingShown() == _location) End();
}

void InterstitialComponent::GiveBack() {
  // Cancel also comes here when nothing was taken, and then nothing may be resumed. The context is
  // popped only while it is active, so as not to take away somebody else's.
  if (!std::exchange(_hasTaken, false)) return;
  if (const auto contexts = CoreServices::Get<IStageContextService>(); contexts && contexts->IsActive({Context}))
    contexts->PopContext();
  if (const auto audio = CoreServices::Get<IAudioService>()) audio->Resume(AllSounds);
}

void InterstitialComponent::Cancel() {
  _step = Step::None;
  AdvertisementHelper::OnPreloadResult.RemoveAll(this);
  AdvertisementHelper::OnAdSuccess.RemoveAll(this);
  AdvertisementHelper::OnAdFailure.RemoveAll(this);
  AdvertisementStatusHandler::UnRegisterAdvertisementCallbacks({this, &InterstitialComponent::OnAdStatus});
  GiveBack();
}

void InterstitialComponent::End() {
  // The step is None again before OnEnded runs, so an override could call Prepare at once.
  Cancel();
  OnEnded();
}

void InterstitialComponent::OnDestroyed() {
  // The scheduler's events hold a pointer to this component, which must be gone before the
  // component is.
  Cancel();
  ViewComponent::OnDestroyed();
}

// ---- When a screen is entered again ----

bool EntryInterstitialComponent::HasEnteredView() { return s_hasEnteredView; }

void EntryInterstitialComponent::PrepareAd() {
  // With the defaults the first visit asks for nothing and later ones use "ReturnWorldMap".
  // Without the skip, the first uses "EnterWorldMap", or the usual location if that is empty.
  if (!s_hasEnteredView && _skipFirstEntry) return;
  const bool isFirst = !s_hasEnteredView && !_interstitialFirstEntryLocation.empty();
  Prepare(isFirst ? _interstitialFirstEntryLocation : _interstitialLocation);
}

void EntryInterstitialComponent::OnViewOpened() {
  if (_triggerOnViewOpen) PrepareAd();
}

void EntryInterstitialComponent::OnViewClosed() {
  InterstitialComponent::OnViewClosed();
  // Set on closing rather than opening, so the whole first visit counts as the first. All entry
  // components share it.
  s_hasEnteredView = true;
}

// ---- After each while of play ----

class TimeoutInterstitialComponent : public InterstitialComponent {
  DESCRIBED;

 protected:
  void OnStart() override {
    _timeoutTime = ConfigurationManager::Instance().GetFloatValue(_timeoutTimeConfigKey, 0);
    SetEnabled(_timeoutTime >= 1);  // below a second means never
  }
  void OnUpdate() override {
    InterstitialComponent::OnUpdate();
    // The count stays at its limit while a page is under way, which keeps Prepare from being
    // called in each frame. Time behind another view does not count: with a limit of 300, it takes
    // 300 seconds in front.
    if (_played >= _timeoutTime || !IsInFront()) return;
    _played += Time::Delta();
    if (_played >= _timeoutTime) Prepare(_interstitialLocation);
  }
  // A page that was given up costs a full new while as well, not just one that was shown.
  void OnEnded() override { _played = 0; }

 private:
  std::string _interstitialLocation = "Sandbox", _timeoutTimeConfigKey = "SandboxInterstitialTimeout";
  float _timeoutTime = 0, _played = 0;  // seconds
};

// ---- When data says so ----

class TriggerInterstitialComponent : public InterstitialComponent {
  DESCRIBED;

 public:
  void PrepareAd() { Prepare(_interstitialLocation); }

 private:
  std::string _interstitialLocation = "InterstitialLocation";
};

TYPE(InterstitialComponent, "Vantor.VIX.Ads.InterstitialComponent") { type.Base<ViewComponent>(); }
// The patience is no field, so data cannot change it.
TYPE(EntryInterstitialComponent, "Vantor.VIX.Ads.EntryInterstitialComponent") {
  type.Base<InterstitialComponent>();
  type.Field("InterstitialLocation", &EntryInterstitialComponent::_interstitialLocation);
  type.Field("SkipFirstEntry", &EntryInterstitialComponent::_skipFirstEntry);
  type.Field("InterstitialFirstEntryLocation", &EntryInterstitialComponent::_interstitialFirstEntryLocation);
  type.Field("TriggerOnViewOpen", &EntryInterstitialComponent::_triggerOnViewOpen);
}
TYPE(TimeoutInterstitialComponent, "Vantor.VIX.Ads.TimeoutInterstitialComponent") {
  type.Base<InterstitialComponent>();
  type.Field("InterstitialLocation", &TimeoutInterstitialComponent::_interstitialLocation);
  type.Field("TimeoutTimeConfigKey", &TimeoutInterstitialComponent::_timeoutTimeConfigKey);
}
TYPE(TriggerInterstitialComponent, "Vantor.VIX.Ads.TriggerInterstitialComponent") {
  type.Base<InterstitialComponent>();
  type.Field("InterstitialLocation", &TriggerInterstitialComponent::_interstitialLocation);
  type.Method("PrepareAd", &TriggerInterstitialComponent::PrepareAd);
}
