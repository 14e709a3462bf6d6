// What the workbench's pages show and a picture does not tell.
#include <gmock/gmock.h>

#include "animation/animator.h"
#include "assets/assets.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/animators/animator_overrides.h"
#include "game/workbench/shelf.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

TEST(WorkbenchTest, TheLidGoesOnWhereItWasWithAnotherControllerAndGetsItsOwnClipsBack) {
  PackedGame game({.StartScene = "Pages"});
  ASSERT_EQ(PackedGame::Settle(), "WORKBENCH_PAGES");
  const SceneObject& page = Scenes::FindAll<Shelf>().at(0)->OwnObject();
  const SceneObject &snapshot = *page.Find("snapshot"), &lid = *snapshot.Find("Box/Lid");
  const Animator& animator = *lid.GetComponent<Animator>();
  const Handle<Controller> first = animator.GetController();
  const auto angle = [&] { return AngleBetween(lid.LocalRotation(), {1, 0, 0, 0}); };
  snapshot.GetComponent<AnimatorHandler>()->SetTrigger("LidOpen");
  for (int i = 0; i < 60 && animator.GetController() == first; ++i) PackedGame::Frames(1);
  const float before = angle();
  EXPECT_GT(before, 40);
  PackedGame::Frames(1);
  EXPECT_NEAR(angle(), before, 6);
  PackedGame::Frames(60);
  EXPECT_GT(angle(), 90);

  AnimatorClipOverrides& overrides = *page.Find("clips")->GetComponent<AnimatorClipOverrides>();
  const Handle<Controller> own = page.Find("clips/Box/Lid")->GetComponent<Animator>()->GetController();
  const std::vector<Handle<AnimationClip>> clips = own->Clips();
  const AssetRef<AnimatorClipOverridesAsset> lively(
      Packaged::Find<AnimatorClipOverridesAsset>("Workbench/lid/Lively")->Id());
  lively.Load().Wait();
  for (int i = 0; i < 2; ++i) overrides.PushOverrides(lively);
  EXPECT_NE(own->Clips(), clips);
  overrides.PopOverrides();
  EXPECT_NE(own->Clips(), clips);
  overrides.PopOverrides();
  EXPECT_EQ(own->Clips(), clips);
}
