#include "game/grownups/device/rate_this_app_manager.h"

#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/core/services/format.h"
#include "game/core/startup/module_initializer.h"
#include "game/grownups/gate/age_gate_builder.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/network/internet_reachability.h"
#include "game/platform/system/distribution_service.h"
#include "game/platform/system/platform_service.h"
#include "game/serialization/json/typed_reads.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/dialogs/dialog_builder.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/session.h"
#include "object/type.h"

class RatingsInitializer : public ModuleInitializer<> {
  void InitializeModule() override {
    RateThisAppManager::PrewarmInstance();
    OnSuccess();
  }
  bool IsModuleInitialized() const override { return !RateThisAppManager::IsInstanceNull(); }
};

TYPE(RatingsInitializer, "Vantor.Ratings.Initialization.RatingsInitializer") {}
TYPE(RateThisAppManager, "Vantor.Ratings.RateThisAppManager") { type.Base<SubjectObserver>(); }

std::function<bool()> RateThisAppManager::HasCompletedInitialCondition;

namespace {
constexpr const char *LoopsKey = "RateThisAppLoopsComplete", *RatedKey = "IsAppRated";
const SessionReset s_ratingReset([] { RateThisAppManager::HasCompletedInitialCondition = nullptr; });
}  // namespace

void RateThisAppConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  if (const Value* urls = values.Find("Url"); urls && urls->Get<ValueMap>()) _url.Load(*urls->Get<ValueMap>());
  UseAgeGate = GetValue(values, "UseAgeGate", true);  // one forgotten line must not open stores to children
  ShowToPaid = GetValue(values, "ShowToPaid", true);
  MinLoopsSession = GetValue(values, "MinLoopsSession", 2);
  MinLoopsLifetime = GetValue(values, "MinLoopsLifetime", 6);
  MaxPerSession = GetValue(values, "MaxPerSession", 1);
}

std::string RateThisAppConfiguration::ProductPage() const {
  std::string page = _url.Url();
  for (const char sign : {'?', '{'})
    if (const size_t at = page.find(sign); at != page.npos && at > 0) page.resize(at);
  return page;
}

void RateThisAppManager::Initialize() {
  SingletonComponent::Initialize();
  _config = DynamicConfiguration::Create<RateThisAppConfiguration>();
  _config->Load();
}

int RateThisAppManager::GameLoopsCompletedLifetime() const { return SaveManager::Instance().Load(LoopsKey, 0); }

bool RateThisAppManager::TriggerPopup() {
  ++_gameLoopsThisSession;
  SaveManager::Instance().Save(LoopsKey, GameLoopsCompletedLifetime() + 1);
  if (!ShouldShowRateThisApp()) return false;
  Report("RequestRatingPrompt", "entry_point", "unkownLocation");
  ++_triggersThisSession;
  if (const auto store = CoreServices::Get<DistributionService>(); store && !store->AsksForReviews()) {
    ShowPrompt();
  } else {
    Report("RateThisApp", "Location", "Unknown");
    Host::Current().Store->AskForReview();  // the store decides whether it shows anything, and tells nobody
  }
  return true;
}

void RateThisAppManager::ShowPrompt() {
  DialogBuilder prompt;
  prompt.FlowAction = "GO_TO_RATE_THIS_APP";
  prompt.IsLocalized = prompt.IsInternetEnabled = true;
  prompt.TitleText = "RATE_APP_BTN";
  prompt.MessageText = "RATE_THIS_APP_MSG";
  prompt.ConfirmButtonText = "RATE_THIS_APP_YES";
  prompt.Confirmed.Add(this, &RateThisAppManager::OnPromptConfirmed);
  prompt.ShowDialog();
}

// Once a gate has covered the prompt, it closes by itself.
void RateThisAppManager::OnPromptConfirmed() {
  if (_config->UseAgeGate) {
    AgeGateBuilder gate;
    gate.Succeeded.Add(this, &RateThisAppManager::HandleRateItPressed);
    gate.ShowAgeGate();
  } else {
    HandleRateItPressed();
    DialogBuilder::Close()();
  }
}

bool RateThisAppManager::HasUserCompletedMinLoopsInLifetime() const {
  return GameLoopsCompletedLifetime() >= _config->MinLoopsLifetime;
}
bool RateThisAppManager::HasUserCompletedMinLoopsThisSession() const {
  return _gameLoopsThisSession >= _config->MinLoopsSession;
}
bool RateThisAppManager::CanBeTriggeredForUserThisSession() const {
  return _triggersThisSession < _config->MaxPerSession;
}

std::string RateThisAppManager::ToString() const {
  return Format(
      "[RateThisAppManager:\nGameLoopsCompletedLifetime={0}\nGameLoopsCompletedThisSession={1}\nTriggersThisSession={2}"
      "]",
      GameLoopsCompletedLifetime(), _gameLoopsThisSession, _triggersThisSession);
}

bool RateThisAppManager::IsInstalled(const std::string& id) {
  if (id.empty()) throw ArgumentError("id");
  const auto platform = CoreServices::Get<PlatformService>();
  return platform && platform->IsInstalled(id);
}

bool RateThisAppManager::ShouldShowRateThisApp() const {
  return VantorInternetReachability::Instance().IsInternetReachable() &&
         (!HasCompletedInitialCondition || HasCompletedInitialCondition()) && _config->ShowToPaid &&
         HasUserCompletedMinLoopsInLifetime() && HasUserCompletedMinLoopsThisSession() &&
         CanBeTriggeredForUserThisSession() && !SaveManager::Instance().Load(RatedKey, false);
}

// With the screen that is shown.
void RateThisAppManager::Report(const char* event, const char* parameter, const char* nowhere) {
  const Ref<View> view = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
  VantorTelemetry::LogEvent(event, {{parameter, view && !view->Key.empty() ? view->Key : nowhere}});
}

void RateThisAppManager::HandleRateItPressed() {
  Report("RequestRatingPrompt", "entry_point", "unkownLocation");
  Report("RateThisApp", "Location", "Unknown");
  if (const auto store = CoreServices::Get<DistributionService>()) {
    store->BaseProductPageUri = _config->ProductPage();
    store->OpenProductPage(Host::Current().Device->PackageId());
  }
  SaveManager::Instance().Save(RatedKey, true);
}
