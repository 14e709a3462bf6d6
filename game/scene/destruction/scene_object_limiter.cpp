#include "game/scene/destruction/scene_object_limiter.h"

#include "game/core/services/core_services.h"
#include "game/platform/performance/benchmarking_service.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/registry/scene_object_tracking.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/things.h"
#include "object/log.h"
#include "object/type.h"

void SceneObjectLimiter::OnWake() {
  _destructionService = CoreServices::Get<IDestructionService>();
  const Ref<ISceneObjectTrackingService> tracking = CoreServices::Get<ISceneObjectTrackingService>();
  if (!_destructionService && !tracking) return;  // a floor that the game starts into wakes once before all services
  if (!_destructionService || !tracking)
    return Log::Error(
        "Nothing is limited: there is no " + std::string(_destructionService ? "tracking" : "_destructionService"),
        this);
  tracking->SceneObjectRegistered.Add(this, &SceneObjectLimiter::OnRegistered);
  tracking->SceneObjectUnregistered.Add(this, &SceneObjectLimiter::OnUnregistered);
}

int SceneObjectLimiter::Limit() const {
  switch (LevelOf(Benchmarks::Drawing)) {
    case PerformanceLevel::High: return _limits.High;
    case PerformanceLevel::Medium: return _limits.Medium;
    default: return _limits.Low;
  }
}

void SceneObjectLimiter::OnRegistered(Ref<SceneObject> object) {
  const Ref<SceneObjectTags> tags = object->GetComponent<SceneObjectTags>();
  if (!tags || !_tagComparison.AreTagsMatching(tags->Tags())) return;
  const SceneObjectLimitAnalyzerData newcomer(*object, *tags);
  if (newcomer.TriggerLimiter && std::ssize(_counted) >= Limit()) MakeRoomFor(newcomer);
  _counted.push_back(newcomer);
}

void SceneObjectLimiter::MakeRoomFor(const SceneObjectLimitAnalyzerData& newcomer) {
  for (const std::unique_ptr<ISceneObjectLimitAnalyzer>& analyzer : _analyzers) {
    const SceneObjectLimitAnalyzerData* found = analyzer->AnalyzeDestructionCandidates(newcomer, _counted);
    if (!found) continue;
    const SceneObjectLimitAnalyzerData candidate = *found;  // the list changes while it goes
    OnUnregistered(candidate.Thing);                        // now: the next newcomer needs room of its own
    const ISceneObjectLimitAnalyzer& chooser = *analyzer;
    if (_logDestruction)
      Log::Message("Too many things: " + candidate.ToString() + " goes, chosen by " + TypeText(typeid(chooser)), this);
    TakeOffThing(*candidate.Thing);
    return _destructionService->HandleStackDestruction(*candidate.Thing);
  }
}

void SceneObjectLimiter::OnUnregistered(Ref<SceneObject> object) {
  std::erase_if(_counted, [&](const auto& counted) { return !counted.Thing || counted.Thing == object; });
}

TYPE(SceneObjectLimiter::Limits, "Vantor.Game.SceneObjectLimiter.Limits") {
  type.Field("High", &SceneObjectLimiter::Limits::High).NonNegative();
  type.Field("Medium", &SceneObjectLimiter::Limits::Medium).NonNegative();
  type.Field("Low", &SceneObjectLimiter::Limits::Low).NonNegative();
}

TYPE(SceneObjectLimiter, "Vantor.Game.SceneObjectLimiter.SceneObjectLimiter") {
  type.Base<Component>();
  type.Field("Limits", &SceneObjectLimiter::_limits);
  type.Field("TagComparison", &SceneObjectLimiter::_tagComparison);
  type.Field("Analyzers", &SceneObjectLimiter::_analyzers);
  type.Field("LogDestruction", &SceneObjectLimiter::_logDestruction);
}
