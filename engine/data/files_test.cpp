#include "data/files.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "data/archive.h"
#include "data/crypto.h"
#include "data/preferences.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/error.h"
#include "object/log.h"

using testing::ElementsAre;

namespace {
Bytes Filled(size_t size, uint8_t with) { return Bytes(size, with); }

// As long as it stands: the disk has no room for more than a thousand bytes.
class FullDisk {
 public:
  FullDisk() : _handler(signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &_before);
    const rlimit small{.rlim_cur = 1000, .rlim_max = _before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &_before);
    signal(SIGXFSZ, _handler);
  }

 private:
  sighandler_t _handler;
  rlimit _before;
};

struct FilesTest : testing::Test {
  std::optional<Session> Run{std::in_place};
  std::string Root = Files::Path(Folder::Persistent);
  std::string In(const char* name) { return Files::JoinInside(Root, name); }
  static void Frame() { FrameLoop::RunFrame(1 / 60.0f); }
};
}  // namespace

TEST_F(FilesTest, QueuedWorkCountsAsDone) {
  Files::WriteAsync(In("a/one"), Filled(3, 1));
  Files::WriteAsync(In("a/one"), Filled(3, 2));
  EXPECT_EQ(Files::Read(In("a/one")), Filled(3, 2));
  Files::DeleteAsync(In("a"));
  Files::WriteAsync(In("a/two"), Filled(3, 3));
  EXPECT_EQ(Files::Read(In("a/one")), std::nullopt);
  EXPECT_THAT(Files::List(Root, true), ElementsAre("a/two"));
  Files::WriteAsync(In("a/three"), {});
  Files::Delete(In("a/three"));
  Files::Finish();
  EXPECT_FALSE(Files::Exists(In("a/three"))) << "a deleted file came back";
  auto read = Files::ReadAsync(In("a/two"));
  Files::Write(In("a//./two"), Filled(1, 4));
  Frame();
  EXPECT_EQ(read.Result(), Filled(3, 3)) << "a later write must not overtake";
  EXPECT_EQ(Files::Read(In("a/two")), Filled(1, 4));
  for (uint8_t i = 0; i <= 5; ++i) Files::WriteAsync(In("hashed"), Filled(3, i));
  EXPECT_EQ(HashFile(Digest::Md5, In("hashed")), ToHex(Hash(Digest::Md5, Filled(3, 5))));
}

// A pipe in place of an unfinished file holds its writer up until somebody reads from it.
TEST_F(FilesTest, NobodyWaitsForTheFilesOfOthers) {
  Files::WriteText(In("kept"), "old");
  const std::string pipe = Root + "/slow~new";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  Files::WriteAsync(In("slow"), Filled(3, 1));
  for (int i = 0; i < 60; ++i) Files::WriteAsync(In("room/") + std::to_string(i), Filled(3, 1));
  std::atomic<bool> isHeldUp = true;
  const std::jthread reader([&](const std::stop_token& stop) {
    for (int i = 0; i < 6000 && !stop.stop_requested(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    isHeldUp = false;
    std::ifstream(pipe).get();
  });

  EXPECT_TRUE(Files::Exists(In("slow")));
  EXPECT_TRUE(Files::Exists(In("room")));
  Files::Copy(In("kept"), In("other/copy"));
  EXPECT_THAT(Files::List(In("other")), ElementsAre("copy"));
  EXPECT_NE(Files::WriteTime(In("room/59")), DateTime());
  Files::Delete(In("kept"));
  const auto read = Files::ReadAsync(In("other/copy"));
  read.Wait();
  EXPECT_EQ(AsText(read.Result().value_or(Bytes())), "old");
  EXPECT_TRUE(isHeldUp);
}

TEST_F(FilesTest, AnythingElseInThePlaceOfAFileIsNone) {
  Files::Write(In("folder/a"), Filled(3, 1));
  ASSERT_EQ(mkfifo((Root + "/pipe").c_str(), 0600), 0);  // nobody writes into it
  for (const char* name : {"pipe", "folder"}) {
    EXPECT_EQ(Files::Read(In(name)), std::nullopt) << name;
    EXPECT_THROW(Files::Copy(In(name), In("copy")), IoError) << name;
  }
  Files::Write(In("pipe"), Filled(3, 2));
  EXPECT_EQ(Files::Read(In("pipe")), Filled(3, 2));
}

TEST_F(FilesTest, AStoppedWriteLeavesTheTarget) {
  Files::WriteText(In("a"), "old");
  std::stop_source stop;
  stop.request_stop();
  Files::WriteAsync(In("a"), Filled(3, 1), stop.get_token());
  EXPECT_EQ(Files::ReadText(In("a")), "old");
  Files::Finish();
  EXPECT_EQ(Files::ReadText(In("a")), "old");
}

TEST_F(FilesTest, AFailedWriteKeepsTheOldFileAndSaysSo) {
  Files::WriteText(In("a"), "old");
  std::optional<FullDisk> full(std::in_place);
  EXPECT_THROW(Files::Write(In("a"), Filled(5000, 1)), IoError);
  auto written = Files::WriteAsync(In("a"), Filled(5000, 1));
  Frame();
  Frame();
  full.reset();
  EXPECT_EQ(written.State(), RequestState::Failed);
  EXPECT_EQ(Files::ReadText(In("a")), "old");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(Root), {}), 1) << "an unfinished file was left behind";
}

