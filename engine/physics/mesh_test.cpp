/*
 * Checks mesh colliders in their three forms, convex, hollow and following a skinned renderer, and
 * the raycaster that turns fingers into hits. Each test builds a small scene through the fixture's
 * helpers and compares the answers of queries with distances that can be worked out by hand.
 * Objects are moved between queries without a physics step, so the tests also show that answers
 * follow a change at once.
 */
#include <gtest/gtest.h>

#include "input/event_system.h"
#include "physics/physics_fixture.h"
#include "physics/physics_raycaster.h"
#include "render/camera.h"
#include "render/renderer.h"
#include "render/screen.h"

namespace {
constexpr float Exact = 1e-4f;
const Vec3 Down{0, -1, 0};

// The sides of a box, clockwise from outside.
Handle<Mesh> MakeBlock(Vec3 low, Vec3 high) {
  // Bit 0 of a corner's number picks x, bit 1 y and bit 2 z, so corner 5 is (high.x, low.y,
  // high.z). The index list below relies on this order.
  std::vector<Vec3> corners;
  for (int i = 0; i < 8; ++i)
    corners.push_back({i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z});
  Handle<Mesh> mesh = MakeAsset<Mesh>("Block");
  mesh->SetVertices(corners);
  // Six indices for each side, in the order low z, high z, low x, high x, high y, low y.
  mesh->SetIndices(
      0, {0, 2, 3, 0, 3, 1, 5, 7, 6, 5, 6, 4, 4, 6, 2, 4, 2, 0, 1, 3, 7, 1, 7, 5, 2, 6, 7, 2, 7, 3, 4, 0, 1, 4, 1, 5});
  return mesh;
}

struct MeshColliderTest : testing::Test, PhysicsFixture {};
}  // namespace

