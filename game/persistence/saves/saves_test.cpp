/*
 * Plays short lives of the game on a profile folder and checks what a later life finds there.
 * Several tests save in one ProfileRun, end it, and read in another, where the secure keys must be
 * registered again before their values can be found. The tests with DISABLED_ in their names run
 * in a second process that OtherProcess starts, so that a real signal can end it. Trouble shows as
 * queued telemetry events, which TakeEvents removes as it reads them.
 */
#include <gmock/gmock.h>

#include <clocale>
#include <cmath>
#include <thread>

#include "data/files.h"
#include "data/preferences.h"
#include "device/app.h"
#include "device/recording_host.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/encrypted_player_preferences.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/persistence/saves/save_data_overrides.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/save_manager_telemetry.h"
#include "game/persistence/saves/signed_save_file.h"
#include "game/persistence/saves/user_data_manager.h"

using ::testing::ElementsAre;
using ::testing::Pair;

namespace {
// Empties the queue while reading, so a second call tells only what has happened since the first.
std::vector<std::string> TakeEvents() {
  std::vector<std::string> types;
  for (auto& queue = SaveManagerTelemetry::QueuedEvents(); !queue.empty(); queue.pop_front())
    types.push_back(queue.front().Parameters["eventType"]);
  return types;
}

// The members are built in this order and each path needs the one before it. Profile lies below
// the kept folder, so a test can delete or copy it whole.
struct SavesTest : testing::Test {
  KeptProfile Kept;
  std::string Profile = Kept.Folder + "/profile";
  std::string File = Profile + "/internal/SaveManager/appSaveFile.ssf", Backup = File + "backup";
};

// The length is given because the text holds a zero byte: a view made from the bare literal would
// end there, after 14 of the 21 bytes.
constexpr std::string_view OddText("é€ 🧸 \"\\\n\0&#233;", 21);
// Values that a careless detour through text would change: 0.1f has no exact decimal form that
// short, 1e-40f is below the smallest normal float, and 3e38f is close to the largest.
constexpr std::pair<const char*, float> Floats[] = {{"tenth", 0.1f},  {"half", 1.5f},  {"below zero", -0.0f},
                                                    {"tiny", 1e-40f}, {"huge", 3e38f}, {"endless", -INFINITY}};

// Calls `use` for the secure keys and for the plain ones, with what stands in front of their names.
template <class Use>
void WithBothKinds(Use use) {
  SaveManager& saves = SaveManager::Instance();
  const std::string secure = "secure ";
  // A key counts as secure only in a run that registered it, so this has to happen before `use`,
  // when reading as well as when saving.
  for (const char* key : {"int", "nan", "bool", "text", "queued"}) saves.AddEncryptedKey(secure + key);
  for (const auto& [key, number] : Floats) saves.AddEncryptedKey(secure + key);
  for (const std::string& kind : {secure, std::string("plain ")}) use(saves, kind);
}

void SaveEveryKind(SaveManager& saves, const std::string& kind) {
  saves.Save(kind + "int", INT32_MAX);
  saves.Save(kind + "nan", NAN);
  saves.Save(kind + "bool", true);
  saves.Save(kind + "text", OddText);
  for (const auto& [key, number] : Floats) saves.Save(kind + key, number);
  // Five values wait under one name. Only if they are applied in order, and all of them before the
  // file is written, is 4 what remains.
  for (int i = 0; i < 5; ++i) saves.SaveThreadSafe(kind + "queued", i);
}

void ExpectEveryKind(SaveManager& saves, const std::string& kind) {
  SCOPED_TRACE(kind);
  EXPECT_EQ(saves.Load(kind + "int", 0), INT32_MAX);
  // NaN is not equal to itself, so EXPECT_EQ could not hold here.
  EXPECT_TRUE(std::isnan(saves.Load(kind + "nan", 0.0f)));
  EXPECT_EQ(saves.Load(kind + "bool", 0), 1);
  EXPECT_TRUE(saves.Load(kind + "bool", false));
  EXPECT_EQ(saves.Load(kind + "text", ""), OddText);
  // The default of 7 is none of the saved numbers, so a lost value cannot pass for a found one.
  for (const auto& [key, number] : Floats) EXPECT_EQ(saves.Load(kind + key, 7.0f), number) << key;
  EXPECT_EQ(saves.Load(kind + "queued", -1), 4);
}
}  // namespace

