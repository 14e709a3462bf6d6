// The screens for grown-ups, in the whole game.
#include <gmock/gmock.h>

#include "audio/audio.h"
#include "canvas/label.h"
#include "data/preferences.h"
#include "device/recording_host.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/backtrace_wrapper.h"
#include "game/core/services/core_services.h"
#include "game/grownups/device/rate_this_app_manager.h"
#include "game/grownups/gate/age_gate.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/gate/age_gate_telemetry.h"
#include "game/grownups/gate/telemetry_events.h"
#include "game/grownups/gate/user_info.h"
#include "game/grownups/legal/legal_requirements_manager.h"
#include "game/grownups/settings/reading_page.h"
#include "game/grownups/settings/settings_initializer.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/system/distribution_service.h"
#include "game/serialization/json/vantor_json.h"
#include "game/telemetry/vantor_telemetry.h"
#include "game/ui/flow/flow_manager.h"
#include "game/visuals/cameras/camera_manager.h"
#include "input/input.h"
#include "net/network.h"
#include "object/random.h"
#include "render/camera.h"
#include "tests/screens/packed_game.h"

using ::testing::ElementsAre;

namespace {
bool Contains(const std::vector<std::string>& calls, std::string_view call) {
  return std::ranges::find(calls, call) != calls.end();
}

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

void Configure(const Handle<DynamicConfiguration>& configuration, std::string_view json) {
  const Handle<JsonFile> file = MakeAsset<JsonFile>();
  file->ParseFromString(json);
  configuration->Reload(file);
}

// Where the words of a link stand on the screen.
void TapLink(const std::string& key) {
  for (const Ref<Label>& label : FlowManager::Instance().CurrentView()->GetAllBelow<Label>()) {
    const Ref<Camera> camera = CameraManager::Instance().GUICamera();
    const Rect place = PackedGame::PlaceOf(label->Rectangle());
    for (float y = place.Y; y < place.Y + place.Height; y += 4)
      for (float x = place.X; x < place.X + place.Width; x += 4)
        if (label->LinkAt({x, y}, camera) == key) return PackedGame::TapAt({x + 8, y + 4});
  }
  FAIL() << "nobody can see the link " << key;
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

TEST(GrownUps, WhoAsksAndWhatIsConfiguredChooseTheKindOfGate) {
  using enum AgeGateChallengeType;
  const struct {
    const char *Configuration, *Place;
    std::any Wanted;
    bool IsForced;
    AgeGateChallengeType Shown;
    bool IsAfterWrongPicture = false;
  } cases[] = {
      {R"({ "AgeGateOverrides": {} })", "Settings", Shape, false, Shape},
      {R"({ "DefaultAgeGateChallengeType": "Sequence" })", "Settings", Shape, false, Sequence},
      {R"({ "DefaultAgeGateChallengeType": "Sequence" })", "Settings", Shape, true, Shape},
      {R"({ "AgeGateOverrides": { "Settings": "Multiplication" } })", "Settings", Shape, false, Multiplication},
      {R"({ "AgeGateOverrides": { "Settings": "Multiplication" } })", "Store", Shape, false, Shape},
      {R"({ "AgeGateOverrides": {} })", "", std::string("DropdownChallenge"), false, YearDropdownGate},
      {R"({ "AgeGateOverrides": {} })", "", std::string("Age"), false, Default},
      {R"({ "ExitGateImages": ["Sun"] })", "", ExitGate, false, Sequence},
      {R"({ "ExitGateImages": ["Sun", "Leaf"] })", "", ExitGate, false, ExitGate},
      {R"({ "AgeGateOverrides": {} })", "Store", Shape, false, Sequence, true},
      {R"({ "AgeGateOverrides": {} })", "Store", Shape, true, Shape, true},
  };
  PackedGame game({});
  for (const auto& [configuration, place, wanted, isForced, shown, isAfterWrongPicture] : cases) {
    Configure(AgeGateInitializer::Configuration(), configuration);
    if (isAfterWrongPicture) {
      const auto question = AgeGateChallenges::Make(Shape, {*AgeGateInitializer::Configuration(), {}});
      question->Reset(4);
      question->Attempt("none");
    }
    AgeGateBuilder gate;
    gate.Parameters = {{"AGE_GATE_FIRING_LOCATION", std::string(place)}, {"CHALLENGE_TYPE", wanted}};
    gate.ChallengeParameters = {{AgeGateParameters::AgeRange, 100}, {AgeGateParameters::MinimumAge, 18}};
    gate.ForceBuilderChallengeType = isForced;
    gate.ShowAgeGate();
    ASSERT_EQ(PackedGame::Settle(), "AGE_GATE");
    EXPECT_EQ(OpenGate().ChallengeType, shown) << configuration << place;
    PackedGame::Tap("Sheet/Close");
    PackedGame::Settle();
  }
  EXPECT_TRUE(game.Errors.empty()) << game.Errors[0];
}

TEST(GrownUps, AnAgeThatIsTypedIsKeptAsAYearAndReportedAsGrownOrNot) {
  const struct {
    const char* Typed;
    int Age;  // -1: none is kept
    const char* Reported;
  } cases[] = {{"35", 35, "True"}, {"0", 0, "False"}, {"1140", 114, "True"}, {"115", -1, "False"}};
  PackedGame game({});
  struct Reports : Object, IEventHandler {
    std::string Result;
    void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
      if (name == "AgeGate.UserType") Result = parameters.at("result");
    }
  } reports;
  VantorTelemetry::AddEventHandler(&reports);
  SaveManager& saves = SaveManager::Instance();
  for (const auto& [typed, age, reported] : cases) {
    for (const char* key : {"BIRTHYEAR", "PASSED_MIXED_AUDIENCE_AGE_GATE"}) saves.Remove(key);
    AgeGateBuilder gate;
    gate.ChallengeType = AgeGateChallengeType::Age;
    gate.FlowAction = "GO_TO_MIXED_AUDIENCE_AGE_GATE";
    gate.ShowAgeGate();
    ASSERT_EQ(PackedGame::Settle(), "MIXED_AUDIENCE_GATE");
    for (const char digit : std::string(typed)) PackedGame::Tap(std::string("Digits/") + digit);
    PackedGame::Tap("Field/Validate");
    PackedGame::Frames(70);
    ASSERT_EQ(PackedGame::Settle(), "MAIN_MENU") << typed;
    EXPECT_EQ(saves.Load("BIRTHYEAR", -1), age < 0 ? -1 : UserInfo::CurrentYear() - age) << typed;
    EXPECT_EQ(saves.Load("PASSED_MIXED_AUDIENCE_AGE_GATE", 0), age < 0 ? 0 : 1) << typed;
    EXPECT_EQ(reports.Result, reported) << typed;
  }
}

TEST(GrownUps, AnAgeCanBeHandedInOnTheCommonSheetToo) {
  PackedGame game({});
  AgeGateBuilder gate;
  gate.ChallengeType = AgeGateChallengeType::Age;
  gate.ShowAgeGate();
  ASSERT_EQ(PackedGame::Settle(), "AGE_GATE");
  for (const char* key : {"Digits/3", "Digits/5", "Digits/5", "Field/Clear", "Digits/3", "Digits/5", "Field/Validate"})
    PackedGame::Tap(key);
  PackedGame::Frames(70);
  EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU");
  EXPECT_EQ(SaveManager::Instance().Load("BIRTHYEAR", -1), UserInfo::CurrentYear() - 35);
}

TEST(GrownUps, AWrongAnswerCannotBeTakenBackWhileItIsTold) {
  PackedGame game({});
  AgeGateBuilder gate;
  std::vector<AgeGateChallengeResult> ends;
  Object listener;
  gate.Closed.Add(&listener, [&](AgeGateChallengeResult result) { ends.push_back(result); });
  gate.ChallengeType = AgeGateChallengeType::Age;
  gate.FlowAction = "GO_TO_MIXED_AUDIENCE_AGE_GATE";
  gate.ShowAgeGate();
  ASSERT_EQ(PackedGame::Settle(), "MIXED_AUDIENCE_GATE");
  for (const char* key :
       {"Digits/9", "Digits/9", "Digits/9", "Field/Validate", "Field/Clear", "Digits/3", "Digits/5", "Field/Validate"})
    PackedGame::Tap(key);
  PackedGame::Frames(70);
  EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU");
  EXPECT_THAT(ends, ElementsAre(AgeGateChallengeResult::Failed));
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

  Configure(LegalRequirementsManager::Configuration(),
            R"({ "Enabled": true, "MessageKey": "LEGAL_POPUP_MESSAGE", "UseNewPopup": false })");
  Open("GO_TO_LEGAL");
  PackedGame::Frames(10);
  ASSERT_EQ(PackedGame::Settle(), "LEGAL_PROMPT");
  DestroyNow(FlowManager::Instance().CurrentView()->OwnObject());
  FlowManager::Instance().ReopenLostView();
  PackedGame::Frames(20);
  EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU") << "nobody is kept out";
  EXPECT_TRUE(Input::MultiTouch);
  EXPECT_EQ(EnabledCameras(), cameras);
  EXPECT_TRUE(LegalRequirementsManager::ShouldShowPopup()) << "it comes again";
}

TEST(GrownUps, LinksOfTheNoticeLeadThroughAGateAndBack) {
  PackedGame game({});
  Configure(LegalRequirementsManager::Configuration(), R"({ "Enabled": true, "UseNewPopup": true, "UseAgeGate": false,
      "MessageKey": "LEGAL_POPUP_MESSAGE", "Links": [ { "Text": "SETTINGS_USER_AGREEMENT_BUTTON", "LinkTag": "Eula" },
      { "Text": "SETTINGS_PRIVACY_POLICY_BUTTON", "LinkTag": 1, "URL": { "DEFAULT": "https://example.org/privacy" } }]})");
  Open("GO_TO_LEGAL");
  PackedGame::Frames(10);
  ASSERT_EQ(PackedGame::Settle(), "LEGAL_PROMPT");

