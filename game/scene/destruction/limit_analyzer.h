#pragma once
// ISceneObjectLimitAnalyzer: chooses the thing that goes when a room has too many.
#include <vector>

#include "game/scene/tags/tag.h"

class IAttachment;
class SceneObject;
class SceneObjectTags;

TAG_SET(VIXSceneObjectLimitTags, ProcessedNewItem);  // it has taken its place already

// One thing that counts.
struct SceneObjectLimitAnalyzerData {
  SceneObjectLimitAnalyzerData(SceneObject& object, SceneObjectTags& tags);  // that has just come

  Ref<SceneObject> Thing;
  Ref<SceneObjectTags> Tags;
  Ref<IAttachment> Attachment;
  float Timestamp;      // in game time: when it came
  bool TriggerLimiter;  // it is new to the room, not back from a save or from being put away

  bool IsAttached() const;
  std::string ToString() const;  // for the log
};

class ISceneObjectLimitAnalyzer {
 public:
  virtual ~ISceneObjectLimitAnalyzer() = default;
  // In favour of a new one; null if none may go. Candidates come oldest first.
  virtual const SceneObjectLimitAnalyzerData* AnalyzeDestructionCandidates(
      const SceneObjectLimitAnalyzerData& newcomer,
      const std::vector<SceneObjectLimitAnalyzerData>& candidates) const = 0;
};
