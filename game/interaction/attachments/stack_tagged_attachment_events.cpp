// StackTaggedAttachmentEvents: tells a thing that it has come onto a stack with something of a kind in it, at any
// depth, and when it leaves. A cup steams on a tray on the stove, but not with a cork mat between:
//
//   "StackTaggedAttachmentEvents": { "StackTagComparison": { "Tags": ["Hot"], "Mode": "Or" },
//                                    "SeparatorComparison": { "Tags": ["Cork"], "Mode": "Or" },
//                                    "UseStackSeparator": true }
//
// Whatever is stacked on that thing hears it, too, once for each of its own anchors.
#include "authored/authoring.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/type.h"

// Both handlers end in Tell, which looks in two directions: first down from the anchor, to see
// whether the stack counts, then up from this thing's own anchors, to pass the event on.
class StackTaggedAttachmentEvents : public Component {
  DESCRIBED;

 public:
  Event<> PlacedOnStack, RemovedFromStack;

 protected:
  void OnEnabled() override {
    if (!_attachment) return;
    _attachment->Attached.Add(this, &StackTaggedAttachmentEvents::OnAttached);
    _attachment->Detached.Add(this, &StackTaggedAttachmentEvents::OnDetached);
  }
  void OnDisabled() override {
    if (!_attachment) return;
    _attachment->Attached.Remove(this, &StackTaggedAttachmentEvents::OnAttached);
    _attachment->Detached.Remove(this, &StackTaggedAttachmentEvents::OnDetached);
  }
  void OnStart() override {
    // What already has a place at the start is treated as if it had just come there, so the whole
    // stack is searched and told in the same way.
    if (_attachment && _attachment->CurrentAnchor()) OnAttached(_attachment, _attachment->CurrentAnchor());
  }

 private:
  using Told = Event<> StackTaggedAttachmentEvents::*;

  void OnAttached(Ref<IAttachment>, Ref<IAnchor> anchor) { Tell(&StackTaggedAttachmentEvents::PlacedOnStack, anchor); }
  // The anchor comes with the event and is the one just left; the way down from it is still there
  // to be searched.
  void OnDetached(Ref<IAttachment>, Ref<IAnchor> anchor) {
    Tell(&StackTaggedAttachmentEvents::RemovedFromStack, anchor);
  }

  bool Separates(const std::vector<Tag>& tags) const {
    return _useStackSeparator && _separatorComparison.AreTagsMatching(tags);
  }
  // Goes down anchor by anchor until one decides; reaching the bottom means no. A separator is
  // looked for first, so an anchor that matches both comparisons separates.
  bool IsStack(Ref<IAnchor> anchor) const {
    for (bool isFirst = true; anchor; anchor = AttachmentsExtensions::GetParent(*anchor), isFirst = false) {
      // Only the anchor that the thing is on is asked for all its ID tags; those further down give
      // just the ones they show.
      const std::vector<Tag> tags = AttachmentsExtensions::GetTags(*anchor, isFirst);
      if (Separates(tags)) return false;
      if (_stackTagComparison.AreTagsMatching(tags)) return true;
    }
    return false;
  }
  // The event is passed as a pointer to a member, so that coming and leaving take the same path.
  void Tell(Told event, const Ref<IAnchor>& anchor) {
    if (!IsStack(anchor)) return;
    (this->*event)();
    std::vector<Ref<IAnchor>> above = AttachmentsExtensions::GetAnchors(*_attachment);
    // The list grows during the loop, as in GetAllChildren, hence the index here and the copied
    // Ref below.
    for (size_t i = 0; i < above.size(); ++i) {
      const Ref<IAnchor> next = above[i];
      // Cuts off the branch: neither what this anchor holds nor anything above that is added.
      if (!next || Separates(AttachmentsExtensions::GetTags(*next))) continue;
      for (const Ref<IAttachment>& held : next->Attachments())
        for (const Ref<IAnchor>& own : AttachmentsExtensions::GetAnchors(*held)) above.push_back(own);
      const Ref<CompositeObject> thing = AttachmentsExtensions::GetCompositeObject(*next);
      const auto listener = thing ? thing->GetCachedComponent<StackTaggedAttachmentEvents>() : nullptr;
      // Things are found by way of their anchors, so a listener can be called several times for
      // one move. Whatever is wired to the events has to bear repetition, as SetActive does.
      if (listener) ((*listener).*event)();
    }
  }
  void Author(Authoring& authoring) { authoring.Default(_attachment, GetAbove<IAttachment>()); }

  Ref<IAttachment> _attachment;
  TagComparison _stackTagComparison, _separatorComparison;
  // While this is off, SeparatorComparison has no effect, whatever tags it names.
  bool _useStackSeparator = false;
};

TYPE(StackTaggedAttachmentEvents, "Vantor.VIX.Attachments.StackTaggedAttachmentEvents") {
  type.Base<Component>();
  type.Field("Attachment", &StackTaggedAttachmentEvents::_attachment);
  type.Field("StackTagComparison", &StackTaggedAttachmentEvents::_stackTagComparison);
  type.Field("UseStackSeparator", &StackTaggedAttachmentEvents::_useStackSeparator);
  type.Field("SeparatorComparison", &StackTaggedAttachmentEvents::_separatorComparison);
  // Wires name an event by this string, so changing it breaks the data that uses it.
  type.Event("PlacedOnStack", &StackTaggedAttachmentEvents::PlacedOnStack);
  type.Event("RemovedFromStack", &StackTaggedAttachmentEvents::RemovedFromStack);
  type.Authoring(&StackTaggedAttachmentEvents::Author);
}