TEST_F(SavesTest, EveryKindReturnsAfterLeavingAndQuittingAndASecondLaterAnyway) {
  const std::string lost = Profile + "-killed";
  // The last case tells the game nothing, so there the values must reach the disk by the passing
  // of time alone.
  for (const std::optional<App::Report> report : {std::optional(App::Report::Left), {App::Report::WantsToQuit}, {}}) {
    std::filesystem::remove_all(Profile);
    {
      const ProfileRun life(Profile);
      WithBothKinds(SaveEveryKind);
      // WithBothKinds has already created the SaveManager, so this object's handlers are added
      // after that. What they save must still get into the file.
      Object late;  // saves when it hears of the end, after everybody else
      const auto save = [] {
        SaveManager::Instance().AddEncryptedKey("late");
        SaveManager::Instance().Save("late", 1);
      };
      App::Paused.Add(&late, save);
      App::Quitting.Add(&late, save);
      if (report) App::Tell(*report);
      // One frame has to do after a report although ten values are queued, five for each kind;
      // applied one a frame, nine would be missing.
      life.Frames(report ? 1 : 60);
      // What a kill would find now.
      std::filesystem::remove_all(lost);
      // Copied while the run is still alive, so that nothing written at its end can help the
      // values into the copy.
      std::filesystem::copy(Profile, lost, std::filesystem::copy_options::recursive);
    }
    const ProfileRun life(lost);
    WithBothKinds(ExpectEveryKind);
    SaveManager::Instance().AddEncryptedKey("late");
    // Without a report the late handler never ran, and the default of 0 comes back.
    EXPECT_EQ(SaveManager::Instance().Load("late", 0), report ? 1 : 0);
    EXPECT_THAT(TakeEvents(), ElementsAre());
  }
}

TEST(SavesElsewhere, DISABLED_SavesAndPlaysOn) {
  // A C++ program starts in the "C" locale; this takes over the language that the starting test
  // put into the environment.
  std::setlocale(LC_ALL, "");
  // Must come before the report below, because the other side sends its signal as soon as it hears
  // that.
  App::CatchSignals();
  const ProfileRun life(OtherProcess::Profile());
  WithBothKinds(SaveEveryKind);
  OtherProcess::Report(0);
  while (!App::IsQuitting()) life.Frames(1, 0);  // no time passes in which preferences would write themselves
  // Leaves without running destructors, so what is on disk was written because of the signal and
  // not by an orderly end of the run. The starting test expects the status 0.
  _exit(0);
}

TEST(SavesElsewhere, DISABLED_FindsEveryKind) {
  std::setlocale(LC_ALL, "");
  const ProfileRun life(OtherProcess::Profile());
  WithBothKinds(ExpectEveryKind);
  EXPECT_THAT(TakeEvents(), ElementsAre());
  if (!HasFailure()) _exit(0);  // without a line of its own among the tests that held
}

// One process saves under German and ends by SIGTERM, and a second one reads under Turkish. Both
// languages write a decimal comma and Turkish has its own upper and lower case for the letter i,
// so numbers or names that follow the locale would not come back.
TEST_F(SavesTest, EveryKindReturnsAfterASignalToEndAndInAnotherLanguage) {
  const char* more = std::getenv("LOCPATH");  // for a machine on which the two are not installed
  const std::string locales = std::string("LOCPATH=") + (more ? more : "");
  OtherProcess first("SavesElsewhere.*SavesAndPlaysOn", Profile, {"LANG=de_DE.UTF-8", locales});
  // Waits until the other process has saved everything; a signal sent earlier would test too
  // little.
  ASSERT_TRUE(first.Hear());
  EXPECT_EQ(first.End(SIGTERM), 0);
  EXPECT_EQ(OtherProcess("SavesElsewhere.*FindsEveryKind", Profile, {"LANG=tr_TR.UTF-8", locales}).End(), 0);
}

