/*
 * Runs telemetry, analytics, the install referrer and crash reporting against a recording host,
 * then checks which calls and events reached it. A test opens a GameRun, or a ProfileRun on a kept
 * folder where several launches share saved data. Settings mostly arrive through Answer, and their
 * moment matters: what is logged before them waits in a queue, so many tests log, answer and log
 * again. Listeners see events on the way in, while Sent shows what the analytics client passed on.
 * The crash test needs a second process, since the crashing one cannot check its own report.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "device/recording_host.h"
#include "game/core/services/core_services.h"
#include "game/core/services/zezozeda.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/network/internet_reachability.h"

#include "game/core/services/backtrace_wrapper.h"
#include "game/core/services/dynamic_attribute_provider.h"
#include "game/persistence/saves/save_manager_telemetry.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/telemetry/amplitude/amplitude_configuration.h"
#include "game/telemetry/amplitude/amplitude_wrapper.h"
#include "game/telemetry/backtrace_initializer.h"
#include "game/telemetry/event_service.h"
#include "game/telemetry/install_referrer.h"
#include "game/telemetry/telemetry_configuration.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "object/type.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using Events = std::vector<std::pair<std::string, ValueMap>>;

namespace {
// Plays the server: Reload puts the content in place, and ServerResponseReceived then tells that
// it is the server's word. The offline test calls Reload alone to get the first without the
// second.
void Answer(DynamicConfiguration& configuration, std::string_view content) {
  const Handle<JsonFile> json = MakeAsset<JsonFile>();
  json->ParseFromString(content);
  configuration.Reload(json);
  configuration.ServerResponseReceived(&configuration);
}

Events& Sent() { return RecordingHost::Current().Events; }
std::vector<std::string> SentNames() {
  std::vector<std::string> names;
  for (const auto& [name, _] : Sent()) names.push_back(name);
  return names;
}

class OpenDoorEvent : public Vantor::Telemetry::Event {
 public:
  std::string EventName() const override { return "OpenDoor"; }
};
// An empty name is what makes the event service refuse this class with InvalidOperationError.
class NamelessEvent : public Vantor::Telemetry::Event {
 public:
  std::string EventName() const override { return ""; }
};

// Collects the names of all events but the parameters of the latest one only, so a test must look
// at Last before the next event is logged.
struct EventListener : Object, IEventHandler {
  std::vector<std::string> Names;
  TelemetryParameters Last;
  void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
    Names.push_back(name);
    Last = parameters;
  }
};

// No test hands over an instance of this class. The crash report test expects its attributes all
// the same, which takes the registration below.
class WeatherAttributes : public IVantorDynamicAttributeProvider {
 public:
  Attributes GetAttributes() const override { return {{"weather", "rain"}}; }
};
}  // namespace
TYPE(WeatherAttributes, "Test.WeatherAttributes") {}

TEST(Telemetry, KeepsTheFirstEventsForAClientThatStartsLate) {
  GameRun game;
  AmplitudeWrapper::Load();
  TelemetryParameters parameters;
  // Numbers 0 to 24 are logged while no settings are there. The queue stops at 21 events, 0 to 20,
  // and it is the latest four that are lost, not the earliest.
  for (int i = 0; i < 25; ++i) {
    parameters["number"] = std::to_string(i);
    VantorTelemetry::LogEvent(i == 3 ? "Secret" : "Step", parameters);
  }
  EXPECT_THAT(Sent(), IsEmpty());

  // "Both" stands in both lists to show that the blacklist wins over the whitelist.
  constexpr auto Content = R"({"Enabled": true, "TelemetryEnabled": true, "TelemetryWhitelist": ["Step", "Both"],
                               "TelemetryBlacklist": ["Both"], "TrackingOptions": {"disableCity": false}})";
  Answer(AmplitudeWrapper::Configuration(), Content);
  ASSERT_EQ(Sent().size(), 20) << "21 were kept, one of them is not listed";
  // Number 3 was the "Secret" event, so the expected numbers jump from 2 to 4 and the twentieth
  // event sent carries 20.
  for (int i = 0, number = 0; i < 20; ++i, ++number) {
    if (number == 3) ++number;
    EXPECT_EQ(Sent()[size_t(i)].second, (ValueMap{{"number", std::to_string(number)}}));
  }

  Sent().clear();
  Answer(AmplitudeWrapper::Configuration(), Content);  // starts nothing again
  // The last argument asks to ignore the whitelist, yet "Secret" and "Both" stay out: the flag is
  // only recorded with collected names and does not open the client's lists.
  for (const char* name : {"Step", "Secret", "Both"}) VantorTelemetry::LogEvent(name, {}, true);
  EXPECT_THAT(SentNames(), ElementsAre("Step"));
  const std::vector<std::string>& calls = RecordingHost::Current().Calls;
  EXPECT_EQ(std::count(calls.begin(), calls.end(), "Analytics.Increase TOTAL_NB_SESSIONS 1"), 1);
  // disableADID is not in the settings above, so its true is a default that stays when only some
  // of the options are given.
  EXPECT_THAT(calls, testing::Contains(testing::AllOf(HasSubstr("SetPrivacy"), HasSubstr("\"disableCity\":false"),
                                                      HasSubstr("\"disableADID\":true"))));
}

TEST(Telemetry, SendsNothingUnlessTheSettingsSaySo) {
  // Each content leaves out one of the three things needed: Enabled, TelemetryEnabled or a
  // whitelist. One event is logged before the answer and one after it, so both the queue and the
  // direct way are covered.
  for (const char* content :
       {R"({"TelemetryEnabled": true, "TelemetryWhitelist": ["Step"]})",
        R"({"Enabled": true, "TelemetryWhitelist": ["Step"]})", R"({"Enabled": true, "TelemetryEnabled": true})"}) {
    GameRun game;
    AmplitudeWrapper::Load();
    VantorTelemetry::LogEvent("Step");
    Answer(AmplitudeWrapper::Configuration(), content);
    VantorTelemetry::LogEvent("Step");
    EXPECT_THAT(Sent(), IsEmpty()) << content;
  }
}

TEST(Telemetry, StartsWithoutAnAnswerWhenNoneCanCome) {
  GameRun game;
  VantorInternetReachability& internet = VantorInternetReachability::Instance();
  // Without internet no answer can come, so the Reload below is enough to start the client
  // although ServerResponseReceived is not called.
  internet.SetNetworkReachability(0);
  AmplitudeWrapper::Load();
  VantorTelemetry::LogEvent("Early");
  const Handle<JsonFile> kept = MakeAsset<JsonFile>();
  kept->ParseFromString(R"({"Enabled": true, "TelemetryEnabled": true, "UseID": false,
                            "TelemetryWhitelist": ["Early", "Offline", "Online"]})");
  AmplitudeWrapper::Configuration().Reload(kept);
  using testing::StartsWith;
  // The whole list is compared in order: privacy choices come before the start, and properties
  // after it. With UseID false the start call carries no id.
  EXPECT_THAT(RecordingHost::Current().Calls,
              ElementsAre(StartsWith("Analytics.SetPrivacy"), "Analytics.ProtectChildren",
                          "Analytics.TrackSessions false", "Analytics.Start ", "Analytics.SetServer",
                          "Analytics.SetLogging false", "Analytics.SetOnce INSTALL_DATE 06/06/2026",
                          "Analytics.Increase TOTAL_NB_SESSIONS 1", StartsWith("Analytics.ReplaceProperties")));
  // Offline, this event skips the queue and is sent at once. Of its two parameters only projectID
  // gets through.
  VantorTelemetry::LogEvent("Offline", {{"projectID", "VIX"}, {"vantorID", "this very device"}});
  EXPECT_EQ(Sent().back().second, (ValueMap{{"projectID", "VIX"}}));
  // With internet again, events join the queue until the server has answered. "Early" has waited
  // there since before the settings, so the answer releases it ahead of "Online", and both come
  // after "Offline".
  internet.SetNetworkReachability(2);
  VantorTelemetry::LogEvent("Online");
  EXPECT_THAT(SentNames(), ElementsAre("Offline")) << "the others wait for the server's word";
  Answer(AmplitudeWrapper::Configuration(), kept->ToJson());
  EXPECT_THAT(SentNames(), ElementsAre("Offline", "Early", "Online"));
}

TEST(Telemetry, GivesTheWholeSetOfPropertiesWhenOneHasChanged) {
  GameRun game;
  AmplitudeWrapper::Load();
  std::string mood = "calm";
  VantorTelemetry::SetUserProperty("mood", [&] { return mood; });
  // A function that throws must not keep the other properties from being sent, as the check for
  // MOOD and PLATFORM shows.
  VantorTelemetry::SetUserProperty("Broken", []() -> std::string { throw ApplicationError("no answer"); });
  Answer(AmplitudeWrapper::Configuration(), R"({"Enabled": true})");

  std::vector<std::string>& calls = RecordingHost::Current().Calls;
  EXPECT_THAT(calls.back(), testing::AllOf(HasSubstr("ReplaceProperties"), HasSubstr(R"("MOOD":"calm")"),
                                           HasSubstr(R"("PLATFORM":"Google")")));
  // Nothing has changed since the last call, so an update must not reach the host.
  calls.clear();
  VantorTelemetry::UpdateUserProperties();
  EXPECT_THAT(calls, IsEmpty());
  mood = "wild";
  // Two new properties make one call, not two. It holds the whole set, and "mood" is evaluated
  // anew for it, so the change to "wild" goes along without being set.
  VantorTelemetry::SetUserProperties({{"floor", "2"}, {"room", "kitchen"}});
  EXPECT_THAT(calls, ElementsAre(testing::AllOf(HasSubstr(R"("MOOD":"wild")"), HasSubstr(R"("FLOOR":"2")"))));
  VantorTelemetry::SetUserProperty("MOOD", "fixed");
  EXPECT_EQ(TelemetryServiceManager::GetUserProperty("mood"), "fixed");
  // Removal takes both the fixed value and the function under it; otherwise the function would
  // show again and give "wild".
  TelemetryServiceManager::RemoveUserProperty("mood");
  EXPECT_EQ(TelemetryServiceManager::GetUserProperty("mood"), std::nullopt);
}

TEST(Telemetry, ActivatesServicesByTheEndOfTheirNames) {
  GameRun game;
  VantorTelemetryWrapperConfiguration& configuration = VantorTelemetry::Configuration();
  Answer(configuration, R"({"ListOfServices": ["Other"]})");
  AmplitudeWrapper::Load();
  // The one registered service is AmplitudeTelemetryService. The ending "Amplitude" and the full
  // class name both activate it, "Other" and an empty list do not, and settings without a list
  // activate all services.
  for (const auto& [content, count] : {std::pair(R"({"ListOfServices": ["Other"], "a": 1})", 0),
                                       {R"({"ListOfServices": ["Amplitude"]})", 1},
                                       {R"({"ListOfServices": []})", 0},
                                       {R"({"EnableEventNameCollection": true})", 1},
                                       {R"({"ListOfServices": ["AmplitudeTelemetryService"]})", 1}}) {
    Answer(configuration, content);
    EXPECT_EQ(TelemetryServiceManager::ListOfServices().size(), count) << content;
  }
  // The answer before the last turned this on and the last does not mention it, so a reload must
  // not carry old values over.
  EXPECT_FALSE(configuration.IsEventNameCollectionEnabled);
}

TEST(Telemetry, TellsTheFirstLaunchFromLaterOnes) {
  const KeptProfile profile;
  // Three launches on one folder. The 7 is the fallback for a missing entry, so getting it would
  // mean that loading the analytics had saved nothing.
  for (const int expected : {1, 0, 0}) {
    const ProfileRun game(profile.Folder);
    SaveManager& saves = SaveManager::Instance();
    AmplitudeWrapper::Load();
    EXPECT_EQ(saves.Load("FirstLaunch", 7), expected);
  }
}

TEST(Telemetry, RepairsNamesAndNamesContexts) {
  GameRun game;
  EventListener listener;
  VantorTelemetry::AddEventHandler(listener);
  // Added twice but told once, or each name below would appear double.
  VantorTelemetry::AddEventHandler(listener);
  // Only a name with two dots in a row is rebuilt. Then a leading dot counts as an empty part too,
  // so ".A..B" gets two UNKNOWN, while ".A.B" and "Room.Enter." pass unchanged.
  for (const char* name : {"Room..Enter", ".A..B", ".A.B", "Room.Enter."}) VantorTelemetry::LogEvent(name);
  EXPECT_THAT(listener.Names, ElementsAre("Room.UNKNOWN.Enter", "UNKNOWN.A.UNKNOWN.B", ".A.B", "Room.Enter."));
  VantorTelemetry::LogDebug("Disk", {{"TYPE", "own"}});
  EXPECT_THAT(listener.Last, ElementsAre(Pair("TYPE", "own")));

  listener.Names.clear();
  VantorTelemetry::StartContext({"A"});
  VantorTelemetry::StartContext({"B"});
  EXPECT_EQ(VantorTelemetry::GetFullContext(), "A.B.");
  VantorTelemetry::GetCurrentContext()->AddEvent({"one"});
  // The unique event throws out "one", which came before it, but does not keep "last" from joining
  // after it.
  VantorTelemetry::GetCurrentContext()->AddEvent({"only", true});
  VantorTelemetry::GetCurrentContext()->AddEvent({"last"});
  // The first call ends B and logs its two events, the second ends A, which has none, and the
  // third finds an empty stack and does nothing.
  for (int i = 0; i < 3; ++i) VantorTelemetry::EndContext();
  EXPECT_THAT(listener.Names, ElementsAre("only", "last"));
}

TEST(TypedEvents, AreFilledUntilTheyAreLogged) {
  GameRun game;
  EventListener listener;
  VantorTelemetry::AddEventHandler(listener);
  VantorTelemetry::Initialize();
  EventService& events = *CoreServices::Get<EventService>();
  EXPECT_THROW(events.Get<NamelessEvent>(), InvalidOperationError);
  // Nothing has been filled yet, so this logs nothing; the listener is still empty further down.
  events.LogEvent<OpenDoorEvent>();

  events.Get<OpenDoorEvent>().AddProperty("door", "fridge");
  // Both delays hang on the same waiting event. It can still be changed meanwhile, so "oven"
  // replaces "fridge" before the first delay runs out.
  events.LogEventWithDelay<OpenDoorEvent>(1);
  events.LogEventWithDelay<OpenDoorEvent>(2);
  events.Get<OpenDoorEvent>().AddProperty("door", "oven");
  // Three frames make 0.9 seconds, short of the first delay; the fourth makes 1.2 and logs the
  // event.
  game.Frames(3, 0.3f);
  EXPECT_THAT(listener.Names, IsEmpty());
  game.Frames(1, 0.3f);
  EXPECT_THAT(listener.Names, ElementsAre("OpenDoor"));
  EXPECT_THAT(listener.Last, ElementsAre(Pair("door", "oven")));
  EXPECT_THAT(events.Get<OpenDoorEvent>().GetTelemetryEvent().Parameters, IsEmpty());
  // Another 2.4 seconds pass the second delay as well.
  game.Frames(8, 0.3f);
  EXPECT_EQ(listener.Names.size(), 1) << "the second delay belongs to the event that is gone";
}

TEST(InstallReferrer, IsAskedOnceAndReportedAtEachStart) {
  // The keys mix small and capital first letters, one value is escaped, and the first timestamp is
  // too large for a signed 32-bit number. The two keys at the end must not show up among the
  // parameters.
  constexpr auto Json = R"({"installReferrer": "utm_source=x&utm=\u00e9", "InstallBeginTimestampSeconds": 4102444800,
                            "referrerClickTimestampSeconds": 17, "googlePlayInstant": false, "other": []})";
  const KeptProfile profile;
  for (const bool isFirst : {true, false}) {
    const ProfileRun game(profile.Folder);
    EventListener listener;
    VantorTelemetry::AddEventHandler(listener);
    VantorTelemetry::Initialize();
    RecordingHost& host = RecordingHost::Current();
    const auto asked = std::count(host.Calls.begin(), host.Calls.end(), "Store.ConnectReferrer");
    EXPECT_EQ(asked, isFirst ? 1 : 0);
    // Only the first launch gets an answer from the store. The second has to report the same
    // details from what the profile kept, without connecting.
    if (isFirst) {
      host.Referrer = Json;
      host.ReportReferrer(ReferrerReport::Connected);
      game.Frames(1);
      EXPECT_FALSE(host.Store->IsReferrerConnected());
    }
    EXPECT_THAT(listener.Names, ElementsAre("InstallReferral"));
    EXPECT_THAT(listener.Last, ElementsAre(Pair("InstallBeginTimestampSeconds", "4102444800"),
                                           Pair("InstallReferrer", "utm_source=x&utm=é"),
                                           Pair("ReferrerClickTimestampSeconds", "17")));
  }
  for (const char* damaged : {"", "{", "[]", "\"text\""})
    EXPECT_FALSE(GooglePlayInstallReferrerDetails::Parse(damaged)) << damaged;
}

TEST(CrashReports, StartOnceWithAllThatHasWaited) {
  GameRun game;
  Handle<BacktraceInitializer> module = MakeAsset<BacktraceInitializer>();
  module->Initialize();
  VantorBacktraceWrapper::SetAttributes({{"view", "SPLASH"}});
  VantorBacktraceWrapper::SetAttributes({{"view", "KITCHEN"}});
  // Logs 201 breadcrumbs, one more than are kept, so "0" is dropped and "1" becomes the oldest.
  for (int i = 0; i <= 200; ++i) VantorBacktraceWrapper::LogBreadcrumb(std::to_string(i), LogKind::Message);
  std::vector<std::string>& calls = RecordingHost::Current().Calls;
  EXPECT_THAT(calls, IsEmpty());

  VantorBacktraceWrapper::StartClient({.HasBreadcrumbs = true});
  // A second start must not repeat the waiting breadcrumbs; the count of 201 below is the 200 kept
  // ones and "later".
  VantorBacktraceWrapper::StartClient({.HasBreadcrumbs = true});
  VantorBacktraceWrapper::LogBreadcrumb("later", LogKind::Message);
  ASSERT_GT(calls.size(), 203);
  EXPECT_EQ(calls.front(), R"(CrashReports.Start {"view":"KITCHEN"})");
  EXPECT_THAT(calls, testing::Contains(R"(CrashReports.AddProvider {"weather":"rain"})"));
  std::erase_if(calls, [](const std::string& call) { return !call.starts_with("CrashReports.AddBreadcrumb"); });
  ASSERT_EQ(calls.size(), 201);
  EXPECT_EQ(calls[0], "CrashReports.AddBreadcrumb 1 {}");
  EXPECT_EQ(calls[199], "CrashReports.AddBreadcrumb 200 {}");
  EXPECT_EQ(calls[200], "CrashReports.AddBreadcrumb later {}");
}

// Offline, the server's answer is the packaged file and comes inside of Load.
TEST(CrashReports, AndAnalyticsStartOnceOffline) {
  GameRun game;
  AssetFixture assets;
  assets.AddData("Configs/BacktraceSettings", R"({"Enabled": true})");
  assets.AddData("Configs/Amplitude",
                 R"({"Enabled": true, "TelemetryEnabled": true, "TelemetryWhitelist": ["Step", "DEBUG"]})");
  assets.Use();
  DataServerClient::IsOffline = true;
  // Told before either initializer has run, this must still be sent, as DEBUG and ahead of "Step".
  SaveManagerTelemetry::LogEvent("SignedSaveFile", SavingTelemetryEventType::SaveFileWriteException);

  MakeAsset<AmplitudeInitializer>()->Initialize();
  MakeAsset<BacktraceInitializer>()->Initialize();
  VantorTelemetry::LogEvent("Step");
  EXPECT_THAT(SentNames(), ElementsAre("DEBUG", "Step"));
  std::vector<std::string> starts = RecordingHost::Current().Calls;
  std::erase_if(starts, [](const std::string& call) { return call.find(".Start ") == call.npos; });
  EXPECT_THAT(starts, ElementsAre(HasSubstr("Analytics.Start " + VantorUserData::Instance().PrivateId()),
                                  HasSubstr("CrashReports.Start")));
}

// Ends its own process by abort, so it is disabled in a normal run. The next test starts it in
// another process and reads the report it leaves.
TEST(CrashReportsElsewhere, DISABLED_Crashes) {
  const ProfileRun game(OtherProcess::Profile());
  BuildSettings settings;
  // Recognizable values for settings that must not turn up in the report.
  for (const char* name : {"save_prefix", "access_code", "configuration_key"}) settings.Set(name, "a-secret");
  Host::Use(MakeDesktopHost(settings));
  Host::Current().Device->SystemRelease.Fix("6.12.3");
  AssetFixture assets;
  assets.AddData("Configs/BacktraceSettings", R"({"Enabled": true})");
  assets.Use();
  DataServerClient::IsOffline = true;
  Zezozeda::LogBacktraceBreadcrumb("opened the fridge", LogKind::Message);
  MakeAsset<BacktraceInitializer>()->Initialize();
  game.Frames(1);
  Zezozeda::LogBacktraceBreadcrumb("took the milk", LogKind::Message);
  // abort runs no destructors, so the folder has to be removed by hand.
  std::filesystem::remove_all(assets.Folder);
  std::abort();
}

TEST(CrashReports, TellWhatLedThereAndNothingPrivate) {
  const KeptProfile profile;
  // Ending by SIGABRT shows that writing the report did not swallow the signal.
  EXPECT_EQ(WTERMSIG(OtherProcess("CrashReportsElsewhere.*", profile.Folder).End()), SIGABRT);
  // Opened on the same folder, so that the cache path leads to the report of the process that
  // died.
  const ProfileRun game(profile.Folder);
  const std::string report = Files::ReadText(Files::Path(Folder::Cache) + "/crash.txt").value_or("");
  EXPECT_THAT(report, testing::ContainsRegex("opened the fridge\n.*took the milk\n"));
  // The release 6.12.3 is cut to 6.12, and the names of host and device keep their lines but stay
  // empty.
  for (const char* line : {"\nvantor.hardware.kernel_version: 6.12\n", "\nhostname: \n", "\ndevice.name: \n"})
    EXPECT_THAT(report, HasSubstr(line));
  EXPECT_THAT(report, testing::Not(HasSubstr("a-secret")));
}
