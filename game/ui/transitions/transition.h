#pragma once
// Transitions: how something appears, leaves or catches the eye, as an asset that many things share. Whoever uses one
// takes a copy and gives it a subject:
//
//   _show = CopyAsset(*_showTransition);
//   _show->SetSubject(OwnObject());
//   _show->Completed.Add(this, &Tray::OnShown);
//   _show->StartTransition();
//
// It begins with what the subject looks like then. Starting again takes the place of the run before.
#include "animation/tween.h"
#include "assets/asset.h"
#include "object/described.h"

class TransitionAsset : public Asset {
  DESCRIBED;

 public:
  Event<Ref<TransitionAsset>> Completed, Started, Stopped;
  Event<Ref<TransitionAsset>, float> Updated;  // with its progress, where a transition tells it

  float Delay() const { return _delay; }
  void SetDelay(float seconds) { _delay = seconds; }
  float Duration() const { return _duration; }
  void SetDuration(float seconds) { _duration = seconds; }
  Ref<Object> Subject() const { return _subject; }
  void SetSubject(Ref<Object> subject) { _subject = subject; }

  virtual void CompleteTransition() = 0;  // jumps to the end; a running one then tells Completed twice
  virtual void StartTransition() = 0;
  virtual void StopTransition() = 0;  // where it is

 protected:
  void OnCompleted() { Completed(this); }
  void OnStarted() { Started(this); }
  void OnStopped() { Stopped(this); }
  void OnUpdated(float progress) { Updated(this, progress); }
  Ref<SceneObject> SubjectObject() const;  // none if it is no scene object

 private:
  float _delay = 0, _duration = 0;
  Ref<Object> _subject;
};

// To a place on its canvas, or below its parent.
class MoveTransitionAsset : public TransitionAsset {
  DESCRIBED;

 public:
  void CompleteTransition() override;
  void StartTransition() override;
  void StopTransition() override;

 protected:
  void OnDestroyed() override { _tweener.Stop(); }

 private:
  void Show(float progress);
  Ease _easeType = Ease::Default;
  bool _isRelative = false;
  Vec3 _target;
  Tween _tweener;
  Vec3 _initialPosition, _targetPosition;
};

// To another size and back, a number of times; -1: until it is stopped.
class PulseTransitionAsset : public TransitionAsset {
  DESCRIBED;

 public:
  void CompleteTransition() override;
  void StartTransition() override;
  void StopTransition() override;

 protected:
  void OnDestroyed() override { _sequence.Stop(); }

 private:
  void Restore();
  Ease _easeType = Ease::Default;
  Vec3 _target{1};
  int _pulseCount = 1;
  float _pulseInterval = 0;
  Tween _sequence;
  std::optional<Vec3> _initialScale;  // while it runs
};

class ScaleTransitionAsset : public TransitionAsset {
  DESCRIBED;

 public:
  void CompleteTransition() override;
  void StartTransition() override;
  void StopTransition() override;

 protected:
  void OnDestroyed() override { _tweener.Stop(); }

 private:
  Ease _easeType = Ease::Default;
  Vec3 _target{1};
  Tween _tweener;
};