// Digests and cipher were worked out by other programs. Whoever changes these forms voids every child's save.
TEST_F(SavesTest, WhatIsStoredKeepsItsForm) {
  const ProfileRun life(Profile);
  // Fixed before the SaveManager is first used, since the signature and the hidden preference
  // expected below hold for these settings only.
  for (const char* pair : {"save_prefix=PPPPPPPPPPPPPPP1", "save_suffix=SSSSSSSSSSSSSSS1",
                           "preferences_prefix=ppppppppppppppp1", "preferences_suffix=sssssssssssssss1"})
    Host::Current().Settings.SetPair(pair);
  SaveManager& saves = SaveManager::Instance();
  for (const char* key : {"Volume", "Name", "Coins"}) saves.AddEncryptedKey(key);
  saves.Save("Volume", 0.1f);
  saves.Save("Name", "Zoé");
  saves.Save("Coins", 5);
  saves.Save();
  // The file begins with a UTF-8 byte order mark and lists its keys sorted, not in the order of
  // saving. Letters beyond ASCII are escaped, and 0.1f is written with the digits of its value as
  // a double, so that it reads back as the same float.
  EXPECT_EQ(AsText(Files::Read(File).value()),
            "\xEF\xBB\xBF"
            R"({"Signed":{"Data":{"Coins":5, "Name":"Zo\u00e9", "Volume":0.10000000149011612}, "Version":2}, )"
            R"("Signature":"3aDZKHg8KCsVqvIdckFbvUP4I3LgfQnimzfWVmympSk="})");
  EncryptedPlayerPreferences::SetValue("twelve chars", "42");
  EXPECT_EQ(Preferences::Get("33918DF9AB45CC42B3A11D01B8DD3BF2C94A752E", ""), "wG2q/N0Rjojz4uMG0RdBxjQxkRfZvrOI");
}

TEST_F(SavesTest, HiddenPreferencesHoldEveryKindWhileNoFileOpens) {
  const ProfileRun life(Profile);
  // Data without a signature, and no copy beside it: neither file can be opened, so the secure
  // values must go to the hidden preferences instead.
  Files::WriteText(File, R"({"Signed":{"Data":{"Coins":9}, "Version":2}})");
  WithBothKinds(SaveEveryKind);
  // One queued value is applied each frame, so the five values of each of the two kinds need ten
  // frames.
  life.Frames(10);
  WithBothKinds(ExpectEveryKind);
  // A secure value must not turn up under its plain name, even while there is no signed file to
  // hold it.
  EXPECT_TRUE(Preferences::Find("secure int").IsNone());
  // The file has no signature to expect, hence "null". The one worked out from its data has 32
  // bytes, which base64 turns into 44 characters.
  EXPECT_THAT(SaveManagerTelemetry::QueuedEvents().front().Parameters,
              ElementsAre(Pair("TYPE", "SignedSaveFile"), Pair("eventType", "MismatchedHash"),
                          Pair("expectedSignature", "null"), Pair("signature", testing::SizeIs(44)),
                          Pair("signedData", R"({"Coins":9})")));
}

