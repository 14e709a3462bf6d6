// SceneObjectLimiter: keeps a room from filling up with more things than the device can draw. When a new one comes and
// there are too many, its analyzers choose an old one, which goes with all that stands on it. A device that has not
// been measured has the lowest limit.
//
//   "SceneObjectLimiter": {
//     "Limits": { "Low": 250, "Medium": 350, "High": 450 },          // more than the room is furnished with
//     "TagComparison": { "Tags": ["Prop"], "Mode": "Or" },            // which things count
//     "AnalyzerDataGenerator": { "type": "VIXSceneObjectLimitAnalyzerDataGenerator" },
//     "Analyzers": [{ "type": "FloorAnalyzer" }, { "type": "UnattachedAnalyzer" }]      // asked in this order
//   }
#include <algorithm>
#include <memory>

#include "authored/authoring.h"
#include "game/core/services/core_services.h"
#include "game/platform/performance/benchmarking_service.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/destruction/limit_analyzer.h"
#include "game/scene/registry/scene_object_tracking.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/component.h"

class SceneObjectLimiter : public Component {
  DESCRIBED;

 public:
  struct Limits {
    int High = 300, Medium = 200, Low = 100;
  };

 protected:
  void OnWake() override;

 private:
  int Limit() const;  // for this device
  void Author(Authoring& authoring);
  void OnRegistered(Ref<SceneObject> object);
  void OnUnregistered(Ref<SceneObject> object);
  void MakeRoomFor(const ISceneObjectLimitAnalyzerData& newcomer);

  Limits _limits;
  TagComparison _tagComparison{TagComparisonMode::Or};
  std::unique_ptr<ISceneObjectLimitAnalyzerDataGenerator> _analyzerDataGenerator;
  std::vector<std::unique_ptr<ISceneObjectLimitAnalyzer>> _analyzers;
  bool _logDestruction = false;  // a line for each thing that goes, and which analyzer chose it
  ISceneObjectLimitAnalyzer::Candidates _cachedAnalyzerData;
  Ref<IDestructionService> _destructionService;
};

void SceneObjectLimiter::Author(Authoring& authoring) {
  if (!_analyzerDataGenerator) authoring.Mistake("AnalyzerDataGenerator", "there is none");
}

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
  auto newcomer = _analyzerDataGenerator->GenerateSceneObjectLimitAnalyzerData(*object, *tags);
  if (newcomer->TriggerLimiter() && std::ssize(_cachedAnalyzerData) >= Limit()) MakeRoomFor(*newcomer);
  _cachedAnalyzerData.push_back(std::move(newcomer));
}

void SceneObjectLimiter::MakeRoomFor(const ISceneObjectLimitAnalyzerData& newcomer) {
  for (const std::unique_ptr<ISceneObjectLimitAnalyzer>& analyzer : _analyzers) {
    const auto* found = analyzer->AnalyzeDestructionCandidates(newcomer, _cachedAnalyzerData);
    const auto place = std::ranges::find(_cachedAnalyzerData, found, [](const auto& one) { return one.get(); });
    if (place == _cachedAnalyzerData.end()) continue;
    const auto candidate = std::move(*place);
    _cachedAnalyzerData.erase(place);  // now: the next newcomer needs room of its own
    const ISceneObjectLimitAnalyzer& chooser = *analyzer;
    if (_logDestruction)
      Log::Message("Too many things: " + candidate->ToString() + " goes, chosen by " + TypeText(typeid(chooser)), this);
    candidate->PreDestroy();
    return _destructionService->HandleStackDestruction(*candidate->SceneObject());
  }
}

void SceneObjectLimiter::OnUnregistered(Ref<SceneObject> object) {
  std::erase_if(_cachedAnalyzerData, [&](const auto& counted) {
    const Ref<SceneObject> thing = counted->SceneObject();
    return !thing || thing == object;
  });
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
  type.Field("AnalyzerDataGenerator", &SceneObjectLimiter::_analyzerDataGenerator);
  type.Field("Analyzers", &SceneObjectLimiter::_analyzers);
  type.Field("LogDestruction", &SceneObjectLimiter::_logDestruction);
  type.Authoring(&SceneObjectLimiter::Author);
}
