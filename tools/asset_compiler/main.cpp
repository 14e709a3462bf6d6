// asset_compiler SOURCES CACHE OUTPUT: checks and packs all assets. Exits with 1, and says what is wrong, if a file has
// a mistake; what was packed before stays then.
#include <chrono>
#include <cstdio>

#include "data/files.h"
#include "loop/session.h"
#include "object/log.h"
#include "tools/asset_compiler/packing.h"

namespace {
int Run(const std::string& sources, const std::string& cache, const std::string& output, bool isRelease) {
  const auto start = std::chrono::steady_clock::now();
  const Session session;
  Compiler compiler(sources, cache);
  const std::vector<CompiledFile> files = compiler.Run();
  Mistakes mistakes = compiler.Found();
  const PackingPlan plan = PackingPlan::Read(Files::ReadText(sources + "/packing.json").value_or("{}"), mistakes);
  for (const std::string& fault : Types::Faults()) mistakes.Add("types", 1, fault);
  if (!mistakes.IsEmpty()) {
    for (const std::string& line : mistakes.Lines()) std::fprintf(stderr, "%s/%s\n", sources.c_str(), line.c_str());
    return 1;
  }
  if (isRelease) compiler.WriteReleasedIds();
  const PackingResult packed = PackAssets(files, plan, output);
  const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
  std::printf("%zu assets, %.1f MB; compiled %d files, packed %zu bundles in %.1f s\n", packed.AssetCount,
              double(packed.Size) / 1e6, compiler.CompiledCount(), packed.NewCount, passed.count());
  return 0;
}
}  // namespace

int main(int count, char** arguments) {
  const bool isRelease = count == 5 && std::string_view(arguments[4]) == "--release";
  if (count != 4 && !isRelease) {
    std::fprintf(stderr, "usage: asset_compiler SOURCES CACHE OUTPUT [--release]\n");
    return 2;
  }
  try {
    return Run(arguments[1], arguments[2], arguments[3], isRelease);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "asset_compiler: %s\n", error.what());
    return 1;
  }
}