  RecordingHost& host = RecordingHost::Current();
  TapLink("SETTINGS_PRIVACY_POLICY_BUTTON");
  ASSERT_EQ(PackedGame::Settle(), "AGE_GATE");
  EXPECT_FALSE(Contains(host.Calls, "WebPages.Open https://example.org/privacy"));
  Answer(true);
  PackedGame::Frames(70);
  EXPECT_TRUE(Contains(host.Calls, "WebPages.Open https://example.org/privacy"));
  host.EndPage();
  PackedGame::Frames(3);
  ASSERT_EQ(PackedGame::Settle(), "LEGAL_PROMPT");

  TapLink("SETTINGS_USER_AGREEMENT_BUTTON");  // without an address: the text that came with the game
  ASSERT_EQ(PackedGame::Settle(), "READING");
  PackedGame::Tap("Sheet/Close");
  ASSERT_EQ(PackedGame::Settle(), "LEGAL_PROMPT");
  EXPECT_FALSE(Input::MultiTouch);
  PackedGame::Tap("Buttons/Yes");
  PackedGame::Frames(5);
  EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU");
  EXPECT_TRUE(Input::MultiTouch);
  for (const LinkTag tag : {LinkTag::Eula, LinkTag::PrivacyPolicy})
    EXPECT_EQ(LegalRequirementsManager::TimesLinkWasClicked(tag), 1);
  EXPECT_TRUE(game.Errors.empty()) << game.Errors[0];
}

