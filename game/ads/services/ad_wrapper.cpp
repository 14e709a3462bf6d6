/*
 * Decides whether a service may load or show something at a place and, if so, hands the work to a
 * handler. Register gives the service its key, listener and configuration; Initialize takes effect
 * once the service's server answer is in, and SetInitComplete starts the session's wait. A show
 * passes ServiceRules, on the service and the clocks, and LocationRules, which strikes out entries
 * of the place; loads pass a shorter check. Waits between shows are kept in memory on
 * Time::RealTime, while the first launch and the day's count of rewards are in SaveManager.
 */
#include "game/ads/services/ad_wrapper.h"

#include <algorithm>
#include <limits>
#include <set>

#include "game/ads/play_time/play_time_tracker_events.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/ads/services/advertisement_telemetry.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/clock/timestamp.h"
#include "game/platform/network/internet_reachability.h"
#include "game/promotion/network/reward_ads_telemetry.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/serialization/json/typed_reads.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "loop/time.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(AdWrapper::eCacheStatus, "Vantor.Network.AdWrapper.eCacheStatus") {
  type.Member("UNKNOWN", AdWrapper::eCacheStatus::UNKNOWN);
  type.Member("SUCCESS", AdWrapper::eCacheStatus::SUCCESS);
  type.Member("FAILED", AdWrapper::eCacheStatus::FAILED);
}

namespace {
// advertisement_helper.cpp raises the count under the same spelling; were one changed alone, the
// limit of a day would no longer see the shows.
constexpr const char *AdsShownTodayCount = "AdsShownTodayCount", *FirstShownDailyAd = "FirstShownDailyAd";

// A tablet that has no idea of the time learns it in mid play, and all waits would be over.
double SecondsSince(double moment) { return Time::RealTime() - moment; }
bool Contains(const std::vector<std::string>& names, const std::string& name) {
  return std::ranges::find(names, name) != names.end();
}

bool FrequencyCheck(const AdConfig::AdEntry& entry, int attempt) {
  return AdConfig::IsFrequencyValid(entry.PaidFrequency, attempt);
}

// What is saved may be of any kind. Each default differs from what is wanted: one of another kind does not count.
bool IsSaved(const std::string& key, const Value& wanted) {
  SaveManager& saves = SaveManager::Instance();
  if (!saves.ContainsKey(key)) return false;
  const auto text = ConvertValue<std::string>(wanted);
  // An empty text equals the default, so it would match a saved value of another kind; it is left
  // to the tests below.
  if (text && !text->empty() && saves.Load(key, "") == *text) return true;
  if (const bool* isOn = wanted.Get<bool>()) return saves.Load(key, !*isOn) == *isOn;
  const auto whole = ConvertValue<int32_t>(wanted);
  // The complement differs from any int: for a wanted 5 the default is -6.
  if (whole && saves.Load(key, ~*whole) == *whole) return true;
  const auto number = ConvertValue<float>(wanted);
  // NaN equals nothing, so falling back to the default gives false.
  return number && saves.Load(key, std::numeric_limits<float>::quiet_NaN()) == *number;
}
bool CheckRequiredKeys(const AdConfig::AdEntry& entry) {
  return std::ranges::all_of(entry.RequiredKeys, [](const ValueMap::Entry& each) {
    const std::string* key = each.first.Get<std::string>();
    return key && IsSaved(*key, each.second);
  });
}

AdWrapper::Entries ByPriority(AdWrapper::Entries entries) {
  std::ranges::stable_sort(entries, {}, &AdConfig::AdEntry::Priority);
  return entries;
}
}  // namespace

AdWrapper::~AdWrapper() = default;

void AdWrapper::Register(std::unique_ptr<AdWrapper> service, const std::string& moduleKey) {
  if (AdvertisementHelper::GetAdServiceFromName(moduleKey)) return;
  AdWrapper& made = *service;
  made._moduleKey = moduleKey;
  made._listener = std::make_unique<AdStatusListener>(moduleKey);
  AdvertisementHelper::RegisterAdvertisement(std::move(service));

  const std::string firstLaunchKey = moduleKey + "_FirstLaunch";
  // Missing on the first start, so true. False is saved below for the next start, while the member
  // stays true for this run unless the installs say otherwise.
  made._isFirstLaunch = SaveManager::Instance().Load(firstLaunchKey, true);
  if (VantorNetworkService::IsReady() && VantorNetworkService::UserTelemetry().TotalNbInstall >= 2)
    made._isFirstLaunch = false;
  SaveManager::Instance().Save(firstLaunchKey, false);

  made._configuration = made.GetWrapperConfiguration();
  made._configuration->ServerResponseReceived.Add(&made, &AdWrapper::OnResponseReceivedFromServer);
  made._configuration->Load();
}

