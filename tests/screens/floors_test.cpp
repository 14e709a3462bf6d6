// The floors of the house as they are packed, entered through the flow like a child's taps would.
#include <gmock/gmock.h>

#include <map>

#include "animation/camera_rig.h"
#include "data/crypto.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/vix_stage_view.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/stage_loading_screen_transition.h"
#include "game/ui/flow/flow_manager.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {
std::map<std::string, std::string> ThingsByName() {
  std::map<std::string, std::string> things;  // by name, where each stands
  for (const Ref<ObjectProxy>& thing : Scenes::FindAll<ObjectProxy>())
    things[thing->Name()] = thing->AssetInstance() ? testing::PrintToString(thing->GetPose().Position.x) : "away";
  return things;
}
}  // namespace

TEST(Floors, OpenWhateverIsTakenOutOfTheData) {
  std::map<std::string, std::string> all;
  const struct {
    const char *Without, *Lost, *Culprit;
  } cases[] = {{"", "", ""},
               {"props/toys/toy_car", "ToyCar", "cannot be made"},
               {"props/toys/toy_car.content", "ToyCar", "ToyCar ("},
               {"floors/main_floor/Scenery", "", "Scenery"},
               {"floors/main_floor/Props", "", "Props"},
               {"generated/floors/MainFloor.tar", "", "1.0.0"}};
  for (const auto& [without, lost, culprit] : cases) {
    SCOPED_TRACE(without);
    PackedGame game({.StartScene = "MainFloor", .Without = without});
    ASSERT_EQ(game.Settle(), "MAIN_FLOOR");
    game.Frames(60);
    const auto things = ThingsByName();
    if (!*without) {
      all = things;
      EXPECT_GT(all.size(), 40u);
      EXPECT_THAT(game.Errors, IsEmpty());
      continue;
    }
    EXPECT_THAT(game.Errors, Contains(HasSubstr(culprit)));
    if (!*lost) continue;
    for (const auto& [name, place] : all)
      EXPECT_EQ(things.contains(name) ? things.at(name) : "away", name == lost ? "away" : place) << name;
  }
}

TEST(Floors, BeginWhereTheMapSays) {
  const struct {
    const char *Action, *Place;
    float X;
    Tag Room;
  } places[] = {{"GO_TO_MAIN_FLOOR", "MainFloor_Kitchen", -3.6f, RegionTrackingTags::RegionKitchen},
                {"GO_TO_MAIN_FLOOR", "MainFloor_Gloamery", 3.6f, RegionTrackingTags::RegionGloamery},
                {"GO_TO_DORMROOM", "DormRoom_Howlina", -7.6f, RegionTrackingTags::RegionHowlinaRoom},
                {"GO_TO_DORMROOM", "DormRoom_Velvetine", -4, RegionTrackingTags::RegionVelvetineRoom},
                {"GO_TO_DORMROOM", "DormRoom_Boltessa", 3.6f, RegionTrackingTags::RegionBoltessaRoom},
                {"GO_TO_DORMROOM", "Nowhere", 0, RegionTrackingTags::RegionCorridor_DormRoom}};
  PackedGame game({.StartScene = "MainMenu"});
  for (const auto& [action, place, x, room] : places) {
    SCOPED_TRACE(place);
    StageLoadingScreenTransitionOperation::Execute(action, {{"SPAWN_POINT", std::string(place)}});
    game.Settle();
    game.Frames(10);
    ASSERT_EQ(Scenes::FindAll<VirtualCamera>().size(), 1u);
    EXPECT_NEAR(Scenes::FindAll<VirtualCamera>()[0]->OwnObject().Position().x, x, 0.01f);
    EXPECT_EQ(CoreServices::Get<StageRegions>()->ActiveRoom(), room);
  }
  EXPECT_THAT(game.Errors, IsEmpty());
}

// The departure has taken 1.6 seconds, and the child can go on within five.
TEST(Floors, ARideEndsWithoutAPassengerWhoCannotCome) {
  const Guid fangor = GuidOfPath("dolls/fangor/fangor.template.json");
  const struct {
    const char *Without, *Told;
  } cases[] = {{"dolls/fangor/body", "no body for Fangor"}, {"dolls/fangor/fangor", "Nothing can be made"}};
  for (const auto& [without, told] : cases) {
    SCOPED_TRACE(without);
    PackedGame game({.StartScene = "MainMenu", .Without = without});
    game.Errors.clear();
    StageLoadingScreenTransitionOperation::Execute("GO_TO_DORMROOM",
                                                   {{"IS_ELEVATOR_ARRIVING", std::string()},
                                                    {"SPAWN_POINT", std::string("Corridor_DormRoom")},
                                                    {"ELEVATOR_ATTACHED_CHARACTER_ID", std::string("Fangor")},
                                                    {"ELEVATOR_ATTACHED_CHARACTER_PROXIE_GUID", fangor.Digits()}});
    int frames = 0;
    const auto isRiding = [] {
      const auto floor = FlowManager::Instance().CurrentView().As<VIXStageView>();
      return !floor || floor->IsElevatorArriving();
    };
    for (; frames < 600 && isRiding(); ++frames) PackedGame::Frames(1);
    EXPECT_LT(frames, 3.4f * 60);
    EXPECT_THAT(game.Errors, ElementsAre(HasSubstr(told)));
    PackedGame::Tap("Map");
    EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU");
  }
}
