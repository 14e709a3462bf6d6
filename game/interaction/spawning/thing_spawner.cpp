#include "game/interaction/spawning/thing_spawner.h"

#include "game/core/scene/scene_objects.h"
#include "input/roles.h"

Routine ThingSpawner::Deliver(ComingThing coming, std::string layerID, PointerPtr finger) {
  co_await coming.Loaded();
  if (const Ref<SceneObject> asleep = coming.Thing()) OnLoaded(*asleep);
  co_await coming.Ready();
  co_await NextFrame();  // all of it has started
  const Ref<SceneObject> thing = coming.Thing();
  if (!thing) co_return;  // the log knows why
  OnShown(*thing, finger);
  if (!coming.Join(layerID)) co_return;
  finger->Dragging ? HandOver(finger, thing) : PutDown(*thing);
}

void ThingSpawner::PutDown(SceneObject& thing) { SimulateEventSystemDragAndDrop(thing); }

void ThingSpawner::HandOver(const PointerPtr& finger, Ref<SceneObject> thing) {
  if (finger->Pressed) Send<IPointerUp>(finger->Pressed, finger);
  if (!thing) return;
  finger->Dragged = thing;
  Send<IPointerDown>(thing, finger);
  if (thing) Send<IBeginDrag>(thing, finger);
  finger->Pressed = finger->Dragged;  // not before: it was not taken by the point where the finger went down
}
