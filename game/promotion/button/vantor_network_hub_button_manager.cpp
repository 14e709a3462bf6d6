/*
 * Keeps the more-apps button on the screen that asked for it, and opens the hub when it is tapped.
 * ShowHubButton remembers the place; Prepare asks for its ad, OnPreloaded hears the answer, and
 * Place shows the button or copies a new one. Prepare runs again when the pictures are complete or
 * the network is back, so a screen may ask before anything is ready. A tap goes through
 * OpenVantorNetworkHub, perhaps past a gate, to OpenHub, which preloads the same place again and
 * gets the answer through _isHubReady. From then on OnUpdate follows the hub and pauses or resumes
 * the game.
 */
#include "game/promotion/button/vantor_network_hub_button_manager.h"

#include <algorithm>

#include "assets/assets.h"
#include "assets/provider.h"
#include "assets/template.h"
#include "device/app.h"
#include "game/ads/services/ad_wrapper.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/audio_video/service/audio_service.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/core/time/pause_manager.h"
#include "game/grownups/gate/age_gate_builder.h"
#include "game/platform/network/internet_reachability.h"
#include "game/promotion/apps/activity_collector.h"
#include "game/promotion/button/vantor_network_hub_button.h"
#include "game/promotion/hub/user_activity.h"
#include "game/promotion/hub/vantor_network_hub_ad_service.h"
#include "game/promotion/hub/vantor_network_hub_wrapper.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/input/input_service.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(VantorNetworkHubButtonManager, "Vantor.VantorNetwork.Hub.Button.VantorNetworkHubButtonManager") {
  type.Base<Component>();
}

namespace {
constexpr const char *Templates = "Prefabs/VantorNetworkHubButton/", *TouchLock = "VantorNetworkHubButton",
                     *AllSounds = "Master";
constexpr float LongestWait = 3;  // seconds from a tap, or a grown-up's answer, to the hub

// The place as the ad scheduler knows it: "MainMenu" becomes "MainMenuHubButton". The ending
// matters, as CampaignAt finds the button's campaign by it.
std::string AdLocation(const std::string& location) { return location + "HubButton"; }

// A null view is never in front, so a tap without a current view waits out its time in OpenHub and
// opens nothing.
bool IsInFront(const Ref<View>& view) {
  return view && !FlowManager::IsInstanceNull() && !FlowManager::Instance().IsBusy() &&
         FlowManager::Instance().CurrentView() == view;
}
}  // namespace

// Nothing can be touched as long as it lives. Whatever ends a routine, an error too, ends it.
class VantorNetworkHubButtonManager::HeldTouch {
 public:
  HeldTouch() { SetTouch(false); }
  // A copy would give touch back when it dies, while the first one still holds it.
  HeldTouch(const HeldTouch&) = delete;
  ~HeldTouch() { SetTouch(true); }

 private:
  static void SetTouch(bool isEnabled) {
    if (const auto input = CoreServices::Get<InputService>()) input->SetInputEnabled(isEnabled, TouchLock, true);
  }
};

void VantorNetworkHubButtonManager::Initialize() {
  SingletonComponent::Initialize();
  AdvertisementHelper::OnPreloadResult.Add(this, &VantorNetworkHubButtonManager::OnPreloaded);
  // OnUpdate takes a showing hub for the button's own as long as the trigger says so, so a failed
  // ad must take it back.
  AdvertisementHelper::OnAdFailure.Add(this, [] { VantorNetworkHubAdService::Trigger = HubTrigger::None; });
  VantorInternetReachability::Instance().ReachabilityChanged.Add(this,
                                                                 &VantorNetworkHubButtonManager::OnReachabilityChanged);
  // Whoever comes back later has not just asked for a hub.
  App::Paused.Add(this, [this](bool) { _isHubReady = false; });
  // CanShow refuses while downloads are under way, so their end is a moment to try again.
  _pictures.Completed.Add(this, &VantorNetworkHubButtonManager::Prepare);
  _keptPictures.Announce();
  _configuration = DynamicConfiguration::Create<VantorNetworkHubButtonConfiguration>();
  // Attached before Load, so that an answer given during the call is heard too.
  _configuration->ServerResponseReceived.Add(this, &VantorNetworkHubButtonManager::OnConfigured);
  _configuration->Load();
}

