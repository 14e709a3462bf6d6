// A family's choices on their way from one tablet to the next, through every trouble that an account server can have.
#include <gmock/gmock.h>

#include <random>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/persistence/cloud/cloud_saving.h"
#include "game/persistence/configurations/configurations_settings.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/platform/network/internet_reachability.h"
#include "loop/time.h"
#include "net/network.h"
#include "object/log.h"
#include "object/random.h"
#include "tests/servers/account_server.h"
#include "tests/servers/eventually.h"

namespace {
// Packages pastes these entries between the brackets of SaveKeys, so commas stand between them and
// none at the end. Other names that the tests save, such as FirstLaunch, must stay out of this
// list, or their expectations no longer hold.
constexpr const char* FamilysKeys = R"(
  {"KeyName": "Music", "CancelRead": false},
  {"KeyName": "Volume", "Type": "FLOAT", "CancelRead": false},
  {"KeyName": "Language", "Type": "STRING", "CancelRead": false},
  {"KeyName": "Stars", "IsEncrypted": true, "CancelRead": false},
  {"KeyName": "Wall_*", "Type": "STRING", "IsWildcard": true, "CancelRead": false})";

struct Packages : AssetFixture {
  explicit Packages(const std::string& keys = FamilysKeys) {
    AddData("Configs/CloudSaving", R"({"Enabled": true, "DistributeNewIDs": true})");
    Add<CloudKeys>(CloudKeys::Path, R"({"Keys": [{"TableName": "House", "SaveKeys": [)" + keys + "]}]}");
    Use();
  }
};

// One run of the game on one of the family's tablets.
struct Tablet : ProfileRun {
  // The order counts: the server's address, the device's id and the switch CloudSavingActive are
  // all in place before CloudSaving is made and initialized at the end.
  Tablet(const std::string& profile, const std::string& server) : ProfileRun(profile) {
    Log::Print = Log::Printing::Nothing;
    Host::Current().Settings.Set("account_server", server);
    // The id follows from the profile's path alone, so two runs on First are the same device,
    // while First and Second are two.
    Host::Current().Device->UniqueId.Fix("tablet-" + ToHex(Hash(Digest::Md5, AsBytes(profile))));
    Network::Pretend(Network::Quality::On);
    DataServerClient::IsOffline = true;
    DataServerClient::Instance().Initialize(*MakeAsset<ConfigurationsSettings>(), {}, DataServerCallbackMode::Single);
    Saves().Overrides().Set("com.vantor.saving.cloud.CloudSavingActive", true);
    VantorInternetReachability::PrewarmInstance();
    Frames(2);
    Cloud = &CoreServices::Own<ICloudSaving>(std::make_unique<CloudSaving>());
    EXPECT_TRUE(Cloud->Initialize());
  }
  // Log::Print is one setting for the whole process. Two tablets alive at once would share it, and
  // the first to go would turn the printing on for both, so the tests end one run before they
  // begin the next.
  ~Tablet() { Log::Print = Log::Printing::All; }

  static SaveManager& Saves() { return SaveManager::Instance(); }
  // Game time passes a hundred times as fast as the server's.
  static void Wait(float seconds) {
    // Wait(40) runs 400 frames of 0.001 s. At scale 100 each is 0.1 s for the game, which makes 40
    // s. The scale goes back to 1 at the end, since later frames would race otherwise.
    Time::Scale = 100;
    Frames(int(seconds * 10), 0.001f);
    Time::Scale = 1;
  }
  template <class Holds>
  static bool Until(Holds holds) {
    // The game's timers run fast here while the condition is polled, so this suits conditions that
    // need game time to pass, such as a change being sent. A bare Eventually keeps the normal
    // scale.
    Time::Scale = 100;
    const bool held = Eventually(holds, 0.001f);
    Time::Scale = 1;
    return held;
  }
  // The defaults show what is missing: a tablet without any of the five values gives "-1 -1.000000
  // none -1 none". A float is written with six decimals, so 0.1f becomes "0.100000".
  static std::string All() {
    SaveManager& saves = Saves();
    return std::to_string(saves.Load("Music", -1)) + " " + std::to_string(saves.Load("Volume", -1.0f)) + " " +
           saves.Load("Language", "none") + " " + std::to_string(saves.Load("Stars", -1)) + " " +
           saves.Load("Wall_Kitchen", "none");
  }
  static void Choose() {
    Saves().Save("Music", 3);
    Saves().Save("Volume", 0.1f);
    Saves().Save("Language", "français");
    Saves().Save("Stars", 7);
    Saves().Save("Wall_Kitchen", "#FF8899");
  }
  // What All() gives after Choose(), in the same order and spelling as OfAccount(). Whoever
  // changes a value, a key or the order must change all four together.
  static constexpr const char* Chosen = "3 0.100000 français 7 #FF8899";