TEST_F(SavesTest, ASignedFileTellsWhatBecomesOfItAndCanBeWrittenAnew) {
  const ProfileRun life(Profile);
  const SignedSaveFile::Seal seal{.Prefix = "a", .Device = "b", .Suffix = "c"};
  const Object listener;
  // A diary of the file's events: "+" for a value set, "-" for a key removed, "." for a save and
  // "!" for a load.
  std::string heard;
  SignedSaveFile file(Profile + "/signed.ssf", seal);
  file.ValueSet.Add(&listener, [&](SignedSaveFile&, const std::string& key) { heard += "+" + key; });
  file.KeyRemoved.Add(&listener, [&](SignedSaveFile&, const std::string& key) { heard += "-" + key; });
  file.FileSaved.Add(&listener, [&] { heard += "."; });
  file.Save("Coins", 5);
  file.Save("Doll", "Fangor");
  file.Remove("Doll");
  // Removing a key that is not there must not be announced.
  file.Remove("Nothing");
  // Taken before Clear(), which empties the file's own values; SetSignedData() puts them back from
  // here.
  const ValueMap values = file.SignedData();
  file.Clear();
  EXPECT_FALSE(file.ContainsKey("Coins"));
  file.SetSignedData(values);
  file.Save();
  // Neither Clear() nor SetSignedData() announces single keys, so between the removal and the save
  // nothing is heard.
  EXPECT_EQ(heard, "+Coins+Doll-Doll.");

  // Shares only the path and the seal with the first object, so the values it finds must come from
  // the disk.
  SignedSaveFile again(file.FilePath(), seal);
  again.FileLoaded.Add(&listener, [&] { heard += "!"; });
  again.Load();
  EXPECT_EQ(heard.back(), '!');
  EXPECT_EQ(again.Version(), 2);
  EXPECT_EQ(again.Load("Coins", 0), 5);
}

TEST_F(SavesTest, TheCloudIsOfferedEverySave) {
  struct Cloud : Object, ICloudSaving {
    std::vector<std::string> Offers;
    // Passes the kind on in place of the number, so that the list of offers shows which overload
    // was called.
    void Save(std::string_view key, int32_t value, bool isEncrypted) override { Save(key, "int", isEncrypted); }
    void Save(std::string_view key, float value, bool isEncrypted) override { Save(key, "float", isEncrypted); }
    void Save(std::string_view key, const std::string& value, bool isEncrypted) override {
      // Thrown while the queue is being emptied inside Save(). The value queued behind it must
      // still be offered, and the file still be written.
      if (key == "refused") throw ApplicationError("The cloud is full");
      Offers.push_back(std::string(key) + " " + value + (isEncrypted ? " secure" : ""));
    }
    void WhenReadComplete(Handler<>) override {}
    void ValidateUser(Handler<bool>) override {}
  };
  const ProfileRun life(Profile);
  const Cloud& cloud = CoreServices::Own<ICloudSaving>(std::make_unique<Cloud>());
  SaveManager& saves = SaveManager::Instance();
  saves.AddCloudKey("Coins", true);
  saves.Save("Coins", 5);
  saves.Save("Volume", 0.5f);
  saves.SaveThreadSafe("refused", "text");
  saves.SaveThreadSafe("Doll", "Fangor");
  saves.Save();
  // Only "Coins" was registered as a cloud key with encryption, so only its offer is marked as
  // secure.
  EXPECT_THAT(cloud.Offers, ElementsAre("Coins int secure", "Volume float", "Doll Fangor"));
  EXPECT_TRUE(Files::Exists(File)) << "the cloud's trouble is not the file's";
}

