/*
 * Records what the limiter needs to know of a thing at the moment it comes. Time and newness are
 * fixed in the constructor, while IsAttached asks for the current anchor on each call. Newness is
 * found through the placeholder's record and remembered as a tag on the thing.
 */
#include "game/scene/destruction/limit_analyzer.h"

#include "data/text.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/scene_object_tags.h"
#include "loop/time.h"

namespace {
// A record names its thing once the room was saved with it. Until then it is new once, however often it is shown.
bool IsNew(const SceneObject& object, SceneObjectTags& tags) {
  const Ref<ObjectProxy> proxy = object.GetAbove<ObjectProxy>();
  // Without a placeholder there is neither record nor memory: such a thing is new each time, and
  // gets no tag.
  if (!proxy) return true;
  // A record that bears the placeholder's own ID has been filled before, so the thing is known.
  if (proxy->GetData()->ID == proxy->ID() || tags.Contains(VIXSceneObjectLimitTags::ProcessedNewItem)) return false;
  tags.Add(VIXSceneObjectLimitTags::ProcessedNewItem);
  return true;
}
}  // namespace

// IsNew may add its tag, so generating data a second time for the same placeholder gives
// TriggerLimiter false.
SceneObjectLimitAnalyzerData::SceneObjectLimitAnalyzerData(SceneObject& object, SceneObjectTags& tags)
    : Thing(object),
      Tags(tags),
      Attachment(object.GetComponent<IAttachment>()),
      Timestamp(Time::Now()),
      TriggerLimiter(IsNew(object, tags)) {}

bool SceneObjectLimitAnalyzerData::IsAttached() const { return Attachment && Attachment->CurrentAnchor(); }

std::string SceneObjectLimitAnalyzerData::ToString() const {
  std::string tags;
  if (Tags)
    for (const std::string& tag : Tags->ToStrings()) tags += (tags.empty() ? "" : "|") + tag;
  // The text names the holder and not the attachment, so a thing with a free attachment also shows
  // as null.
  const Ref<SceneObject> holder = IsAttached() ? Attachment->CurrentAnchor()->Root() : nullptr;
  return "SceneObjectLimitAnalyzerData: SceneObject: " + (Thing ? Thing->Name() : "null") +
         ", SceneObjectTags: " + (Tags ? tags : "null") + ", Timestamp: " + NumberText(Timestamp) +
         ", Attachment: " + (holder ? holder->Name() : "null") +
         ", TriggerLimiter: " + (TriggerLimiter ? "True" : "False");
}