  // CoreServices owns the object; this pointer is only for calls that ICloudSaving may not offer.
  CloudSaving* Cloud;
};

struct CloudTest : testing::Test {
  // Packaged has to stay the first member: the two paths below are built from its folder, and
  // members are initialized in the order of their declaration.
  Packages Packaged;
  AccountServer Server;
  std::string First = Packaged.Folder + "/first", Second = Packaged.Folder + "/second";
  std::string User;  // the family's public id

  // The first tablet's choices reach the account.
  void ChooseOnFirst() {
    const Tablet first(First, Server.Url());
    Tablet::Choose();
    // A failed ASSERT leaves only this function, not the test that called it. The checks that
    // follow in the test then fail as well, with User still empty.
    ASSERT_TRUE(Eventually([&] { return first.Cloud->IsUserValidated(); }));
    Tablet::Wait(40);
    // OfAccount() looks the values up under User, so it has to be known before the next line asks.
    // The id is read while the tablet still runs.
    User = CloudUserData::Instance().PublicId();
    ASSERT_TRUE(Tablet::Until([&] { return OfAccount() == Tablet::Chosen; })) << OfAccount();
  }
  // A new tablet has what the device's backup brings; an early one knows no public id yet.
  void Restore(const std::string& from, const std::string& to, int idCount = 2) const {
    // Loops restore to the same folder again and again, so whatever an earlier round kept there
    // has to go first. Only the ids are carried over, none of the family's choices.
    std::filesystem::remove_all(to);
    std::string ids[2];
    // The private id stands first, so an idCount of 1 brings it alone, as in a backup made before
    // the public id was known.
    constexpr const char* Keys[] = {VantorUserData::PrivateSaveKey, CloudUserData::PublicSaveKey};
    {
      // Both runs are reached through SaveManager::Instance(), so the old one ends with this block
      // before the fresh one begins.
      const ProfileRun old(from);
      for (int i = 0; i < 2; ++i) ids[i] = SaveManager::Instance().Load(Keys[i], "");
    }
    const ProfileRun fresh(to);
    for (int i = 0; i < idCount; ++i) SaveManager::Instance().Save(Keys[i], ids[i]);
  }
  // Gives the text as the account holds it. A missing value and one that is not a string both give
  // "none".
  std::string Text(const char* key) const {
    const Value value = Server.Saved(User, "House", key);
    const std::string* text = value.Get<std::string>();
    return text ? *text : "none";
  }
  // For keys of type STRING, which the account holds in Base64. A value that is there but empty
  // gives "", not "none", so a wall that was washed off can be told from one never painted.
  std::string Words(const char* key) const {
    const Value value = Server.Saved(User, "House", key);
    const std::string* text = value.Get<std::string>();
    return text ? std::string(AsText(FromBase64(*text).value_or(Bytes()))) : "none";
  }
  std::string OfAccount() const {
    // The account may spell the number differently from std::to_string, so it is read and written
    // anew: "0.1" becomes "0.100000", as in All(). "none" is passed on untouched, because
    // std::stof would throw on it.
    const std::string volume = Text("Volume");
    return Text("Music") + " " + (volume == "none" ? volume : std::to_string(std::stof(volume))) + " " +
           Words("Language") + " " + Text("Stars") + " " + Words("Wall_Kitchen");
  }
};
}  // namespace

