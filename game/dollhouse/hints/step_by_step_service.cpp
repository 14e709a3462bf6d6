// StepByStepInitializer: makes those who lead a child through something. They live as long as the game runs.
//
//   { "type": "StepByStepInitializer", "HandlerPrefabs": ["menus/Menu"] }
#include <algorithm>

#include "assets/template.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/dollhouse/hints/step_series.h"
#include "object/type.h"
#include "scene/component.h"
#include "scene/scenes.h"

class StepByStepService : public Component, public IStepByStepService {
 public:
  static StepByStepService& Create(const std::vector<Handle<Template>>& handlerPrefabs);
  Ref<IStepSeriesHandler> GetStepSeriesHandler(const std::string& handlerID) const override {
    const auto found =
        std::ranges::find_if(_seriesHandlers, [&](const auto& one) { return one && one->ID() == handlerID; });
    return found == _seriesHandlers.end() ? Ref<IStepSeriesHandler>() : *found;
  }

 private:
  std::vector<Ref<IStepSeriesHandler>> _seriesHandlers;
};

class StepByStepInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override {
    CoreServices::Set<IStepByStepService>(StepByStepService::Create(_handlerPrefabs));
    OnSuccess();
  }

 private:
  std::vector<Handle<Template>> _handlerPrefabs;
};

TYPE(StepByStepService, "Vantor.VIX.Hints.StepByStepService") { type.Base<Component>(); }
TYPE(StepByStepInitializer, "Vantor.VIX.Hints.StepByStepInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("HandlerPrefabs", &StepByStepInitializer::_handlerPrefabs);
}

StepByStepService& StepByStepService::Create(const std::vector<Handle<Template>>& handlerPrefabs) {
  SceneObject& object = SceneObject::Create("StepByStepService");
  Scenes::KeepAcrossLoads(object);
  auto& service = object.AddComponent<StepByStepService>();
  for (const Handle<Template>& prefab : handlerPrefabs)
    if (prefab)
      service._seriesHandlers.push_back(Copy(prefab->Root(), {.Parent = object}).GetComponent<IStepSeriesHandler>());
  for (const Ref<IStepSeriesHandler>& handler : service._seriesHandlers)
    if (handler) handler->PrepareSeries();
  return service;
}