void VantorNetworkHubButtonManager::OnDestroyed() {
  // If this goes while its hub is open, no later OnUpdate would let the game go on. At shutdown
  // the pause manager may have gone first.
  if (_isHubOpen && !PauseManager::IsInstanceNull()) Pause(false);
  SingletonComponent::OnDestroyed();
}

void VantorNetworkHubButtonManager::OnConfigured() {
  // This forgets the screen's wish as well: the screen has to call ShowHubButton again to get a
  // button.
  if (!_configuration->HasLocations()) RemoveVantorNetworkHubButton();
  _pictures.Fetch(_configuration->TextureUris(), KeptPictures::InUse());
  _keptPictures.Tell({});
}

// Unlike a removal, going offline keeps _location and _parent, so the button comes back by Prepare
// without the screen asking again.
void VantorNetworkHubButtonManager::OnReachabilityChanged(bool isReachable) {
  if (isReachable) return Prepare();
  _placing.Stop();
  if (_button) _button->Hide();
}

// ---- A screen wants it ----

void VantorNetworkHubButtonManager::ShowHubButton(const std::string& location, SceneObject& parent) {
  _location = location;
  _parent = parent;
  Prepare();
}

void VantorNetworkHubButtonManager::RemoveVantorNetworkHubButton() {
  // With no location, OnPreloaded places nothing when a late answer comes. A running Place has
  // passed that check already and must be stopped separately. A running OpenHub goes on, as it has
  // its own copy of the location.
  _location.clear();
  _placing.Stop();
  if (_button) _button->Hide();
}

// Asked before the preload and again after it, since the screen, the network or the configuration
// may have changed in between.
bool VantorNetworkHubButtonManager::CanShow() const {
  const auto entry = _configuration->EntryAt(_location);
  const auto promotion = CoreServices::Get<ICrossPromotionService>();
  // Before the server's word in this run none of the button's own pictures is there, though others may be.
  return entry && entry->EnabledForPaidUser && _parent && _configuration->DidReceiveDataFromServer() &&
         !_pictures.AreUnderWay() && promotion && promotion->MediaProvider().TextureCount() > 0 &&
         VantorInternetReachability::Instance().IsInternetReachable();
}

// A button without a hub would be a promise that is not kept.
void VantorNetworkHubButtonManager::Prepare() {
  if (!CanShow()) return;
  RegisterAdLocation();
  AdvertisementHelper::PreloadAdvertisement(AdLocation(_location), true);
}

// The scheduler knows the places of the button only from here, and forgets them with each word of the server.
void VantorNetworkHubButtonManager::RegisterAdLocation() {
  const Ref<AdWrapper> hubs = AdvertisementHelper::GetAdServiceFromName(VantorNetworkHubWrapper::MODULE_KEY);
  const auto entry = _configuration->EntryAt(_location);
  if (!hubs || !entry) return;
  AdConfig::AdEntry ad;
  ad.Location = AdLocation(_location);
  ad.EntryPoint = ad.Type = "HubButton";
  ad.Enabled = true;
  ad.ShowExitGate = _configuration->ShowExitGate;
  ad.PaidFrequency = entry->EnabledForPaidUser;
  ad.UnpaidFrequency = entry->EnabledForFreeUser;
  // This runs with each Prepare and is itself the handler of Updated. Taking the old subscription
  // off first keeps it at one, however often a screen asks.
  hubs->Configuration()->Updated.RemoveAll(this);
  hubs->Configuration()->Updated.Add(this, &VantorNetworkHubButtonManager::RegisterAdLocation);
  hubs->Configuration()->AddLocation(ad);
}

void VantorNetworkHubButtonManager::OnPreloaded(bool isReady, const std::string& location) {
  // A tap awaits this answer even if the button may no longer be shown, so it is noted before the
  // checks that concern placing.
  if (location == _tappedLocation) _isHubReady = isReady;
  if (!isReady || _location.empty() || location != AdLocation(_location) || !CanShow()) return;
  // Preloads for a tap or a repeated Prepare end here as well, and must not place a button that is
  // there or on its way.
  if (_placing || (_button && _button->IsShown())) return;
  _placing = StartRoutine(Place());
}