TEST(GrownUps, TheOlderNoticeHasAButtonForEachLink) {
  PackedGame game({});
  Configure(LegalRequirementsManager::Configuration(), R"({ "Enabled": true, "MessageKey": "LEGAL_POPUP_MESSAGE",
      "Links": [{ "Text": "SETTINGS_USER_AGREEMENT_BUTTON", "LinkTag": "Eula" },
                { "Text": "SETTINGS_PRIVACY_POLICY_BUTTON", "LinkTag": "PrivacyPolicy" }] })");
  Open("GO_TO_LEGAL");
  PackedGame::Frames(10);
  ASSERT_EQ(PackedGame::Settle(), "LEGAL_PROMPT");
  const auto heightOf = [](const char* path) {
    return PackedGame::PlaceOf(*PackedGame::Find(path)->GetComponent<CanvasRect>()).Y;
  };
  EXPECT_EQ(heightOf("Eula/Word"), heightOf("PrivacyPolicy/Word"));
  EXPECT_LT(heightOf("Eula/Word/Line"), heightOf("Eula/Word") + 20) << "below the word";
  PackedGame::Tap("Links/Eula");
  EXPECT_EQ(PackedGame::Settle(), "READING");
}

TEST(GrownUps, ALinkOpensOnlyItsOwnPage) {
  constexpr const char* Page = "WebPages.Open https://example.org/terms";
  const struct {
    const char* Form;  // of the notice
    void (*Tap)();
    bool Opens;
    int Clicks;  // on links without a tag: only those inside the message count
  } cases[] = {
      {"true", [] { TapLink("SETTINGS_USER_AGREEMENT_BUTTON"); }, true, 1},
      {"true", [] { TapLink("SETTINGS_PRIVACY_POLICY_BUTTON"); }, false, 0},  // is none of the configured ones
      {"false", [] { PackedGame::Tap("Links/Undefined"); }, true, 0},
  };
  for (const auto& [form, tap, opens, clicks] : cases) {
    PackedGame game({});
    Configure(LegalRequirementsManager::Configuration(),
              R"({ "Enabled": true, "UseAgeGate": false, "LinksUseAgeGate": false, "MessageKey": "LEGAL_POPUP_MESSAGE",
                   "Links": [7, { "Text": "SETTINGS_USER_AGREEMENT_BUTTON", "LinkTag": "Terms", "UseAgeGate": false,
                                  "URL": { "DEFAULT": "https://example.org/terms" } }], "UseNewPopup": )" +
                  std::string(form) + "}");
    Open("GO_TO_LEGAL");
    PackedGame::Frames(10);
    ASSERT_EQ(PackedGame::Settle(), "LEGAL_PROMPT");
    tap();
    PackedGame::Frames(3);
    EXPECT_EQ(Contains(RecordingHost::Current().Calls, Page), opens) << form;
    EXPECT_EQ(LegalRequirementsManager::TimesLinkWasClicked(LinkTag::Undefined), clicks) << form;
  }
}

