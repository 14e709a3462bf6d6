#pragma once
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
#include <memory>

#include "game/scene/destruction/limit_analyzer.h"
#include "game/scene/tags/tag_comparison.h"
#include "scene/component.h"

class Authoring;
class IDestructionService;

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
