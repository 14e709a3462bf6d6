/*
 * Collects callbacks for the coming and going of a cover, and runs them when the sequence begun by
 * Show or Hide reports its end.
 */
#include "game/ui/flow/loading_screen.h"

#include "object/type.h"

TYPE(LoadingScreen, "Vantor.Flow.LoadingScreen") {
  type.Base<Component>();
  type.Field("DestroyOnHidden", &LoadingScreen::DestroyOnHidden);
  type.Field("DeactivateAfterLoading", &LoadingScreen::DeactivateAfterLoading);
}

namespace {
void CallAll(std::vector<std::function<void()>>& callbacks) {
  // The list is emptied before the calls, so a callback that asks for Show or Hide again adds to a
  // fresh one.
  for (const auto& callback : std::exchange(callbacks, {})) callback();
}
}  // namespace

void LoadingScreen::Show(std::function<void()> shown, const FlowParameters& parameters) {
  _parameters = parameters;
  if (shown) _shown.push_back(std::move(shown));
  OwnObject().SetActive(true);
  _isBusy = true;
  StartShowSequence();
}

void LoadingScreen::Hide(std::function<void()> hidden) {
  if (hidden) _hidden.push_back(std::move(hidden));
  _isBusy = true;
  StartHideSequence();
}

void LoadingScreen::OnShown() {
  _isBusy = false;
  CallAll(_shown);
}

void LoadingScreen::OnHidden() {
  // Still busy while these run, unlike in OnShown.
  CallAll(_hidden);
  _isBusy = false;
  if (DeactivateAfterLoading) OwnObject().SetActive(false);
  if (DestroyOnHidden) DestroyLater(Ref<SceneObject>(OwnObject()));
}

void LoadingScreen::OnDestroyed() {
  _shown.clear();
  _hidden.clear();
}
