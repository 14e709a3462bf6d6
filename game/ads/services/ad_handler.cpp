/*
 * Runs one advertisement request from its start to its single answer. Start stores the entries,
 * and OnUpdate then takes them one at a time, loading or showing each under a time limit. What a
 * service reports passes through SendServiceStatus to the listeners and then to
 * OnCallbackReceived, which either frees the handler for the next entry or ends the request.
 * CleanUpHandler restores the sound and has the object destroyed, and only OnDestroyed calls back
 * with the result.
 */
#include "game/ads/services/ad_handler.h"

#include <algorithm>

#include "data/text.h"
#include "device/app.h"
#include "game/ads/services/ad_wrapper.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/ads/services/advertisement_telemetry.h"
#include "game/audio_video/manager/audio_manager.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/platform/clock/timestamp.h"
#include "game/promotion/network/reward_ads_telemetry.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(AdHandler, "Vantor.Network.AdHandler") { type.Base<Component>(); }

using enum AdvertisementServiceStatus;
using AdConfig::AdEntry;

namespace {
constexpr size_t MostEntries = 10;  // that are tried: others wait for the answer
}

void AdHandler::ManageAd(std::vector<AdEntry> entries, AdCallback callback) {
  Start(std::move(entries), std::move(callback), false);
}
void AdHandler::ManagePreloadAd(std::vector<AdEntry> entries, AdCallback callback) {
  Start(std::move(entries), std::move(callback), true);
}
void AdHandler::ManageRefresh(std::vector<AdEntry> entries, EntryCallback onRefreshed, AdCallback callback) {
  // Must be set before Start, which looks at it to decide whether the list is cut.
  _onRefreshed = std::move(onRefreshed);
  Start(std::move(entries), std::move(callback), true);
}
void AdHandler::Start(std::vector<AdEntry> entries, AdCallback callback, bool isPreload) {
  // Of 12 entries a plain request tries the first 10; a refresh keeps all 12, since each has to be
  // reported.
  if (entries.size() > MostEntries && !_onRefreshed) entries.resize(MostEntries);
  _entries = std::move(entries);
  _callback = std::move(callback);
  _isPreload = isPreload;
  _isInProgress = true;
  App::FocusChanged.Add(this, &AdHandler::OnFocusChanged);
}

void AdHandler::OnUpdate() {
  if (!_isInProgress) return;
  // After focus returns, one frame counts as 0 seconds. Otherwise 40 seconds spent elsewhere would
  // use up a wait of 10 at once.
  const float passed = std::exchange(_skipsTick, false) ? 0 : float(Time::RawDelta());
  // A limit of 0 means none, so the subtraction happens only while one is running. The whole
  // request's limit is checked before the entry's.
  if (_cleanUpTime > 0 && (_cleanUpTime -= passed) <= 0) return OnTimeOver();
  // The next entry begins here and not inside the report of the last one, so services that fail at
  // once do not nest their calls.
  if (!_isTrying) return TryNextEntry();
  if (_waitTime > 0 && (_waitTime -= passed) <= 0) SendServiceStatus(_isPreload ? AdCacheTimedOut : AdDisplayTimedOut);
}

void AdHandler::StartTimedCleanUp() {
  // A second call does not prolong a limit that is running. The setting is held between 1 and 600
  // seconds, so a 0 becomes 1.
  if (_isInProgress && _cleanUpTime <= 0)
    _cleanUpTime = float(std::clamp(_service->Configuration()->AdHandlerCleanupTimer, 1, 600));
}
// A preload that runs out of time just ends. A show is taken as seen and goes through EndShow,
// with the reward.
void AdHandler::OnTimeOver() { _isPreload ? CleanUpHandler() : EndShow(); }
void AdHandler::EndShow() { AdShowSuccess(AdRewardInfo::RewardResult::RewardSucces); }

void AdHandler::TryNextEntry() {
  // An empty list ends here in the first update. A refresh also arrives here after its last entry,
  // and its answer is true if at least one was ready.
  if (_nextEntry == _entries.size()) return CleanUpHandler();
  _isTrying = true;
  _adBeingProcessed = _entries[_nextEntry++];
  _isPreload ? PreLoadAdService() : CallService();
}

void AdHandler::EndEntry(bool isReady) {
  // The listener hears of the entry while it is still the current one; the next update may replace
  // it.
  if (_onRefreshed) _onRefreshed(_adBeingProcessed, isReady);
  _isTrying = false;
}

void AdHandler::Wait() { _waitTime = float(std::clamp(_service->Configuration()->AdHandlerWaitTime, 1, 60)); }