// Two answers are needed, the scheduler's and this one, in either order: InitializeServices does
// nothing until the scheduler has its own.
void AdWrapper::OnResponseReceivedFromServer() {
  _isUpdatedFromServer = true;
  AdvertisementHelper::InitializeServices();
}

// A call set off by another service's answer may come before this one's own. The flag then stays
// false, and a later InitializeServices calls again.
void AdWrapper::Initialize() { _isInitialized |= _isUpdatedFromServer; }

// The session's wait counts from here. Readiness is told before the preload is queued, so requests
// made by listeners of AdvertisementsReady go ahead of it.
void AdWrapper::SetInitComplete() {
  if (!_configuration->Enabled) return;
  _initializationTime = Time::RealTime();
  AdvertisementHelper::UpdateReadyStatus();
  if (_configuration->PreloadOnInitialize) AdvertisementHelper::PreloadService(_moduleKey);
}

SceneObject& AdWrapper::MakeHandlerObject() const {
  SceneObject& object = SceneObject::Create(_moduleKey + "AdHandler");
  Scenes::KeepAcrossLoads(object);
  return object;
}

// ---- Rules ----

bool AdWrapper::KnowsNoTimers(const std::string& location) const {
  // Spares a place the waits between shows, the shared one and its own, but not the waits before
  // the first show.
  return Contains(_configuration->IgnoreTimeLocations, location);
}

// Tests one rule after another without stopping at a broken one, so several flags may come back:
// no internet and a running global wait give 2 | 128 = 130.
int AdWrapper::ServiceRules(const AdRequest& request) const {
  int broken = SUCCESS;
  const auto rule = [&](bool holds, eShowInterstitialResult flag) {
    if (!holds) broken |= flag;
  };
  const AdWrapperConfiguration& settings = *_configuration;
  rule(settings.Enabled, ADVERTISEMENT_DISABLED);
  rule(VantorInternetReachability::Instance().IsInternetReachable(), INTERNET_UNREACHABLE);
  rule(!_isFirstLaunch || settings.InterstitialsFirstRun || request.Location.find("HubButton") != std::string::npos,
       FIRST_LAUNCH_CHECK_FAILED);
  if (request.IgnoreTimers) return broken;

  const auto& played = PlayTimeTrackerEvents::Tracking();
  rule((played ? played->TotalPlaytime : 0) >= settings.MinutesBeforeFirstAd, SHOW_MINUTES_BEFORE_FIRST_AD_FAILED);
  rule(SecondsSince(_initializationTime) >= settings.SecondsBeforeFirstAdForSession,
       SESSION_PLAY_TIME_BEFORE_FIRST_AD_FAILED);
  if (KnowsNoTimers(request.Location)) return broken;
  rule(SecondsSince(AdvertisementHelper::LastShownTime()) >=
           AdvertisementHelper::Configuration().SecondsBetweenInterstitials,
       GLOBAL_TIMER_FAILED);
  return broken;
}

// Rules are applied in order to what the earlier ones left. If one of two entries fails the prefix
// and the other the frequency, the answer is FREQUENCY_CHECK_FAILED, the rule that took the last.
int AdWrapper::LocationRules(const AdRequest& request, int attempt, Entries& entries) const {
  // Keeps the entries that pass. The flag of the first rule that leaves none is the answer.
  int broken = entries.empty() ? NO_ADS_IN_LOCATION_ENABLED : SUCCESS;
  // After a flag is set the later calls do nothing, so the first reason stays and the loop over
  // the conditional rules may run on.
  const auto keep = [&](eShowInterstitialResult flag, auto passes) {
    if (broken) return;
    std::erase_if(entries, [&](const AdConfig::AdEntry& entry) { return !passes(entry); });
    if (entries.empty()) broken = flag;
  };
  if (!broken && MaxAdsPerDayShown(entries)) return MAX_ADS_SHOWN_TODAY;
  keep(LOCATION_PREFIX_UNDEFINED, [&](const AdConfig::AdEntry& entry) {
    return request.LocationPrefix.empty() || entry.LocationPrefix.empty() ||
           entry.LocationPrefix == request.LocationPrefix;
  });
  // A rule matters if it names this service, or none, and this place. Once something was shown at
  // one of the places it watches, only white-listed entries remain.
  for (const ConditionalRule& rule : AdvertisementHelper::Configuration().ConditionalLocations) {
    if (!rule.ServicesToCheck.empty() && !Contains(rule.ServicesToCheck, _moduleKey)) continue;
    if (!Contains(rule.SkipDisplayForTheseLocations, request.Location)) continue;
    const bool isHeldBack = std::ranges::any_of(rule.LocationsCheckedForCondition, [&](const std::string& location) {
      return AdvertisementStatusHandler::DidShowAdAtLocation(location, rule.ServicesToCheck);
    });
    if (isHeldBack) keep(CONDITIONAL_LOCATION_SHOWN, std::mem_fn(&AdConfig::AdEntry::IsWhiteListed));
  }
  keep(FREQUENCY_CHECK_FAILED, [&](const AdConfig::AdEntry& entry) { return FrequencyCheck(entry, attempt); });
  keep(AD_TIMER_FAILED, [&](const AdConfig::AdEntry& entry) { return TimerCheck(entry); });
  keep(REQUIRED_KEY_CHECK_FAILED, &CheckRequiredKeys);
  return broken;
}

