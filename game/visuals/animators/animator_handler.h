#pragma once
// AnimatorHandler: sets parameters on all animators of a thing at once: a doll's body, its rig, a hat that moves.
//
//   _animators->SetTrigger("Eat");
//   if (_animators->GetInt("IdleBreakType") < 2) ...       // reading asks the first one
//
// Data that lists none gets all animators of the object and of everything below it. One that is gone drops out.
#include <vector>

#include "object/maths.h"
#include "scene/component.h"

class Animator;
class Authoring;

class AnimatorHandler : public Component {
  DESCRIBED;

 public:
  void AddAnimator(Animator& animator);
  bool Contains(const Animator& animator) const;

  void SetBool(NameHash name, bool value);
  void SetFloat(NameHash name, float value);
  void SetInt(NameHash name, int value);
  void SetTrigger(NameHash name);
  void ResetTrigger(NameHash name);

  bool GetBool(NameHash name) const;
  float GetFloat(NameHash name) const;
  int GetInt(NameHash name) const;

 private:
  void Author(Authoring& authoring);
  template <class F>
  void ForEach(NameHash name, F set);
  Ref<Animator> First(NameHash name) const;

  std::vector<Ref<Animator>> _animators;
};
