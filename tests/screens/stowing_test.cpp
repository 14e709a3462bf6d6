// Whatever a child puts behind a door or into a drawer.
#include <gmock/gmock.h>

#include <algorithm>

#include "data/files.h"
#include "game/interaction/containers/container.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "render/renderer.h"
#include "tests/screens/empty_hall.h"

using ::testing::Gt;
using ::testing::IsEmpty;
using ::testing::SizeIs;

namespace {
constexpr const char* Furniture[] = {"kitchen_cupboard/kitchen_cupboard",
                                     "kitchen_cupboard/kitchen_sink",
                                     "fridge/fridge",
                                     "lockers/lockers",
                                     "desk/desk",
                                     "vanity/vanity",
                                     "workbench/workbench"};
constexpr const char* Toys[] = {"fruit/apple",       "mug/mug",
                                "crockery/plate",    "pans/pot",
                                "jars/tea_jar",      "fruit/banana",
                                "larder/egg",        "baking/cookie",
                                "toys/dot_block",    "books/story_book",
                                "tools/screwdriver", "magic/candle",
                                "household/present", "vanity_things/lipstick",
                                "lamps/lantern"};
constexpr Vec3 Before{-1.2f, 0, 0.5f}, Stands{0.3f, 0, 1.7f};

// One of each kind: all three lockers have the same.
std::vector<Ref<Surface>> BoardsIn(const SceneObject& furniture) {
  std::vector<Ref<Surface>> boards;
  const auto boxOf = [](const Surface& board) { return board.GetComponent<Collider>()->WorldBounds(); };
  for (const Ref<Surface>& board : furniture.GetAllBelow<Surface>()) {
    const auto isAlike = [&](const Ref<Surface>& other) {
      return glm::distance(boxOf(*other).Size(), boxOf(*board).Size()) < 0.001f &&
             std::abs(boxOf(*other).Center.y - boxOf(*board).Center.y) < 0.001f;
    };
    if (Surface::WallsAround(board->OwnObject()) && std::ranges::none_of(boards, isAlike)) boards.push_back(board);
  }
  return boards;
}

void TapAt(Vec2 place) {
  FeedFinger(DeviceEvent::TouchBegan, place);
  FeedFinger(DeviceEvent::TouchEnded, place);
  PackedGame::Frames(15, HallFrame);
}

void Tap(const Container& door) {
  const bool wasOpen = door.IsOpen();
  TapAt(Camera::Main()->WorldToScreen(door.GetComponent<Collider>()->WorldBounds().Center));
  EXPECT_NE(door.IsOpen(), wasOpen) << GetRelativePath(door.OwnObject()) << " does not answer";
}

// Who shuts it: the drawer that it is in, or the door before it.
Ref<Container> ClosureOf(const Surface& board, const SceneObject& furniture) {
  if (const Ref<Container> drawer = board.GetAbove<Container>()) return drawer;
  const Vec3 place = board.GetComponent<Collider>()->WorldBounds().Center;
  Ref<Container> nearest;
  float least = 9;
  for (const Ref<Container>& door : furniture.GetAllBelow<Container>()) {
    if (door->GetBelow<Surface>()) continue;
    const Bounds leaf = door->GetComponent<Collider>()->WorldBounds();
    const float way = glm::length(glm::max(glm::abs(place - leaf.Center) - leaf.Extents, Vec3()) * Vec3(1, 1, 0));
    if (way < least) nearest = door, least = way;
  }
  return nearest;
}

std::string WhatShowsOf(const Thing& thing) {
  constexpr float Flat = 0.001f;  // its blob
  for (const auto& enclosure : Scenes::FindAll<ContainerEnclosure>()) {
    const std::optional<Enclosure::Walls> walls = enclosure->Shut();
    if (!walls || !walls->Around.Contains(thing.Shape()->WorldBounds().Center)) continue;
    for (const Ref<MeshRenderer>& part : thing.GetAllBelow<MeshRenderer>())
      if (part->WorldBounds().Size().y > Flat && !walls->Hide(part->WorldBounds()))
        return part->OwnObject().Name() + " sticks out";
    return FindGrip(thing) ? "can be touched" : "";
  }
  return "is not shut in";
}
}  // namespace

struct Stowing : testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(All, Stowing, testing::ValuesIn(Furniture), [](const auto& furniture) {
  const std::string name = furniture.param;
  return name.substr(name.rfind('/') + 1);
});

