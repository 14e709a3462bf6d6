// The cocoa machine, which always has the same drink, and crowns it with something before the flow ends.
#include "game/alchemy/liquids/liquid_dispenser.h"
#include "game/props/metered_sequencer.h"
#include "object/type.h"
#include "render/particles/particles.h"

class CoffeeMachine : public Component {
  DESCRIBED;

 protected:
  void OnStart() override {
    const Ref<IIngredient> ingredient = IngredientNamed(_ingredientID);
    if (ingredient && _liquidDispenser) _liquidDispenser->ProcessIngredient(*ingredient);
  }

 private:
  std::string _ingredientID;
  Ref<LiquidDispenser> _liquidDispenser;
};

class CoffeeMachineSequencer : public MeteredSequencer {
  DESCRIBED;

 public:
  void StartDispensingSequence(const Liquid& liquid, Ref<ILiquidVessel> target) override {
    if (!IsDispensing()) _usedLightningVfx = false;
    MeteredSequencer::StartDispensingSequence(liquid, target);
  }

 protected:
  void OnFlowing(float pendingFillAmount) override {
    if (_usedLightningVfx || pendingFillAmount > _fillAmountBeforeEnd) return;
    _usedLightningVfx = true;
    if (_lightningVfx) _lightningVfx->Play();
    if (Target()) _beforeEndEvent();
  }

 private:
  float _fillAmountBeforeEnd = 0;
  Ref<ParticleSystem> _lightningVfx;
  Event<> _beforeEndEvent;
  bool _usedLightningVfx = false;
};

TYPE(CoffeeMachine, "Vantor.VIX.Content.CoffeeMachine.CoffeeMachine") {
  type.Base<Component>();
  type.Field("IngredientID", &CoffeeMachine::_ingredientID);
  type.Field("LiquidDispenser", &CoffeeMachine::_liquidDispenser);
}
TYPE(CoffeeMachineSequencer, "Vantor.VIX.Content.CoffeeMachine.CoffeeMachineSequencer") {
  type.Base<MeteredSequencer>();
  type.Field("FillAmountBeforeEnd", &CoffeeMachineSequencer::_fillAmountBeforeEnd).NonNegative();
  type.Field("LightningVfx", &CoffeeMachineSequencer::_lightningVfx);
  type.Event("BeforeEnd", &CoffeeMachineSequencer::_beforeEndEvent);
}
