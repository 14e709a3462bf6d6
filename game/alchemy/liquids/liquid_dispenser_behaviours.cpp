// Small things that make dispensers easy to author.
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/liquids/liquid_dispenser.h"
#include "game/scene/attachments/attachment_graph.h"
#include "object/type.h"

// What a dispenser holds before anybody has put something in. It names nothing: what its thing is of, as a potion is.
class InitialLiquidDispenserBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnStart() override {
    if (!_liquidDispenser || _liquidDispenser->HasLiquid()) return;
    const auto thing = _baseIngredient ? nullptr : GetAbove<IIngredientProvider>();
    const Ref<IIngredient> ingredient = thing ? thing->GetIngredient() : Ref<IIngredient>(_baseIngredient.Get());
    if (ingredient) _liquidDispenser->ProcessIngredient(*ingredient);
  }

 private:
  Handle<IngredientAsset> _baseIngredient;
  Ref<LiquidDispenser> _liquidDispenser;
};

// Points dispensers at the vessel that stands on an anchor.
class LiquidDispenserAttachmentTargeter : public Component {
  DESCRIBED;

 public:
  void OnAttachmentAdded(Ref<IAnchor>, Ref<IAttachment> attachment) {
    const auto vessel = attachment->Root()->GetBelow<ILiquidVessel>();
    if (vessel) SetTargets(vessel);
  }
  void OnAttachmentRemoved(Ref<IAnchor>, Ref<IAttachment>) { SetTargets({}); }

 private:
  void SetTargets(Ref<ILiquidVessel> vessel) {
    for (const Ref<LiquidDispenser>& dispenser : _dispensers)
      if (dispenser) dispenser->SetTarget(vessel);
  }
  std::vector<Ref<LiquidDispenser>> _dispensers;
};

TYPE(InitialLiquidDispenserBehaviour, "Vantor.VIX.Liquids.InitialLiquidDispenserBehaviour") {
  type.Base<Component>();
  type.Field("BaseIngredient", &InitialLiquidDispenserBehaviour::_baseIngredient);
  type.Field("LiquidDispenser", &InitialLiquidDispenserBehaviour::_liquidDispenser);
}
TYPE(LiquidDispenserAttachmentTargeter, "Vantor.VIX.Liquids.LiquidDispenserAttachmentTargeter") {
  type.Base<Component>();
  type.Field("Dispensers", &LiquidDispenserAttachmentTargeter::_dispensers);
  type.Method("OnAttachmentAdded", &LiquidDispenserAttachmentTargeter::OnAttachmentAdded);
  type.Method("OnAttachmentRemoved", &LiquidDispenserAttachmentTargeter::OnAttachmentRemoved);
}
