/*
 * Checks that records outlive kills, refused writes and damage, by running the game several times
 * on one kept profile and comparing what the next run finds. A ProfileRun in a block of its own
 * ends before the next one begins on the same folder. Numbered rounds give the files contents that
 * can be computed again, and the round's number is committed along with them, so a mixture of two
 * commits shows.
 */
#include "game/persistence/records/record_store.h"

#include <gmock/gmock.h>
#include <sys/stat.h>

#include <random>
#include <thread>

#include "device/app.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "object/log.h"

using ::testing::ElementsAre;

namespace {
constexpr int FileCount = 12;

// Things, trays and outfits are one change.
std::string NameOf(int file) {
  constexpr const char* Folders[] = {"ObjectProxyData/", "Inventory/", "CharacterCustomizations/"};
  return Folders[file % 3] + std::to_string(file);
}
// Length and bytes both follow from the round, so that a file of another round is noticed: round
// 300 gives 340 bytes of value 44, which is 300 modulo 256.
Bytes DataOf(int round) { return Bytes(size_t(40 + round % 700), uint8_t(round)); }
// In round 1 files 4 and 9 are missing, in round 2 files 3 and 8: a file comes and goes between
// rounds, which puts removals into the commits too.
bool IsThere(int file, int round) { return (file + round) % 5 != 0; }

// Every round writes most files anew, and removes the others.
void PutRound(int round) {
  for (int file = 0; file < FileCount; ++file)
    IsThere(file, round) ? RecordStore::Put(NameOf(file), DataOf(round)) : RecordStore::Remove(NameOf(file));
  // The number is kept as the file's length, which FindRound() reads back; without the file it
  // finds 0, so rounds must start at 1.
  RecordStore::Put("ProxyDescriptorList/round.bytes", Bytes(size_t(round), 0));
}

int FindRound() { return int(RecordStore::Read("ProxyDescriptorList/round.bytes").value_or(Bytes()).size()); }

void ExpectWholeRound(int round) {
  for (int file = 0; file < FileCount; ++file)
    ASSERT_EQ(RecordStore::Read(NameOf(file)), IsThere(file, round) ? std::optional(DataOf(round)) : std::nullopt)
        << "file " << file << " in round " << round;
}

struct RecordStoreTest : testing::Test {
  KeptProfile Kept;
  std::string Profile = Kept.Folder + "/profile";
};
}  // namespace

// Runs only as the process that AKillAtAnyMomentLeavesOneWholeCommit starts, and has no end but
// the kill. It goes on after the round it finds, so numbers keep rising from one process to the
// next.
TEST(RecordStoreElsewhere, DISABLED_CommitsForEver) {
  const ProfileRun life(OtherProcess::Profile());
  for (int round = FindRound() + 1;; ++round) {
    PutRound(round);
    const Request<> safe = RecordStore::Commit();
    while (!safe.IsDone()) life.Frames(1);
    // Reported only once the commit is done: the other side relies on finding at least this round.
    ASSERT_TRUE(OtherProcess::Report(round));
    life.Frames(round % 5);  // some journals are finished, others are taken along
  }
}

TEST_F(RecordStoreTest, AKillAtAnyMomentLeavesOneWholeCommit) {
  const char* wish = std::getenv("KILLS");
  for (int kill = 0; kill < (wish ? std::atoi(wish) : 5); ++kill) {
    OtherProcess other("RecordStoreElsewhere.*", Profile);
    // Waits for the first report, so that the kill does not merely hit the start of the process.
    int finished = other.Hear().value_or(0);
    ASSERT_GT(finished, 0) << "the other process does not commit";
    // Spreads the kills over 20 ms: the first comes at once, the second after 1237 microseconds,
    // the eighteenth after 21029 - 20000 = 1029.
    std::this_thread::sleep_for(std::chrono::microseconds(kill * 1'237 % 20'000));
    // Reports sent before the kill still lie in the pipe; they are read to its end, or a round
    // older than the last reported one would be expected.
    other.End(SIGKILL);
    while (const std::optional<int> next = other.Hear()) finished = *next;

    const ProfileRun life(Profile);
    const int found = FindRound();
    // One more than reported is right as well: the kill may fall between the commit and its
    // report.
    ASSERT_TRUE(found == finished || found == finished + 1) << found << " after " << finished;
    ExpectWholeRound(found);
    // Every other time the changes stay as the kill left them, and the next process has to start
    // from there.
    if (kill % 2) RecordStore::Finish();
    if (HasFatalFailure()) return;
  }
}

