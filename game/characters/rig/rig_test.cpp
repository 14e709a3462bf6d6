#include <gtest/gtest.h>

#include "animation/animator.h"
#include "animation/clip_tracks.h"
#include "animation/controller_fixture.h"
#include "assets/template.h"
#include "game/characters/rig/bone_delta_map.h"
#include "game/characters/rig/damped_transform.h"
#include "game/characters/rig/multi_aim_constraint.h"
#include "game/characters/rig/multi_rotation_constraint.h"
#include "game/characters/rig/rig_initializer.h"
#include "game/characters/rig/rig_lerp.h"
#include "game/characters/rig/two_bone_ik_constraint.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/log.h"

namespace {
constexpr float Tick = 1 / 60.0f;

// A doll's arm along x, which a clip waves, and a rig beside it on bones of its own.
struct DollRig : testing::Test {
  Session Whole;
  SceneObject& Doll = SceneObject::Create("Doll");
  SceneObject& Upper = SceneObject::Create("Arm", Doll);
  SceneObject& Lower = SceneObject::Create("Forearm", Upper);
  SceneObject& Hand = SceneObject::Create("Hand", Lower);
  SceneObject& Head = SceneObject::Create("Head", Doll);
  Animator& Player = Doll.AddComponent<Animator>();
  SceneObject& Rigged = SceneObject::Create("Rig");
  SceneObject& Goal = SceneObject::Create("Goal");

  DollRig() {
    Lower.SetLocalPosition({1, 0, 0});
    Hand.SetLocalPosition({1, 0, 0});
    Head.SetLocalPosition({0, 1, 0});
    const Quat up = FromAngles({10, 0, 60});
    const KeyTrack wave{{"Arm", ClipTarget::Rotation}, false, {0, 1}, {{0, 0, 0, 1}, {up.x, up.y, up.z, up.w}}};
    Player.SetController(ControllerFixture().Playing(AnimationClip::Make("Wave", 1, WrapMode::PingPong, {wave})));
    Rigged.AddComponent<Rig>();
    SceneObject& stub = SceneObject::Create("BonesStub", Rigged);
    SceneObject& arm = SceneObject::Create("Arm", stub);
    SceneObject& forearm = SceneObject::Create("Forearm", arm);
    SceneObject::Create("Hand", forearm);
    SceneObject::Create("Head", stub);
    SceneObject::Create("Whisker", stub);
  }
  template <class T>
  T& Add() {
    return SceneObject::Create("Constraint", Rigged).AddComponent<T>();
  }
  Ref<SceneObject> Stub(std::string_view path) { return Rigged.Find("BonesStub/" + std::string(path)); }
  TwoBoneIKConstraint& AddReach() {
    TwoBoneIKConstraint& reach = Add<TwoBoneIKConstraint>();
    reach.Root = Stub("Arm");
    reach.Mid = Stub("Arm/Forearm");
    reach.Tip = Stub("Arm/Forearm/Hand");
    reach.Targets = {{Goal, 1}};
    return reach;
  }
  MultiAimConstraint& AddAim() {
    MultiAimConstraint& aim = Add<MultiAimConstraint>();
    aim.ConstrainedObject = Stub("Head");
    aim.SourceObjects = {{Goal, 1}};
    return aim;
  }
  void Bind() {
    BoneMap bones;
    for (SceneObject* bone : {&Upper, &Lower, &Hand, &Head}) bones.emplace(bone->Name(), *bone);
    RigInitializer::InitializeRig(Rigged, Player, bones, "BonesStub");
  }
  Vec3 HeadPointsTo() const { return Head.Rotation() * Vec3(0, 0, 1); }
};
}  // namespace

TEST(RigMaths, ATurnSnapsOnAsItRisesAndOffAsItFalls) {
  float threshold = 0;
  std::vector<float> answers;
  for (const float weight : {0.2f, 0.5f, 0.5f, 0.4f, 0.4f, 0.6f})
    answers.push_back(AnimationRuntimeUtils::GetSnapRotationWeight(weight, threshold));
  EXPECT_EQ(answers, (std::vector<float>{1, 1, 1, 0, 0, 1}));
}

TEST(RigMaths, ATwistGoesTheOtherWayRoundAtItsLimit) {
  const Quat to = FromAngles({170, 0, 0});
  const auto half = [&](float limit) {
    return TwistLimitedSlerp::Slerp({}, to, 0.5f, {.MinLimit = -limit, .MaxLimit = limit});
  };
  EXPECT_TRUE(Same(half(360), FromAngles({85, 0, 0})));
  EXPECT_TRUE(Same(half(100), FromAngles({-95, 0, 0})));
  const Quat near = FromAngles({30, 0, 0});
  EXPECT_TRUE(Same(TwistLimitedSlerp::Slerp({}, near, 1, {.MinLimit = 0, .MaxLimit = 0}), near)) << "small turns may";
}

