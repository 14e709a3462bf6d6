#include <fcntl.h>
#include <gmock/gmock.h>
#include <spawn.h>
#include <sys/wait.h>

#include <cmath>
#include <thread>

#include "data/files.h"
#include "data/preferences.h"
#include "device/app.h"
#include "device/recording_host.h"
#include "game/core/game_run.h"
#include "game/persistence/saves/encrypted_player_preferences.h"
#include "game/persistence/saves/save_data_overrides.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/save_manager_telemetry.h"
#include "game/persistence/saves/user_data_manager.h"

using ::testing::ElementsAre;

namespace {
// One run of the game on a profile that outlives it.
struct KeptProfile {
  explicit KeptProfile(const std::string& folder) { Files::UseProfile(folder); }
};
struct Life : KeptProfile, GameRun {
  explicit Life(const std::string& folder) : KeptProfile(folder) {}
};

std::vector<std::string> TakeEvents() {
  std::vector<std::string> types;
  for (auto& queue = SaveManagerTelemetry::QueuedEvents(); !queue.empty(); queue.pop_front())
    types.push_back(queue.front().Parameters["eventType"]);
  return types;
}

struct SavesTest : testing::Test {
  std::string Profile = testing::TempDir() + "saves_test";
  std::string File = Profile + "/internal/SaveManager/appSaveFile.ssf", Backup = File + "backup";
  SavesTest() { std::filesystem::remove_all(Profile); }
  ~SavesTest() override { std::filesystem::remove_all(Profile); }
};
}  // namespace

TEST_F(SavesTest, EveryKindReturnsAfterLeavingAndAfterQuitting) {
  const std::string lost = Profile + "-killed";
  for (const App::Report report : {App::Report::Left, App::Report::WantsToQuit})
    for (const bool isSecure : {false, true}) {
      const auto begin = [&] {
        if (isSecure)
          for (const char* key : {"int", "float", "nan", "bool", "text", "queued"})
            SaveManager::Instance().AddEncryptedKey(key);
      };
      std::filesystem::remove_all(Profile);
      {
        Life life(Profile);
        begin();
        SaveManager& saves = SaveManager::Instance();
        saves.Save("int", INT32_MAX);
        saves.Save("float", 0.1f);
        saves.Save("nan", NAN);
        saves.Save("bool", true);
        saves.Save("text", "é€");
        for (int i = 0; i < 5; ++i) saves.SaveThreadSafe("queued", i);
        App::Tell(report);
        life.Frames(1);
        // What a kill would find now.
        std::filesystem::remove_all(lost);
        std::filesystem::copy(Profile, lost, std::filesystem::copy_options::recursive);
      }
      Life life(lost);
      begin();
      SaveManager& saves = SaveManager::Instance();
      EXPECT_EQ(saves.Load("int", 0), INT32_MAX);
      EXPECT_EQ(saves.Load("float", 0.0f), 0.1f);
      EXPECT_TRUE(std::isnan(saves.Load("nan", 0.0f)));
      EXPECT_EQ(saves.Load("bool", 0), 1);
      EXPECT_TRUE(saves.Load("bool", false));
      EXPECT_EQ(saves.Load("text", ""), "é€");
      EXPECT_EQ(saves.Load("queued", -1), 4);
      EXPECT_THAT(TakeEvents(), ElementsAre());
    }
  std::filesystem::remove_all(lost);
}

