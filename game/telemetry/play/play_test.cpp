// What is counted of play, and which words tell it. Whole afternoons: tests/play/insight.play.
#include <gmock/gmock.h>

#include <limits>

#include "assets/asset_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/startup/scriptable_action.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/telemetry/play/counters.h"
#include "game/telemetry/play/events.h"
#include "game/telemetry/play/playtime_telemetry.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "game/ui/flow/view_events.h"

namespace {
// "nothing" stands for a property that neither store of the manager knows, so a missing one can be
// told from one that is "0".
std::string Told(std::string_view property) {
  return TelemetryServiceManager::GetUserProperty(property).value_or("nothing");
}

// Ten frames of 0.1 s make one second, so timers and clocks pass through small steps and not one
// big jump.
void Wait(int seconds) { GameRun::Frames(seconds * 10, 0.1f); }

// Fills an event of type E through the given setter and reads one parameter back from what would
// be sent, so the wording is tested without a service.
template <class E, class Set>
std::string TextOf(const char* parameter, Set set) {
  E event;
  set(event);
  return event.GetTelemetryEvent().Parameters.at(parameter);
}
}  // namespace

// Three runs share one profile folder. Each adds 7, so the runs find 0, 7 and 14. The session's
// counter begins at 0 in every run and reaches 5 + 5 = 10, whatever the run before has left.
TEST(PlayTelemetry, CountersOutlastTheProgramAndThoseOfASessionDoNot) {
  const KeptProfile profile;
  for (const char* before : {"0", "7", "14"}) {
    const ProfileRun game(profile.Folder);
    CustomUserPropertyService counters;
    EXPECT_EQ(Told("TOTAL_NB_CLOTHING_MADE"), before);
    EXPECT_EQ(Told("SESSION_PLAYTIME_SECONDS"), "0");
    counters.IncrementIntValue("TOTAL_NB_CLOTHING_MADE", 7);
    for (int i = 0; i < 2; ++i) counters.IncrementIntValue("SESSION_PLAYTIME_SECONDS", 5);
    EXPECT_EQ(Told("SESSION_PLAYTIME_SECONDS"), "10");

    // A room without a counter of its own: the increment must leave no value, no property and no
    // key in the save.
    counters.IncrementIntValue("TOTAL_PLAYTIME_IN_CELLAR", 5);
    EXPECT_EQ(counters.GetIntValue("TOTAL_PLAYTIME_IN_CELLAR"), 0);
    EXPECT_EQ(Told("TOTAL_PLAYTIME_IN_CELLAR"), "nothing");
    EXPECT_FALSE(SaveManager::Instance().ContainsKey("CUP_TOTAL_PLAYTIME_IN_CELLAR"));
  }
}

// The saves are written before the service is made, so it meets them as an earlier run would have
// left them. A text and a negative number both count as 0 and give 2 after adding 2. The largest
// int32_t stays as it is and doesn't wrap round to a negative number.
TEST(PlayTelemetry, DamagedCountersBeginAgainAndFullOnesStay) {
  GameRun game;
  SaveManager& saves = SaveManager::Instance();
  saves.Save("CUP_TOTAL_NB_CLOTHING_MADE", "many");
  saves.Save("CUP_TOTAL_NB_COSTUME_CHANGED", -5);
  saves.Save("CUP_TOTAL_NB_CHARACTER_PLACED", std::numeric_limits<int32_t>::max());
  CustomUserPropertyService counters;
  for (const auto& [key, after] : std::map<const char*, const char*>{{"TOTAL_NB_CLOTHING_MADE", "2"},
                                                                     {"TOTAL_NB_COSTUME_CHANGED", "2"},
                                                                     {"TOTAL_NB_CHARACTER_PLACED", "2147483647"}}) {
    counters.IncrementIntValue(key, 2);
    EXPECT_EQ(Told(key), after);
  }
}

TEST(PlayTelemetry, SecondsOnAScreenBecomeWholeMinutes) {
  GameRun game;
  // PlaytimeTelemetry asks CoreServices for the counters at each booking and drops the seconds if
  // there are none, so the service has to be owned there and not just be a local.
  CoreServices::Own<CustomUserPropertyService>(std::make_unique<CustomUserPropertyService>());
  SceneObject::Create("Telemetry").AddComponent<PlaytimeTelemetry>();
  View& map = SceneObject::Create("Map").AddComponent<View>();
  View& page = SceneObject::Create("Page").AddComponent<View>();
  map.Key = "MAIN_MENU";
  page.Key = "SETTINGS";
  const auto tell = [](ViewEventType type, View& view) {
    GameEventDispatcher::DispatchEvent(ViewGameEvent{type, view});
  };
  struct Visit {
    int Seconds;
    const char *Minutes, *SecondsSoFar;
  };
  // The seconds add up over the visits, and the minutes come from the sum: 29 s is 0.48, so 0; 90
  // s is 1.5, so 2; 150 s is 2.5, and halves go to the even number, so 2 again; 153 s is 2.55, so
  // 3. Rounding each visit by itself would give other numbers.
  for (const Visit& visit : {Visit{29, "0", "29"}, {61, "2", "90"}, {60, "2", "150"}, {3, "3", "153"}}) {
    tell(ViewEventType::ViewOpened, map);
    // The settings aren't a measured screen, so neither their opening nor their closing may
    // interrupt the time on the map.
    tell(ViewEventType::ViewOpened, page);  // lies over it
    Wait(visit.Seconds);
    // Half a second more, because many steps of 0.1 add up inexactly and the seconds are cut to
    // whole ones. 29.5 s surely gives 29, while a sum just below 29 would give 28.
    GameRun::Frames(5, 0.1f);
    tell(ViewEventType::ViewClosed, page);
    tell(ViewEventType::ViewClosed, map);
    // These 20 seconds belong to no place, and must show up in neither counter.
    Wait(20);  // elsewhere
    EXPECT_EQ(Told("TOTAL_PLAYTIME_MAINMENU"), visit.Minutes);
    EXPECT_EQ(Told("SESSION_PLAYTIME_MAINMENU"), visit.SecondsSoFar);
  }
}

