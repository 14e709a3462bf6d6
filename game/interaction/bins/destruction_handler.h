#pragma once
// DestructionHandler: one thing in a bin, or growing back beside it.
#include "animation/tween.h"
#include "input/pointer_event.h"

class IDestructionZone;
class PointerTrigger;

class DestructionHandler : public Object {
 public:
  DestructionHandler(SceneObject& object, IDestructionZone& zone, float scaleDuration);
  ~DestructionHandler() override { _scaleTween.Stop(); }

  Event<Ref<SceneObject>> HandlerElapsed;  // it has its size again

  void ZoneEntered() { ScaleTo(0, _scaleDuration); }
  void ZoneExited();
  void ZoneReentered();
  void DroppedInZone();

 private:
  bool Shrinks() const;
  Tween& ScaleTo(float size, float seconds);
  void OnReleased();

  Ref<SceneObject> _sceneObject;
  Ref<IDestructionZone> _zone;
  Ref<PointerTrigger> _pointerTrigger;
  float _scaleDuration;
  Tween _scaleTween;
};
