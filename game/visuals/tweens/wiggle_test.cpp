#include <gtest/gtest.h>

#include "game/core/game_run_fixture.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/set_field_fixture.h"
#include "game/core/time/pause_manager.h"
#include "game/visuals/tweens/landing.h"
#include "game/visuals/tweens/wiggle.h"

TEST(Wiggle, HopsOnceAtATimeAndEndsWhereItBegan) {
  GameRun game;
  SceneObject& globe = SceneObject::Create("Globe");
  SceneObject& glass = SceneObject::Create("Glass", globe);
  const Vec3 place(0.1f, 0.2f, 0.3f), scale(1, 1.5f, 1);
  glass.SetLocalPosition(place);
  glass.SetLocalScale(scale);
  Wiggle& wiggle = glass.AddComponent<Wiggle>();
  Object listener;
  int told = 0;
  GameEventDispatcher::AddEventHandler<WiggleGameEvent>(
      &listener, [&](const WiggleGameEvent& event) { told += event.WiggledRootObject == globe; });
  wiggle.Do();
  game.Frames(12);
  wiggle.Do();
  EXPECT_EQ(told, 1);
  EXPECT_GT(glass.LocalPosition().y, place.y);
  EXPECT_LT(glass.LocalScale().y, scale.y);

  PauseManager::Instance().Pause();
  const Vec3 held = glass.LocalPosition();
  game.Frames(60);
  EXPECT_EQ(glass.LocalPosition(), held);
  PauseManager::Instance().Resume();
  game.Frames(20);
  EXPECT_EQ(glass.LocalPosition(), place);
  EXPECT_EQ(glass.LocalScale(), scale);

  wiggle.Do();
  game.Frames(10);
  DestroyNow(Ref<Object>(wiggle));
  EXPECT_EQ(glass.LocalPosition(), place) << "half a hop is not left behind";
  EXPECT_EQ(told, 2);
}

TEST(Landing, MovesAfterAFallAndLeavesTheModelAsItWas) {
  GameRun game;
  SceneObject& pot = SceneObject::Create("Pot");
  SceneObject& model = SceneObject::Create("Model", pot);
  model.SetLocalPose({{0.1f, 0.2f, 0.3f}, FromAngles({0, 30, 0}), {1, 2, 1}});
  const Pose rest = model.LocalPose();
  Landing& landing = pot.AddComponent<Landing>();
  SetField(landing, "Transform", Ref<SceneObject>(model));
  const Handle<LandingManner> manner = MakeAsset<LandingManner>();
  manner->Hop = 0.1f, manner->Tilt = 9, manner->Sink = 0.2f;
  SetField(landing, "Manner", manner);

  landing.Fall();
  landing.Land();
  game.Frames(3);
  EXPECT_EQ(model.LocalPose(), rest) << "it has only found its place";
  for (const bool isTaken : {false, true}) {
    landing.Fall();
    game.Frames(12);
    landing.Land();
    game.Frames(8);
    EXPECT_NE(model.LocalPose(), rest);
    isTaken ? landing.Finish() : game.Frames(90);
    EXPECT_EQ(model.LocalPose(), rest);
  }
  landing.HopFrom({1, 0, -1});
  EXPECT_NEAR(model.Position().x, 1, 1e-4) << "nobody sees it in its place first";
  DestroyNow(Ref<Object>(landing));
  EXPECT_EQ(model.LocalPose(), rest);
}
