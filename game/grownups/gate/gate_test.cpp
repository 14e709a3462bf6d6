#include <gmock/gmock.h>

#include <set>

#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/grownups/gate/age_gate_challenge.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/grownups/gate/one_finger.h"
#include "game/grownups/gate/picture_challenges.h"
#include "game/grownups/gate/user_info.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/telemetry/vantor_telemetry.h"
#include "input/input.h"
#include "object/date_time.h"

using enum AgeGateChallengeType;
using Response = AgeGateChallengeResponse;
using ::testing::ElementsAre;

namespace {
class AgeGateTest : public ::testing::Test {
 protected:
  AgeGateTest() {
    DateTime::SetClock([] { return *DateTime::FromDate(2026, 6, 6, 12); });
    SaveManager::PrewarmInstance();
  }
  ~AgeGateTest() override { DateTime::SetClock({}); }

  std::unique_ptr<AgeGateChallenge> Ask(AgeGateChallengeType type, int keys = 0, bool savesYear = false) {
    auto question = AgeGateChallenges::Make(type, {*AgeGateInitializer::Configuration(), Parameters, savesYear});
    question->Reset(keys);
    return question;
  }
  static void Configure(std::string_view json) {
    const Handle<JsonFile> file = MakeAsset<JsonFile>();
    file->ParseFromString(json);
    AgeGateInitializer::Configuration()->Reload(file);
  }

  GameRun Game;
  FlowParameters Parameters;
};

struct Heard : Object, IEventHandler {
  std::map<std::string, TelemetryParameters> Events;
  void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
    Events[name] = parameters;
  }
};
}  // namespace

TEST_F(AgeGateTest, YearsAndAgesAreTakenWithinTheirBounds) {
  Parameters = {{AgeGateParameters::AgeRange, 100}, {AgeGateParameters::MinimumAge, 18}};
  const struct {
    AgeGateChallengeType Type;
    bool SavesYear;
    const char* Input;
    Response Expected;
    int SavedYear = 0;
  } cases[] = {
      {BirthYear, false, "2008", Response::Success},
      {BirthYear, false, "2009", Response::Retry},
      {BirthYear, false, "1912", Response::Success},
      {BirthYear, false, "1911", Response::Retry},
      {BirthYear, false, "199", Response::None},
      {BirthYear, true, "2026", Response::Success, 2026},
      {BirthYear, true, "2027", Response::Retry},
      {YearDropdownGate, false, "2008", Response::Success},
      {YearDropdownGate, false, "2026", Response::Retry},
      {YearDropdownGate, false, "never", Response::Retry},
      {Age, false, "7", Response::Success, 2019},
      {Age, false, "115", Response::Fail},
      {Age, false, "", Response::None},
      {Age, false, "1234", Response::None},
  };
  for (const auto& [type, savesYear, input, expected, savedYear] : cases) {
    SaveManager::Instance().Remove("BIRTHYEAR");
    EXPECT_EQ(Ask(type, 0, savesYear)->Attempt(input), expected) << int(type) << " " << input;
    EXPECT_EQ(SaveManager::Instance().Load("BIRTHYEAR", 0), savedYear) << input;
  }
  const auto list = Ask(YearDropdownGate);
  EXPECT_EQ(list->Years.size(), 100u);
  EXPECT_EQ(list->Years.front(), "2026");
  Parameters = {};
  EXPECT_THROW(Ask(YearDropdownGate), KeyNotFoundError);
  EXPECT_THROW(UserInfo::GetAgeInYears(-1), RangeError);
  EXPECT_EQ(UserInfo::GetAgeInYears(2030), 0);

  Host::Current().Device->Fix("clock", "1970-01-01 00:00:00");  // its battery was empty
  EXPECT_EQ(Ask(Age)->Attempt("7"), Response::Success);
  EXPECT_EQ(SaveManager::Instance().Load("BIRTHYEAR", 0), 2019);
}