TEST(CloudKeys, PatternsMatchFromOneEnd) {
  // A star at the end asks for a beginning and may stand for nothing, so "Score*" takes "Score". A
  // star in front asks for an ending. With stars at both ends only the beginning counts: "*Score*"
  // takes "ScoreBoard" but not "MyScores". A pattern without a star at an end matches nothing, not
  // even its own name.
  const std::tuple<const char*, const char*, bool> cases[] = {
      {"Score*", "ScoreLevel1", true}, {"Score*", "Score", true},       {"Score*", "MyScore", false},
      {"*Score", "MyScore", true},     {"*", "anything", true},         {"Sc*re", "Score", false},
      {"Score", "Score", false},       {"*Score*", "ScoreBoard", true}, {"*Score*", "MyScores", false},
  };
  for (const auto& [pattern, key, matches] : cases)
    EXPECT_EQ(TableKey::IsKeyWildcardValid(pattern, key), matches) << pattern << " " << key;
}

TEST(CloudKeys, APatternForAllLeavesOutWhatTheServiceRemembers) {
  const Packages packages(R"({"KeyName": "*", "IsWildcard": true})");
  const AccountServer server;
  const Tablet tablet(packages.Folder + "/tablet", server.Url());
  for (int i = 0; i < 9; ++i) Tablet::Saves().Save("Toy" + std::to_string(i), i);
  // The names that a pattern has matched are kept in one text with "~" between them. The list is
  // itself a saved value, so a pattern for all could match the list's own name.
  const std::string matched = Tablet::Saves().Load("com.vantor.saving.cloud.WildcardKeys", "");
  EXPECT_THAT(matched, testing::HasSubstr("Toy0~"));
  EXPECT_THAT(matched, testing::HasSubstr("~Toy8"));
  for (const char* own :
       {"com.vantor.saving.cloud.WildcardKeys", "CloudSaveReadHasOccurred", "CloudSavingForceSyncRequested"})
    EXPECT_THAT(matched, testing::Not(testing::HasSubstr(own)));
}

TEST_F(CloudTest, ANewTabletHasWhatTheFamilyChose) {
  ChooseOnFirst();
  Restore(First, Second);
  {
    const Tablet second(Second, Server.Url());
    int told = 0;
    second.Cloud->WhenReadComplete({second.Cloud, [&] { ++told; }});
    // Nothing has been read yet: the restored profile holds the two ids and no choices.
    EXPECT_EQ(Tablet::All(), "-1 -1.000000 none -1 none");
    Tablet::Saves().Save("Music", 4);  // a tap before the account was read loses nothing
    ASSERT_TRUE(Eventually([&] { return told == 1; }));
    // The 4 saved before the read outlives the account's 3, while the four untouched values are
    // filled in from the account.
    EXPECT_EQ(Tablet::All(), "4 0.100000 français 7 #FF8899");
    EXPECT_TRUE(Tablet::Saves().ContainsEncryptedKey("Stars"));
    Tablet::Wait(40);
    EXPECT_TRUE(Tablet::Until([&] { return OfAccount() == "4 0.100000 français 7 #FF8899"; })) << OfAccount();
    // The run ends right after this without any wait, so it is left to the next run to find the
    // change and send it.
    Tablet::Saves().Save("Wall_Kitchen", "");  // washed off
  }
  const Tablet again(Second, Server.Url());  // what an earlier run has not sent, and what a pattern once matched
  Tablet::Wait(40);
  // The space at the end belongs to the expected text: the wall's value is there, but empty.
  // "none" would mean that the account had lost it.
  EXPECT_TRUE(Tablet::Until([&] { return OfAccount() == "4 0.100000 français 7 "; })) << OfAccount();
  // Everything has been sent by now, so 100 more seconds of game time without a change must not
  // add one request.
  const size_t before = Server.Requests().size();
  Tablet::Wait(100);
  EXPECT_EQ(Server.Requests().size(), before) << "nothing to say";
}

TEST_F(CloudTest, ABackupFromBeforeTheServerKnewTheFamilyIsAsGood) {
  ChooseOnFirst();
  // Only the private id is restored, so the account has to be found without the public one.
  Restore(First, Second, 1);
  const Tablet second(Second, Server.Url());
  Tablet::Saves().Save("Music", 4);
  EXPECT_TRUE(Tablet::Until([&] { return OfAccount() == "4 0.100000 français 7 #FF8899"; }));
  EXPECT_EQ(Tablet::All(), OfAccount());
}

