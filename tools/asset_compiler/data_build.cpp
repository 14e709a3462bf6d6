#include "tools/asset_compiler/data_build.h"

#include <filesystem>

#include "data/files.h"
#include "loop/session.h"
#include "tools/asset_compiler/compiler.h"
#include "tools/asset_compiler/default_saves.h"

namespace {
struct Pass {
  std::vector<CompiledFile> Files;
  PackingPlan Plan;
  bool HasOpenReferences = false;
};

Pass Compile(const DataBuild& build, const std::optional<std::string>& generated, DataBuild::Result& result) {
  const Session session;
  Compiler compiler(build.Sources, build.Cache, build.Code, generated);
  Pass pass{compiler.Run()};
  pass.HasOpenReferences = compiler.HasOpenReferences();
  result.CompiledCount += compiler.CompiledCount();
  result.Found.Add(compiler.Found());
  // Files with mistakes have no results, and would be missed.
  pass.Plan = PackingPlan::Read(Files::ReadText(build.Sources + "/" + PackingPlan::FileName).value_or("{}"),
                                result.Found, result.Found.IsEmpty() ? &pass.Files : nullptr);
  for (const std::string& fault : Types::Faults()) result.Found.Add("types", 1, fault);
  if (build.IsRelease && result.Found.IsEmpty()) compiler.WriteReleasedIds(pass.Plan.Saved);
  return pass;
}

// Rooms run the program's own code on any of the assets, and leave the archives.
std::string ExportStamp(const DataBuild& build, const Pass& pass) {
  std::string stamps = std::to_string(std::filesystem::last_write_time("/proc/self/exe").time_since_epoch().count());
  for (const CompiledFile& file : pass.Files) stamps += file.Stamp;
  for (const std::string& file : Files::List(build.Generated, true))
    stamps += file + StampOfBytes(Files::Read(build.Generated + "/" + file).value());
  return StampOfBytes(AsBytes(stamps));
}

// The rooms run without their old archives, or these would furnish them.
void Export(const DataBuild& build, const Pass& pass, Mistakes& mistakes) {
  const std::string stampFile = build.Cache + "/exported-" + StampOfBytes(AsBytes(build.Output));
  if (Files::ReadText(stampFile) == ExportStamp(build, pass)) return;
  const std::string data = build.Cache + "/first_pass";
  PackAssets(pass.Files, pass.Plan, data);
  DefaultSaves::Export(pass.Files, data, build.Generated, mistakes);
  if (mistakes.IsEmpty()) Files::WriteText(stampFile, ExportStamp(build, pass));
}
}  // namespace

DataBuild::Result DataBuild::Run() const {
  Result result;
  Pass pass = Compile(*this, std::nullopt, result);
  if (result.Found.IsEmpty() && (pass.HasOpenReferences || DefaultSaves::AreNeeded(pass.Files))) {
    Export(*this, pass, result.Found);
    if (result.Found.IsEmpty()) pass = Compile(*this, Generated, result);
  }
  if (result.Found.IsEmpty()) result.Packed = PackAssets(pass.Files, pass.Plan, Output);
  return result;
}
