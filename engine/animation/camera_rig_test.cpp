/*
 * Checks the camera rig on a small scene with a bent path, and beside it the smoothing functions
 * and the curve. The rig's tests share one fixture, add the virtual camera and driver themselves,
 * and mostly run whole frames, so that the phases are tested along with the places.
 */
#include "animation/camera_rig.h"

#include <gtest/gtest.h>

#include "animation/curve.h"
#include "animation/smoothing.h"
#include "loop/frame_loop.h"
#include "loop/session.h"

namespace {
struct Filming : testing::Test {
  // Members are made in this order and destroyed in reverse, so the session is there before the
  // objects and outlasts these references.
  Session Run;
  SceneObject& Room = SceneObject::Create("Room");
  SceneObject& Real = SceneObject::Create("Camera", Room);
  DollyPath& Path = SceneObject::Create("Path", Room).AddComponent<DollyPath>();
  SceneObject& Virtual = SceneObject::Create("Virtual", Room);
  TrackedDolly& Dolly = Virtual.AddComponent<TrackedDolly>();
  Filming() {
    // Stretches of 4 and 3 metres; the path's object, moved by 10 along x, shows that points are
    // taken in its space.
    Path.Points = {{0, 1, -5}, {4, 1, -5}, {4, 1, -2}};
    Path.OwnObject().SetPosition({10, 0, 0});
    Dolly.Path = Path;
    Virtual.SetAngles({10, 0, 0});
  }
};
}  // namespace

TEST_F(Filming, ShowsTheHighestCameraFromItsPath) {
  CameraDriver& driver = Real.AddComponent<CameraDriver>();
  VirtualCamera& camera = Virtual.AddComponent<VirtualCamera>();
  EXPECT_FLOAT_EQ(Path.Length(), 7);
  // The path starts at x = 10, so 2 metres give 12, and 5 metres go 1 past the corner at 14.
  // Positions -1 and 9 lie beyond the ends.
  for (auto [position, place] :
       {std::pair(-1.0f, Vec3(10, 1, -5)), {2, {12, 1, -5}}, {5, {14, 1, -4}}, {9, {14, 1, -2}}}) {
    Dolly.Position = position;
    FrameLoop::RunFrame(1 / 60.0f);
    EXPECT_EQ(Real.Position(), place) << position;
  }
  EXPECT_TRUE(Same(Real.Rotation(), Virtual.Rotation()));

  VirtualCamera& closer = SceneObject::Create("Closer", Room).AddComponent<VirtualCamera>();
  closer.Priority = 1;
  EXPECT_FALSE(camera.IsLive());
  EXPECT_EQ(camera.Driver(), Ref<CameraDriver>(driver));
  closer.SetEnabled(false);
  EXPECT_TRUE(camera.IsLive());
}

// A room places its camera while it wakes, before the camera's own components have.
TEST_F(Filming, StandsRightInTheFirstFrame) {
  struct Placing : Component {
    void OnWake() override { GetBelow<CameraDriver>()->UpdateNow(); }
  };
  // The room is off while it is put together, so that everything wakes within SetActive below.
  Room.SetActive(false);
  Dolly.Position = 3;
  Room.AddComponent<Placing>();
  Virtual.AddComponent<VirtualCamera>();
  Real.AddComponent<CameraDriver>().Phase = CameraPhase::Manual;
  Room.SetActive(true);
  EXPECT_EQ(Real.Position(), Vec3(13, 1, -5));
  // A manual driver ignores the frame, so the camera stays at 13 though the dolly has moved.
  Dolly.Position = 1;
  FrameLoop::RunFrame(1 / 60.0f);
  EXPECT_EQ(Real.Position(), Vec3(13, 1, -5));
}

// What a finger drags moves in physics steps; the camera that follows must do the same.
TEST_F(Filming, KeepsPaceWithPhysics) {
  struct Dragged : Component {
    Ref<TrackedDolly> Dolly;
    void OnPhysicsStep() override {
      // Dolly and prop both go 0.01 along x in a step, as the first stretch of the path runs that
      // way. Their distance thus holds however many steps a frame has.
      Dolly->Position += 0.01f;
      OwnObject().SetPosition({OwnObject().Position().x + 0.01f, 0, 0});
    }
  };
  Virtual.AddComponent<VirtualCamera>();
  Real.AddComponent<CameraDriver>().Phase = CameraPhase::PhysicsStep;
  SceneObject& prop = SceneObject::Create("Prop", Room);
  prop.AddComponent<Dragged>().Dolly = Dolly;
  FrameLoop::RunFrame(1 / 60.0f);
  const float distance = Real.Position().x - prop.Position().x;
  for (float frame : {0.05f, 0.003f, 0.02f, 0.016f}) {
    FrameLoop::RunFrame(frame);
    EXPECT_NEAR(Real.Position().x - prop.Position().x, distance, 1e-5f);
  }
}

TEST(Smoothing, TheSameWayInAnySteps) {
  const auto follow = [](int steps, float maxSpeed) {
    float value = 0, velocity = 0;
    // The steps share 0.4 seconds, whatever their number.
    for (int i = 0; i < steps; ++i) value = SmoothDamp(value, 10.0f, velocity, 0.3f, 0.4f / float(steps), maxSpeed);
    return value;
  };
  EXPECT_NEAR(follow(1, Unlimited), follow(100, Unlimited), 1e-4f);
  EXPECT_GT(follow(1, Unlimited), 7);
  // At most 5 a second for 0.4 seconds makes 2, far short of the target 10.
  EXPECT_NEAR(follow(100, 5), 2, 0.05f);
  float velocity = 3;
  EXPECT_EQ(SmoothDamp(1.0f, 2.0f, velocity, 0.3f, 0), 1);
  EXPECT_EQ(velocity, 3);
  EXPECT_EQ(SmoothDamp(1.0f, 2.0f, velocity, 0, 0.1f), 2);
  velocity = 0;
  EXPECT_GT(SmoothDampAngle(350, 10, velocity, 0.1f, 0.1f), 350) << "the short way";

  // Time, value, slope in and slope out. The first stretch is flat at both ends and passes its
  // middle at 2; the second has slope 1 throughout and is a straight line.
  Curve curve{{{0, 1, 0, 0}, {2, 3, 0, 1}, {3, 4, 1, 0}}};
  EXPECT_EQ(curve.At(-1), 1);
  EXPECT_FLOAT_EQ(curve.At(1), 2);
  EXPECT_FLOAT_EQ(curve.At(2.25f), 3.25f);
  EXPECT_EQ(curve.At(9), 4);
}
