#include "game/interaction/limits/limit_analyzer_data.h"

#include "data/text.h"
#include "game/core/values/texts.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/limits/holding_character.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/things.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(VIXSceneObjectLimitAnalyzerDataGenerator,
     "Vantor.VIX.SceneObjectLimiter.VIXSceneObjectLimitAnalyzerDataGenerator") {}

namespace {
// A record names its thing once the room was saved with it. Until then it is new once, however often it is shown.
bool IsNew(const SceneObject& object, SceneObjectTags& tags) {
  const Ref<ObjectProxy> proxy = object.GetAbove<ObjectProxy>();
  if (!proxy) return true;
  if (proxy->GetData()->ID == proxy->ID() || tags.Contains(VIXSceneObjectLimitTags::ProcessedNewItem)) return false;
  tags.Add(VIXSceneObjectLimitTags::ProcessedNewItem);
  return true;
}
}  // namespace

std::unique_ptr<ISceneObjectLimitAnalyzerData>
VIXSceneObjectLimitAnalyzerDataGenerator::GenerateSceneObjectLimitAnalyzerData(SceneObject& object,
                                                                               SceneObjectTags& tags) const {
  return std::make_unique<VIXSceneObjectLimitAnalyzerData>(object, tags, IsNew(object, tags));
}

VIXSceneObjectLimitAnalyzerData::VIXSceneObjectLimitAnalyzerData(::SceneObject& object, ::SceneObjectTags& tags,
                                                                 bool triggerLimiter)
    : _sceneObject(object),
      _sceneObjectTags(tags),
      _timestamp(Time::Now()),
      _triggerLimiter(triggerLimiter),
      _dollhouseDragAndDroppable(object.GetComponent<::DollhouseDragAndDroppable>()),
      _attachment(object.GetComponent<IAttachment>()) {}

bool VIXSceneObjectLimitAnalyzerData::IsAttached() const { return _attachment && _attachment->IsAttached(); }

bool VIXSceneObjectLimitAnalyzerData::IsAttachedToSurface() const {
  if (!IsAttached()) return false;
  const IAnchor& anchor = *_attachment->CurrentAnchor();
  return anchor.MaxAttachmentCount() > 1 && anchor.Root() && anchor.Root()->GetComponent<Surface>();
}

bool VIXSceneObjectLimitAnalyzerData::IsAttachedToCharacter() const {
  return IsAttached() && _attachment->Root() && _attachment->Root()->GetAbove<IHoldingCharacter>();
}

bool VIXSceneObjectLimitAnalyzerData::IsDraggingOrDropping() const {
  const Ref<::DollhouseDragAndDroppable>& drag = _dollhouseDragAndDroppable;
  return drag && (drag->IsDragging() || drag->IsDropping());
}

void VIXSceneObjectLimitAnalyzerData::PreDestroy() {
  if (IsAttached()) TakeOffThing(*_attachment);
}

std::string VIXSceneObjectLimitAnalyzerData::ToString() const {
  const std::string tags = _sceneObjectTags ? Joined(_sceneObjectTags->ToStrings(), "|") : "null";
  const Ref<::SceneObject> holder = IsAttached() ? _attachment->CurrentAnchor()->Root() : nullptr;
  return "VIXSceneObjectLimitAnalyzerData: SceneObject: " + (_sceneObject ? _sceneObject->Name() : "null") +
         ", SceneObjectTags: " + tags + ", Timestamp: " + NumberText(_timestamp) +
         ", DollhouseDragAndDroppable: " + (_dollhouseDragAndDroppable ? "present" : "null") +
         ", Attachment: " + (holder ? holder->Name() : "null") +
         ", TriggerLimiter: " + (_triggerLimiter ? "True" : "False");
}
