// The module that measures how strong the device is: once, at the first start.
#include "assets/assets.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/platform/performance/benchmarking_settings.h"
#include "game/platform/performance/benchmarks_summary.h"
#include "object/type.h"

TYPE(BenchmarkingSettings, "Vantor.Benchmarking.BenchmarkingSettings") {
  type.Base<ModuleSettings>();
  type.Field("Benchmarks", &BenchmarkingSettings::Benchmarks);
  type.Field("IsForced", &BenchmarkingSettings::IsForced);
  type.Field("IsSummaryEnabled", &BenchmarkingSettings::IsSummaryEnabled);
  type.Field("SplashScreen", &BenchmarkingSettings::SplashScreen);
}

Handle<BenchmarkingSettings> BenchmarkingSettings::All() {
  return Packaged::Find<BenchmarkingSettings>("Initialization/AllBenchmarks");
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
    if (const auto all = BenchmarkingSettings::All()) _used = all;
  auto& service = CoreServices::Own<IBenchmarkingService>(std::make_unique<BenchmarkingService>());
  service.AddRange({_used->Benchmarks.begin(), _used->Benchmarks.end()});
  service.SetSplashScreen(_used->SplashScreen);
  service.RunAllCompleted.Add(this, &BenchmarkingInitializer::OnCompleted);
  service.RunAll(_used->IsForced);
}

void BenchmarkingInitializer::OnCompleted() {
  CoreServices::Get<IBenchmarkingService>()->RunAllCompleted.Remove(this, &BenchmarkingInitializer::OnCompleted);
  if (!_used->IsSummaryEnabled) return OnSuccess();
  BenchmarksSummary::Load([this] { OnSuccess(); });
}
