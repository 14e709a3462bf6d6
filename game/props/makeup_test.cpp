// Brushes have a colour each, and the pots that hand them out puff in it.
#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/interaction/spawning/clone_spawner.h"
#include "render/particles/particles.h"

TEST(Makeup, APotPuffsInTheColourOfWhatItHandsOut) {
  const GameRun game;
  const char* particles = R"("children": { "Powder": { "components": { "ParticleSystem": {} } } })";
  SceneObject& pot = PutObject("Pot", R"({ "components": {
      "SpawnableProvider": {}, "CloneSpawner": {}, "MakeupSpawnerBehaviour": { "ParticlesVFX": ["Powder"] } }, )" +
                                          std::string(particles) + R"(,
      "wire": [{ "on": "CloneSpawner.ObjectSpawned", "call": "MakeupSpawnerBehaviour.ObjectSpawned" }] })");
  SceneObject& brush = PutObject("Brush", R"({ "components": { "MakeupBehaviour": {
      "ParticlesVFX": ["Powder"], "MainVFXColor": { "Mode": "TwoColors", "A": "#FF0000", "B": "#00FF00" } } }, )" +
                                              std::string(particles) + " }");
  const auto colorOf = [](const SceneObject& thing) { return thing.GetBelow<ParticleSystem>()->StartColor; };
  EXPECT_EQ(colorOf(brush).A, (Color{1, 0, 0, 1}));
  EXPECT_NE(colorOf(pot), colorOf(brush));
  pot.GetComponent<CloneSpawner>()->ObjectSpawned(Ref<SceneObject>(brush));
  EXPECT_EQ(colorOf(pot), colorOf(brush));
}
