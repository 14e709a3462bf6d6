#pragma once
// How things hold one another: a cup on a shelf, a topping on a cake, a mug in a paw. An anchor is a place that takes
// attachments; an attachment is the side of a thing that can be held. What lies on a thing's own anchors, at any depth,
// is stacked on it.
//
//   if (anchor->IsAttachable(*cup)) anchor->AddAttachment(*cup);
//   for (const Ref<IAttachment>& attachment : anchor->Attachments()) attachment->Root()->SetActive(false);
//
// A thing finds its anchors and its own attachment among the parts of its CompositeObject.
#include <optional>
#include <string>
#include <vector>

#include "object/event.h"
#include "scene/scene_object.h"

class Body;
class IAnchor;
class IAttachment;

struct AttachmentPlace {  // in the world
  Vec3 Position;
  Quat Rotation;
};

// How one kind of anchor takes things: it decides whether, and moves them. Chosen in data, owned by its anchor.
class IAttachingHandler {
 public:
  virtual ~IAttachingHandler() = default;
  virtual void Initialize(IAnchor&) {}                                                 // before the first attachment
  virtual std::optional<AttachmentPlace> CanAttach(IAnchor&, IAttachment&) const = 0;  // where it would sit; none: no
  virtual void Attach(IAnchor&, IAttachment&) = 0;
  virtual void Detach(IAnchor&, IAttachment&) = 0;
};

class IAnchor {
 public:
  virtual ~IAnchor() = default;
  Event<Ref<IAnchor>, Ref<IAttachment>> AttachmentAdded, AttachmentRemoved;
  Event<Ref<IAnchor>, Ref<IAttachment>> ChildAdded, ChildRemoved;  // on an anchor of something that is stacked here

  virtual std::string ID() const = 0;
  virtual bool IsEnabled() const = 0;  // else nothing is attachable
  virtual void SetEnabled(bool isEnabled) = 0;
  virtual Ref<SceneObject> Root() const = 0;  // stands for the anchor's place; attachments become its children
  virtual void SetRoot(Ref<SceneObject> root) = 0;
  virtual Ref<Body> Rigidbody() const = 0;  // that attachments are joined to

  virtual int MaxAttachmentCount() const = 0;
  virtual std::vector<Ref<IAttachment>> Attachments() const = 0;  // oldest first
  virtual bool IsAttached(const IAttachment& attachment) const = 0;
  virtual std::optional<AttachmentPlace> IsAttachable(IAttachment& attachment) const = 0;  // where; none: no
  virtual void AddAttachment(IAttachment& attachment) = 0;
  virtual void RemoveAttachment(IAttachment& attachment) = 0;
  virtual void RemoveAttachments(bool destroy) = 0;

  virtual Ref<IAttachment> PreviewAttachment() const = 0;  // held above it, and shown in its place
  virtual void SetPreviewAttachment(Ref<IAttachment> attachment) = 0;

  virtual void OnChildAdded(IAnchor& anchor, IAttachment& attachment) = 0;
  virtual void OnChildRemoved(IAnchor& anchor, IAttachment& attachment) = 0;
};

class IAttachment {
 public:
  virtual ~IAttachment() = default;
  Event<Ref<IAttachment>, Ref<IAnchor>> Attached, Detached;
  Event<Ref<IAnchor>, Ref<IAttachment>> ParentAttached, ParentDetached;  // something that it is stacked on

  virtual std::string ID() const = 0;
  virtual Ref<SceneObject> Root() const = 0;       // what moves when it is attached
  virtual Ref<IAnchor> CurrentAnchor() const = 0;  // empty: it is free
  bool IsAttached() const { return bool(CurrentAnchor()); }
  virtual Vec3 DefaultRotation() const = 0;  // angles that it takes again when it is detached

  // The point of the thing that meets an anchor of that name; empty if it has none of its own for it.
  virtual Ref<SceneObject> GetAlignment(const std::string& anchorID) const = 0;
  virtual void SetAlignment(const std::string& anchorID, Ref<SceneObject> alignment) = 0;

  virtual void OnAttached(IAnchor& anchor) = 0;
  virtual void OnDetached(IAnchor& anchor) = 0;
  virtual void OnParentAttached(IAnchor& anchor, IAttachment& attachment) = 0;
  virtual void OnParentDetached(IAnchor& anchor, IAttachment& attachment) = 0;
};

// Beside a collider that a finger meets: which anchors that means.
class IAnchoringContainer {
 public:
  struct Found {
    Ref<IAnchor> Anchor;
    AttachmentPlace Place;
  };
  virtual ~IAnchoringContainer() = default;
  // The nearest one that is free for it and takes it; none: there is none.
  virtual std::optional<Found> GetNearestAttachableAnchor(Vec3 position, IAttachment& attachment) const = 0;
};