void AdHandler::PreLoadAdService() {
  SendServiceStatus(AdCacheRequested);
  // Must follow the status above, because OnCallbackReceived sets the wait to 0. It must also come
  // before the load: a service that answers at once clears it again.
  Wait();
  const std::string id = _adBeingProcessed.Id;
  switch (AdType()) {
    case AdConfig::AdType::Interstitial: return LoadInterstitialAd(id);
    case AdConfig::AdType::Video: return LoadVideoAd(id);
    case AdConfig::AdType::Reward: return LoadRewardedAd(id);
    case AdConfig::AdType::HubButton: return LoadHubButtonAd(id);
    default: return;  // nobody loads it, so its time runs out
  }
}

// A derived handler calls this before it shows anything: the start time for the duration and the
// wait have to be set before the service can report.
void AdHandler::CallService() {
  VantorTelemetry::LogEvent(
      AdvertisementTelemetry::Plain("ADDISPLAYREQUEST", _adBeingProcessed, _service->ModuleKey()));
  LogError("ADDISPLAYREQUEST", "NONE");
  _startTime = Timestamp::GetUnixTimestamp();
  SendServiceStatus(AdDisplayRequested);
  Wait();
  LogTelemetry("StartAd");
}

// ---- What the service reports ----

void AdHandler::CacheSuccess(const std::string&) {
  if (AdType() == AdConfig::AdType::Reward) {
    RewardAdsTelemetry::CacheRewardedAd("success", "ThirdParty");
    RewardAdsTelemetry::UpdateTotalRewardedAdsCached();
  }
  // Rewarded loads are counted even outside a preload, but only a preload can be ended by one.
  if (!_isPreload) return;
  _isSuccess = true;
  _service->OnCacheSuccess(_adBeingProcessed);
  SendServiceStatus(AdCacheSucess);
}
void AdHandler::CacheFailed(const std::string&) {
  if (AdType() == AdConfig::AdType::Reward) RewardAdsTelemetry::CacheRewardedAd("failure", "ThirdParty");
  SendServiceStatus(AdCacheFailed);
}
void AdHandler::AdShowSuccess(AdRewardInfo::RewardResult result) {
  // The reward is settled before the status goes out, because AdDismissed leads to the end of the
  // request.
  HandleRewardResult(result);
  _isSuccess = true;
  AdvertisementHelper::OnAdShown(AdType());
  SendServiceStatus(AdDismissed);
}
void AdHandler::AdShowFailed(AdRewardInfo::RewardResult result) {
  HandleRewardResult(result);
  SendServiceStatus(AdDisplayFailed);
}

void AdHandler::SendServiceStatus(AdvertisementServiceStatus status) {
  // A service may report after the request has ended; such late reports reach neither the
  // listeners nor this handler.
  if (!_isInProgress || !_service) return;
  AdStatusListener& listener = _service->Listener();
  listener.SendServiceStatus(status);
  OnCallbackReceived(listener);
}

void AdHandler::OnCallbackReceived(AdStatusListener& listener) {
  const AdvertisementServiceStatus status = listener.Status();
  const std::string name(Types::NameOf(status));
  if (_isPreload) {
    const std::string location = _adBeingProcessed.Location.empty() ? "UNKNOWN" : Upper(_adBeingProcessed.Location);
    VantorTelemetry::LogEvent("ADCACHERESULT." + location + "." + listener.ServiceName() + "." + name);
  }
  // Any status ends the present wait. Whoever sends a request status must therefore call Wait
  // afterwards.
  _waitTime = 0;
  switch (status) {
    case AdDisplayed: AdvertisementTelemetry::SaveAdCount(AdType()); return LogTelemetry("ADIMPRESSION", true);
    case AdDismissed:
      // Fixed before the report, which reads _duration. StartAd and ADIMPRESSION are sent earlier
      // and carry 0.
      _duration = GetAdDuration();
      LogTelemetry("CompleteAd");
      return CleanUpHandler();
    // One ready entry is enough for a plain preload. A refresh goes on to the next.
    case AdCacheSucess: return _onRefreshed ? EndEntry(true) : CleanUpHandler();
    case AdDisplayTimedOut:
    case AdDisplayFailed:
      LogError("ADFAILED", name);
      // A rewarded show that failed ends the request, as its reward result has already been
      // reported. A timeout, or a failure of another kind of advertisement, moves on to the next
      // entry.
      if (status == AdDisplayFailed && AdType() == AdConfig::AdType::Reward) return CleanUpHandler();
      _isTrying = false;
      return;
    case AdCacheTimedOut:
    case AdCacheFailed: LogError("ADCACHEREQUEST", name); return EndEntry(false);
    default: return;
  }
}

