// ControllerSwap: gives an animator another controller, and all goes on where it was.
//
//   "ControllerSwap": { "Animator": "Lid/Animator", "Controller": "Workbench/lid/Slow" }
#include "game/visuals/animators/animator_state_snapshot.h"
#include "object/type.h"

class ControllerSwap : public Component {
  DESCRIBED;

 public:
  void Swap();

 private:
  Ref<Animator> _animator;
  Handle<Controller> _controller;
  std::vector<AnimatorLayerSettings> _layers;  // of the new one
};

TYPE(ControllerSwap, "Vantor.Workbench.ControllerSwap") {
  type.Base<Component>();
  type.Field("Animator", &ControllerSwap::_animator);
  type.Field("Controller", &ControllerSwap::_controller);
  type.Field("Layers", &ControllerSwap::_layers);
  type.Method("Swap", &ControllerSwap::Swap);
}

void ControllerSwap::Swap() {
  if (!_animator) return;
  AnimatorStateSnapshotStack before(*_animator);
  before.RecordState();
  _animator->SetController(_controller);
  before.RestoreState();
  for (const AnimatorLayerSettings& layer : _layers) layer.Apply(*_animator);
}
