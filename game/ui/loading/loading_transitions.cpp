#include "game/ui/loading/loading_transitions.h"

#include "game/core/services/core_services.h"
#include "game/core/services/free_later.h"
#include "game/core/time/update_runner.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "loop/session.h"
#include "object/log.h"

namespace {
std::vector<std::unique_ptr<LoadingScreenTransitionOperation>> s_running;
const SessionReset s_loadingTransitionsReset([] { s_running.clear(); });
}  // namespace

bool LoadingScreenTransitionOperation::Execute(std::string action, FlowParameters parameters,
                                               const std::string& screenID) {
  return Run(std::make_unique<LoadingScreenTransitionOperation>(), std::move(action), std::move(parameters), screenID);
}

bool LoadingScreenTransitionOperation::Run(std::unique_ptr<LoadingScreenTransitionOperation> operation,
                                           std::string action, FlowParameters parameters, const std::string& screenID) {
  return s_running.emplace_back(std::move(operation))->Begin(std::move(action), std::move(parameters), screenID);
}

bool LoadingScreenTransitionOperation::Begin(std::string action, FlowParameters parameters,
                                             const std::string& screenID) {
  _action = std::move(action);
  _parameters = std::move(parameters);
  const bool isKnown =
      _action.empty() || (!FlowManager::IsInstanceNull() && FlowManager::Instance().KnowsAction(_action));
  if (!isKnown) Log::Error("There is no action " + _action + " to go on with");
  if (!isKnown || IsLoadingScreenActive()) {
    End();
    return false;
  }
  const Ref<ILoadingScreensService> screens = CoreServices::Get<ILoadingScreensService>();
  if (!screens) {
    OnShown();
    return true;
  }
  screens->LoadingScreenShown.Add(this, &LoadingScreenTransitionOperation::OnShown);
  screens->ShowScreen(screenID, true);
  return true;
}

void LoadingScreenTransitionOperation::OnShown() {
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenShown.Remove(this, &LoadingScreenTransitionOperation::OnShown);
  _action.empty() ? End() : OnLoadingScreenShown();
}

void LoadingScreenTransitionOperation::TriggerAction() {
  FlowManager& flow = FlowManager::Instance();
  if (flow.IsBusy()) return UpdateRunner::UpdateCallback.Add(this, &LoadingScreenTransitionOperation::TriggerAction);
  End();
  if (flow.TriggerAction(_action, _parameters)) return;
  flow.ReopenLostView();
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) screens->HideScreen();
}

void LoadingScreenTransitionOperation::End() {
  UpdateRunner::UpdateCallback.RemoveAll(Ref<Object>(this));
  const auto own = std::find_if(s_running.begin(), s_running.end(), [&](auto& known) { return known.get() == this; });
  FreeLater(std::move(*own));
  s_running.erase(own);
}
