#pragma once
// AttachmentAnimation: a thing moves when it is put somewhere, by the tags of that place: a doll sits on a seat.
//
//   "AttachmentAnimation": { "AttachAnimations": "dolls/Attached", "DetachAnimations": "dolls/Detached" }
//
// Places that it had before it started count from then on.
#include "assets/asset.h"
#include "game/scene/attachments/attachment_graph.h"
#include "scene/component.h"

class AnimatorHandler;
class Authoring;
class TagAnimatorAsset;

class AttachmentAnimation : public Component {
  DESCRIBED;

 public:
  void Attached(Ref<IAttachment> attachment, Ref<IAnchor> anchor);
  void Detached(Ref<IAttachment> attachment, Ref<IAnchor> anchor);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStart() override;

 private:
  void Author(Authoring& authoring);
  void Play(const Handle<TagAnimatorAsset>& animations, const Ref<IAnchor>& anchor);

  Ref<AnimatorHandler> _animatorHandler;
  Ref<IAttachment> _attachment;
  Handle<TagAnimatorAsset> _attachAnimations, _detachAnimations;
  bool _hasStarted = false;
};
