#pragma once
// For tests of what outlives a run: a profile that stays, runs of the game on it, and runs in processes of their own.
//
//   const KeptProfile profile;
//   for (const bool isFirst : {true, false}) {
//     const ProfileRun game(profile.Folder);
//     ...
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "data/files.h"
#include "game/core/game_run_fixture.h"
#include "object/error.h"

struct KeptProfile {
  std::string Folder = (std::filesystem::temp_directory_path() / "profile-XXXXXX").string();

  KeptProfile() {
    if (!mkdtemp(Folder.data())) throw IoError("No folder for a profile");
  }
  ~KeptProfile() { std::filesystem::remove_all(Folder); }
  KeptProfile(const KeptProfile&) = delete;
};

struct UsedProfile {
  explicit UsedProfile(const std::string& folder) { Files::UseProfile(folder); }
};

struct ProfileRun : UsedProfile, GameRun {
  explicit ProfileRun(const std::string& folder) : UsedProfile(folder) {}
};

// A disabled test of this program as a process of its own, which can be killed or may crash.
class OtherProcess {
 public:
  OtherProcess(const std::string& test, const std::string& profile, std::vector<std::string> variables = {}) {
    std::vector<std::string> arguments = {"test", "--gtest_filter=" + test, "--gtest_also_run_disabled_tests",
                                          "--gtest_brief=1"};
    variables.push_back("PROFILE=" + profile);
    variables.push_back("TMPDIR=" + _leftovers.Folder);
    int ends[2];
    if (pipe2(ends, O_CLOEXEC)) throw IoError("No pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], ReportPipe);
    const int error = posix_spawn(&_process, "/proc/self/exe", &actions, nullptr, Pointers(arguments).data(),
                                  Pointers(variables).data());
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    _reports = ends[0];
    if (error) throw IoError("The other process does not start");
  }
  ~OtherProcess() {
    if (_process) End(SIGKILL);
    close(_reports);
  }
  OtherProcess(const OtherProcess&) = delete;

  // Waits for its next report; none once it has ended.
  std::optional<int> Hear() const {
    int number = 0;
    return read(_reports, &number, sizeof number) == long(sizeof number) ? std::optional(number) : std::nullopt;
  }
  // Sends it a signal, if one is given, and waits for its end: 0 when all held there.
  int End(int signal = 0) {
    kill(_process, signal);
    int status = 0;
    waitpid(std::exchange(_process, 0), &status, 0);
    return status;
  }

  // Inside the other process.
  static std::string Profile() { return std::getenv("PROFILE"); }
  static bool Report(int number) { return write(ReportPipe, &number, sizeof number) == long(sizeof number); }

 private:
  static constexpr int ReportPipe = 100;

  static std::vector<char*> Pointers(std::vector<std::string>& texts) {
    std::vector<char*> pointers;
    for (std::string& text : texts) pointers.push_back(text.data());
    pointers.push_back(nullptr);
    return pointers;
  }

  const KeptProfile _leftovers;  // of a process that is killed
  pid_t _process = 0;
  int _reports = -1;
};
