// TaggedAnchorEvents: tells a place what kind of thing it holds. A cauldron hisses when ice comes in:
//
//   "TaggedAnchorEvents": { "TagComparison": { "Tags": ["Ice"], "Mode": "Or" } }
//   "wire": [{ "on": "TaggedAnchorEvents.AttachmentAdded", "call": "Steam/ParticleSystem.Play" }]
//
// TaggedAnchorListEvents: has several such answers, and gives only the first that fits. A cushion squeaks under a doll,
// and sighs under everything else:
//
//   "TaggedAnchorEvents:doll": { "enabled": false, "TagComparison": { "Tags": ["Character"], "Mode": "Or" } }
//   "TaggedAnchorEvents:others": { "enabled": false }
//   "TaggedAnchorListEvents": { "TaggedEvents": ["TaggedAnchorEvents:doll", "TaggedAnchorEvents:others"] }
#include <algorithm>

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
  friend class TaggedAnchorListEvents;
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

class TaggedAnchorListEvents : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (!_anchor) return;
    _anchor->AttachmentAdded.Add(this, &TaggedAnchorListEvents::OnAdded);
    _anchor->AttachmentRemoved.Add(this, &TaggedAnchorListEvents::OnRemoved);
  }
  void OnDisabled() override {
    if (!_anchor) return;
    _anchor->AttachmentAdded.Remove(this, &TaggedAnchorListEvents::OnAdded);
    _anchor->AttachmentRemoved.Remove(this, &TaggedAnchorListEvents::OnRemoved);
  }
  void OnStart() override {
    if (!_triggerEventsOnStart || !_anchor) return;
    for (const Ref<IAttachment>& held : _anchor->Attachments()) OnAdded(_anchor, held);
  }

 private:
  using Told = Event<Ref<IAnchor>, Ref<IAttachment>>;
  // Whether anybody listens to the first one or not: thus a thing can be silent here.
  void TellFirst(Told TaggedAnchorEvents::*event, const Ref<IAnchor>& anchor, const Ref<IAttachment>& attachment) {
    const auto fits = [&](const Ref<TaggedAnchorEvents>& one) { return one && one->Fits(*attachment); };
    const auto first = std::ranges::find_if(_taggedEvents, fits);
    if (first != _taggedEvents.end()) ((**first).*event)(anchor, attachment);
  }
  void OnAdded(Ref<IAnchor> anchor, Ref<IAttachment> attachment) {
    TellFirst(&TaggedAnchorEvents::AttachmentAdded, anchor, attachment);
  }
  void OnRemoved(Ref<IAnchor> anchor, Ref<IAttachment> attachment) {
    TellFirst(&TaggedAnchorEvents::AttachmentRemoved, anchor, attachment);
  }
  void Author(Authoring& authoring) {
    authoring.Default(_anchor, GetAbove<IAnchor>());
    for (const Ref<TaggedAnchorEvents>& one : _taggedEvents)
      if (one && one->IsEnabled())
        authoring.Mistake("TaggedEvents", "one of them is switched on: it would answer twice");
  }

  Ref<IAnchor> _anchor;
  std::vector<Ref<TaggedAnchorEvents>> _taggedEvents;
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
TYPE(TaggedAnchorListEvents, "Vantor.VIX.Attachments.TaggedAnchorListEvents") {
  type.Base<Component>();
  type.Field("Anchor", &TaggedAnchorListEvents::_anchor);
  type.Field("TaggedEvents", &TaggedAnchorListEvents::_taggedEvents);
  type.Field("TriggerEventsOnStart", &TaggedAnchorListEvents::_triggerEventsOnStart);
  type.Authoring(&TaggedAnchorListEvents::Author);
}
