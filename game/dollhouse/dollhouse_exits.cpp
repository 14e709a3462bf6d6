// How a child leaves a room: by the buttons that lead to other places, and by the device's back key.
#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/ui/back/back_button_service.h"
#include "game/ui/elements/ui_service.h"
#include "game/ui/panels/panel.h"
#include "game/ui/panels/state_panel.h"
#include "object/log.h"
#include "object/type.h"

// The back key closes what lies over the room; without that it presses the map's button.
//
//   "DollhouseMapBackButtonHandler": { "OverlayingUIPanelIds": ["PropsTray"], ... }
//   "wire": [{ "on": "DollhouseMapBackButtonHandler.ClosingPanels", "call": "/Trays/DollhousePanels.CloseTrays" }]
class DollhouseMapBackButtonHandler : public UIBackButtonHandler {
  DESCRIBED;

 public:
  void OnBackButtonPressed() override;

 private:
  bool IsOverlaid() const;
  Event<> _closingPanels;
  std::vector<std::string> _overlayingUIPanelIds;
};

// Leaves by a loading screen, and tells the next place from which room the child comes.
class DollhouseStageLoadingScreenTransitionButtonEffect : public StageLoadingScreenTransitionButtonEffect {
  DESCRIBED;

 public:
  struct FlowParameter {
    std::string Key, Value;
  };

 protected:
  FlowParameters Parameters() const override;

 private:
  std::vector<FlowParameter> _flowParameters;
};

TYPE(DollhouseMapBackButtonHandler, "Vantor.VIX.DollhouseMapBackButtonHandler") {
  type.Base<UIBackButtonHandler>();
  type.Field("OverlayingUIPanelIds", &DollhouseMapBackButtonHandler::_overlayingUIPanelIds);
  type.Event("ClosingPanels", &DollhouseMapBackButtonHandler::_closingPanels);
}
TYPE(DollhouseStageLoadingScreenTransitionButtonEffect::FlowParameter, "Vantor.VIX.FlowParameter") {
  using FlowParameter = DollhouseStageLoadingScreenTransitionButtonEffect::FlowParameter;
  type.Field("Key", &FlowParameter::Key);
  type.Field("Value", &FlowParameter::Value);
}
TYPE(DollhouseStageLoadingScreenTransitionButtonEffect,
     "Vantor.VIX.DollhouseStageLoadingScreenTransitionButtonEffect") {
  type.Base<StageLoadingScreenTransitionButtonEffect>();
  type.Field("FlowParameters", &DollhouseStageLoadingScreenTransitionButtonEffect::_flowParameters);
}

bool DollhouseMapBackButtonHandler::IsOverlaid() const {
  const Ref<IUIService> service = CoreServices::Get<IUIService>();
  return service && std::ranges::any_of(_overlayingUIPanelIds, [&](const std::string& id) {
           const Ref<IUIElement> element = service->Get(id);
           const Ref<Panel> panel = element.As<Panel>();
           const Ref<StatePanel> statePanel = element.As<StatePanel>();
           return (panel && panel->IsShownOrShowing()) || (statePanel && statePanel->CurrentTransitionID() != "Hidden");
         });
}

void DollhouseMapBackButtonHandler::OnBackButtonPressed() {
  if (IsOverlaid()) return _closingPanels();
  UIBackButtonHandler::OnBackButtonPressed();
}

FlowParameters DollhouseStageLoadingScreenTransitionButtonEffect::Parameters() const {
  FlowParameters parameters;
  if (const Ref<StageRegions> regions = CoreServices::Get<StageRegions>()) {
    parameters.Set("FROM_ROOM_ID", regions->ActiveRoom().Value());
  } else {
    Log::Error("No region service found. This shouldn't happen.", this);
  }
  for (const FlowParameter& parameter : _flowParameters) parameters.Set(parameter.Key, parameter.Value);
  return parameters;
}
