// Benchmarks that only testers run, with the setting "benchmarks=all": some take a second, in which all stands still.
#include <algorithm>
#include <climits>
#include <cmath>
#include <fstream>

#include "assets/template.h"
#include "data/files.h"
#include "data/text.h"
#include "device/host.h"
#include "game/core/services/format.h"
#include "game/platform/performance/benchmark_asset.h"
#include "game/platform/performance/frame_rate_statistics.h"
#include "loop/time.h"
#include "net/network.h"
#include "net/url.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/light.h"
#include "render/particles/particles.h"
#include "render/quality.h"

// ---- Particles that can be drawn ----

struct ParticleCountBenchmarkSettings {
  float Duration = 0.2f;
  int FillStep = 20000, InitialParticleCount = 20000;
};

class ParticleCountBenchmarkBehaviour : public BenchmarkBehaviour {
  DESCRIBED;

 public:
  using SettingsRecord = ParticleCountBenchmarkSettings;
  static constexpr std::string_view Units = "Particles";
  SettingsRecord Settings;
  int64_t Score() const override { return _particleCount; }
  std::string ReadOut() const override { return Format("<b>Particles</b>: {0}", _particles->Count()); }

 protected:
  void Begin() override {
    DrawAside(*_camera);
    // A hundredth of what the device's memory would hold.
    const int64_t most = Host::Current().Device->Memory() / int64_t(ParticleSystem::BytesOfEach()) / 100;
    _particles->MaxCount = int(std::clamp<int64_t>(most, 0, INT_MAX));
    _particles->StartLife = 1e6f;
    _particles->Emit(Settings.InitialParticleCount);
  }
  void Measure() override {
    if (_particles->Count() + Settings.FillStep < _particles->MaxCount) _particles->Emit(Settings.FillStep);
    _elapsed += SecondsOf([&] { DrawAll(*_camera); });
    if (_elapsed < double(Settings.Duration)) return;
    _particleCount = _particles->Count();
    _particles->Clear();
    End();
  }

 private:
  Ref<Camera> _camera;
  Ref<ParticleSystem> _particles;
  int _particleCount = 0;
  double _elapsed = 0;
};

TYPE(ParticleCountBenchmarkSettings, "Vantor.Benchmarking.ParticleCountBenchmarkSettings") {
  type.Field("Duration", &ParticleCountBenchmarkSettings::Duration).NonNegative();
  type.Field("FillStep", &ParticleCountBenchmarkSettings::FillStep).NonNegative();
  type.Field("InitialParticleCount", &ParticleCountBenchmarkSettings::InitialParticleCount).NonNegative();
}
TYPE(ParticleCountBenchmarkBehaviour, "Vantor.Benchmarking.ParticleCountBenchmarkBehaviour") {
  type.Base<Component>();
  type.Field("Camera", &ParticleCountBenchmarkBehaviour::_camera);
  type.Field("Particles", &ParticleCountBenchmarkBehaviour::_particles);
}
using ParticleCountBenchmarkAsset = SceneBenchmark<ParticleCountBenchmarkBehaviour>;
TYPE(ParticleCountBenchmarkAsset, "Vantor.Benchmarking.ParticleCountBenchmarkAsset") {
  type.Base<BenchmarkSceneAsset>();
  type.Field("Settings", &ParticleCountBenchmarkAsset::_settings);
}

// ---- Pictures a second under four lamps ----

struct LightingBenchmarkSettings {
  float Duration = 0.5f;
  ShadowQuality ShadowQualitySettings;  // in force while it measures
};

class LightingBenchmarkBehaviour : public BenchmarkBehaviour {
  DESCRIBED;

 public:
  using SettingsRecord = LightingBenchmarkSettings;
  static constexpr std::string_view Units = "FPS";
  SettingsRecord Settings;
  int64_t Score() const override { return _endFrameRate; }
  std::string ReadOut() const override { return _statistics->Text(); }

 protected:
  void Begin() override {
    DrawAside(*_camera);
    for (const Ref<Light>& light : _lights)
      if (light) light->SetEnabled(true);
    Draw();  // prepares shaders, which does not count
  }
  void Measure() override {
    const double seconds = Draw();
    _elapsed += seconds;
    _statistics->Count(seconds);
    if (_elapsed <= double(Settings.Duration)) return;
    _endFrameRate = int(std::min(_statistics->AverageFrameRate, _statistics->InstantaneousFrameRate));
    End();
  }

