#include "render/camera_render.h"

#include <algorithm>
#include <optional>

#include "object/guard.h"
#include "render/command_run.h"
#include "render/edge_smoothing.h"
#include "render/pass_times.h"
#include "render/quality.h"
#include "render/screen.h"
#include "render/screen_image.h"
#include "scene/scene_object.h"

static CameraRender* s_current = nullptr;
CameraRender* CameraRender::Current() { return s_current; }

template <class T, class F>
static void ForEachBeside(const Camera& camera, F call) {
  for (const Ref<T>& one : camera.OwnObject().GetComponents<T>()) {
    Ref<Component> component = one.template As<Component>();
    if (component && component->IsActiveAndEnabled()) Guarded(component, [&] { call(*one); });
  }
}

namespace {
class MadeCurrent {
 public:
  explicit MadeCurrent(CameraRender* render) : _before(std::exchange(s_current, render)) {}
  MadeCurrent(const MadeCurrent&) = delete;
  ~MadeCurrent() { s_current = _before; }

 private:
  CameraRender* _before;
};
}  // namespace

void CameraRender::Run(Camera& camera) {
  const MadeCurrent none(nullptr);
  Ref<Camera> alive(camera);
  Guarded(camera, [&] { Camera::AnyBeforeRender(alive); });
  if (!alive) return;
  ForEachBeside<ICameraListener>(camera, [](ICameraListener& listener) { listener.OnBeforeRender(); });
  if (!alive) return;
  std::optional<CameraRender> render;
  if (Rect pixels = camera.PixelRect(); pixels.Width >= 1 && pixels.Height >= 1) {
    render.emplace(CameraRender(camera)).Draw();
    if (!alive) return;
  }
  const MadeCurrent current(render ? &*render : nullptr);
  ForEachBeside<ICameraListener>(camera, [](ICameraListener& listener) { listener.OnAfterRender(); });
}

CameraRender::CameraRender(Camera& camera) : _camera(camera), _image(camera.Target()) {
  if (!_image) {
    _scale = ScreenImage::PrepareFor(camera);
    _image = Screen::Image();
  } else if (camera.FollowsScale && _image->Info().FollowsScale) {
    _scale = Quality::RenderScale();
  }
  _pixels = Scaled(camera.PixelRect(), _scale);
  const SceneObject& object = camera.OwnObject();
  _view = {camera.View(), camera.Projection(), object.Position(), object.Rotation() * Vec3(0, 0, 1),
           camera.Projection()[3][3] == 0};
}

void CameraRender::BindImage() {
  Gl::BindTarget(_image->DeviceTarget());
  Gl::SetViewport(_pixels);
}

void CameraRender::Clear(const Color* color, const float* depth) {
  BindImage();
  bool isWhole = _pixels.Width >= float(_image->Width()) && _pixels.Height >= float(_image->Height());
  isWhole ? Gl::Clear(color, depth) : Gl::Clear(color, depth, _pixels);
}

void CameraRender::Replay(CameraMoment moment) {
  auto lists = _camera._lists;  // a list may change them
  for (const auto& [when, list] : lists) {
    if (when != moment || !list || list->IsEmpty()) continue;
    CommandRun run(this);
    Guarded(_camera, [&] { run.Replay(*list); });
  }
}

// On the CPU this thread works out the vertices, and the other cores begin with the pixels only when they are told to.
// A phone's chip is not told: it would write and read the whole picture each time.
static void DrawAll(std::span<const DrawItem* const> items) {
  constexpr int trianglesAtOnce = 12000;
  Painter& painter = Painter::Get();
  painter.Prepare(items);
  int told = painter.Frame.Triangles;
  for (const DrawItem* item : items) {
    painter.Draw(*item, *item->Look);
    if (painter.Frame.Triangles - told < trianglesAtOnce || !Gl::IsOnCpu()) continue;
    glFlush();
    told = painter.Frame.Triangles;
  }
}

// The many pixels of large things keep the other cores busy while this one is at the many vertices of the small ones.
static void DrawLargeFirst(std::vector<const DrawItem*> items) {
  constexpr float large = 160;
  const auto small =
      std::stable_partition(items.begin(), items.end(), [](const DrawItem* item) { return item->Across > large; });
  DrawAll({items.begin(), small});
  glFlush();
  DrawAll({small, items.end()});
}

void CameraRender::Draw() {
  Gl::Need();
  RenderWorld& world = RenderWorld::Get();
  world.Refresh();
  {
    const PassTimer timer(Pass::Shadows);
    _light = world.LightFor(_camera, _view);
  }
  const float far = 1;
  if (_camera.Clear != ClearMode::Nothing)
    Clear(_camera.Clear == ClearMode::Color ? &_camera.Background : nullptr, &far);

  Painter::Get().Frame.Pixels += int(_pixels.Width * _pixels.Height) * std::max(1, _image->Info().Samples);

  DrawList list(_view.Eye, _view.Forward);
  world.Collect(_camera, _view, _light, list);
  list.Sort();
  {
    const PassTimer timer(Pass::Things);
    BindImage();
    Painter::Get().SetView(_view, _light);
    Replay(CameraMoment::First);
    Gl::IsOnCpu() ? DrawLargeFirst(list.Opaque()) : DrawAll(list.Opaque());
    Replay(CameraMoment::AfterOpaque);
    DrawAll(list.Transparent());
  }
  if (!_camera.Target() && !list.Opaque().empty() && Quality::SmoothsEdges()) {
    const PassTimer timer(Pass::Smoothing);
    EdgeSmoothing::Run(*_image, _pixels, _view, list.Opaque());
  }
  Replay(CameraMoment::AfterTransparent);
  ApplyEffects();
  Replay(CameraMoment::Last);
}

void CameraRender::ApplyEffects() {
  const PassTimer timer(Pass::Effects);
  ForEachBeside<IImageEffect>(_camera, [&](IImageEffect& effect) {
    if (!effect.ChangesPicture()) return;
    Handle<RenderTexture> source =
        RenderTexture::Temporary({.Width = int(_pixels.Width), .Height = int(_pixels.Height)});
    _image->CopyInto(*source, {int(_pixels.X), int(_pixels.Y)});
    const MadeCurrent current(this);
    effect.Apply(*source, DrawTarget(_image));
  });
}
