// TaggedAttachmentEvents: tells a thing what kind of place holds it. A towel unfolds on its hook, and nowhere else:
//
//   "TaggedAttachmentEvents": { "TagComparison": { "Tags": ["Hook"], "Mode": "Or" } }
//   "wire": [{ "on": "TaggedAttachmentEvents.Attached", "call": "Hanging/SceneObject.SetActive", "with": true }]
#include "authored/authoring.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/anchor_tags.h"  // declared for data
#include "game/scene/tags/scene_object_tags.h"
#include "object/type.h"

// Stands between an attachment and its listeners: it passes Attached and Detached on with the same
// arguments, but only for places whose tags fit.
class TaggedAttachmentEvents : public Component {
  DESCRIBED;

 public:
  Event<Ref<IAttachment>, Ref<IAnchor>> Attached, Detached;

 protected:
  void OnEnabled() override {
    if (!_attachment) return;
    _attachment->Attached.Add(this, &TaggedAttachmentEvents::OnAttached);
    _attachment->Detached.Add(this, &TaggedAttachmentEvents::OnDetached);
  }
  void OnDisabled() override {
    if (!_attachment) return;
    _attachment->Attached.Remove(this, &TaggedAttachmentEvents::OnAttached);
    _attachment->Detached.Remove(this, &TaggedAttachmentEvents::OnDetached);
  }
  void OnStart() override {
    // A thing that has its place from the start is announced here, as though it had just been
    // attached.
    const Ref<IAnchor> anchor = _attachment ? _attachment->CurrentAnchor() : nullptr;
    if (anchor) OnAttached(_attachment, anchor);
  }

 private:
  bool Fits(const IAnchor& anchor) const {
    // Looks upwards from the anchor's root, so a place can take its tags from an object above it.
    // AttachmentsExtensions::GetTags asks the root itself and then the body.
    const auto tags = anchor.Root() ? anchor.Root()->GetAbove<SceneObjectTags>() : nullptr;
    // A copy, because the ID tags are added to it and must not end up in the object's own tags.
    std::vector<Tag> all = tags ? tags->Tags() : std::vector<Tag>();
    // ID tags count here whether or not the anchor is showing them.
    if (const auto* own = dynamic_cast<const Anchor*>(&anchor))
      all.insert(all.end(), own->IDTags().begin(), own->IDTags().end());
    return _tagComparison.AreTagsMatching(all);
  }
  void OnAttached(Ref<IAttachment> attachment, Ref<IAnchor> anchor) {
    if (anchor && Fits(*anchor)) Attached(attachment, anchor);
  }
  void OnDetached(Ref<IAttachment> attachment, Ref<IAnchor> anchor) {
    // Judged by the place that was left, with the tags it has at that moment.
    if (anchor && Fits(*anchor)) Detached(attachment, anchor);
  }
  void Author(Authoring& authoring) { authoring.Default(_attachment, GetAbove<IAttachment>()); }

  Ref<IAttachment> _attachment;
  TagComparison _tagComparison;
};

TYPE(TaggedAttachmentEvents, "Vantor.VIX.Attachments.TaggedAttachmentEvents") {
  type.Base<Component>();
  type.Field("Attachment", &TaggedAttachmentEvents::_attachment);
  type.Field("TagComparison", &TaggedAttachmentEvents::_tagComparison);
  // These names are what a wire's "on" refers to, after the name of the component.
  type.Event("Attached", &TaggedAttachmentEvents::Attached);
  type.Event("Detached", &TaggedAttachmentEvents::Detached);
  type.Authoring(&TaggedAttachmentEvents::Author);
}
