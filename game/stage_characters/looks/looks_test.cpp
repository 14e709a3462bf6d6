#include <gmock/gmock.h>

#include <cmath>
#include <map>

#include "animation/animator.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/stage_characters/looks/character_look_at.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "loop/frame_loop.h"
#include "object/log.h"

namespace {
// A doll that faces the child, with bones as all dolls have them.
struct LookingDoll : testing::Test {
  GameRun Game;
  SceneObject& Doll = PutObject("Doll", R"({ "components": { "CharacterLookAt": {
    "Head": { "LimitMin": [-0.5, -0.4, 0.7], "LimitMax": [0.5, 0.4, 1] },
    "LeftEye": { "FollowSpeed": 8, "LimitMin": [-0.3, -0.2, 0.9], "LimitMax": [0.3, 0.2, 1] },
    "RightEye": { "FollowSpeed": 8, "LimitMin": [-0.3, -0.2, 0.9], "LimitMax": [0.3, 0.2, 1] } } } })");
  SceneObject& Head = SceneObject::Create("Head_skn", Doll);
  SceneObject& LeftEye = SceneObject::Create("Eye_L_skn", Head);
  SceneObject& RightEye = SceneObject::Create("Eye_R_skn", Head);
  SceneObject& Tuft = SceneObject::Create("Hair_01_skn", Head);
  SceneObject& Apple = SceneObject::Create("Apple");
  CharacterLookAt& Look = *Doll.GetComponent<CharacterLookAt>();

  LookingDoll() {
    Doll.SetAngles({0, 180, 0});
    Head.SetLocalPosition({0, 0.6f, 0});
    LeftEye.SetLocalPosition({-0.1f, 0.15f, 0.1f});
    RightEye.SetLocalPosition({0.1f, 0.15f, 0.1f});
    BoneMap bones;
    for (SceneObject* bone : {&Head, &LeftEye, &RightEye, &Tuft}) bones.emplace(bone->Name(), *bone);
    Look.SetupBones(bones);
    Look.SetLookAtTarget(Apple);
  }
  // The clips write the bones anew in each frame.
  void Pass(float seconds) {
    for (float left = seconds; left > 0; left -= 1 / 60.0f) {
      for (SceneObject* bone : {&Head, &LeftEye, &RightEye, &Tuft}) bone->SetLocalRotation({});
      FrameLoop::RunFrame(1 / 60.0f);
    }
  }
  static Vec3 Faces(const SceneObject& bone) { return bone.Rotation() * Vec3(0, 0, 1); }
};

// Knows the events of clips by their names.
struct EyeEvents : TestObjectBuilder {
  std::map<std::string, Handle<ScriptableAnimatorStateEvent>, std::less<>> All;
  Object* FindAsset(const Node& path, const ReferenceKind&) override {
    return (All[std::string(path.Text())] = MakeAsset<ScriptableAnimatorStateEvent>()).Get();
  }
};
}  // namespace

TEST_F(LookingDoll, HeadAndEyesFollowAThingAsFarAsTheyCan) {
  Look.SetLookAtEnabled(true);
  const struct {
    Vec3 Place;
    bool IsReached;
  } cases[] = {{{0, 0.75f, -3}, true},     {{0.9f, 1.2f, -3}, true}, {{-0.9f, 0.2f, -3}, true},
               {{5, 0.75f, -0.1f}, false}, {{0, 9, 0}, false},       {{0.2f, 0.7f, 4}, false}};
  for (const auto& [place, isReached] : cases) {
    Apple.SetPosition(place);
    Pass(6);
    const Vec3 wanted = Normalized(place - Head.Position());
    EXPECT_EQ(glm::dot(Faces(Head), wanted) > 0.999f, isReached) << place.x << " " << place.y << " " << place.z;
    EXPECT_GT(glm::dot(Faces(Head), Vec3(0, 0, -1)), 0.7f) << "no neck is twisted";
    EXPECT_GT(glm::dot(Faces(LeftEye), Faces(RightEye)), 0.995f) << "pupils stay parallel";
    EXPECT_GT(glm::dot(Faces(LeftEye), Faces(Head)), 0.9f) << "and in sight";
    EXPECT_GT((Tuft.Rotation() * Vec3(0, 1, 0)).y, 0.999f) << "the tuft stands";
  }
}

TEST_F(LookingDoll, ItLooksOnlyWhileItMay) {
  Apple.SetPosition({1, 0.75f, -2});
  for (const bool looks : {false, true, false, true}) {
    Look.SetLookAtEnabled(!looks);  // for a moment
    Pass(0.1f);
    Look.SetLookAtEnabled(looks);
    Pass(3);
    EXPECT_EQ(Head.LocalRotation() != Quat(), looks);
  }
}

TEST_F(LookingDoll, OneWithoutEyesCostsALine) {
  std::vector<std::string> lines;
  Log::Written.Add(&Doll, [&](const LogLine& line) { lines.push_back(line.Text); });
  Look.SetupBones({{"Head_skn", Head}});
  Look.SetLookAtEnabled(true);
  Pass(1);
  EXPECT_EQ(Head.LocalRotation(), Quat());
  EXPECT_THAT(lines, testing::ElementsAre("Can't get a bone Eye_L_skn to set up a look at data."));
}

TEST(EyesCorrectionTest, EyesStrayLessFarInSomeClipsOfTheirOwnDoll) {
  const GameRun game;
  EyeEvents events;
  const Ref<SceneObject> doll = ObjectTree::Plant(events.Make("Doll", R"({ "components": { "Animator": {},
    "EyesCorrection": { "LeftEye": "Eye", "BlendingParameters": { "HeadTilt": 0.5, "Idle": 1 }, "Events": {
      "StartEyeBlendHeadTilt": "tilts", "StartEyeBlendIdle": "rests", "StopEyeBlend": "ends" } } },
    "children": { "Eye": {} } })"));
  ASSERT_THAT(events.Found, testing::IsEmpty());
  SceneObject& other = PutObject("Other", R"({ "components": { "Animator": {} } })");
  const auto looksAside = [&](const char* event, const SceneObject& teller) {
    if (*event) events.All.at(event)->Invoke({.Animator = teller.GetComponent<Animator>()});
    for (int frame = 0; frame < 20; ++frame) {
      doll->Find("Eye")->SetLocalAngles({0, 40, 0});  // as the clip has it
      FrameLoop::RunFrame(1 / 60.0f);
    }
    return std::round(doll->Find("Eye")->LocalAngles().y);
  };
  EXPECT_EQ(looksAside("", *doll), 40);
  EXPECT_EQ(looksAside("tilts", other), 40);
  EXPECT_EQ(looksAside("tilts", *doll), 20);
  EXPECT_EQ(looksAside("rests", *doll), 0);
  EXPECT_EQ(looksAside("ends", *doll), 40);
}
