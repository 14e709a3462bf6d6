#include "game/scene/spawning/thing_spawner.h"

#include "game/core/scene/scene_objects.h"
#include "input/roles.h"

void ThingSpawner::OnAssetsLoaded(Ref<ObjectProxy> proxy) {
  proxy->AssetsLoaded.Remove(this, &ThingSpawner::OnAssetsLoaded);
  if (const Ref<SceneObject> thing = proxy->AssetInstance()) OnLoaded(*thing);
}

// Whoever is near the view may wake in the same frame: it is told of its loading inside the call.
Routine ThingSpawner::Deliver(Ref<ObjectProxy> proxy, PointerPtr finger) {
  if (proxy->IsLoaded()) {
    OnAssetsLoaded(proxy);
  } else {
    proxy->AssetsLoaded.Add(this, &ThingSpawner::OnAssetsLoaded);
  }
  proxy->LoadAssets();
  RoutineWait isLoaded = Until([proxy] { return !proxy || proxy->IsLoaded(); });
  co_await isLoaded;
  if (!proxy) co_return;
  const Ref<SceneObject> thing = proxy->AssetInstance();
  if (!thing) {  // the log knows why; what nobody can see must not stay in the room
    proxy->DeleteData();
    proxy->Destroy();
    co_return;
  }
  proxy->SetDirty(true, false);
  proxy->Activate();
  RoutineWait isActive = Until([proxy] { return !proxy || proxy->IsActive(); });
  co_await isActive;
  if (thing) OnShown(*thing, *finger);
  if (!thing) co_return;
  if (!finger->Dragging) {
    SimulateEventSystemDragAndDrop(thing);
    OnPutDown();
    co_return;
  }
  if (finger->Pressed) Send<IPointerUp>(finger->Pressed, finger);
  if (!thing) co_return;
  finger->Dragged = thing;
  Send<IPointerDown>(thing, finger);
  if (thing) Send<IBeginDrag>(thing, finger);
  finger->Pressed = finger->Dragged;  // not before: it was not taken by the point where the finger went down
}
