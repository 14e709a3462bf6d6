#pragma once
// ThingSpawner: what all have in common that let new things appear for a finger: a dispenser, a tray.
#include "game/scene/proxies/object_proxy.h"
#include "input/pointer_event.h"

class ThingSpawner : public Component {
 protected:
  // Loads and shows what has been put into the room. Then the finger holds it, if it is still dragging; else the thing
  // falls where it is.
  Routine Deliver(Ref<ObjectProxy> proxy, PointerPtr finger);

  virtual void OnLoaded(SceneObject& thing) {}                             // before it wakes
  virtual void OnShown(SceneObject& thing, const PointerEvent& finger) {}  // before the finger has it
  virtual void OnPutDown() {}                                              // no finger has it

 private:
  void OnAssetsLoaded(Ref<ObjectProxy> proxy);
};
