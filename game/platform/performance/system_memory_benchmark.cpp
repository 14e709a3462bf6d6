// How many megabytes of memory the device has.
#include "device/host.h"
#include "game/platform/performance/benchmark_asset.h"
#include "object/type.h"

class SystemMemoryBenchmarkAsset : public BenchmarkAsset {
 public:
  std::string_view Units() const override { return "MB"; }

 protected:
  void Measure() override {
    // Shifting by 20 bits divides by 1048576 and drops the rest: 4294967296 bytes become 4096. The
    // score is set before the end is told.
    SetScore(Host::Current().Device->Memory() >> 20);
    OnEnded();
  }
};
TYPE(SystemMemoryBenchmarkAsset, "Vantor.Benchmarking.SystemMemoryBenchmarkAsset") { type.Base<BenchmarkAsset>(); }
