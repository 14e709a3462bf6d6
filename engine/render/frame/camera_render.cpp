#include "render/frame/camera_render.h"

#include <algorithm>
#include <map>
#include <optional>
#include <thread>
#include <tuple>

#include "object/guard.h"
#include "render/frame/command_run.h"
#include "render/frame/screen_image.h"
#include "render/pass_times.h"
#include "render/processor/edge_smoothing.h"
#include "render/processor/fingerprint.h"
#include "render/quality.h"
#include "render/screen.h"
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

void CameraRender::Announce(Camera& camera) {
  const MadeCurrent none(nullptr);
  const Ref<Camera> alive(camera);
  Guarded(camera, [&] { Camera::AnyBeforeRender(alive); });
  if (alive) ForEachBeside<ICameraListener>(camera, [](ICameraListener& listener) { listener.OnBeforeRender(); });
}

void CameraRender::Run(Camera& camera) {
  const MadeCurrent none(nullptr);
  const Ref<Camera> alive(camera);
  Announce(camera);
  if (!alive) return;
  std::optional<CameraRender> render;
  if (Rect pixels = camera.PixelRect(); pixels.Width >= 1 && pixels.Height >= 1) {
    render.emplace(camera);
    render->Plan();
    render->Draw();
    if (!alive) return;
  }
  const MadeCurrent current(render ? &*render : nullptr);
  ForEachBeside<ICameraListener>(camera, [](ICameraListener& listener) { listener.OnAfterRender(); });
}

