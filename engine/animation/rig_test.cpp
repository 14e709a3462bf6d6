/*
 * Runs a doll with a waving arm through whole frames and compares its bones with values that can
 * be worked out by hand. A test adds constraints below the rig and calls Build while the sources
 * stand at rest; then it moves goals or sources, runs a frame and looks at the bones. Where
 * nothing may drift, the comparison is exact.
 */
#include "animation/rig.h"

#include <gtest/gtest.h>

#include "animation/animator.h"
#include "animation/clip_tracks.h"
#include "animation/controller_fixture.h"
#include "animation/rig_kinds.h"
#include "animation/transform_constraints.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/field_path.h"
#include "object/type_info.h"

namespace {
constexpr float Frame = 1 / 60.0f;

// An arm of three bones along x that a clip waves, and a rig beside it.
struct Rigging : testing::Test {
  // Declared first, so it is there before the objects and goes after them.
  Session Whole;
  SceneObject& Doll = SceneObject::Create("Doll");
  SceneObject& Upper = SceneObject::Create("Upper", Doll);
  SceneObject& Lower = SceneObject::Create("Lower", Upper);
  SceneObject& Hand = SceneObject::Create("Hand", Lower);
  SceneObject& Goal = SceneObject::Create("Goal");
  Animator& Player = Doll.AddComponent<Animator>();
  Rig& Corrections = SceneObject::Create("Rig", Doll).AddComponent<Rig>();
  RigStack& Stack = Doll.AddComponent<RigStack>();

  Rigging() {
    Lower.SetLocalPosition({1, 0, 0});
    Hand.SetLocalPosition({1, 0, 0});
    const Quat up = FromAngles({0, 0, 80});
    // Only Upper has keys, from no turn to 80 degrees about z; Lower and Hand are carried along.
    const KeyTrack wave{{"Upper", ClipTarget::Rotation}, false, {0, 1}, {{0, 0, 0, 1}, {up.x, up.y, up.z, up.w}}};
    Player.SetController(ControllerFixture().Playing(AnimationClip::Make("Wave", 1, WrapMode::PingPong, {wave})));
    Stack.Layers = {{Corrections}};
  }
  template <class T>
  T& Add() {
    return SceneObject::Create("Constraint", Corrections.OwnObject()).AddComponent<T>();
  }
  ChainReach& AddReach() {
    ChainReach& reach = Add<ChainReach>();
    reach.Root = Upper;
    reach.Tip = Hand;
    reach.Target = Goal;
    return reach;
  }
};

// Remembers a limit, as look-at constraints do.
struct Limit : RigConstraint {
  Ref<SceneObject> Bone;
  std::vector<float> Measured;
  bool IsValid() const override { return bool(Bone); }
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override { bones.push_back(Bone); }
  // This is 2 for the straight arm and less in mid wave, so measuring a played pose would show.
  void Measure() override { Measured.push_back(Bone->Position().x); }
  void Solve(float weight, float) override {
    // Laid over the present rotation: without a return to rest, each step would add another 3
    // degrees.
    if (weight > 0) Bone->SetLocalRotation(Bone->LocalRotation() * FromAngles({0, 3, 0}));
  }
};
}  // namespace

TEST_F(Rigging, AHandReachesOnBodiesOfAnySize) {
  AddReach();
  // The arm is 2 * size long and the three places lie within 1.4 of its root, so both sizes reach
  // them.
  for (const float size : {1.0f, 1.6f}) {
    Doll.SetLocalScale(Vec3(size));
    Stack.Build();
    for (const Vec3& place : {Vec3(1.2f, 0.5f, 0), Vec3(0.3f, -1, 0.4f), Vec3(-1, 0.2f, 0.9f)}) {
      Goal.SetPosition(place);
      FrameLoop::RunFrame(Frame);
      EXPECT_LT(glm::distance(Hand.Position(), place), 0.01f) << size;
    }
    Goal.SetPosition({0, 30, 0});
    FrameLoop::RunFrame(Frame);
    EXPECT_NEAR(Hand.Position().y, 2 * size, 0.01f) << "out of reach: stretched towards it";
  }
}

