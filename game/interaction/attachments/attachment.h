#pragma once
// Attachment: the side of a thing that an anchor can hold.
//
//   "Attachment": { "Alignments": { "Hook": "Loop" } }     // its loop meets the hook; else its own place does
//   "wire": [{ "on": "DollhouseDragAndDroppable.TakenAway", "call": "Attachment.Detach" }]
#include "game/core/values/dictionaries.h"
#include "game/scene/attachments/attachment_graph.h"
#include "scene/component.h"

class FixedJoint;

class Attachment : public Component, public IAttachment {
  DESCRIBED;

 public:
  std::string ID() const override { return _id.empty() ? OwnObject().Name() : _id; }
  void SetID(std::string id) { _id = std::move(id); }
  Ref<SceneObject> Root() const override { return _root ? _root : Ref<SceneObject>(OwnObject()); }
  Ref<IAnchor> CurrentAnchor() const override { return _anchor; }
  Vec3 DefaultRotation() const override { return _defaultRotation; }
  Ref<Body> Rigidbody() const;  // authored, else the one beside it

  Ref<SceneObject> GetAlignment(const std::string& anchorID) const override;
  void SetAlignment(const std::string& anchorID, Ref<SceneObject> alignment) override;

  void Detach();  // from the anchor that holds it, if one does

  void OnAttached(IAnchor& anchor) override;
  void OnDetached(IAnchor& anchor) override;
  void OnParentAttached(IAnchor& anchor, IAttachment& attachment) override { ParentAttached(anchor, attachment); }
  void OnParentDetached(IAnchor& anchor, IAttachment& attachment) override { ParentDetached(anchor, attachment); }

 private:
  std::string _id;
  StringSceneObjectDictionary _alignments;
  Ref<Body> _rigidbody;
  Ref<SceneObject> _root;
  Vec3 _defaultRotation;
  Ref<IAnchor> _anchor;
  Ref<FixedJoint> _joint;
};
