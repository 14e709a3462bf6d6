// The first line that is no comment:
//   start Workbench        the game begins with this scene, and with nothing else
//   begin KitSample        the game starts as ever, but into this screen
#include "app/play/player.h"
#include "device/host.h"
#include "game/core/startup/app_initializer.h"

namespace {
// Scripts are read before the game starts.
const PlayCommand s_begin("begin", [](Words& words) -> Action {
  Host::Current().Settings.Set("start_scene", words.Next("a scene").Text);
  return [](Player&) {};
});
const PlayCommand s_start("start", [](Words& words) -> Action {
  Host::Current().Settings.Set("start_scene", words.Next("a scene").Text);
  InitializationSceneLoader::SetEnabled(false);
  return [](Player&) {};
});
}  // namespace
