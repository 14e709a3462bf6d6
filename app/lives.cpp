#include "app/lives.h"

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "data/json.h"

namespace {
constexpr int GoesOn = 100;  // exit code of a life that another one follows

// A life is a copy of this process, which spares it the 0.1 s in which libraries are linked. Measured ones start as a
// player's do.
pid_t Begin(std::vector<char*> arguments, LiveOnce live, bool isMeasured) {
  const int count = int(arguments.size());
  arguments.push_back(nullptr);
  const pid_t child = fork();
  if (child != 0) return child;
  prctl(PR_SET_PDEATHSIG, SIGTERM);  // whoever ends this process ends the play
  if (!isMeasured) std::exit(live(count, arguments.data()));
  execv("/proc/self/exe", arguments.data());
  std::perror("dollhouse");
  std::_Exit(2);
}

int WaitFor(pid_t child) {
  if (child < 0) {
    std::perror("dollhouse");
    return 2;
  }
  int status = 0;
  while (waitpid(child, &status, 0) < 0 && errno == EINTR) {
  }
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

Life ReadLastLife(const std::string& lifeFile) {
  std::ifstream file(lifeFile);
  Life life, last;
  while (file >> life.FirstLine >> life.Clock.Ticks >> life.Tablet) last = life;
  return last;
}

// A family's new tablet has what the device's backup brings: the values that the game has named for it, and their list.
void RestoreBackup(const std::string& from, const std::string& to) {
  if (std::filesystem::exists(to)) return;
  std::filesystem::create_directories(to);
  constexpr const char *File = "/preferences.json", *ListKey = "PersistentDataAndroidBackupKeys";
  std::ifstream file(from + File);
  const Value saved = file ? ParseJson(std::string(std::istreambuf_iterator(file), {})) : ValueMap();
  const ValueMap& values = *saved.Get<ValueMap>();
  const Value* list = values.Find(ListKey);
  std::istringstream names(list ? *list->Get<std::string>() + "," + ListKey : "");
  ValueMap kept;
  for (std::string name; std::getline(names, name, ',');)
    if (const Value* value = values.Find(name)) kept.Set(name, *value);
  std::ofstream(to + File) << WriteJson(kept);
}
}  // namespace

int PlayAllLives(const Options& options, int count, char** arguments, LiveOnce live) {
  std::string folder = std::filesystem::temp_directory_path() / "dollhouse-XXXXXX";
  if (!mkdtemp(folder.data())) {
    std::perror("dollhouse");
    return 2;
  }
  std::string lifeFile = folder + "/life", profile = options.Profile.empty() ? folder + "/profile" : options.Profile;
  std::string second = folder + "/second";
  std::vector<char*> one(arguments, arguments + count), two;
  char lifeName[] = "--life", profileName[] = "--profile", deviceName[] = "--device", id[] = "unique_id=second-tablet";
  one.insert(one.end(), {lifeName, lifeFile.data(), profileName, profile.data()});
  two = one;
  two.insert(two.end(), {profileName, second.data(), deviceName, id});

  int code = 0;
  while (true) {
    std::ofstream(lifeFile, std::ios::app).close();
    auto before = std::filesystem::file_size(lifeFile);
    const bool isSecond = ReadLastLife(lifeFile).Tablet == "two";
    if (isSecond) RestoreBackup(profile, second);
    code = WaitFor(Begin(isSecond ? two : one, live, !options.StatsFile.empty()));
    bool wasKilledOnPurpose = code == 128 + SIGKILL && std::filesystem::file_size(lifeFile) > before;
    if (code != GoesOn && !wasKilledOnPurpose) break;
  }
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
  return code;
}

Life ReadLife(const Options& options) { return ReadLastLife(options.LifeFile); }

void EndLife(const Options& options, const NextLife& next) {
  const std::string tablet = next.Tablet.empty() ? ReadLife(options).Tablet : next.Tablet;
  std::ofstream(options.LifeFile, std::ios::app) << next.Line << ' ' << next.Clock.Ticks << ' ' << tablet << std::endl;
  if (next.IsKilled) std::raise(SIGKILL);
  std::exit(GoesOn);
}
