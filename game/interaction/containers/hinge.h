#pragma once
// Hinges move a part of a thing between shut and open.
//
//   "RotatingHinge": { "OpenedLocalRotation": [0, -105, 0] }                                        // a door
//   "MovingHinge": { "OpenedLocalPosition": [0, 0.39, 0.37] }                                       // a drawer
//   "wire": [{ "on": "ToggleState:open.Entered", "call": "RotatingHinge.Open" }, ... ]
//
// Shut is how the part stands in the data, unless that says otherwise. What opens before its first frame, because it
// was left open, is open in the next. What has a rebound strikes at both ends and springs back a little, as wood does.
#include "animation/tween.h"
#include "scene/component.h"

class Authoring;

class Hinge : public Component {
  DESCRIBED;

 public:
  Event<Ref<Hinge>> AnimationDone;  // not when it was stopped half way by the opposite
  Event<> Shut;                     // it has struck its frame: the moment of its sound

  void Open() { Animate(true); }
  void Close() { Animate(false); }
  void SetOpened() { Set(true); }  // at once, without AnimationDone
  void SetClosed() { Set(false); }
  bool IsOpen() const { return _isOpen; }                 // or on the way there
  virtual void Place(Pose& part, float share) const = 0;  // within what that hangs on; 0 is shut, 1 is open

 protected:
  virtual Tween MoveTo(float share, float seconds) = 0;
  void OnStart() override { _hasStarted = true; }
  void OnDestroyed() override { _tween.Stop(); }

 private:
  void Animate(bool isOpen);
  void Set(bool isOpen);

  float _animationDuration = 0.3f;
  float _waitsToOpen = 0;  // seconds, for what moves only once another part has opened
  Ease _ease = Ease::OutQuad;
  float _rebound = 0;  // share of its way; with one, its own ease counts
  Tween _tween;
  bool _hasStarted = false, _isOpen = false;
};

class MovingHinge : public Hinge {
  DESCRIBED;

 public:
  void Place(Pose& part, float share) const override;

 protected:
  Tween MoveTo(float share, float seconds) override;

 private:
  void Author(Authoring& authoring);
  Vec3 _closedLocalPosition, _openedLocalPosition;
};

class RotatingHinge : public Hinge {
  DESCRIBED;

 public:
  void Place(Pose& part, float share) const override;

 protected:
  Tween MoveTo(float share, float seconds) override;

 private:
  void Author(Authoring& authoring);
  TurnMode _rotateMode = TurnMode::Shortest;
  Vec3 _closedLocalRotation, _openedLocalRotation;  // angles
};
