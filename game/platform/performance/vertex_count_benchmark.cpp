// How much this device draws: each frame adds more small felt balls, until their drawing has taken its time. Only the
// drawing counts, since the game starts meanwhile. And of several times the quickest: what is measured at the first
// start holds for good, and whatever else the device did just then must not make it a weak one.
#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

#include "game/core/services/format.h"
#include "game/platform/performance/benchmark_asset.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/command_list.h"

struct VertexCountBenchmarkSettings {
  float Duration = 0.2f;
  int VertexFillStep = 250000;
  int Tries = 5;   // at each number of balls
  int Enough = 0;  // vertices, beyond which no level begins: it ends there. 0: never
  Handle<::Material> Material;
};

class VertexCountBenchmarkBehaviour : public BenchmarkBehaviour {
  DESCRIBED;

 public:
  using SettingsRecord = VertexCountBenchmarkSettings;
  static constexpr std::string_view Units = "Vertices";
  SettingsRecord Settings;
  int64_t Score() const override { return _vertexCount; }
  std::string ReadOut() const override {
    return Format("<b>Meshes</b>: {0}\n<b>Vertices</b>: {1}", int(_poses.size()), _vertexCount);
  }

 protected:
  void Begin() override;
  void Measure() override;

 private:
  void AddBalls();
  void Draw();

  Ref<Camera> _camera;  // switched off: it draws only here, into a picture that nobody sees
  Handle<Mesh> _ball;
  std::vector<Mat4> _poses;
  uint32_t _chance = 1;  // its own luck, so that all devices draw the same, and the game's stays as it is
  int64_t _vertexCount = 0;
  double _elapsed = 0;
};

TYPE(VertexCountBenchmarkSettings, "Vantor.Benchmarking.VertexCountBenchmarkSettings") {
  type.Field("Duration", &VertexCountBenchmarkSettings::Duration).NonNegative();
  type.Field("VertexFillStep", &VertexCountBenchmarkSettings::VertexFillStep).NonNegative();
  type.Field("Tries", &VertexCountBenchmarkSettings::Tries).NonNegative();
  type.Field("Enough", &VertexCountBenchmarkSettings::Enough).NonNegative();
  type.Field("Material", &VertexCountBenchmarkSettings::Material);
}
TYPE(VertexCountBenchmarkBehaviour, "Vantor.Benchmarking.VertexCountBenchmarkBehaviour") {
  type.Base<Component>();
  type.Field("Camera", &VertexCountBenchmarkBehaviour::_camera);
}
using VertexCountBenchmarkAsset = SceneBenchmark<VertexCountBenchmarkBehaviour>;
TYPE(VertexCountBenchmarkAsset, "Vantor.Benchmarking.VertexCountBenchmarkAsset") {
  type.Base<BenchmarkSceneAsset>();
  type.Field("Settings", &VertexCountBenchmarkAsset::_settings);
}

namespace {
constexpr int Columns = 20, Rows = 15;

// 300 vertices.
Handle<Mesh> MakeBall() {
  std::vector<Vec3> places;
  std::vector<Vec2> uvs;
  std::vector<int> indices;
  for (int row = 0; row < Rows; ++row) {
    for (int column = 0; column < Columns; ++column) {
      const Vec2 uv(float(column) / (Columns - 1), float(row) / (Rows - 1));
      const float around = uv.x * glm::two_pi<float>(), down = uv.y * glm::pi<float>();
      places.emplace_back(std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around));
      uvs.push_back(uv);
      if (row == 0 || column == 0) continue;
      const int here = row * Columns + column, above = here - Columns;
      indices.insert(indices.end(), {above - 1, above, here, above - 1, here, here - 1});
    }
  }
  Handle<Mesh> ball = MakeAsset<Mesh>("Ball");
  ball->SetVertices(places);
  ball->SetNormals(places);
  ball->SetUvs(0, uvs);
  ball->SetIndices(0, std::move(indices));
  return ball;
}
}  // namespace

void VertexCountBenchmarkBehaviour::Begin() {
  _ball = MakeBall();
  DrawAside(*_camera);
  AddBalls();
  Draw();  // sends mesh and shader to the device, which does not count
  _poses.clear();
  _vertexCount = 0;
}

void VertexCountBenchmarkBehaviour::AddBalls() {
  _vertexCount += Settings.VertexFillStep;
  const auto chance = [&] { return float((_chance = _chance * 1664525 + 1013904223) >> 8) / float(1 << 24); };
  const float height = std::tan(glm::radians(_camera->FieldOfView) / 2);
  while (int64_t(_poses.size()) < _vertexCount / (Columns * Rows)) {
    const float depth = glm::mix(_camera->Near, _camera->Far, chance());
    const float up = (chance() * 2 - 1) * height * depth, across = (chance() * 2 - 1) * height * depth;
    const Vec3 place = _camera->OwnObject().Position() + Vec3(across * _camera->Aspect(), up, depth);
    const Quat turn = glm::angleAxis(chance() * glm::two_pi<float>(), Vec3(0, 1, 0));
    _poses.push_back(glm::translate(Mat4(1), place) * glm::mat4_cast(turn));
  }
}

void VertexCountBenchmarkBehaviour::Draw() {
  const auto balls = std::make_shared<CommandList>();
  for (const Mat4& pose : _poses) balls->Draw(_ball, pose, Settings.Material);
  _camera->Attach(CameraMoment::AfterOpaque, balls);
  DrawAll(*_camera);
  _camera->Detach(CameraMoment::AfterOpaque, balls);
}

void VertexCountBenchmarkBehaviour::Measure() {
  AddBalls();
  double quickest = SecondsOf([&] { Draw(); });
  for (int i = 1; i < Settings.Tries; ++i) quickest = std::min(quickest, SecondsOf([&] { Draw(); }));
  _elapsed += quickest;
  const bool isEnough = Settings.Enough > 0 && _vertexCount >= Settings.Enough;
  if (isEnough || _elapsed > double(Settings.Duration)) End();
}
