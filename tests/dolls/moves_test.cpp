// The moves of all dolls, as their controller plays them.
#include <gtest/gtest.h>

#include <filesystem>

#include "animation/animator.h"
#include "assets/assets.h"
#include "assets/template.h"
#include "data/files.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "render/render_fixture.h"
#include "render/renderer.h"

namespace {
struct Moves : testing::Test, RenderFixture {
  Moves() {
    Files::UsePackaged((std::filesystem::canonical("/proc/self/exe").parent_path() / "data").string());
    SceneObject& doll = Copy(Packaged::Find<Template>("dolls/velvetine/velvetine.glb")->Root());
    Body = doll.AddComponent<Animator>();
    Body->SetController(Packaged::Find<Controller>("dolls/doll"));
    Frame();
  }
  template <class F>
  static bool IsSoon(F is) {
    for (int i = 0; i < 90 && !is(); ++i) Frame();
    return is();
  }
  Ref<Animator> Body;
};
}  // namespace

TEST_F(Moves, OfEachToyEndWithIt) {
  const int layer = Body->FindLayer("Meals");
  const auto isEmpty = [&] { return Body->CurrentState(layer).Is("Empty") && !Body->NextState(layer); };
  constexpr int MoreThanThereAre = 12;
  for (int toy = 0; toy < MoreThanThereAre; ++toy) {
    Body->SetInt("HeldToy", toy);
    Body->SetBool("IsPlaying", true);
    EXPECT_TRUE(IsSoon([&] { return !isEmpty(); })) << toy;
    Body->SetBool("IsPlaying", false);
    EXPECT_TRUE(IsSoon(isEmpty)) << toy;
  }
}

TEST_F(Moves, GreetWhileATalkFadesOut) {
  const int layer = Body->FindLayer("Reactions");
  Body->SetBool("InCompany", true);
  Body->SetTrigger("Talk");
  ASSERT_TRUE(IsSoon([&] { return Body->CurrentState(layer).Is("Talking") && Body->NextState(layer).Is("Empty"); }));
  Body->SetTrigger("Greet");
  EXPECT_TRUE(IsSoon([&] { return Body->CurrentState(layer).Is("Wave"); })) << "only its legs greet";
}

TEST_F(Moves, LeaveEarsInTheHolesOfAHatAndTailsBelowWings) {
  const auto furthest = [&](const char* bone) {
    const Ref<SceneObject> moved = Body->OwnObject().Find(bone);
    Body->SetTrigger("NewShoes");
    float cosine = 1;
    for (int i = 0; i < 60; ++i) {
      Frame();
      cosine = std::min(cosine, std::abs(moved->LocalPose().Rotation.w));
    }
    return glm::degrees(2 * std::acos(cosine));
  };
  const auto putOn = [&](const char* piece) {
    for (const Ref<Renderer>& renderer : Copy(Packaged::Find<Template>(piece)->Root()).GetAllBelow<Renderer>())
      if (const auto tags = renderer->GetComponent<SceneObjectTags>())
        TagAnimations::ProcessTags(*Body, tags->Tags(), *Packaged::Find<TagAnimatorAsset>("dolls/ClothesAnimations"));
  };
  const char *ear = "Root_skn/Spine_01_skn/Spine_02_skn/Spine_03_skn/Neck_skn/Head_skn/Ear_L_01_skn",
             *tail = "Root_skn/Hips_skn/Tail_01_skn";
  EXPECT_GT(furthest(ear), 15);
  putOn("clothes/hats/top_hat_velvetine");
  EXPECT_LT(furthest(ear), 5);
  putOn("clothes/capes/fairy_wings");
  EXPECT_LT(furthest(tail), 30) << "hers is low";
  putOn("dolls/osiria/body");
  EXPECT_GT(furthest(tail), 40);
}