TEST(RigMaths, ABoneOfNoLengthStaysAsItIs) {
  const Quat tilted = FromAngles({10, 20, 30});
  AnimationRuntimeUtils::Limb limb{{{}, tilted}, {{}, tilted}, {{1, 0, 0}, tilted}};
  AnimationRuntimeUtils::SolveTwoBoneIK(limb, {.Position = {0, 1, 0}});
  EXPECT_EQ(limb.Root.Rotation, tilted);
  EXPECT_EQ(limb.Tip.Rotation, tilted);
}

TEST_F(DollRig, AHandReachesItsTargetsButNeverStretchesItsArm) {
  AddReach();
  Bind();
  Goal.SetWorldPose({{0.9f, 0.7f, 0.3f}, FromAngles({0, 50, 0})});
  FrameLoop::RunFrame(Tick);
  EXPECT_LT(glm::distance(Hand.Position(), Goal.Position()), 1e-4f);
  EXPECT_TRUE(Same(Hand.Rotation(), Goal.Rotation()));
  Goal.SetPosition({0, 30, 0});
  FrameLoop::RunFrame(Tick);
  EXPECT_LT(glm::distance(Hand.Position(), Vec3(0, 1.6f, 0)), 1e-3f) << "0.8 of its length";
}

TEST_F(DollRig, TheElbowPointsToItsHint) {
  SceneObject& hint = SceneObject::Create("Hint");
  AddReach().Hint = hint;
  Bind();
  Goal.SetPosition({1, 0, 0});
  for (const Vec3& side : {Vec3(0.5f, 3, 0), Vec3(0.5f, 0, -3)}) {
    hint.SetPosition(side);
    FrameLoop::RunFrame(Tick);
    EXPECT_LT(glm::distance(Hand.Position(), Goal.Position()), 1e-3f);
    EXPECT_GT(glm::dot(Normalized(Lower.Position() - Vec3(0.5f, 0, 0)), Normalized(side - Vec3(0.5f, 0, 0))), 0.999f);
  }
}

TEST_F(DollRig, AHeadFollowsWithinItsLimitsAndStaysUpright) {
  MultiAimConstraint& aim = AddAim();
  aim.UpType = MultiAimConstraint::WorldUpType::SceneUp;
  Doll.SetAngles({0, 130, 0});
  Head.SetLocalAngles({20, 15, 30});  // tilted by its clip
  Bind();
  Goal.SetPosition(Doll.Rotation() * Vec3(1, 2, 2));
  FrameLoop::RunFrame(Tick);
  EXPECT_LT(glm::distance(HeadPointsTo(), Normalized(Goal.Position() - Head.Position())), 1e-3f);
  EXPECT_NEAR((Head.Rotation() * Vec3(1, 0, 0)).y, 0, 1e-3f) << "it does not lean to a side";
}

TEST_F(DollRig, EachAxisKeepsToItsLimits) {
  MultiAimConstraint& aim = AddAim();
  aim.MinLimit = {-20, -30, 0};
  aim.MaxLimit = {20, 30, 0};
  Bind();
  const std::pair<Vec3, Vec3> cases[] = {
      {{9, 1, 0.1f}, {0, 30, 0}}, {{-9, 1, 0.1f}, {0, -30, 0}}, {{0, 9, 1}, {-20, 0, 0}}, {{0, 0.9f, 1}, {5.7f, 0, 0}}};
  for (const auto& [place, angles] : cases) {
    Goal.SetPosition(place);
    FrameLoop::RunFrame(Tick);
    EXPECT_LT(AngleBetween(Head.LocalRotation(), FromAngles(angles)), 0.1f) << place.x << " " << place.y;
  }
}

TEST_F(DollRig, ATailTakesHalfTheTurnOfTheChest) {
  MultiRotationConstraint& half = Add<MultiRotationConstraint>();
  half.ConstrainedObject = Stub("Head");
  half.SourceObjects = {{Goal, 0.5f}};
  half.MaintainOffset = true;
  half.ConstrainedAxes.X = false;
  Head.SetLocalAngles({0, 20, 0});
  Bind();
  Goal.SetAngles({0, 60, 0});
  FrameLoop::RunFrame(Tick);
  EXPECT_LT(AngleBetween(Head.Rotation(), FromAngles({0, 50, 0})), 0.1f);
}

