#include "game/interaction/attachments/attachment.h"

#include "game/interaction/attachments/attachments_extensions.h"
#include "object/type.h"
#include "physics/body.h"

TYPE(Attachment, "Vantor.Game.Attachments.Attachment") {
  type.Base<Component>();
  type.Field("ID", &Attachment::_id);
  type.Field("Alignments", &Attachment::_alignments);
  type.Field("Rigidbody", &Attachment::_rigidbody);
  type.Field("Root", &Attachment::_root);
  type.Field("DefaultRotation", &Attachment::_defaultRotation);
  type.Event("Attached", &Attachment::Attached);
  type.Event("Detached", &Attachment::Detached);
  type.Event("ParentAttached", &Attachment::ParentAttached);
  type.Event("ParentDetached", &Attachment::ParentDetached);
  type.Method("Detach", &Attachment::Detach);
}

Ref<Body> Attachment::Rigidbody() const { return _rigidbody ? _rigidbody : GetComponent<Body>(); }

Ref<SceneObject> Attachment::GetAlignment(const std::string& anchorID) const {
  const Ref<SceneObject>* found = _alignments.Find(anchorID);
  return found ? *found : Ref<SceneObject>();
}

void Attachment::SetAlignment(const std::string& anchorID, Ref<SceneObject> alignment) {
  _alignments.Set(anchorID, alignment);
}

void Attachment::Detach() {
  if (const Ref<IAnchor> anchor = _anchor) anchor->RemoveAttachment(*this);
}

void Attachment::OnAttached(IAnchor& anchor) {
  _anchor = anchor;
  if (const Ref<Body> own = Rigidbody(), other = anchor.Rigidbody(); own && other) {
    _joint = own->OwnObject().AddComponent<FixedJoint>();
    _joint->Connected = other;
  }
  Attached(this, anchor);
  for (const Ref<IAttachment>& above : AttachmentsExtensions::GetChildren(*this, true))
    if (above) above->OnParentAttached(anchor, *this);
}

void Attachment::OnDetached(IAnchor& anchor) {
  _anchor = {};
  if (_joint) DestroyLater(_joint);
  _joint = {};
  Detached(this, anchor);
  for (const Ref<IAttachment>& above : AttachmentsExtensions::GetChildren(*this, true))
    if (above) above->OnParentDetached(anchor, *this);
}