TEST_F(CloudTest, AWallHasThePatternAndTheColourOfOneTablet) {
  ChooseOnFirst();
  const auto paint = [&](const std::string& profile, const char* pattern, const char* colour) {
    const Tablet tablet(profile, Server.Url());
    // The colours are chosen only once the account has been read, so each tablet paints over what
    // the other one left there.
    EXPECT_TRUE(Eventually([&] { return tablet.Cloud->IsUserValidated() && !tablet.Cloud->IsReading(); }));
    Tablet::Saves().Save("Wall_Hall_GUID", pattern);
    Tablet::Saves().Save("Wall_Hall_COLOR", colour);
    Tablet::Wait(40);
    const auto wall = [&] { return Words("Wall_Hall_GUID") + Words("Wall_Hall_COLOR"); };
    EXPECT_TRUE(Tablet::Until([&] { return wall() == std::string(pattern) + colour; })) << wall();
  };
  paint(First, "plain", "pink");
  Restore(First, Second);
  paint(Second, "stars", "white");
  // The first tablet chooses "plain" again, as in its own earlier run, but the account holds
  // "stars" and "white" by now. If it sent only the colour, the account would end with "stars" and
  // "blue", a wall that nobody painted.
  paint(First, "plain", "blue");
}

TEST_F(CloudTest, OfTwoTabletsInTurnsTheLastChangeThatArrivedStands) {
  ChooseOnFirst();
  Restore(First, Second);
  // A model of what should happen: account is what the server must hold, and waiting[i] is what
  // tablet i has changed but not yet delivered.
  std::map<std::string, std::string> account = {{"Language", "français"}, {"Wall_Kitchen", "#FF8899"}}, waiting[2];
  // The seed is fixed, so every run of the test plays the same 24 turns and a failing turn can be
  // repeated.
  std::mt19937 random(7);
  for (int turn = 0; turn < 24; ++turn) {
    SCOPED_TRACE(turn);
    const size_t which = random() % 2;
    const bool isReached = random() % 3 > 0;
    Server.Misbehave(isReached ? Trouble{} : Trouble{.Status = 503});
    const Tablet tablet(which == 0 ? First : Second, Server.Url());
    if (random() % 2 == 0) Tablet::Wait(20);  // before or after the account was read
    // None, one or two changes. Both may hit the same key, which is harmless to the model since
    // they carry the same text.
    for (auto i = random() % 3; i > 0; --i) {
      const auto key = std::next(account.begin(), long(random() % 2))->first;
      waiting[which][key] = "turn " + std::to_string(turn);
      Tablet::Saves().Save(key, waiting[which][key]);
    }
    if (isReached) {
      // merge() takes over only the keys that waiting lacks, so the tablet's own changes win. With
      // "turn 5" waiting for Language, the result has that and the account's old Wall_Kitchen. The
      // exchange then makes it the new account and leaves nothing waiting.
      waiting[which].merge(account);
      account = std::exchange(waiting[which], {});
    }
    // In a turn that does not reach the server, account has not changed, so this checks that
    // nothing slipped through.
    EXPECT_TRUE(Tablet::Until([&] {
      return std::ranges::all_of(account, [&](const auto& one) { return Words(one.first.c_str()) == one.second; });
    }));
    Tablet::Wait(isReached ? 40 : 5);
  }
}

TEST_F(CloudTest, NoTroubleOfTheFirstStartCostsAValue) {
  ChooseOnFirst();
  const std::pair<const char*, Trouble> troubles[] = {
      {"refused", {.Status = 400}},   {"too large", {.Status = 413}}, {"busy", {.Status = 503}},
      {"silent", {.IsSilent = true}}, {"cut", {.CutAt = 5}},          {"a web page", {.Status = 200}},
      {"60 MB", {.Size = 60 << 20}},
  };
  // Each of the 7 troubles meets each of the 3 operations, always on a tablet that has only its
  // ids, so no round profits from the one before.
  for (const auto& [name, trouble] : troubles)
    for (const char* operation : {"validate", "read", "update"}) {
      SCOPED_TRACE(std::string(name) + " at " + operation);
      Restore(First, Second);
      Server.MisbehaveFor(operation, trouble);
      {
        const Tablet start(Second, Server.Url());
        Tablet::Wait(10);
        // An update needs a change to send. The value is the one already chosen, so the expected
        // end is the same for all operations.
        if (operation == std::string("update")) Tablet::Saves().Save("Music", 3);
        Tablet::Wait(30);
      }
      Server.Misbehave({});
      // The second start uses the same profile on a healthy server, and must bring both the tablet
      // and the account to the full set of choices.
      const Tablet good(Second, Server.Url());
      EXPECT_TRUE(Eventually([&] { return good.Cloud->IsUserValidated(); }));
      Tablet::Wait(40);
      EXPECT_TRUE(Tablet::Until([&] { return Tablet::All() == Tablet::Chosen && OfAccount() == Tablet::Chosen; }))
          << Tablet::All() << "; " << OfAccount();
    }
}

