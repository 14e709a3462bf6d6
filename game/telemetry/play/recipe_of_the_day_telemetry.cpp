// RecipeOfTheDayCompletedTelemetry: counts each menu of the board that a child has cooked to its end.
#include "game/core/services/core_services.h"
#include "game/dollhouse/hints/step_series.h"
#include "game/telemetry/play/counters.h"
#include "object/type.h"
#include "scene/component.h"

// Listens to one series handler, which it looks up anew each time it is enabled or disabled.
class RecipeOfTheDayCompletedTelemetry : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    // If there is no handler at this moment, nothing is counted until the component is enabled
    // again.
    if (const auto menu = Menu()) menu->SeriesCompleted.Add(this, &RecipeOfTheDayCompletedTelemetry::OnSeriesCompleted);
  }
  void OnDisabled() override {
    if (const auto menu = Menu()) menu->SeriesCompleted.RemoveAll(this);
  }

 private:
  Ref<IStepSeriesHandler> Menu() const {
    const auto service = CoreServices::Get<IStepByStepService>();
    return service ? service->GetStepSeriesHandler(_seriesHandlerID) : nullptr;
  }
  void OnSeriesCompleted(Ref<IStepSeries> series, Ref<IStepSeriesHandler>) {
    const auto counters = CoreServices::Get<CustomUserPropertyService>();
    // The event alone isn't enough: the series must also say that it is completed, and then counts
    // as one menu.
    if (counters && series->IsCompleted()) counters->IncrementIntValue(CustomUserPropertyKeys::TotalMenus, 1);
  }

  // A default that content can replace through the field "SeriesHandlerID"; it has to match an ID
  // that the step service knows.
  std::string _seriesHandlerID = "MenuOfTheDayScreen";
};

TYPE(RecipeOfTheDayCompletedTelemetry, "Vantor.VIX.Telemetry.Behaviours.RecipeOfTheDayCompletedTelemetry") {
  type.Base<Component>();
  type.Field("SeriesHandlerID", &RecipeOfTheDayCompletedTelemetry::_seriesHandlerID);
}