TEST_F(RecordStoreTest, WhatAFullDiskRefusesIsSavedOnceItHasRoom) {
  // A folder with something in it, under the very name that the journal is first written to: no
  // file can be opened for writing there, which stands in for a full disk.
  const std::string obstacle = Profile + "/persistent/Unfinished.bytes~new/full";
  {
    const ProfileRun life(Profile);
    PutRound(1);
    RecordStore::Finish();
    ASSERT_EQ(FindRound(), 1);
    RecordStore::Commit().Wait();
    life.Frames(10);
    std::filesystem::create_directories(obstacle);
    PutRound(2);
    Log::Print = Log::Printing::Nothing;
    const Request<> refused = RecordStore::Commit();
    life.Frames(10);
    Log::Print = Log::Printing::All;
    EXPECT_EQ(refused.State(), RequestState::Failed);
    ExpectWholeRound(2);  // for whoever asks now
  }
  {
    const ProfileRun life(Profile);
    ExpectWholeRound(1);  // the disk has nothing of the other
    PutRound(3);
    Log::Print = Log::Printing::Nothing;
    // Fails while the obstacle is there. Nobody calls Commit() again after it is gone, so round 3
    // can only be saved by what the app's report sets off.
    RecordStore::Commit();
    life.Frames(10);
    Log::Print = Log::Printing::All;
    std::filesystem::remove_all(Profile + "/persistent/Unfinished.bytes~new");
    App::Tell(App::Report::Left);  // saves by itself
    life.Frames(1);
  }
  {
    const ProfileRun life(Profile);
    ExpectWholeRound(3);
    std::filesystem::create_directories(obstacle);
    PutRound(4);
    Object listener;
    int told = 0;
    // Adds 1 for each line with these words, so that repeated attempts which complain again would
    // be counted.
    Log::Written.Add(&listener, [&](const LogLine& line) { told += line.Text.find("is not kept") != line.Text.npos; });
    Log::Print = Log::Printing::Nothing;
    RecordStore::Commit();
    life.Frames(120);
    Log::Print = Log::Printing::All;
    EXPECT_EQ(told, 1) << "it has tried several times";
    std::filesystem::remove_all(Profile + "/persistent/Unfinished.bytes~new");
    life.Frames(300);  // tries again, whatever the child does
  }
  const ProfileRun life(Profile);
  ExpectWholeRound(4);
}

// One random byte changed, or a random end cut off: the copy steps in, one line tells of it, and the next start is as
// if nothing had happened.
TEST_F(RecordStoreTest, DamageIsMendedFromTheCopyAndToldOnce) {
  {
    const ProfileRun life(Profile);
    PutRound(300);
    RecordStore::Finish();
  }
  const char* wish = std::getenv("DAMAGES");
  // A fixed seed, so that a failure comes again with the same damages.
  std::mt19937 random(1);
  Object listener;
  std::vector<std::string> errors;
  Log::Print = Log::Printing::Nothing;
  Log::Written.Add(&listener, [&](const LogLine& line) { errors.push_back(line.Text); });
  for (int damage = 0; damage < (wish ? std::atoi(wish) : 40); ++damage) {
    // Round 300 has no files 0, 5 and 10; the loop goes on to the next one that exists, from 0 to
    // 1.
    int file = int(random() % FileCount);
    while (!IsThere(file, 300)) file = (file + 1) % FileCount;
    const std::string path = Profile + "/persistent/" + NameOf(file);
    Bytes data = Files::Read(path).value();
    const size_t place = random() % data.size();
    // Odd damages cut the file to 0 or more bytes, even ones change one byte. The mask lies
    // between 1 and 255, since 0 would leave the byte as it was.
    damage % 2 ? data.resize(place) : void(data[place] ^= uint8_t(1 + random() % 255));
    Files::Write(path, data);
    // The first run reports one error for all its three reads; the second must find the file
    // mended and report none.
    for (const bool isFirst : {true, false}) {
      errors.clear();
      const ProfileRun life(Profile);
      for (int read = 0; read < 2; ++read) ExpectWholeRound(300);
      const Request<std::optional<Bytes>> later = RecordStore::ReadAsync(NameOf(file));
      later.Wait();
      EXPECT_EQ(later.Result(), DataOf(300));
      EXPECT_EQ(errors.size(), size_t(isFirst)) << NameOf(file) << (damage % 2 ? " cut at " : " changed at ") << place;
      RecordStore::Finish();
    }
    if (HasFailure()) break;
  }
  Log::Print = Log::Printing::All;
  const ProfileRun life(Profile);
  EXPECT_FALSE(RecordStore::List("Damaged/").empty());
}

TEST_F(RecordStoreTest, AFileOfAFormerVersionGetsACopyAndALostOneComesBackFromIt) {
  const std::string file = Profile + "/persistent/Inventory/Props.bin";
  Files::Write(file, Bytes{1, 2, 3});
  // The first visit finds a file without a copy, the second no file, the third a pipe under its
  // name. Opening a pipe to read would wait for a writer without end, so it must not be taken for
  // the file.
  for (const char* visit : {"old", "lost", "in the way"}) {
    const ProfileRun life(Profile);
    EXPECT_EQ(RecordStore::Read("Inventory/Props.bin"), (Bytes{1, 2, 3})) << visit;
    RecordStore::Finish();
    EXPECT_TRUE(Files::Exists(file)) << visit;
    Files::Delete(file);
    if (*visit == 'l') mkfifo(file.c_str(), 0600);
  }
  Files::Write(file, Bytes{4, 5});  // it has played again
  const ProfileRun life(Profile);
  EXPECT_EQ(RecordStore::Read("Inventory/Props.bin"), (Bytes{4, 5}));
  EXPECT_EQ(RecordStore::Replace("Inventory/Props.bin"), (Bytes{1, 2, 3})) << "once nobody understands that";
}

