// What carries a thing, and what only stands beside it.
#include "game/interaction/surfaces/carried.h"

#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/house_layers.h"
#include "physics/collider.h"

TEST(Carried, ByWhatIsBelowItsFootAndNotByItsNeighbours) {
  const struct {
    const char* Case;
    Vec3 Middle, Size;  // of the other
    float Turned;       // degrees
    bool Carries;
  } cases[] = {{"a block below it", {0, 0.4f, 0}, {0.2f, 0.2f, 0.2f}, 0, true},
               {"its edge", {0.18f, 0.4f, 0}, {0.2f, 0.2f, 0.2f}, 0, true},
               {"a block farther down", {0, 0.37f, 0}, {0.2f, 0.2f, 0.2f}, 0, false},
               {"a tall neighbour", {0.2f, 0.4f, 0}, {0.2f, 0.8f, 0.2f}, 0, false},
               {"one that leans on it", {0.19f, 0.4f, 0}, {0.2f, 0.8f, 0.2f}, 0, false},
               {"one of its height", {0.2f, 0.4f, 0}, {0.2f, 0.2f, 0.2f}, 0, false},
               {"one below the corner of its box", {0.2f, 0.4f, 0.2f}, {0.16f, 0.2f, 0.16f}, 45, false}};
  const GameRun game;
  SceneObject& thing = PutObject("Thing", R"({ "components": { "BoxCollider": { "Size": [0.2, 0.2, 0.2] } } })");
  const Vec3 place(0, 0.6f, 0);  // it need not be there
  for (const auto& one : cases) {
    SceneObject& other = PutObject("Other", R"({ "layer": "Touchable", "components": { "BoxCollider": {} } })");
    other.SetPosition(one.Middle);
    other.GetComponent<BoxCollider>()->SetSize(one.Size);
    thing.SetRotation(FromAngles({0, one.Turned, 0}));
    EXPECT_EQ(IsCarried(*thing.GetComponent<Collider>(), place), one.Carries) << one.Case;
    DestroyNow(other);
  }
}