TEST_F(Rigging, NothingAddsUpAndNothingDrifts) {
  Limit& limit = Add<Limit>();
  limit.Bone = Hand;
  Player.StartPlayback();
  Stack.Build();
  FrameLoop::RunFrame(Frame);
  const Quat turned = Hand.Rotation();
  for (int i = 0; i < 1000; ++i) FrameLoop::RunFrame(Frame);
  EXPECT_EQ(Hand.Rotation(), turned);

  Player.StopPlayback();
  Player.KeepStateWhenInactive = true;
  for (int i = 0; i < 20; ++i) {  // culled and back, in mid wave
    FrameLoop::RunFrame(0.07f);
    const Vec3 shown = Hand.Position();
    Doll.SetActive(false);
    Doll.SetActive(true);
    EXPECT_TRUE(Same(Hand.Position(), shown)) << "building shows nothing";
  }
  // One entry from the Build above and 20 from switching the doll on again, each taken with the
  // arm at rest.
  EXPECT_EQ(limit.Measured, std::vector<float>(21, 2));
}

// Rigs arrive with loads, which end after the frame's step.
TEST_F(Rigging, BuildingAndClearingShowNoRestPose) {
  Player.StartPlayback();
  Player.Advance(0.5f);
  const Vec3 played = Hand.Position();
  AddReach();
  Goal.SetPosition({0, 1, 1});
  Stack.Build();
  EXPECT_EQ(Hand.Position(), played);
  FrameLoop::RunFrame(Frame);
  const Vec3 solved = Hand.Position();
  // The bones now hold a correction, which has to survive the Clear inside Build.
  Stack.Build();
  EXPECT_EQ(Hand.Position(), solved);
  Stack.Clear();
  EXPECT_EQ(Hand.Position(), played);
}

TEST_F(Rigging, AWeightOfNothingIsNoRig) {
  ChainReach& reach = AddReach();
  Goal.SetPosition({0, 1, 1});
  std::vector<Pose> plain;
  // The first round records the clip alone, as nothing here builds the reach into the stack before
  // that round is over. The second has it built in with a weight of 0 and must match exactly.
  for (int round = 0; round < 2; ++round) {
    Player.Play("Play");
    Player.Advance(0);
    for (size_t i = 0; i < 30; ++i) {
      FrameLoop::RunFrame(Frame);
      if (round == 0) plain.push_back(Hand.WorldPose());
      EXPECT_EQ(Hand.WorldPose(), plain[i]);
    }
    reach.Weight = 0;
    Stack.Build();
  }
}

TEST_F(Rigging, TheOtherKinds) {
  SceneObject& a = SceneObject::Create("A", Doll);
  SceneObject& b = SceneObject::Create("B", Doll);
  const auto bone = [&](const char* name) -> SceneObject& { return SceneObject::Create(name, Doll); };
  SceneObject &blended = bone("1"), &mean = bone("2"), &follower = bone("3"), &placed = bone("4"), &twisted = bone("5");
  PoseBlend& blend = Add<PoseBlend>();
  blend.Constrained = blended;
  blend.SourceA = a;
  blend.SourceB = b;
  blend.PositionShare = 0.25f;
  MeanPosition& middle = Add<MeanPosition>();
  mean.SetPosition({0, 5, 0});
  middle.Constrained = mean;
  middle.Sources = {{a, 1}, {b, 3}};
  middle.KeepsOffsets = true;
  FollowChosen& follow = Add<FollowChosen>();
  follower.SetPosition({0, 0, 1});
  follow.Sources = {a, follower};
  PoseOverride& put = Add<PoseOverride>();
  put.Constrained = placed;
  put.Position = {0, 7, 0};
  put.PositionWeight = 0.5f;
  TwistShare& share = Add<TwistShare>();
  share.Source = a;
  share.About = Axis::Z;
  share.Nodes = {{twisted, 0.5f}};
  Stack.Build();
  // Only now do the sources leave their rest, so the offsets were measured from unturned ones at
  // 0.
  a.SetLocalPose({{1, 0, 0}, FromAngles({0, 0, 90})});
  b.SetPosition({5, 0, 0});
  FrameLoop::RunFrame(Frame);
  EXPECT_TRUE(Same(blended.Position(), {2, 0, 0}));
  EXPECT_TRUE(Same(blended.Rotation(), FromAngles({0, 0, 45})));
  // Source a turns the offset (0, 5, 0) into (-5, 0, 0), which gives (-4, 0, 0); b gives (5, 5,
  // 0). Weighted 1 to 3, that is x = 11 / 4 = 2.75 and y = 15 / 4 = 3.75.
  EXPECT_LT(glm::distance(mean.Position(), Vec3(4 - 5 * 0.25f, 3.75f, 0)), 1e-4f) << "the offset turns with its source";
  EXPECT_TRUE(Same(follower.Position(), {1, 0, 1}));
  // Half the way from 0 to 7, by PositionWeight.
  EXPECT_TRUE(Same(placed.Position(), {0, 3.5f, 0}));
  // Half of the 90 degrees that a has turned about z.
  EXPECT_TRUE(Same(twisted.Rotation(), FromAngles({0, 0, 45})));

  // Clips reach the weight of a source by its place in the list.
  const auto path = FieldPath::Find(Types::Of(middle), "Sources[1]");
  ASSERT_TRUE(path);
  const float weight = 0.5f;
  // The cast gives the start of the whole object, whatever base it is seen through.
  path->Write(dynamic_cast<void*>(&middle), {&weight, 1});
  EXPECT_EQ(middle.Sources[1].Weight, 0.5f);
}