 private:
  double Draw() {
    const int lights = std::exchange(Quality::PixelLights, 4);
    const ShadowQuality shadow = std::exchange(Quality::Shadow, Settings.ShadowQualitySettings);
    const double seconds = SecondsOf([&] { DrawAll(*_camera); });
    Quality::PixelLights = lights;
    Quality::Shadow = shadow;
    return seconds;
  }

  Ref<Camera> _camera;
  std::vector<Ref<Light>> _lights;
  Ref<FrameRateStatistics> _statistics;  // switched off: it counts these pictures, not the game's
  int _endFrameRate = 0;
  double _elapsed = 0;
};

TYPE(LightingBenchmarkSettings, "Vantor.Benchmarking.LightingBenchmarkSettings") {
  type.Field("Duration", &LightingBenchmarkSettings::Duration).NonNegative();
  type.Field("ShadowQualitySettings", &LightingBenchmarkSettings::ShadowQualitySettings);
}
TYPE(LightingBenchmarkBehaviour, "Vantor.Benchmarking.LightingBenchmarkBehaviour") {
  type.Base<Component>();
  type.Field("Camera", &LightingBenchmarkBehaviour::_camera);
  type.Field("Lights", &LightingBenchmarkBehaviour::_lights);
  type.Field("Statistics", &LightingBenchmarkBehaviour::_statistics);
}
using LightingBenchmarkAsset = SceneBenchmark<LightingBenchmarkBehaviour>;
TYPE(LightingBenchmarkAsset, "Vantor.Benchmarking.LightingBenchmarkAsset") {
  type.Base<BenchmarkSceneAsset>();
  type.Field("Settings", &LightingBenchmarkAsset::_settings);
}

// ---- Milliseconds to a server and back ----

struct NetworkLatencyBenchmarkSettings {
  std::string HostAddress;  // none: the server for configurations
  int PingCount = 5, PingTimeout = 1000;
};

class NetworkLatencyBenchmarkBehaviour : public BenchmarkBehaviour {
 public:
  using SettingsRecord = NetworkLatencyBenchmarkSettings;
  static constexpr std::string_view Units = "Avg. RTT (ms)";
  SettingsRecord Settings;
  int64_t Score() const override { return int64_t(_averageRoundTripTime); }

 protected:
  void Measure() override {
    const double waited = (Time::RealTime() - _start) * 1000;
    if (_ping.IsValid() && !_ping.IsDone() && waited < Settings.PingTimeout) return;
    if (_ping.IsValid()) {
      const double time = _ping.IsDone() ? _ping.Result().value_or(Settings.PingTimeout) : Settings.PingTimeout;
      _averageRoundTripTime += (time - _averageRoundTripTime) / ++_completed;
      std::exchange(_ping, {}).Release();
    }
    if (_completed >= Settings.PingCount) return End();
    _start = Time::RealTime();
    const std::optional<Url> server = Url::Parse(Host::Current().Settings.Get("configuration_server"));
    _ping = Network::Ping(Settings.HostAddress.empty() && server ? server->Host : Settings.HostAddress);
  }

 private:
  Request<std::optional<double>> _ping;
  double _start = 0, _averageRoundTripTime = 0;
  int _completed = 0;
};

TYPE(NetworkLatencyBenchmarkSettings, "Vantor.Benchmarking.NetworkLatencyBenchmarkSettings") {
  type.Field("HostAddress", &NetworkLatencyBenchmarkSettings::HostAddress);
  type.Field("PingCount", &NetworkLatencyBenchmarkSettings::PingCount).NonNegative();
  type.Field("PingTimeout", &NetworkLatencyBenchmarkSettings::PingTimeout).NonNegative();
}
TYPE(NetworkLatencyBenchmarkBehaviour, "Vantor.Benchmarking.NetworkLatencyBenchmarkBehaviour") {
  type.Base<Component>();
}
using NetworkLatencyBenchmarkAsset = SceneBenchmark<NetworkLatencyBenchmarkBehaviour>;
TYPE(NetworkLatencyBenchmarkAsset, "Vantor.Benchmarking.NetworkLatencyBenchmarkAsset") {
  type.Base<BenchmarkSceneAsset>();
  type.Field("Settings", &NetworkLatencyBenchmarkAsset::_settings);
}

// ---- Storage ----