TEST_F(SavesTest, DamagedFilesGiveWayToTheirCopyAndAreReported) {
  const auto change = [](const std::string& path, std::string_view from, std::string_view to) {
    std::string text = Files::ReadText(path).value();
    ASSERT_NE(text.find(from), text.npos) << text;
    Files::WriteText(path, text.replace(text.find(from), from.size(), to));
  };
  const auto cut = [](const std::string& path) {
    const std::string text = Files::ReadText(path).value();
    Files::WriteText(path, text.substr(0, text.size() / 2));
  };
  const auto forget = [&](const char* key, const std::string& path) {
    change(path, std::string("\"") + key + "\":", std::string("\"other") + key + "\":");
  };
  const auto makeOld = [&](const std::string& path) { change(path, "\"Version\":2", "\"Version\":1"); };

  struct Case {
    const char* Name;
    std::function<void()> Damage;
    int Coins;  // 2 in the file, 1 in its copy, 7 with neither
    std::vector<std::string> Events;
    bool IsOpen = true;
  };
  const std::vector<std::string> once = {"MismatchedHash"}, twice = {"MismatchedHash", "MismatchedHash"};
  const Case cases[] = {
      {"intact", [] {}, 2, {}},
      {"missing", [&] { Files::Delete(File); }, 1, {}},
      {"cut", [&] { cut(File); }, 1, {}},
      {"changed", [&] { change(File, "\"Coins\":2", "\"Coins\":9"); }, 1, once},
      {"both changed", [&] { forget("Coins", File), forget("Coins", Backup); }, 7, twice, false},
      {"both cut", [&] { cut(File), cut(Backup); }, 0, {}},
      {"other device", [] { Host::Current().Device->UniqueId.Fix("fedcba9876543210"); }, 7, twice, false},
      {"old, with a number", [&] { makeOld(File); }, 2, {}},
      {"old, without", [&] { makeOld(File), change(File, "\"Coins\":2", "\"Coins\":\"2\""); }, 1, once},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.Name);
    std::filesystem::remove_all(Profile);
    {
      const Life life(Profile);
      SaveManager& saves = SaveManager::Instance();
      saves.AddEncryptedKey("Coins");
      saves.Save("Coins", 1);
      saves.Save();
      const std::string earlier = Files::ReadText(Backup).value();
      saves.Save("Coins", 2);
      saves.Save();
      EXPECT_EQ(Files::Read(File), Files::Read(Backup));
      Files::WriteText(Backup, earlier, true);
    }
    const Life life(Profile);
    one.Damage();
    if (!one.IsOpen) EncryptedPlayerPreferences::SetValue("Coins", "7");
    SaveManager& saves = SaveManager::Instance();
    saves.AddEncryptedKey("Coins");
    EXPECT_THAT(TakeEvents(), one.Events);
    EXPECT_EQ(saves.Load("Coins", 0), one.Coins);
    const auto before = Files::Read(File);
    saves.Save("Coins", 3);
    saves.Save();
    EXPECT_EQ(saves.Load("Coins", 0), 3);
    EXPECT_EQ(Files::Read(File) != before, one.IsOpen);
    const std::vector<std::string> onSave = {"MismatchedHash", "MismatchedHash", "SaveFileWriteException"};
    EXPECT_THAT(TakeEvents(), one.IsOpen ? std::vector<std::string>() : onSave);
  }
}

TEST_F(SavesTest, AFailedWriteIsReportedAndMadeUpFor) {
  const Life life(Profile);
  SaveManager& saves = SaveManager::Instance();
  saves.AddEncryptedKey("Coins");
  saves.Save("Coins", 2);
  const std::string folder = Profile + "/internal/SaveManager";
  Files::WriteText(folder, "in the way");
  saves.Save();
  ASSERT_EQ(SaveManagerTelemetry::QueuedEvents().size(), 1u);
  const auto event = SaveManagerTelemetry::QueuedEvents().front();
  EXPECT_EQ(event.Name, "DEBUG");
  EXPECT_EQ(event.Parameters.at("TYPE"), "SignedSaveFile");
  EXPECT_THAT(event.Parameters.at("EXCEPTION"),
              testing::StartsWith("IoError: Failed to write content to file (\"" + File + "\")"));
  EXPECT_THAT(TakeEvents(), ElementsAre("SaveFileWriteException"));
  Files::Delete(folder);
  saves.Save();
  EXPECT_THAT(TakeEvents(), ElementsAre());
  EXPECT_EQ(Files::Read(File), Files::Read(Backup));
}

