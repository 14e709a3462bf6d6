/*
 * Drives the testers' dashboard in the packed game as a tester would: Open activates it and loads
 * a tab, Type enters text into a field, and the tests then read the labels, preferences or server
 * parameters that result. StaffDevice supplies the settings under which the dashboard is there to
 * be opened. Tests about what is remembered start the game several times over one kept profile, or
 * damage the preferences before the start. Warnings gathers the complaints of the log meanwhile.
 */
#include "game/dashboard/dashboard.h"

#include <gmock/gmock.h>

#include "canvas/label.h"
#include "canvas/text_field.h"
#include "data/preferences.h"
#include "game/dashboard/dashboard_activator.h"
#include "game/dashboard/dashboard_configuration.h"
#include "game/dashboard/tabs/engine_console.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/telemetry/telemetry_configuration.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "object/log.h"
#include "scene/scenes.h"
#include "tests/screens/packed_game.h"

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::UnorderedElementsAre;

namespace {
// `beforeStart` is a plain function pointer, so a lambda given here cannot capture anything; what
// it shares with its test has to be static.
PackedGameOptions StaffDevice(void (*beforeStart)() = nullptr) {
  return {.Settings = {{"staff_package", "studio"}, {"installed_packages", "studio"}}, .BeforeStart = beforeStart};
}

void Open(const char* tab) {
  Scenes::FindAll<DashboardActivator>().at(0)->ActivateDashboard();
  Dashboard::Current()->LoadContent(tab);
  PackedGame::Frames(2);
}

// The text is set quietly and EditEnded is then raised by hand, so listeners hear of one finished
// edit, as after real typing.
void Type(const char* field, const std::string& text) {
  TextField& input = *PackedGame::Find(field)->GetComponent<TextField>();
  input.SetQuietly(text);
  input.EditEnded(text);
}

// Registers its own address with the log, so it has to stay where it was constructed; emplace
// below builds it in place.
struct Warnings : Object {
  std::vector<std::string> Lines;
  Warnings() {
    Log::Written.Add(this, [this](const LogLine& line) {
      if (line.Kind != LogKind::Message) Lines.push_back(line.Text);
    });
  }
};
// Static because the function that fills it runs before the start and cannot capture.
std::optional<Warnings> s_warnings;
}  // namespace

TEST(DashboardTest, EachReportedModuleHasTheVersionThatItsFileSays) {
  const PackedGame game({});
  for (const std::string& module : VantorTelemetryWrapperConfiguration().PackagesUserProperties)
    EXPECT_EQ(TelemetryServiceManager::GetUserProperty("PACKAGE_" + module), "1.0.0") << module;
}

// Three starts share one profile. Each game lives in its own scope and ends before the profile is
// chosen again for the next, so a later start knows only what was stored.
TEST(DashboardTest, OnlyWhatATesterHasTypedIsAskedOfTheServerTomorrow) {
  const KeptProfile profile;
  std::string version;
  Files::UseProfile(profile.Folder);
  {
    const PackedGame game(StaffDevice());
    version = DataServerClient::Instance().Parameter("v");
    Open("Configurations");
    Type("Brand/Input", "Other");
    Type("Version/Input", version);  // looked at, and left as it was
    EXPECT_EQ(DataServerClient::Instance().Parameter("b"), "Other");
    Dashboard::Current()->Deactivate();
  }
  Files::UseProfile(profile.Folder);
  {
    const PackedGame game(StaffDevice());
    EXPECT_EQ(DataServerClient::Instance().Parameter("b"), "Other");
    // Typing the version that was already in use must store nothing; otherwise a newer build would
    // go on asking for the old one.
    EXPECT_EQ(Preferences::Get("DataServerClientTabVersion", "none"), "none") << "the next version asks for its own";
    Open("Configurations");
    PackedGame::Find("Resets/All")->GetComponent<Button>()->Clicked();
    EXPECT_EQ(DataServerClient::Instance().Parameter("b"), "Vantor") << "what the build says";
  }
  Files::UseProfile(profile.Folder);
  const PackedGame game(StaffDevice());
  // The reset has to outlast the restart too, not just change the running client.
  EXPECT_EQ(DataServerClient::Instance().Parameter("b"), "Vantor");
  EXPECT_THAT(ContentTab::TabsToPrewarm(), IsEmpty());
}

