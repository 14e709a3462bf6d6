// AnimatedSurfaceHandler: for a surface that an animator folds out at its start: what lies on it is let go meanwhile,
// and stands in its place afterwards. The animator is authored switched off.
#include "animation/animator.h"
#include "authored/authoring.h"
#include "game/interaction/attachments/anchor.h"
#include "object/type.h"

class AnimatedSurfaceHandler : public Component {
  DESCRIBED;

 protected:
  void OnStart() override {
    const std::vector<Ref<IAttachment>> held = _anchor->Attachments();
    for (const Ref<IAttachment>& attachment : held) _anchor->RemoveAttachment(*attachment);
    _animator->SetEnabled(true);
    _animator->Advance(1);
    for (const Ref<IAttachment>& attachment : held)
      if (attachment) _anchor->AddAttachment(*attachment);
  }

 private:
  void Author(Authoring& authoring) {
    if (_animator && _animator->IsEnabled())
      authoring.Mistake("Animator", "AnimatedSurface must be disabled by default to handle attachments properly.");
  }

  Ref<Anchor> _anchor;
  Ref<Animator> _animator;
};

TYPE(AnimatedSurfaceHandler, "Vantor.VIX.Surfaces.AnimatedSurfaceHandler") {
  type.Base<Component>();
  type.Field("Anchor", &AnimatedSurfaceHandler::_anchor);
  type.Field("Animator", &AnimatedSurfaceHandler::_animator);
  type.Authoring(&AnimatedSurfaceHandler::Author);
}