// An ear at the head, which Goal carries about.
struct SwingingEar : DollRig {
  SceneObject& Ear = SceneObject::Create("Ear", Doll);
  DampedTransform& Swing = Add<DampedTransform>();
  SwingingEar() {
    Ear.SetLocalPosition({0, 1, 0});
    Swing.ConstrainedObject = Ear;
    Swing.SourceObject = Goal;
  }
};

TEST_F(SwingingEar, LagsBehindByTheTimeThatPassesNotByFrames) {
  Swing.MaintainAim = Swing.MaintainLength = false;
  const struct {
    float Damping, Seconds, Way;
  } cases[] = {{0, 1 / 30.0f, 4 / 3.0f},    {0, 1 / 60.0f, 2 / 3.0f}, {0.5f, 1 / 30.0f, 1 / 3.0f},
               {0.5f, 1 / 60.0f, 1 / 6.0f}, {0.5f, 0.05f, 4 / 9.0f},  {1, 0.1f, 0}};
  Bind();
  for (const auto& [damping, seconds, way] : cases) {
    Swing.DampPosition = damping;
    Goal.SetPosition({});
    Swing.Weight = 0;
    FrameLoop::RunFrame(Tick);
    EXPECT_EQ(Ear.Position(), Vec3(0, 1, 0)) << "it has no say";
    Swing.Weight = 1;
    Goal.SetPosition({3, 0, 0});
    FrameLoop::RunFrame(seconds);
    EXPECT_LT(glm::distance(Ear.Position(), Vec3(3 * way, 1, 0)), 1e-4f) << damping << " " << seconds;
  }
}

TEST_F(SwingingEar, AJumpAcrossTheRoomStretchesNothing) {
  Bind();
  FrameLoop::RunFrame(Tick);
  for (const Vec3& place : {Vec3(20, 0, 0), Vec3(-20, 3, 5), Vec3(-20, 9, 5), Vec3(-20, 0, 5)}) {  // also past it
    Goal.SetPosition(place);
    for (int i = 0; i < 100; ++i) {
      FrameLoop::RunFrame(Tick);
      ASSERT_LT(glm::distance(Ear.Position(), Goal.Position()), 1.001f);
      ASSERT_TRUE(IsFinite(Ear.Rotation()));
    }
    EXPECT_LT(glm::distance(Ear.Position(), Goal.Position() + Vec3(0, 1, 0)), 0.01f) << "and all comes to rest";
  }
}

TEST_F(DollRig, FingersCloseHalfWay) {
  SceneObject& fist = SceneObject::Create("Fist", Rigged);
  SceneObject& thumb = SceneObject::Create("Thumb", fist);
  thumb.SetLocalPose({{3, 0, 0}, FromAngles({0, 80, 0})});
  RigLerp& grip = Add<RigLerp>();
  grip.SourceRoot = Stub("Arm/Forearm");
  grip.TargetRoot = fist;
  grip.Weight = 0.5f;
  grip.LocalRotationLerp = 2;
  SceneObject& mug = SceneObject::Create("Mug", Lower);
  Bind();
  FrameLoop::RunFrame(Tick);
  EXPECT_LT(glm::distance(Hand.LocalPosition(), Vec3(2, 0, 0)), 1e-5f);
  EXPECT_TRUE(Same(Hand.LocalRotation(), thumb.LocalRotation()));
  EXPECT_EQ(mug.LocalPose(), Pose()) << "what is held stays";

  SceneObject& larger = SceneObject::Create("Fist", Rigged);
  SceneObject::Create("Thumb", larger).SetLocalPose({{3, 4, 0}, thumb.LocalRotation()});
  grip.BoneMap = BoneDeltaMapAsset::Create(fist, larger);
  FrameLoop::RunFrame(Tick);
  EXPECT_LT(glm::distance(Hand.LocalPosition(), Vec3(2, 2, 0)), 1e-5f) << "as a doll of that build would close them";
  grip.BypassBoneMap = true;
  FrameLoop::RunFrame(Tick);
  EXPECT_LT(glm::distance(Hand.LocalPosition(), Vec3(2, 0, 0)), 1e-5f);
}

TEST(RigConstraintsTest, NothingTurnsPastItsGoal) {
  const Quat goal = FromAngles({0, 40, 0});
  for (const float share : {1.0f, 1.4f}) EXPECT_TRUE(Same(RigConstraints::Blend({}, goal, share), goal)) << share;
}

