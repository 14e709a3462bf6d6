#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/interaction/proximity/proximity_zone.h"
#include "physics/body.h"
#include "physics/collider.h"

namespace {
// Two balls of 1 m, and things that come to them. What is heard: > start, ~ refresh, < end; t for the thing, z the
// zone.
struct ProximityTest : testing::Test {
  GameRun Game;
  std::string Heard;

  ProximityZone& Zone(std::string name, Vec3 position, std::string fields = "") {
    SceneObject& object = PutObject(name, R"({ "components": { "SphereCollider": { "Radius": 1 },
      "IntersectionTrigger": { "LayerMask": ["Default"], "EventMask": ["Entered", "Exited"] },
      "ProximityZone": { "Id": ")" + name + "\"" +
                                              fields + " } } }");
    object.SetPosition(position);
    ProximityZone& zone = *object.GetComponent<ProximityZone>();
    Listen(zone, "z");
    return zone;
  }
  ProximityTrigger& Thing(std::string tag) {
    SceneObject& object = PutObject("Thing", R"({ "position": [9, 0, 0], "components": { "Body": {},
      "BoxCollider": { "Size": [0.1, 0.1, 0.1] }, "SceneObjectTags": { "Tags": [")" +
                                                 tag + R"("] },
      "ProximityTrigger": { "Id": ")" + tag + R"(", "TriggerTags": "." } } })");
    ProximityTrigger& thing = *object.GetComponent<ProximityTrigger>();
    Listen(thing, "t");
    return thing;
  }
  template <class T>
  void Listen(T& who, const char* side) {
    const auto write = [this, side](const char* what) {
      return [this, side, what](Ref<ProximityZone> zone, Ref<ProximityTrigger>) {
        Heard += std::string(side) + what + zone->ID() + " ";
      };
    };
    who.ReactionStarted.Add(&who, write(">"));
    who.ReactionRefreshed.Add(&who, write("~"));
    who.ReactionEnded.Add(&who, write("<"));
  }
  std::string MoveTo(ProximityTrigger& thing, float x) {
    thing.OwnObject().SetPosition({x, 0, 0});
    GameRun::Frames(2);
    return std::exchange(Heard, {});
  }
};
}  // namespace

TEST_F(ProximityTest, ThingsReactInTheZoneThatTheyEnteredLast) {
  Zone("A", {0, 0, 0});
  ProximityZone& b = Zone("B", {1, 0, 0});
  ProximityTrigger& cake = Thing("Cake");
  EXPECT_EQ(MoveTo(cake, -0.5f), "t>A z>A ");
  EXPECT_EQ(MoveTo(cake, 0.5f), "t>B z>B ");
  EXPECT_EQ(cake.CurrentZone()->ID(), "B");
  EXPECT_EQ(MoveTo(cake, -0.5f), "t<B t~A z~A z<B ");
  EXPECT_EQ(cake.CurrentZone()->ID(), "A");

  MoveTo(cake, 0.5f);
  b.OwnObject().SetActive(false);
  EXPECT_EQ(std::exchange(Heard, {}), "t<B t~A z~A z<B ");
  cake.OwnObject().SetActive(false);
  EXPECT_EQ(std::exchange(Heard, {}), "t<A z<A ");
  EXPECT_FALSE(cake.CurrentZone());
}

TEST_F(ProximityTest, ZonesAskForTags) {
  Zone("Oven", {0, 0, 0}, R"(, "Tags": ["Cookable", "Dough"], "TagComparisonMode": "Or")");
  EXPECT_EQ(MoveTo(Thing("Dough"), 0), "t>Oven z>Oven ");
  ProximityTrigger& book = Thing("Book");
  EXPECT_EQ(MoveTo(book, 0), "");
  EXPECT_EQ(MoveTo(book, 9), "");
}
