// LiquidVesselSpawnFiller: cups that come full out of their stack, with the lid on.
#include "game/alchemy/liquids/liquid.h"
#include "game/scene/composites/state_toggle.h"
#include "object/type.h"

class LiquidVesselSpawnFiller : public Component {
  DESCRIBED;

 public:
  void OnObjectSpawned(Ref<SceneObject> spawned) {
    if (const auto vessel = spawned->GetBelow<ILiquidVessel>())
      vessel->Fill(Liquid::CreateFromIngredientId(_liquidIngredientId, {}, {}), _fillingAmount, true);
    if (const auto toggle = spawned->GetBelow<StateToggle>()) toggle->SetState("LidOn");
  }

 private:
  float _fillingAmount = 0;
  std::string _liquidIngredientId;
};

TYPE(LiquidVesselSpawnFiller, "Vantor.VIX.Liquids.LiquidVesselSpawnFiller") {
  type.Base<Component>();
  type.Field("FillingAmount", &LiquidVesselSpawnFiller::_fillingAmount);
  type.Field("LiquidIngredientId", &LiquidVesselSpawnFiller::_liquidIngredientId);
  type.Method("OnObjectSpawned", &LiquidVesselSpawnFiller::OnObjectSpawned);
}