TEST_F(SavesTest, DamagedFilesGiveWayToTheirCopyAndAreReported) {
  // Replaces the first occurrence. The check matters because a text that is not found would leave
  // the file intact, and the case would prove nothing.
  const auto change = [](const std::string& path, std::string_view from, std::string_view to) {
    std::string text = Files::ReadText(path).value();
    ASSERT_NE(text.find(from), text.npos) << text;
    Files::WriteText(path, text.replace(text.find(from), from.size(), to));
  };
  const auto cut = [](const std::string& path) {
    const std::string text = Files::ReadText(path).value();
    Files::WriteText(path, text.substr(0, text.size() / 2));
  };
  // Renames a key without signing the file anew, so the value is out of reach and the signature no
  // longer fits.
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
  // A missing or cut file gives way to its copy without an event, while a changed one is reported,
  // once for each file that fails. With both cut the manager goes on with an empty file and reads
  // the default of 0. Another device fits neither signature, so no file opens and 7 comes from the
  // hidden preferences.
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
      const ProfileRun life(Profile);
      SaveManager& saves = SaveManager::Instance();
      saves.AddEncryptedKey("Coins");
      saves.Save("Coins", 1);
      saves.Save();
      // The copy as it was with 1 coin. Saving makes file and copy equal, so this is put back
      // afterwards; then the number of coins tells which of the two was read.
      const std::string earlier = Files::ReadText(Backup).value();
      saves.Save("Coins", 2);
      saves.Save();
      EXPECT_EQ(Files::Read(File), Files::Read(Backup));
      Files::WriteText(Backup, earlier, true);
    }
    const ProfileRun life(Profile);
    // Comes after the run has started, because one case changes the run's device, but before the
    // SaveManager is created and opens the file.
    one.Damage();
    // Written after the damage, since a hidden preference can be read only with the device
    // identifier it was written with.
    if (!one.IsOpen) EncryptedPlayerPreferences::SetValue("Coins", "7");
    SaveManager& saves = SaveManager::Instance();
    saves.AddEncryptedKey("Coins");
    EXPECT_THAT(TakeEvents(), one.Events);
    EXPECT_EQ(saves.Load("Coins", 0), one.Coins);
    const auto before = Files::Read(File);
    // When the copy was used, both files must be equal already, before anything is saved again.
    EXPECT_TRUE(one.Coins != 1 || before == Files::Read(Backup)) << "the copy has not taken the file's place";
    saves.Save("Coins", 3);
    saves.Save();
    EXPECT_EQ(saves.Load("Coins", 0), 3);
    // While no file could be opened, saving must leave the damaged file as it is; the 3 coins are
    // then kept elsewhere.
    EXPECT_EQ(Files::Read(File) != before, one.IsOpen);
    // Each save tries the file and its copy again, which gives two mismatches, and then reports
    // that it could not write.
    const std::vector<std::string> onSave = {"MismatchedHash", "MismatchedHash", "SaveFileWriteException"};
    EXPECT_THAT(TakeEvents(), one.IsOpen ? std::vector<std::string>() : onSave);
  }
}

TEST_F(SavesTest, AFailedWriteIsReportedAndMadeUpFor) {
  const ProfileRun life(Profile);
  SaveManager& saves = SaveManager::Instance();
  saves.AddEncryptedKey("Coins");
  saves.Save("Coins", 2);
  const std::string folder = Profile + "/internal/SaveManager";
  // A plain file now has the name of the folder, so the save file cannot be created below it.
  Files::WriteText(folder, "in the way");
  saves.Save();
  ASSERT_EQ(SaveManagerTelemetry::QueuedEvents().size(), 1u);
  // A copy, because TakeEvents empties the queue further down.
  const auto event = SaveManagerTelemetry::QueuedEvents().front();
  EXPECT_EQ(event.Name, "DEBUG");
  EXPECT_EQ(event.Parameters.at("TYPE"), "SignedSaveFile");
  EXPECT_THAT(event.Parameters.at("EXCEPTION"),
              testing::StartsWith("IoError: Failed to write content to file (\"" + File + "\")"));
  EXPECT_THAT(TakeEvents(), ElementsAre("SaveFileWriteException"));
  Files::Delete(folder);
  // No value has changed since the failed attempt, so the values must still count as unwritten for
  // this call to write them.
  saves.Save();
  EXPECT_THAT(TakeEvents(), ElementsAre());
  EXPECT_EQ(Files::Read(File), Files::Read(Backup));
}

