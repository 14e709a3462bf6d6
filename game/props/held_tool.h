#pragma once
// HeldTool: a tool that takes another pose while a finger holds it: a knife stands up, a piping bag turns its tip down.
#include "animation/tween.h"
#include "game/touch/pointer_trigger.h"
#include "scene/component.h"

class Authoring;

class HeldTool : public Component {
  DESCRIBED;

 protected:
  struct Pose {
    Vec3 Position, Angles;
  };
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

  void Author(Authoring& authoring);
  void Take(const Pose& pose);  // stops a stroke, too
  const Pose& Current() const { return _isHeld ? _held : _resting; }
  void Begin(Tween stroke);  // it is finished also when the tool is let go

  Ref<SceneObject> _pivot;  // what moves

 private:
  void OnDragStarted(Ref<PointerTrigger>, const PointerPtr&);
  void OnDragEnded(Ref<PointerTrigger>, const PointerPtr&);

  Ref<PointerTrigger> _pointerTrigger;
  Vec3 _dragOffset, _dragRotation;
  Pose _resting, _held;
  bool _isHeld = false;
  Tween _stroke;
};