TEST_F(AgeGateTest, DigitsAreTypedAsTheyAreSpelledOut) {
  const auto question = Ask(Sequence);
  std::string prompt;
  for (const char digit : question->Answer())
    prompt += (prompt.empty() ? "AGEGATE_" : ", AGEGATE_") + std::string(1, digit);
  EXPECT_EQ(question->Prompt, prompt);
  EXPECT_EQ(question->Attempt(question->Answer().substr(1)), Response::None) << "too short to be an answer";
  EXPECT_EQ(question->Attempt(question->Answer() == "1234" ? "4321" : "1234"), Response::Retry);
  question->Reset(0);
  EXPECT_EQ(question->Attempt(question->Answer() == "1234" ? "4321" : "1234"), Response::Fail) << "counted over both";
  EXPECT_EQ(question->Attempt(question->Answer()), Response::Success);

  const auto product = Ask(Multiplication);
  for (int i = 0; i < 100; ++i) {
    const std::string before = product->Answer();
    product->Reset(0);
    EXPECT_NE(product->Answer(), before);
    int a = 0, b = 0;
    ASSERT_EQ(std::sscanf(product->Prompt.c_str(), "%d x %d = ?", &a, &b), 2);
    EXPECT_EQ(product->Answer(), std::to_string(a * b));
    EXPECT_TRUE(a != 5 && b != 5);
  }
}

TEST_F(AgeGateTest, AnAccessCodeIsTheBuildsAndHasTwoTries) {
  EXPECT_EQ(Ask(AccessCode)->Attempt("00000"), Response::None) << "a build without one";
  Host::Current().Settings.Set("access_code", "12345");
  const auto question = Ask(AccessCode);
  question->SetMaxRetryCount(5);
  EXPECT_EQ(question->Attempt("1234"), Response::None);
  EXPECT_EQ(question->Attempt("54321"), Response::Retry);
  question->Reset(0);
  EXPECT_EQ(question->Attempt("54321"), Response::Fail);
  EXPECT_EQ(Ask(AccessCode)->Attempt("12345"), Response::Success);
}

TEST_F(AgeGateTest, OneOfThePicturesIsTheRightOne) {
  Configure(R"({ "ExitGateImages": ["APPLE", "nothing", "star", "Apple", "SUN"] })");
  for (const auto& [type, keys] : {std::pair(Shape, 4), {ExitGate, 3}}) {
    for (int i = 0; i < 50; ++i) {
      const auto question = Ask(type, keys);
      std::set<std::string> pictures;
      int right = 0;
      for (const AgeGateKey& key : question->Keys) {
        pictures.insert(key.Picture);
        if (!question->IsValidResponse(key.Text)) continue;
        ++right;
        EXPECT_THAT(question->Title, ::testing::EndsWith("_" + key.Text));
      }
      EXPECT_EQ(pictures.size(), size_t(keys));
      EXPECT_EQ(right, 1);
      EXPECT_EQ(question->MostKeys == 3, type == ExitGate) << "others would repeat a picture";
    }
  }
  Configure(R"({ "ExitGateImages": [] })");
  EXPECT_TRUE(Ask(ExitGate, 3)->Keys.empty()) << "it can only be closed";
}

TEST_F(AgeGateTest, WhoTapsAnyPictureDoesNotPass) {
  const struct {
    AgeGateChallengeType Type;
    int Keys, Questions;
  } cases[] = {{ExitGate, 9, 2}, {ExitShapeImage, 9, 2}, {Shape, 4, 3}, {ShapeImage, 4, 3}, {ExitGate, 3, 4}};
  Heard heard;
  VantorTelemetry::AddEventHandler(&heard);
  for (const auto& [type, keys, questions] : cases) {
    const auto gate = Ask(type, keys);
    std::string before;
    for (int i = 1; i <= questions; ++i, gate->Reset(keys)) {
      const auto right = std::ranges::find_if(gate->Keys, [&](auto& key) { return gate->IsValidResponse(key.Text); });
      EXPECT_EQ(gate->Attempt(right->Text), i < questions ? Response::Retry : Response::Success);
      EXPECT_EQ(heard.Events["AttemptGate"]["attempt_result"], "Succeed");
      EXPECT_NE(std::exchange(before, right->Text), right->Text) << "it would look as if nothing had happened";
    }
  }
  EXPECT_FALSE(PictureChallenge::ArePaused());
  for (const float minutes : {5.0f, 10.0f, 20.0f}) {
    const auto gate = Ask(ExitGate, 9);
    gate->SetMaxRetryCount(9);
    EXPECT_EQ(gate->Attempt("none"), Response::Fail);
    GameRun::Frames(1, minutes * 60 - 1);
    EXPECT_TRUE(PictureChallenge::ArePaused()) << minutes;
    GameRun::Frames(1, 2);
    EXPECT_FALSE(PictureChallenge::ArePaused()) << minutes;
  }
}

