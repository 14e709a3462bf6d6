#pragma once
// VIXSceneObjectLimitAnalyzerData: what the limit analyzers know of a thing.
#include "game/scene/destruction/limit_analyzer.h"
#include "game/scene/tags/tag.h"

class DollhouseDragAndDroppable;
class IAttachment;

TAG_SET(VIXSceneObjectLimitTags, ProcessedNewItem);  // it has taken its place already

class VIXSceneObjectLimitAnalyzerData : public ISceneObjectLimitAnalyzerData {
 public:
  VIXSceneObjectLimitAnalyzerData(::SceneObject& object, ::SceneObjectTags& tags, bool triggerLimiter);

  Ref<::SceneObject> SceneObject() const override { return _sceneObject; }
  Ref<::SceneObjectTags> SceneObjectTags() const override { return _sceneObjectTags; }
  float Timestamp() const override { return _timestamp; }
  bool TriggerLimiter() const override { return _triggerLimiter; }
  void PreDestroy() override;
  std::string ToString() const override;
  Ref<::DollhouseDragAndDroppable> DollhouseDragAndDroppable() const { return _dollhouseDragAndDroppable; }
  Ref<IAttachment> Attachment() const { return _attachment; }

  bool IsAttached() const;
  bool IsAttachedToSurface() const;    // not to a hook or into a slot
  bool IsAttachedToCharacter() const;  // a doll has it in its paws
  bool IsDraggingOrDropping() const;

 private:
  Ref<::SceneObject> _sceneObject;
  Ref<::SceneObjectTags> _sceneObjectTags;
  float _timestamp;
  bool _triggerLimiter;
  Ref<::DollhouseDragAndDroppable> _dollhouseDragAndDroppable;
  Ref<IAttachment> _attachment;
};

class VIXSceneObjectLimitAnalyzerDataGenerator : public ISceneObjectLimitAnalyzerDataGenerator {
 public:
  std::unique_ptr<ISceneObjectLimitAnalyzerData> GenerateSceneObjectLimitAnalyzerData(
      SceneObject& object, SceneObjectTags& tags) const override;
};
