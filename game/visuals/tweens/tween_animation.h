#pragma once
// BaseTweenAnimation: a short movement that data starts, one at a time:
//
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "Model/Wiggle.Do" }]
//
// It moves a child of the prop, never the prop's root: a room that is saved meanwhile would keep the squashed pose.
// What lies in it or stands on it goes along, by its own model.
#include <optional>
#include <vector>

#include "animation/tween.h"
#include "scene/component.h"

class BaseTweenAnimation : public Component {
  DESCRIBED;

 public:
  void Do();      // nothing while one plays, it is switched off or a tool works; ends what else moves the same object
  void Finish();  // at rest, now
  void Move(Ref<SceneObject> target);  // from now on this, which was not there in the data

 protected:
  virtual Tween DoAnimation(SceneObject& target) = 0;
  virtual void OnCalledAgain(SceneObject& target) {}  // while it plays, or a tool works
  bool IsPlaying() const { return _animation.IsPlaying(); }
  void OnWake() override;
  void OnDestroyed() override { Finish(); }

 private:
  struct Passenger {
    Ref<SceneObject> Model;
    Pose Rest;
  };
  SceneObject& Target() const { return _transform ? *_transform : OwnObject(); }
  bool IsAway() const;  // a tool's model, which works at a cup or on dough and comes back by itself
  bool IsMovedAbove(const SceneObject& carrier) const;
  void TakeAlong();
  void MovePassengers();
  void LetOff();
  void LetOffBelow(const SceneObject& model);
  void LetOff(const SceneObject& model);  // it moves by itself

  Ref<SceneObject> _transform;  // what moves; left out: its own object
  std::optional<Pose> _home;    // of that, as it is authored
  Tween _animation;
  std::vector<Passenger> _passengers;
  Pose _rest;  // of what moves
};
