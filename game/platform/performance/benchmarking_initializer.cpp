// The module that measures how strong the device is: once, at the first start.
#include "assets/template.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/platform/performance/benchmark_asset.h"
#include "game/platform/performance/benchmarks_summary.h"
#include "object/type.h"
#include "scene/scenes.h"

class BenchmarkingSettings : public ModuleSettings {
  DESCRIBED;

 public:
  std::vector<Handle<BenchmarkAsset>> Benchmarks;
  bool IsForced = false, IsSummaryEnabled = false;
  Handle<Template> SplashScreen;  // none: only benchmarks in pictures of their own run
};

TYPE(BenchmarkingSettings, "Vantor.Benchmarking.BenchmarkingSettings") {
  type.Base<ModuleSettings>();
  type.Field("Benchmarks", &BenchmarkingSettings::Benchmarks);
  type.Field("IsForced", &BenchmarkingSettings::IsForced);
  type.Field("IsSummaryEnabled", &BenchmarkingSettings::IsSummaryEnabled);
  type.Field("SplashScreen", &BenchmarkingSettings::SplashScreen);
}

class BenchmarkingInitializer : public ModuleInitializer<BenchmarkingSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return bool(CoreServices::Get<IBenchmarkingService>()); }

 private:
  void OnCompleted();
  Handle<BenchmarkingSettings> _used;
};

TYPE(BenchmarkingInitializer, "Vantor.Benchmarking.BenchmarkingInitializer") { type.Base<ModuleInitializer<>>(); }

void BenchmarkingInitializer::InitializeModule() {
  _used = Handle<BenchmarkingSettings>(&Settings());
  if (Host::Current().Settings.Get("benchmarks") == "all")
    if (const auto all = Packaged::Find<BenchmarkingSettings>("Initialization/AllBenchmarks")) _used = all;
  auto& service = CoreServices::Own<IBenchmarkingService>(std::make_unique<BenchmarkingService>());
  for (const Handle<BenchmarkAsset>& benchmark : _used->Benchmarks) service.Add(benchmark);
  if (_used->SplashScreen) {
    SceneObject& splash = Copy(_used->SplashScreen->Root());
    Scenes::KeepAcrossLoads(splash);
    service.SetSplashScreen(splash.GetComponent<BenchmarkingSplashScreen>());
  }
  service.RunAllCompleted.Add(this, &BenchmarkingInitializer::OnCompleted);
  service.RunAll(_used->IsForced);
}

void BenchmarkingInitializer::OnCompleted() {
  CoreServices::Get<IBenchmarkingService>()->RunAllCompleted.Remove(this, &BenchmarkingInitializer::OnCompleted);
  if (!_used->IsSummaryEnabled) return OnSuccess();
  BenchmarksSummary::Load([this] { OnSuccess(); });
}
