// asset_compiler PROJECT OUTPUT [--release]: checks and packs PROJECT/assets, with the cache and the default saves in
// PROJECT/build. Exits with 1, and says what is wrong, if a file has a mistake; what was packed before stays then.
#include <chrono>
#include <cstdio>

#include "tools/asset_compiler/data_build.h"

namespace {
double Megabytes(uint64_t bytes) { return double(bytes) / 1e6; }

int Run(const std::string& project, const std::string& output, bool isRelease) {
  const auto start = std::chrono::steady_clock::now();
  const DataBuild build{.Sources = project + "/assets",
                        .Cache = project + "/build/asset_cache",
                        .Output = output,
                        .Generated = project + "/build/generated",
                        .Code = CodeStamps::Of(project),
                        .IsRelease = isRelease};
  const auto [mistakes, compiledCount, packed] = build.Run();
  for (const std::string& line : mistakes.Lines()) std::fprintf(stderr, "%s/%s\n", build.Sources.c_str(), line.c_str());
  if (!mistakes.IsEmpty()) return 1;
  if (packed.NewCount > 0)
    for (const SceneSize& scene : packed.Scenes)
      std::printf("%6.1f MB of textures, %5.1f MB of meshes: %s\n", Megabytes(scene.Textures), Megabytes(scene.Meshes),
                  scene.Path.c_str());
  const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
  std::printf("%zu assets, %.1f MB; compiled %d files, packed %zu bundles in %.1f s\n", packed.AssetCount,
              Megabytes(packed.Size), compiledCount, packed.NewCount, passed.count());
  return 0;
}
}  // namespace

int main(int count, char** arguments) {
  const bool isRelease = count == 4 && std::string_view(arguments[3]) == "--release";
  if (count != 3 && !isRelease) {
    std::fprintf(stderr, "usage: asset_compiler PROJECT OUTPUT [--release]\n");
    return 2;
  }
  try {
    return Run(arguments[1], arguments[2], isRelease);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "asset_compiler: %s\n", error.what());
    return 1;
  }
}