TEST_F(RecordStoreTest, WhatIsMeantForTheNextStartComesOnceAndOnlyIfNobodyHasTakenItBack) {
  // Stand for a file that is changed, one that is new and one that goes.
  const std::string file = NameOf(0), other = NameOf(1), gone = NameOf(2);
  for (const bool isTakenBack : {false, true}) {
    {
      const ProfileRun life(Profile);
      RecordStore::Put(file, {1});
      RecordStore::Put(gone, {1});
      RecordStore::Finish();
      RecordStore::PutForNextStart({{file, Bytes{2}}, {other, Bytes{3}}, {gone, {}}});
      // The run that leaves the changes behind does not see them itself.
      EXPECT_EQ(RecordStore::Read(file), Bytes{1});
      RecordStore::Finish();
      // An empty map replaces the earlier one, since the latest changes count.
      if (isTakenBack) RecordStore::PutForNextStart({});
      if (isTakenBack) RecordStore::Finish();
    }
    {
      const ProfileRun life(Profile);  // and is killed before it has written anything
      EXPECT_EQ(RecordStore::Read(file), Bytes{uint8_t(isTakenBack ? 1 : 2)});
    }
    // The run before wrote nothing, so the changes must still be found here.
    const ProfileRun life(Profile);
    EXPECT_EQ(RecordStore::Read(file), Bytes{uint8_t(isTakenBack ? 1 : 2)});
    EXPECT_EQ(RecordStore::Read(other).has_value(), !isTakenBack);
    EXPECT_EQ(RecordStore::Exists(gone), isTakenBack);
    RecordStore::Put(file, {4});
    // The second pass expects this file to be missing, so the first must not leave it behind.
    RecordStore::Remove(other);
    RecordStore::Finish();
  }
  const ProfileRun life(Profile);
  EXPECT_EQ(RecordStore::Read(file), Bytes{4}) << "it has come a second time";
}

TEST_F(RecordStoreTest, OnlyWhatAChildMakesHasAPlaceInIt) {
  const ProfileRun life(Profile);
  // Names that lead out of the folder, one that lies in none of the record folders, and a folder
  // without a file.
  for (const char* name : {"../x", "ObjectProxyData/../../x", "/tmp/x", "UserData.bin", "ObjectProxyData"})
    EXPECT_THROW(RecordStore::Put(name, {}), ArgumentError) << name;
  EXPECT_FALSE(RecordStore::Exists("../x"));
}

TEST_F(RecordStoreTest, WhatFormerVersionsKeptAsDamagedLiesWithTheOthers) {
  const std::string folder = Profile + "/persistent/";
  Files::Write(folder + "Inventory/Props.bin", Bytes{1});
  Files::Write(folder + "Inventory/Damaged/Props", Bytes{2});
  Files::Write(folder + "CharacterCustomizations/MiaCurrentOutfit.dat.damaged", Bytes{3});
  for (const bool isFirst : {true, false}) {
    const ProfileRun life(Profile);
    EXPECT_THAT(RecordStore::List(""), ElementsAre("Damaged/CharacterCustomizations/MiaCurrentOutfit.dat",
                                                   "Damaged/Inventory/Props.bin", "Inventory/Props.bin"));
    EXPECT_EQ(RecordStore::Read("Damaged/Inventory/Props.bin"), Bytes{2});
    if (isFirst) RecordStore::Finish();
  }
}

TEST_F(RecordStoreTest, ADamagedFileIsKeptAndGivesWayToTheOriginal) {
  const ProfileRun life(Profile);
  const std::string name = NameOf(0);
  for (const Bytes& damaged : {Bytes{1}, Bytes{2}}) {
    RecordStore::SetOriginals([&](const std::string& wanted) { return std::optional(Bytes(wanted == name, 7)); });
    RecordStore::Put(name, damaged);
    EXPECT_EQ(RecordStore::Replace(name), Bytes{7});
    EXPECT_EQ(RecordStore::Read(name), Bytes{7});
  }
  RecordStore::SetOriginals({});
  // Without an original the name is left empty, and the 7 that stood there is set aside as well:
  // it is the one that ends in ~3.
  EXPECT_EQ(RecordStore::Replace(name), std::nullopt);
  EXPECT_THAT(RecordStore::List("ObjectProxyData/"), ElementsAre());
  EXPECT_THAT(RecordStore::List("Damaged/"),
              ElementsAre("Damaged/" + name, "Damaged/" + name + "~2", "Damaged/" + name + "~3"));
}
