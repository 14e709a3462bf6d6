// What a floor does around its stage.
#include <gmock/gmock.h>

#include "animation/camera_rig.h"
#include "data/crypto.h"
#include "game/characters/character_proxy_data.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/dollhouse_service.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/proxies/proxy_data_utility.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/theatre/stage.h"
#include "game/ui/flow/curtain_fixture.h"
#include "game/ui/flow/view.h"
#include "input/input.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

namespace {
struct TestStage : Component, IStage {
  int Saves = 0;
  std::string Name = "6f0e2b1c-0000-4000-8000-000000000001";
  Ref<StageProbe> Marker;
  std::vector<Ref<IStageSpawnPoint>> Points;

  const std::string& Guid() const override { return Name; }
  Ref<IStageProbe> Probe() const override { return Marker; }
  void Load() override {}
  void Save(bool isRecursive) override { Saves += isRecursive; }
  void Unload() override {}
  void Add(StageLayer&) override {}
  void Remove(StageLayer&) override {}
  void Add(IStageSpawnPoint& point) override { Points.emplace_back(point); }
  void Remove(IStageSpawnPoint& point) override { std::erase(Points, Ref<IStageSpawnPoint>(point)); }
  Ref<IStageLayer> TryGetLayerByID(std::string_view) const override { return {}; }
  Ref<IStageSpawnPoint> TryGetSpawnPoint(std::string_view id) const override {
    for (const auto& point : Points)
      if (point && point->ID() == id) return point;
    return {};
  }
};

struct FloorTest : testing::Test {
  KeptProfile Kept;
  ProfileRun Game{Kept.Folder};
  Ref<TestStage> Stage;
  FloorTest() {
    SceneObject& floor =
        PutObject("Floor", R"({ "components": { "Dollhouse": {}, "TestStage": {}, "StageProbe": {} } })");
    Stage = floor.GetComponent<TestStage>();
    Stage->Marker = floor.GetComponent<StageProbe>();
    CoreServices::Own<ITheatreService>(std::make_unique<TheatreService>()).SetActiveStage(Stage);
  }
};
}  // namespace

TYPE(TestStage, "Test.Dollhouse.TestStage") { type.Base<Component>(); }

TEST_F(FloorTest, IsPlayedInOnceItHasLoaded) {
  PutObject("Play", R"({
    "components": { "DollhouseContextManager": {},
                    "RegistryEntryBehaviour": { "Entries": [{ "Key": "StageCamera", "Value": "Eye" }] } },
    "children": { "Eye": { "components": { "Camera": { "enabled": false } } } } })");
  const auto contexts = CoreServices::Get<IStageContextService>();
  EXPECT_TRUE(contexts->IsActive({"Loading"}));
  Stage->Loaded(Stage);
  Stage->Loaded(Stage);
  EXPECT_EQ(contexts->Contexts().size(), 1);
  EXPECT_TRUE(contexts->IsActive({"Dollhouse"}));
  EXPECT_TRUE(Scenes::FindAll<Camera>()[0]->IsEnabled());
}

TEST_F(FloorTest, TheViewBeginsBeforeTheProbe) {
  for (const auto& [probe, position] : {std::pair(1.0f, 5.0f), {-9, 0}, {90, 8}}) {
    Stage->Marker->SetPosition({probe, 0, 0});
    SceneObject& rig = PutObject("Rig", R"({
      "components": { "DollhouseCameras": { "ProbesParent": "Virtual", "CameraTransform": "Eye",
                                            "DollyVirtualCamera": "Virtual" } },
      "children": {
        "Path": { "components": { "DollyPath": { "Points": [[-4, 2, -6], [4, 2, -6]] } } },
        "Virtual": { "components": { "VirtualCamera": {}, "TrackedDolly": { "Path": "../Path" } } },
        "Eye": { "position": [0, 2, -6] } } })");
    EXPECT_EQ(rig.Find("Virtual")->GetComponent<TrackedDolly>()->Position, position);
    EXPECT_EQ(rig.Find("Eye")->Position(), (Vec3{probe, 2, -6}));
    GameRun::Frames(1);
    EXPECT_EQ(Stage->Marker->OwnObject().Parent(), rig.Find("Virtual"));
    EXPECT_EQ(Stage->Marker->Position().x, probe);
    Stage->Marker->SetParent({}, Keep::World);
    DestroyNow(rig);
  }
}