bool AdWrapper::TimerCheck(const AdConfig::AdEntry& entry) const {
  const auto last = _locationTimer.find(entry.Location);
  // A place that has not shown yet passes. With a wait of 60 and a last show at 100, 150 fails and
  // 160 passes.
  return last == _locationTimer.end() || KnowsNoTimers(entry.Location) ||
         SecondsSince(last->second) >= entry.SecondsBetweenInterstitials;
}

AdWrapper::Entries AdWrapper::EntriesAt(const std::string& location) const {
  Entries entries;
  std::ranges::copy_if(_configuration->Locations(), std::back_inserter(entries),
                       [&](const AdConfig::AdEntry& entry) { return entry.Enabled && entry.Location == location; });
  return entries;
}

int AdWrapper::CheckRules(const AdRequest& request, int attempt, Entries& entries) const {
  entries = EntriesAt(request.Location);
  const int broken = ServiceRules(request) | LocationRules(request, attempt, entries);
  if (!entries.empty() && entries[0].Kind() == AdConfig::AdType::Reward)
    RewardAdsTelemetry::UpdateRewardedAdsEligibility(broken == SUCCESS);
  return broken;
}
int AdWrapper::CanShowInterstitial(const AdRequest& request, int attempt) const {
  Entries entries;
  // Not a mere question: the check may report reward eligibility and, through MaxAdsPerDayShown,
  // save the start of a new day.
  return CheckRules(request, attempt, entries);
}

// ---- Rewards of a day ----

bool AdWrapper::MaxAdsPerDayShown(const Entries& entries) {
  // The first entry that decides ends the loop: 0 means no limit for the place, while a reward
  // entry with 3 refuses once 3 were counted.
  for (const AdConfig::AdEntry& entry : entries) {
    if (entry.MaxAdsPerDay == 0) return false;
    // Before the comparison, so that a count older than a day is not held against today.
    UpdateMaxAdsTimeStamp(entry.Kind());
    if (entry.Kind() == AdConfig::AdType::Reward &&
        entry.MaxAdsPerDay <= SaveManager::Instance().Load(AdsShownTodayCount, 0))
      return true;
  }
  return false;
}

void AdWrapper::UpdateMaxAdsTimeStamp(AdConfig::AdType type) {
  if (type != AdConfig::AdType::Reward) return;
  SaveManager& saves = SaveManager::Instance();
  const float now = float(Timestamp::GetUTCDateTime().ToUnix());
  // While nothing is counted the start moves along to now, so the 24 hours run from the first
  // counted reward and not from midnight.
  if (saves.Load(AdsShownTodayCount, 0) == 0) saves.Save(FirstShownDailyAd, now);
  if (now - saves.Load(FirstShownDailyAd, now) < 24 * 3600) return;
  saves.Save(FirstShownDailyAd, now);
  saves.Save(AdsShownTodayCount, 0);
}

// ---- Requests ----

std::optional<bool> AdWrapper::CheckAdLoadStatus(const Entries& entries) {
  // One false decides. Without an entry of a known kind the result is none, which callers treat as
  // no obstacle to showing and as not yet loaded.
  std::optional<bool> isLoaded;
  for (const AdConfig::AdEntry& entry : entries) {
    switch (entry.Kind()) {
      case AdConfig::AdType::Interstitial: isLoaded = IsInterstitialLoaded(entry); break;
      case AdConfig::AdType::Video: isLoaded = IsVideoAdLoaded(entry); break;
      case AdConfig::AdType::Reward: isLoaded = IsRewardAdLoaded(entry); break;
      case AdConfig::AdType::HubButton: isLoaded = IsHubButtonAdLoaded(entry); break;
      default: break;
    }
    if (isLoaded == false) break;
  }
  return isLoaded;
}

