// The rig of all dolls, on each of them.
#include <gtest/gtest.h>

#include <filesystem>

#include "animation/animator.h"
#include "animation/controller_fixture.h"
#include "animation/rig.h"
#include "assets/assets.h"
#include "assets/template.h"
#include "data/files.h"
#include "game/characters/rig/rig_initializer.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "render/light.h"
#include "render/render_fixture.h"

namespace {
struct RiggedDoll {
  RiggedDoll(const std::string& name, std::string_view clip, float x)
      : Body(Copy(Packaged::Find<Template>("dolls/" + name + "/" + name + ".glb")->Root())),
        Rigged(Copy(Packaged::Find<Template>("dolls/rig")->Root())) {
    Body.SetLocalPose({{x, 0, 0}, FromAngles({0, 150, 0})});
    Animator& player = Body.AddComponent<Animator>();
    player.SetController(
        ControllerFixture().Playing(Packaged::Find<AnimationClip>("clips/doll/daily.glb#" + std::string(clip))));
    Collect(Body);
    RigInitializer::InitializeRig(Rigged, player, Bones, "BonesStub");
  }
  void Collect(SceneObject& object) {
    Bones.emplace(object.Name(), object);
    for (const Ref<SceneObject>& child : object.Children()) Collect(*child);
  }
  SceneObject& Body;
  SceneObject& Rigged;
  BoneMap Bones;
};

struct RiggedDolls : testing::Test, RenderFixture {
  RiggedDolls() {
    Files::UsePackaged((std::filesystem::canonical("/proc/self/exe").parent_path() / "data").string());
    Eye->SetEnabled(false);
    Eye->Background = {0.88f, 0.82f, 0.75f, 1};
    Eye->SetTarget(RenderTexture::Make({.Width = 2000, .Height = 400, .DepthBits = 24}));
    Eye->OrthographicSize = 0.7f;
    Eye->OwnObject().SetPosition({0, 0.55f, -5});
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    sun.Kind = LightKind::Directional;
    sun.OwnObject().SetAngles({30, 25, 0});
    sun.OwnObject().AddComponent<AmbientLight>();
  }
  static std::vector<RiggedDoll> All(std::string_view clip) {
    std::vector<RiggedDoll> dolls;
    for (const char* name : {"velvetine", "boltessa", "howlina", "tidelle", "osiria", "glacia", "stonar", "fangor"})
      dolls.emplace_back(name, clip, -2.45f + 0.7f * float(dolls.size()));
    return dolls;
  }
  void Picture(const std::string& name) const {
    const char* folder = std::getenv("PICTURES");
    if (!folder) return;
    Eye->Render();
    Files::Write(folder + ("/" + name + ".png"), EncodePicture(Eye->Target()->Pixels(), PictureFormat::Png));
  }
};
}  // namespace

TEST_F(RiggedDolls, RestTheirHandsOnTheLapWhileTheyBreathe) {
  const std::vector<RiggedDoll> dolls = All("Sitting");
  for (const RiggedDoll& doll : dolls) doll.Rigged.GetComponent<Animator>()->SetFloat("Attached", 1);
  for (int i = 0; i < 30; ++i) Frame();
  Picture("seated");
  for (int i = 0; i < 120; ++i) {
    Frame();
    for (const RiggedDoll& doll : dolls)
      EXPECT_LT(glm::distance(doll.Bones.at("Hand_L_skn")->Position(), doll.Rigged.Find("Hips/LeftLap")->Position()),
                0.01f)
          << doll.Body.Name() << " at " << i;
  }
  for (const RiggedDoll& doll : dolls) doll.Rigged.GetComponent<Animator>()->SetFloat("Attached", 0);
  for (int i = 0; i < 30; ++i) Frame();
  EXPECT_EQ(dolls[0].Rigged.Find("LeftHand")->GetComponent<RigConstraint>()->Weight, 0) << "free again";
}

TEST_F(RiggedDolls, LookUpWhenTheyAreCarried) {
  const std::vector<RiggedDoll> dolls = All("Dangling");
  const auto rise = [&](size_t i) { return (dolls[i].Bones.at("Head_skn")->Rotation() * Vec3(0, 0, 1)).y; };
  Frame();
  const float before = rise(0);
  for (const RiggedDoll& doll : dolls) doll.Rigged.GetComponent<Animator>()->SetTrigger("DragStart");
  for (int i = 0; i < 30; ++i) Frame();
  Picture("carried");
  for (size_t i = 0; i < dolls.size(); ++i) EXPECT_GT(rise(i), before + 0.15f) << dolls[i].Body.Name();
}

TEST_F(RiggedDolls, LookAtTheChildWhileTheirHeadsTilt) {
  const auto tell = [](const std::string& event, const Ref<Animator>& animator) {
    Packaged::Find<ScriptableAnimatorStateEvent>("dolls/events/" + event)->Invoke({.Animator = animator});
  };
  const Ref<SceneObject> doll = Copy(Packaged::Find<Template>("dolls/fangor/body")->Root());
  const auto player = doll->GetComponent<Animator>();
  player->SetEnabled(false);
  const Ref<SceneObject> eye =
      doll->Find("Root_skn/Spine_01_skn/Spine_02_skn/Spine_03_skn/Neck_skn/Head_skn/Eye_L_skn");
  const Quat rest = eye->LocalRotation();
  const auto strays = [&] {  // of 20 degrees, which a clip would turn it
    for (int i = 0; i < 30; ++i) {
      eye->SetLocalRotation(rest * FromAngles({0, 20, 0}));
      Frame();
    }
    return AngleBetween(eye->LocalRotation(), rest);
  };
  EXPECT_NEAR(strays(), 20, 0.1f);
  tell("StartEyeBlendHeadTilt", {});
  EXPECT_NEAR(strays(), 20, 0.1f) << "another doll's";
  tell("StartEyeBlendHeadTilt", player);
  EXPECT_NEAR(strays(), 10, 0.1f);
  tell("StopEyeBlend", player);
  EXPECT_NEAR(strays(), 20, 0.1f);
}
