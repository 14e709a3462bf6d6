#include "game/platform/performance/benchmarks_summary.h"

#include "assets/template.h"
#include "canvas/label.h"
#include "game/core/services/core_services.h"
#include "game/core/time/delay_call.h"
#include "game/platform/performance/benchmarking_settings.h"
#include "loop/session.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(BenchmarkingSplashScreen, "Vantor.Benchmarking.BenchmarkingSplashScreen") {
  type.Base<Component>();
  type.Field("Root", &BenchmarkingSplashScreen::_root);
  type.Field("ReadOut", &BenchmarkingSplashScreen::_readOut);
}
TYPE(BenchmarksSummary, "Vantor.Benchmarking.BenchmarksSummary") {
  type.Base<Component>();
  type.Field("Line", &BenchmarksSummary::_line);
  type.Method("Dismiss", &BenchmarksSummary::Dismiss);
  type.Method("MeasureAgain", &BenchmarksSummary::MeasureAgain);
  type.Method("MeasureEverything", &BenchmarksSummary::MeasureEverything);
}

namespace {
constexpr const char* SceneName = "BenchmarksSummary";
std::vector<std::function<void()>> s_dismissals;
const SessionReset s_reset([] { s_dismissals.clear(); });
}  // namespace

void BenchmarkingSplashScreen::Show() {
  if (_root) _root->SetActive(true);
}

void BenchmarkingSplashScreen::OnUpdate() {
  for (const Ref<BenchmarkBehaviour>& measuring : Scenes::FindAll<BenchmarkBehaviour>())
    _readOut->SetText(measuring->ReadOut());
}

void BenchmarkingSplashScreen::Destroy() { DestroyLater(Ref<SceneObject>(OwnObject()), 1); }

void BenchmarksSummary::Load(std::function<void()> onDismissed) {
  s_dismissals.push_back(std::move(onDismissed));
  Scenes::Load(SceneName, SceneMode::Add);
}

void BenchmarksSummary::OnWake() {
  if (const auto service = CoreServices::Get<IBenchmarkingService>())
    service->RunAllCompleted.Add(this, &BenchmarksSummary::Show);
  Show();
}

void BenchmarksSummary::MeasureAgain() {
  const auto service = CoreServices::Get<IBenchmarkingService>();
  if (service && !service->IsRunning()) service->RunAll(true);
}

void BenchmarksSummary::MeasureEverything() {
  const auto service = CoreServices::Get<IBenchmarkingService>();
  const Handle<BenchmarkingSettings> all = BenchmarkingSettings::All();
  if (!service || !all || service->IsRunning()) return;
  service->Clear();
  service->AddRange({all->Benchmarks.begin(), all->Benchmarks.end()});
  service->SetSplashScreen(all->SplashScreen);
  service->RunAll(true);
}

void BenchmarksSummary::Show() {
  const Ref<IBenchmarkingService> service = CoreServices::Get<IBenchmarkingService>();
  if (!service || !_line) return;
  for (const Ref<SceneObject>& line : std::exchange(_lines, {})) DestroyLater(line);
  for (const Handle<IBenchmark>& benchmark : service->Benchmarks()) {
    SceneObject& line = Copy(_line->OwnObject(), {.Parent = _line->OwnObject().Parent()});
    line.GetComponent<Label>()->SetText(benchmark->Describe());
    line.SetActive(true);
    _lines.emplace_back(line);
  }
}

void BenchmarksSummary::Dismiss() {
  Scenes::Unload(SceneName);
  for (const std::function<void()>& tell : std::exchange(s_dismissals, {})) tell();
}
