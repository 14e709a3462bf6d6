/*
 * Runs moves, pulses and scalings of a subject as tweens whose end handler is CompleteTransition.
 * Each start stops the former tween, reads where the subject stands, and tells Started last.
 * Finish runs that end handler while Stop does not, and this difference decides which events a
 * caller hears.
 */
#include "game/ui/transitions/transition.h"

#include <algorithm>

#include "canvas/canvas_rect.h"
#include "object/type.h"

TYPE(TransitionAsset, "Vantor.VUI.TransitionAsset") {
  type.Field("Delay", &TransitionAsset::_delay);
  type.Field("Duration", &TransitionAsset::_duration);
}
TYPE(MoveTransitionAsset, "Vantor.VUI.MoveTransitionAsset") {
  type.Base<TransitionAsset>();
  type.Field("EaseType", &MoveTransitionAsset::_easeType);
  type.Field("IsRelative", &MoveTransitionAsset::_isRelative);
  type.Field("Target", &MoveTransitionAsset::_target);
}
TYPE(PulseTransitionAsset, "Vantor.VUI.PulseTransitionAsset") {
  type.Base<TransitionAsset>();
  type.Field("EaseType", &PulseTransitionAsset::_easeType);
  type.Field("Target", &PulseTransitionAsset::_target);
  type.Field("PulseCount", &PulseTransitionAsset::_pulseCount);
  type.Field("PulseInterval", &PulseTransitionAsset::_pulseInterval);
}
TYPE(ScaleTransitionAsset, "Vantor.VUI.ScaleTransitionAsset") {
  type.Base<TransitionAsset>();
  type.Field("EaseType", &ScaleTransitionAsset::_easeType);
  type.Field("Target", &ScaleTransitionAsset::_target);
}

// A component stands for the object that owns it, so either may be given as the subject.
Ref<SceneObject> TransitionAsset::SubjectObject() const {
  const auto component = _subject.As<Component>();
  return component ? Ref<SceneObject>(component->OwnObject()) : _subject.As<SceneObject>();
}

namespace {
// A rectangle's place counts from its anchors.
Vec3 PlaceOf(const SceneObject& object) {
  const auto rect = object.GetComponent<CanvasRect>();
  return rect ? Vec3(rect->AnchoredPosition(), object.LocalPosition().z) : object.LocalPosition();
}
void SetPlace(SceneObject& object, Vec3 place) {
  const auto rect = object.GetComponent<CanvasRect>();
  if (!rect) return object.SetLocalPosition(place);
  rect->SetAnchoredPosition(Vec2(place));
  // Local x and y are read again after the anchored position is set, so that only z changes here.
  object.SetLocalPosition({Vec2(object.LocalPosition()), place.z});
}
}  // namespace

void MoveTransitionAsset::StartTransition() {
  _tweener.Stop();
  const Ref<SceneObject> subject = SubjectObject();
  // Without a subject the move starts from zero, and its tween still runs and completes.
  _initialPosition = subject ? PlaceOf(*subject) : Vec3();
  // From (10, 20) with target (0, 100), a relative move ends at (10, 120) and an absolute one at
  // (0, 100).
  _targetPosition = _isRelative ? _initialPosition + _target : _target;
  _tweener = Tweens::Value(0.0f, 1.0f, Duration(), {this, &MoveTransitionAsset::Show});
  _tweener.With(_easeType).After(Delay()).Then({this, &MoveTransitionAsset::CompleteTransition});
  OnStarted();
}

void MoveTransitionAsset::Show(float progress) {
  // The clamp holds an overshooting ease within the two places.
  if (const Ref<SceneObject> subject = SubjectObject())
    SetPlace(*subject, glm::mix(_initialPosition, _targetPosition, std::clamp(progress, 0.0f, 1.0f)));
}

// Each is also what its own tween calls at its end. That does nothing to a tween that has ended.
void MoveTransitionAsset::CompleteTransition() {
  // The member is emptied first because Finish on a running tween calls this method again; that
  // inner call then finds nothing to finish.
  std::exchange(_tweener, {}).Finish();
  OnCompleted();
}

void MoveTransitionAsset::StopTransition() {
  _tweener.Stop();
  OnStopped();
}

void PulseTransitionAsset::StartTransition() {
  std::exchange(_sequence, {}).Stop();
  // Has to come before the scale is read. Otherwise a pulse restarted on its way from 2 to 3 would
  // take a size in between as the one to return to.
  Restore();
  if (const Ref<SceneObject> subject = SubjectObject()) {
    _initialScale = subject->LocalScale();
    Sequence pulse;
    // One beat lasts two durations and the interval: 0.5 + 0.5 + 0.5 = 1.5 seconds, so two beats
    // take 3.
    pulse.Append(Tweens::Scale(subject, _target, Duration()))
        .Append(Tweens::Scale(subject, *_initialScale, Duration()))
        .Wait(_pulseInterval);
    _sequence = pulse;
    _sequence.With(_easeType)
        .After(Delay())
        .Repeat(_pulseCount)
        .Then({this, &PulseTransitionAsset::CompleteTransition});
  }
  OnStarted();
}

void PulseTransitionAsset::Restore() {
  const Ref<SceneObject> subject = SubjectObject();
  if (subject && _initialScale) subject->SetLocalScale(*_initialScale);
  // Emptied so that a second call, as when Finish leads back into CompleteTransition, leaves the
  // scale alone.
  _initialScale.reset();
}

void PulseTransitionAsset::CompleteTransition() {
  std::exchange(_sequence, {}).Finish();
  Restore();
  OnCompleted();
}

void PulseTransitionAsset::StopTransition() {
  Tween running = std::exchange(_sequence, {});
  // A running pulse with a set count reaches CompleteTransition here, so it tells Completed before
  // Stopped.
  running.Finish();  // one without end does not
  running.Stop();
  Restore();
  OnStopped();
}

void ScaleTransitionAsset::StartTransition() {
  _tweener.Stop();
  // Without a subject Started is told and nothing follows by itself.
  if (const Ref<SceneObject> subject = SubjectObject()) {
    _tweener = Tweens::Scale(subject, _target, Duration());
    _tweener.With(_easeType).After(Delay()).Then({this, &ScaleTransitionAsset::CompleteTransition});
  }
  OnStarted();
}

void ScaleTransitionAsset::CompleteTransition() {
  std::exchange(_tweener, {}).Finish();
  OnCompleted();
}

void ScaleTransitionAsset::StopTransition() {
  _tweener.Stop();
  OnStopped();
}
