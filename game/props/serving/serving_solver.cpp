// ServingSolver: a ladle that is held over a bowl fills it, and so does a bowl that is held over a pot.
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/solvers/hover_solver.h"
#include "game/props/serving/serving_bowl.h"
#include "game/props/serving/serving_data.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/triggers/reactable_events.h"
#include "object/log.h"
#include "object/type.h"

class ServingSolver : public HoverSolver, public ISolverData {
  DESCRIBED;

 public:
  void Initialize(SceneObject& root, Ref<VisualHandler> visuals) override {
    HoverSolver::Initialize(root, visuals);
    const auto thing = root.GetComponent<CompositeObject>();
    if (!thing) return;
    _ownSource = thing->GetCachedComponent<ITransferInput>();
    if (!_ownSource) _ownBowl = thing->GetCachedComponent<ServingBowl>();
    if (!_ownSource && !_ownBowl) Log::Error("ServingSolver in " + root.Name() + " has no Input/Output", root);
    _data->Set(_ownSource ? ServingSolverKeys::InputTags : ServingSolverKeys::OutputTags,
               root.GetComponent<SceneObjectTags>());
  }
  std::shared_ptr<IGenericData> Data() const override { return _data; }

 protected:
  bool CanActOn(SceneObject& target) override {
    const Ref<ServingBowl> bowl = BowlOf(target);
    const auto serving = bowl ? ServingOf(target) : nullptr;
    return serving && bowl->CanFill(*serving);
  }
  bool Act(SceneObject& target) override {
    BowlOf(target)->ProcessData(ServingOf(target));
    if (_reactionEvent) _reactionEvent->SendEvent(target.Position(), {});
    GameEventDispatcher::DispatchEvent(
        SolverGameEvent{.EventType = SolverEventType::ManualTrigger, .Solver = this, .DraggedObject = Root()});
    return false;
  }
  void OnTargetChanged() override {
    _data->Set(_ownSource ? ServingSolverKeys::OutputTags : ServingSolverKeys::InputTags,
               Target() ? Target()->GetAbove<SceneObjectTags>() : nullptr);
  }
  void OnHoverBegan() override {
    if (_tool) _tool->Play();
  }
  void OnHoverEnded() override {
    if (_tool) _tool->Stop();
  }

 private:
  template <class T>
  static Ref<T> PartOf(const SceneObject& target) {  // a finger may meet what is in a pot, too
    const auto thing = target.GetAbove<CompositeObject>();
    return thing ? thing->GetCachedComponent<T>() : Ref<T>();
  }
  Ref<ServingBowl> BowlOf(const SceneObject& target) const {
    return _ownSource ? PartOf<ServingBowl>(target) : _ownBowl;
  }
  std::shared_ptr<const ServingData> ServingOf(const SceneObject& target) const {
    const Ref<ITransferInput> source = _ownSource ? _ownSource : PartOf<ITransferInput>(target);
    return source ? std::dynamic_pointer_cast<const ServingData>(source->GetTransferData()) : nullptr;
  }

  Ref<IServingTool> _tool;  // that moves meanwhile; may be none
  Handle<ScriptableReactableEvent> _reactionEvent;
  Ref<ITransferInput> _ownSource;  // of a ladle
  Ref<ServingBowl> _ownBowl;       // else
  std::shared_ptr<GenericData> _data = std::make_shared<GenericData>();
};

TYPE(ServingSolver, "Vantor.VIX.Content.Bowl.ServingSolver") {
  type.Base<HoverSolver>();
  type.Field("Tool", &ServingSolver::_tool);
  type.Field("ReactionEvent", &ServingSolver::_reactionEvent);
}
