#include "game/characters/designs/open_clothing_designer.h"

#include "game/core/services/core_services.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/ui/flow/flow_manager.h"
#include "object/log.h"

static constexpr const char* DesignerAction = "GO_TO_CLOTHING_DESIGNER";

bool HasClothingDesigner() {
  return !FlowManager::IsInstanceNull() && FlowManager::Instance().Definitions().FindAction(DesignerAction);
}

bool OpenClothingDesigner(const std::string& characterId, const std::string& revertAction) {
  if (FlowManager::Instance().IsBusy()) Log::Error("Opening ClothingDesigner while FlowManager is busy.");
  FlowParameters parameters{{"REVERT_ACTION", revertAction}, {"CHARACTER_ID", characterId}};
  if (const auto regions = CoreServices::Get<StageRegions>()) {
    parameters.Add("FROM_ROOM_ID", regions->ActiveRoom().Value());
  } else {
    Log::Error("No region service found. This shouldn't happen");
  }
  return StageLoadingScreenTransitionOperation::Execute(DesignerAction, parameters);
}
