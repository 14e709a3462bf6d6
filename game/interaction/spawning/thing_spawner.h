#pragma once
// ThingSpawner: what all have in common that let things appear for a finger: a dispenser, a tray.
#include <string>

#include "game/interaction/spawning/coming_thing.h"
#include "input/pointer_event.h"
#include "scene/component.h"

class ThingSpawner : public Component {
 protected:
  // As soon as it is there the finger holds it, if it is still dragging; else the thing falls where it is.
  Routine Deliver(ComingThing coming, std::string layerID, PointerPtr finger);
  static void HandOver(const PointerPtr& finger, Ref<SceneObject> thing);  // the finger drags it from now on

  virtual void OnLoaded(SceneObject& thing) {}                           // before it wakes
  virtual void OnShown(SceneObject& thing, const PointerPtr& finger) {}  // before the finger has it
  virtual void PutDown(SceneObject& thing);                              // no finger has it
};
