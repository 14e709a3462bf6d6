/*
 * Walks the graph of things that hold one another by taking two steps in turn: from an attachment
 * to the anchors of its thing, and from an anchor to the attachments on it. The way up begins at
 * GetAnchors, the way down at GetSelfAttachment and that attachment's current anchor. Both look
 * for a CompositeObject first and take the cached components from it, so a thing counts as one
 * however many objects it is made of. Nothing is remembered between calls, and of all these
 * functions only ToggleAttachmentRoots alters the scene.
 */
#include "game/interaction/attachments/attachments_extensions.h"

#include <algorithm>

#include "game/interaction/attachments/anchor.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/things.h"
#include "physics/body.h"

namespace {
// GetTags for an attachment returns a reference, so its empty answer has to outlive the call.
const std::vector<Tag> s_noTags;

// Goes depth first: each attachment is followed by all that stands on it before its older
// neighbour comes. It keeps no list of what it has visited, so it relies on a stack without loops.
void AddChildren(const IAttachment& attachment, bool recursive, std::vector<Ref<IAttachment>>& found) {
  for (const Ref<IAnchor>& anchor : AttachmentsExtensions::GetAnchors(attachment)) {
    // One local list gives both ends of the backward walk, and stays put while the recursion asks
    // other anchors.
    const std::vector<Ref<IAttachment>> held = anchor->Attachments();
    for (auto newest = held.rbegin(); newest != held.rend(); ++newest) {
      if (!*newest) continue;
      found.push_back(*newest);
      if (recursive) AddChildren(**newest, true, found);
    }
  }
}
}  // namespace

namespace AttachmentsExtensions {
Ref<IAttachment> GetSelfAttachment(const IAnchor& anchor) {
  const Ref<CompositeObject> thing = GetCompositeObject(anchor);
  return thing ? thing->GetCachedComponent<IAttachment>() : Ref<IAttachment>();
}

// What hangs on its own thing, as a lid on its pot, is held by nothing else.
Ref<IAnchor> GetParent(const IAnchor& anchor) {
  const Ref<IAttachment> own = GetSelfAttachment(anchor);
  const Ref<IAnchor> holder = own ? own->CurrentAnchor() : Ref<IAnchor>();
  // A holder without a CompositeObject, such as a plain hook, gives an empty reference here. That
  // still differs from this anchor's thing, which must have one for its own attachment to be
  // found.
  return holder && GetCompositeObject(*holder) != GetCompositeObject(anchor) ? holder : Ref<IAnchor>();
}

std::vector<Ref<IAttachment>> GetChildren(const IAttachment& attachment, bool recursive) {
  std::vector<Ref<IAttachment>> found;
  AddChildren(attachment, recursive, found);
  return found;
}

std::vector<Ref<IAttachment>> GetEndNodes(const IAttachment& attachment) {
  const std::vector<Ref<IAttachment>> above = GetChildren(attachment, false);
  // With nothing on it, a thing is its own top, so the answer is never empty. The cast is needed
  // because a Ref holds a non-const object.
  if (above.empty()) return {Ref<IAttachment>(const_cast<IAttachment&>(attachment))};
  std::vector<Ref<IAttachment>> ends;
  for (const Ref<IAttachment>& one : above)
    for (const Ref<IAttachment>& end : GetEndNodes(*one)) ends.push_back(end);
  return ends;
}

std::vector<Ref<IAnchor>> GetAnchors(const IAttachment& attachment) {
  const Ref<CompositeObject> thing = GetCompositeObject(attachment);
  if (thing) return thing->GetCachedComponents<IAnchor>();
  // Without a CompositeObject there is no list of parts, so one anchor at most is found.
  const Ref<SceneObject> root = attachment.Root();
  const Ref<IAnchor> anchor = root ? root->GetBelow<IAnchor>() : Ref<IAnchor>();
  return anchor ? std::vector{anchor} : std::vector<Ref<IAnchor>>();
}

std::vector<Ref<IAnchor>> GetAllChildren(const IAttachment& attachment) {
  std::vector<Ref<IAnchor>> anchors = GetAnchors(attachment);
  // The list is result and queue at once: anchors found are appended and visited later, level by
  // level. The index and the copied Ref stay valid when push_back moves the storage.
  for (size_t i = 0; i < anchors.size(); ++i)
    for (const Ref<IAttachment>& held : Ref<IAnchor>(anchors[i])->Attachments())
      for (const Ref<IAnchor>& above : GetAnchors(*held)) anchors.push_back(above);
  return anchors;
}

Ref<IAttachment> GetChildAttachment(const SceneObject& object) {
  if (const Ref<IAttachment> own = object.GetComponent<IAttachment>()) return own;
  for (int i = 0; i < object.ChildCount(); ++i)
    if (const Ref<IAttachment> attachment = object.Child(i).GetComponent<IAttachment>()) return attachment;
  return {};
}

Ref<CompositeObject> GetCompositeObject(const IAttachment& attachment) {
  const Ref<SceneObject> root = attachment.Root();
  return root ? root->GetComponent<CompositeObject>() : Ref<CompositeObject>();
}

Ref<CompositeObject> GetCompositeObject(const IAnchor& anchor) {
  const Ref<SceneObject> thing = ThingOf(anchor);
  return thing ? thing->GetComponent<CompositeObject>() : Ref<CompositeObject>();
}

const std::vector<Tag>& GetTags(const IAttachment& attachment) {
  const Ref<SceneObject> root = attachment.Root();
  const auto tags = root ? root->GetComponent<SceneObjectTags>() : nullptr;
  return tags ? tags->Tags() : s_noTags;
}

std::vector<Tag> GetTags(const IAnchor& anchor, bool includesIDTags) {
  Ref<SceneObjectTags> tags = anchor.Root() ? anchor.Root()->GetComponent<SceneObjectTags>() : nullptr;
  // The body is asked only if the root has no SceneObjectTags at all; an empty set on the root
  // still counts.
  if (!tags && anchor.Rigidbody()) tags = anchor.Rigidbody()->GetComponent<SceneObjectTags>();
  std::vector<Tag> all = tags ? tags->Tags() : s_noTags;
  const auto* own = dynamic_cast<const Anchor*>(&anchor);
  if (own && (includesIDTags || own->ShowsIDTags())) all.insert(all.end(), own->IDTags().begin(), own->IDTags().end());
  return all;
}

bool IsPlaceOfKind(const IAnchor& anchor, const Tag& kind) {
  // Asks for the ID tags as well, since an anchor may not be showing them at the moment.
  const std::vector<Tag> tags = GetTags(anchor, true);
  return std::ranges::find(tags, kind) != tags.end();
}

void ToggleAttachmentRoots(IAnchor& anchor, bool isActive) {
  for (const Ref<IAttachment>& attachment : anchor.Attachments())
    if (attachment->Root()) attachment->Root()->SetActive(isActive);
}
}  // namespace AttachmentsExtensions
