// Animators and rigs on the dolls of the game. With PICTURES=folder the pictures that are compared stay there.
#include <gtest/gtest.h>

#include "animation/animator.h"
#include "animation/controller_fixture.h"
#include "animation/rig_kinds.h"
#include "data/files.h"
#include "render/light.h"
#include "render/loose_model.h"
#include "render/render_fixture.h"

namespace {
constexpr const char* Manners = R"({
  "bools": { "Blinking": true }, "rest": [ "Root_skn/Spine_01_skn/Spine_02_skn/Spine_03_skn/Neck_skn/Head_skn/Eye_L_skn" ],
  "layers": [
    { "name": "Base Layer", "start": "Idle",
      "states": { "Idle": { "clip": "Idle" }, "Wave": { "clip": "Waving" }, "Dance": { "clip": "Dancing1" },
                  "Still": { "clip": "Idle", "speed": 0 }, "Portrait": { "clip": "Sitting", "speed": 0 } } },
    { "name": "Eyelids", "start": "Blink", "states": { "Blink": { "clip": "Blink" }, "Open": {} },
      "transitions": [ { "from": "Blink", "to": "Open", "when": ["!Blinking"], "fade": 0.1 },
                       { "from": "Open", "to": "Blink", "when": ["Blinking"] } ] } ] })";

struct Doll {
  Doll(const std::string& name, const Handle<Controller>& controller)
      : Body(LoadLooseModel("assets/dolls/" + name + "/" + name + ".glb")), Player(Body.AddComponent<Animator>()) {
    Body.SetAngles({0, 180, 0});
    Player.SetController(controller);
    Player.Advance(0);
  }

  SceneObject& Bone(std::string_view name) const { return *Find(Body, name); }
  std::vector<Pose> Poses() const {
    std::vector<Pose> poses;
    Collect(Bone("Root_skn"), poses);
    return poses;
  }
  ChainReach& ReachFor(SceneObject& target) const {
    Rig& rig = SceneObject::Create("Rig", Body).AddComponent<Rig>();
    ChainReach& reach = rig.OwnObject().AddComponent<ChainReach>();
    reach.Root = Bone("Arm_R_skn");
    reach.Tip = Bone("Hand_R_skn");
    reach.Target = target;
    reach.TipRotationWeight = 0;
    RigStack& stack = Body.AddComponent<RigStack>();
    stack.Layers = {{rig}};
    stack.Build();
    return reach;
  }

  SceneObject& Body;
  Animator& Player;

 private:
  static Ref<SceneObject> Find(SceneObject& object, std::string_view name) {
    if (object.Name() == name) return object;
    for (const Ref<SceneObject>& child : object.Children())
      if (const Ref<SceneObject> found = Find(*child, name)) return found;
    return {};
  }
  static void Collect(SceneObject& object, std::vector<Pose>& poses) {
    poses.push_back(object.LocalPose());
    for (const Ref<SceneObject>& child : object.Children()) Collect(*child, poses);
  }
};

struct Dolls : testing::Test, RenderFixture {
  Dolls() {
    ControllerFixture fixture;
    for (const Handle<AnimationClip>& clip : ControllerFixture::DollClips()) fixture.Add(clip);
    States = fixture.Read(Manners);
    Eye->SetEnabled(false);
    Eye->Background = {0.88f, 0.82f, 0.75f, 1};
    Eye->SetTarget(RenderTexture::Make({.Width = 384, .Height = 384, .DepthBits = 24}));
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    sun.Kind = LightKind::Directional;
    sun.OwnObject().SetAngles({30, 25, 0});
    sun.OwnObject().AddComponent<AmbientLight>();
  }

  // Inside the call, as icons are made.
  Bytes Portray(const std::string& name, float height) const {
    Eye->OrthographicSize = height / 2;
    Eye->OwnObject().SetPosition({0, height * 0.45f, -5});
    Eye->Render();
    const Picture picture = Eye->Target()->Pixels();
    if (const char* folder = std::getenv("PICTURES"))
      Files::Write(folder + ("/" + name + ".png"), EncodePicture(picture, PictureFormat::Png));
    return picture.Pixels;
  }

  Handle<Controller> States;
};
}  // namespace

TEST_F(Dolls, DanceWithoutAJump) {
  const Doll doll("howlina", States);
  doll.Player.Play("Dance");
  doll.Player.Advance(0);
  const SceneObject& hand = doll.Bone("Hand_R_skn");
  float way = 0;
  for (int i = 0; i < 150; ++i) {  // past the seam of its loop
    const Vec3 before = hand.Position();
    Frame();
    EXPECT_LT(glm::distance(before, hand.Position()), 0.12f) << "at " << i;
    way += glm::distance(before, hand.Position());
  }
  EXPECT_GT(way, 0.5f);
}