Routine VantorNetworkHubButtonManager::Place() {
  // A copy, because the routine sleeps while it loads and the configuration may be read anew
  // meanwhile.
  const VantorNetworkHubButtonConfig::LocationEntry entry = *_configuration->EntryAt(_location);
  // The button still hangs on the same screen, hidden, so it is shown again with the animation
  // that it has.
  if (_button && _button->OwnObject().Parent() == _parent) {
    _button->ShowButton(entry);
    co_return;
  }
  // The types take turns over all placings: with two of them the index runs 0, 1, 0. A location
  // without types keeps the animation of the button before.
  if (!entry.ButtonTypes.empty())
    _animation = _configuration->DrawAnimation(entry.ButtonTypes[_buttonType++ % entry.ButtonTypes.size()]);
  if (_animation.empty()) {
    Log::Error("Button Animation is not set");
    co_return;
  }
  const std::string own = Templates + _location + _animation, common = Templates + _animation;
  // A location may have a template of its own. For "MainMenu" and an animation "Spin",
  // "MainMenuSpin" is looked up first, and "Spin" is loaded if nothing is found under that name.
  const auto places = Assets::Locate(own);
  co_await places;
  const std::string& path = places.Result().empty() ? common : own;
  const auto load = Assets::Load<Template>(path);
  const Handle<Template> button = co_await load;
  if (!button) Log::Error("Failed to create VantorNetworkHubButton button prefab (" + path + ").");
  // The screen may have closed while the template was loading.
  if (!button || !_parent) co_return;
  _button = Copy(button->Root(), {.Parent = _parent}).GetComponent<VantorNetworkHubButton>();
  // Attached before ShowButton, so that a status set during that call is passed on.
  _button->StatusChanged.Add(this, [this](HubButtonStatus status) { OnVantorNetworkHubButtonStatusChanged(status); });
  _button->ShowButton(entry);
}

// ---- A tap ----

void VantorNetworkHubButtonManager::OpenVantorNetworkHub() {
  // One tap at a time: while OpenHub runs, further taps are neither reported nor announced.
  if (_opening || _location.empty() || FlowManager::IsInstanceNull()) return;
  LogTap("VantorNetworkHubButton.ButtonTapped", _location);
  OnVantorNetworkHubButtonTapped();
  // An offline tap is still logged and announced, but goes no further.
  if (!VantorInternetReachability::Instance().IsInternetReachable()) return;
  const std::string app = _button ? _button->GetCurrentImage() : "";  // the next one may come while the gate is open
  const Ref<View> view = FlowManager::Instance().CurrentView();
  if (!_configuration->UseButtonAgeGate) {
    _opening = StartRoutine(OpenHub(_location, app, view));
    return;
  }
  AgeGateBuilder gate;
  gate.FlowAction = "GO_TO_MORE_APPS_BUTTON_VERIFICATION";
  gate.ShowLeavingAgeGate = false;
  gate.Closed.Add(this, [this, location = _location, app, view](AgeGateChallengeResult result) {
    if (result != AgeGateChallengeResult::Success) return OnVantorNetworkHubButtonFinished();
    // _opening is not set while the gate is open, so another tap may have started a hub by now.
    if (!_opening) _opening = StartRoutine(OpenHub(location, app, view));
  });
  gate.ShowAgeGate();
}

// Waits for this location's own answer, and ends with it: a hub that comes later was not just asked for.
Routine VantorNetworkHubButtonManager::OpenHub(std::string location, std::string app, Ref<View> view) {
  if (!app.empty()) {
    UserActivity::AddToHubTelemetry("icon_button_tapped", app);
    LogTap("VantorNetworkHubButton." + app + "_Tapped", location);
  }
  // One clock for both waits: if the view needs 1 second to come to the front, the hub has 2 left
  // to answer.
  float waited = 0;
  for (; !IsInFront(view) && waited < LongestWait; waited += Time::RawDelta()) co_await NextFrame();  // the gate closes
  // The loop also ends when time runs out, so the view has to be checked once more.
  if (!IsInFront(view)) co_return;
  // Taken only now, as the gate needs touch until it closes. It lives in the routine, so each way
  // out below gives touch back.
  const HeldTouch held;
  VantorNetworkHubAdService::Trigger = HubTrigger::HubButtonTapped;
  _tappedLocation = AdLocation(location);
  // Empty means no answer yet. It is emptied before the preload, because an answer may come within
  // that call and would be wiped out afterwards.
  _isHubReady.reset();
  AdvertisementHelper::PreloadAdvertisement(_tappedLocation, true);
  // A refusal ends the wait as well as a yes does, and so does a pause of the app, which sets
  // false.
  for (; !_isHubReady && waited < LongestWait; waited += Time::RawDelta()) co_await NextFrame();
  if (_isHubReady == true && IsInFront(view)) {
    OnVantorNetworkHubButtonOpening();
    UserActivity::AddToHubTelemetry("button_animation", _animation);
    AdvertisementHelper::ShowAdvertisement(_tappedLocation, 0, {}, true);
  } else {
    // No hub came of this tap, so one that is opened elsewhere later must not pass for the
    // button's. On success the trigger stays, as OnUpdate needs it.
    VantorNetworkHubAdService::Trigger = HubTrigger::None;
  }
  // An answer that comes after this belongs to no tap.
  _tappedLocation.clear();
  co_await NextFrame();  // the finger that has tapped does nothing else
}

