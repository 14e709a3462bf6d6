/*
 * Checks the shape functions against numbers worked out by hand, and against each other on random
 * shapes. The table of casts goes through Physics, so the whole way from component to hit is
 * covered. The random tests know no right answers beforehand; they ask whether Separation,
 * ClosestPoint, Meet, Between and TouchPoint agree. Fixed seeds repeat the same draws from run to
 * run, and counts make sure that enough pairs met. The last tests pin down the gap at which things
 * still touch, and the bounds.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "object/log.h"
#include "physics/hull.h"
#include "physics/physics_fixture.h"
#include "render/mesh.h"

using glm::dvec3;

namespace {
constexpr float Exact = 1e-4f;
// Turned by this angle, a box of half size 1 reaches C + S, about 1.4, along x and z, so the
// expected values can be written with these two.
const float S = std::sin(glm::radians(37.0f)), C = std::cos(glm::radians(37.0f));

struct ShapeTest : testing::Test, PhysicsFixture {};

// `Moved` gives only the size and rotation: its centre is replaced by `From` before the cast.
struct Cast {
  const char* What;
  std::function<void(SceneObject&)> Make;  // at (1, 2, 3)
  std::optional<Box> Moved;                // none: a ray
  Vec3 From, Direction;
  std::optional<float> Distance;  // none: no hit
  Vec3 Point, Normal;
};

std::function<void(SceneObject&)> MakeBox(Vec3 size, Vec3 angles = {}, Vec3 scale = {1, 1, 1}) {
  return [=](SceneObject& object) {
    object.AddComponent<BoxCollider>().SetSize(size);
    object.SetAngles(angles);
    object.SetLocalScale(scale);
  };
}
void MakeSphere(SceneObject& object) { object.AddComponent<SphereCollider>().SetRadius(0.5f); }
// The height counts the caps, so the core is a line of length 2. Around (1, 2, 3) it runs from x 0
// to 2, and the caps end at -0.5 and 2.5.
void MakeCapsule(SceneObject& object) {
  CapsuleCollider& capsule = object.AddComponent<CapsuleCollider>();
  capsule.SetRadius(0.5f);
  capsule.SetHeight(3);
  capsule.SetDirection(Axis::X);
}
const Box Flat{{}, {0.1f, 0, 5}, {}}, Cube{{}, {0.5f, 0.5f, 0.5f}, {}};
}  // namespace

TEST_F(ShapeTest, CastsMeetWhatTheyShouldWhereTheyShould) {
  // Fills x 0 to 2, y 1 to 3 and z 2 to 4, so a ray down from y 9 goes 6.
  const auto cube = MakeBox({2, 2, 2});
  const auto point = MakeBox({1, 1, 1}, {}, {0, 0, 0});
  const auto turned = MakeBox({2, 2, 2}, {0, 37, 0});
  const Vec3 up{0, 1, 0}, down{0, -1, 0}, right{1, 0, 0}, left{-1, 0, 0}, away{0, 0, 1};
  // Several round cases rest on one triangle: 0.3 beside the centre, a radius of 0.5 rises by
  // sqrt(0.25 - 0.09) = 0.4, so a ray from y 9 stops at 2.4 after 6.6, with the normal (0.6, 0.8,
  // 0). A cube has its underside at 8.5 and goes 0.5 less. Along z through the middle of the
  // turned box, the face is 1 / C from the centre; from z -5 that leaves 8 - 1 / C.
  const Cast casts[] = {
      {"straight", cube, {}, {1.5f, 9, 3}, down, 6, {1.5f, 3, 3}, up},
      {"slanting", cube, {}, {-3, 2, 0}, {3, 0, 3}, std::sqrt(18.0f), {0, 2, 3}, left},
      {"with a direction of length 1000", cube, {}, {1, 9, 3}, down * 1000.0f, 6, {1, 3, 3}, up},
      {"without a direction", cube, {}, {1, 9, 3}, {}, {}},
      {"just inside the edge", cube, {}, {1.999f, 9, 3}, down, 6, {1.999f, 3, 3}, up},
      {"just outside the edge", cube, {}, {2.001f, 9, 3}, down, {}},
      {"from inside", cube, {}, {1, 2.5f, 3}, down, {}},
      {"from a face inwards", cube, {}, {1, 3, 3}, down, 0, {1, 3, 3}, up},
      {"from a little below a face", cube, {}, {1, 2.99995f, 3}, down, 0, {1, 3, 3}, up},
      {"from a face outwards", cube, {}, {1, 3, 3}, up, {}},
      {"onto a flat box", MakeBox({2, 0, 2}), {}, {1, 9, 3}, down, 7, {1, 2, 3}, up},
      {"onto a flat box from its own height", MakeBox({2, 0, 2}), {}, {1, 2, 3}, down, 0, {1, 2, 3}, up},
      {"onto a box shrunk to nothing", point, {}, {1, 9, 3}, down, 7, {1, 2, 3}, up},
      {"beside a box shrunk to nothing", point, {}, {1.001f, 9, 3}, down, {}},
      {"onto a turned box", turned, {}, {1, 2, -5}, away, 8 - 1 / C, {1, 2, 3 - 1 / C}, {-S, 0, -C}},
      {"past a turned box", turned, {}, {1 + C + S + 0.001f, 2, -5}, away, {}},
      {"onto a scaled box", MakeBox({1, 1, 1}, {}, {1, 4, 1}), {}, {1, 9, 3}, down, 5, {1, 4, 3}, up},
      {"onto a sphere", &MakeSphere, {}, {1.3f, 9, 3}, down, 6.6f, {1.3f, 2.4f, 3}, {0.6f, 0.8f, 0}},
      {"past a sphere", &MakeSphere, {}, {1.501f, 9, 3}, down, {}},
      {"from inside a sphere", &MakeSphere, {}, {1.3f, 2, 3}, down, {}},
      {"onto a capsule's side", &MakeCapsule, {}, {1.9f, 9, 3}, down, 6.5f, {1.9f, 2.5f, 3}, up},
      {"onto a capsule's cap", &MakeCapsule, {}, {2.3f, 9, 3}, down, 6.6f, {2.3f, 2.4f, 3}, {0.6f, 0.8f, 0}},

      {"a box onto a box", cube, Cube, {1.2f, 9, 3}, down, 5.5f, {1.2f, 3, 3}, up},
      {"a box onto an edge", cube, Cube, {2.4f, 9, 3}, down, 5.5f, {2, 3, 3}, up},
      {"a box past an edge", cube, Cube, {2.501f, 9, 3}, down, {}},
      {"a box from inside", cube, Cube, {1, 2, 3}, down, {}},
      {"a resting box down", cube, Cube, {1, 3.5f, 3}, down, 0, {1, 3, 3}, up},
      {"a resting box up", cube, Cube, {1, 3.5f, 3}, up, {}},
      {"a flat box", cube, Flat, {2.05f, 9, 7}, down, 6, {2, 3, 4}, up},
      {"a box onto the edge of a turned one",
       turned,
       Cube,
       {1 - C - S - 3, 2, 3 + S - C},
       right,
       2.5f,
       {1 - C - S, 2, 3 + S - C},
       left},
      {"a box onto a sphere", &MakeSphere, Cube, {1, 9, 3}, down, 6, {1, 2.5f, 3}, up},
      {"a box's corner onto a sphere", &MakeSphere, Cube, {1.8f, 9, 3}, down, 6.1f, {1.3f, 2.4f, 3}, {0.6f, 0.8f, 0}},
      {"a box onto a capsule's cap", &MakeCapsule, Cube, {2.8f, 9, 3}, down, 6.1f, {2.3f, 2.4f, 3}, {0.6f, 0.8f, 0}},
  };
  for (const Cast& cast : casts) {
    SCOPED_TRACE(cast.What);
    SceneObject& object = Put("target", {1, 2, 3});
    cast.Make(object);
    RayHit hit;
    if (cast.Moved) {
      Box moved = *cast.Moved;
      moved.Center = cast.From;
      hit = Physics::BoxCast(moved, cast.Direction);
    } else {
      hit = Physics::Raycast({cast.From, cast.Direction});
    }
    EXPECT_EQ(bool(hit), cast.Distance.has_value());
    if (hit && cast.Distance) {
      EXPECT_NEAR(hit.Distance, *cast.Distance, Exact);
      EXPECT_LT(glm::distance(hit.Point, cast.Point), Exact) << hit.Point.x << " " << hit.Point.y << " " << hit.Point.z;
      EXPECT_LT(glm::distance(hit.Normal, cast.Normal), Exact)
          << hit.Normal.x << " " << hit.Normal.y << " " << hit.Normal.z;
    }
    // Each row puts its target at the same place, so the last one has to be gone before the next
    // cast.
    DestroyNow(object);
  }
}

TEST_F(ShapeTest, SeparationTakesRandomThingsApart) {
  std::mt19937 random(7);
  const auto number = [&](float low, float high) { return std::uniform_real_distribution(low, high)(random); };
  const auto place = [&](float half) { return Vec3(number(-half, half), number(-half, half), number(-half, half)); };
  std::vector<Collider*> things;
  for (int i = 0; i < 60; ++i) {
    SceneObject& object = Put("thing", place(1));
    // Every third thing stands upright, turned by a multiple of 90 degrees, so that parallel edges
    // come up too; random angles would hardly give them.
    object.SetAngles(i % 3 ? place(180) : Vec3(0, 90 * float(i % 4), 0));
    if (i % 10 == 8) {
      SphereCollider& sphere = object.AddComponent<SphereCollider>();
      sphere.SetRadius(number(0.1f, 0.5f));
      things.push_back(&sphere);
    } else if (i % 10 == 9) {
      CapsuleCollider& capsule = object.AddComponent<CapsuleCollider>();
      capsule.SetRadius(number(0.1f, 0.3f));
      things.push_back(&capsule);
    } else if (i % 10 == 7) {
      const Handle<Mesh> mesh = MakeAsset<Mesh>();
      mesh->SetVertices({place(0.5f), place(0.5f), place(0.5f), place(0.5f), place(0.5f), place(0.5f)});
      MeshCollider& convex = object.AddComponent<MeshCollider>();
      convex.SetMesh(mesh, true);
      things.push_back(&convex);
    } else {
      BoxCollider& box = object.AddComponent<BoxCollider>();
      box.SetSize(glm::abs(place(1)));
      things.push_back(&box);
    }
  }
  int overlapping = 0;
  for (Collider* a : things) {
    for (Collider* b : things) {
      if (a == b) continue;
      const Vec3 from = a->OwnObject().Position();
      const std::optional<SeparatingMove> move = Separation(*a, *b);
      if (!move) continue;
      ++overlapping;
      // The shortest way out has to be equally long whichever of the two is moved.
      const std::optional<SeparatingMove> back = Separation(*b, *a);
      ASSERT_TRUE(back);
      EXPECT_NEAR(back->Distance, move->Distance, Exact);
      const auto after = Separation(*a, from + move->Direction * move->Distance, a->OwnObject().Rotation(), *b);
      EXPECT_TRUE(!after || after->Distance == 0) << move->Distance << " leaves " << after->Distance;
      // With 0.005 held back they must still meet, which shows that the move was no longer than
      // needed. Smaller moves are left out, since little or no overlap would remain.
      if (move->Distance > 0.01f) {  // nor does less suffice
        EXPECT_TRUE(Separation(*a, from + move->Direction * (move->Distance - 0.005f), a->OwnObject().Rotation(), *b));
      }
    }
  }
  EXPECT_GT(overlapping, 200);

  for (Collider* thing : things) {
    for (int i = 0; i < 50; ++i) {
      const Vec3 point = thing->OwnObject().Position() + place(1);
      const Vec3 closest = thing->ClosestPoint(point);
      // Has room for all 60 things, so the one asked about cannot be crowded out.
      std::array<Ref<Collider>, 60> found;
      const auto touched = Physics::OverlapSphere({point, 0}, found);
      const bool isInside = std::find(touched.begin(), touched.end(), Ref<Collider>(thing)) != touched.end();
      // Two ways of asking must agree: a sphere of radius 0 touches what is up to 1e-4 away, the
      // same margin as here.
      EXPECT_EQ(isInside, glm::distance(closest, point) <= 1e-4f);
      EXPECT_TRUE(closest == point || glm::distance(thing->ClosestPoint(closest), closest) < 1e-5f);
    }
  }
}

TEST_F(ShapeTest, RandomCastsStopWhereThingsTouch) {
  std::mt19937 random(11);
  const auto number = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
  const auto vector = [&](double half) { return dvec3(number(-half, half), number(-half, half), number(-half, half)); };
  std::vector<Vec3> corners;
  for (int i = 0; i < 40; ++i) corners.emplace_back(vector(0.5));
  // The shapes hold a bare pointer to it as their core, so it has to outlive them.
  const ConvexHull hull(corners);
  // Kinds 0 to 2 are a hull, a sphere and a capsule, 3 is a flat box, and 4 and 5 are full ones.
  const auto make = [&](int kind) {
    ColliderShape shape;
    shape.Center = vector(2);
    shape.Axes = glm::mat3_cast(glm::normalize(glm::dquat(number(-1, 1), vector(1))));
    if (kind == 0) shape.Core = &hull;
    if (kind == 1) shape.Radius = number(0, 0.5);
    if (kind == 2) shape.Extents.x = number(0, 0.5), shape.Radius = number(0, 0.5);
    if (kind > 2) shape.Extents = glm::abs(vector(0.7));
    if (kind == 3) shape.Extents.y = 0;
    return shape;
  };
  int met = 0;
  for (int i = 0; i < 1500; ++i) {
    // A box without radius, from kinds 3 to 5. Against the same kinds Meet solves the way axis by
    // axis; against hulls and round shapes it goes on gap by gap, so both methods are tried.
    ColliderShape moved = make(3 + i % 3);
    if (i % 4 == 0) moved.Extents = {};  // a ray
    const ColliderShape other = make(i % 6);
    const dvec3 start = moved.Center, direction = glm::normalize(other.Center - start + vector(0.8));
    // Moves `moved` itself. Meet therefore runs before the first call, and the call for the
    // meeting's distance leaves the shape standing where TouchPoint needs it.
    const auto gapAt = [&](double distance) {
      moved.Center = start + direction * distance;
      return Between(moved, other).Distance;
    };
    const std::optional<ShapeMeeting> meeting = Meet(moved, direction, 8, other);
    SCOPED_TRACE(i);
    if (!meeting) {
      // Nothing may have been passed through: the way is walked in steps of 0.05, and no step may
      // overlap by more than rounding.
      for (double distance = 0; distance < 8; distance += 0.05) ASSERT_GT(gapAt(distance), -1e-5) << distance;
    } else if (meeting->OverlapsAtStart) {
      ASSERT_LT(gapAt(0), -TouchDistance);
    } else {
      ++met;
      for (double distance = 0; distance < meeting->Distance; distance += 0.05) ASSERT_GT(gapAt(distance), -1e-5);
      ASSERT_LT(std::abs(gapAt(meeting->Distance)), 1e-6);
      const dvec3 point = TouchPoint(moved, *meeting, other);
      // ClosestPoint gives back a point that lies inside, so these two lines say that the touch
      // point belongs to both shapes.
      ASSERT_LT(glm::distance(ClosestPoint(moved, point), point), 1e-4);
      ASSERT_LT(glm::distance(ClosestPoint(other, point), point), 1e-4);
      ASSERT_LT(glm::dot(meeting->Normal, direction), 0);
    }
  }
  EXPECT_GT(met, 500);
}

TEST_F(ShapeTest, ThingsTouchWithinAMillimetre) {
  BoxCollider& table = PutBox("table", {0, 0.5f, 0});
  BoxCollider& cup = PutBox("cup", {0.3f, 1.05f, 0}, {0.1f, 0.1f, 0.1f});
  // The cup's underside, at 1.05 - 0.05, lies on the table's top at 1. Lifted by up to
  // RestDistance, 0.001, it still touches with distance 0; sunk by 0.002, it has to rise by that
  // much.
  const auto lifted = [&](float by) { return Separation(cup, Vec3(0.3f, 1.05f + by, 0), Quat(), table); };
  EXPECT_FALSE(lifted(0.0011f));
  ASSERT_TRUE(lifted(0.0009f) && lifted(0) && lifted(-0.002f));
  EXPECT_EQ(lifted(0.0009f)->Distance, 0);
  EXPECT_EQ(lifted(0)->Distance, 0);
  EXPECT_NEAR(lifted(-0.002f)->Distance, 0.002f, 1e-6f);
  EXPECT_EQ(lifted(-0.002f)->Direction, Vec3(0, 1, 0));
}

TEST_F(ShapeTest, BoundsAreExact) {
  BoxCollider& box = PutBox("box", {0.1f, 0.75f, 0}, {0.14f, 0.16f, 0.2f});
  box.SetCenter({0, 0.08f, 0});
  EXPECT_EQ(box.WorldBounds().Extents, Vec3(0.07f, 0.08f, 0.1f));
  box.OwnObject().SetAngles({0, 90, 0});
  EXPECT_EQ(box.WorldBounds().Extents, Vec3(0.1f, 0.08f, 0.07f));
  box.OwnObject().SetAngles({0, 37, 0});
  // The half sizes 0.07 and 0.1 add up to about 0.056 + 0.060 = 0.116 along x.
  EXPECT_NEAR(box.WorldBounds().Extents.x, 0.07f * C + 0.1f * S, 1e-7f);
  // A disabled collider keeps its bounds, while one on an inactive object has empty ones at the
  // origin.
  box.SetEnabled(false);
  EXPECT_NE(box.WorldBounds().Extents, Vec3());
  box.OwnObject().SetActive(false);
  EXPECT_EQ(box.WorldBounds().Extents, Vec3());
  EXPECT_EQ(box.WorldBounds().Center, Vec3());

  SceneObject& capsule = Put("capsule", {});
  MakeCapsule(capsule);
  capsule.SetLocalScale({2, 1, 0.5f});
  // Along x half of 3 * 2 is 3. Across, the radius stays 0.5 both ways although z is scaled by
  // 0.5, as a capsule has to stay round.
  EXPECT_EQ(capsule.GetComponent<Collider>()->WorldBounds().Extents, Vec3(3, 0.5f, 0.5f));
}