TEST_F(DollRig, WhatHasNoSayLeavesThePoseBitForBit) {
  std::vector<Pose> plain;
  const auto frames = [&](const auto& use) {
    Player.Play("Play");
    Player.Advance(0);
    for (size_t i = 0; i < 40; ++i) {
      FrameLoop::RunFrame(Tick);
      use(i);
    }
  };
  frames([&](size_t) { plain.push_back(Hand.WorldPose()); });
  TwoBoneIKConstraint& reach = AddReach();
  MultiAimConstraint& aim = AddAim();
  aim.ConstrainedObject = Stub("Arm");
  Goal.SetPosition({1, 1, 1});
  Bind();
  const auto same = [&](size_t i) { EXPECT_EQ(Hand.WorldPose(), plain[i]) << i; };
  reach.Weight = aim.Weight = 0;
  frames(same);
  reach.Weight = aim.Weight = 1;
  reach.Targets[0].Weight = aim.SourceObjects[0].Weight = 0;
  frames(same);
}

TEST_F(DollRig, TwentyReturnsFromCullingChangeNothing) {
  AddReach().MaintainTargetPositionOffset = true;  // measured at each build
  MultiAimConstraint& aim = AddAim();
  aim.MaintainOffset = true;
  aim.MinLimit = Vec3(-15);
  aim.MaxLimit = Vec3(15);
  Goal.SetPosition({0.3f, -0.4f, 0.2f});
  Bind();
  const auto pose = [&] {
    Player.Play("Play", 0, 0.3f);
    FrameLoop::RunFrame(Tick);
    return std::vector{Upper.WorldPose(), Lower.WorldPose(), Hand.WorldPose(), Head.WorldPose()};
  };
  const std::vector<Pose> first = pose();
  for (int i = 0; i < 20; ++i) {
    FrameLoop::RunFrame(0.07f);
    Doll.SetActive(false);
    Doll.SetActive(true);
  }
  EXPECT_EQ(pose(), first);
}

TEST_F(DollRig, ReferencesMoveOverToTheDollsBones) {
  std::vector<std::string> warnings;
  Log::Written.Add(&Doll, [&](const LogLine& line) { warnings.push_back(line.Text); });
  TwoBoneIKConstraint& reach = AddReach();
  reach.Hint = Stub("Whisker");
  MultiAimConstraint& aim = AddAim();
  aim.SourceObjects = {{Goal, 1}, {Stub("Whisker"), 0.5f}, {Stub("Arm/Forearm/Hand"), 0.25f}};
  Bind();
  EXPECT_EQ(reach.Tip.Get(), &Hand);
  EXPECT_EQ(reach.Targets[0].Transform.Get(), &Goal) << "what is no bone stays";
  EXPECT_EQ(aim.SourceObjects[2].Transform.Get(), &Hand);
  EXPECT_EQ(aim.SourceObjects[2].Weight, 0.25f);
  EXPECT_EQ(warnings, (std::vector<std::string>{"Could not re-map TwoBoneIKConstraint Hint: Whisker",
                                                "Could not re-map MultiAimConstraint SourceObject1: Whisker"}));
  warnings.clear();
  RigInitializer::MapBones(Doll, {}, "BonesStub");
  EXPECT_EQ(warnings,
            std::vector<std::string>{"Rig Doll does not contain a stub named BonesStub. Cannot map constraint "
                                     "bones"});
}

TEST_F(DollRig, ADollTakesTheBuildOfAnotherWhateverItDoes) {
  SceneObject& giant = Copy(Doll);
  giant.Find("Arm/Forearm")->SetLocalPose({{1.5f, 0.2f, 0}, FromAngles({0, 30, 0}), Vec3(2)});
  giant.Find("Head")->SetName("Skull");
  const Handle<BoneDeltaMapAsset> map = BoneDeltaMapAsset::Create(Doll, giant);
  ASSERT_TRUE(map->TryGetDelta("FOREARM"));
  for (const char* same : {"Arm", "Hand", "Head"}) EXPECT_FALSE(map->TryGetDelta(same)) << same;

  BoneTransposer& build = Doll.AddComponent<BoneTransposer>();
  build.Map = map;
  build.RootBone = Doll;
  for (int frame = 0; frame < 90; ++frame) {
    FrameLoop::RunFrame(Tick);
    ASSERT_NEAR(Lower.LocalPosition().x, 1.5f, 1e-4f) << frame;
    ASSERT_NEAR(Lower.LocalScale().y, 2, 1e-4f);
    ASSERT_NEAR(Lower.LocalAngles().y, 30, 0.1f);
  }
  build.SubtractDeltas();
  EXPECT_NEAR(Lower.LocalPosition().x, 1, 1e-4f);
  EXPECT_NEAR(Lower.LocalScale().y, 1, 1e-4f);
}
