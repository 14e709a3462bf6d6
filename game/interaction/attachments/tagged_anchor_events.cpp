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

class AnchorListener : public Component {
  DESCRIBED;

 protected:
  virtual void OnAdded(Ref<IAnchor> anchor, Ref<IAttachment> attachment) = 0;
  virtual void OnRemoved(Ref<IAnchor> anchor, Ref<IAttachment> attachment) = 0;
  void OnEnabled() override {
    if (!_anchor) return;
    _anchor->AttachmentAdded.Add(this, &AnchorListener::OnAdded);
    _anchor->AttachmentRemoved.Add(this, &AnchorListener::OnRemoved);
  }
  void OnDisabled() override {
    if (!_anchor) return;
    _anchor->AttachmentAdded.Remove(this, &AnchorListener::OnAdded);
    _anchor->AttachmentRemoved.Remove(this, &AnchorListener::OnRemoved);
  }
  void OnStart() override {
    if (!_triggerEventsOnStart || !_anchor) return;
    for (const Ref<IAttachment>& held : _anchor->Attachments()) OnAdded(_anchor, held);
  }
  void Author(Authoring& authoring) { authoring.Default(_anchor, GetAbove<IAnchor>()); }

 private:
  Ref<IAnchor> _anchor;
  bool _triggerEventsOnStart = false;
};

class TaggedAnchorEvents : public AnchorListener {
  DESCRIBED;

 public:
  Event<Ref<IAnchor>, Ref<IAttachment>> AttachmentAdded, AttachmentRemoved;

  bool Fits(const IAttachment& attachment) const {
    return _tagComparison.AreTagsMatching(AttachmentsExtensions::GetTags(attachment));
  }

 protected:
  void OnAdded(Ref<IAnchor> anchor, Ref<IAttachment> attachment) override {
    if (Fits(*attachment)) AttachmentAdded(anchor, attachment);
  }
  void OnRemoved(Ref<IAnchor> anchor, Ref<IAttachment> attachment) override {
    if (Fits(*attachment)) AttachmentRemoved(anchor, attachment);
  }

 private:
  TagComparison _tagComparison;
};

class TaggedAnchorListEvents : public AnchorListener {
  DESCRIBED;

 protected:
  void OnAdded(Ref<IAnchor> anchor, Ref<IAttachment> attachment) override {
    TellFirst(&TaggedAnchorEvents::AttachmentAdded, anchor, attachment);
  }
  void OnRemoved(Ref<IAnchor> anchor, Ref<IAttachment> attachment) override {
    TellFirst(&TaggedAnchorEvents::AttachmentRemoved, anchor, attachment);
  }

 private:
  using Told = Event<Ref<IAnchor>, Ref<IAttachment>>;
  // Whether anybody listens to the first one or not: thus a thing can be silent here.
  void TellFirst(Told TaggedAnchorEvents::*event, const Ref<IAnchor>& anchor, const Ref<IAttachment>& attachment) {
    const auto fits = [&](const Ref<TaggedAnchorEvents>& one) { return one && one->Fits(*attachment); };
    const auto first = std::ranges::find_if(_taggedEvents, fits);
    if (first != _taggedEvents.end()) ((**first).*event)(anchor, attachment);
  }
  void Author(Authoring& authoring) {
    for (const Ref<TaggedAnchorEvents>& one : _taggedEvents)
      if (one && one->IsEnabled())
        authoring.Mistake("TaggedEvents", "one of them is switched on: it would answer twice");
  }

  std::vector<Ref<TaggedAnchorEvents>> _taggedEvents;
};

TYPE(AnchorListener, "Vantor.VIX.Attachments.AnchorListener") {
  type.Base<Component>();
  type.Field("Anchor", &AnchorListener::_anchor);
  type.Field("TriggerEventsOnStart", &AnchorListener::_triggerEventsOnStart);
  type.Authoring(&AnchorListener::Author);
}
TYPE(TaggedAnchorEvents, "Vantor.VIX.Attachments.TaggedAnchorEvents") {
  type.Base<AnchorListener>();
  type.Field("TagComparison", &TaggedAnchorEvents::_tagComparison);
  type.Event("AttachmentAdded", &TaggedAnchorEvents::AttachmentAdded);
  type.Event("AttachmentRemoved", &TaggedAnchorEvents::AttachmentRemoved);
}
TYPE(TaggedAnchorListEvents, "Vantor.VIX.Attachments.TaggedAnchorListEvents") {
  type.Base<AnchorListener>();
  type.Field("TaggedEvents", &TaggedAnchorListEvents::_taggedEvents);
  type.Authoring(&TaggedAnchorListEvents::Author);
}