// ---- Behind its hub ----

// The hub may end in many ways, and not tell of all of them.
void VantorNetworkHubButtonManager::OnUpdate() {
  const auto hubs = CoreServices::Get<VantorNetworkHubAdService>();
  const bool isOpen =
      hubs && hubs->MoreVantorHubIsShowing() && VantorNetworkHubAdService::Trigger == HubTrigger::HubButtonTapped;
  // Acts only when the state changes: the frame in which the hub appears pauses, the frame in
  // which it is gone resumes and reports the end. The frames between return here.
  if (std::exchange(_isHubOpen, isOpen) == isOpen) return;
  Pause(isOpen);
  if (!isOpen) OnVantorNetworkHubButtonFinished();
}

void VantorNetworkHubButtonManager::Pause(bool pause) {
  PauseManager& game = PauseManager::Instance();
  // Rooms have their own music, which goes on in a paused game.
  if (const auto rooms = CoreServices::Get<IAudioService>()) pause ? rooms->Pause(AllSounds) : rooms->Resume(AllSounds);
  if (pause) {
    // Remembers whether the game was running. If another screen had paused it, the flag stays
    // false and Pause(false) leaves it paused. A second Pause(true) finds it paused and keeps the
    // flag as it was.
    if (!game.IsPaused()) _hasPausedGame = true;
    game.Pause();
    return OnPaused();
  }
  if (std::exchange(_hasPausedGame, false)) game.Resume();
  OnResumed();
}

// ---- Reports ----

void VantorNetworkHubButtonManager::LogTap(const std::string& event, const std::string& location) {
  TelemetryParameters parameters;
  if (!location.empty()) parameters["location"] = location;
  VantorTelemetry::LogEvent(event, parameters);
}

void VantorNetworkHubButtonManager::LogShowButtonTelemetry() const {
  std::vector<std::string> codes;
  // Only the part before the first underscore is reported: "PUD_X" gives "PUD". Without an
  // underscore find returns npos, and substr keeps the whole name.
  for (const std::string& app : _configuration->Apps) codes.push_back(app.substr(0, app.find('_')));
  const std::string view = FlowManager::IsInstanceNull() ? "" : FlowManager::Instance().LastActiveViewKey();
  const auto isIn = [&](const char* part) { return view.find(part) != view.npos; };
  // The first match wins, so a key with both "LANDING_PAGE" and "SETTINGS" counts as the landing
  // page. An unknown key, or no flow manager, counts as the game loop.
  const char* place = isIn("CROSS_PROMO_DRAWER") || isIn("LANDING_PAGE") ? "LandingPage"
                      : isIn("SETTINGS")                                 ? "Settings"
                                                                         : "GameLoop";
  VantorTelemetry::LogEvent("DisplayVNButton", {{"location", _location},
                                                {"nb_icon_displayed", std::to_string(codes.size())},
                                                {"list_icon_displayed", ActivityCollector::Join(codes, "")},
                                                {"entry_point", place},
                                                {"button_animation", _animation}});
  LogTap("VantorNetworkHubButton.ButtonServed", _location);
}

// ---- Its module: begins when the services are ready ----

class VantorNetworkHubButtonInitializer : public ModuleInitializer<> {
  DESCRIBED;

 protected:
  void InitializeModule() override {
    VantorNetworkHubButtonManager::PrewarmInstance();
    OnSuccess();
  }
  // The instance itself is the sign of success, so there is no flag to keep in step.
  bool IsModuleInitialized() const override { return !VantorNetworkHubButtonManager::IsInstanceNull(); }
};

TYPE(VantorNetworkHubButtonInitializer, "Vantor.VantorNetwork.Hub.Button.VantorNetworkHubButtonInitializer") {
  type.Base<ModuleInitializer<>>();
}
