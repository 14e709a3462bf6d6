#include "game/visuals/animators/animator_overrides.h"

#include "animation/animator.h"
#include "authored/authoring.h"
#include "object/type.h"

TYPE(AnimatorClipOverridesAsset, "Vantor.Animations.Overrides.AnimatorClipOverridesAsset") {
  type.Base<Asset>();
  type.Field("Controller", &AnimatorClipOverridesAsset::Controller);
  type.Field("IsAdditive", &AnimatorClipOverridesAsset::IsAdditive);
}
TYPE(AnimatorClipOverrides, "Vantor.Animations.Overrides.AnimatorClipOverrides") {
  type.Base<Component>();
  type.Field("Animator", &AnimatorClipOverrides::_animator);
  type.Method("PushOverrides", &AnimatorClipOverrides::PushOverrides);
  type.Method("PopOverrides", &AnimatorClipOverrides::PopOverrides);
  type.Method("Clear", &AnimatorClipOverrides::Clear);
  type.Authoring(&AnimatorClipOverrides::Author);
}
TYPE(AnimatorControllerOverrides, "Vantor.Animations.Overrides.AnimatorControllerOverrides") {
  type.Base<Component>();
  type.Field("Animator", &AnimatorControllerOverrides::_animator);
  type.Method("PushOverrides", &AnimatorControllerOverrides::PushOverrides);
  type.Method("PopOverrides", &AnimatorControllerOverrides::PopOverrides);
  type.Method("Clear", &AnimatorControllerOverrides::Clear);
  type.Authoring(&AnimatorControllerOverrides::Author);
}

template <class T>
void AnimatorOverrides<T>::OnWake() {
  if (_animator) _base = _animator->GetController();
}
template <class T>
void AnimatorOverrides<T>::Author(Authoring& authoring) {
  authoring.Default(_animator, GetComponent<Animator>());
}

void AnimatorClipOverrides::Apply() {
  if (!_animator || !_base) return;
  const Handle<OverrideController> own = OverrideController::Make(_base);
  for (const Handle<AnimatorClipOverridesAsset>& asset : Loaded()) {
    if (!asset->Controller) continue;
    std::vector<ClipOverride> clips = asset->Controller->Overrides();
    if (asset->IsAdditive) std::erase_if(clips, [](const ClipOverride& clip) { return !clip.Override; });
    own->Apply(clips);
  }
  _animator->SetController(own);
}

void AnimatorControllerOverrides::Apply() {
  const std::vector<Handle<Controller>> controllers = Loaded();
  if (_animator) _animator->SetController(controllers.empty() ? _base : controllers.back());
}
