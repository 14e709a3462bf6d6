#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "game/ads/road/road_to_map.h"
#include "game/ads/services/advertisement_helper.h"
#include "game/core/game_run_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "object/type.h"

namespace {
using Result = AgeGateChallengeResult;
std::string s_seen;  // gates and messages, in their order
Result s_answer = Result::Success;
int s_year = 0;  // that the gate keeps; 0: none

// A gate or a message that answers by itself.
class AnsweringView : public View {
 public:
  void OnViewLoaded(const FlowParameters& parameters) override {
    View::OnViewLoaded(parameters);
    // The parameters hold the callback that is needed at closing, so they are kept until then.
    _asked = parameters;
  }
  void OnUpdate() override {
    // Closes itself as soon as the flow accepts actions. A trigger while it is busy would come too
    // early.
    if (State() == ViewStateId::Opened && !FlowManager::Instance().IsBusy())
      FlowManager::Instance().TriggerAction("CLOSE");
  }
  void OnViewClosed() override {
    // Noted at closing, with a space after each key, so that the key of the last view can be
    // appended directly.
    s_seen += Key + " ";
    // The type of the stored function tells the two apart: a gate's callback takes a result, a
    // message's takes nothing.
    if (const auto* closed = _asked.Find<std::function<void(Result)>>("CLOSED_ACTION")) {
      // The year must be saved before the callback, because OnAgeAsked reads it to decide whether
      // the message follows.
      if (s_year > 0) SaveManager::Instance().Save("BIRTHYEAR", s_year);
      (*closed)(s_answer);
    } else {
      _asked.Get<std::function<void()>>("CLOSED_ACTION")();
    }
    View::OnViewClosed();
  }

 private:
  FlowParameters _asked;
};
}  // namespace
TYPE(AnsweringView, "Test.AnsweringView") { type.Base<View>(); }

namespace {
class RoadTest : public testing::Test, public AssetFixture {
 protected:
  RoadTest() {
    // Each scene holds one object with one view. Gate and Message share the answering view; only
    // the warning is the real one.
    for (const auto& [name, view] : {std::pair{"Map", "View"},
                                     {"Room", "View"},
                                     {"Gate", "AnsweringView"},
                                     {"Message", "AnsweringView"},
                                     {"Warning", "AdvertisementWarningView"}})
      Add<SceneSource>("scenes/" + std::string(name), R"({ "objects": [{ "name": ")" + std::string(name) +
                                                          R"(", "components": { ")" + view + R"(": {} } }] })");
    Use({"scenes/Map", "scenes/Room", "scenes/Gate", "scenes/Message", "scenes/Warning"});
    FlowDefinitions definitions;
    definitions.Add(R"(<flow><view key="MAIN_MENU" name="Map"/><view key="ROOM" name="Room"/>
      <view key="Gate" name="Gate"/><view key="Message" name="Message"/>
      <view key="ADVERTISEMENT_WARNING" name="Warning"/>
      <action key="CLOSE"/><action key="GO_TO_MAIN_MENU" view="MAIN_MENU"/><action key="GO_TO_ROOM" view="ROOM"/>
      <action key="GO_TO_AGE_GATE" view="Gate" popup="true"/>
      <action key="GO_TO_DIALOG_PROMPT" view="Message" popup="true"/></flow>)");
    FlowManager::Instance().SetDefinitions(std::move(definitions));
    FlowManager::Instance().Initialize("", "", "ROOM");
    FlowManager::Instance().Launch();
    Frame(8);
    // Ages depend on today, so the year is fixed at 2026: born in 2020 is under the adulthood age
    // of 14 that Say sets, born in 2000 is over it.
    DateTime::SetClock([] { return *DateTime::FromDate(2026, 6, 6, 12); });
    AdvertisementHelper::Initialize();
    // Open does nothing without a FlowManager, so the flow has to be there first.
    RoadToMap::Open();
    // These variables outlive a single test, and one test's answers must not reach the next.
    s_seen.clear();
    s_answer = Result::Success;
    s_year = 0;
  }
  // The clock is shared by the whole program, so the real one is put back for other tests.
  ~RoadTest() override { DateTime::SetClock({}); }

  // Takes the inside of a JSON object without braces, adds what every case needs, and then raises
  // the event of a server's response, so that the configuration behaves as after a download.
  static void Say(const std::string& settings) {
    const Handle<JsonFile> json = MakeAsset<JsonFile>();
    json->ParseFromString(R"({ "Enabled": true, "AdvertisementWarningEnabled": true, "AdulthoodAge": 14, )" + settings +
                          "}");
    AdvertisementHelper::Configuration().Reload(json);
    AdvertisementHelper::Configuration().ServerResponseReceived(&AdvertisementHelper::Configuration());
  }
  static std::string WayTo(const char* action) {
    s_seen.clear();
    FlowManager::Instance().TriggerAction(action);
    // Enough frames for the warning, a gate and a message to open and close one after another.
    Frame(80);
    const Ref<View> view = FlowManager::Instance().CurrentView();
    return s_seen + (view ? view->Key : "nowhere");
  }

  GameRun Game;
};

