// FlowArrow: leads from a scene of its own to a screen of the flow, as if the game had begun there. Where the game has
// begun without its screens it leads nowhere.
//
//   "FlowArrow": { "Scene": "Pages" }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "FlowArrow.Go" }]
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"
#include "scene/scenes.h"

class FlowArrow : public Component {
  DESCRIBED;

 public:
  void Go() {
    if (FlowManager::IsInstanceNull()) return;
    FlowManager& flow = FlowManager::Instance();
    Scenes::Load(_scene, SceneMode::Replace).Completed().Add(&flow, [&flow] {
      flow.LaunchFromScene(Scenes::Active());
    });
  }

 private:
  std::string _scene;
};

TYPE(FlowArrow, "Vantor.Workbench.FlowArrow") {
  type.Base<Component>();
  type.Field("Scene", &FlowArrow::_scene);
  type.Method("Go", &FlowArrow::Go);
}
