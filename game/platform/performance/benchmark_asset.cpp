#include "game/platform/performance/benchmark_asset.h"

#include <charconv>

#include "authored/authoring.h"
#include "data/preferences.h"
#include "device/app.h"
#include "object/guard.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

TYPE(ComparisonOperator, "Vantor.Benchmarking.BenchmarkAsset.ComparisonOperator") {
  type.Member("Less", ComparisonOperator::Less);
  type.Member("LEqual", ComparisonOperator::LEqual);
  type.Member("Equal", ComparisonOperator::Equal);
  type.Member("GEqual", ComparisonOperator::GEqual);
  type.Member("Greater", ComparisonOperator::Greater);
  type.Member("NotEqual", ComparisonOperator::NotEqual);
}
TYPE(PerformanceTier, "Vantor.Benchmarking.PerformanceTier") {
  type.Field("Level", &PerformanceTier::Level);
  type.Field("Threshold", &PerformanceTier::Threshold);
}
TYPE(BenchmarkAsset, "Vantor.Benchmarking.BenchmarkAsset") {
  type.Base<Asset>();
  type.Field("ID", &BenchmarkAsset::_id);
  type.Field("Comparison", &BenchmarkAsset::_comparison);
  type.Field("Tiers", &BenchmarkAsset::_tiers);
  type.Field("GUID", &BenchmarkAsset::_guid);
  type.Authoring(&BenchmarkAsset::Author);
}
TYPE(BenchmarkSceneAsset, "Vantor.Benchmarking.BenchmarkSceneAsset") {
  type.Base<BenchmarkAsset>();
  type.Field("SceneName", &BenchmarkSceneAsset::_sceneName);
}

namespace {
std::optional<int64_t> Whole(const std::string& text) {
  int64_t number = 0;
  const char* end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

bool Holds(int64_t score, ComparisonOperator comparison, int64_t threshold) {
  switch (comparison) {
    case ComparisonOperator::Less: return score < threshold;
    case ComparisonOperator::LEqual: return score <= threshold;
    case ComparisonOperator::Equal: return score == threshold;
    case ComparisonOperator::GEqual: return score >= threshold;
    case ComparisonOperator::Greater: return score > threshold;
    case ComparisonOperator::NotEqual: return score != threshold;
  }
  return false;
}
}  // namespace

void BenchmarkAsset::Author(Authoring& authoring) {
  if (_id.empty()) authoring.Mistake("ID", "others look for a benchmark by it");
  if (_guid.empty()) authoring.Mistake("GUID", "without one each start measures again");
}

int64_t BenchmarkAsset::Score() const { return Whole(Preferences::Get(_guid, "-1")).value_or(-1); }

void BenchmarkAsset::SetScore(int64_t score) { Preferences::Set(_guid, std::to_string(score)); }

PerformanceLevel BenchmarkAsset::PerformanceLevel() const {
  const std::optional<::PerformanceLevel> given = GivenPerformanceLevel();
  return given ? *given : LevelFor(_tiers, _comparison, Score());
}

PerformanceLevel BenchmarkAsset::LevelFor(const std::vector<PerformanceTier>& tiers, ComparisonOperator comparison,
                                          int64_t score) {
  ::PerformanceLevel level = PerformanceLevel::None;
  if (score < 0) return level;
  for (const PerformanceTier& tier : tiers)
    if (tier.Level > level && Holds(score, comparison, tier.Threshold)) level = tier.Level;
  return level;
}

void BenchmarkAsset::Run(bool force) {
  if (!force && (GivenPerformanceLevel() || Score() >= 0)) return OnEnded();
  if (const std::string kept = Preferences::Get(_guid, "-1"); !Whole(kept))
    Log::Warning("The score of " + _id + " is damaged: it measures again");
  Measure();
}

void DrawAside(Camera& camera) {
  const Int2 size = Screen::Size();
  camera.SetTarget(RenderTexture::Make({.Width = size.x, .Height = size.y, .DepthBits = 24}));
}

void DrawAll(Camera& camera) {
  camera.Render();
  const Handle<RenderTexture> corner = RenderTexture::Temporary({.Width = 1, .Height = 1});
  camera.Target()->CopyInto(*corner);
  corner->Pixels();  // waits for it
}

void BenchmarkBehaviour::Run() {
  Begin();
  _isActive = true;
  App::LowMemory.Add(this, &BenchmarkBehaviour::End);
}

void BenchmarkBehaviour::OnUpdate() {
  if (!_isActive) return;
  if (!Guarded(this, [&] { Measure(); })) End();
}

void BenchmarkBehaviour::End() {
  if (!std::exchange(_isActive, false)) return;
  App::LowMemory.Remove(this, &BenchmarkBehaviour::End);
  Ended();
}

void BenchmarkSceneAsset::Measure() {
  _scene = Scenes::Load(_sceneName, SceneMode::Add);
  _scene.Completed().Add(this, &BenchmarkSceneAsset::OnSceneStands);
}

void BenchmarkSceneAsset::OnSceneStands(const Request<>& loaded) {
  if (loaded.Error()) Log::Exception(loaded.Error(), this);
  for (const Ref<SceneObject>& root : _scene.Result().Roots())
    if (!_behaviour) _behaviour = Find(*root);
  if (!_behaviour) {
    Log::Error("Nothing in the scene \"" + _sceneName + "\" measures " + ID(), this);
    return OnMeasured();
  }
  Started(this);
  _behaviour->Ended.Add(this, &BenchmarkSceneAsset::OnMeasured);
  if (Guarded(this, [&] { _behaviour->Run(); })) return;
  _behaviour = nullptr;  // what has not begun has no score: the next start measures
  OnMeasured();
}

void BenchmarkSceneAsset::OnMeasured() {
  if (_behaviour) SetScore(_behaviour->Score());
  _behaviour = nullptr;
  std::exchange(_scene, {}).Release();  // and with it the scene
  OnEnded();
}