TEST_F(SavesTest, KeysBecomeSecureAndPlainAgain) {
  const Life life(Profile);
  SaveManager& saves = SaveManager::Instance();
  saves.Save("largest", INT32_MAX);
  saves.Save("float", 2.5f);
  for (const char* key : {"largest", "float"}) {
    saves.AddEncryptedKey(key);
    EXPECT_TRUE(Preferences::Find(key).IsNone());
    EXPECT_TRUE(saves.ContainsEncryptedKey(key));
  }
  EXPECT_THAT(Files::ReadText(File).value(), testing::HasSubstr("2147483647")) << "a crash would lose it";
  EXPECT_EQ(saves.Load("largest", 0), INT32_MAX);
  EXPECT_EQ(saves.Load("float", 0.0f), 2.5f);

  saves.Remove("largest");
  EXPECT_FALSE(saves.ContainsKey("largest"));
  saves.Save("largest", 5);
  EXPECT_EQ(Preferences::Get("largest", 0), 5);

  saves.Overrides() = {{"largest", 8.0}, {"float", "no number"}};
  EXPECT_EQ(saves.Load("largest", 0), 8);
  EXPECT_EQ(saves.Load("float", 0.0f), 2.5f);

  for (int i = 0; i < 2; ++i) saves.SaveThreadSafe("queued", i);
  for (int i = 0; i < 2; ++i) {
    life.Frames(1);
    EXPECT_EQ(saves.Load("queued", -1), i);
  }
}

TEST_F(SavesTest, AConfigurationReplacesWhatWasSaved) {
  const Life life(Profile);
  SaveManager& saves = SaveManager::Instance();
  SaveDataOverrides(saves).Apply();  // without content
  EXPECT_TRUE(saves.IsFirstLaunch());
  const auto configuration = DynamicConfiguration::Create<SaveDataOverridesConfiguration>();
  for (const char* content :
       {R"({"SaveManagerOverrides": {"FirstLaunch": 0, "": 1}})", R"({"SaveManagerOverrides": 5})"}) {
    const auto json = MakeAsset<JsonFile>();
    json->ParseFromString(content);
    configuration->Reload(json);
  }
  SaveDataOverrides::Apply(saves, *configuration);
  EXPECT_FALSE(saves.IsFirstLaunch());
  EXPECT_EQ(saves.Load("", 0), 0);
}

TEST_F(SavesTest, HiddenPreferencesCanOnlyBeReadHere) {
  const Life life(Profile);
  for (const char* text : {"", "42", "é€"}) {
    EncryptedPlayerPreferences::SetValue("twelve chars", text);
    EXPECT_EQ(EncryptedPlayerPreferences::GetValue("twelve chars"), text);
  }
  Preferences::Save();
  EXPECT_THAT(Files::ReadText(Profile + "/preferences.json").value(),
              testing::ContainsRegex("^\\{\n  \"[0-9A-F]{40}\": \"[A-Za-z0-9+/=]+\"\n\\}\n$"));
  Host::Current().Device->UniqueId.Fix("fedcba9876543210");
  EXPECT_EQ(EncryptedPlayerPreferences::GetValue("twelve chars"), std::nullopt);
  EncryptedPlayerPreferences::RemoveKey("twelve chars");
}

namespace {
std::string List(const char* name) {
  return SaveManager::Instance().Load(std::string("PersistentDataAndroidBackup") + name, "");
}
}  // namespace

TEST_F(SavesTest, ThePlayersNumberIsDrawnOnceAndTakenFromOlderPlaces) {
  std::string drawn;
  for (const bool isFirst : {true, false}) {
    const Life life(Profile);
    const VantorUserData& user = VantorUserData::Instance();
    EXPECT_EQ(user.NewPrivateId(), isFirst);
    if (isFirst) drawn = user.PrivateId();
    EXPECT_EQ(user.PrivateId(), drawn);
    EXPECT_EQ(RecordingHost::Current().Calls.size(), isFirst ? 1u : 0u) << "the backup hears of changes only";
    EXPECT_EQ(List("Keys"), VantorUserData::PrivateSaveKey);
  }

  using Prepare = void (*)(SaveManager&, std::map<std::string, std::string>&);
  const auto hide = [](SaveManager& saves, auto&) {
    saves.AddEncryptedKey(VantorUserData::PrivateSaveKey);
    saves.Save(VantorUserData::PrivateSaveKey, "signed");
    saves.Save();
  };
  const std::tuple<const char*, std::string, Prepare> cases[] = {
      {"signed file", "signed", hide},
      {"record", "abc",
       [](SaveManager& saves, auto&) { saves.Save("VantorNetwork", "{\"VantorID\":\"abc\", \"x\":1}"); }},
      {"legacy record", "abc", [](SaveManager&, auto& texts) { texts["VantorNetwork"] = "{\"VantorID\":\"abc\"}"; }},
      {"legacy text", "old", [](SaveManager&, auto& texts) { texts[VantorUserData::PrivateSaveKey] = "old"; }},
      {"a record with a number", "stored",
       [](SaveManager& saves, auto&) {
         saves.Save(VantorUserData::PrivateSaveKey, "stored");
         saves.Save("VantorNetwork", "{\"VantorID\":5}");
       }},
  };
  for (const auto& [name, expected, prepare] : cases) {
    SCOPED_TRACE(name);
    std::filesystem::remove_all(Profile);
    const Life life(Profile);
    prepare(SaveManager::Instance(), RecordingHost::Current().LegacyTexts);
    EXPECT_EQ(VantorUserData::Instance().PrivateId(), expected);
    EXPECT_EQ(Preferences::Get(VantorUserData::PrivateSaveKey, ""), expected);
    EXPECT_TRUE(RecordingHost::Current().LegacyTexts.empty());
    EXPECT_THAT(SaveManager::Instance().Load("VantorNetwork", ""), testing::Not(testing::HasSubstr("abc")));
  }
}