// One row: the setting, the year already saved, what the gate answers, the year it saves, and the
// way as WayTo writes it.
struct Way {
  const char* Action;
  int KnownYear;  // 0: none
  Result Answer;
  int GivenYear;
  const char* Expected;
};
class WaysThroughTheWarning : public RoadTest, public testing::WithParamInterface<Way> {};

TEST_P(WaysThroughTheWarning, EndOnTheMap) {
  const Way& way = GetParam();
  if (way.KnownYear > 0) SaveManager::Instance().Save("BIRTHYEAR", way.KnownYear);
  s_answer = way.Answer;
  s_year = way.GivenYear;
  Say(std::string(R"("WarningViewAction": ")") + way.Action + '"');
  // A way of MAIN_MENU alone means that the warning view was not visited. The same value serves
  // below as the expected number of events, 1 or 0.
  const bool isWarned = std::string(way.Expected) != "MAIN_MENU";
  EXPECT_EQ(RoadToMap::IsWarningDue(), isWarned);
  Object listener;
  int passed = 0;
  RoadToMap::OnDidPassAdWarningView.Add(&listener, [&] { ++passed; });
  EXPECT_EQ(WayTo("GO_TO_MAIN_MENU"), way.Expected);
  EXPECT_EQ(passed, isWarned);
  EXPECT_FALSE(RoadToMap::IsWarningDue());
  // The detour makes a second trip to the map possible, on which HasWarned must keep everybody on
  // the straight road.
  EXPECT_EQ(WayTo("GO_TO_ROOM"), "ROOM");
  EXPECT_EQ(WayTo("GO_TO_MAIN_MENU"), "MAIN_MENU") << "once a run";
}
// The year decides in the AGE_GATE rows: unknown brings the gate, 2020 the message without a
// question, 2000 nothing. With MESSAGE_BOX_AGE_GATE the message comes in any case, and a known
// year saves only the question.
INSTANTIATE_TEST_SUITE_P(All, WaysThroughTheWarning,
                         testing::Values(Way{"NONE", 0, Result::Success, 0, "MAIN_MENU"},
                                         Way{"AGE_GATE", 0, Result::Success, 2020, "Gate MAIN_MENU"},
                                         Way{"AGE_GATE", 0, Result::Cancelled, 0, "Gate MAIN_MENU"},
                                         Way{"AGE_GATE", 2020, Result::Success, 0, "Message MAIN_MENU"},
                                         Way{"AGE_GATE", 2000, Result::Success, 0, "MAIN_MENU"},
                                         Way{"MESSAGE_BOX", 0, Result::Success, 0, "Message MAIN_MENU"},
                                         Way{"MESSAGE_BOX_AGE_GATE", 0, Result::Failed, 0, "Message Gate MAIN_MENU"},
                                         Way{"MESSAGE_BOX_AGE_GATE", 2020, Result::Success, 0, "Message MAIN_MENU"},
                                         Way{"AGE_GATE_MESSAGE_BOX", 0, Result::Success, 2000, "Gate MAIN_MENU"},
                                         Way{"AGE_GATE_MESSAGE_BOX", 0, Result::Success, 2020,
                                             "Gate Message MAIN_MENU"},
                                         Way{"AGE_GATE_MESSAGE_BOX", 0, Result::Failed, 0, "Gate MAIN_MENU"}));

TEST_F(RoadTest, NobodyIsWarnedOfWhatDoesNotShow) {
  // This trip ends before HasWarned is set, which is why the warning can still come after the
  // settings have arrived.
  EXPECT_EQ(WayTo("GO_TO_MAIN_MENU"), "MAIN_MENU") << "the server has said nothing";
  EXPECT_EQ(WayTo("GO_TO_ROOM"), "ROOM");
  Say(R"("WarningViewAction": "MESSAGE_BOX", "AdvertisementWarningFrequency": 3)");
  // With a frequency of 3 and a count of 2, this trip is the third. The count must end at 3, not
  // 4: asking IsWarningDue does not count as a trip.
  SaveManager::Instance().Save("AdvertisementWarningFrequency", 2);  // starts before
  EXPECT_TRUE(RoadToMap::IsWarningDue());
  EXPECT_EQ(WayTo("GO_TO_MAIN_MENU"), "Message MAIN_MENU");
  EXPECT_EQ(SaveManager::Instance().Load("AdvertisementWarningFrequency", 0), 3);
}
}  // namespace