TEST_F(SavesTest, KeysBecomeSecureAndPlainAgain) {
  const ProfileRun life(Profile);
  SaveManager& saves = SaveManager::Instance();
  // A float cannot hold this number: the nearest one is 2147483648. A move into the signed file by
  // way of a float would be noticed.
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

  // Removing also ends the registration, which is why the next save lands in the plain
  // preferences.
  saves.Remove("largest");
  EXPECT_FALSE(saves.ContainsKey("largest"));
  saves.Save("largest", 5);
  EXPECT_EQ(Preferences::Get("largest", 0), 5);

  // A whole number given as 8.0 is accepted for an int, whereas a text in place of a float is
  // passed over and the stored 2.5 is read.
  saves.Overrides() = {{"largest", 8.0}, {"float", "no number"}};
  EXPECT_EQ(saves.Load("largest", 0), 8);
  EXPECT_EQ(saves.LoadLocal("largest", 0), 5);
  EXPECT_EQ(saves.Load("float", 0.0f), 2.5f);

  // Both values wait under one name and one is applied each frame, so the first frame shows 0 and
  // the second 1.
  for (int i = 0; i < 2; ++i) saves.SaveThreadSafe("queued", i);
  for (int i = 0; i < 2; ++i) {
    life.Frames(1);
    EXPECT_EQ(saves.Load("queued", -1), i);
  }
}

TEST_F(SavesTest, AConfigurationReplacesWhatWasSaved) {
  const ProfileRun life(Profile);
  SaveManager& saves = SaveManager::Instance();
  SaveDataOverrides(saves).Apply();  // without content
  EXPECT_TRUE(saves.IsFirstLaunch());
  const auto configuration = DynamicConfiguration::Create<SaveDataOverridesConfiguration>();
  // The second content has a number where the overrides belong. It must neither fail nor undo the
  // FirstLaunch of the first.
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
  const ProfileRun life(Profile);
  // All three go under one name, each replacing the one before, so the file below holds a single
  // entry.
  for (const char* text : {"", "42", "é€"}) {
    EncryptedPlayerPreferences::SetValue("twelve chars", text);
    EXPECT_EQ(EncryptedPlayerPreferences::GetValue("twelve chars"), text);
  }
  Preferences::Save();
  // Neither name nor text may be readable: the name is stored as 40 hexadecimal digits and the
  // text as base64.
  EXPECT_THAT(Files::ReadText(Profile + "/preferences.json").value(),
              testing::ContainsRegex("^\\{\n  \"[0-9A-F]{40}\": \"[A-Za-z0-9+/=]+\"\n\\}\n$"));
  // With another device identifier the entry is not found at all, and removing it must still pass
  // quietly.
  Host::Current().Device->UniqueId.Fix("fedcba9876543210");
  EXPECT_EQ(EncryptedPlayerPreferences::GetValue("twelve chars"), std::nullopt);
  EncryptedPlayerPreferences::RemoveKey("twelve chars");
}

namespace {
// Reads one of the backup's own records, such as "PersistentDataAndroidBackupKeys"; a record that
// was never written reads as empty.
std::string List(const char* name) {
  return SaveManager::Instance().Load(std::string("PersistentDataAndroidBackup") + name, "");
}
}  // namespace

TEST_F(SavesTest, ThePlayersNumberIsDrawnOnceAndTakenFromOlderPlaces) {
  std::string drawn;
  // The second round starts a new run on the same profile, so it must find the number that the
  // first one drew and stored.
  for (const bool isFirst : {true, false}) {
    const ProfileRun life(Profile);
    const VantorUserData& user = VantorUserData::Instance();
    EXPECT_EQ(user.NewPrivateId(), isFirst);
    if (isFirst) drawn = user.PrivateId();
    EXPECT_EQ(user.PrivateId(), drawn);
    EXPECT_EQ(RecordingHost::Current().Calls.size(), isFirst ? 1u : 0u) << "the backup hears of changes only";
    EXPECT_EQ(List("Keys"), VantorUserData::PrivateSaveKey);
  }

  using Prepare = void (*)(SaveManager&, std::map<std::string, std::string>&);
  // Puts the number into the signed file. The test expects it among the plain preferences
  // afterwards, so it has to be taken out of there.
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
         // The record's VantorID is a number and not a text, so it must be ignored in favour of
         // the stored one.
         saves.Save(VantorUserData::PrivateSaveKey, "stored");
         saves.Save("VantorNetwork", "{\"VantorID\":5}");
       }},
  };
  for (const auto& [name, expected, prepare] : cases) {
    SCOPED_TRACE(name);
    std::filesystem::remove_all(Profile);
    const ProfileRun life(Profile);
    // Has to come before the first use of VantorUserData in this run, which is when the older
    // places are searched.
    prepare(SaveManager::Instance(), RecordingHost::Current().LegacyTexts);
    EXPECT_EQ(VantorUserData::Instance().PrivateId(), expected);
    EXPECT_EQ(Preferences::Get(VantorUserData::PrivateSaveKey, ""), expected);
    // A legacy text is removed once its number has been taken over, and the record below no longer
    // contains it either.
    EXPECT_TRUE(RecordingHost::Current().LegacyTexts.empty());
    EXPECT_THAT(SaveManager::Instance().Load("VantorNetwork", ""), testing::Not(testing::HasSubstr("abc")));
  }
}

