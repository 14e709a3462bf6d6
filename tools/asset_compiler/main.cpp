// asset_compiler PROJECT OUTPUT [--release | --check]: checks and packs PROJECT/assets, with the cache and the default
// saves in PROJECT/build; OUTPUT.scenes.txt tells what each scene loads. Exits with 1, and says what is wrong, if a
// file has a mistake; what was packed before stays then. With --check it packs nothing, and warnings are mistakes, too.
#include <fcntl.h>
#include <sys/file.h>

#include <chrono>
#include <cstdio>

#include "data/files.h"
#include "object/log.h"
#include "text/font.h"
#include "tools/asset_compiler/data_build.h"
#include "tools/asset_compiler/last_run.h"

namespace {
constexpr std::string_view Release = "--release", Check = "--check";

double Megabytes(uint64_t bytes) { return double(bytes) / 1e6; }

int Run(const std::string& project, const std::string& output, std::string_view mode) {
  const auto start = std::chrono::steady_clock::now();
  const auto tell = [&](const std::string& assets, int compiled, const std::string& rooms, size_t bundles) {
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
    std::printf("%s; compiled %d files%s, packed %zu bundles in %.1f s\n", assets.c_str(), compiled, rooms.c_str(),
                bundles, passed.count());
    return 0;
  };
  std::vector<std::string> read = Font::Folders;
  for (const char* folder : {"/assets", "/engine", "/game", "/tools"}) read.push_back(project + folder);
  const LastRun last(output + ".last", read, {output, project + "/build/generated"});
  if (const std::optional<std::string> assets = last.Told(); assets && mode.empty()) return tell(*assets, 0, "", 0);

  const DataBuild build{.Sources = project + "/assets",
                        .Cache = project + "/build/asset_cache",
                        .Output = output,
                        .Generated = project + "/build/generated",
                        .Code = CodeStamps::Of(project),
                        .IsRelease = mode == Release,
                        .OnlyChecks = mode == Check};
  const auto [mistakes, compiledCount, furnishedCount, packed] = build.Run();
  const std::vector<std::string> warnings = mistakes.Warnings();
  for (const std::vector<std::string>& lines : {warnings, mistakes.Lines()})
    for (const std::string& line : lines) std::fprintf(stderr, "%s/%s\n", build.Sources.c_str(), line.c_str());
  if (mode == Check) return mistakes.IsEmpty() && warnings.empty() ? 0 : 1;
  if (!mistakes.IsEmpty()) return 1;
  std::string sizes;
  for (const SceneSize& scene : packed.Scenes) {
    char line[256];
    std::snprintf(line, sizeof line, "%6.1f MB of textures, %5.1f MB of meshes: %s\n", Megabytes(scene.Textures),
                  Megabytes(scene.Meshes), scene.Path.c_str());
    sizes += line;
  }
  Files::WriteText(output + ".scenes.txt", sizes);
  char assets[64];
  std::snprintf(assets, sizeof assets, "%zu assets, %.1f MB", packed.AssetCount, Megabytes(packed.Size));
  if (warnings.empty()) last.Remember(assets);  // else the next run tells them again
  const std::string rooms = furnishedCount ? ", furnished " + std::to_string(furnishedCount) + " rooms" : "";
  return tell(assets, compiledCount, rooms, packed.NewCount);
}
}  // namespace

int main(int count, char** arguments) {
  const std::string_view mode = count == 4 ? arguments[3] : "";
  if (count != 3 && mode != Release && mode != Check) {
    std::fprintf(stderr, "usage: asset_compiler PROJECT OUTPUT [--release | --check]\n");
    return 2;
  }
  Log::Print = Log::Printing::Warnings;  // a game is played here in each room, and says what it does
  flock(open(arguments[1], O_RDONLY | O_CLOEXEC), LOCK_EX);  // the builds of all presets share one cache
  try {
    return Run(arguments[1], arguments[2], mode);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "asset_compiler: %s\n", error.what());
    return 1;
  }
}