TEST_F(FilesTest, NamesStayInsideTheirFolder) {
  EXPECT_EQ(Files::JoinInside("/x", "a/..b/c.d"), "/x/a/..b/c.d");
  using namespace std::string_view_literals;
  for (auto name : {""sv, "/a"sv, ".."sv, "a/../b"sv, "../a"sv, "a/.."sv, "a\\b"sv, "a\0b"sv, "a~new"sv})
    EXPECT_THROW(Files::JoinInside("/x", name), ArgumentError) << name;
}

TEST_F(FilesTest, TextsTimesAndCopies) {
  Files::WriteText(In("b"), "caf\u00e9", true);
  EXPECT_EQ(Files::Read(In("b"))->size(), 8u);
  EXPECT_EQ(Files::ReadText(In("b")), "caf\u00e9");
  EXPECT_LT(std::abs(Files::WriteTime(In("b")) - DateTime::Now()), 60);
  EXPECT_EQ(Files::WriteTime(In("none")), DateTime());
  Files::Copy(In("b"), In("c/d"));
  EXPECT_THAT(Files::List(Root), ElementsAre("b"));
  EXPECT_THAT(Files::List(Root, true), ElementsAre("b", "c/d"));
  EXPECT_TRUE(Files::List(In("none")).empty());
  EXPECT_THROW(Files::Copy(In("none"), In("e")), IoError);
}