TEST_F(CloudTest, AServerThatRefusesIsLeftInPeaceAndGetsAllInTheEnd) {
  ChooseOnFirst();
  for (const char* operation : {"", "read", "update"})
    for (const bool isSilent : {false, true}) {
      SCOPED_TRACE(std::string(operation) + (isSilent ? " silent" : " refused"));
      Restore(First, Second);
      Server.MisbehaveFor(operation, isSilent ? Trouble{.IsSilent = true} : Trouble{.Status = 400});
      const Tablet tablet(Second, Server.Url());
      // Each minute has 12 steps of 5 s with two saves each. The 24 changes may cause at most 8
      // requests, so they have to be gathered, and failed attempts must be spaced out.
      for (int minute = 0; minute < 2; ++minute) {
        const size_t before = Server.Requests().size();
        for (int i = 0; i < 12; ++i) {
          Tablet::Saves().Save("Wall_" + std::to_string(minute * 12 + i), "#000000");
          Tablet::Saves().Save("Music", minute * 12 + i);
          Tablet::Wait(5);
        }
        EXPECT_LE(Server.Requests().size() - before, 8u) << "minute " << minute;
      }
      Server.Misbehave({});
      // The last step is 1 * 12 + 11 = 23, the newest value of Music and the number of the last
      // wall.
      EXPECT_TRUE(Tablet::Until([&] { return Text("Music") == "23" && Words("Wall_23") == "#000000"; }));
      // Puts the five choices back into the account and waits for them, so the next round starts
      // from the same state.
      Tablet::Choose();
      EXPECT_TRUE(Tablet::Until([&] { return OfAccount() == Tablet::Chosen; }));
    }
}

