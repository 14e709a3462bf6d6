#include "app/lives.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

extern char** environ;

namespace {
constexpr int GoesOn = 100;  // exit code of a life that another one follows

int Run(std::vector<char*> arguments) {
  arguments.push_back(nullptr);
  pid_t child = 0;
  if (posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, arguments.data(), environ) != 0) {
    std::perror("dollhouse");
    return 2;
  }
  int status = 0;
  while (waitpid(child, &status, 0) < 0 && errno == EINTR) {
  }
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}
}  // namespace

int PlayAllLives(const Options& options, int count, char** arguments) {
  std::string folder = std::filesystem::temp_directory_path() / "dollhouse-XXXXXX";
  if (!mkdtemp(folder.data())) {
    std::perror("dollhouse");
    return 2;
  }
  std::string lifeFile = folder + "/life", profile = folder + "/profile";
  std::vector<char*> all(arguments, arguments + count);
  char lifeName[] = "--life", profileName[] = "--profile";
  all.insert(all.end(), {lifeName, lifeFile.data()});
  if (options.Profile.empty()) all.insert(all.end(), {profileName, profile.data()});

  int code = 0;
  while (true) {
    std::ofstream(lifeFile, std::ios::app).close();
    auto before = std::filesystem::file_size(lifeFile);
    code = Run(all);
    bool wasKilledOnPurpose = code == 128 + SIGKILL && std::filesystem::file_size(lifeFile) > before;
    if (code != GoesOn && !wasKilledOnPurpose) break;
  }
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
  return code;
}

Life ReadLife(const Options& options) {
  std::ifstream file(options.LifeFile);
  Life life, last;
  while (file >> life.FirstLine >> life.Clock.Ticks) last = life;
  return last;
}

void EndLife(const Options& options, const NextLife& next) {
  std::ofstream(options.LifeFile, std::ios::app) << next.Line << ' ' << DateTime::Now().Ticks << std::endl;
  if (next.IsKilled) std::raise(SIGKILL);
  std::exit(GoesOn);
}