TEST_F(SavesTest, TheBackupKnowsWhatIsItsOwn) {
  const ProfileRun life(Profile);
  UserDataManager::SaveString("CloudSaveId", "1");
  UserDataManager::SaveString("Id", "2");
  EXPECT_EQ(List("Keys"), "CloudSaveId,Id");
  // A removed key changes from one list to the other. Saved again, it leaves the removed ones and
  // joins the end of the keys, behind "Id".
  UserDataManager::Remove("CloudSaveId");
  EXPECT_EQ(List("Keys"), "Id");
  EXPECT_EQ(List("RemovedKeys"), "CloudSaveId");
  UserDataManager::SaveString("CloudSaveId", "3");
  EXPECT_EQ(List("Keys"), "Id,CloudSaveId");
  EXPECT_EQ(List("RemovedKeys"), "");
  EXPECT_EQ(List("LastEditTime"), "1780740000");
}

// Counts up, and tells after each save how far it has come.
TEST(SavesElsewhere, DISABLED_SavesForEver) {
  const ProfileRun life(OtherProcess::Profile());
  SaveManager& saves = SaveManager::Instance();
  saves.AddEncryptedKey("Counter");
  saves.AddEncryptedKey("Filling");
  // Goes on from the stored count, because the rounds of the test that kills this process share
  // one profile.
  for (int i = saves.Load("Counter", 0) + 1;; ++i) {
    saves.Save("Counter", i);
    // The length follows from the counter, so a reader can tell whether both values come from the
    // same save.
    saves.Save("Filling", std::string(size_t(i % 20'000), 'x'));
    saves.Save();
    ASSERT_TRUE(OtherProcess::Report(i));
  }
}

TEST_F(SavesTest, AKillLosesNothingThatWasSaved) {
  // The number of rounds can be raised through the environment; without it there are 8.
  const char* wish = std::getenv("KILLS");
  for (int round = 0; round < (wish ? std::atoi(wish) : 8); ++round) {
    OtherProcess other("SavesElsewhere.*SavesForEver", Profile);
    // Waits for the first finished save, so that the kill does not hit a process that is still
    // starting.
    int finished = other.Hear().value_or(0);
    ASSERT_GT(finished, 0) << "the other process does not save";
    // Moves the kill to another moment each round: 0, 137, 274 microseconds and so on, starting
    // over below 5000.
    std::this_thread::sleep_for(std::chrono::microseconds(round * 137 % 5'000));
    // Reports sent before the kill may still be unread. They are taken afterwards, or `finished`
    // would be too low.
    other.End(SIGKILL);
    while (const std::optional<int> next = other.Hear()) finished = *next;

    const ProfileRun life(Profile);
    SaveManager& saves = SaveManager::Instance();
    saves.AddEncryptedKey("Counter");
    saves.AddEncryptedKey("Filling");
    ASSERT_THAT(TakeEvents(), ElementsAre());
    const int found = saves.Load("Counter", 0);
    ASSERT_GE(found, finished);
    // The kill may fall between a finished save and its report, so one more than the last reported
    // number is right too.
    ASSERT_LE(found, finished + 1);
    ASSERT_EQ(saves.Load("Filling", "").size(), size_t(found % 20'000));
  }
}
