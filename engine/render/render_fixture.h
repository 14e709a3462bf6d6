#pragma once
// A small screen, a camera 5 m in front of the origin, and things to put before it.
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "render/camera.h"
#include "render/quality.h"
#include "render/renderer.h"
#include "render/screen.h"
#include "scene/scene_object.h"

struct RenderFixture {
  RenderFixture() {
    Screen::SetSize({64, 64});
    Quality::Samples = 1;
    Eye->IsOrthographic = true;
    Eye->OrthographicSize = 1;  // the screen shows -1 to 1
    Eye->Background = {0, 0, 0, 0};
    Eye->OwnObject().SetPosition({0, 0, -5});
  }

  static Handle<Mesh> Quad(float half = 0.5f) {
    Handle<Mesh> quad = MakeAsset<Mesh>("Quad");
    quad->SetVertices({{-half, -half, 0}, {-half, half, 0}, {half, half, 0}, {half, -half, 0}});
    quad->SetUvs(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    quad->SetIndices(0, {0, 1, 2, 0, 2, 3});
    return quad;
  }
  static Handle<Material> Paint(Color color, const char* shader = "unlit") {
    Handle<Material> paint = Material::Make(shader);
    paint->Set("_Color", color);
    return paint;
  }
  static MeshRenderer& Put(Handle<Mesh> mesh, Handle<Material> material, Vec3 position = {}) {
    SceneObject& object = SceneObject::Create("Thing");
    object.SetPosition(position);
    MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMesh(std::move(mesh));
    renderer.SetMaterials({std::move(material)});
    return renderer;
  }

  static void Frame() { FrameLoop::RunFrame(1 / 30.0f); }
  // Red, green, blue, alpha as bytes; from the lower left.
  static std::array<int, 4> Pixel(const Picture& picture, int x, int y) {
    const uint8_t* p = &picture.Pixels[(size_t(y) * size_t(picture.Width) + size_t(x)) * 4];
    return {p[0], p[1], p[2], p[3]};
  }
  static std::array<int, 4> Pixel(int x, int y) { return Pixel(Screen::Read(), x, y); }

  static int Count(const Picture& picture, std::array<int, 4> color) {
    int count = 0;
    for (int y = 0; y < picture.Height; ++y)
      for (int x = 0; x < picture.Width; ++x) count += Pixel(picture, x, y) == color;
    return count;
  }
  // A second camera that sees the same.
  Camera& Twin(float depth) const {
    Camera& twin = SceneObject::Create("Twin", Eye->OwnObject()).AddComponent<Camera>();
    twin.CopyFrom(*Eye);
    twin.Depth = depth;
    return twin;
  }

  static constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, White{1, 1, 1, 1};
  Session Run;
  Ref<Camera> Eye = SceneObject::Create("Eye").AddComponent<Camera>();
};