TEST(GrownUps, ANoticeComesAgainWithAnotherDateOrAnotherName) {
  const struct {
    const char *Update, *Message;
    bool IsNewUpdate, IsNewNotice;
  } notices[] = {
      // one after the other, each is confirmed
      {R"({})", "LEGAL_POPUP_MESSAGE", true, true},
      {R"({})", "LEGAL_POPUP_MESSAGE", false, false},
      {R"({ "NoticeDate": "2026-05-01" })", "LEGAL_POPUP_MESSAGE", true, false},
      {R"({ "NoticeDate": "2026-05-01" })", "LEGAL_POPUP_TITLE", false, true},
      {R"({ "NoticeDate": "9999-01-01" })", "LEGAL_POPUP_TITLE", false, false},
  };
  PackedGame game({});
  for (const auto& [update, message, isNewUpdate, isNewNotice] : notices) {
    Configure(LegalRequirementsManager::Configuration(), R"({ "Enabled": true, "UseNewPopup": true, "MessageKey": ")" +
                                                             std::string(message) + R"(", "Update": )" + update + "}");
    EXPECT_EQ(LegalRequirementsManager::ShouldShowUpdate(), isNewUpdate) << update << message;
    EXPECT_EQ(LegalRequirementsManager::ShouldShowPopup(), isNewNotice) << update << message;
    if (isNewUpdate || isNewNotice) LegalRequirementsManager::SaveLastShown();
  }
}

TEST(GrownUps, TextsAndAddressesFollowTheLanguage) {
  const struct {
    const char *Locale, *Texts, *Text, *Addresses, *Address;
  } cases[] = {
      {"es", R"({ "es": { "Content": ["uno"] }, "en": { "Content": ["one"] } })", "uno\n",
       R"({ "DEFAULT": "d", "es": "s" })", "s"},
      {"de", R"({ "es": { "Content": ["uno"] }, "en": { "Content": ["one"] } })", "one\n",
       R"({ "DEFAULT": "d", "es": "s" })", "d"},
      {"de", R"({ "es": { "Content": ["uno"] } })", "", R"({ "es": "s" })", ""},
  };
  PackedGame game({});
  const Handle<SettingsConfiguration>& settings = SettingsInitializer::Configuration();
  for (const auto& [locale, texts, text, addresses, address] : cases) {
    CoreServices::Get<ILocalizationService>()->SetLocale(Locale::Parse(locale));
    Configure(settings->PrivacyPolicy(), texts);
    Configure(settings, R"({ "PrivacyPolicyUrl": )" + std::string(addresses) + "}");
    EXPECT_EQ(settings->PrivacyPolicy()->Text(), text) << locale << texts;
    EXPECT_EQ(settings->GetUrl(SettingsUrlType::PrivacyPolicy), address) << locale << addresses;
  }
}

