#include "game/interaction/attachments/attachment_animation.h"

#include "authored/authoring.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "object/type.h"

TYPE(AttachmentAnimation, "Vantor.Game.AttachmentsAnimations.AttachmentAnimation") {
  type.Base<Component>();
  type.Field("AnimatorHandler", &AttachmentAnimation::_animatorHandler);
  type.Field("Attachment", &AttachmentAnimation::_attachment);
  type.Field("AttachAnimations", &AttachmentAnimation::_attachAnimations);
  type.Field("DetachAnimations", &AttachmentAnimation::_detachAnimations);
  type.Authoring(&AttachmentAnimation::Author);
}

void AttachmentAnimation::Author(Authoring& authoring) {
  authoring.Default(_animatorHandler, GetComponent<AnimatorHandler>());
  authoring.Default(_attachment, GetComponent<IAttachment>());
}

void AttachmentAnimation::OnEnabled() {
  if (!_attachment) return;
  _attachment->Attached.Add(this, &AttachmentAnimation::Attached);
  _attachment->Detached.Add(this, &AttachmentAnimation::Detached);
}

void AttachmentAnimation::OnDisabled() {
  if (!_attachment) return;
  _attachment->Attached.Remove(this, &AttachmentAnimation::Attached);
  _attachment->Detached.Remove(this, &AttachmentAnimation::Detached);
}

void AttachmentAnimation::OnStart() {
  _hasStarted = true;
  if (_attachment && _attachment->CurrentAnchor()) Attached(_attachment, _attachment->CurrentAnchor());
}

void AttachmentAnimation::Attached(Ref<IAttachment> attachment, Ref<IAnchor> anchor) {
  if (attachment && _hasStarted) Play(_attachAnimations, anchor);
}

void AttachmentAnimation::Detached(Ref<IAttachment> attachment, Ref<IAnchor> anchor) {
  if (attachment) Play(_detachAnimations, anchor);
}

void AttachmentAnimation::Play(const Handle<TagAnimatorAsset>& animations, const Ref<IAnchor>& anchor) {
  if (!anchor || !animations || !_animatorHandler) return;
  TagAnimations::ProcessTags(*_animatorHandler, AttachmentsExtensions::GetTags(*anchor, true), *animations);
}
