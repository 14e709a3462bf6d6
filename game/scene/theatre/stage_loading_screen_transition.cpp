#include "game/scene/theatre/stage_loading_screen_transition.h"

#include "assets/assets.h"
#include "canvas/selectable.h"
#include "game/core/services/core_services.h"
#include "game/core/time/update_runner.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/ui/flow/flow_definitions.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view.h"
#include "object/guard.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(StageLoadingScreenTransitionButtonEffect, "Vantor.VIX.UI.StageLoadingScreenTransitionButtonEffect") {
  type.Base<VUIButtonEffect>();
  type.Field("Action", &StageLoadingScreenTransitionButtonEffect::_action);
}

bool StageLoadingScreenTransitionOperation::Execute(std::string action, FlowParameters parameters,
                                                    const std::string& screenID) {
  return Run(std::make_unique<StageLoadingScreenTransitionOperation>(), std::move(action), std::move(parameters),
             screenID);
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
  if (!Guarded(view, [&] { view->CloseView({{ActionNode::ActionParam, Action()}}); })) OnStageUnloaded();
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
  if (!StageLoadingScreenTransitionOperation::Execute(_action, Parameters())) return;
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
