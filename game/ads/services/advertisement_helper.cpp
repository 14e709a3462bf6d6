/*
 * Takes wishes to load or show an advertisement into one queue and works on one at a time,
 * offering it to the services in turn until one succeeds. The functions of the namespace act on a
 * single Scheduler: Add queues a request, ProcessQueue picks the next, TryNextService asks a
 * service, and Answer tells the listeners and goes on. No request is let through before Initialize
 * was called and the server has answered. The turn, the last service and the counts of attempts
 * are kept in SaveManager and outlive the session.
 */
#include "game/ads/services/advertisement_helper.h"

#include <algorithm>
#include <limits>
#include <set>

#include "data/text.h"
#include "game/ads/services/ad_wrapper.h"
#include "game/ads/services/advertisement_telemetry.h"
#include "game/ads/services/timed_ads.h"
#include "game/core/services/core_services.h"
#include "game/grownups/gate/user_info.h"
#include "game/grownups/settings/advertisements.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/network/internet_reachability.h"
#include "game/promotion/network/reward_ads_telemetry.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/guard.h"

namespace AdvertisementHelper {
// Outside the Scheduler, so that listeners may register without making one; the session's reset
// clears them.
Event<> OnAdSuccess, OnAdFailure, OnAdResult, AdvertisementsReady, OnServerResponseReceivedCallback;
Event<bool, const std::string&> OnPreloadResult, OnRewardPreloadResult;
Event<AdRewardInfo::RewardResult, const AdRewardInfo&> OnAdRewardResult;

namespace {
constexpr const char *IndexKey = "ADVERTISEMENT_INDEX", *LastServiceKey = "LAST_SUCCESSFUL_SERVICE",
                     *LastCountryKey = "_LastCountryInitialized", *BirthYearKey = "BIRTHYEAR",
                     *UnderageKey = "UNDERAGE", *WarningCountKey = "AdvertisementWarningFrequency",
                     *ShownTodayKey = "AdsShownTodayCount";

bool Contains(const std::vector<std::string>& names, const std::string& name) {
  return std::ranges::find(names, name) != names.end();
}
std::string CurrentViewName() {
  const Ref<View> view = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().CurrentView();
  return view ? view->OwnObject().Name() : "";
}

// Current is set from the moment a request leaves the queue until its answer, and no other leaves
// the queue meanwhile. The Scheduler owns the services, so they end with it.
class Scheduler : public Object, public IAdvertisements {
 public:
  Handle<AdvertisementHelperConfiguration> Settings = DynamicConfiguration::Create<AdvertisementHelperConfiguration>();
  std::vector<std::unique_ptr<AdWrapper>> Services;
  std::optional<AdRequest> Current;      // in work
  Ref<AdWrapper> Serving;                // works on it
  AdConfig::AdEntry LastCachedRewardAd;  // nowhere and nothing at first
  std::string LastService, LastCountry, SecondaryService;
  // Minus infinity makes the wait between shows over at the start: RealTime minus it is infinite.
  double LastShown = -std::numeric_limits<double>::infinity();
  int ServiceIndex = 0;  // where taking turns has come to
  bool IsStarted = false, IsAnswered = false;

  bool CanToggleAdvertisement() const override { return AdvertisementHelper::CanToggleAdvertisement(); }
  bool IsAttemptingToShowAd() const override { return AdvertisementHelper::IsAttemptingToShowAd(); }

  void OnResponseReceivedFromServer();
  void Add(AdRequest request);
  bool IsRefreshing() const;
  void Reset();

 private:
  void ProcessQueue();
  bool IsAllowed() const;
  std::deque<std::string> ServicesInTurn() const;
  void GoOn();
  void TryNextService();
  void Ask(AdWrapper& service, AdCallback callback);
  void NoteService(const AdWrapper& service);
  void CountAttempt();
  void Answer(bool isSuccess);
  void Tell(const AdRequest& request, bool isSuccess);
  void CheckCountryChange(const std::string& country);

