// The screens for grown-ups, in the whole game.
#include <gmock/gmock.h>

#include "audio/audio.h"
#include "canvas/label.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/grownups/gate/age_gate.h"
#include "game/grownups/legal/legal_requirements_manager.h"
#include "game/grownups/settings/reading_page.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/flow/flow_manager.h"
#include "game/visuals/cameras/camera_manager.h"
#include "input/input.h"
#include "object/random.h"
#include "render/camera.h"
#include "tests/screens/packed_game.h"

using ::testing::ElementsAre;

namespace {
AgeGate& OpenGate() { return *Scenes::FindAll<AgeGate>().at(0); }

void Answer(bool isRight) {
  std::string digits = OpenGate().Challenge()->Answer();
  if (!isRight) digits.back() = digits.back() == '5' ? '6' : '5';
  for (const char digit : digits) PackedGame::Tap(std::string("Digits/") + digit);
}

std::vector<std::string> EnabledCameras() {
  std::vector<std::string> names;
  for (const std::string& name : CameraManager::Instance().RegisteredKeys())
    if (CameraManager::Instance().Find(name)->IsEnabled()) names.push_back(name);
  return names;
}

void Open(const char* action) {
  FlowManager::Instance().TriggerAction(action);
  PackedGame::Settle();
  PackedGame::Frames(2);
}

// All letters stand inside their boxes, and inside the screen or their window.
void ExpectReadable(const std::string& what) {
  for (const Ref<Label>& label : FlowManager::Instance().CurrentView()->GetAllBelow<Label>()) {
    if (label->OwnColor().A == 0) continue;
    const Vec2 overflow = label->Arranged().Extent() - label->Rectangle().Size();
    EXPECT_LE(std::max(overflow.x, overflow.y), 0.5f) << what << ": " << label->Text();
  }
}
}  // namespace

TEST(GrownUps, EachEndOfAGateIsToldInOrderAndLeavesNothingBehind) {
  const struct {
    const char* Name;
    void (*End)();
    std::vector<std::string> Told;
    const char* Reported;
  } cases[] = {
      {"right",
       [] {
         Answer(true);
         PackedGame::Frames(70);
       },
       {"opened", "succeeded", "closed 2"},
       "Success"},
      {"wrong",
       [] {
         for (int i = 0; i < 2; ++i) Answer(false), PackedGame::Frames(70);
       },
       {"opened", "failed", "closed 1"},
       "Failed"},
      {"closed", [] { PackedGame::Tap("Sheet/Close"); }, {"opened", "cancelled", "closed 0"}, "Cancelled"},
  };
  PackedGame game({});
  struct Reports : Object, IEventHandler {
    std::string Result;
    void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
      if (name == "AgeGate") Result = parameters.at("result");
    }
  } reports;
  VantorTelemetry::AddEventHandler(&reports);
  for (const auto& [name, end, told, reported] : cases) {
    SCOPED_TRACE(name);
    std::vector<std::string> heard;
    Object listener;
    const Random::State before = Random::GetState();
    {
      AgeGateBuilder gate;
      gate.Opened.Add(&listener, [&] { heard.push_back("opened"); });
      gate.Succeeded.Add(&listener, [&] { heard.push_back("succeeded"); });
      gate.Failed.Add(&listener, [&] { heard.push_back("failed"); });
      gate.Cancelled.Add(&listener, [&] { heard.push_back("cancelled"); });
      gate.Closed.Add(&listener, [&](auto result) { heard.push_back("closed " + std::to_string(int(result))); });
      gate.ChallengeType = AgeGateChallengeType::Sequence;
      gate.ShowAgeGate();
    }
    ASSERT_EQ(PackedGame::Settle(), "AGE_GATE");
    EXPECT_FALSE(Input::MultiTouch);
    end();
    EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU");
    EXPECT_EQ(heard, told);
    EXPECT_EQ(reports.Result, reported);
    EXPECT_TRUE(Input::MultiTouch);
    EXPECT_TRUE(Random::GetState() == before);
  }
  EXPECT_TRUE(game.Errors.empty()) << game.Errors[0];
}