TEST(PlayTelemetry, DaysSinceTheLastStartAreThoseOfTheCalendar) {
  struct Start {
    const char *Saved, *Days;
  };
  // Saved dates are month/day/year: 05/06 is the 6th of May, 31 days before the 6th of June. A
  // date in the future and a text that is no date give 0. The one with a time of day lies 47 hours
  // before noon of the 6th, which is one whole day.
  for (const Start& start : {Start{"", "0"},
                             {"06/06/2026", "0"},
                             {"06/05/2026", "1"},
                             {"05/06/2026", "31"},
                             {"07/04/2026", "0"},
                             {"2026-06-04T13:00:00Z", "1"},
                             {"yesterday", "0"}}) {
    GameRun game;
    DateTime::SetClock([] { return *DateTime::FromDate(2026, 6, 6, 12); });
    SaveManager& saves = SaveManager::Instance();
    constexpr const char* Key = "DefaultDynamicUserProperties.LastLaunchDate";
    // The first case writes no key at all, as in a first run.
    if (*start.Saved) saves.Save(Key, start.Saved);
    Types::Find("LaunchTelemetryAction")->Make<ScriptableAction>()->Invoke();
    EXPECT_EQ(Told("NB_DAYS_SINCE_LAST_LOGIN"), start.Days) << start.Saved;
    EXPECT_EQ(saves.Load(Key, ""), "06/06/2026");
    // By now the save holds today's date. The answer must still be the one worked out at the
    // start, and not 0 from comparing today with today.
    EXPECT_EQ(Told("NB_DAYS_SINCE_LAST_LOGIN"), start.Days) << "asked again";
    // The clock is set for the whole program, so it is given back before the next case or test.
    DateTime::SetClock({});
  }
}

TEST(PlayTelemetry, EventsSpeakInWordsOfTheirOwn) {
  const auto exit = [](FlowParameters way) {
    return TextOf<CloseMainMenuEvent>("exit_point", [&](auto& event) { event.SetExitPoint(way); });
  };
  // Where the parameters hold both, the spawn point wins over the action, and its room is told in
  // lower case with "_room" at the end.
  EXPECT_EQ(exit({{"SPAWN_POINT", "DormRoom_Velvetine"}, {"ACTION", "GO_TO_CLOTHING_DESIGNER"}}), "velvetine_room");
  EXPECT_EQ(exit({{"ACTION", "GO_TO_CLOTHING_DESIGNER"}}), "clothing_maker");
  // An action without a word of its own passes through unchanged.
  EXPECT_EQ(exit({{"ACTION", "GO_TO_MAIN_FLOOR"}}), "GO_TO_MAIN_FLOOR");
  EXPECT_EQ(exit({}), "N/A");
  const auto entry = [](FlowParameters way) {
    return TextOf<CloseMainMenuEvent>("entry_point", [&](auto& event) { event.SetEntryPoint(way); });
  };
  // The room that one comes from wins over the screen in "FROM".
  EXPECT_EQ(entry({{"FROM_ROOM_ID", "RegionKitchen"}, {"FROM", "CLOTHING_DESIGNER"}}), "kitchen");
  EXPECT_EQ(entry({{"FROM", "CLOTHING_DESIGNER"}}), "clothing_maker");
  EXPECT_EQ(entry({{"FROM", ""}}), "game_start");
  EXPECT_EQ(entry({}), "N/A");

  const auto placed = [](const NameSet& names) {
    return TextOf<CloseTrayEvent>("list_objects_placed", [&](auto& event) { event.SetObjectsPlaced(names); });
  };
  // The set sorts without regard to case and keeps one "mug". By plain character codes "Glacia"
  // would stand before "apple".
  EXPECT_EQ(placed({"mug", "Glacia", "apple", "mug"}), "apple,Glacia,mug");
  EXPECT_EQ(placed({}), "empty");
  EXPECT_EQ(TextOf<CloseDressUpEvent>("character",
                                      [](auto& event) {
                                        event.SetCharacter({{"SUBJECT", "Glacia"}});
                                      }),
            "glacia");
  EXPECT_EQ(TelemetryNames::OfItem("5f3c1f0e8a7b4c6d9e0f1a2b3c4d5e6f"), "own_design")
      << "a number tells nobody anything";
}
