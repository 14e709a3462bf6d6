/*
 * Asks the ray, box, sphere and point queries about small scenes and compares the answers with
 * values worked out by hand. The tests move, resize or switch things and, but for one call of
 * Physics::Step, ask again at once, so the queries have to notice changes by themselves. Names
 * joins what was found into one string, so that a single comparison checks both the members and
 * their order.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "authored/node_text.h"
#include "authored/object_builder.h"
#include "object/log.h"
#include "physics/collider_2d.h"
#include "physics/physics_fixture.h"
#include "scene/object_tree.h"

namespace {
const Ray FromAbove{{0, 100, 0}, {0, -1, 0}};

// Turns a mistake made while building into a failed test, and finds no assets.
class StrictBuilder : public ObjectBuilder {
  void Mistake(const Node&, std::string text) override { ADD_FAILURE() << text; }
  Object* FindAsset(const Node&, const ReferenceKind&) override { return nullptr; }
  std::string AssetKey(const Node&, const AssetReferenceKind&) override { return {}; }
};

struct QueryTest : testing::Test, PhysicsFixture {
  template <class T>
  static std::string Names(std::span<Ref<T>> found) {
    std::string names;
    for (const Ref<T>& one : found) names += one->OwnObject().Name() + " ";
    return names;
  }
  static std::string Names(std::span<RayHit> found) {
    std::string names;
    for (const RayHit& hit : found) names += NameOf(hit) + " ";
    return names;
  }
};
}  // namespace

// Put takes places in the world: the mug stands at y 3, not at 0 + 1 + 2 + 3 = 6.
TEST_F(QueryTest, EverythingIsWhereItWasPutInTheSameLine) {
  SceneObject& room = Put("room", {});
  SceneObject& shelf = Put("shelf", {0, 1, 0}, room);
  SceneObject& tray = Put("tray", {0, 2, 0}, shelf);
  BoxCollider& mug = Put("mug", {0, 3, 0}, tray).AddComponent<BoxCollider>();
  std::array<Ref<Collider>, 4> found;
  const auto isAt = [&](Vec3 place) {
    return mug.WorldBounds().Center == place && Physics::Raycast({place + Vec3(0, 0, -5), {0, 0, 1}}).Hit &&
           Physics::OverlapSphere({place, 0}, found).size() == 1;
  };
  EXPECT_TRUE(isAt({0, 3, 0}));
  // The way back to 5 would show a placing left over from 10.
  for (float x : {5.0f, 10.0f, 5.0f}) {
    room.SetPosition({x, 0, 0});
    EXPECT_TRUE(isAt({x, 3, 0}));
  }
  EXPECT_FALSE(Physics::Raycast({{0, 3, -5}, {0, 0, 1}}));
  mug.SetCenter({0, 10, 0});
  EXPECT_TRUE(isAt({5, 13, 0}));
  // A box without size still counts as a point, and what comes within TouchDistance of it touches
  // it.
  mug.SetSize({0, 0, 0});
  EXPECT_TRUE(isAt({5, 13, 0}));
  shelf.SetActive(false);
  EXPECT_FALSE(Physics::Raycast({{5, 13, -5}, {0, 0, 1}}));
}

TEST_F(QueryTest, LayersTriggersAndSwitchesChoose) {
  BoxCollider& top = PutBox("top", {0, 9, 0});
  BoxCollider& middle = PutBox("middle", {0, 6, 0});
  PutBox("floor", {0, 0, 0}, {9, 1, 9}).OwnObject().SetLayer(3);
  const auto below = [](QueryFilter filter = {}) { return NameOf(Physics::Raycast(FromAbove, filter)); };
  EXPECT_EQ(below(), "top");
  EXPECT_EQ(below({LayerMask::Of(3)}), "floor");
  const std::function<bool(const Collider&)> isOther = [&](const Collider& met) { return &met != &top; };
  EXPECT_EQ(below({.Only = &isOther}), "middle");
  top.OwnObject().SetLayer(2);  // while a finger carries it
  // The default filter passes over layer 2 but does find triggers, as the next step shows.
  EXPECT_EQ(below(), "middle");
  middle.SetTrigger(true);
  EXPECT_EQ(below(), "middle");
  EXPECT_EQ(below({.OnTriggers = Triggers::Skip}), "floor");
  middle.SetEnabled(false);
  EXPECT_EQ(below(), "floor");
  EXPECT_TRUE(top.Raycast(FromAbove) && middle.Raycast(FromAbove));  // asked itself
  // The floor's top is at y 0.5, so a line that ends at 1 stops short of it.
  EXPECT_EQ(NameOf(Physics::Linecast({0, 5, 0}, {0, 1, 0})), "nothing");
  EXPECT_EQ(NameOf(Physics::Linecast({0, 5, 0}, {0, 0, 0})), "floor");

  Body& body = Put("cart", {}).AddComponent<Body>();
  EXPECT_EQ(Physics::Raycast(FromAbove).Target()->Name(), "floor");
  // Once the floor hangs under a body, a hit on it names the body's object.
  Physics::Raycast(FromAbove).Target()->SetParent(body.OwnObject(), Keep::World);
  EXPECT_EQ(Physics::Raycast(FromAbove).Target()->Name(), "cart");
}

TEST_F(QueryTest, ASmallBufferGetsTheNearestInOrder) {
  // Since 5 and 12 share no factor, the names 0 to 11 come once each, made in the order 0 5 10 3 8
  // and so on, with box n at y -2n. The order of creation thus differs from that of distance.
  for (int i = 0; i < 12; ++i) PutBox(std::to_string(i * 5 % 12), {0, float(-(i * 5 % 12)) * 2, 0});
  PutBox("twin", {0, -4, 0});  // as near as "2", and younger
  std::array<RayHit, 8> hits;
  EXPECT_EQ(Names(Physics::RaycastAll(FromAbove, hits)), "0 1 2 twin 3 4 5 6 ");
  EXPECT_EQ(Names(Physics::RaycastAll(FromAbove, std::span(hits).first(3))), "0 1 2 ");
  // From y 100 a length of 101 ends at -1: the top of "0" is at 0.5, that of "1" at -1.5.
  EXPECT_EQ(Names(Physics::RaycastAll(FromAbove, hits, {}, 101)), "0 ");
  for (size_t i = 1; i < hits.size(); ++i) EXPECT_FALSE(hits[i]);
  EXPECT_TRUE(Physics::RaycastAll(FromAbove, {}).empty());

  // Spans y -7 to -3, so it overlaps "3", "2" and "twin" and stays 0.5 away from "1" and "4".
  const Box around{{0, -5, 0}, {1, 2, 1}, {}};
  std::array<Ref<Collider>, 3> found;
  // Overlaps come oldest first, and "3" was made before "2".
  EXPECT_EQ(Names(Physics::OverlapBox(around, found)), "3 2 twin ");
  EXPECT_EQ(Names(Physics::OverlapBox(around, std::span(found).first(2))), "3 2 ");
  // Upwards from among them: those around the start count, at distance 0.
  EXPECT_EQ(Names(Physics::BoxCastAll(around, {0, 1, 0}, hits, {}, 2)), "3 2 twin 1 ");
  EXPECT_EQ(hits[1].Point, around.Center);
  EXPECT_EQ(hits[1].Distance, 0);
  // The underside of "1", reached after 0.5. "0" would need 2.5, more than the 2 allowed.
  EXPECT_EQ(hits[3].Point.y, -2.5f);
  EXPECT_EQ(Names(Physics::BoxCastAll(around, {0, 0, 0}, hits)), "3 2 twin ");
  EXPECT_EQ(NameOf(Physics::BoxCast(around, {0, 1, 0})), "1");
}

TEST_F(QueryTest, NonsenseIsLeftOutAndToldOnce) {
  Log::Print = Log::Printing::Nothing;
  std::vector<std::string> told;
  SceneObject& listener = Put("listener", {});
  Log::Written.Add(&listener, [&](const LogLine& line) { told.push_back(line.Text); });
  SceneObject& shelf = Put("shelf", {0, 5, 0});
  BoxCollider& mug = Put("mug", {0, 5, 0}, shelf).AddComponent<BoxCollider>();
  for (float nonsense : {NAN, INFINITY, 1e30f}) {
    mug.SetSize({1, nonsense, 1});
    EXPECT_FALSE(Physics::Raycast(FromAbove));
    Physics::Step();
    EXPECT_FALSE(Physics::Raycast({{0, 10, 0}, {0, nonsense, 0}}, {}, NAN));
    EXPECT_FALSE(Physics::BoxCast({{nonsense, 0, 0}, {1, 1, 1}, {}}, {0, 1, 0}) && std::isnan(nonsense));
  }
  // One line for three bad sizes and several questions: the complaint is not repeated.
  ASSERT_EQ(told.size(), 1u);
  EXPECT_NE(told[0].find("shelf/mug"), std::string::npos) << told[0];
  mug.SetSize({1, 1, 1});
  EXPECT_TRUE(Physics::Raycast(FromAbove));
  Log::Print = Log::Printing::All;
}

TEST_F(QueryTest, FlatCollidersAreFoundByPoint) {
  SceneObject& card = Put("card", {10, 10, 3});
  BoxCollider2D& box = card.AddComponent<BoxCollider2D>();
  box.SetSize({4, 2});
  box.SetOffset({1, 0});
  // The turn swings the offset upwards and swaps the sides: the centre comes to (10, 11), and the
  // card covers x 9 to 11 and y 9 to 13. Depth plays no part, though the two objects stand at z 3
  // and -50.
  card.SetAngles({0, 0, 90});
  SceneObject& arrow = Put("arrow", {10, 10, -50});
  arrow.AddComponent<PolygonCollider2D>().SetPoints({{0, 0}, {4, 4}, {0, 2}, {-4, 4}});
  std::array<Ref<Collider2D>, 4> found;
  const auto at = [&](float x, float y) { return Names(Physics::OverlapPoint({x, y}, found)); };
  EXPECT_EQ(at(10.5f, 12.5f), "card ");
  EXPECT_EQ(at(10, 11), "card arrow ");
  // At x 13 the arrow reaches from y 13 to 13.5. At x 12 it ends at y 13, so 13.5 lies above it.
  EXPECT_EQ(at(13, 13.25f), "arrow ");
  EXPECT_EQ(at(12, 13.5f), "");   // in the arrow's notch
  EXPECT_EQ(at(10, 9), "card ");  // on the edge
  EXPECT_EQ(at(10, 8.9f), "");
  EXPECT_LT(glm::distance(box.WorldBounds().Max(), Vec3(11, 13, 0)), 1e-5f);
  card.SetPosition({});
  EXPECT_EQ(at(10, 11), "arrow ");
}

TEST_F(QueryTest, CollidersAreAuthored) {
  Mistakes mistakes;
  const auto prop = ParseAuthored(R"({ "components": {
      "Body": { "IsKinematic": true },
      "BoxCollider": { "Size": [0.14, 0.16, 0.14], "Center": [0, 0.08, 0], "IsTrigger": true },
      "CapsuleCollider": { "Radius": 0.1, "Height": 2, "Direction": "Z" } } })",
                                  "mug", mistakes);
  SceneObject& mug = ObjectTree::Plant(StrictBuilder().Build(prop.value(), "mug"));
  const Ref<BoxCollider> box = mug.GetComponent<BoxCollider>();
  EXPECT_TRUE(box->IsTrigger() && box->AttachedBody()->IsKinematic());
  EXPECT_EQ(box->WorldBounds().Size(), Vec3(0.14f, 0.16f, 0.14f));
  // The height counts the caps: half of 2 along z, and the radius of 0.1 across.
  EXPECT_EQ(mug.GetComponent<CapsuleCollider>()->WorldBounds().Extents, Vec3(0.1f, 0.1f, 1));
  EXPECT_EQ(Copy(mug).GetComponent<BoxCollider>()->Center(), Vec3(0, 0.08f, 0));
}