void AdWrapper::ShowInterstitial(const AdRequest& request, AdCallback callback) {
  Entries entries = EntriesAt(request.Location);
  if (!request.IgnoreTimers) {
    const int broken = CheckRules(request, request.Attempt, entries);
    // Tells about three rules only. A running global wait, 128, still reports True, though the
    // request is refused below.
    const bool isEligible =
        !(broken & (FIRST_LAUNCH_CHECK_FAILED | SHOW_MINUTES_BEFORE_FIRST_AD_FAILED | FREQUENCY_CHECK_FAILED));
    TelemetryServiceManager::SetUserProperty("AD_INTERSTITIAL_ELIGIBLE", isEligible ? "True" : "False");
    if (broken) return callback(false);
  }
  entries = ByPriority(std::move(entries));
  // The turn passes as soon as the rules hold, whether or not something then shows.
  AdvertisementHelper::MoveToNextService();
  if (_configuration->PreloadRequired && CheckAdLoadStatus(entries) == false) {
    for (const AdConfig::AdEntry& entry : entries) {
      TelemetryEvent event = AdvertisementTelemetry::WithMediation("ADDISPLAYREQUEST", entry, _moduleKey);
      event.Parameters["error_code"] = "NO_AD_CACHED";
      VantorTelemetry::LogEvent(event);
    }
    return callback(false);
  }
  // Stamped before the handler runs, so the place has to wait even after a show that fails.
  for (const AdConfig::AdEntry& entry : entries)
    if (!KnowsNoTimers(entry.Location)) _locationTimer[entry.Location] = Time::RealTime();
  Show(std::move(entries), std::move(callback));
}

void AdWrapper::Show(Entries entries, AdCallback callback) {
  if (_configuration->PreloadRequired) return CreateInstance().ManageAd(std::move(entries), std::move(callback));
  // Both the call and the lambda copy the entries: moving them into one argument could empty them
  // for the other. The second handler is made when loading has succeeded.
  CreateInstance().ManagePreloadAd(entries, [this, entries, callback](bool isReady) {
    isReady ? CreateInstance().ManageAd(entries, callback) : callback(false);
  });
}

void AdWrapper::PreloadAdvertisement(const std::string& location, AdCallback callback) {
  Entries entries = ByPriority(EntriesAt(location));
  const bool isAllowed =
      _configuration->Enabled && VantorInternetReachability::Instance().IsInternetReachable() &&
      std::ranges::any_of(entries, [](const AdConfig::AdEntry& entry) { return FrequencyCheck(entry, 0); });
  if (!isAllowed) return callback(false);
  // What is loaded already is reported even when the day's limit is reached; the limit stops new
  // loads.
  if (CheckAdLoadStatus(entries) == true) return callback(true);
  if (MaxAdsPerDayShown(entries)) return callback(false);
  CreateInstance().ManagePreloadAd(std::move(entries), std::move(callback));
}

// None while it could not load any.
AdWrapper::Entries AdWrapper::DistinctEntries() const {
  if (!_configuration->Enabled || !VantorInternetReachability::Instance().IsInternetReachable()) return {};
  Entries entries;
  std::set<std::pair<std::string_view, std::string_view>> known;
  // emplace fails for a pair already known, so three places with the same Id and Type load once,
  // with the entry that stands first in the configuration.
  for (const AdConfig::AdEntry& entry : _configuration->Locations())
    if (entry.Enabled && known.emplace(entry.Id, entry.Type).second) entries.push_back(entry);
  return ByPriority(std::move(entries));
}

void AdWrapper::PreloadService(AdCallback callback) {
  Entries entries = DistinctEntries();
  if (entries.empty()) return callback(false);
  if (CheckAdLoadStatus(entries) == true) return callback(true);
  CreateInstance().ManagePreloadAd(std::move(entries), std::move(callback));
}

void AdWrapper::RefreshCache(AdCallback callback) {
  Entries entries = DistinctEntries();
  if (entries.empty()) return callback(false);
  const auto onRefreshed = [this](const AdConfig::AdEntry& entry, bool isReady) {
    _cacheMap[{entry.Id, entry.Type}] = isReady ? eCacheStatus::SUCCESS : eCacheStatus::FAILED;
  };
  CreateInstance().ManageRefresh(std::move(entries), onRefreshed, std::move(callback));
}

AdWrapper::eCacheStatus AdWrapper::CacheStatusOf(const AdConfig::AdEntry& entry) const {
  const auto found = _cacheMap.find({entry.Id, entry.Type});
  return found == _cacheMap.end() || !entry.Enabled ? eCacheStatus::UNKNOWN : found->second;
}

void AdWrapper::TriggerTimedCleanUp() {
  if (_currentAdHandler) _currentAdHandler->StartTimedCleanUp();
}
void AdWrapper::CleanHandlerInstance() {
  if (_currentAdHandler) _currentAdHandler->CleanUpHandler();
}
