#pragma once
// A benchmark as data: what it measures, and which scores mean which level.
//
//   {
//     "type": "SystemMemoryBenchmarkAsset",
//     "ID": "SystemMemory",
//     "GUID": "0c0e9f5e-...",                                        // its score's name in the preferences
//     "Tiers": [{ "Level": "Low", "Threshold": 0 }, { "Level": "Medium", "Threshold": 3500 }]
//   }
#include <chrono>

#include "game/platform/performance/benchmarking_service.h"
#include "scene/component.h"
#include "scene/scenes.h"

class Authoring;
class Camera;

struct PerformanceTier {
  PerformanceLevel Level = PerformanceLevel::None;
  int64_t Threshold = 0;
};

// Of a score with a threshold.
enum class ComparisonOperator { Less = -2, LEqual = -1, Equal = 0, GEqual = 1, Greater = 2, NotEqual = 2147483647 };

class BenchmarkAsset : public Asset, public IBenchmark {
  DESCRIBED;

 public:
  const std::string& ID() const override { return _id; }
  int64_t Score() const override;
  ::PerformanceLevel PerformanceLevel() const override;
  void Run(bool force) override;

  // The highest level whose threshold the score holds against.
  static ::PerformanceLevel LevelFor(const std::vector<PerformanceTier>& tiers, ComparisonOperator comparison,
                                     int64_t score);

 protected:
  virtual void Measure() = 0;  // ends in SetScore and OnEnded, at once or later
  void SetScore(int64_t score);
  void OnEnded() { Ended(this); }

 private:
  void Author(Authoring& authoring);

  std::string _id, _guid;
  ComparisonOperator _comparison = ComparisonOperator::GEqual;
  std::vector<PerformanceTier> _tiers;
};

// The clock's time, also where frames have a fixed one.
template <class F>
double SecondsOf(F&& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Benchmarks that draw do it with a camera that is switched off, into a picture that nobody sees.
void DrawAside(Camera& camera);
// Returns when all is drawn: without a graphics chip other cores go on while this one has done its part.
void DrawAll(Camera& camera);

// The part of a benchmark that measures over several frames, in a scene of its own.
class BenchmarkBehaviour : public Component {
 public:
  Event<> Ended;

  virtual int64_t Score() const = 0;
  virtual std::string ReadOut() const { return {}; }  // how it goes, for the screen that hides it
  void Run();

 protected:
  virtual void Begin() {}
  virtual void Measure() = 0;  // in each frame until End
  void End();
  void OnUpdate() override;

 private:
  bool _isActive = false;
};

// A benchmark that opens a scene. The active scene stays: what the game makes meanwhile must not go with this one.
class BenchmarkSceneAsset : public BenchmarkAsset {
  DESCRIBED;

 protected:
  void Measure() override;
  virtual Ref<BenchmarkBehaviour> Find(SceneObject& root) const = 0;  // with its settings

 private:
  void OnSceneStands(const Request<>& loaded);
  void OnMeasured();

  std::string _sceneName;
  Request<Scene> _scene;
  Ref<BenchmarkBehaviour> _behaviour;
};

// T: its behaviour, with a record "Settings" that has described fields, and "Units".
template <class T>
class SceneBenchmark : public BenchmarkSceneAsset {
  DESCRIBED;

 public:
  std::string_view Units() const override { return T::Units; }

 protected:
  Ref<BenchmarkBehaviour> Find(SceneObject& root) const override {
    const Ref<T> behaviour = root.GetBelow<T>();
    if (behaviour) behaviour->Settings = _settings;
    return behaviour;
  }

 private:
  typename T::SettingsRecord _settings;
};