TEST(AgeGate, WhoHasTappedAnyPictureDoesNotBeginAnewWithTheGame) {
  const KeptProfile profile;
  for (const bool isFirst : {true, false}) {
    const ProfileRun run(profile.Folder);
    EXPECT_NE(PictureChallenge::ArePaused(), isFirst);
    GameRun::Frames(1, 5 * 60 + 1);
    EXPECT_FALSE(PictureChallenge::ArePaused());
    const auto gate = AgeGateChallenges::Make(ExitGate, {*AgeGateInitializer::Configuration(), FlowParameters()});
    gate->Reset(9);
    gate->Attempt("none");
    SaveManager::Instance().Save();
  }
}

TEST_F(AgeGateTest, ConfigurationsNameKindsForAllPlacesAndForSome) {
  const AgeGateConfiguration& configuration = *AgeGateInitializer::Configuration();
  const struct {
    const char* Json;
    AgeGateChallengeType OfAll, Settings, Store;
  } cases[] = {
      {R"({ "DefaultAgeGateChallengeType": "Shape" })", Shape, Shape, Shape},
      {R"({ "DefaultAgeGateChallengeType": "YearDropdownGate" })", Default, Default, Default},
      {R"({ "AgeGateOverrides": { "Settings": "Multiplication", "Store": "Unknown" } })", Default, Multiplication,
       Default},
      {R"({ "MaximumAge": 99 })", Default, Multiplication, Default},
      {R"({ "AgeGateOverrides": {} })", Default, Default, Default},
      {R"({ "AgeGateOverrides": 3, "MaximumAge": [], "ExitGateImages": "x", "DefaultAgeGateChallengeType": {} })",
       Default, Default, Default},
  };
  for (const auto& [json, ofAll, settings, store] : cases) {
    Configure(json);
    EXPECT_EQ(configuration.AgeGateChallengeType, ofAll) << json;
    EXPECT_EQ(configuration.GetLocationOverride("Settings"), settings) << json;
    EXPECT_EQ(configuration.GetLocationOverride("Store"), store) << json;
  }
  EXPECT_EQ(configuration.MaximumAge, 114);
}

TEST_F(AgeGateTest, ARequestOutlivesItsBuilderAndFixesWhoHearsOfItsEnd) {
  std::vector<std::string> heard;
  Object listener;
  FlowParameters parameters;
  {
    AgeGateBuilder gate;
    const FlowParameters defaults = gate.CreateFlowParameters();
    EXPECT_EQ(std::distance(defaults.begin(), defaults.end()), 16);
    gate.ChallengeType = Shape;
    gate.Parameters.Set("MAX_ATTEMPTS", 5);
    gate.Closed.Add(&listener, [&](AgeGateChallengeResult) { heard.push_back("closed"); });
    parameters = gate.CreateFlowParameters();
    gate.Closed.Add(&listener, [&](AgeGateChallengeResult) { heard.push_back("too late"); });
    gate.Succeeded.Add(&listener, [&] { heard.push_back("succeeded"); });
  }
  EXPECT_EQ(std::distance(parameters.begin(), parameters.end()), 17);
  EXPECT_EQ(parameters.Get<int>("MAX_ATTEMPTS"), 5);
  parameters.Get<std::function<void(AgeGateChallengeResult)>>("CLOSED_ACTION")(AgeGateChallengeResult::Success);
  EXPECT_THAT(heard, ElementsAre("succeeded", "closed"));
}

