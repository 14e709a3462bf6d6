#include <gtest/gtest.h>

#include "game/core/game_run_fixture.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/set_field_fixture.h"
#include "game/core/time/pause_manager.h"
#include "game/visuals/tweens/landing.h"
#include "game/visuals/tweens/sway.h"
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

  Wiggle& lamp = glass.AddComponent<Wiggle>();
  SetField(lamp, "SoundsItself", true);
  lamp.Do();
  game.Frames(10);
  EXPECT_GT(glass.LocalPosition().y, place.y);
  EXPECT_EQ(told, 2) << "it would be heard twice";
}

TEST(Wiggle, WhatHangsAnswersEachTapWhileItSwings) {
  GameRun game;
  SceneObject& towel = SceneObject::Create("Towel");
  Wiggle& wiggle = towel.AddComponent<Wiggle>();
  SetField(wiggle, "Hangs", true);
  Object listener;
  int told = 0;
  GameEventDispatcher::AddEventHandler<WiggleGameEvent>(&listener, [&](const WiggleGameEvent&) { ++told; });
  for (const int taps : {1, 1, 2, 2, 3}) {
    wiggle.Do();
    EXPECT_EQ(told, taps);
    game.Frames(15);
  }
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

TEST(Wiggle, TakesAlongWhatLiesInTheThingUntilThatMovesByItself) {
  GameRun game;
  SceneObject& basket = SceneObject::Create("Basket");
  SceneObject& carrot = SceneObject::Create("Carrot", SceneObject::Create("Hold", basket));
  const auto wiggle = [](SceneObject& thing) -> Wiggle& {
    SceneObject& model = SceneObject::Create("Model", thing);
    model.SetLocalPose({{0.1f, 0, 0.3f}, FromAngles({0, 30, 0}), {1, 2, 1}});
    SetField(thing.AddComponent<Wiggle>(), "Transform", Ref<SceneObject>(model));
    return *thing.GetComponent<Wiggle>();
  };
  Wiggle &hop = wiggle(basket), &ownHop = wiggle(carrot);
  const Ref<SceneObject> model = carrot.Find("Model");
  const Pose rest = model->LocalPose();
  hop.Do();
  game.Frames(14);
  const float height = basket.Find("Model")->Position().y;
  EXPECT_GT(height, 0.02f);
  EXPECT_NEAR(model->Position().y, height, 1e-4);
  ownHop.Do();
  EXPECT_EQ(model->LocalPose(), rest);
  game.Frames(60);
  EXPECT_EQ(model->LocalPose(), rest);

  hop.Do();
  game.Frames(14);
  EXPECT_NE(model->LocalPose(), rest);
  game.Frames(60);
  EXPECT_EQ(model->LocalPose(), rest);

  Landing& landing = carrot.AddComponent<Landing>();
  SetField(landing, "Transform", model);
  landing.HopFrom({1, 0, 0});
  hop.Do();  // it leaves alone what is on its way, also when that sets out again
  landing.HopFrom({1, 0, 0});
  game.Frames(60);
  EXPECT_EQ(model->LocalPose(), rest);
}

TEST(Wiggle, AStackIsAtRestWhicheverOfItMovedFirst) {
  GameRun game;
  std::vector<Ref<Wiggle>> stack;  // a table, a plate, an apple
  std::vector<Ref<SceneObject>> models;
  for (Ref<SceneObject> below; stack.size() < 3;) {
    SceneObject& thing = SceneObject::Create("Thing", below);
    models.push_back(SceneObject::Create("Model", thing));
    stack.push_back(thing.AddComponent<Wiggle>());
    SetField(*stack.back(), "Transform", models.back());
    below = thing;
  }
  for (const auto& [first, second] : {std::pair(0, 1), std::pair(1, 0), std::pair(1, 2), std::pair(2, 0)}) {
    stack[size_t(first)]->Do();
    game.Frames(14);
    stack[size_t(second)]->Do();
    game.Frames(60);
    for (const Ref<SceneObject>& model : models) EXPECT_EQ(model->LocalPose(), Pose()) << first << second;
  }
}

// Its model is its only child.
static Landing& PutLanding(const char* name) {
  SceneObject& thing = SceneObject::Create(name);
  Landing& landing = thing.AddComponent<Landing>();
  SetField(landing, "Transform", Ref<SceneObject>(SceneObject::Create("Model", thing)));
  return landing;
}

TEST(Landing, HopsOnToWhereItsThingIsMovedMeanwhile) {
  GameRun game;
  Landing& landing = PutLanding("Slice");
  SceneObject &slice = landing.OwnObject(), &model = slice.Child(0);
  landing.PartFrom({-1, 0, 0});
  game.Frames(6);
  const Vec3 seen = model.Position();
  ASSERT_GT(seen.y, 0.01f);
  landing.Fall();
  slice.SetPosition({0.2f, 0, 0});
  landing.Land();
  EXPECT_NEAR(model.Position().y, seen.y, 0.01) << "it does not drop out of its hop";
  EXPECT_NEAR(model.Position().x, seen.x, 0.1);
  game.Frames(30);
  EXPECT_EQ(model.Position(), slice.Position());
}

TEST(Landing, PaperIsAtRestWhereItLies) {
  GameRun game;
  Landing& landing = PutLanding("Letter");
  SceneObject &letter = landing.OwnObject(), &model = letter.Child(0);
  const Handle<LandingManner> manner = MakeAsset<LandingManner>();
  manner->Flutter = 0.06f, manner->Tilt = 20;
  SetField(landing, "Manner", manner);
  landing.Fall();
  game.Frames(27);
  const float aside = model.Position().x;
  EXPECT_GT(std::abs(aside), 0.01f);
  landing.Land();
  EXPECT_NEAR(model.Position().x, aside, 0.01) << "it slides from where it came down";
  game.Frames(40);
  EXPECT_EQ(model.LocalPose(), Pose());
}

TEST(Sway, MovesWhatHangsInItsBoxAndLeavesTheRoomAsItWas) {
  GameRun game;
  SceneObject& room = SceneObject::Create("Room");
  const Handle<Mesh> mesh = MakeAsset<Mesh>();
  // A wall, and a flag before it.
  mesh->SetVertices({{-2, 0, 0}, {-2, 2, 0}, {2, 2, 0}, {0, 1.5f, 0.1f}, {0.1f, 1.3f, 0.1f}, {0.2f, 1.5f, 0.1f}});
  mesh->SetIndices(0, {0, 1, 2});
  mesh->SetIndices(1, {3, 4, 5});
  MeshRenderer& wall = room.AddComponent<MeshRenderer>();
  wall.SetMesh(mesh);
  wall.SetMaterials({MakeAsset<Material>(), MakeAsset<Material>()});
  const std::vector<Vec3> flag(mesh->Vertices().begin() + 3, mesh->Vertices().end());

  Sway& sway = SceneObject::Create("Flags").AddComponent<Sway>();
  SetField(sway, "Of", Ref<MeshRenderer>(wall));
  SetField(sway, "Manner", SwayManner::Flags);
  SetField(sway, "Center", Vec3(0, 1.4f, 0.1f));
  SetField(sway, "Size", Vec3(1, 0.4f, 0.1f));
  sway.Touch({}, std::make_shared<PointerEvent>());
  ASSERT_EQ(room.ChildCount(), 1);
  const MeshRenderer& cloth = *room.Child(0).GetComponent<MeshRenderer>();
  EXPECT_EQ(cloth.GetMesh()->Vertices(), flag) << "nothing jumps";
  EXPECT_EQ(cloth.Materials(), std::vector{wall.Materials()[1]});
  EXPECT_EQ(wall.GetMesh()->Indices(0).size(), 3u);
  EXPECT_TRUE(wall.GetMesh()->Indices(1).empty()) << "it is drawn once";
  EXPECT_EQ(mesh->Indices(1).size(), 3u) << "others show the same mesh";
  game.Frames(15);
  EXPECT_NE(cloth.GetMesh()->Vertices(), flag);
  sway.Touch({}, std::make_shared<PointerEvent>());
  game.Frames(300);
  EXPECT_EQ(cloth.GetMesh()->Vertices(), flag) << "back at rest";
}