void AdHandler::HandleRewardResult(AdRewardInfo::RewardResult result) const {
  if (AdType() != AdConfig::AdType::Reward) return;
  // Anything but RewardSucces, None included, is passed on as RewardFailed.
  const bool isRewarded = result == AdRewardInfo::RewardResult::RewardSucces;
  if (isRewarded) RewardAdsTelemetry::UpdateTotalRewardedAdsViewed();
  RewardAdsTelemetry::UpdateTotalCurrencyFromRewardedAds(_adBeingProcessed.CurrencyValue);
  RewardAdsTelemetry::CloseRewardedAd(isRewarded, float(GetAdDuration()), _adBeingProcessed.ShowCloseButton);
  AdvertisementHelper::AdRewardResult(isRewarded ? result : AdRewardInfo::RewardResult::RewardFailed,
                                      _adBeingProcessed.CurrencyType);
}

// ---- Reports ----

double AdHandler::GetAdDuration() const { return Timestamp::GetUnixTimestamp() - _startTime; }

void AdHandler::LogError(const std::string& eventName, const std::string& error) const {
  TelemetryEvent event = AdvertisementTelemetry::WithMediation(eventName, _adBeingProcessed, _service->ModuleKey());
  event.Parameters["error_code"] = error;
  VantorTelemetry::LogEvent(event);
}

void AdHandler::LogTelemetry(const std::string& eventName, bool trackPreviousService) const {
  const std::string& service = _service->ModuleKey();
  // The fraction is dropped: 12.9 seconds are reported as 12.
  const std::string duration = std::to_string(int64_t(_duration));
  VantorTelemetry::LogEvent(AdvertisementTelemetry::Plain(eventName, _adBeingProcessed, service));
  // The same step is reported three times: plain, under a name that ends in the service's key, and
  // with mediation under the common name.
  VantorTelemetry::LogEvent(
      AdvertisementTelemetry::WithMediation(eventName + "." + service, _adBeingProcessed, service, duration));
  TelemetryEvent event = AdvertisementTelemetry::WithMediation(eventName, _adBeingProcessed, service, duration);
  if (trackPreviousService) {
    const std::string& previous = AdvertisementHelper::LastServedService();
    event.Parameters["previous_network"] = previous.empty() ? "FIRST_IMPRESSION" : previous;
  }
  VantorTelemetry::LogEvent(event);
}

// ---- Sound ----

void AdHandler::PauseAudio() {
  AudioManager& audio = AudioManager::Instance();
  const bool isFilm = AdType() != AdConfig::AdType::Interstitial;
  // The flag comes last in the condition, so it is set only when this handler really pauses. Music
  // that is muted stays unmarked and is not started by UnPauseAudio; a second call pauses nothing
  // twice.
  if (isFilm && !audio.IsMusicMuted() && !std::exchange(_isMusicPaused, true)) {
    audio.PauseUIMusic();
    audio.PauseMusic();
  }
  if (isFilm && !audio.IsSFXMuted() && !std::exchange(_areSoundsPaused, true)) {
    audio.PauseVOSFX();
    audio.PauseAllLoopingSFX();
  }
  // Speech that is already paused was paused by somebody else, and this handler must not resume
  // it.
  if (VoiceoverManager::IsInstanceNull() || VoiceoverManager::Instance().IsPaused()) return;
  VoiceoverManager::Instance().Pause();
  _isSpeechPaused = true;
}

// Each flag is cleared as it is read, so a second call, such as the one in CleanUpHandler, resumes
// nothing again.
void AdHandler::UnPauseAudio() {
  if (std::exchange(_isMusicPaused, false)) {
    AudioManager::Instance().PlayMusic();
    AudioManager::Instance().PlayUIMusic();
  }
  if (std::exchange(_areSoundsPaused, false)) {
    AudioManager::Instance().ResumeVOSFX();
    AudioManager::Instance().ResumeAllLoopingSFX();
  }
  if (std::exchange(_isSpeechPaused, false) && !VoiceoverManager::IsInstanceNull())
    VoiceoverManager::Instance().Resume();
}

// ---- Its end ----

void AdHandler::CleanUpHandler() {
  // A timeout and a late report may both want to end the request; the first one does. Destruction
  // is put off, since the callers up the stack are still using this object.
  if (!std::exchange(_isInProgress, false)) return;
  UnPauseAudio();
  DestroyLater(OwnObject());
}

// The next request begins inside the answer, and makes its own handler. No answer leads on at the program's end.
void AdHandler::OnDestroyed() {
  // Also covers an object destroyed without CleanUpHandler. The callback is moved out first, so it
  // can run only once, and it gets false unless an entry was ready or shown.
  _isInProgress = false;
  const AdCallback callback = std::exchange(_callback, {});
  if (callback && !App::IsQuitting()) callback(_isSuccess);
}
