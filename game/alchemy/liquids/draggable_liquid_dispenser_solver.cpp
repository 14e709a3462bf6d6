// DraggableLiquidDispenserSolver: a jug that is held over a cup begins to pour, and stops when it leaves or is let go.
#include "game/alchemy/liquids/liquid_dispenser.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/scene/tags/character_tags.h"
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
           !IsHeldByCharacter(target);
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
  static bool IsHeldByCharacter(const SceneObject& vessel) {
    const Ref<SceneObject> holder = SupportOf(vessel);
    return holder && HasTag(*holder, CharacterTags::Character);
  }

  Tag _compatibleVesselTag;
  Ref<ILiquidDispenser> _liquidDispenser;
};

TYPE(DraggableLiquidDispenserSolver, "Vantor.VIX.Liquids.DraggableLiquidDispenserSolver") {
  type.Base<HoverSolver>();
  type.Field("CompatibleVesselTag", &DraggableLiquidDispenserSolver::_compatibleVesselTag);
}