  std::deque<AdRequest> _queue;
  int _trial = 0;              // the answer that counts: each service gives one
  bool _isProcessing = false;  // the queue is being gone through further up
  // Attempts are saved under the bare names of the places, so CheckCountryChange needs this list
  // to know what to remove.
  std::set<std::string> _countedLocations;
};

std::unique_ptr<Scheduler> s_scheduler;
Scheduler& State() {
  if (!s_scheduler) s_scheduler = std::make_unique<Scheduler>();
  return *s_scheduler;
}
const SessionReset s_advertisingReset([] {
  for (Event<>* event :
       {&OnAdSuccess, &OnAdFailure, &OnAdResult, &AdvertisementsReady, &OnServerResponseReceivedCallback})
    event->Clear();
  OnPreloadResult.Clear();
  OnRewardPreloadResult.Clear();
  OnAdRewardResult.Clear();
  s_scheduler.reset();
});

// ---- The queue ----

void Scheduler::Add(AdRequest request) {
  // The screen at the time of asking; by the request's turn another may be open, which IsAllowed
  // and TryNextService find out by comparing.
  request.ViewLocation = CurrentViewName();
  _queue.push_back(std::move(request));
  ProcessQueue();
}

void Scheduler::ProcessQueue() {
  // A request added from inside an answer returns here, and the loop further up takes it from the
  // queue.
  if (std::exchange(_isProcessing, true)) return;
  // Ends also when a service has not answered yet: Current stays set, and its later Answer calls
  // this again.
  while (!Current && !_queue.empty()) {
    Current = std::move(_queue.front());
    _queue.pop_front();
    if (!IsAllowed()) {
      Answer(false);
      continue;
    }
    // Requests for one service bring its name along. For the others the order is fixed now, with
    // the turn as the shows before have left it.
    if (!Current->IsForAllPlaces()) Current->Services = ServicesInTurn();
    // Before a service is asked, since its frequency rule reads Attempt. A request refused by
    // IsAllowed does not count.
    if (Current->IsShow()) CountAttempt();
    GoOn();
  }
  _isProcessing = false;
}

// A service that fails must not hold up the others for good.
void Scheduler::GoOn() {
  if (Guarded(this, [&] { TryNextService(); }) || !Current) return;
  // Whatever the failed service still answers carries an older number and is dropped; the
  // remaining services are not asked.
  ++_trial;
  Answer(false);
}

bool Scheduler::IsAllowed() const {
  const AdRequest& request = *Current;
  if (request.IsForAllPlaces()) return AreAdvertisementsEnabled();
  // Needs one service whose rules hold. Shows cannot go this way: they are Current by now, and
  // CanShowAdvertisement refuses while a show is in work. Their rules are checked in
  // ShowInterstitial.
  if (!request.IsShow()) return CanShowAdvertisement(request.Location, request.IgnoreTimers);
  return AreAdvertisementsEnabled() && !Contains(Settings->ListOfDisabledLocations, request.Location) &&
         VantorInternetReachability::Instance().IsInternetReachable() && !Settings->AdServices.empty() &&
         !request.ViewLocation.empty() && request.ViewLocation == CurrentViewName();
}

std::deque<std::string> Scheduler::ServicesInTurn() const {
  std::deque<std::string> names(Settings->AdServices.begin(), Settings->AdServices.end());
  if (Settings->PriorityType != AdPriorityType::CYCLE || names.empty()) return names;
  const auto turn = [&] { std::rotate(names.begin(), names.begin() + 1, names.end()); };
  // The saved index may come from a longer list, hence the remainder. With A, B, C and index 1 the
  // order is B, C, A; if B also gave the latest advertisement, it becomes C, A, B.
  for (size_t i = size_t(ServiceIndex) % names.size(); i > 0; --i) turn();
  const Ref<AdWrapper> first = GetAdServiceFromName(names[0]);
  if (first && first->Listener().DidSucceedLastAttempt) turn();
  return names;
}

void Scheduler::CountAttempt() {
  const std::string& location = Current->Location;
  if (location.empty()) return;
  _countedLocations.insert(location);
  SaveManager& saves = SaveManager::Instance();
  saves.Save(location, Current->Attempt = saves.Load(location, 0) + 1);
}

void Scheduler::TryNextService() {
  while (!Current->Services.empty()) {
    // Over a screen that did not ask, nothing opens.
    if (Current->IsShow() && Current->ViewLocation != CurrentViewName()) break;
    const Ref<AdWrapper> service = GetAdServiceFromName(Current->Services.front());
    Current->Services.pop_front();
    if (!service) continue;
    // Set before Ask, because the service may display or answer inside the call.
    Serving = service;
    // The lambda keeps the number of this try. Asked with 5, the first answer raises _trial to 6,
    // so a second answer, or one that comes after Reset, no longer matches.
    return Ask(*service, [this, service, trial = ++_trial](bool isSuccess) {
      if (trial != _trial || !Current) return;  // answered already
      ++_trial;
      if (!isSuccess) return GoOn();
      // Before Answer, so listeners already find this service as the last successful one.
      if (Current->IsShow()) NoteService(*service);
      if (Current->Type == AdRequest::PRELOAD_REWARD_AD) LastCachedRewardAd = service->CachedAd();
      Answer(true);
    });
  }
  Answer(false);
}

void Scheduler::Ask(AdWrapper& service, AdCallback callback) {
  switch (Current->Type) {
    case AdRequest::PRELOAD_SERVICE: return service.PreloadService(std::move(callback));
    case AdRequest::REFRESH_CACHE: return service.RefreshCache(std::move(callback));
    case AdRequest::PRELOAD_REWARD_AD:
      // A service that serves no rewards counts as failed, and the next one is tried.
      if (!service.IsAdsSDK()) return callback(false);
      [[fallthrough]];
    case AdRequest::PRELOAD_AD: return service.PreloadAdvertisement(Current->Location, std::move(callback));
    // A copy, because an answer within the call clears Current while ShowInterstitial still holds
    // the request.
    default: return service.ShowInterstitial(AdRequest(*Current), std::move(callback));
  }
}

void Scheduler::NoteService(const AdWrapper& service) {
  LastService = service.ModuleKey();
  SaveManager::Instance().Save(LastServiceKey, LastService);
  for (const std::unique_ptr<AdWrapper>& each : Services)
    each->Listener().DidSucceedLastAttempt = each.get() == &service;
}

void Scheduler::Answer(bool isSuccess) {
  const AdRequest request = *Current;
  // What handlers ask for inside the answer waits until all have heard it.
  const bool wasProcessing = std::exchange(_isProcessing, true);
  // Current is still set here, so listeners can ask LocationBeingShown. OnAdResult comes after it
  // is cleared, and from then on CanShowAdvertisement may be true again.
  if (request.IsShow()) Guarded(this, [&] { isSuccess ? OnAdSuccess() : OnAdFailure(); });
  Current.reset();
  Serving = nullptr;
  Guarded(this, [&] { Tell(request, isSuccess); });
  // Put back rather than set to false: inside ProcessQueue the loop there goes on, and for a late
  // answer the call below starts the next request.
  _isProcessing = wasProcessing;
  ProcessQueue();
}

void Scheduler::Tell(const AdRequest& request, bool isSuccess) {
  if (request.IsShow()) return OnAdResult();
  if (request.Type == AdRequest::PRELOAD_AD) return OnPreloadResult(isSuccess, request.Location);
  // Preloads and refreshes of whole services tell nobody.
  if (request.Type != AdRequest::PRELOAD_REWARD_AD) return;
  RewardAdsTelemetry::UpdateRewardedAdsEligibility(isSuccess);
  OnRewardPreloadResult(isSuccess, request.Location);
}

bool Scheduler::IsRefreshing() const {
  return (Current && Current->Type == AdRequest::REFRESH_CACHE) ||
         std::ranges::count(_queue, AdRequest::REFRESH_CACHE, &AdRequest::Type) > 0;
}

// What waits is refused: nobody knows any more what the server allows.
void Scheduler::Reset() {
  Settings->ServerResponseReceived.RemoveAll(this);
  // The new settings are not loaded and both flags go down, so nothing is allowed until Initialize
  // is called again and answered.
  Settings = DynamicConfiguration::Create<AdvertisementHelperConfiguration>();
  IsStarted = IsAnswered = false;
  SecondaryService.clear();
  AdvertisementsReady.Clear();
  if (!Current) return;
  ++_trial;  // what its service still answers does not count
  // After _trial was raised, so a failure reported during the clean up does not try the next
  // service.
  if (Serving) Serving->CleanHandlerInstance();
  // Goes on through the queue, where IsAllowed now refuses each request.
  Answer(false);
}

// ---- The server's word ----

void Scheduler::OnResponseReceivedFromServer() {
  // First, since it may remove the birth year that IsUnderage reads below.
  CheckCountryChange(DataServerClient::ClientCountryCode());
  // Before the listeners and InitializeServices, which does nothing while this is false.
  IsAnswered = true;
  VantorTelemetry::SetUserProperty("AD_PRIORITY_TYPE", std::string(Types::NameOf(Settings->PriorityType)));
  SaveManager::Instance().Save(UnderageKey, IsUnderage());
  OnServerResponseReceivedCallback();
  InitializeServices();
}

// LastCountry stays that of the start: each further answer forgets again.
void Scheduler::CheckCountryChange(const std::string& country) {
  if (country.empty() || DataServerClientLocale::IsUnknownCountryCode(country)) return;
  SaveManager& saves = SaveManager::Instance();
  const bool wasKnown = !LastCountry.empty() && !DataServerClientLocale::IsUnknownCountryCode(LastCountry);
  if (wasKnown && LastCountry != country) {
    for (const std::string& location : _countedLocations) saves.Remove(location);
    _countedLocations.clear();
    for (const char* key : {BirthYearKey, UnderageKey, WarningCountKey}) saves.Remove(key);
  }
  saves.Save(LastCountryKey, country);
}
}  // namespace

void Initialize() {
  Scheduler& state = State();
  if (std::exchange(state.IsStarted, true)) return;
  SaveManager& saves = SaveManager::Instance();
  state.LastCountry = saves.Load(LastCountryKey, DataServerClient::ClientCountryCode());
  state.ServiceIndex = saves.Load(IndexKey, 0);
  state.LastService = saves.Load(LastServiceKey, "");
  CoreServices::Set<IAdvertisements>(state);
  state.Settings->ServerResponseReceived.Add(&state, &Scheduler::OnResponseReceivedFromServer);
  state.Settings->Load();
}
bool Initialized() { return s_scheduler && s_scheduler->IsAnswered; }
AdvertisementHelperConfiguration& Configuration() { return *State().Settings; }

void PreloadAdvertisement(const std::string& location, bool ignorePlaytimeTimer) {
  State().Add({.Type = AdRequest::PRELOAD_AD, .Location = location, .IgnoreTimers = ignorePlaytimeTimer});
}
void ShowAdvertisement(const std::string& location, float reward, const std::string& locationPrefix,
                       bool ignoreTimers) {
  State().Add({AdRequest::SHOW_AD, location, locationPrefix, reward, ignoreTimers});
}
void PreloadRewardAdvertisement(const std::string& location, bool ignorePlaytimeTimer) {
  State().Add({.Type = AdRequest::PRELOAD_REWARD_AD, .Location = location, .IgnoreTimers = ignorePlaytimeTimer});
}
void ShowRewardAdvertisement(const std::string& location, bool ignoreTimers) {
  State().Add({.Type = AdRequest::SHOW_REWARD_AD, .Location = location, .IgnoreTimers = ignoreTimers});
}

bool ShowTelemetryInterstitial(const std::string& eventName, const std::string& locationPrefix) {
  // True means that a request was queued, not that something shows. ADIMPRESSION is refused even
  // when it is listed.
  const bool isPlace = AreAdvertisementsEnabled() && eventName != "ADIMPRESSION" &&
                       Contains(Configuration().ListOfEnabledTelemetryLocations, eventName);
  if (isPlace) ShowAdvertisement(eventName, 0, locationPrefix);
  return isPlace;
}

// Attempt 0 leaves the frequency out unless it is "never", so a later show may still be refused
// for its count. The answer is false while a show is in work.
bool CanShowAdvertisement(const std::string& location, bool ignoreTimers) {
  const AdvertisementHelperConfiguration& settings = Configuration();
  if (!AreAdvertisementsEnabled() || Contains(settings.ListOfDisabledLocations, location)) return false;
  if (IsAttemptingToShowAd()) return false;
  return std::ranges::any_of(State().Services, [&](const std::unique_ptr<AdWrapper>& service) {
    return Contains(settings.AdServices, service->ModuleKey()) &&
           service->CanShowInterstitial({.Location = location, .IgnoreTimers = ignoreTimers}, 0) == AdWrapper::SUCCESS;
  });
}

bool AreAdvertisementsEnabled() {
  return Initialized() && Configuration().Enabled && UserPreferences::AdvertisementsEnabled();
}
bool IsAttemptingToShowAd() { return s_scheduler && s_scheduler->Current && s_scheduler->Current->IsShow(); }
bool IsAdBeingDisplayed() {
  return s_scheduler && s_scheduler->Serving &&
         s_scheduler->Serving->Listener().Status() == AdvertisementServiceStatus::AdDisplayed;
}
const std::string& LocationBeingShown() {
  static const std::string s_nowhere;
  return IsAttemptingToShowAd() ? s_scheduler->Current->Location : s_nowhere;
}
const std::string& LastServedService() { return State().LastService; }
Ref<AdWrapper> LastSuccessfulAdService() {
  for (const std::unique_ptr<AdWrapper>& service : State().Services)
    if (service->Listener().DidSucceedLastAttempt) return service;
  return {};
}
double LastShownTime() { return State().LastShown; }
void ResetAll() { State().Reset(); }

// ---- Services ----

std::vector<Ref<AdWrapper>> RegisteredServices() { return {State().Services.begin(), State().Services.end()}; }
Ref<AdWrapper> GetAdServiceFromName(std::string_view moduleKey) {
  const auto found = std::ranges::find(State().Services, moduleKey, &AdWrapper::ModuleKey);
  return found == State().Services.end() ? nullptr : Ref<AdWrapper>(*found);
}
void RegisterAdvertisement(std::unique_ptr<AdWrapper> service) { State().Services.push_back(std::move(service)); }

void InitializeServices() {
  if (!Initialized()) return;
  // Goes over a copy of the names, so the loop holds even if a service's Initialize leads to
  // changed settings.
  for (const std::string& name : std::vector<std::string>(Configuration().AdServices))
    if (const Ref<AdWrapper> service = GetAdServiceFromName(name); service && !service->Initialized())
      service->Initialize();
}

void UpdateReadyStatus() {
  // Registered services outside AdServices hold nothing up. Each later call that finds all ready
  // raises the event again.
  const bool areReady = std::ranges::all_of(State().Services, [](const std::unique_ptr<AdWrapper>& service) {
    return service->Initialized() || !Contains(Configuration().AdServices, service->ModuleKey());
  });
  if (!areReady) return;
  AdvertisementsReady();
  TimedAdService::Init();
}

void PreloadService(const std::string& moduleKey) {
  State().Add({.Type = AdRequest::PRELOAD_SERVICE, .Services = {moduleKey}});
}

void PreloadAllServices() {
  for (const Ref<AdWrapper>& service : RegisteredServices()) PreloadService(service->ModuleKey());
}
void RefreshCache() {
  // Checked once: the first Add may start its request at once, and the requests for the other
  // services then queue behind it.
  if (State().Current) return;
  for (const Ref<AdWrapper>& service : RegisteredServices())
    if (service->Configuration()->Enabled && Contains(Configuration().AdServices, service->ModuleKey()))
      State().Add({.Type = AdRequest::REFRESH_CACHE, .Services = {service->ModuleKey()}});
}
bool IsCacheRefreshing() { return State().IsRefreshing(); }
const std::string& SecondaryAdService() { return State().SecondaryService; }
void SetSecondaryAdService(const std::string& name) { State().SecondaryService = name; }

void MoveToNextService() {
  if (Configuration().PriorityType != AdPriorityType::CYCLE) return;
  Scheduler& state = State();
  // From the last place it wraps round: 2 of 3 becomes 0. The maximum with 1 keeps an empty list
  // from dividing by zero.
  state.ServiceIndex = (state.ServiceIndex + 1) % std::max(1, int(Configuration().AdServices.size()));
  SaveManager::Instance().Save(IndexKey, state.ServiceIndex);
}

// ---- What parents are asked and told ----

namespace {
bool IsWarningDue(int count) {
  const AdvertisementHelperConfiguration& settings = Configuration();
  // The count is that of the warning now judged, from 1. Without ShowOnce, a frequency of 0 or
  // less never warns.
  if (settings.AdvertisementWarningShowOnce) return count == 1;
  return settings.AdvertisementWarningFrequency > 0 &&
         AdConfig::IsFrequencyValid(settings.AdvertisementWarningFrequency, count);
}
}  // namespace

bool IsAdvertisementWarningDue() {
  // Looks ahead without counting: with 2 saved, this and the next ShouldShowAdvertisementWarning
  // both judge 3, but that one saves it.
  return AreAdvertisementsEnabled() && Configuration().AdvertisementWarningEnabled &&
         IsWarningDue(SaveManager::Instance().Load(WarningCountKey, 0) + 1);
}

bool ShouldShowAdvertisementWarning() {
  if (!Configuration().AdvertisementWarningEnabled) return false;
  const int count = SaveManager::Instance().Load(WarningCountKey, 0) + 1;
  // Each call counts, due or not, so one occasion should ask once.
  SaveManager::Instance().Save(WarningCountKey, count);
  return IsWarningDue(count);
}

bool IsUnderage() {
  const int year = UserInfo::CurrentYear();
  // Without a saved birth year the age comes out as 0. The birthday is not known, so the
  // difference of the years decides.
  return year - SaveManager::Instance().Load(BirthYearKey, year) < Configuration().AdulthoodAge;
}

bool CanToggleAdvertisement() {
  const std::vector<std::unique_ptr<AdWrapper>>& services = State().Services;
  // One advertising network among the registered services forbids the switch, even if AdServices
  // leaves it out.
  return !services.empty() && std::ranges::none_of(services, &AdWrapper::IsAdsSDK) &&
         Configuration().CanToggleAdvertisement &&
         (Configuration().ChallengeType != AgeGateChallengeType::Age || !IsUnderage());
}

bool IsAdvertisementMixedAudienceGateEnabledByCountry() {
  const std::string country = DataServerClient::ClientCountryCode();
  const std::vector<std::string> enabled = Configuration().CountriesFilteredByAction("EnabledMixedAudienceAgeGate");
  // A list of enabled countries decides alone. Otherwise the gate is on wherever it is not
  // disabled, so two empty lists mean everywhere.
  if (!enabled.empty()) return Contains(enabled, country);
  return !Contains(Configuration().CountriesFilteredByAction("DisabledMixedAudienceAgeGate"), country);
}

bool ShouldRemoveAdvertisementOnAgeGateFail() { return Configuration().RemoveAdvertisementOnAgeGateFail; }
const std::string& RemoveAdsBannerOverrideKey() { return Configuration().RemoveAdsBannerOverrideKey; }

void OnAdPromptShown(const std::string& location) {
  if (location.empty()) return;
  AdConfig::AdEntry prompt;
  prompt.Type.clear();
  prompt.Location = location;
  const Ref<AdWrapper> last = LastSuccessfulAdService();
  VantorTelemetry::LogEvent(AdvertisementTelemetry::Plain("ADPROMPT", prompt, last ? last->ModuleKey() : "UNKNOWN"));
}

// ---- Rewards ----

namespace {
// Gives the first match in the order of registering, disabled entries included. The pointer leads
// into the service's configuration and is for use at once, not for keeping.
const AdConfig::AdEntry* FindEntry(const std::string& location) {
  for (const std::unique_ptr<AdWrapper>& service : State().Services)
    for (const AdConfig::AdEntry& entry : service->Configuration()->Locations())
      if (entry.Location == location) return &entry;
  return nullptr;
}
}  // namespace

int GetRewardCurrencyValue(const std::string& location) {
  const AdConfig::AdEntry& last = State().LastCachedRewardAd;
  // What was loaded last for this place goes first. A value of 0 there counts as no amount, so the
  // configured entry answers.
  if (last.Location == location && last.CurrencyValue > 0) return last.CurrencyValue;
  const AdConfig::AdEntry* entry = FindEntry(location);
  return entry ? entry->CurrencyValue : 0;
}
std::string GetRewardCurrencyType(const std::string& location) {
  const AdConfig::AdEntry& last = State().LastCachedRewardAd;
  if (last.Location == location && last.CurrencyType != "None") return last.CurrencyType;
  const AdConfig::AdEntry* entry = FindEntry(location);
  return entry ? entry->CurrencyType : "None";
}

void OnAdShown(AdConfig::AdType type) {
  // A HubButton does not restart the wait between shows.
  if (type != AdConfig::AdType::HubButton) State().LastShown = Time::RealTime();
  if (type != AdConfig::AdType::Reward) return;
  // Must come before the count: 5 from an expired day becomes 0 and then 1. The other way round,
  // this show would be wiped as well.
  AdWrapper::UpdateMaxAdsTimeStamp(type);
  SaveManager::Instance().Save(ShownTodayKey, SaveManager::Instance().Load(ShownTodayKey, 0) + 1);
}
void AdRewardResult(AdRewardInfo::RewardResult result, const std::string& currencyType) {
  // The amount is in the request, so a result must come before Answer clears it; without a show in
  // work it is dropped.
  if (IsAttemptingToShowAd()) OnAdRewardResult(result, {currencyType, State().Current->Reward});
}
}  // namespace AdvertisementHelper
