#pragma once
// Which benchmarks run, and what is shown of them.
#include "assets/template.h"
#include "game/core/startup/framework_settings.h"
#include "game/platform/performance/benchmark_asset.h"

class BenchmarkingSettings : public ModuleSettings {
  DESCRIBED;

 public:
  static Handle<BenchmarkingSettings> All();  // that there are, for testers

  std::vector<Handle<BenchmarkAsset>> Benchmarks;
  bool IsForced = false, IsSummaryEnabled = false;
  Handle<Template> SplashScreen;  // none: only benchmarks in pictures of their own run
};