TEST_P(Stowing, HidesWhatFitsAndGivesItBack) {
  PackedGame game({.StartScene = "MainFloor"});
  EnterHall();
  TakeAway(ThingsInHall());
  SceneObject& furniture = PutInHall(GetParam(), Stands);
  const std::vector<Ref<Surface>> boards = BoardsIn(furniture);
  ASSERT_THAT(boards, SizeIs(Gt(0u)));
  for (const Ref<Surface>& board : boards) {
    Container& closure = *ClosureOf(*board, furniture);
    Tap(closure);
    int stowed = 0;
    for (const char* name : Toys) {
      SCOPED_TRACE(GetRelativePath(board->OwnObject(), furniture) + ", " + name);
      const Ref<Thing> thing = PutInHall(name, Before).GetComponent<Thing>();
      LetGoAt(board->GetComponent<Collider>()->WorldBounds().Center + Vec3(0, 0.03f, 0), thing->OwnObject());
      PackedGame::Frames(15, HallFrame);
      const bool isInside = thing->OwnObject().IsBelow(board->OwnObject());
      EXPECT_EQ(FaultOf(*thing, 0), "");
      if (isInside) {
        ++stowed;
        const Vec3 place = thing->OwnObject().Position();
        EXPECT_TRUE(FindGrip(*thing)) << "is out of reach";
        TapAt(FindGrip(*thing).value_or(Vec2()));  // the candle burns, the present opens
        Tap(closure);
        EXPECT_EQ(WhatShowsOf(*thing), "");
        Tap(closure);
        EXPECT_LT(glm::distance(thing->OwnObject().Position(), place), 0.002f);
        EXPECT_TRUE(FindGrip(*thing)) << "is out of reach again";
        if (FindGrip(*thing)) {
          LetGoAt(Before, thing->OwnObject());
          PackedGame::Frames(15, HallFrame);
          EXPECT_FALSE(thing->OwnObject().IsBelow(furniture)) << "does not come out";
        }
      }
      TakeAway({Ref<SceneObject>(thing->OwnObject())});
    }
    EXPECT_GT(stowed, 3) << GetRelativePath(board->OwnObject(), furniture);
    Tap(closure);
  }
  EXPECT_THAT(game.Errors, IsEmpty());
}

TEST(StowingThere, HasRoomForWhatChildrenBring) {
  constexpr struct {
    const char *Thing, *Furniture, *Board;
  } Wanted[] = {{"fruit/apple", "kitchen_cupboard/kitchen_cupboard", "Model/Drawer/Inside"},
                {"baking/cupcake", "kitchen_cupboard/kitchen_cupboard", "Model/Drawer/Inside"},
                {"crockery/glass", "kitchen_cupboard/kitchen_cupboard", "Model/Drawer/Inside"},
                {"pastry_box/pastry_box", "fridge/fridge", "LowShelf"},
                {"pastry_box/pastry_box", "fridge/fridge", "HighShelf"}};
  const PackedGame game({.StartScene = "MainFloor"});
  EnterHall();
  TakeAway(ThingsInHall());
  for (const auto& [name, furniture, board] : Wanted) {
    const SceneObject &thing = PutInHall(name, Before), &holder = PutInHall(furniture, Stands);
    EXPECT_TRUE(holder.Find(board)->GetComponent<Surface>()->HasRoomFor(thing)) << name << " in " << furniture;
    TakeAway(ThingsInHall());
  }
}

TEST(StowingThere, OfDrawersOneAboveTheOtherOnlyOneIsOpen) {
  const PackedGame game({.StartScene = "MainFloor"});
  EnterHall();
  TakeAway(ThingsInHall());
  const SceneObject& bench = PutInHall("workbench/workbench", Stands);
  const Ref<Container> high = bench.Find("Model/Drawer1")->GetComponent<Container>();
  const Ref<Container> low = bench.Find("Model/Drawer2")->GetComponent<Container>();
  for (const Ref<Container>& drawer : {low, high, low}) {
    Tap(*drawer);
    EXPECT_NE(high->IsOpen(), low->IsOpen());
  }
}

// Where a plate is broader than what is left between the finger and the wall, or a rim.
TEST(TableTops, KeepWhatIsHeldOverTheirBack) {
  constexpr float NearTheBack = 0.8f;
  const PackedGame game({.StartScene = "MainFloor"});
  EnterHall();
  TakeAway(ThingsInHall());
  for (const char* furniture : {"oven/oven", "workbench/workbench", "desk/desk", "baking_trolley/baking_trolley"}) {
    const Ref<SceneObject> top = PutInHall(furniture, Stands).Find("Top");
    const Bounds board = top->GetComponent<Collider>()->WorldBounds();
    const SceneObject& plate = PutInHall("crockery/plate", Before);
    LetGoAt(board.Center + board.Extents * Vec3(0, 0, NearTheBack), plate);
    PackedGame::Frames(15, HallFrame);
    EXPECT_TRUE(plate.IsBelow(*top)) << furniture;
    TakeAway(ThingsInHall());
  }
}

// A later version may bring other furniture.
TEST(StowingAgain, WhatStoodOnAHigherBoardComesDownWithIt) {
  const KeptProfile profile;
  for (const bool isFirst : {true, false}) {
    Files::UseProfile(profile.Folder);
    const PackedGame game({.StartScene = "MainFloor"});
    EnterHall();
    if (isFirst) {
      TakeAway(ThingsInHall());
      SceneObject& cupboard = PutInHall(Furniture[0], Stands);
      const Surface& step = *cupboard.Find("Shelf")->GetComponent<Surface>();
      Tap(*ClosureOf(step, cupboard));
      SceneObject& apple = PutInHall("fruit/apple", Before);
      LetGoAt(step.OwnObject().Position() + Vec3(0, 0.19f, 0.15f), apple);
      PackedGame::Frames(15, HallFrame);
      ASSERT_TRUE(apple.IsBelow(step.OwnObject()));
      apple.SetPosition(apple.Position() + Vec3(0, 0.1f, -0.2f));
    } else {
      for (const Ref<SceneObject>& thing : ThingsInHall())
        if (const auto apple = thing->GetComponent<Thing>()) {
          EXPECT_EQ(HolderOf(*thing)->Root()->Name(), "Shelf");
          EXPECT_EQ(FaultOf(*apple, 0), "");
        }
    }
    game.Close();
    EXPECT_THAT(game.Errors, IsEmpty());
  }
}