CameraRender::CameraRender(Camera& camera) : _camera(camera) {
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
  for (const PixelBox& part : Painter::Get().Within) Gl::Clear(color, depth, part.AsRect());
  if (!Painter::Get().Within.empty()) return;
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
static void DrawAll(std::span<const DrawItem> items) {
  constexpr int trianglesAtOnce = 24000;  // waking them takes time, too
  Painter& painter = Painter::Get();
  std::vector<const DrawItem*> drawn;
  for (const DrawItem& item : items)
    if (painter.IsWithin(item.Place)) drawn.push_back(&item);
  painter.Prepare(drawn);
  int told = painter.Frame.Triangles;
  for (const DrawItem* item : drawn) {
    painter.Draw(*item, *item->Look);
    if (painter.Frame.Triangles - told < trianglesAtOnce || !Gl::IsOnCpu()) continue;
    glFlush();
    told = painter.Frame.Triangles;
  }
}

// Many equal things follow each other, after all others: the driver takes the next one in half the time if only its
// place differs.
static void PutEqualOnesTogether(std::span<const DrawItem*> items) {
  constexpr int many = 12;
  struct Kind {
    int First, Count = 0;
  };
  std::map<std::tuple<const Mesh*, const Material*, int, int, bool>, Kind> kinds;
  std::vector<const Kind*> kindOf;
  kindOf.reserve(items.size());
  for (const DrawItem* item : items) {
    Kind& kind =
        kinds.try_emplace({item->Shape, item->Look, item->SubMesh, item->Form, item->IsSmall}, Kind{int(kindOf.size())})
            .first->second;
    ++kind.Count;
    kindOf.push_back(&kind);
  }
  if (std::ranges::none_of(kinds, [](const auto& one) { return one.second.Count >= many; })) return;
  std::vector<std::pair<int, const DrawItem*>> order;
  order.reserve(items.size());
  for (size_t i = 0; i < items.size(); ++i)
    order.emplace_back(kindOf[i]->Count >= many ? kindOf[i]->First + 1 : 0, items[i]);
  std::stable_sort(order.begin(), order.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  std::transform(order.begin(), order.end(), items.begin(), [](const auto& one) { return one.second; });
}

void CameraRender::Plan() {
  Gl::Need();
  RenderWorld& world = RenderWorld::Get();
  world.Refresh();
  {
    const PassTimer timer(Pass::Shadows);
    _light = world.LightFor(_camera, _view);
  }
  DrawList list(_view.Eye, _view.Forward);
  world.Collect(_camera, _view, _light, list);
  list.Sort();
  std::vector<const DrawItem*> solid = list.Opaque();
  _solid = solid.size();
  // The many pixels of large things keep the other cores busy while this one is at the many vertices of the small ones.
  // Where there are hardly any others, it is better not to draw what the small ones hide.
  constexpr float large = 160;
  static const bool hasOtherCores = std::thread::hardware_concurrency() > 2;
  const auto small = !Gl::IsOnCpu() || !hasOtherCores
                         ? solid.begin()
                         : std::stable_partition(solid.begin(), solid.end(),
                                                 [](const DrawItem* item) { return item->Across > large; });
  _large = size_t(small - solid.begin());
  if (Gl::IsOnCpu()) PutEqualOnesTogether({small, solid.end()});
  _items.clear();
  _items.reserve(_solid + list.Transparent().size());
  for (const auto* items : {&std::as_const(solid), &list.Transparent()})
    for (const DrawItem* item : *items) _items.push_back(*item);
}

void CameraRender::Draw() {
  _image = _camera.Target();
  if (!_image) {
    _scale = ScreenImage::PrepareFor(_camera);
    _image = Screen::Image();
  } else if (_camera.FollowsScale && _image->Info().FollowsScale) {
    _scale = Quality::RenderScale();
  }
  DrawPlanned();
}

void CameraRender::DrawInto(const Handle<RenderTexture>& image, std::span<const PixelBox> parts) {
  Painter& painter = Painter::Get();
  _image = image;
  painter.Within = parts;
  painter.WithinSize = {image->Width(), image->Height()};
  Guarded(_camera, [&] { DrawPlanned(); });
  painter.Within = {};
  Gl::DrawEverywhere();
}

void CameraRender::DrawPlanned() {
  _pixels = Scaled(_camera.PixelRect(), _scale);
  const float far = 1;
  if (_camera.Clear != ClearMode::Nothing)
    Clear(_camera.Clear == ClearMode::Color ? &_camera.Background : nullptr, &far);
  Painter& painter = Painter::Get();
  int64_t pixels = painter.Within.empty() ? int64_t(_pixels.Width * _pixels.Height) : 0;
  for (const PixelBox& part : painter.Within) pixels += part.Pixels();
  painter.Frame.Pixels += int(pixels) * std::max(1, _image->Info().Samples);
  {
    const PassTimer timer(Pass::Things);
    BindImage();
    painter.SetView(_view, _light);
    Replay(CameraMoment::First);
    DrawAll(Solid().first(_large));
    if (_large > 0) glFlush();
    DrawAll(Solid().subspan(_large));
    Replay(CameraMoment::AfterOpaque);
    DrawAll(Transparent());
  }
  if (!_camera.Target() && _solid > 0 && Quality::SmoothsEdges()) {
    const PassTimer timer(Pass::Smoothing);
    EdgeSmoothing::Run(*_image, _pixels, _view, Solid());
  }
  Replay(CameraMoment::AfterTransparent);
  ApplyEffects();
  Replay(CameraMoment::Last);
}

bool CameraRender::IsPredictable(const Camera& camera) {
  bool isPlain = true;
  ForEachBeside<ICameraListener>(camera, [&](ICameraListener&) { isPlain = false; });
  ForEachBeside<IImageEffect>(camera, [&](IImageEffect& effect) { isPlain &= !effect.ChangesPicture(); });
  for (const auto& [when, list] : camera._lists) isPlain &= !list || list->IsEmpty() || list->Reach;
  return isPlain && camera.PixelRect() == Rect{0, 0, float(Screen::Size().x), float(Screen::Size().y)};
}

int CameraRender::Reach() const {
  int reach = _solid > 0 && Quality::SmoothsEdges() ? EdgeSmoothing::Reach : 0;
  for (const auto& [when, list] : _camera._lists)
    if (list && !list->IsEmpty()) reach += list->Reach.value_or(0);
  return reach;
}

void CameraRender::DescribeLists(Fingerprint& into) const {
  for (const auto& [when, list] : _camera._lists) {
    into << when;
    if (list) list->Describe(into);
  }
}

std::vector<DrawItem> CameraRender::DrawnByHand() const {
  std::vector<DrawItem> all;
  for (const auto& [when, list] : _camera._lists)
    for (const Ref<Renderer>& renderer : list ? list->Drawn() : std::vector<Ref<Renderer>>())
      if (renderer) RenderWorld::Get().PartsOf(*renderer, all);
  std::erase_if(all, [](const DrawItem& item) { return !item.Look; });
  return all;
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
