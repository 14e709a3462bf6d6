// start Workbench        the game begins with this scene, and with nothing else
#include "app/play/player.h"
#include "device/host.h"
#include "game/core/startup/app_initializer.h"

namespace {
const PlayCommand s_start("start", [](Words& words) -> Action {
  // Scripts are read before the game starts.
  Host::Current().Settings.Set("start_scene", words.Next("a scene").Text);
  InitializationSceneLoader::SetEnabled(false);
  return [](Player&) {};
});
}  // namespace
