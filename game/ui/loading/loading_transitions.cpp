#include "game/ui/loading/loading_transitions.h"

#include "assets/assets.h"
#include "canvas/selectable.h"
#include "game/core/services/core_services.h"
#include "game/core/services/free_later.h"
#include "game/core/time/update_runner.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(StageLoadingScreenTransitionButtonEffect, "Vantor.VIX.UI.StageLoadingScreenTransitionButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("Action", &StageLoadingScreenTransitionButtonEffect::_action);
}

namespace {
std::vector<std::unique_ptr<Object>> s_running;
const SessionReset s_reset([] { s_running.clear(); });

template <class T>
T& KeepRunning(std::unique_ptr<T> operation) {
  T& kept = *operation;
  s_running.push_back(std::move(operation));
  return kept;
}

bool IsKnown(const std::string& key) {
  if (FlowManager::IsInstanceNull()) return false;
  const FlowManager& flow = FlowManager::Instance();
  const std::shared_ptr<const ViewNode> current = flow.CurrentViewNode();
  std::shared_ptr<const ActionNode> action = current ? current->GetAction(key) : nullptr;
  if (!action) action = flow.Definitions().FindAction(key);
  return action && (action->View.empty() || flow.Definitions().FindView(action->View));
}
}  // namespace

bool LoadingScreenTransitionOperation::Execute(std::string action, FlowParameters parameters,
                                               const std::string& screenID) {
  return KeepRunning(std::make_unique<LoadingScreenTransitionOperation>())
      .Begin(std::move(action), std::move(parameters), screenID);
}

bool LoadingScreenTransitionOperation::Begin(std::string action, FlowParameters parameters,
                                             const std::string& screenID) {
  _action = std::move(action);
  _parameters = std::move(parameters);
  const Ref<ILoadingScreensService> screens = CoreServices::Get<ILoadingScreensService>();
  const bool isKnown = _action.empty() || IsKnown(_action);
  if (!isKnown) Log::Error("There is no action " + _action + " to go on with");
  if (!isKnown || (screens && screens->IsLoadingScreenActive())) {
    End();
    return false;
  }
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

bool StageLoadingScreenTransitionOperation::Execute(std::string action, FlowParameters parameters,
                                                    const std::string& screenID) {
  return KeepRunning(std::make_unique<StageLoadingScreenTransitionOperation>())
      .Begin(std::move(action), std::move(parameters), screenID);
}

void StageLoadingScreenTransitionOperation::OnLoadingScreenShown() {
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  _stage = theatre ? theatre->ActiveStage() : Ref<IStage>();
  if (!_stage) return Leave();
  UpdateRunner::UpdateCallback.Add(this, &StageLoadingScreenTransitionOperation::WatchStage);
  _stage->Saved.Add(this, &StageLoadingScreenTransitionOperation::OnStageSaved);
  if (!Guarded(this, [&] { _stage->Save(false); })) OnStageSaved();
}

// A stage that dies will not report.
void StageLoadingScreenTransitionOperation::WatchStage() {
  if (!_stage) Leave();
}

static Ref<View> ViewOf(Ref<IStage> stage) {
  const Ref<Component> component = stage.As<Component>();
  return component ? component->GetComponent<View>() : Ref<View>();
}

// The stage's own view waits for the same event, to report that it has closed: it has to come after this one, so that
// the flow, which closes the view once more, is waiting for its report by then.
void StageLoadingScreenTransitionOperation::OnStageSaved() {
  if (_isLeaving || !_stage) return;
  _stage->Saved.Remove(this, &StageLoadingScreenTransitionOperation::OnStageSaved);
  const Ref<View> view = ViewOf(_stage);
  if (!view) return Leave();
  _stage->Unloaded.Add(this, &StageLoadingScreenTransitionOperation::OnStageUnloaded);
  if (!Guarded(view, [&] { view->CloseView({}); })) OnStageUnloaded();
}

void StageLoadingScreenTransitionOperation::OnStageUnloaded() {
  if (_isLeaving || !_stage) return;
  _stage->Unloaded.Remove(this, &StageLoadingScreenTransitionOperation::OnStageUnloaded);
  if (const Ref<View> view = ViewOf(_stage)) {
    view->OwnObject().SetActive(false);
    Scenes::Unload(view->OwnObject().GetScene());
    Assets::ReleaseUnused();
  }
  Leave();
}

void StageLoadingScreenTransitionOperation::Leave() {
  if (!std::exchange(_isLeaving, true)) TriggerAction();
}

void StageLoadingScreenTransitionButtonEffect::OnButtonReleased(IVUIButton&) {
  if (!StageLoadingScreenTransitionOperation::Execute(_action)) return;
  const Ref<ILoadingScreensService> screens = CoreServices::Get<ILoadingScreensService>();
  if (!screens) return;
  SetInteractable(false);
  screens->LoadingScreenHidden.Add(this, &StageLoadingScreenTransitionButtonEffect::OnStayed);
}

// The loading screen has gone and this is still there: the door must not stay shut.
void StageLoadingScreenTransitionButtonEffect::OnStayed() {
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenHidden.Remove(this, &StageLoadingScreenTransitionButtonEffect::OnStayed);
  SetInteractable(true);
}

void StageLoadingScreenTransitionButtonEffect::SetInteractable(bool isInteractable) {
  if (const Ref<Selectable> selectable = GetComponent<Selectable>()) selectable->SetInteractable(isInteractable);
}