// The other process of the next test: writes two files over and over, each always filled with one byte.
TEST(FilesKill, DISABLED_WritesForEver) {
  Session session;
  Files::UseProfile(std::getenv("PROFILE"));
  const std::string root = Files::Path(Folder::Persistent);
  for (uint8_t i = 0;; ++i) {
    Files::WriteAsync(root + "/one", Filled(20'000, i));
    Files::WriteAsync(root + "/two", Filled(3'000, i));
    if (i % 16 == 0) FrameLoop::RunFrame(1 / 60.0f);
  }
}

TEST_F(FilesTest, AKillLeavesEveryFileWhole) {
  Files::Write(In("one"), Filled(20'000, 255));
  Files::Write(In("two"), Filled(3'000, 255));
  const char* wish = std::getenv("KILLS");  // for a longer look
  const std::string profile = "PROFILE=" + Files::Profile();
  const char* arguments[] = {"test", "--gtest_filter=FilesKill.*", "--gtest_also_run_disabled_tests", "--gtest_brief=1",
                             nullptr};
  char* environment[] = {const_cast<char*>(profile.c_str()), nullptr};
  for (int round = 0; round < (wish ? std::atoi(wish) : 8); ++round) {
    pid_t child;
    const auto before = Files::Read(In("two"));
    ASSERT_EQ(posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environment), 0);
    // As long as it takes: a busy machine may hold both processes up for minutes.
    while (Files::Read(In("two")) == before) ASSERT_EQ(waitpid(child, nullptr, WNOHANG), 0) << "the writer has ended";
    std::this_thread::sleep_for(std::chrono::microseconds(round * 700 % 5000));
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    for (const auto& [name, size] : {std::pair{"one", 20'000u}, std::pair{"two", 3'000u}}) {
      const Bytes data = *Files::Read(In(name));
      ASSERT_EQ(data.size(), size);
      ASSERT_EQ(std::count(data.begin(), data.end(), data[0]), long(size)) << "old and new mixed";
    }
    ASSERT_THAT(Files::List(Root), ElementsAre("one", "two"));
  }
}

TEST_F(FilesTest, PreferencesTellKindsApartAndSurvive) {
  Preferences::Set("", 5);
  Preferences::Set("volume", 5.0f);
  Preferences::Set("name", "5");
  Preferences::Set("gone", 1);
  Preferences::Delete("gone");
  for (int i = 0; i < 62; ++i) Frame();  // a second
  Files::Finish();
  const std::string path = Files::Profile() + "/preferences.json";
  EXPECT_EQ(Files::ReadText(path), "{\n  \"\": 5,\n  \"volume\": 5.0,\n  \"name\": \"5\"\n}\n");

  const std::string kept = testing::TempDir() + "preferences_test" + std::to_string(getpid());
  Files::Copy(path, kept + "/preferences.json");
  Run.reset();
  Run.emplace();
  Files::UseProfile(kept);
  EXPECT_EQ(Preferences::Get("", 0), 5);
  EXPECT_EQ(Preferences::Get("volume", 0.0f), 5.0f);
  EXPECT_EQ(Preferences::Get("volume", 7), 7) << "a float must not read as a whole number";
  EXPECT_EQ(Preferences::Get("name", "x"), "5");
  EXPECT_TRUE(Preferences::Find("gone").IsNone());
  Files::Delete(kept);
}

TEST_F(FilesTest, PreferencesThatCannotBeReadStartAnewAndAreKept) {
  namespace fs = std::filesystem;
  const auto text = [](const char* content) {
    return [content](const fs::path& at) { Files::WriteText(at, content); };
  };
  const std::function<void(const fs::path& at)> kinds[] = {
      text(""),
      text("{\"a\":"),
      text("[]"),
      text("{\"a\":[]}"),
      [](const fs::path& at) { fs::create_symlink(at, at); },  // cannot be opened, whoever tries
      [](const fs::path& at) {
        Files::WriteText(at, "{}");
        fs::resize_file(at, uintmax_t(3) << 30);
      },
  };
  const auto look = [](const fs::path& at) { return fs::is_symlink(at) ? "link" : std::to_string(fs::file_size(at)); };
  for (const auto& make : kinds) {
    const std::string path = Files::Profile() + "/preferences.json";
    make(path);
    const std::string before = look(path);
    EXPECT_EQ(Preferences::Get("a", 3), 3);
    Preferences::Set("a", 4);
    Preferences::Save();
    EXPECT_EQ(Files::ReadText(path), "{\n  \"a\": 4\n}\n") << before;
    EXPECT_EQ(look(Files::Profile() + "/preferences.damaged.json"), before);
    Run.reset();
    Run.emplace();
  }
}

TEST_F(FilesTest, PreferencesOutliveADamagedByte) {
  const std::string path = Files::Profile() + "/preferences.json",
                    kept = testing::TempDir() + "copied_preferences" + std::to_string(getpid());
  Preferences::Set("wall", "#60BFA4");
  Preferences::Set("music", 0);
  Preferences::Save();
  Files::Finish();
  const std::string whole = Files::ReadText(path).value();
  Files::Delete(kept);
  Files::Copy(path, kept + "/preferences.json");
  Files::Copy(Files::Profile() + "/preferences.copy", kept + "/preferences.copy");
  const auto colourIn = [&](const std::string& text) {
    Run.reset();
    Run.emplace();
    Files::UseProfile(kept);
    Files::WriteText(kept + "/preferences.json", text);
    return Preferences::Get("wall", "none");
  };
  for (size_t place = 0; place < whole.size(); place += 3) {
    std::string damaged = whole;
    damaged[place] ^= 4;
    for (const std::string& text : {damaged, whole.substr(0, place)}) {
      ASSERT_EQ(colourIn(text), "#60BFA4") << text;
      ASSERT_EQ(Files::ReadText(kept + "/preferences.json"), whole);
    }
  }
  EXPECT_EQ(colourIn("{\"wall\": \"by hand\"}"), "by hand");
  Run.reset();
  Run.emplace();
  Files::UseProfile(kept);
  Files::Delete(kept + "/preferences.json");
  EXPECT_EQ(Preferences::Get("wall", "none"), "#60BFA4") << "the file is lost";
  Files::Delete(kept);
}

// The copy is written first, so the latest change counts. However little that was, nobody calls it damage.
TEST_F(FilesTest, PreferencesOutliveAKillBetweenFileAndCopy) {
  const std::string kept = testing::TempDir() + "killed_preferences" + std::to_string(getpid());
  const auto save = [&](int volume, const char* file) {
    Preferences::Set("volume", volume);
    Preferences::Save();
    Files::Finish();
    Files::Copy(Files::Profile() + file, kept + file);
  };
  Files::Delete(kept);
  save(1, "/preferences.json");
  save(2, "/preferences.copy");
  Run.reset();
  Run.emplace();
  Files::UseProfile(kept);
  Object listener;
  Log::Written.Add(&listener, [](const LogLine& line) { ADD_FAILURE() << line.Text; });
  EXPECT_EQ(Preferences::Get("volume", 0), 2);
  Log::Written = {};
  Files::Delete(kept);
}

TEST_F(FilesTest, AFullDiskIsToldOnceAndTriedAgain) {
  Object listener;
  std::vector<std::string> told;
  Log::Written.Add(&listener, [&](const LogLine& line) { told.push_back(line.Text); });
  std::optional<FullDisk> full(std::in_place);
  Preferences::Set("long", std::string(2000, 'x'));
  const auto pass = [](int seconds) {
    for (int i = 0; i < 10 * seconds; ++i) FrameLoop::RunFrame(0.1f);
  };
  pass(300);
  EXPECT_THAT(told, ElementsAre(testing::HasSubstr("File too large")));
  full.reset();
  pass(130);
  EXPECT_TRUE(Files::Exists(Files::Profile() + "/preferences.json"));
  Log::Written = {};
}

static std::vector<std::string> NamesIn(ByteView archive) {
  std::vector<std::string> names;
  for (const TarFile& file : ReadTar(archive)) names.push_back(file.Name);
  return names;
}

TEST_F(FilesTest, TarGivesAllOfItsFilesOrNone) {
  const auto pack = [](const char* third) {
    TarWriter writer;
    writer.Add("ObjectProxyData/a.bytes", Filled(1000, 1));
    writer.Add("b", {});
    writer.Add(third, {});
    return writer.Finish();
  };
  const Bytes archive = pack("c");
  EXPECT_EQ(pack("c"), archive);
  EXPECT_THAT(NamesIn(archive), ElementsAre("ObjectProxyData/a.bytes", "b", "c"));
  EXPECT_EQ(ReadTar(archive)[0].Data, Filled(1000, 1));
  EXPECT_TRUE(ReadTar({}).empty());

  for (const char* name : {"../x", "/x", "a/../../x"}) EXPECT_THROW(ReadTar(pack(name)), ArgumentError) << name;
  EXPECT_THROW(ReadTar(ByteView(archive).first(700)), FormatError);
  Bytes damaged = archive;
  damaged[2100] ^= 1;  // in the second entry's name
  EXPECT_THROW(ReadTar(damaged), FormatError);
}

// As the system's own program packs it: folders, links and long names.
TEST_F(FilesTest, TarFromElsewhere) {
  std::filesystem::create_directories(In("in/folder"));
  Files::WriteText(In("in/folder/file"), "x");
  std::filesystem::create_symlink("/etc/passwd", In("in/link"));
  std::filesystem::create_hard_link(In("in/folder/file"), In("in/twin"));
  ASSERT_EQ(std::system(("tar cf " + In("t.tar") + " -C " + In("in") + " folder link twin").c_str()), 0);
  EXPECT_THAT(NamesIn(*Files::Read(In("t.tar"))), ElementsAre("folder/file"));
}

TEST_F(FilesTest, PiecesBecomeOneFileInAnothersPlace) {
  Files::Write(In("film"), Filled(3, 0));
  const auto first = Files::AppendAsync(In("new/film"), Filled(2, 1));
  Files::AppendAsync(In("new/film"), Filled(2, 2));
  EXPECT_EQ(Files::Size(In("new/film")), 4u);
  Files::AppendAsync(In("new/film"), Filled(1, 3));
  EXPECT_TRUE(Files::Exists(In("new/film")));
  EXPECT_EQ(Files::Read(In("new/film")), (Bytes{1, 1, 2, 2, 3}));
  Files::AppendAsync(In("new/film"), Filled(1, 4));
  Files::PutInPlace(In("new/film"), In("film"));
  EXPECT_EQ(Files::Read(In("film")), (Bytes{1, 1, 2, 2, 3, 4}));
  EXPECT_EQ(Files::Size(In("new/film")), std::nullopt);
  EXPECT_THROW(Files::PutInPlace(In("new/film"), In("film")), IoError);
  EXPECT_EQ(Files::Size(In("film")), 6u);
}

TEST_F(FilesTest, AFullDiskFailsAPieceAndLeavesTheOthers) {
  const FullDisk full;
  const auto fits = Files::AppendAsync(In("film"), Filled(900, 1)),
             tooMuch = Files::AppendAsync(In("film"), Filled(900, 2));
  Files::Finish();
  Frame();
  EXPECT_EQ(fits.State(), RequestState::Succeeded);
  EXPECT_EQ(tooMuch.State(), RequestState::Failed);
}

TEST(ZipArchive, BringsAFolderBackAndNothingOutsideOfIt) {
  const std::string root = Files::Path(Folder::Cache) + "/zip", text(100000, 'a');
  Files::WriteText(root + "/from/kitchen", text);
  for (const char* password : {"", "secret"}) {
    ZipArchiveWriter writer(password, 9);
    writer.AddFile(root + "/from/kitchen", "rooms/kitchen");
    writer.AddFile(root + "/from/kitchen", "/hall");
    const Bytes archive = writer.Finish();
    EXPECT_LT(archive.size(), 2000u);
    const std::string to = root + "/to" + password;
    Files::WriteText(to + "/hall", "as it was");
    ZipArchiveReader reader(archive, password);
    reader.ExtractAll(to);
    EXPECT_EQ(Files::ReadText(to + "/rooms/kitchen"), text);
    EXPECT_EQ(Files::ReadText(to + "/hall"), "as it was");
    reader.IsOverwriteEnabled = true;
    reader.ExtractAll(to);
    EXPECT_EQ(Files::ReadText(to + "/hall"), text);
    if (!*password) continue;
    EXPECT_THROW(ZipArchiveReader(archive, "guess").ExtractAll(root + "/guessed"), FormatError);
  }
  ZipArchiveWriter writer;
  writer.AddFile(root + "/from/kitchen", "../outside");
  EXPECT_THROW(ZipArchiveReader(writer.Finish()).ExtractAll(root + "/to"), FormatError);
  EXPECT_FALSE(Files::Exists(root + "/outside"));
}
