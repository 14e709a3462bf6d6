#include <gmock/gmock.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/interaction/containers/container.h"
#include "object/log.h"
#include "scene/scenes.h"

namespace {
constexpr const char* Cupboard = R"({
  "active": false,
  "components": { "Container": {}, "ContainerContentsToggle": { "Contents": ["Toys"] } },
  "children": {
    "Door": { "rotation": [0, 10, 0], "components": { "RotatingHinge": { "OpenedLocalRotation": [0, 100, 0] } } },
    "Drawer": { "position": [0, 1, 0], "components": {
      "MovingHinge": { "OpenedLocalPosition": [0, 1, 2], "AnimationDuration": 0.5 } } },
    "Toys": {} } })";

struct ContainerTest : testing::Test {
  GameRun Game;
  std::shared_ptr<GenericData> Saved = std::make_shared<GenericData>();
  std::string Heard;

  Container& Put() {
    SceneObject& object = PutObject("Cupboard", Cupboard);
    Container& container = *object.GetComponent<Container>();
    container.SetData(Saved);
    container.StatusChanged.Add(&container,
                                [this](Ref<Container> changed) { Heard += std::to_string(int(changed->Status())); });
    object.SetActive(true);
    GameRun::Frames(1);
    return container;
  }
  static float DoorAngle(const Container& container) { return container.OwnObject().Find("Door")->LocalAngles().y; }
  static float DrawerPull(const Container& container) {
    return container.OwnObject().Find("Drawer")->LocalPosition().z;
  }
};
}  // namespace

TEST_F(ContainerTest, OpensAllItsHingesAndShutsThemHalfWay) {
  Container& container = Put();
  const SceneObject& toys = *container.OwnObject().Find("Toys");
  EXPECT_FALSE(toys.IsActive());
  container.Open();
  container.Open();
  EXPECT_TRUE(toys.IsActive());
  GameRun::Frames(4, 0.1f);
  EXPECT_NEAR(DoorAngle(container), 100, 0.01f);
  EXPECT_EQ(container.Status(), ContainerStatus::Opening);  // the drawer takes longer
  container.Toggle();
  EXPECT_EQ(Saved->Get<int32_t>("Status"), 0);
  GameRun::Frames(8, 0.1f);
  EXPECT_NEAR(DoorAngle(container), 10, 0.01f);
  EXPECT_EQ(DrawerPull(container), 0);
  EXPECT_FALSE(toys.IsActive());
  EXPECT_EQ(Heard, "0310");  // Closed, Opening, Closing, Closed
}

TEST_F(ContainerTest, IsFoundOpenUntilTheRoomIsLeft) {
  Container& first = Put();
  first.Open();
  DestroyNow(first.OwnObject());

  Container& again = Put();
  EXPECT_EQ(again.Status(), ContainerStatus::Opened);
  EXPECT_NEAR(DoorAngle(again), 100, 0.01f);
  EXPECT_EQ(DrawerPull(again), 2);

  Scenes::SetActive(Scenes::Create("Another"));
  Container& later = Put();
  EXPECT_EQ(later.Status(), ContainerStatus::Closed);
  EXPECT_NEAR(DoorAngle(later), 10, 0.01f);
}

TEST_F(ContainerTest, HingesThatOpenBeforeTheirFirstFrameDoNotSwing) {
  SceneObject& door =
      PutObject("Door", R"({ "components": { "RotatingHinge": { "OpenedLocalRotation": [0, 90, 0] } } })");
  door.GetComponent<RotatingHinge>()->Open();
  GameRun::Frames(2);
  EXPECT_NEAR(door.LocalAngles().y, 90, 0.01f);
}

TEST_F(ContainerTest, ALidThatAClipMovesSaysItselfWhenItIsOpen) {
  SceneObject& chest = PutObject("Chest", R"({ "active": false, "components": { "Container": {} } })");
  Container& container = *chest.GetComponent<Container>();
  container.SetData(Saved);
  chest.SetActive(true);
  container.Open();
  GameRun::Frames(3);
  EXPECT_EQ(container.Status(), ContainerStatus::Opening);
  container.OnHingesOpened();
  EXPECT_EQ(container.Status(), ContainerStatus::Opened);
  container.Close();
  container.OnHingesClosed();
  EXPECT_EQ(container.Status(), ContainerStatus::Closed);
}

TEST_F(ContainerTest, ItsDataIsChecked) {
  constexpr const char* Two = R"({ "components": { "CompositeObject": {} }, "children": {
    "Left": { "children": { "Door": { "components": { "Container": {}, "MovingHinge": {} } } } },
    "Right": { "children": { "Door": { "components": { "Container": {}, "MovingHinge": {} } } } } } })";
  EXPECT_THAT(MistakesIn("Box", Two), testing::SizeIs(2));
}

TEST_F(ContainerTest, TwoDoorsOfAPropAreSavedApart) {
  SceneObject& fridge = PutObject("Fridge", R"({ "active": false, "components": { "CompositeObject": {} }, "children": {
    "Door": { "components": { "Container": {}, "RotatingHinge": {} } },
    "FreezerDoor": { "components": { "Container": {}, "RotatingHinge": {} } } } })");
  for (const Ref<Container>& door : fridge.GetAllBelow<Container>(Inactive::Include)) door->SetData(Saved);
  fridge.SetActive(true);
  fridge.Find("FreezerDoor")->GetComponent<Container>()->Open();
  EXPECT_FALSE(Saved->HasKey("Status"));
  EXPECT_EQ(Saved->Get<int32_t>("Status_FreezerDoor"), 2);
}