TEST(GrownUps, AGateThatWasCoveredReportsWhenItIsInFrontAgain) {
  PackedGame game({});
  AgeGateBuilder gate;
  bool hasPassed = false;
  Object listener;
  gate.Succeeded.Add(&listener, [&] { hasPassed = true; });
  gate.ShowAgeGate();
  PackedGame::Settle();
  Answer(true);
  ShowReadingPage("Over it", "all");
  PackedGame::Frames(90);
  EXPECT_FALSE(hasPassed);
  PackedGame::Tap("Sheet/Close");
  PackedGame::Frames(5);
  EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU");
  EXPECT_TRUE(hasPassed);
}

TEST(GrownUps, ViewsThatDieInUseGiveBackWhatTheyHeld) {
  PackedGame game({});
  const std::vector<std::string> cameras = EnabledCameras();
  for (const char* action : {"GO_TO_AGE_GATE", "GO_TO_SETTINGS"}) {
    Open(action);
    DestroyNow(FlowManager::Instance().CurrentView()->OwnObject());
    FlowManager::Instance().ReopenLostView();
    PackedGame::Frames(3);
    EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU") << action;
    EXPECT_TRUE(Input::MultiTouch) << action;
    EXPECT_EQ(EnabledCameras(), cameras) << action;
  }
}

TEST(GrownUps, ThePageHidesTheHouseAndSwitchesAreHeardAtOnce) {
  PackedGame game({});
  const std::vector<std::string> cameras = EnabledCameras();
  Open("GO_TO_SETTINGS");
  EXPECT_THAT(EnabledCameras(), ElementsAre("GUICamera"));
  PackedGame::Tap("Music/Switch");
  PackedGame::Tap("Sounds/Switch");
  PackedGame::Frames(6);
  EXPECT_FALSE(UserPreferences::SoundEffectsEnabled());
  Audio::StartCapture();
  PackedGame::Tap("Header/Back");
  PackedGame::Frames(30);
  for (const float heard : Audio::StopCapture()) ASSERT_EQ(heard, 0);
  EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU");
  EXPECT_EQ(EnabledCameras(), cameras);
}

TEST(GrownUps, EveryLanguageFitsOnEveryScreen) {
  for (const auto& [size, safeArea] : {std::pair(Int2(1024, 768), ""), {Int2(1600, 720), "90 0 90 40"}}) {
    PackedGame game({.Size = size, .SafeArea = safeArea});
    const auto localization = CoreServices::Get<ILocalizationService>();
    for (const Locale& locale : std::vector<Locale>(localization->SupportedLocales())) {
      localization->SetLocale(locale);
      for (const char* action : {"GO_TO_AGE_GATE", "GO_TO_SETTINGS", "GO_TO_READING"}) {
        Open(action);
        ExpectReadable(locale.ID() + " " + action);
        Open("CLOSE");
      }
    }
  }
}

TEST(GrownUps, TheGateStandsWhateverConfigurationIsMissing) {
  for (const char* without :
       {"Configs/AgeGate", "Configs/Settings", "DynamicConfigs/Settings", "Configs/LegalPopup", "scenes/LegalPrompt"}) {
    PackedGame game({.Without = without});
    PackedGame::Tap("SafeArea/GrownUps");
    EXPECT_EQ(PackedGame::Settle(), "AGE_GATE") << without;
    Answer(true);
    PackedGame::Frames(70);
    EXPECT_EQ(PackedGame::Settle(), "SETTINGS") << without;
  }
}

TEST(GrownUps, ANoticeThatCannotBeShownKeepsNobodyOut) {
  for (const char* without : {"scenes/LegalPrompt", "scenes/AgeGate"}) {
    PackedGame game({.Without = without});
    const Handle<JsonFile> file = MakeAsset<JsonFile>();
    const bool hasGate = without == std::string("scenes/AgeGate");
    file->SetValues(
        {{"Enabled", true}, {"MessageKey", "LEGAL_POPUP_MESSAGE"}, {"UseNewPopup", true}, {"UseAgeGate", hasGate}});
    LegalRequirementsManager::Configuration()->Reload(file);
    FlowManager::Instance().TriggerAction("GO_TO_LEGAL");
    PackedGame::Frames(60);
    EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU") << without;
    EXPECT_TRUE(LegalRequirementsManager::ShouldShowUpdate()) << "it comes again";
  }
}
