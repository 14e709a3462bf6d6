#include "game/dashboard/alternate_stages.h"

#include "data/preferences.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"
#include "object/type.h"

namespace {
std::string SaveKey(const std::string& viewKey) { return "StageRedirectToggle." + viewKey; }
}  // namespace

class AlternateStagesInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override;

 private:
  AlternateStagesRedirect::Redirects _redirects;
};

TYPE(AlternateStagesInitializer, "Vantor.VIX.Debugging.AlternateStagesInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("Redirects", &AlternateStagesInitializer::_redirects);
}

void AlternateStagesInitializer::Initialize() {
  // A scene that is tried out alone has no screens that could be exchanged.
  if (!FlowManager::IsInstanceNull())
    CoreServices::Own<AlternateStagesRedirect>(std::make_unique<AlternateStagesRedirect>(_redirects));
  OnSuccess();
}

AlternateStagesRedirect::AlternateStagesRedirect(Redirects redirects) {
  if (FlowManager::IsInstanceNull()) {
    Log::Error("FlowManager not instanced! Fix this.");
    return;
  }
  _redirects = std::move(redirects);
  FlowManager::Instance().RedirectAction.Add(this, &AlternateStagesRedirect::OnRedirectAction);
}

const std::vector<std::string>& AlternateStagesRedirect::Alternates(const std::string& viewKey) const {
  static const std::vector<std::string> s_none;
  for (const auto& [key, alternates] : _redirects)
    if (key == viewKey) return alternates;
  return s_none;
}

int AlternateStagesRedirect::Chosen(const std::string& viewKey) const {
  const int chosen = Preferences::Get(SaveKey(viewKey), 0);
  return chosen > 0 && chosen <= int(Alternates(viewKey).size()) ? chosen : 0;
}

std::string AlternateStagesRedirect::AlternateOf(const std::string& viewKey) const {
  const int chosen = Chosen(viewKey);
  return chosen == 0 ? std::string() : Alternates(viewKey)[size_t(chosen - 1)];
}

void AlternateStagesRedirect::ChooseNext(const std::string& viewKey) {
  Preferences::Set(SaveKey(viewKey), int32_t((Chosen(viewKey) + 1) % (int(Alternates(viewKey).size()) + 1)));
  Preferences::Save();
}

void AlternateStagesRedirect::OnRedirectAction(const ActionNode& action, std::string& viewKey) const {
  if (const std::string alternate = AlternateOf(action.View); !alternate.empty()) viewKey = alternate;
}
