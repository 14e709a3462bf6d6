#pragma once
// What can be asked of things that hold one another, in either direction. Nothing here changes anything.
#include <vector>

#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/tags/tag.h"

class CompositeObject;

namespace AttachmentsExtensions {
// From an anchor down to what carries it.
Ref<IAttachment> GetSelfAttachment(const IAnchor& anchor);  // of the thing that the anchor belongs to
Ref<IAnchor> GetParent(const IAnchor& anchor);              // that holds this thing; none: it stands free

// Up: what is stacked on it, the newest first; with all above it behind each one.
std::vector<Ref<IAttachment>> GetChildren(const IAttachment& attachment, bool recursive);
std::vector<Ref<IAttachment>> GetEndNodes(const IAttachment& attachment);  // the tops of the stack
std::vector<Ref<IAnchor>> GetAnchors(const IAttachment& attachment);       // its own
std::vector<Ref<IAnchor>> GetAllChildren(const IAttachment& attachment);   // its own, then those of all above it

Ref<IAttachment> GetChildAttachment(const SceneObject& object);  // its own, or that of a direct child
Ref<CompositeObject> GetCompositeObject(const IAttachment& attachment);
Ref<CompositeObject> GetCompositeObject(const IAnchor& anchor);

const std::vector<Tag>& GetTags(const IAttachment& attachment);
std::vector<Tag> GetTags(const IAnchor& anchor, bool includesIDTags = false);
bool IsPlaceOfKind(const IAnchor& anchor, const Tag& kind);  // such as a seat
void ToggleAttachmentRoots(IAnchor& anchor, bool isActive);  // shows and hides what it holds
}  // namespace AttachmentsExtensions
