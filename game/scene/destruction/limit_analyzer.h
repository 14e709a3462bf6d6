#pragma once
// What a SceneObjectLimiter leaves to others: what there is to know of each thing that counts, and which one goes when
// a room has too many (interaction/limits).
#include <memory>
#include <string>
#include <vector>

#include "object/object.h"

class SceneObject;
class SceneObjectTags;

// One thing that counts.
class ISceneObjectLimitAnalyzerData {
 public:
  virtual ~ISceneObjectLimitAnalyzerData() = default;
  virtual Ref<::SceneObject> SceneObject() const = 0;
  virtual Ref<::SceneObjectTags> SceneObjectTags() const = 0;
  virtual float Timestamp() const = 0;       // in game time: when it came
  virtual bool TriggerLimiter() const = 0;   // it is new to the room, not back from a save or from being put away
  virtual void PreDestroy() = 0;             // it was chosen, and goes now
  virtual std::string ToString() const = 0;  // for the log
};

class ISceneObjectLimitAnalyzerDataGenerator {
 public:
  virtual ~ISceneObjectLimitAnalyzerDataGenerator() = default;
  // Of a thing that has just come.
  virtual std::unique_ptr<ISceneObjectLimitAnalyzerData> GenerateSceneObjectLimitAnalyzerData(
      SceneObject& object, SceneObjectTags& tags) const = 0;
};

class ISceneObjectLimitAnalyzer {
 public:
  using Candidates = std::vector<std::unique_ptr<ISceneObjectLimitAnalyzerData>>;  // oldest first
  virtual ~ISceneObjectLimitAnalyzer() = default;
  // In favour of a new one; null if none may go.
  virtual const ISceneObjectLimitAnalyzerData* AnalyzeDestructionCandidates(
      const ISceneObjectLimitAnalyzerData& newcomer, const Candidates& candidates) const = 0;
};
