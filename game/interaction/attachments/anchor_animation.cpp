// AnchorAnimation: a thing moves when something is put on it or taken off, by the tags of that: a cushion sinks in
// under a doll.
//
//   "AnchorAnimation": { "Anchors": ["Seat/Anchor"], "AttachAnimations": "props/cushions/Sink" }
//
// What it carried before it started counts from then on.
#include "authored/authoring.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "object/type.h"

class AnchorAnimation : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    for (const Ref<Anchor>& anchor : _anchors) {
      if (!anchor) continue;
      anchor->AttachmentAdded.Add(this, &AnchorAnimation::OnAttachmentAdded);
      anchor->AttachmentRemoved.Add(this, &AnchorAnimation::OnAttachmentRemoved);
    }
  }
  void OnDisabled() override {
    for (const Ref<Anchor>& anchor : _anchors) {
      if (!anchor) continue;
      anchor->AttachmentAdded.Remove(this, &AnchorAnimation::OnAttachmentAdded);
      anchor->AttachmentRemoved.Remove(this, &AnchorAnimation::OnAttachmentRemoved);
    }
  }
  void OnStart() override {
    _hasStarted = true;
    for (const Ref<Anchor>& anchor : _anchors)
      if (anchor)
        for (const Ref<IAttachment>& attachment : anchor->Attachments()) OnAttachmentAdded(anchor, attachment);
  }

 private:
  void OnAttachmentAdded(Ref<IAnchor>, Ref<IAttachment> attachment) {
    if (_hasStarted) Play(_attachAnimations, attachment);
  }
  void OnAttachmentRemoved(Ref<IAnchor>, Ref<IAttachment> attachment) { Play(_detachAnimations, attachment); }
  void Play(const Handle<TagAnimatorAsset>& animations, const Ref<IAttachment>& attachment) {
    if (!attachment || !animations || !_animatorHandler) return;
    TagAnimations::ProcessTags(*_animatorHandler, AttachmentsExtensions::GetTags(*attachment), *animations);
  }
  void Author(Authoring& authoring) { authoring.Default(_animatorHandler, GetComponent<AnimatorHandler>()); }

  std::vector<Ref<Anchor>> _anchors;
  Ref<AnimatorHandler> _animatorHandler;
  Handle<TagAnimatorAsset> _attachAnimations, _detachAnimations;
  bool _hasStarted = false;
};

TYPE(AnchorAnimation, "Vantor.Game.AttachmentsAnimations.AnchorAnimation") {
  type.Base<Component>();
  type.Field("Anchors", &AnchorAnimation::_anchors);
  type.Field("AnimatorHandler", &AnchorAnimation::_animatorHandler);
  type.Field("AttachAnimations", &AnchorAnimation::_attachAnimations);
  type.Field("DetachAnimations", &AnchorAnimation::_detachAnimations);
  type.Authoring(&AnchorAnimation::Author);
}
