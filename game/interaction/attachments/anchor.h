#pragma once
// Anchor: a place on a thing that takes others: a hook, a slot, a seat, a table top. Its handler says what fits, and
// how it sits there.
//
//   "Anchor": { "ID": "Hook",
//               "AttachingHandler": { "type": "AnchoringHandler", "AnchorTags": ["Towel"], "TagMode": "Or" } }
//
// It holds one thing unless MaxAttachmentCount says more, and none without a handler. What already hangs below its root
// when it wakes is attached to it.
#include <memory>
#include <vector>

#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/tags/tag_comparison.h"
#include "scene/component.h"

class Anchor : public Component, public IAnchor {
  DESCRIBED;

 public:
  Anchor() = default;

  // This anchor, what had to leave, and what took its place.
  Event<Ref<IAnchor>, Ref<IAttachment>, Ref<IAttachment>> AttachmentReplaced;

  std::string ID() const override { return _id.empty() ? OwnObject().Name() : _id; }
  void SetID(std::string id) { _id = std::move(id); }
  // What kind of place it is, such as "Seat". Whoever hears that something was attached or detached finds them among
  // the tags of the anchor's object too.
  const std::vector<Tag>& IDTags() const { return _idTags; }
  bool ShowsIDTags() const { return _showsIDTags; }

  bool IsEnabled() const override { return _isTaking; }
  void SetEnabled(bool isEnabled) override { _isTaking = isEnabled; }
  Ref<SceneObject> Root() const override { return _root ? _root : Ref<SceneObject>(OwnObject()); }
  void SetRoot(Ref<SceneObject> root) override { _root = root; }
  Ref<Body> Rigidbody() const override { return _rigidbody; }
  IAttachingHandler* AttachingHandler() const { return _attachingHandler.get(); }  // null: it takes nothing

  int MaxAttachmentCount() const override { return _maxAttachmentCount; }
  void SetMaxAttachmentCount(int count) { _maxAttachmentCount = count; }
  std::vector<Ref<IAttachment>> Attachments() const override;
  Ref<IAttachment> OldestAttachment() const { return Living().empty() ? Ref<IAttachment>() : Living()[0]; }
  bool IsAttached(const IAttachment& attachment) const override;
  bool AttachmentsAtCapacity() const;
  std::optional<AttachmentPlace> IsAttachable(IAttachment& attachment) const override;
  // Asks the handler, but not whether there is room: callers ask IsAttachable before.
  void AddAttachment(IAttachment& attachment) override;
  void RemoveAttachment(IAttachment& attachment) override;
  void RemoveAttachments(bool destroy) override;

  Ref<IAttachment> PreviewAttachment() const override { return _previewAttachment; }
  void SetPreviewAttachment(Ref<IAttachment> attachment) override { _previewAttachment = attachment; }

  void OnChildAdded(IAnchor& anchor, IAttachment& attachment) override;
  void OnChildRemoved(IAnchor& anchor, IAttachment& attachment) override;

 protected:
  void OnWake() override { FindAttachments(); }
  void OnDestroyed() override;
  explicit Anchor(bool canReplace) : _canReplace(canReplace) {}  // a full one lets its oldest go

 private:
  using Held = std::vector<Ref<IAttachment>>;
  void FindAttachments() const;  // once, before the first question
  const Held& Living() const;
  bool CanReplaceOldest() const;
  void LetGo(IAttachment& attachment);
  void TellParents(void (IAnchor::*tell)(IAnchor&, IAttachment&), IAttachment& attachment);
  static void DestroyStack(IAttachment& attachment);

  // Told after those that code listens to.
  Event<Ref<IAnchor>, Ref<IAttachment>> _childAdded, _childRemoved;

  std::string _id;
  std::vector<Tag> _idTags;
  bool _canReplace = false, _destroyReplacedAttachment = true;
  TagComparison _replacementTagsComparison;
  int32_t _maxAttachmentCount = 1;
  Ref<Body> _rigidbody;
  Ref<SceneObject> _root;
  std::unique_ptr<IAttachingHandler> _attachingHandler;
  bool _isTaking = true, _showsIDTags = false;
  Ref<IAttachment> _previewAttachment;
  mutable Held _attachments;
  mutable bool _hasFoundAttachments = false;
};