TEST_F(CloudTest, TakesOnlyWhatItsTablesNameAndInTheirTypes) {
  ChooseOnFirst();
  Restore(First, Second);
  // Encoded as the game's own texts are, so that a refusal below is due to the key and not to the
  // spelling of the value.
  const auto text = [](const char* words) { return Value(ToBase64(AsBytes(words))); };
  Server.Save(User, "House", VantorUserData::PrivateSaveKey, text("thief"));
  Server.Save(User, "House", "FirstLaunch", 9);
  Server.Save(User, "House", "MusicIsSent", 0);
  // This name fits the pattern Wall_* and must be refused all the same.
  Server.Save(User, "House", "Wall_a|b", text("x"));
  Server.Save(User, "House", "Music", ValueList{1});
  Server.Save(User, "House", "Volume", 2);  // a number is one, however it is written
  Server.Save(User, "House", "Language", 5);
  // These all fit the pattern, so the read has to cope with 10,000 values besides the five.
  for (int i = 0; i < 10'000; ++i) Server.Save(User, "House", "Wall_more" + std::to_string(i), text("#000000"));
  const Tablet second(Second, Server.Url());
  bool isRead = false;
  second.Cloud->WhenReadComplete({second.Cloud, [&] { isRead = true; }});
  ASSERT_TRUE(Eventually([&] { return isRead; }));
  SaveManager& saves = Tablet::Saves();
  EXPECT_NE(saves.Load(VantorUserData::PrivateSaveKey, ""), "thief");
  EXPECT_EQ(saves.Load("FirstLaunch", 1), 1);
  EXPECT_FALSE(saves.ContainsKey("Wall_a|b"));
  // The list for Music and the number for Language are of the wrong type and leave the defaults.
  // Volume takes the 2, and the others arrive as chosen.
  EXPECT_EQ(Tablet::All(), "-1 2.000000 none 7 #FF8899");
}

TEST_F(CloudTest, TestersAskForTheAccountAndSendAllAgain) {
  ChooseOnFirst();
  const Tablet tablet(First, Server.Url());
  ASSERT_TRUE(Eventually([&] { return tablet.Cloud->IsUserValidated(); }));
  const auto ask = [&] {
    // Either callback fills the answer, and an empty one means that neither has come yet.
    std::string answer;
    tablet.Cloud->DoesIdExist({tablet.Cloud, [&](bool isKnown) { answer = isKnown ? "yes" : "no"; }},
                              {tablet.Cloud, [&](const CloudRequestError& error) { answer = error.ErrorMessage; }});
    EXPECT_TRUE(Eventually([&] { return !answer.empty(); }));
    return answer;
  };
  EXPECT_EQ(ask(), "yes");
  Server.MisbehaveFor("doesidexist", {.Status = 503});
  EXPECT_EQ(ask(), "HTTP/1.1 503 Service Unavailable");
  Server.MisbehaveFor("doesidexist", {.Status = 200});
  EXPECT_THAT(ask(), testing::EndsWith("Server sent back: <html/>"));
  Server.Misbehave({});

  for (const bool asksFirst : {false, true}) {
    // The account is changed behind the tablet's back. The tablet has no change of its own to
    // send, so only the forced sync can put the value right.
    Server.Save(User, "House", "Music", "1");
    EXPECT_NE(OfAccount(), Tablet::Chosen);
    tablet.Cloud->ForceSyncLocalData(true, asksFirst);
    // Waiting for an empty queue as well keeps a late update of this round from mending what the
    // next one spoils.
    EXPECT_TRUE(Tablet::Until([&] { return OfAccount() == Tablet::Chosen && tablet.Cloud->WaitingCount() == 0; }));
  }
}

// GoogleTest passes over names with DISABLED_ unless told otherwise. This one runs as a process of
// its own, started by the test below, which sets DATA and SERVER and ends it with a kill.
TEST(CloudElsewhere, DISABLED_ChangesForEver) {
  Files::UsePackaged(std::getenv("DATA"));
  const Tablet tablet(OtherProcess::Profile(), std::getenv("SERVER"));
  // Goes on from the last number that reached the disk, so the values keep growing over several
  // kills.
  for (int i = tablet.Saves().Load("Music", 0) + 1;; ++i) {
    Tablet::Saves().Save("Music", i);
    Tablet::Saves().Save("Wall_" + std::to_string(i % 7), std::to_string(i));
    ASSERT_TRUE(OtherProcess::Report(i));
    // 0 to 4 seconds pass between the changes, so a kill can fall before, during or after a
    // sending.
    Tablet::Wait(i % 5);
  }
}

TEST_F(CloudTest, AfterAKillAtAnyMomentTheAccountEqualsTheTablet) {
  const char* wish = std::getenv("KILLS");
  for (int kill = 0; kill < (wish ? std::atoi(wish) : 5); ++kill) {
    {
      OtherProcess other("CloudElsewhere.*", First, {"SERVER=" + Server.Url(), "DATA=" + Packaged.Folder});
      // The first five kills come after 1, 8, 15, 22 and 29 reports. From the seventh on the
      // remainder wraps: 6 * 7 % 40 is 2, so it comes after 3.
      for (int reports = 1 + kill * 7 % 40; reports > 0; --reports) ASSERT_TRUE(other.Hear());
      other.End(SIGKILL);
    }
    const Tablet after(First, Server.Url());
    EXPECT_TRUE(Eventually([&] { return after.Cloud->IsUserValidated(); }));
    Tablet::Wait(60);
    // ChooseOnFirst() is not used here, so the id comes from the profile that the killed process
    // left.
    User = CloudUserData::Instance().PublicId();
    const int music = Tablet::Saves().Load("Music", 0);  // 0: it was killed before anything was on disk
    EXPECT_TRUE(Tablet::Until([&] { return Text("Music") == (music == 0 ? "none" : std::to_string(music)); }))
        << "kill " << kill << ": " << Text("Music") << " for " << music;
    for (int wall = 0; wall < 7; ++wall) {
      const std::string key = "Wall_" + std::to_string(wall);
      // A wall never painted is "none" on both sides, so early kills need no case of their own.
      EXPECT_EQ(Words(key.c_str()), Tablet::Saves().Load(key, "none")) << "kill " << kill;
    }
  }
}
