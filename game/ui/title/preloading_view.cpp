/*
 * Decides where a start goes: once its view has opened, it reads the saves and triggers one of two
 * flow actions named in the data.
 */
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/view.h"
#include "object/type.h"
#include "scene/scenes.h"

// Opens first, and leads on: to the introduction until that has been seen to its end.
class PreloadingView : public View {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;

 private:
  std::string _standardLaunchFlowAction, _firstLaunchFlowAction;
};

TYPE(PreloadingView, "Vantor.VIX.Initialization.PreloadingView") {
  type.Base<View>();
  type.Field("StandardLaunchFlowAction", &PreloadingView::_standardLaunchFlowAction);
  type.Field("FirstLaunchFlowAction", &PreloadingView::_firstLaunchFlowAction);
}

void PreloadingView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  Scenes::SetActive(OwnObject().GetScene());
}

void PreloadingView::OnViewOpened() {
  View::OnViewOpened();
  if (FromViewKey == Key) return;  // back again, because there was nothing to lead on to
  // Without a save manager the standard way is taken, and the check for it comes first so that
  // Instance is not asked for. With one, both must hold: no first launch, and the introduction
  // completed, which counts as false until it is saved.
  const bool isKnown = SaveManager::IsInstanceNull() || (!SaveManager::Instance().IsFirstLaunch() &&
                                                         SaveManager::Instance().Load("IsIntroVideoCompleted", false));
  const std::string& action = isKnown ? _standardLaunchFlowAction : _firstLaunchFlowAction;
  // With an empty action the view simply stays open.
  if (!FlowManager::IsInstanceNull() && !action.empty()) FlowManager::Instance().TriggerAction(action);
}
