// DraggableLiquidDispenserSolver: a jug that is held over a cup begins to pour, and stops when it leaves or is let go.
#include "game/alchemy/liquids/liquid_dispenser.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/scene/things.h"
#include "object/type.h"

class DraggableLiquidDispenserSolver : public HoverSolver {
  DESCRIBED;

 public:
  DraggableLiquidDispenserSolver() {
    OwnColor = InteractionColor::Valid;
    ShowsShadow = false;
  }
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    HoverSolver::Initialize(root, visuals);
    _liquidDispenser = root.GetBelow<ILiquidDispenser>(Inactive::Include);
  }

 protected:
  bool CanActOn(SceneObject& target) override {
    return _liquidDispenser && target.GetComponent<ILiquidVessel>() && HasTag(target, _compatibleVesselTag) &&
           !IsHeldByDoll(target);
  }
  bool Act(SceneObject&) override {
    _liquidDispenser->StartDispensing();
    return false;
  }
  void OnTargetChanged() override {
    if (!_liquidDispenser) return;
    _liquidDispenser->StopDispensing();
    _liquidDispenser->SetTarget(Target() ? Target()->GetComponent<ILiquidVessel>() : nullptr);
  }
  void OnHoverEnded() override {
    if (_liquidDispenser) _liquidDispenser->StopDispensing();
  }

 private:
  Tag _compatibleVesselTag;
  Ref<ILiquidDispenser> _liquidDispenser;
};

TYPE(DraggableLiquidDispenserSolver, "Vantor.VIX.Liquids.DraggableLiquidDispenserSolver") {
  type.Base<HoverSolver>();
  type.Field("CompatibleVesselTag", &DraggableLiquidDispenserSolver::_compatibleVesselTag);
}