TEST(DashboardTest, DamagedValuesAreNamedOnceAndForgotten) {
  const auto damage = [] {
    // Empty entries between the commas are passed over in silence, Statistics is a real tab, and
    // only Gibberish deserves a warning.
    Preferences::Set("TabsToPrewarm", ",,Statistics,,Gibberish,");
    Preferences::Set("StatisticsSaveTabData", "{[\"nonsense\"");
    // These three hold a value of the wrong type or meaning. The test expects them to be ignored
    // without a line in the log.
    Preferences::Set("ZezozedaDashboard.Index.Home", "seven");
    Preferences::Set("StageRedirectToggle.MAIN_FLOOR", 77);
    Preferences::Set("DataServerClientTabVersion", 5);
    // Listening starts here, before the game does, so warnings given during the start are caught
    // as well.
    s_warnings.emplace();
  };
  const PackedGame game(StaffDevice(damage));
  Open("Statistics");
  EXPECT_TRUE(PackedGame::Find("Settings/FromLaunch"));
  // Exactly two lines in either order: a repeated complaint, or one about the other damaged
  // values, fails the test.
  EXPECT_THAT(s_warnings->Lines, UnorderedElementsAre(HasSubstr("Gibberish"), HasSubstr("list of statistics")));
  // Stops listening before `game` is torn down at the end of the scope, so the static listener
  // does not outlive the test.
  s_warnings.reset();
}

TEST(DashboardTest, AConfigurationOfWrongTypesLeavesItClosed) {
  const Session session;
  const auto configuration = DynamicConfiguration::Create<DashboardConfiguration>();
  const Handle<JsonFile> wrong = MakeAsset<JsonFile>();
  // An array stands where a flag belongs and a number where a list does. Afterwards the flag must
  // be false and the names a usable list.
  wrong->ParseFromString(R"({ "Enabled": [], "AuthorizedTabNames": 7 })");
  configuration->Reload(wrong);
  EXPECT_FALSE(configuration->Enabled);
  EXPECT_THAT(configuration->AuthorizedTabNames, ElementsAre("Home", "Statistics", "Engine Console"));
}

// They stay out of the list to choose from; the button of one opens the other.
TEST(DashboardTest, BothExamplesOpenOnceTheyAreAuthorised) {
  const PackedGame game(StaffDevice());
  const auto configuration = DynamicConfiguration::Create<DashboardConfiguration>();
  configuration->AuthorizedTabNames = {"Example Content Elements", "Example Content"};
  // Changing the object is followed by handing it to the dashboard, before the tab is opened.
  Dashboard::UpdateConfiguration(*configuration);
  Open("Example Content Elements");
  PackedGame::Frames(2);
  const auto hasText = [](std::string_view text) {
    return std::ranges::any_of(Scenes::FindAll<Label>(), [&](const auto& label) { return label->Text() == text; });
  };
  EXPECT_TRUE(hasText("This is an example of TextContentElement"));
  EXPECT_TRUE(hasText("This is an example of InputContentElement..."));
  for (const Ref<Label>& label : Scenes::FindAll<Label>())
    if (label->Text() == "This is an example of ButtonContentElement") label->GetAbove<Button>()->Clicked();
  PackedGame::Frames(2);
  EXPECT_TRUE(PackedGame::Find("Example/Elements"));
  EXPECT_TRUE(hasText("This is an example of TextContentElement"));
}

TEST(DashboardTest, TheConsoleShowsTheLastOfAFloodOfLines) {
  const PackedGame game(StaffDevice());
  Open("Engine Console");
  // Keeps 2,000 lines out of the test's output; the console must show them all the same.
  Log::Print = Log::Printing::Nothing;
  for (int i = 1; i <= 2000; ++i) Log::Message("line " + std::to_string(i));
  Log::Print = Log::Printing::All;
  PackedGame::Frames(6);
  const auto shown = [] {
    std::vector<std::string> lines;
    for (const Ref<Label>& line : PackedGame::Find("Log/Lines")->GetAllBelow<Label>()) lines.push_back(line->Text());
    return lines;
  };
  ASSERT_EQ(shown().size(), 200u);
  // 200 lines are kept, so the first one shown is 2000 - 200 + 1 = 1801.
  EXPECT_EQ(shown().front(), "line 1801");
  EXPECT_EQ(shown().back(), "line 2000");
  // A negative limit has to act like zero and empty the list.
  Type("Limit/Input", "-3");
  PackedGame::Frames(2);
  EXPECT_THAT(shown(), IsEmpty());
  Type("Limit/Input", "2");
  // With a limit of two the oldest line goes even though it is a warning, and "<b>" must remain
  // plain text in the label.
  Log::Warning("one");
  Log::Message("two <b>");
  Log::Message("three");
  PackedGame::Frames(2);
  EXPECT_THAT(shown(), ElementsAre("two <b>", "three"));
}
