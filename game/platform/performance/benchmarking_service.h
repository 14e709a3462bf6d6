#pragma once
// How strong this device is, as benchmarks have measured it at the first start.
//
//   if (LevelOf(Benchmarks::Drawing) == PerformanceLevel::Low) ...
//
// The first start does not wait for them: nobody keeps a level, all ask when they need it. Whoever must know it for the
// whole run asks once more at RunAllCompleted. The build setting "performance" gives a level instead: "none", "low",
// "medium" or "high"; "measured" is the default, and "none" where a script plays.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "object/event.h"

class BenchmarkingSplashScreen;
class Template;

enum class PerformanceLevel { None = 0, Low = 1000, Medium = 2000, High = 3000 };  // None: not measured

namespace Benchmarks {
constexpr std::string_view Drawing = "VertexCount.300VertexMesh", Memory = "SystemMemory";
}

class IBenchmark {
 public:
  virtual ~IBenchmark() = default;
  Event<Ref<IBenchmark>> Started;  // by one that takes several frames
  Event<Ref<IBenchmark>> Ended;    // once for each run

  virtual const std::string& ID() const = 0;
  virtual int64_t Score() const = 0;  // negative: not measured
  virtual ::PerformanceLevel PerformanceLevel() const = 0;
  virtual std::string_view Units() const = 0;
  virtual void Run(bool force) = 0;  // measures, unless there is a score already
  std::string Describe() const;      // "<b>SystemMemory</b>: 3745 MB (Medium)"
};

class IBenchmarkingService {
 public:
  virtual ~IBenchmarkingService() = default;
  Event<Ref<IBenchmarkingService>> RunAllCompleted;

  virtual const std::vector<Handle<IBenchmark>>& Benchmarks() const = 0;
  virtual Ref<IBenchmark> Get(std::string_view id) const = 0;  // without regard to letter case
  virtual void RunAll(bool isForced) = 0;                      // one after another; InvalidOperationError while it runs
  virtual bool IsRunning() const = 0;

  virtual void Add(Handle<IBenchmark> benchmark) = 0;  // one without a name, or whose name is known, is ignored
  virtual void AddRange(const std::vector<Handle<IBenchmark>>& benchmarks) = 0;  // ArgumentError for a known name
  virtual void Remove(const IBenchmark& benchmark) = 0;  // from the next run on, as all that is added
  virtual void Clear() = 0;                              // the run ends, too, with what it measures now
  // For one run. None: nothing hides what is measured.
  virtual void SetSplashScreen(const Handle<Template>& screen) = 0;
};

// None where nothing measures, or nothing has measured that yet.
PerformanceLevel LevelOf(std::string_view benchmark);
// What the setting "performance" says; none: as measured.
std::optional<PerformanceLevel> GivenPerformanceLevel();

class BenchmarkingService : public Object, public IBenchmarkingService {
 public:
  void Add(Handle<IBenchmark> benchmark) override;
  void AddRange(const std::vector<Handle<IBenchmark>>& benchmarks) override;
  void Remove(const IBenchmark& benchmark) override;
  void Clear() override { _benchmarks.clear(), _pending.clear(); }
  const std::vector<Handle<IBenchmark>>& Benchmarks() const override { return _benchmarks; }
  Ref<IBenchmark> Get(std::string_view id) const override;
  void RunAll(bool isForced) override;
  bool IsRunning() const override { return _isRunning; }
  void SetSplashScreen(const Handle<Template>& screen) override;

 private:
  void RunNext();
  void OnStarted();
  void OnEnded(Ref<IBenchmark> benchmark);

  std::vector<Handle<IBenchmark>> _benchmarks;
  std::vector<Handle<IBenchmark>> _pending;  // of the current run, the next one last
  bool _isRunning = false, _isForced = false;
  Ref<BenchmarkingSplashScreen> _splashScreen;
};