TEST_F(FloorTest, IsSavedAMinuteAfterTheLastTouchAndAfterTwoMinutesOfPlay) {
  PutObject("Saving", R"({ "components": { "StageSaving": {} } })");
  const auto touch = [](DeviceEvent::Kind kind) {
    Input::Feed({.Is = kind, .Position = {10, 10}, .Finger = 7});
    GameRun::Frames(1, 1);
  };
  GameRun::Frames(100, 1);
  EXPECT_EQ(Stage->Saves, 0);
  touch(DeviceEvent::TouchBegan);
  touch(DeviceEvent::TouchEnded);
  GameRun::Frames(58, 1);
  touch(DeviceEvent::TouchBegan);
  touch(DeviceEvent::TouchEnded);
  GameRun::Frames(58, 1);
  EXPECT_EQ(Stage->Saves, 0);
  GameRun::Frames(100, 1);
  EXPECT_EQ(Stage->Saves, 1);

  for (int second = 0; second < 119; ++second)
    touch(second % 20 == 0 ? DeviceEvent::TouchBegan : DeviceEvent::TouchMoved);
  EXPECT_EQ(Stage->Saves, 1);
  for (int second = 0; second < 10; ++second) touch(DeviceEvent::TouchMoved);
  EXPECT_EQ(Stage->Saves, 1) << "a finger is still down";
  touch(DeviceEvent::TouchEnded);
  GameRun::Frames(1, 1);
  EXPECT_EQ(Stage->Saves, 2) << "play without a pause";

  touch(DeviceEvent::TouchBegan);
  GameRun::Frames(600, 1);
  EXPECT_EQ(Stage->Saves, 4) << "a palm rests on the screen";
}

TEST_F(FloorTest, WhatThereIsOnlyOneOfComesFromWhereverItWas) {
  PutObject("Ground", R"({ "components": { "BoxCollider": { "Size": [9, 2, 9] } } })");
  PutObject("Door", R"({ "position": [1, 5, 0], "components": {
    "DollhouseSpawnPoint": { "ID": "Door", "ClampToFloor": true } } })");
  const auto service = CoreServices::Get<DollhouseService>();
  const SerializableGuid doll(GuidOfPath("dolls/owl")), hat(GuidOfPath("hat")), sofa(GuidOfPath("sofa"));
  const auto make = [](const SerializableGuid& id) {
    auto data = std::make_shared<CharacterProxyData>();
    data->ID = id;
    data->AssetReference = AssetRef<>(GuidOfPath("content"));
    return data;
  };
  const auto record = make(doll);
  record->Scale = {2, 2, 2};
  record->RootID = sofa;
  record->IsAutonomous = true;
  record->ChildrenData = {make(hat)};
  record->Children = {{hat, {}}};
  ProxyDataUtility::WriteData(doll, *record);

  EXPECT_FALSE(service->Spawn({doll, AssetRef<>(doll.Id())}, "Nowhere"));
  const auto spawning = service->Spawn({doll, AssetRef<>(doll.Id())}, "Door");
  ASSERT_TRUE(spawning);
  EXPECT_NEAR(spawning->Position.y, 1.01f, 1e-4f);
  const auto moved = ProxyDataUtility::ReadData<CharacterProxyData>(doll);
  EXPECT_EQ(moved->Position, spawning->Position);
  EXPECT_EQ(moved->Scale, Vec3(1));
  EXPECT_FALSE(moved->RootID || moved->IsAutonomous);
  EXPECT_EQ(moved->StageGuid, Stage->Name);
  EXPECT_EQ(dynamic_cast<CharacterProxyData&>(*moved->ChildrenData.at(0)).StageGuid, Stage->Name);

  ProxyDataUtility::WriteData(doll, *record);
  service->Spawn({doll, AssetRef<>(hat.Id())}, "Door");  // one of many: its record is left alone
  EXPECT_EQ(ProxyDataUtility::ReadData(doll)->Scale, Vec3(2));
}

TEST_F(FloorTest, ItsNarratorComesBackWhenTheNextFloorDoesNotOpen) {
  Curtain curtain;
  const Ref<ViewComponent> narrator =
      PutObject("Narrator", R"({ "components": { "StageVoiceovers": {} } })").GetComponent<ViewComponent>();
  curtain.HideScreen();
  curtain.ShowScreen();
  narrator->OnFocusGain();
  EXPECT_FALSE(narrator->IsEnabled());
  curtain.HideScreen();
  EXPECT_TRUE(narrator->IsEnabled());
}
