/*
 * Passes each parameter that is set to a whole list of animators, and answers reads from the first
 * one still there. The setters go through ForEach, which clears out references to animators that
 * are gone before it calls the rest. The getters go through First, which is const and so merely
 * steps over them. Both share _animators, which data or Author fills and AddAnimator extends.
 */
#include "game/visuals/animators/animator_handler.h"

#include <algorithm>

#include "animation/animator.h"
#include "authored/authoring.h"
#include "object/type.h"

TYPE(AnimatorHandler, "Vantor.Game.Animations.AnimatorHandler") {
  type.Base<Component>();
  type.Field("Animators", &AnimatorHandler::_animators);
  type.Method("SetBool", &AnimatorHandler::SetBool);
  type.Method("SetFloat", &AnimatorHandler::SetFloat);
  type.Method("SetInt", &AnimatorHandler::SetInt);
  type.Method("SetTrigger", &AnimatorHandler::SetTrigger);
  type.Method("ResetTrigger", &AnimatorHandler::ResetTrigger);
  type.Authoring(&AnimatorHandler::Author);
}

// Animators on inactive objects are collected too, as the list is not gathered again when an
// object is switched on.
void AnimatorHandler::Author(Authoring& authoring) {
  authoring.Default(_animators, GetAllBelow<Animator>(Inactive::Include));
}

// Does not look for the animator first: one added twice is called twice by each setter. Contains
// can tell beforehand.
void AnimatorHandler::AddAnimator(Animator& animator) { _animators.push_back(animator); }

bool AnimatorHandler::Contains(const Animator& animator) const {
  return std::ranges::find(_animators, Ref<const Animator>(animator)) != _animators.end();
}

// Clearing the list before the loop is what makes it right to dereference each entry without a
// test. The loop walks the member itself, so set must not add or remove animators of this handler.
template <class F>
void AnimatorHandler::ForEach(NameHash name, F set) {
  // A default NameHash stands for no parameter, and the call ends before any animator is touched.
  if (name == NameHash()) return;
  std::erase_if(_animators, [](const Ref<Animator>& animator) { return !animator; });
  for (const Ref<Animator>& animator : _animators) set(*animator);
}

// For a list of one that is gone, then A, then B, this gives A. A default name or a list with none
// left gives an empty reference, which the getters turn into false or 0.
Ref<Animator> AnimatorHandler::First(NameHash name) const {
  if (name == NameHash()) return {};
  const auto first = std::ranges::find_if(_animators, [](const Ref<Animator>& animator) { return bool(animator); });
  return first == _animators.end() ? Ref<Animator>() : *first;
}

void AnimatorHandler::SetBool(NameHash name, bool value) {
  ForEach(name, [&](Animator& animator) { animator.SetBool(name, value); });
}
void AnimatorHandler::SetFloat(NameHash name, float value) {
  ForEach(name, [&](Animator& animator) { animator.SetFloat(name, value); });
}
void AnimatorHandler::SetInt(NameHash name, int value) {
  ForEach(name, [&](Animator& animator) { animator.SetInt(name, value); });
}
void AnimatorHandler::SetTrigger(NameHash name) {
  ForEach(name, [&](Animator& animator) { animator.SetTrigger(name); });
}
void AnimatorHandler::ResetTrigger(NameHash name) {
  ForEach(name, [&](Animator& animator) { animator.ResetTrigger(name); });
}

bool AnimatorHandler::GetBool(NameHash name) const {
  const Ref<Animator> first = First(name);
  return first && first->GetBool(name);
}
float AnimatorHandler::GetFloat(NameHash name) const {
  const Ref<Animator> first = First(name);
  return first ? first->GetFloat(name) : 0;
}
int AnimatorHandler::GetInt(NameHash name) const {
  const Ref<Animator> first = First(name);
  return first ? first->GetInt(name) : 0;
}
