// LayeringStationTelemetry: what a child pours at a machine, layer on layer. On the machine; each of its taps is wired.
//
//   "LayeringStationTelemetry": { "StationId": "soda_machine", "ReceptacleAnchor": "Cup" }
//   "Tap": {
//     "wire": [{ "on": "LiquidDispenser.DispensingStarted", "call": "/LayeringStationTelemetry.OnDispensingStarted" },
//              { "on": "LiquidDispenser.DispensingStopped", "call": "/LayeringStationTelemetry.OnDispensingEnded" }]
//   }
#include <set>
#include <tuple>

#include "game/alchemy/ingredients/ingredient.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/core/services/core_services.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/telemetry/play/events.h"
#include "object/type.h"
#include "scene/component.h"

// One pour makes one event: the start fills in what was there before, the end adds what has become
// of it and logs. Both take the same event from the EventService, so nothing is stored here in
// between.
class LayeringStationTelemetry : public Component {
  DESCRIBED;

 public:
  void OnDispensingStarted(const Liquid& liquid, Ref<ILiquidVessel> vessel);
  void OnDispensingEnded(const Liquid& liquid, Ref<ILiquidVessel> vessel);

 private:
  Ref<EventService> EventsOfPour() const;  // none: nothing stands there

  std::string _stationId;
  Ref<IAnchor> _receptacleAnchor;
};

// The texts are the names that the data and the wires use; renaming one breaks the machines that
// are set up with it.
TYPE(LayeringStationTelemetry, "Vantor.VIX.Telemetry.LayeringStationTelemetry") {
  type.Base<Component>();
  type.Field("StationId", &LayeringStationTelemetry::_stationId);
  type.Field("ReceptacleAnchor", &LayeringStationTelemetry::_receptacleAnchor);
  type.Method("OnDispensingStarted", &LayeringStationTelemetry::OnDispensingStarted);
  type.Method("OnDispensingEnded", &LayeringStationTelemetry::OnDispensingEnded);
}

Ref<EventService> LayeringStationTelemetry::EventsOfPour() const {
  // Both callers stop on null, so a pour with no receptacle is not reported. OnDispensingStarted
  // also relies on this check for its Attachments()[0].
  const bool isEmpty = !_receptacleAnchor || _receptacleAnchor->Attachments().empty();
  return isEmpty ? nullptr : CoreServices::Get<EventService>();
}

void LayeringStationTelemetry::OnDispensingStarted(const Liquid& liquid, Ref<ILiquidVessel> vessel) {
  const auto events = EventsOfPour();
  if (!events) return;
  auto& event = events->Get<TriggerLayeringStationEvent>();
  event.SetStation(_stationId);
  event.SetReceptacle(TelemetryNames::OfThing(*_receptacleAnchor->Attachments()[0]->Root()));
  // Counted now, because the pour may add a layer. No vessel counts as 0.
  event.SetLayersBeforeNumber(vessel ? int32_t(vessel->Liquids().size()) : 0);
  // A liquid without an ingredient gives an empty id, which is reported as "n/a".
  event.SetLayerAdded(liquid.HasIngredient() ? liquid.Ingredient->ID() : "");
  event.SetLayersMax(vessel ? vessel->LiquidLayerCount() : 0);
}

// If the receptacle is gone by now, nothing is logged.
void LayeringStationTelemetry::OnDispensingEnded(const Liquid&, Ref<ILiquidVessel> vessel) {
  const auto events = EventsOfPour();
  if (!events) return;
  // Layers count as one just when all three values are equal, heights exactly so. Two layers of
  // milk at 0.25 and one at 0.5, all of one color, make 3 layers after but 2 unique ones.
  std::set<std::tuple<std::string, std::string, float>> different;  // in liquid, colour or height
  if (vessel)
    for (const LiquidLayer& layer : vessel->Liquids())
      different.emplace(layer.Liquid.HasIngredient() ? layer.Liquid.Ingredient->ID() : "", layer.Liquid.ColorKey,
                        layer.FillAmount);
  auto& event = events->Get<TriggerLayeringStationEvent>();
  event.SetLayersAfterNumber(vessel ? int32_t(vessel->Liquids().size()) : 0);
  event.SetLayersUnique(int32_t(different.size()));
  events->LogEvent<TriggerLayeringStationEvent>();
}
