// TaggedAnchorEvents: tells a place what kind of thing it holds. A cauldron hisses when ice comes in:
//
//   "TaggedAnchorEvents": { "TagComparison": { "Tags": ["Ice"], "Mode": "Or" } }
//   "wire": [{ "on": "TaggedAnchorEvents.AttachmentAdded", "call": "Steam/ParticleSystem.Play" }]
#include "authored/authoring.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/type.h"
#include "scene/component.h"

class TaggedAnchorEvents : public Component {
  DESCRIBED;

 public:
  Event<Ref<IAnchor>, Ref<IAttachment>> AttachmentAdded, AttachmentRemoved;

 protected:
  void OnEnabled() override {
    if (!_anchor) return;
    _anchor->AttachmentAdded.Add(this, &TaggedAnchorEvents::OnAdded);
    _anchor->AttachmentRemoved.Add(this, &TaggedAnchorEvents::OnRemoved);
  }
  void OnDisabled() override {
    if (!_anchor) return;
    _anchor->AttachmentAdded.Remove(this, &TaggedAnchorEvents::OnAdded);
    _anchor->AttachmentRemoved.Remove(this, &TaggedAnchorEvents::OnRemoved);
  }
  void OnStart() override {
    if (!_triggerEventsOnStart || !_anchor) return;
    for (const Ref<IAttachment>& held : _anchor->Attachments()) OnAdded(_anchor, held);
  }

 private:
  bool Fits(const IAttachment& attachment) const {
    return _tagComparison.AreTagsMatching(AttachmentsExtensions::GetTags(attachment));
  }
  void OnAdded(Ref<IAnchor> anchor, Ref<IAttachment> attachment) {
    if (Fits(*attachment)) AttachmentAdded(anchor, attachment);
  }
  void OnRemoved(Ref<IAnchor> anchor, Ref<IAttachment> attachment) {
    if (Fits(*attachment)) AttachmentRemoved(anchor, attachment);
  }
  void Author(Authoring& authoring) { authoring.Default(_anchor, GetAbove<IAnchor>()); }

  Ref<IAnchor> _anchor;
  TagComparison _tagComparison;
  bool _triggerEventsOnStart = false;
};

TYPE(TaggedAnchorEvents, "Vantor.VIX.Attachments.TaggedAnchorEvents") {
  type.Base<Component>();
  type.Field("Anchor", &TaggedAnchorEvents::_anchor);
  type.Field("TagComparison", &TaggedAnchorEvents::_tagComparison);
  type.Field("TriggerEventsOnStart", &TaggedAnchorEvents::_triggerEventsOnStart);
  type.Event("AttachmentAdded", &TaggedAnchorEvents::AttachmentAdded);
  type.Event("AttachmentRemoved", &TaggedAnchorEvents::AttachmentRemoved);
  type.Authoring(&TaggedAnchorEvents::Author);
}
