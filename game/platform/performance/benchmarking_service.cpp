#include "game/platform/performance/benchmarking_service.h"

#include "assets/template.h"
#include "data/text.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/platform/performance/benchmarks_summary.h"
#include "object/guard.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(PerformanceLevel, "Vantor.Benchmarking.PerformanceLevel") {
  type.Member("None", PerformanceLevel::None);
  type.Member("Low", PerformanceLevel::Low);
  type.Member("Medium", PerformanceLevel::Medium);
  type.Member("High", PerformanceLevel::High);
}

std::string IBenchmark::Describe() const {
  return "<b>" + ID() + "</b>: " + std::to_string(Score()) + " " + std::string(Units()) + " (" +
         std::string(Types::NameOf(PerformanceLevel())) + ")";
}

PerformanceLevel LevelOf(std::string_view benchmark) {
  const Ref<IBenchmarkingService> service = CoreServices::Get<IBenchmarkingService>();
  const Ref<IBenchmark> found = service ? service->Get(benchmark) : nullptr;
  return found ? found->PerformanceLevel() : PerformanceLevel::None;
}

std::optional<PerformanceLevel> GivenPerformanceLevel() {
  const std::string given = Upper(Host::Current().Settings.Get("performance"));
  for (const auto level :
       {PerformanceLevel::None, PerformanceLevel::Low, PerformanceLevel::Medium, PerformanceLevel::High})
    if (given == Upper(Types::NameOf(level))) return level;
  return {};
}

void BenchmarkingService::Add(Handle<IBenchmark> benchmark) {
  if (!benchmark) throw NullArgumentError("benchmark");
  if (!benchmark->ID().empty() && !Get(benchmark->ID())) _benchmarks.push_back(std::move(benchmark));
}

void BenchmarkingService::AddRange(const std::vector<Handle<IBenchmark>>& benchmarks) {
  for (const Handle<IBenchmark>& benchmark : benchmarks) {
    if (benchmark && Get(benchmark->ID()))
      throw ArgumentError("benchmarks", "There is a \"" + benchmark->ID() + "\" already");
    Add(benchmark);
  }
}

void BenchmarkingService::Remove(const IBenchmark& benchmark) {
  std::erase_if(_benchmarks, [&](const Handle<IBenchmark>& known) { return known->ID() == benchmark.ID(); });
}

void BenchmarkingService::SetSplashScreen(const Handle<Template>& screen) {
  if (_splashScreen) std::exchange(_splashScreen, nullptr)->Destroy();
  if (!screen) return;
  SceneObject& splash = Copy(screen->Root());
  Scenes::KeepAcrossLoads(splash);
  _splashScreen = splash.GetComponent<BenchmarkingSplashScreen>();
}

Ref<IBenchmark> BenchmarkingService::Get(std::string_view id) const {
  for (const Handle<IBenchmark>& benchmark : _benchmarks)
    if (Upper(benchmark->ID()) == Upper(id)) return benchmark;
  return {};
}

void BenchmarkingService::RunAll(bool isForced) {
  if (_isRunning) throw InvalidOperationError("Benchmarking is already in progress.");
  _isRunning = true;
  _isForced = isForced;
  _pending.assign(_benchmarks.rbegin(), _benchmarks.rend());
  RunNext();
}

void BenchmarkingService::RunNext() {
  if (_pending.empty()) {
    _isRunning = false;
    SetSplashScreen(nullptr);
    return RunAllCompleted(this);
  }
  const Handle<IBenchmark> benchmark = _pending.back();
  _pending.pop_back();
  benchmark->Started.Add(this, &BenchmarkingService::OnStarted);
  benchmark->Ended.Add(this, &BenchmarkingService::OnEnded);
  // One that fails has ended, too: the others must not wait for it.
  if (!Guarded(benchmark.As<Object>(), [&] { benchmark->Run(_isForced); })) OnEnded(benchmark);
}

void BenchmarkingService::OnStarted() {
  if (_splashScreen) _splashScreen->Show();
}

void BenchmarkingService::OnEnded(Ref<IBenchmark> benchmark) {
  benchmark->Started.Remove(this, &BenchmarkingService::OnStarted);
  benchmark->Ended.Remove(this, &BenchmarkingService::OnEnded);
  RunNext();
}
