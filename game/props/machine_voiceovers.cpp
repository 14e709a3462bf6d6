// What there is to say while somebody pours himself a drink. Each event is a moment for a line; data wires it to
// whoever speaks.
//
//   "LiquidMachineVoiceoverHandler": { "VesselAnchor": "Cup" }
//   "wire": [{ "on": "Tap/LiquidDispenser.DispensingStarted", "call": "LiquidMachineVoiceoverHandler.OnLiquidPoured" }]
#include "game/alchemy/ingredients/ingredient.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/scene/attachments/attachment_graph.h"
#include "object/type.h"
#include "scene/component.h"

class LiquidMachineVoiceoverHandler : public Component {
  DESCRIBED;

 public:
  Event<> PouredInCup, PouredInCupSameFlavour, PouredWithoutCup;

  void OnLiquidPoured(const Liquid& liquid, Ref<ILiquidVessel>) {
    if (!_vesselAnchor || _vesselAnchor->Attachments().empty()) return PouredWithoutCup();
    const std::string id = liquid.HasIngredient() ? liquid.Ingredient->ID() : "";
    _pourWithSameFlavourCount = id == _ingredientId ? _pourWithSameFlavourCount + 1 : 1;
    _ingredientId = id;
    if (_pourWithSameFlavourCount < _pourSameFlavourThreshold) return PouredInCup();
    _pourWithSameFlavourCount = 0;
    PouredInCupSameFlavour();
  }

 private:
  Ref<IAnchor> _vesselAnchor;
  int _pourSameFlavourThreshold = 5;
  std::string _ingredientId;  // poured last
  int _pourWithSameFlavourCount = 0;
};

class CoffeeMachineVoiceoverHandler : public Component {
  DESCRIBED;

 public:
  Event<> TouchedWithVessel, Poured, PouredInCup, PouredInCupThrice;

  void OnMachineTapOrDrag() {
    if (Cup()) TouchedWithVessel();
  }
  void OnIcyTreatPoured() {
    Poured();
    const Ref<SceneObject> cup = Cup();
    if (cup) std::exchange(_cup, cup) == cup ? PouredInCup() : PouredInCupThrice();
  }

 private:
  Ref<SceneObject> Cup() const {
    return _vesselAnchor && !_vesselAnchor->Attachments().empty() ? _vesselAnchor->Attachments().front()->Root()
                                                                  : Ref<SceneObject>();
  }

  Ref<IAnchor> _vesselAnchor;
  Ref<SceneObject> _cup;  // poured into last
};

TYPE(LiquidMachineVoiceoverHandler, "Vantor.VIX.Content.SlushieMachine.LiquidMachineVoiceoverHandler") {
  using Handler = LiquidMachineVoiceoverHandler;
  type.Base<Component>();
  type.Field("VesselAnchor", &Handler::_vesselAnchor);
  type.Field("PourSameFlavourThreshold", &Handler::_pourSameFlavourThreshold);
  type.Event("PouredInCup", &Handler::PouredInCup);
  type.Event("PouredInCupSameFlavour", &Handler::PouredInCupSameFlavour);
  type.Event("PouredWithoutCup", &Handler::PouredWithoutCup);
  type.Method("OnLiquidPoured", &Handler::OnLiquidPoured);
}
TYPE(CoffeeMachineVoiceoverHandler, "Vantor.VIX.Content.CoffeeMachine.CoffeeMachineVoiceoverHandler") {
  using Handler = CoffeeMachineVoiceoverHandler;
  type.Base<Component>();
  type.Field("VesselAnchor", &Handler::_vesselAnchor);
  type.Event("TouchedWithVessel", &Handler::TouchedWithVessel);
  type.Event("Poured", &Handler::Poured);
  type.Event("PouredInCup", &Handler::PouredInCup);
  type.Event("PouredInCupThrice", &Handler::PouredInCupThrice);
  type.Method("OnMachineTapOrDrag", &Handler::OnMachineTapOrDrag);
  type.Method("OnIcyTreatPoured", &Handler::OnIcyTreatPoured);
}
