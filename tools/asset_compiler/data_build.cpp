#include "tools/asset_compiler/data_build.h"

#include "data/files.h"
#include "loop/session.h"
#include "tools/asset_compiler/compiler.h"
#include "tools/asset_compiler/default_saves.h"

namespace {
struct Pass {
  std::vector<CompiledFile> Files;
  PackingPlan Plan;
  std::vector<ArrangedFile> Arrangements;
  bool HasOpenReferences = false;
};

Pass Compile(const DataBuild& build, bool isAllGenerated, DataBuild::Result& result) {
  const Session session;
  Compiler compiler(build.Sources, build.Cache, build.Code, build.Generated, isAllGenerated);
  Pass pass{compiler.Run()};
  pass.HasOpenReferences = compiler.HasOpenReferences();
  result.CompiledCount += compiler.CompiledCount();
  result.Found.Add(compiler.Found());
  // Files with mistakes have no results, and would be missed.
  pass.Plan = PackingPlan::Read(Files::ReadText(build.Sources + "/" + PackingPlan::FileName).value_or("{}"),
                                result.Found, result.Found.IsEmpty() ? &pass.Files : nullptr);
  for (const std::string& fault : Types::Faults()) result.Found.Add("types", 1, fault);
  if (!result.Found.IsEmpty()) return pass;
  if (!build.OnlyChecks) compiler.LeaveTextsForPeople();
  for (const CompiledFile& file : pass.Files)
    if (DefaultSaves::IsArrangement(file))
      pass.Arrangements.push_back({file.Source, file.Assets[0].Path, compiler.StampOfReach(file.Source)});
  if (build.IsRelease) compiler.WriteReleasedIds(pass.Plan.Saved);
  return pass;
}
}  // namespace

DataBuild::Result DataBuild::Run() const {
  Result result;
  Pass pass = Compile(*this, false, result);
  if (!result.Found.IsEmpty()) return result;
  DefaultSaves saves(Generated, Cache + "/furnished");
  const bool isAnyGone = saves.Forget(pass.Arrangements);
  const std::vector<ArrangedFile> changed = saves.Changed(pass.Arrangements);
  if (!changed.empty()) {
    const std::string data = Cache + "/first_pass";
    PackAssets(pass.Files, pass.Plan, data);
    saves.Export(changed, data, result.Found);
    result.FurnishedCount = int(changed.size());
  }
  if (isAnyGone || !changed.empty() || pass.HasOpenReferences)
    if (result.Found.IsEmpty()) pass = Compile(*this, true, result);
  if (result.Found.IsEmpty() && !OnlyChecks) result.Packed = PackAssets(pass.Files, pass.Plan, Output);
  return result;
}
