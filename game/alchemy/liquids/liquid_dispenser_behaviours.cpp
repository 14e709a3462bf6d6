// Small things that make dispensers easy to author.
#include "game/alchemy/liquids/liquid_dispenser.h"
#include "game/scene/attachments/attachment_graph.h"
#include "object/type.h"

// What a dispenser holds before anybody has put something in.
class InitialLiquidDispenserBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnStart() override {
    if (_liquidDispenser && !_liquidDispenser->HasLiquid() && _baseIngredient)
      _liquidDispenser->ProcessIngredient(*_baseIngredient);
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