TEST_F(MeshColliderTest, AConvexOneIsTheHullOfItsMesh) {
  SceneObject& roof = Put("roof", {1, 2, 3});
  roof.SetLocalScale({2, 1, 1});
  MeshCollider& collider = roof.AddComponent<MeshCollider>();
  const Handle<Mesh> wedge = MakeAsset<Mesh>("Wedge");  // with a dent that the hull closes
  wedge->SetVertices({{-1, 0, -1}, {1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {0, 1, -1}, {0, 1, 1}, {0, 0.2f, 0}});
  collider.SetMesh(wedge, true);
  // The wedge is 2 wide, 1 high and 2 deep; doubled in x and moved to (1, 2, 3) it spans x -1 to
  // 3, y 2 to 3 and z 2 to 4.
  EXPECT_EQ(collider.WorldBounds().Min(), Vec3(-1, 2, 2));
  EXPECT_EQ(collider.WorldBounds().Max(), Vec3(3, 3, 4));
  const RayHit hit = Physics::Raycast({{2, 9, 3}, Down});
  // The slope falls from the ridge at (1, 3) to the edge at (3, 2), so it is 2.5 high at x = 2,
  // and its normal leans 1 aside for 2 up.
  EXPECT_LT(glm::distance(hit.Point, Vec3(2, 2.5f, 3)), Exact);
  EXPECT_LT(glm::distance(hit.Normal, glm::normalize(Vec3(1, 2, 0))), Exact);
  // This ray starts inside the hull, above the dent at y = 2.2. Only an open dent would let it hit
  // something.
  EXPECT_FALSE(Physics::Raycast({{1, 2.5f, 3}, Down}));
  EXPECT_LT(glm::distance(collider.ClosestPoint({1, 4, 3}), Vec3(1, 3, 3)), Exact);
  // A point inside the solid is its own closest point.
  EXPECT_EQ(collider.ClosestPoint({1.1f, 2.3f, 3.1f}), Vec3(1.1f, 2.3f, 3.1f));

  BoxCollider& box = PutBox("box", {1, 3.4f, 3}, {1, 1, 1});
  const auto move = Separation(box, collider);
  ASSERT_TRUE(move);
  // The box reaches down to 3.4 - 0.5 = 2.9 and the ridge up to 3, so the shortest way out is 0.1
  // upwards.
  EXPECT_LT(glm::distance(move->Direction * move->Distance, Vec3(0, 0.1f, 0)), Exact);
  // The cast box's underside starts at 8.5 and meets the box's top at 3.9 after 4.6. With that box
  // switched off, it goes on to the ridge at 3, which takes 5.5.
  EXPECT_NEAR(Physics::BoxCast({{1, 9, 3}, {0.5f, 0.5f, 0.5f}, {}}, Down, {}, 5).Distance, 4.6f, Exact);  // the box
  box.SetEnabled(false);
  EXPECT_NEAR(Physics::BoxCast({{1, 9, 3}, {0.5f, 0.5f, 0.5f}, {}}, Down).Distance, 5.5f, Exact);
}

TEST_F(MeshColliderTest, OneThatIsNotConvexAnswersRaysOnly) {
  SceneObject& room = Put("room", {10, 0, 0});
  MeshCollider& collider = room.AddComponent<MeshCollider>();
  collider.SetMesh(MakeBlock({-2, 0, -2}, {2, 3, 2}), false);
  EXPECT_NEAR(Physics::Raycast({{10, 9, 0}, Down}).Distance, 6, Exact);
  const RayHit inside = Physics::Raycast({{10, 1, 0}, Down});
  EXPECT_NEAR(inside.Distance, 1, Exact);
  // The floor's triangles face down, away from the room, but a hit from behind turns the normal
  // towards the ray.
  EXPECT_EQ(inside.Normal, Vec3(0, 1, 0));
  EXPECT_EQ(Physics::Raycast({{10, 3, 0}, Down}).Distance, 0);  // from the roof into it
  EXPECT_FALSE(Physics::Raycast({{10, 3, 0}, -Down}));
  std::array<Ref<Collider>, 4> found;
  // The box sits across the floor's triangles and still finds nothing, because a hollow shape
  // takes part in neither overlaps nor box casts.
  EXPECT_TRUE(Physics::OverlapBox({{10, 0, 0}, {1, 1, 1}, {}}, found).empty());
  EXPECT_FALSE(Physics::BoxCast({{10, 9, 0}, {1, 1, 1}, {}}, Down));
  room.SetPosition({});
  EXPECT_FALSE(Physics::Raycast({{10, 9, 0}, Down}));
  EXPECT_EQ(collider.WorldBounds().Max(), Vec3(2, 3, 2));
}

TEST_F(MeshColliderTest, AFingerMeetsTheSleeveOfADancer) {
  SceneObject& doll = Put("doll", {2, 0, 0});
  SceneObject& shoulder = Put("shoulder", {2.2f, 1.4f, 0}, doll);
  SceneObject& elbow = Put("elbow", {2.5f, 1.4f, 0}, shoulder);
  const Handle<Mesh> sleeve = MakeBlock({0.2f, 1.35f, -0.05f}, {0.8f, 1.45f, 0.05f});  // the arm stretched aside
  std::vector<BoneWeights> weights;
  // Vertices at x = 0.2 hang on bone 0, the shoulder, and those at 0.8 on bone 1, the elbow, so
  // the long sides stretch between the two when the arm bends.
  for (Vec3 vertex : sleeve->Vertices()) weights.push_back({{uint8_t(vertex.x > 0.5f)}, {1}});
  std::vector<Vec2> print;
  for (Vec3 vertex : sleeve->Vertices()) print.push_back({(vertex.x - 0.2f) / 0.6f, (vertex.y - 1.35f) * 10});
  sleeve->SetUvs(0, print);
  // The bind poses carry the mesh into the space of each bone: the shoulder rests at (0.2, 1.4) in
  // the mesh and the elbow at (0.5, 1.4).
  sleeve->SetSkin(weights, {glm::translate(Mat4(1), {-0.2f, -1.4f, 0}), glm::translate(Mat4(1), {-0.5f, -1.4f, 0})});
  SkinnedMeshRenderer& shirt = Put("shirt", {2, 0, 0}, doll).AddComponent<SkinnedMeshRenderer>();
  shirt.SetMesh(sleeve);
  shirt.Bones = {shoulder, elbow};
  shirt.RootBone = doll;
  // The collider's object lies at the world's origin, away from the sleeve: a followed renderer
  // alone decides where the shape is.
  SceneObject& zone = Put("sleeve", {}, doll);
  zone.AddComponent<MeshCollider>().Follow(shirt);

  const auto touch = [](Vec3 at) { return Physics::Raycast({at - Vec3(0, 0, 5), {0, 0, 1}}); };
  // 0.28 beyond the elbow is x = 0.78 in the mesh, which gives the print coordinates (0.78 - 0.2)
  // / 0.6 = 0.97 and (1.4 - 1.35) * 10 = 0.5.
  const Vec3 hand(0.28f, 0, 0), restingHand = elbow.WorldPose().ToWorld(hand);
  EXPECT_EQ(NameOf(touch(restingHand)), "sleeve");
  for (int frame = 1; frame <= 20; ++frame) {
    doll.SetPosition({2 + 0.1f * float(frame), 0, 0});
    shoulder.SetLocalAngles({0, 0, 40 + 3 * float(frame)});
    elbow.SetLocalAngles({0, 0, 2 * float(frame)});
    const Vec3 wrist = elbow.WorldPose().ToWorld(hand);
    const RayHit hit = touch(wrist);
    EXPECT_EQ(NameOf(hit), "sleeve") << frame;
    EXPECT_NEAR(hit.Point.z, -0.05f, Exact);
    EXPECT_LT(glm::distance(hit.Uv, Vec2(0.97f, 0.5f)), 0.1f) << frame;  // its print bends too
    // The arm has left its first place, so a hit here would come from an outdated pose.
    EXPECT_FALSE(touch(restingHand)) << frame;
  }
}

TEST_F(MeshColliderTest, FingersMeetWhatTheCameraSees) {
  Screen::SetSize({200, 100});
  SceneObject& eye = Put("eye", {0, 0, -10});
  Camera& camera = eye.AddComponent<Camera>();
  camera.IsOrthographic = true;
  camera.OrthographicSize = 1;  // the screen shows 4 x 2 metres
  PhysicsRaycaster& raycaster = eye.AddComponent<PhysicsRaycaster>();
  raycaster.Layers = LayerMask::Of(7);
  const Ref<EventSystem> system = Put("events", {}).AddComponent<EventSystem>();
  // Both lie on the raycaster's layer. The wall is nearer to the camera but on another layer, so
  // it must not appear.
  PutBox("mug", {1, 0, 3}).OwnObject().SetLayer(7);
  PutBox("shelf", {1, 0, 5}).OwnObject().SetLayer(7);
  PutBox("wall", {1, 0, 0});
  const auto under = [&](Vec2 finger) {
    auto event = std::make_shared<PointerEvent>();
    event->Position = finger;
    std::vector<PointerHit> hits;
    system->Raycast(event, hits);
    std::string names;
    for (const PointerHit& hit : hits) names += hit.Object->Name() + " ";
    return names;
  };
  // Pixel 150 of 200 is x = 150 / 50 - 2 = 1, where the boxes stand. Both are named although
  // MaxRayIntersections is 1, since that is a minimum.
  EXPECT_EQ(under({150, 50}), "mug shelf ");
  EXPECT_EQ(under({50, 50}), "");
  // Pixel 250 lies beyond the screen's 200.
  EXPECT_EQ(under({250, 50}), "");
  camera.SetEnabled(false);
  EXPECT_EQ(under({150, 50}), "");
}
