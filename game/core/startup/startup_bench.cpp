/*
 * Measures a whole start, from waking to the first action, in frames and in time. An action that
 * notes its call marks the end.
 */
#include "game/core/game_run_fixture.h"
#include "game/core/startup/app_initializer.h"
#include "game/workbench/rehearsal_initializer.h"
#include "object/log.h"
#include "object/type.h"
#include "tools/bench/bench.h"

namespace {
struct Arrival : ScriptableAction {
  bool HasCome = false;
  void Invoke() override { HasCome = true; }
};

// The place is untyped, so T must be exactly the field's type; that is why the list of actions is
// spelled out below.
template <class T>
void SetField(AppInitializer& start, const char* name, const T& value) {
  Types::Of(start).FindField(name)->Edit(&start, [&](void* place) { *static_cast<T*>(place) = value; });
}

int FramesOfAStart() {
  std::vector<Handle<ModuleInitializer<>>> modules(32);
  for (Handle<ModuleInitializer<>>& module : modules) module = MakeAsset<RehearsalInitializer>();
  const Handle<Arrival> arrival = MakeAsset<Arrival>();
  SceneObject& object = SceneObject::Create("Start");
  // Inactive until the fields are filled, because OnWake copies the module list.
  object.SetActive(false);
  AppInitializer& start = object.AddComponent<AppInitializer>();
  SetField(start, "ModuleInitializers", modules);
  SetField(start, "PostInitializationActions", std::vector<Handle<ScriptableAction>>{arrival});
  object.SetActive(true);
  int frames = 0;
  // The limit ends the loop even if the action is not reached.
  for (; !arrival->HasCome && frames < 100; ++frames) GameRun::Frames(1);
  DestroyNow(object);
  return frames;
}
}  // namespace

BENCH("a start with 32 empty modules") {
  const GameRun game;
  const Log::Printing printing = std::exchange(Log::Print, Log::Printing::Errors);  // there is no game to start
  // 32 frames begin one module each; the 33rd finds the queue empty, starts the game and runs the
  // action.
  bench.Amount(33, "frames", FramesOfAStart());
  bench.Microseconds(1000, &FramesOfAStart);
  Log::Print = printing;
}