TEST_F(SavesTest, TheBackupKnowsWhatIsItsOwn) {
  const Life life(Profile);
  UserDataManager::SaveString("CloudSaveId", "1");
  UserDataManager::SaveString("Id", "2");
  EXPECT_EQ(List("Keys"), "CloudSaveId,Id");
  UserDataManager::Remove("CloudSaveId");
  EXPECT_EQ(List("Keys"), "Id");
  EXPECT_EQ(List("RemovedKeys"), "CloudSaveId");
  UserDataManager::SaveString("CloudSaveId", "3");
  EXPECT_EQ(List("Keys"), "Id,CloudSaveId");
  EXPECT_EQ(List("RemovedKeys"), "");
  EXPECT_EQ(List("LastEditTime"), "1780740000");
}

constexpr int ReportPipe = 100;

// The other process of the next test: counts up, and tells after each save how far it has come.
TEST(SavesKill, DISABLED_SavesForEver) {
  const Life life(std::getenv("PROFILE"));
  SaveManager& saves = SaveManager::Instance();
  saves.AddEncryptedKey("Counter");
  saves.AddEncryptedKey("Filling");
  for (int i = saves.Load("Counter", 0) + 1;; ++i) {
    saves.Save("Counter", i);
    saves.Save("Filling", std::string(size_t(i % 20'000), 'x'));
    saves.Save();
    ASSERT_EQ(write(ReportPipe, &i, sizeof i), long(sizeof i));
  }
}

TEST_F(SavesTest, AKillLosesNothingThatWasSaved) {
  const char* wish = std::getenv("KILLS");
  const std::string profile = "PROFILE=" + Profile;
  const char* arguments[] = {"test", "--gtest_filter=SavesKill.*", "--gtest_also_run_disabled_tests", "--gtest_brief=1",
                             nullptr};
  char* environment[] = {const_cast<char*>(profile.c_str()), nullptr};
  for (int round = 0; round < (wish ? std::atoi(wish) : 8); ++round) {
    int reports[2];
    ASSERT_EQ(pipe2(reports, O_CLOEXEC), 0);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, reports[1], ReportPipe);
    pid_t child;
    ASSERT_EQ(posix_spawn(&child, "/proc/self/exe", &actions, nullptr, const_cast<char**>(arguments), environment), 0);
    posix_spawn_file_actions_destroy(&actions);
    close(reports[1]);
    int finished = 0, next;
    ASSERT_EQ(read(reports[0], &finished, sizeof finished), long(sizeof finished)) << "the other process does not save";
    std::this_thread::sleep_for(std::chrono::microseconds(round * 137 % 5'000));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    while (read(reports[0], &next, sizeof next) == long(sizeof next)) finished = next;
    close(reports[0]);

    const Life life(Profile);
    SaveManager& saves = SaveManager::Instance();
    saves.AddEncryptedKey("Counter");
    saves.AddEncryptedKey("Filling");
    ASSERT_THAT(TakeEvents(), ElementsAre());
    const int found = saves.Load("Counter", 0);
    ASSERT_GE(found, finished);
    ASSERT_LE(found, finished + 1);
    ASSERT_EQ(saves.Load("Filling", "").size(), size_t(found % 20'000));
  }
}