TEST(GrownUps, RowsOfTheWebStandWithTheirAddressesAndAskForTheInternetFirst) {
  PackedGame game({});
  Configure(SettingsInitializer::Configuration(), R"({ "VantorUrl": { "DEFAULT": "https://example.org" },
      "DisabledSections": ["AUDIO", "LANGUAGE", "HOW_TO_PLAY", "HELP_AND_FAQ", "PRIVACY_POLICY", "USER_AGREEMENT",
                           "CREDITS", "RATE_THIS_APP"] })");
  Open("GO_TO_SETTINGS");
  for (const char* row : {"Rows/MoreApps", "Social/Facebook", "Social/Youtube", "Rows/AgeRating"})
    EXPECT_FALSE(PackedGame::Find(row)) << row;
  Network::Pretend(Network::Quality::Off);
  PackedGame::Frames(2);
  PackedGame::Tap("Social/Website");
  ASSERT_EQ(PackedGame::Settle(), "DIALOG_PROMPT");
  PackedGame::Tap("Buttons/Yes");
  ASSERT_EQ(PackedGame::Settle(), "SETTINGS");
  Network::Pretend(Network::Quality::On);
  PackedGame::Frames(2);
  PackedGame::Tap("Social/Website");
  EXPECT_EQ(PackedGame::Settle(), "AGE_GATE");
}

TEST(GrownUps, AStoreThatAsksForNoReviewsGetsAPromptOfOurs) {
  PackedGame game({});
  CoreServices::Own<DistributionService>(std::make_unique<AmazonDistributionService>());
  RateThisAppManager& manager = RateThisAppManager::Instance();
  Configure(manager.Configuration(), R"({ "MinLoopsSession": 1, "MinLoopsLifetime": 1 })");
  EXPECT_TRUE(manager.TriggerPopup());
  ASSERT_EQ(PackedGame::Settle(), "RATE_THIS_APP");
  PackedGame::Tap("Buttons/Yes");
  ASSERT_EQ(PackedGame::Settle(), "AGE_GATE");
  Answer(true);
  PackedGame::Frames(90);
  EXPECT_EQ(PackedGame::Settle(), "MAIN_MENU");
  EXPECT_TRUE(std::ranges::any_of(RecordingHost::Current().Calls, [](const std::string& call) {
    return call.starts_with("Links.Open https://www.amazon.com/");
  }));
}

TEST(GrownUps, WhatIsTypedStandsInNoReportLogOrTrail) {
  constexpr const char *Code = "73519", *Year = "1974";
  PackedGame game({.Settings = {{"access_code", Code}}});
  VantorBacktraceWrapper::StartClient({.HasBreadcrumbs = true});
  std::string told;
  Object listener;
  Log::Written.Add(&listener, [&](const LogLine& line) { told += line.Text + "\n"; });
  for (const auto& [type, digits] :
       {std::pair(AgeGateChallengeType::AccessCode, Code), {AgeGateChallengeType::BirthYear, Year}}) {
    AgeGateBuilder gate;
    gate.ChallengeType = type;
    gate.ShowAgeGate();
    ASSERT_EQ(PackedGame::Settle(), "AGE_GATE");
    for (const char digit : std::string(digits)) PackedGame::Tap(std::string("Digits/") + digit);
    PackedGame::Frames(70);
    ASSERT_EQ(PackedGame::Settle(), "MAIN_MENU");
  }
  for (const std::string& call : RecordingHost::Current().Calls) told += call + "\n";
  for (const auto& [event, properties] : RecordingHost::Current().Events)
    told += event + VantorJson::ToJson(properties) + "\n";
  EXPECT_NE(told.find("Vantor:Flow:Action: GO_TO_AGE_GATE"), told.npos) << "there is a trail";
  for (const char* typed : {Code, Year}) EXPECT_EQ(told.find(typed), told.npos) << told;
}

