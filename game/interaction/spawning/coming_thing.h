#pragma once
// ComingThing: a thing that comes into the room, and belongs to it from then on.
//
//   ComingThing cake(placeholder, {{}, plate.Position(), plate.Rotation()});
//   co_await cake.Ready();
//   if (cake.Join("Props")) UseUpThing(dough);     // in one frame, so no save has both of them, or neither
//
// Until it joins, nobody saves it and no finger takes it. Dropped before, it is gone: whoever gives up, or is switched
// off because the room closes, leaves nothing behind. So what it takes the place of must stay until then.
//
// All waits end, at the latest after LongestWait. What has not come by then never does, which the log tells.
#include <memory>
#include <string_view>

#include "assets/asset_ref.h"
#include "game/scene/spawning/spawn_settings.h"
#include "loop/routine.h"

class ObjectProxy;
class ProxySpawnOperation;

class ComingThing {
 public:
  static constexpr float LongestWait = 10;  // seconds

  // A new one, from the template of its placeholder. Below a thing it belongs to that, and is saved with it. One of a
  // template that is no placeholder is there at once, and never saved.
  ComingThing(const AssetRef<void>& placeholder, const SpawnSettings& place);
  // One whose placeholder has come with something else.
  explicit ComingThing(ObjectProxy& placeholder);
  // One that the room may know already: a doll. It keeps its record and its place in the layer, whatever happens here.
  // Null: nothing comes.
  explicit ComingThing(std::unique_ptr<ProxySpawnOperation> spawning);
  ComingThing(ComingThing&&) noexcept = default;
  ComingThing& operator=(ComingThing&&) noexcept = default;

  // Each includes those before it. Things that come at the same time load at the same time, whichever is awaited first.
  RoutineWait Made() const;    // its placeholder
  RoutineWait Loaded() const;  // it sleeps: the moment to tell it what it must know when it wakes
  RoutineWait Ready() const;   // it is awake, and can be seen

  Ref<SceneObject> Root() const;   // the placeholder's object
  Ref<SceneObject> Thing() const;  // what is seen; empty before it is loaded, and if nothing has come

  // It is touched, saved and listed there, unless it stands on another thing. False: nothing has come.
  bool Join(std::string_view layerID);

 private:
  class Arrival;
  RoutineWait WaitFor(bool (Arrival::*test)()) const;
  std::shared_ptr<Arrival> _arrival;
};
