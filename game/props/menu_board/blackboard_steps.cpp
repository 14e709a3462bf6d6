// The steps of a recipe on the menu. Each names its picture; all but the last wait until the child has done what it
// shows:
//
//   { "type": "AlchemyBlackboardStep", "Name": "Bread", "StepTemplateReference": "props/menu_board/jam_bread_1",
//     "AlchemyOutputComparison": { "Tags": ["JamBread"], "Mode": "Or" } }               // something becomes something
//   { "type": "AnchoringBlackboardStep", ... }                                          // it is put into its place
//   { "type": "IngredientBlackboardStep", ... }                                         // it goes into something
//   { "type": "ServingBlackboardStep", ... }                                            // it is served
//   { "type": "PayoffBlackboardStep", "Name": "Done", ... }                             // all is done
#include <optional>

#include "assets/template.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/dollhouse/hints/step_series.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/solvers/anchoring_solver.h"
#include "game/props/serving/serving_data.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/type.h"

class BlackboardStep : public IStep {
  DESCRIBED;

 public:
  const std::string& Name() const override { return _name; }
  const std::string& NextStep() const override { return _nextStep; }
  void SetNextStep(std::string name) override { _nextStep = std::move(name); }
  std::vector<AssetRef<Template>> GetData() const override { return {_stepTemplateReference}; }
  void Pause() override {}
  void Resume() override {}
  void Enter() override { Entered(this); }
  void Exit() override { Exited(this); }
  std::string Update() override { return _name; }

 private:
  std::string _name, _nextStep;
  AssetRef<Template> _stepTemplateReference;
};

// The last one: nothing is left to do.
class PayoffBlackboardStep : public BlackboardStep {};

// Listens to one kind of news, as long as it is the current step and its recipe does not rest.
template <class E>
class WaitingBlackboardStep : public BlackboardStep {
 public:
  void Resume() override { GameEventDispatcher::AddEventHandler<E>(this, &WaitingBlackboardStep::OnEvent); }
  void Pause() override { GameEventDispatcher::RemoveEventHandler<E>(this, &WaitingBlackboardStep::OnEvent); }
  void Enter() override {
    Resume();  // first: whoever hears that it has begun may pause it
    BlackboardStep::Enter();
  }
  void Exit() override {
    Pause();
    _isStepComplete = false;
    BlackboardStep::Exit();
  }
  std::string Update() override { return _isStepComplete ? NextStep() : Name(); }

 protected:
  virtual std::optional<bool> IsDoneBy(const E& event) const = 0;  // none: it is about something else

 private:
  void OnEvent(const E& event) { _isStepComplete = IsDoneBy(event).value_or(_isStepComplete); }
  bool _isStepComplete = false;
};

class AlchemyBlackboardStep : public WaitingBlackboardStep<AlchemyGameEvent> {
  DESCRIBED;

 protected:
  std::optional<bool> IsDoneBy(const AlchemyGameEvent& event) const override {
    const Combination& recipe = event.Operation->Combination();
    return _alchemyInputComparison.AreTagsMatching(recipe.Input.value_or(std::vector<Tag>())) &&
           _alchemyOutputComparison.AreTagsMatching(recipe.Output.value_or(std::vector<Tag>())) &&
           (_inputIngredientID.empty() || std::ranges::any_of(event.Operation->Input(), [&](const auto& thing) {
              return thing && IsOfIngredient(*thing);
            }));
  }

 private:
  bool IsOfIngredient(const Component& thing) const {
    const auto composite = thing.GetAbove<CompositeObject>();
    if (!composite) return false;
    const auto provider = composite->GetCachedComponent<IIngredientProvider>();
    const auto receiver = composite->GetCachedComponent<IIngredientReceiver>();
    return (provider && provider->ID() == _inputIngredientID) ||
           (receiver && receiver->IngredientID() == _inputIngredientID);
  }
  TagComparison _alchemyInputComparison, _alchemyOutputComparison;
  std::string _inputIngredientID;
};

class AnchoringBlackboardStep : public WaitingBlackboardStep<SolverGameEvent> {
  DESCRIBED;

 protected:
  std::optional<bool> IsDoneBy(const SolverGameEvent& event) const override {
    const auto* placing = event.Acting<AnchoringSolver>();
    if (event.EventType != SolverEventType::ConfirmInteraction || !event.ConfirmSuccess || !placing) return {};
    if (!_attachmentComparison.Tags().empty() &&
        !(event.DraggedObject && _attachmentComparison.AreTagsMatching(*event.DraggedObject)))
      return false;
    if (_anchorComparison.Tags().empty()) return true;
    const auto anchor = placing->Data()->Get<Ref<IAnchor>>(AnchoringSolver::CurrentAnchorKey);
    const std::vector<Tag> place = anchor ? AttachmentsExtensions::GetTags(*anchor) : std::vector<Tag>();
    return !place.empty() && _anchorComparison.AreTagsMatching(place);
  }

 private:
  TagComparison _anchorComparison, _attachmentComparison;
};

class IngredientBlackboardStep : public WaitingBlackboardStep<SolverGameEvent> {
  DESCRIBED;

 public:
  // What the receiver must have kept: a pie that has its filling already.
  struct ReceiverIngredientRequirement {
    std::string IngredientKey, IngredientID;
  };

