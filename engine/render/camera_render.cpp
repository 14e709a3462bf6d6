#include "render/camera_render.h"

#include <cmath>

#include "object/guard.h"
#include "render/command_run.h"
#include "render/quality.h"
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

void CameraRender::Run(Camera& camera) {
  Ref<Camera> alive(camera);
  Guarded(camera, [&] { Camera::AnyBeforeRender(alive); });
  if (!alive) return;
  ForEachBeside<ICameraListener>(camera, [](ICameraListener& listener) { listener.OnBeforeRender(); });
  if (!alive) return;
  Rect pixels = camera.PixelRect();
  if (pixels.Width >= 1 && pixels.Height >= 1) CameraRender(camera).Draw();
  if (alive) ForEachBeside<ICameraListener>(camera, [](ICameraListener& listener) { listener.OnAfterRender(); });
}

CameraRender::CameraRender(Camera& camera) : _camera(camera) {
  Vec2 full(camera.PixelRect().Width, camera.PixelRect().Height), drawn(camera.ScaledPixelSize());
  Vec2 scale = drawn / full;
  _image = camera.Target() ? camera.Target() : ScreenImage::For(camera, scale);
  _pixels = {std::round(camera.PixelRect().X * scale.x), std::round(camera.PixelRect().Y * scale.y), drawn.x, drawn.y};
  const SceneObject& object = camera.OwnObject();
  _view = {camera.View(), camera.Projection(), object.Position(), object.Rotation() * Vec3(0, 0, 1),
           camera.Projection()[3][3] == 0};
}

void CameraRender::BindImage() {
  Gl::BindTarget(_image->DeviceTarget());
  Gl::SetViewport(int(_pixels.X), int(_pixels.Y), int(_pixels.Width), int(_pixels.Height));
}

void CameraRender::ClearImage() {
  if (_camera.Clear == ClearMode::Nothing) return;
  bool isPart = _pixels.Width < float(_image->Width()) || _pixels.Height < float(_image->Height());
  if (isPart) {
    glEnable(GL_SCISSOR_TEST);
    glScissor(int(_pixels.X), int(_pixels.Y), int(_pixels.Width), int(_pixels.Height));
  }
  const float far = 1;
  Gl::Clear(_camera.Clear == ClearMode::Color ? &_camera.Background : nullptr, &far);
  if (isPart) glDisable(GL_SCISSOR_TEST);
}

void CameraRender::Replay(CameraMoment moment) {
  auto lists = _camera._lists;  // a list may change them
  for (const auto& [when, list] : lists) {
    if (when != moment || !list || list->IsEmpty()) continue;
    CommandRun run(this);
    Guarded(_camera, [&] { run.Replay(*list); });
  }
}

void CameraRender::Draw() {
  RenderWorld& world = RenderWorld::Get();
  world.Refresh();
  _light = world.LightFor(_camera, _view);
  BindImage();
  ClearImage();

  DrawList list(_view.Eye, _view.Forward);
  world.Collect(_camera, _view, _light, list);
  list.Sort();
  Painter& painter = Painter::Get();
  auto draw = [&](const std::vector<const DrawItem*>& items) {
    painter.Prepare(items);
    for (const DrawItem* item : items) painter.Draw(*item, *item->Look);
  };
  BindImage();
  painter.SetView(_view, _light);
  Replay(CameraMoment::First);
  draw(list.Opaque());
  Replay(CameraMoment::AfterOpaque);
  draw(list.Transparent());
  Replay(CameraMoment::AfterTransparent);
  ApplyEffects();
  Replay(CameraMoment::Last);
}

void CameraRender::ApplyEffects() {
  ForEachBeside<IImageEffect>(_camera, [&](IImageEffect& effect) {
    if (!effect.ChangesPicture()) return;
    Handle<RenderTexture> source =
        RenderTexture::Temporary({.Width = int(_pixels.Width), .Height = int(_pixels.Height)});
    _image->CopyInto(*source, {int(_pixels.X), int(_pixels.Y)});
    CameraRender* before = std::exchange(s_current, this);
    Guarded(_camera, [&] { effect.Apply(*source, DrawTarget(_image)); });
    s_current = before;
  });
}