TEST(GrownUps, OnlyListedReportsLeaveTheGame) {
  PackedGame game({});
  struct Reports : Object, IEventHandler {
    std::set<std::string> Names;
    void OnEventLogged(const std::string& name, const TelemetryParameters&) override { Names.insert(name); }
  } reported;
  VantorTelemetry::AddEventHandler(&reported);
  RecordingHost& host = RecordingHost::Current();
  host.Events.clear();  // of the start
  const auto pass = [] {
    Answer(true);
    PackedGame::Frames(70);
    return PackedGame::Settle();
  };

  Configure(LegalRequirementsManager::Configuration(), R"({ "Enabled": true, "UseNewPopup": true,
      "MessageKey": "LEGAL_POPUP_MESSAGE", "Links": [ { "Text": "SETTINGS_PRIVACY_POLICY_BUTTON",
      "LinkTag": "PrivacyPolicy", "URL": { "DEFAULT": "https://example.org/privacy" } }]})");
  Open("GO_TO_LEGAL");
  PackedGame::Frames(10);
  ASSERT_EQ(PackedGame::Settle(), "LEGAL_GATE");
  ASSERT_EQ(pass(), "LEGAL_PROMPT");
  TapLink("SETTINGS_PRIVACY_POLICY_BUTTON");
  ASSERT_EQ(PackedGame::Settle(), "AGE_GATE");
  pass();
  host.EndPage();
  PackedGame::Frames(3);
  PackedGame::Tap("Buttons/Yes");
  PackedGame::Frames(5);
  ASSERT_EQ(PackedGame::Settle(), "MAIN_MENU");

  PackedGame::Tap("SafeArea/GrownUps");
  PackedGame::Settle();
  ASSERT_EQ(pass(), "SETTINGS");
  PackedGame::Tap("Music/Switch");
  PackedGame::Tap("Header/Back");
  PackedGame::Settle();
  AgeGateTelemetry::OpenExitGate();
  AgeGateTelemetry::CloseExitGate();
  TelemetryEvents::LogResult("Legal", "Title", AgeGateChallengeType::Age, AgeGateChallengeResult::Success, 1, "");
  Configure(RateThisAppManager::Instance().Configuration(), R"({ "MinLoopsSession": 1, "MinLoopsLifetime": 1 })");
  EXPECT_TRUE(RateThisAppManager::Instance().TriggerPopup());

  std::set<std::string> sent;
  for (const auto& [event, properties] : host.Events) sent.insert(event);
  for (const char* listed : {"AttemptMathGate", "CloseLegalPopup", "OpenMathGate", "Paid.Settings_Music_Released",
                             "Paid.Settings_Tapped", "RateThisApp"})
    EXPECT_TRUE(sent.contains(listed)) << listed;
  for (const char* kept : {"AgeGate.Multiplication.Open", "MixedGate"})
    EXPECT_TRUE(reported.Names.contains(kept) && !sent.contains(kept)) << kept;
}

TEST(GrownUps, SoundsThatAreOffAreSilentFromTheFirstFrame) {
  for (const bool isOff : {false, true}) {
    PackedGame game({.BeforeStart = isOff ? +[] {
      for (const char* key : {"MusicEnabled", "SoundEffectsEnabled", "VoiceoversEnabled"}) Preferences::Set(key, 0);
      Audio::StartCapture();
    } : +[] { Audio::StartCapture(); }});
    PackedGame::Tap("SafeArea/GrownUps");
    PackedGame::Settle();
    PackedGame::Tap("Sheet/Close");
    PackedGame::Settle();
    Open("GO_TO_MAIN_FLOOR");
    PackedGame::Frames(120);
    const std::vector<float> heard = Audio::StopCapture();
    const auto first = std::ranges::find_if(heard, [](float level) { return level != 0; });
    EXPECT_EQ(first == heard.end(), isOff) << "after " << float(first - heard.begin()) / 96000 << " s";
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
