// AlchemySolver, AlchemyToolSolver: what a held thing makes together with the one under the finger. Food does it when
// it is let go, a tool when it has been held there for a moment.
//
//   "InteractionHandler": {
//     "Solvers+": [{ "type": "AlchemySolver", "Intro": "effects/Gather", "Outro": "effects/Puff" }] }
//   "InteractionHandler": { "Solvers+": [{ "type": "AlchemyToolSolver", "Outro": "effects/Crumbs" }] }
//
// Both need a CombinableBehaviour beside the collider of either thing.
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/alchemy_tool.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "game/interaction/solvers/hover_solver.h"
#include "object/type.h"

class AlchemySolver : public HoverSolver {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    HoverSolver::Initialize(root, visuals);
    _combinable = root.GetComponent<CombinableBehaviour>();
  }

 protected:
  bool CanActOn(SceneObject& target) override {
    const auto other = target.GetComponent<CombinableBehaviour>();
    if (!other || !other->IsOffered() || !_combinable || !_combinable->IsOffered() || !Takes(target)) return false;
    if (!_operation || !_operation->HasInput(*other)) _operation = Prepare(other);
    if (_operation) _operation->Position = target.Position();  // it may still be falling
    return bool(_operation);
  }
  bool Act(SceneObject&) override { return Run({}); }
  bool IsActingAtDrop() const override { return true; }
  void OnTargetChanged() override {
    if (!Target()) _operation.reset();
  }

  virtual bool Takes(const SceneObject& target) const { return !target.GetComponent<IAlchemyTool>(); }
  bool Run(AlchemyCombinationService::Manner manner) {
    const auto kitchen = CoreServices::Get<AlchemyCombinationService>();
    if (!kitchen || !_operation) return false;
    kitchen->HandleOperation(std::move(_operation), manner);
    return true;
  }

 private:
  std::unique_ptr<CombinationOperation> Prepare(const Ref<CombinableBehaviour>& other) {
    const auto alchemy = CoreServices::Get<IAlchemyService>();
    if (!alchemy || !CoreServices::Get<AlchemyCombinationService>()) return nullptr;
    _tags = _combinable->Tags();
    _tags.insert(_tags.end(), other->Tags().begin(), other->Tags().end());
    if (!alchemy->TryGetCombination(_tags)) return nullptr;
    auto operation = alchemy->TryCombination({_combinable, other});
    operation->Intro = _intro;
    operation->Outro = _outro;
    return operation;
  }

  Handle<CombinationSequenceAsset> _intro, _outro;
  Ref<CombinableBehaviour> _combinable;
  std::unique_ptr<CombinationOperation> _operation;  // with the thing under the finger
  std::vector<Tag> _tags;                            // kept for its memory
};

class AlchemyToolSolver : public AlchemySolver {
  DESCRIBED;

 public:
  AlchemyToolSolver() { ShowsShadow = false; }
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    AlchemySolver::Initialize(root, visuals);
    if (!_tool) _tool = root.GetComponent<IAlchemyTool>();
  }

 protected:
  bool Act(SceneObject&) override {
    if (_tool) _tool->Play();
    Run({.BlocksDownwards = true});
    WaitAgain(_cooldownDuration);
    return false;
  }
  bool IsActingAtDrop() const override { return false; }
  bool Takes(const SceneObject&) const override { return true; }

 private:
  float _cooldownDuration = 0;  // seconds that are added to the delay before the next thing
  Ref<IAlchemyTool> _tool;      // left out: the one on the held thing
};

TYPE(AlchemySolver, "Vantor.VIX.Alchemy.AlchemySolver") {
  type.Base<HoverSolver>();
  type.Field("Intro", &AlchemySolver::_intro);
  type.Field("Outro", &AlchemySolver::_outro);
}
TYPE(AlchemyToolSolver, "Vantor.VIX.Alchemy.AlchemyToolSolver") {
  type.Base<AlchemySolver>();
  type.Field("CooldownDuration", &AlchemyToolSolver::_cooldownDuration).NonNegative();
  type.Field("Tool", &AlchemyToolSolver::_tool);
}
