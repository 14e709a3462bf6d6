// IngredientSolver: a held thing gives its ingredient to the one under the finger: a strawberry to a pie, a piping bag
// its icing to a cake.
//
//   { "type": "IngredientSolver" }                                     // used up when it is let go
//   { "type": "IngredientSolver", "HoverInteraction": true,
//     "ConsumeIngredient": false }                                     // gives after a moment, and stays
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/scene/composites/composite_object.h"
#include "object/log.h"
#include "object/type.h"

class IngredientSolver : public HoverSolver, public ISolverData {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    HoverSolver::Initialize(root, visuals);
    ShowsShadow = _consumeIngredient;
    HighlightsStack = _highlightStack;
    const auto composite = root.GetComponent<CompositeObject>();
    _provider = composite ? composite->GetCachedComponent<IIngredientProvider>() : nullptr;
    if (!_provider) Log::Error("Could not fetch ingredient for " + root.Name() + ".", root);
    _data->Set(IngredientSolverKeys::Provider, _provider);
  }
  std::shared_ptr<IGenericData> Data() const override { return _data; }

 protected:
  bool CanActOn(SceneObject& target) override {
    const auto receiver = target.GetComponent<IIngredientReceiver>();
    const auto combinable = target.GetComponent<CombinableBehaviour>();
    if (!receiver || (combinable && !combinable->IsOffered())) return false;
    const Ref<IIngredient> ingredient = _provider ? _provider->GetIngredient() : nullptr;
    return ingredient && receiver->CanProcessIngredient(*ingredient);
  }
  void OnTargetChanged() override {
    const auto receiver = Target() ? Target()->GetComponent<IIngredientReceiver>() : nullptr;
    _data->Set(IngredientSolverKeys::Receiver, receiver);
  }
  bool IsActingAtDrop() const override { return !_hoverInteraction; }

  bool Act(SceneObject& target) override {
    const Ref<IIngredient> ingredient = _provider->GetIngredient();
    if (_tool && _hoverInteraction) _tool->Play();
    target.GetComponent<IIngredientReceiver>()->ProcessIngredient(*ingredient);
    const Ref<SceneObject> root = Root();
    const auto kitchen = CoreServices::Get<AlchemyCombinationService>();
    if (_consumeIngredient && kitchen) kitchen->Consume(*root);
    if (_hoverInteraction)
      GameEventDispatcher::DispatchEvent(
          SolverGameEvent{.EventType = SolverEventType::ManualTrigger, .Solver = this, .DraggedObject = root});
    return _consumeIngredient;
  }
  void OnHoverEnded() override {
    if (_tool) _tool->Stop();
  }

 private:
  bool _consumeIngredient = true, _hoverInteraction = false, _highlightStack = true;
  Ref<IIngredientTool> _tool;  // may be none
  Ref<IIngredientProvider> _provider;
  std::shared_ptr<GenericData> _data = std::make_shared<GenericData>();
};

TYPE(IngredientSolver, "Vantor.VIX.Ingredients.IngredientSolver") {
  type.Base<HoverSolver>();
  type.Field("ConsumeIngredient", &IngredientSolver::_consumeIngredient);
  type.Field("HoverInteraction", &IngredientSolver::_hoverInteraction);
  type.Field("HighlightStack", &IngredientSolver::_highlightStack);
  type.Field("Tool", &IngredientSolver::_tool);
}