 protected:
  std::optional<bool> IsDoneBy(const SolverGameEvent& event) const override {
    const bool isGiven = event.EventType == SolverEventType::ManualTrigger ||
                         (event.EventType == SolverEventType::ConfirmInteraction && event.ConfirmSuccess);
    const auto* telling = isGiven ? event.Acting<ISolverData>() : nullptr;
    if (!telling) return {};
    const auto provider = telling->Data()->Get<Ref<IIngredientProvider>>(IngredientSolverKeys::Provider);
    const Ref<IIngredient> ingredient = provider ? provider->GetIngredient() : nullptr;
    if (!ingredient) return {};
    return (_requiredIngredientID.empty() || ingredient->ID() == _requiredIngredientID) &&
           _ingredientComparison.AreTagsMatching(ingredient->IngredientTags()) &&
           IsReceivedByRightOne(telling->Data()->Get<Ref<IIngredientReceiver>>(IngredientSolverKeys::Receiver));
  }

 private:
  bool IsReceivedByRightOne(const Ref<IIngredientReceiver>& receiver) const {
    if (const auto part = receiver.As<Component>(); part && !_ingredientReceiverComparison.Tags().empty()) {
      const auto tags = part->GetAbove<SceneObjectTags>();
      if (!tags || !_ingredientReceiverComparison.AreTagsMatching(tags->Tags())) return false;
    }
    const auto keeping = receiver.As<IGenericDataReceiver>();
    const auto& [key, id] = _receiverIngredientRequirement;
    return key.empty() || !keeping || !keeping->Data() || keeping->Data()->Get<std::string>(key) == id;
  }
  std::string _requiredIngredientID;
  TagComparison _ingredientComparison, _ingredientReceiverComparison;
  ReceiverIngredientRequirement _receiverIngredientRequirement;
};

class ServingBlackboardStep : public WaitingBlackboardStep<SolverGameEvent> {
  DESCRIBED;

 protected:
  std::optional<bool> IsDoneBy(const SolverGameEvent& event) const override {
    const auto* telling = event.EventType == SolverEventType::ManualTrigger ? event.Acting<ISolverData>() : nullptr;
    if (!telling) return {};
    const auto from = telling->Data()->Get<Ref<SceneObjectTags>>(ServingSolverKeys::InputTags);
    const auto into = telling->Data()->Get<Ref<SceneObjectTags>>(ServingSolverKeys::OutputTags);
    if (!from && !into) return {};  // it serves nothing
    return from && into && _inputComparison.AreTagsMatching(from->Tags()) &&
           _outputComparison.AreTagsMatching(into->Tags());
  }

 private:
  TagComparison _inputComparison, _outputComparison;
};

TYPE(BlackboardStep, "Vantor.VIX.Content.MenuOfTheDayScreen.BlackboardStep") {
  type.Base<IStep>();
  type.Field("Name", &BlackboardStep::_name);
  type.Field("StepTemplateReference", &BlackboardStep::_stepTemplateReference);
}
TYPE(PayoffBlackboardStep, "Vantor.VIX.Content.MenuOfTheDayScreen.PayoffBlackboardStep") {
  type.Base<BlackboardStep>();
}
TYPE(AlchemyBlackboardStep, "Vantor.VIX.Content.MenuOfTheDayScreen.AlchemyBlackboardStep") {
  type.Base<BlackboardStep>();
  type.Field("AlchemyInputComparison", &AlchemyBlackboardStep::_alchemyInputComparison);
  type.Field("AlchemyOutputComparison", &AlchemyBlackboardStep::_alchemyOutputComparison);
  type.Field("InputIngredientID", &AlchemyBlackboardStep::_inputIngredientID);
}
TYPE(AnchoringBlackboardStep, "Vantor.VIX.Content.MenuOfTheDayScreen.AnchoringBlackboardStep") {
  type.Base<BlackboardStep>();
  type.Field("AnchorComparison", &AnchoringBlackboardStep::_anchorComparison);
  type.Field("AttachmentComparison", &AnchoringBlackboardStep::_attachmentComparison);
}
TYPE(IngredientBlackboardStep::ReceiverIngredientRequirement,
     "Vantor.VIX.Content.MenuOfTheDayScreen.ReceiverIngredientRequirement") {
  using Requirement = IngredientBlackboardStep::ReceiverIngredientRequirement;
  type.Field("IngredientKey", &Requirement::IngredientKey);
  type.Field("IngredientID", &Requirement::IngredientID);
}
TYPE(IngredientBlackboardStep, "Vantor.VIX.Content.MenuOfTheDayScreen.IngredientBlackboardStep") {
  type.Base<BlackboardStep>();
  type.Field("RequiredIngredientID", &IngredientBlackboardStep::_requiredIngredientID);
  type.Field("IngredientComparison", &IngredientBlackboardStep::_ingredientComparison);
  type.Field("IngredientReceiverComparison", &IngredientBlackboardStep::_ingredientReceiverComparison);
  type.Field("ReceiverIngredientRequirement", &IngredientBlackboardStep::_receiverIngredientRequirement);
}
TYPE(ServingBlackboardStep, "Vantor.VIX.Content.MenuOfTheDayScreen.ServingBlackboardStep") {
  type.Base<BlackboardStep>();
  type.Field("InputComparison", &ServingBlackboardStep::_inputComparison);
  type.Field("OutputComparison", &ServingBlackboardStep::_outputComparison);
}