TEST_F(Dolls, PoseForAnIconInMidBlinkAndGoOnAsBefore) {
  const Doll doll("velvetine", States);
  SkinnedMeshRenderer& face = *doll.Bone("Face").GetComponent<SkinnedMeshRenderer>();
  for (int i = 0; i < 1000 && face.Morph("blink") < 0.9f; ++i) FrameLoop::RunFrame(0.01f);
  ASSERT_GE(face.Morph("blink"), 0.9f);
  const std::vector<Pose> before = doll.Poses();
  const Bytes standing = Portray("icon_before", 1.4f);

  doll.Player.SetBool("Blinking", false);
  doll.Player.Advance(1);
  const StateInfo state = doll.Player.CurrentState(0);
  const std::vector<Pose> remembered = doll.Poses();
  doll.Player.Play("Portrait", 0, 1);
  doll.Player.Advance(1);
  doll.Player.Advance(1);
  const Bytes icon = Portray("icon", 1.4f);
  doll.Player.Play(state.Name, 0, float(state.Time));
  doll.Player.Advance(0);

  const std::vector<Pose> after = doll.Poses();
  EXPECT_NE(remembered, before);
  for (size_t i = 0; i < after.size(); ++i) {
    EXPECT_TRUE(Same(after[i].Position, remembered[i].Position)) << i;
    EXPECT_TRUE(Same(after[i].Rotation, remembered[i].Rotation)) << i;
  }
  EXPECT_FALSE(Portray("icon_after", 1.4f) == icon);
  EXPECT_FALSE(standing == icon);

  doll.Player.Play("Portrait");
  Frame();
  face.SetMorph("blink", 0);
  EXPECT_TRUE(Portray("icon_by_frames", 1.4f) == icon) << "that pose, with open eyes";
  face.SetMorph("blink", 1);
  EXPECT_FALSE(Portray("icon_eyes_shut", 1.4f) == icon);
}

// Late code turns head and eye, and draws an arm half way to a goal, on the finished pose of each frame.
TEST_F(Dolls, LateCodeNeverAddsUp) {
  const Doll doll("tidelle", States);
  doll.Player.Play("Still");
  SceneObject& follower = SceneObject::Create("Bow_skn", doll.Bone("Head_skn"));
  SceneObject& taken = doll.Bone("Hand_L_skn");
  taken.SetParent(doll.Body, Keep::World);
  const Pose own{{0.1f, 0.2f, 0.3f}, FromAngles({10, 20, 30})};
  follower.SetLocalPose(own);
  taken.SetLocalPose(own);
  SceneObject& arm = doll.Bone("Arm_R_skn");
  SceneObject* const turned[] = {&doll.Bone("Head_skn"), &doll.Bone("Eye_L_skn")};
  std::vector<Pose> first;
  for (int i = 0; i < 1000; ++i) {
    Frame();
    for (SceneObject* bone : turned) bone->SetLocalRotation(bone->LocalRotation() * FromAngles({0, 15, 0}));
    arm.SetLocalRotation(glm::slerp(arm.LocalRotation(), FromAngles({0, 60, 60}), 0.5f));
    if (i == 0) first = doll.Poses();
  }
  EXPECT_EQ(doll.Poses(), first);
  EXPECT_EQ(follower.LocalPose(), own);
  EXPECT_EQ(taken.LocalPose(), own);
}

TEST_F(Dolls, AReachStaysTheSameThroughCulling) {
  const Doll doll("osiria", States);
  SceneObject& cup = SceneObject::Create("Cup");
  cup.SetPosition({-0.3f, 0.5f, -0.2f});
  doll.ReachFor(cup).KeepsOffset = true;  // measured at each build
  doll.Body.GetComponent<RigStack>()->Build();
  const auto reached = [&] {
    doll.Player.Play("Still");
    Frame();
    return doll.Poses();
  };
  const std::vector<Pose> first = reached();
  for (int i = 0; i < 20; ++i) {
    doll.Player.Play("Wave", 0, 0.2f + 0.03f * float(i));
    Frame();
    doll.Body.SetActive(false);
    doll.Body.SetActive(true);
  }
  EXPECT_EQ(reached(), first);
}

TEST_F(Dolls, OneRigReachesOnBodiesOfTwoSizes) {
  const Doll small("glacia", States), large("fangor", States);
  small.Body.SetLocalPose({{-0.55f, 0, 0}, FromAngles({0, 180, 0}), Vec3(0.8f)});
  large.Body.SetLocalPose({{0.3f, 0, 0}, FromAngles({0, 180, 0}), Vec3(1.25f)});
  const auto mark = [] { return &Put(Quad(0.015f), Paint({1, 0.1f, 0.1f, 1}), {}).OwnObject(); };
  const std::pair<const Doll*, ChainReach*> reaches[] = {{&small, &small.ReachFor(*mark())},
                                                         {&large, &large.ReachFor(*mark())}};
  for (int i = 0; i < 30; ++i) {
    const float angle = glm::radians(-60 + 2.2f * float(i));
    for (const auto& [doll, reach] : reaches) {
      const Vec3 shoulder = reach->Root->Position(), elbow = reach->Tip->Parent()->Position();
      const float length = glm::distance(shoulder, elbow) + glm::distance(elbow, reach->Tip->Position());
      const Vec3 way = Normalized(Vec3(-std::cos(angle), std::sin(angle), -0.5f));
      reach->Target->SetPosition(shoulder + way * (0.85f * length));
    }
    Frame();
    for (const auto& [doll, reach] : reaches)
      EXPECT_LT(glm::distance(reach->Tip->Position(), reach->Target->Position()), 0.002f) << doll->Body.Name() << i;
    if (i % 14 || !std::getenv("PICTURES")) continue;
    for (const auto& [doll, reach] : reaches) reach->Target->SetPosition(reach->Target->Position() - Vec3(0, 0, 1));
    Portray("reach_" + std::to_string(i), 1.8f);  // with the marks before the hands
  }
}
