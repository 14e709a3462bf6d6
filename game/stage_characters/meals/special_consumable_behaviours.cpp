// CakeTopperConsumableBehaviour: a moon on a cake sparkles, and is gone with the first bite.
// DrinkConsumableBehaviour: a bottle leaves a splash when it has been drunk.
// LiquidVesselConsumableBehaviour: a mug tells the other parts of it that somebody has drunk from it.
#include "assets/template.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/stage_characters/meals/special_consumable_behaviour.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/type.h"
#include "render/renderer.h"

class CakeTopperConsumableBehaviour : public SpecialConsumableBehaviour {
  DESCRIBED;

 public:
  void OnBitten() override {
    ShowPassingEffect(_vfx, OwnObject().Position());
    for (const Ref<Renderer>& part : GetAllBelow<Renderer>()) part->SetEnabled(false);
  }

 private:
  Handle<Template> _vfx;
};

class DrinkConsumableBehaviour : public SpecialConsumableBehaviour {
  DESCRIBED;

 public:
  void OnConsumptionEnded() override { ShowPassingEffect(_vfx, OwnObject().Position()); }

 private:
  Handle<Template> _vfx;
};

class LiquidVesselConsumableBehaviour : public SpecialConsumableBehaviour {
  DESCRIBED;

 public:
  Event<> ConsumptionEnded;
  void OnConsumptionEnded() override { ConsumptionEnded(); }
};

TYPE(SpecialConsumableBehaviour, "Vantor.VIX.Characters.Consumables.SpecialConsumableBehaviour") {
  type.Base<Component>();
}
TYPE(CakeTopperConsumableBehaviour, "Vantor.VIX.Characters.Consumables.CakeTopperConsumableBehaviour") {
  type.Base<SpecialConsumableBehaviour>();
  type.Field("Vfx", &CakeTopperConsumableBehaviour::_vfx);
}
TYPE(DrinkConsumableBehaviour, "Vantor.VIX.Characters.Consumables.DrinkConsumableBehaviour") {
  type.Base<SpecialConsumableBehaviour>();
  type.Field("Vfx", &DrinkConsumableBehaviour::_vfx);
}
TYPE(ContainerConsumableBehaviour, "Vantor.VIX.Characters.Consumables.ContainerConsumableBehaviour") {
  type.Base<SpecialConsumableBehaviour>();
  type.Field("Anchors", &ContainerConsumableBehaviour::_anchors);
}
TYPE(LiquidVesselConsumableBehaviour, "Vantor.VIX.Characters.Consumables.LiquidVesselConsumableBehaviour") {
  type.Base<SpecialConsumableBehaviour>();
  type.Event("ConsumptionEnded", &LiquidVesselConsumableBehaviour::ConsumptionEnded);
}
