// What stands before a door or a drawer when that opens.
#include <gmock/gmock.h>

#include "game/interaction/containers/container.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "tests/screens/empty_hall.h"
#include "tests/screens/strewn_toys.h"

using ::testing::IsEmpty;

namespace {
constexpr float Grazing = 0.006f;

float InsideOf(const Container& door, const Thing& thing) {
  float deepest = 0;
  for (const Ref<Collider>& leaf : door.OwnObject().GetComponents<Collider>())
    if (const auto out = Separation(*thing.Shape(), *leaf)) deepest = std::max(deepest, out->Distance);
  return deepest;
}

void Swing(Container& door) {
  door.Toggle();
  PackedGame::Frames(75, 1 / 30.0f);
}

size_t LockedPlaces() { return CoreServices::Get<PlacementLockService>()->LockedAreas().size(); }
}  // namespace

TEST(Doors, PushAsideWhatStandsBeforeThem) {
  PackedGame game({.StartScene = "MainFloor"});
  EnterHall();
  TakeAway(ThingsInHall());
  for (const char* name :
       {"kitchen_cupboard/kitchen_cupboard", "fridge/fridge", "oven/oven", "lockers/lockers", "desk/desk"}) {
    const SceneObject& furniture = PutInHall(name, {0.3f, 0, 1.7f});
    for (const Ref<Container>& door : furniture.GetAllBelow<Container>())
      for (const char* guest : {"dolls/howlina/howlina", "props/small_furniture/chair", "props/mug/mug"}) {
        SCOPED_TRACE(GetRelativePath(door->OwnObject(), furniture) + ", " + guest);
        const Bounds shut = door->GetComponent<Collider>()->WorldBounds();
        const Ref<Thing> thing = PackedGame::Put(guest, {shut.Center.x, 0, 0.5f}).GetComponent<Thing>();
        const Bounds own = thing->Shape()->WorldBounds();
        thing->OwnObject().SetPosition({shut.Center.x, 0, 0.5f + shut.Min().z - 0.02f - own.Max().z});
        Swing(*door);
        EXPECT_LT(InsideOf(*door, *thing), Grazing);
        EXPECT_EQ(FaultOf(*thing, 0), "");
        Swing(*door);
        EXPECT_EQ(FaultOf(*thing, 0), "");
        TakeAway({Ref<SceneObject>(thing->OwnObject())});
      }
    TakeAway(ThingsInHall());
  }
  EXPECT_EQ(LockedPlaces(), 0);
  EXPECT_THAT(game.Errors, IsEmpty());
}

// Where there is no other place, things come to lie on one another.
TEST(Doors, FindRoomToOpenAlsoInAFullKitchen) {
  constexpr float Middle = -4;
  constexpr int Toys = 44;
  PackedGame game({.StartScene = "MainFloor"});
  Scenes::FindAll<TrackedDolly>()[0]->Position = 0;
  PackedGame::Frames(60);
  StrewToys({.Middle = Middle, .Count = Toys, .Seed = 2, .More = {"small_furniture/chair"}});
  const std::vector<Ref<Thing>> things = Scenes::FindAll<Thing>();
  for (const Ref<Container>& door : Scenes::FindAll<Container>()) {
    const bool isInKitchen = std::abs(door->OwnObject().Position().x - Middle) < 2;
    if (!isInKitchen || door->IsOpen() || door->GetAbove<Thing>()) continue;
    Swing(*door);
    for (const Ref<Thing>& thing : things) {
      ASSERT_TRUE(thing);
      const bool isInside = thing->OwnObject().IsBelow(door->OwnObject());
      EXPECT_LT(isInside ? 0 : InsideOf(*door, *thing), Grazing)
          << GetRelativePath(thing->OwnObject()) << " in " << GetRelativePath(door->OwnObject());
    }
    Swing(*door);
  }
  EXPECT_EQ(LockedPlaces(), 0);
  EXPECT_THAT(game.Errors, IsEmpty());
}