// Goes with its block, also after an error.
class PassingFile {
 public:
  explicit PassingFile(const char* name) : _path(Files::JoinInside(Files::Path(Folder::Cache), name)) {
    Files::Write(_path, {});  // makes the folder
    Stream.exceptions(std::ios::badbit | std::ios::failbit);
    Stream.open(_path, std::ios::in | std::ios::out | std::ios::trunc | std::ios::binary);
  }
  PassingFile(const PassingFile&) = delete;
  ~PassingFile() {
    Stream.exceptions(std::ios::goodbit);
    Stream.close();
    Files::Delete(_path);
  }
  std::fstream Stream;

 private:
  std::string _path;
};

class StorageBenchmarkAsset : public BenchmarkAsset {
  DESCRIBED;

 public:
  std::string_view Units() const override { return "bytes/s"; }

 protected:
  // Moves a buffer's length; false: no more.
  using Step = std::function<bool(std::vector<char>& buffer)>;
  void MeasureSteps(const Step& step) {
    std::vector<char> buffer(size_t(std::max(_bufferSize, 1)));
    double elapsed = 0, bytes = 0;
    for (bool goesOn = true; goesOn && elapsed < double(_duration); bytes += double(buffer.size()))
      elapsed += SecondsOf([&] { goesOn = step(buffer); });
    SetScore(int64_t(bytes / std::max(elapsed, 1e-6)));
    OnEnded();
  }

 private:
  float _duration = 1;
  int _bufferSize = 1024;
};
TYPE(StorageBenchmarkAsset, "Vantor.Benchmarking.StorageBenchmarkAsset") {
  type.Base<BenchmarkAsset>();
  type.Field("Duration", &StorageBenchmarkAsset::_duration).NonNegative();
  type.Field("BufferSize", &StorageBenchmarkAsset::_bufferSize).NonNegative();
}

class StorageWriteSpeedBenchmarkAsset : public StorageBenchmarkAsset {
 protected:
  void Measure() override {
    constexpr size_t atMost = 64 << 20;  // else a nearly full device is full while a child's room is saved
    size_t written = 0;
    PassingFile file("StorageWriteSpeedBenchmarkAsset");
    MeasureSteps([&](std::vector<char>& buffer) {
      file.Stream.write(buffer.data(), std::streamsize(buffer.size()));
      return (written += buffer.size()) < atMost;
    });
  }
};
TYPE(StorageWriteSpeedBenchmarkAsset, "Vantor.Benchmarking.StorageWriteSpeedBenchmarkAsset") {
  type.Base<StorageBenchmarkAsset>();
}

class StorageReadSpeedBenchmarkAsset : public StorageBenchmarkAsset {
 protected:
  void Measure() override {
    constexpr std::streamoff length = 10 << 20;
    PassingFile file("StorageReadSpeedBenchmarkAsset");
    file.Stream.seekp(length - 1);
    file.Stream.put(0);
    file.Stream.flush();
    file.Stream.seekg(0);
    MeasureSteps([&](std::vector<char>& buffer) {
      if (file.Stream.tellg() + std::streamoff(buffer.size()) > length) file.Stream.seekg(0);
      file.Stream.read(buffer.data(), std::streamsize(buffer.size()));
      return true;
    });
  }
};
TYPE(StorageReadSpeedBenchmarkAsset, "Vantor.Benchmarking.StorageReadSpeedBenchmarkAsset") {
  type.Base<StorageBenchmarkAsset>();
}

// ---- Things that can be made in a second ----

class InstanceCountBenchmarkAsset : public BenchmarkAsset {
  DESCRIBED;

 public:
  std::string_view Units() const override { return "Instances/s"; }

 protected:
  void Measure() override {
    SceneObject& place = SceneObject::Create("Instances");
    place.SetActive(false);  // nobody sees them
    int made = 0;
    double elapsed = 0;
    for (; made == 0 || elapsed < double(_duration); ++made)
      elapsed += SecondsOf([&] { Copy(_template->Root(), {.Parent = place}); });
    DestroyLater(Ref<SceneObject>(place));
    SetScore(made);
    OnEnded();
  }

 private:
  Handle<Template> _template;
  float _duration = 1;
};
TYPE(InstanceCountBenchmarkAsset, "Vantor.Benchmarking.InstanceCountBenchmarkAsset") {
  type.Base<BenchmarkAsset>();
  type.Field("Template", &InstanceCountBenchmarkAsset::_template);
  type.Field("Duration", &InstanceCountBenchmarkAsset::_duration).NonNegative();
}