TEST_F(Rigging, AChainTwistsFromRootToTip) {
  SceneObject& first = SceneObject::Create("First");
  SceneObject& last = SceneObject::Create("Last");
  TwistChain& twist = Add<TwistChain>();
  twist.Root = Upper;
  twist.Tip = Hand;
  twist.RootTarget = first;
  twist.TipTarget = last;
  Stack.Build();
  last.SetAngles({80, 0, 0});
  FrameLoop::RunFrame(Frame);
  // Lower lies half way along a chain of 1 + 1, so it takes half of the 80 degrees.
  EXPECT_NEAR(AngleBetween(Lower.Rotation(), {}), 40, 0.1f);
  EXPECT_NEAR(AngleBetween(Hand.Rotation(), {}), 80, 0.1f);
}

TEST_F(Rigging, PropsAimAndAreCarried) {
  SceneObject& badge = SceneObject::Create("Badge");
  badge.SetPosition({2, 0.5f, 0});
  SceneObject& copy = SceneObject::Create("Badge");
  copy.SetActive(false);
  copy.SetPosition({2, 0.5f, 0});
  ParentConstraint& carried = copy.AddComponent<ParentConstraint>();
  carried.Sources = {{Hand}};
  copy.SetActive(true);
  Hand.SetLocalAngles({0, 0, 90});
  FrameLoop::RunFrame(1);
  // The copy stood 0.5 above the hand, and the hand's quarter turn swings that to its side.
  EXPECT_LT(glm::distance(copy.Position(), Hand.Position() + Hand.Rotation() * Vec3(0, 0.5f, 0)), 1e-5f);
  carried.Sources[0].Transform = Goal;  // a bone of another body
  Goal.SetPosition({9, 0, 0});
  FrameLoop::RunFrame(Frame);
  // The offset is still the one from the hand, 0.5 upwards, although the source is another.
  EXPECT_TRUE(Same(copy.Position(), {9, 0.5f, 0}));

  AimConstraint& aim = badge.AddComponent<AimConstraint>();
  aim.Sources = {{Goal}};
  aim.RotationOffset = {0, 180, 0};
  FrameLoop::RunFrame(Frame);
  // Half a turn about y as offset makes the badge point at the goal with its -z.
  EXPECT_TRUE(Same(Normalized(badge.Rotation() * Vec3(0, 0, -1)), Normalized(Goal.Position() - badge.Position())));
  aim.Active = false;
  Goal.SetPosition({});
  const Quat before = badge.Rotation();
  FrameLoop::RunFrame(Frame);
  // The goal has moved, but a constraint that is not active leaves the rotation as it was.
  EXPECT_EQ(badge.Rotation(), before);
}