TEST_F(AgeGateTest, ReportsSayWhatWasCollectedAndThatTheRestIsUnknown) {
  Heard heard;
  VantorTelemetry::AddEventHandler(&heard);
  AgeGateTelemetry::SetListOfInstalledApps("One,Two, Three");
  for (const auto& [app, expected] : {std::pair("Two", "true"), {"Three", "false"}, {"T", "false"}, {"", "false"}})
    EXPECT_EQ(AgeGateTelemetry::IsAppInstalled(app), expected) << app;

  const struct {
    void (*Report)();
    const char* Event;
    TelemetryParameters Collected, Said;
  } cases[] = {
      {&AgeGateTelemetry::OpenExitGate,
       "OpenExitGate",
       {{"app_name", "Two"}, {"entry_point", "Map"}},
       {{"app_name", "Two"},
        {"entry_point", "Map"},
        {"entry_point_details", "Unknown"},
        {"hub_type", "Unknown"},
        {"creative_name", "Unknown"},
        {"app_currently_installed", "true"}}},
      {&AgeGateTelemetry::CloseExitGate,
       "CloseExitGate",
       {{"close_reason", "Back"}},
       {{"attempts", "0"},
        {"parent_position_number", "0"},
        {"close_reason", "Back"},
        {"duration", "Unknown"},
        {"attempt1_images", "Unknown"},
        {"app_currently_installed", "false"}}},
      {&AgeGateTelemetry::AttemptAgeGate,
       "AttemptGate",
       {},
       {{"app_name", "NotCrossPromo"},
        {"hub_type", "NotCrossPromo"},
        {"creative_name", "NotCrossPromo"},
        {"attempt_images", "NotCrossPromo"},
        {"entry_point_details", "N/A"},
        {"app_currently_installed", "false"}}},
      {&AgeGateTelemetry::AttemptAgeGate,
       "AttemptGate",
       {{"app_name", "Settings"}},
       {{"app_name", "Settings"}, {"app_currently_installed", "N/A"}}},
  };
  for (const auto& [report, event, collected, said] : cases) {
    AgeGateTelemetry::ClearAgeGateTelemetry();
    for (const auto& [key, value] : collected) AgeGateTelemetry::AddProperty(key, value);
    report();
    for (const auto& [key, value] : said) EXPECT_EQ(heard.Events[event][key], value) << event << " " << key;
  }
  heard.Events.clear();
  Ask(Sequence)->Attempt("12345");
  EXPECT_FALSE(heard.Events.contains("AttemptGate"));
  Ask(Shape, 4)->Attempt("none");
  EXPECT_EQ(heard.Events["AttemptGate"]["gate_type"], "Shape");
  EXPECT_EQ(heard.Events["AttemptGate"]["attempt_result"], "Failed");

  const auto shirts = Ask(ExitGate, 3);
  const auto shown = [&] { return shirts->Keys[0].Text + "," + shirts->Keys[1].Text + "," + shirts->Keys[2].Text; };
  const std::string first = shown();
  AgeGateTelemetry::CloseExitGate();
  EXPECT_EQ(heard.Events["CloseExitGate"]["attempt2_images"], "NoAttempt");
  shirts->Attempt("none");
  shirts->Reset(3);
  AgeGateTelemetry::CloseExitGate();
  EXPECT_EQ(heard.Events["CloseExitGate"]["attempt1_images"], first);
  EXPECT_EQ(heard.Events["CloseExitGate"]["attempt2_images"], shown());
  EXPECT_THAT(shown(), ::testing::HasSubstr(heard.Events["CloseExitGate"]["attempt2_correct_answer"]));
}

TEST_F(AgeGateTest, OneFingerCountsWhileAnybodyHoldsItAndThenAllIsAsBefore) {
  for (const bool before : {true, false}) {
    Input::MultiTouch = before;
    auto gate = std::make_unique<OneFinger>(), page = std::make_unique<OneFinger>();
    gate->Hold();
    gate->Hold();
    page->Hold();
    gate->Release();
    EXPECT_FALSE(Input::MultiTouch);
    page.reset();
    EXPECT_EQ(Input::MultiTouch, before);
  }
  Input::MultiTouch = true;
}
