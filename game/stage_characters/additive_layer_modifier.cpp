// AdditiveLayerModifier: chooses how the dolls that it names carry themselves. A doll is known by its controller, whose
// name contains its id.
#include "game/visuals/animators/animator_modifier.h"
#include "object/type.h"

enum class AdditiveLayer { BaseWoman, BaseMan };

class AdditiveLayerModifier : public AnimatorModifier {
  DESCRIBED;

 public:
  void Apply(Animator& animator) override {
    const Handle<Controller> controller = animator.GetController();
    if (!controller) return;
    for (const std::string& id : _characterIDs)
      if (controller->Name().find(id) != std::string::npos) animator.SetInt("AdditiveLayer", int(_additiveLayer));
  }

 private:
  std::vector<std::string> _characterIDs;
  AdditiveLayer _additiveLayer = AdditiveLayer::BaseWoman;
};

TYPE(AdditiveLayer, "Vantor.VIX.Characters.AdditiveLayer") {
  type.Member("BaseWoman", AdditiveLayer::BaseWoman);
  type.Member("BaseMan", AdditiveLayer::BaseMan);
}
TYPE(AdditiveLayerModifier, "Vantor.VIX.Characters.StateMachineBehaviours.AdditiveLayerModifier") {
  type.Base<AnimatorModifier>();
  type.Field("CharacterIDs", &AdditiveLayerModifier::_characterIDs);
  type.Field("AdditiveLayer", &AdditiveLayerModifier::_additiveLayer);
}
