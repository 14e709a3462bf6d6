#include "canvas/canvas.h"

#include <algorithm>
#include <cmath>

#include "canvas/canvas_painter.h"
#include "canvas/layout.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"
#include "scene/moved_list.h"
#include "text/glyph_page.h"

TYPE(CanvasMode, "Vantor.Engine.CanvasMode") {
  type.Member("ScreenSpaceOverlay", CanvasMode::ScreenSpaceOverlay);
  type.Member("ScreenSpaceCamera", CanvasMode::ScreenSpaceCamera);
  type.Member("WorldSpace", CanvasMode::WorldSpace);
}
TYPE(Canvas, "Vantor.Engine.Canvas") {
  type.Base<Component>();
  type.Field("Mode", &Canvas::Mode, &Canvas::SetMode);
  type.Field("WorldCamera", &Canvas::WorldCamera, &Canvas::SetWorldCamera);
  type.Field("PlaneDistance", &Canvas::PlaneDistance, &Canvas::SetPlaneDistance);
  type.Field("ScaleFactor", &Canvas::ScaleFactor, &Canvas::SetScaleFactor);
  type.Field("SortLayer", &Canvas::SortLayer, &Canvas::SetSortLayer);
  type.Field("SortOrder", &Canvas::SortOrder, &Canvas::SetSortOrder);
  type.Field("HasOwnOrder", &Canvas::HasOwnOrder, &Canvas::SetOwnOrder);
}

namespace {
struct CanvasState {
  std::vector<Canvas*> Enabled;
  std::vector<std::pair<ICanvasElement*, Ref<ICanvasElement>>> Queue;
  std::vector<Ref<Graphic>> Fading;
};
CanvasState s_state;
const EnginePart s_part(
    90, [] {}, [] { s_state = {}; });

struct CanvasEntry {};
const EngineEntry s_step(typeid(Phases::Canvas), EngineOrder::Layout, typeid(CanvasEntry), &Canvas::UpdateAll);
}  // namespace

Canvas::Canvas() : _painter(std::make_unique<CanvasPainter>(*this)) {}
Canvas::~Canvas() = default;

Ref<Canvas> Canvas::Above(const SceneObject& object) { return object.GetAbove<Canvas>(); }

void Canvas::TreeChanged(const SceneObject& object) {
  for (Ref<Canvas> canvas = Above(object); canvas;) {
    canvas->_painter->TreeChanged();
    Ref<SceneObject> parent = canvas->OwnObject().Parent();
    canvas = parent ? Above(*parent) : nullptr;
  }
}

Canvas& Canvas::Top() const {
  const Canvas* top = this;
  for (Ref<SceneObject> parent = OwnObject().Parent(); parent; parent = parent->Parent())
    if (Ref<Canvas> outer = parent->GetComponent<Canvas>(); outer && outer->IsEnabled()) top = outer.Get();
  return const_cast<Canvas&>(*top);
}

bool Canvas::IsPartOfAnother() const { return !_hasOwnOrder && &Top() != this; }

bool Canvas::IsOverlay() const {
  const Canvas& top = Top();
  return top._mode == CanvasMode::ScreenSpaceOverlay || (top._mode == CanvasMode::ScreenSpaceCamera && !top._camera);
}

Ref<Camera> Canvas::EventCamera() const {
  const Canvas& top = Top();
  if (IsOverlay()) return {};
  return top._camera ? top._camera : Camera::Main();
}

Rect Canvas::PixelArea() const {
  Ref<Camera> camera = EventCamera();
  return camera ? camera->PixelRect() : Rect{0, 0, float(Screen::Size().x), float(Screen::Size().y)};
}

float Canvas::PixelsPerUnit() const {
  const Canvas& top = Top();
  Ref<Camera> camera = EventCamera();
  if (top._mode != CanvasMode::WorldSpace || !camera) return top._scaleFactor;
  Vec3 middle = top.OwnObject().Position(), up = camera->OwnObject().Rotation() * Vec3(0, top.OwnObject().Scale().y, 0);
  return std::max(1e-3f, glm::distance(Vec2(camera->WorldToScreen(middle)), Vec2(camera->WorldToScreen(middle + up))));
}

void Canvas::SetMode(CanvasMode mode) {
  if (_mode == mode) return;
  _mode = mode;
  Fit();
}
void Canvas::SetWorldCamera(Ref<Camera> camera) {
  _camera = camera;
  Fit();
}
void Canvas::SetPlaneDistance(float distance) {
  _planeDistance = distance;
  Fit();
}
void Canvas::SetScaleFactor(float factor) {
  _scaleFactor = std::isfinite(factor) && factor > 0 ? factor : 1;
  Fit();
}
void Canvas::SetOwnOrder(bool has) {
  _hasOwnOrder = has;
  if (IsActiveAndEnabled()) TreeChanged(OwnObject());
}

void Canvas::Fit() {
  if (!IsActiveAndEnabled()) return;  // when it is switched on
  CanvasRect& rect = CanvasRect::Of(OwnObject());
  if (_mode == CanvasMode::WorldSpace || &Top() != this) {
    if (!rect._isDriven) return;
    rect._isDriven = false;
    return rect.Update();
  }
  Rect pixels = PixelArea();
  Vec2 size(pixels.Width, pixels.Height);
  Pose pose;
  if (IsOverlay()) {
    pose.Position = Vec3(size / 2.0f, 0);
    pose.Scale = Vec3(_scaleFactor);
  } else {
    const SceneObject& eye = _camera->OwnObject();
    float height = _camera->IsOrthographic ? 2 * _camera->OrthographicSize
                                           : 2 * _planeDistance * std::tan(glm::radians(_camera->FieldOfView) / 2);
    pose.Rotation = eye.Rotation();
    pose.Position = eye.Position() + pose.Rotation * Vec3(0, 0, _planeDistance);
    pose.Scale = Vec3(height / std::max(size.y, 1.0f) * _scaleFactor);
  }
  SceneObject& object = OwnObject();
  if (!(object.WorldPose() == pose)) object.SetWorldPose(pose);
  rect.Drive(size / _scaleFactor);
}

void Canvas::OnWake() { CanvasRect::Of(OwnObject()); }

void Canvas::OnEnabled() {
  CanvasRect::Of(OwnObject())._canvas = this;
  s_state.Enabled.push_back(this);
  Drawing::Add(static_cast<IDrawn&>(*this));
  Drawing::Add(static_cast<IOverlay&>(*this));
  Fit();
  TreeChanged(OwnObject());
}

void Canvas::OnDisabled() {
  if (Ref<CanvasRect> rect = GetComponent<CanvasRect>()) rect->_canvas = nullptr;
  std::erase(s_state.Enabled, this);
  Drawing::Remove(static_cast<IDrawn&>(*this));
  Drawing::Remove(static_cast<IOverlay&>(*this));
  _painter->Clear();
  TreeChanged(OwnObject());
}

void Canvas::Refresh() { _painter->WalkIfNeeded(); }

void Canvas::Queue(ICanvasElement& element) {
  for (const auto& [known, ref] : s_state.Queue)
    if (known == &element && ref) return;
  s_state.Queue.emplace_back(&element, Ref<ICanvasElement>(element));
}

void Canvas::Unqueue(ICanvasElement& element) {
  std::erase_if(s_state.Queue, [&](const auto& queued) { return queued.first == &element; });
}

void Canvas::Fading(Ref<Graphic> graphic) {
  if (std::find(s_state.Fading.begin(), s_state.Fading.end(), graphic) == s_state.Fading.end())
    s_state.Fading.push_back(graphic);
}

void Canvas::UpdateAll() {
  auto tell = [](const auto& queue, void (ICanvasElement::*call)()) {
    for (const auto& [element, ref] : queue)
      if (ref) Guarded(ref.template As<Component>(), [&] { (*ref.*call)(); });
  };
  auto forEachCanvas = [](auto call) {
    for (size_t i = 0; i < s_state.Enabled.size(); ++i) call(*s_state.Enabled[i]);  // which may switch some off
  };
  forEachCanvas([](Canvas& canvas) { canvas.Fit(); });
  std::erase_if(s_state.Fading, [](const Ref<Graphic>& graphic) { return !graphic || !graphic->StepFade(); });
  auto queue = std::exchange(s_state.Queue, {});
  Layout::Run();
  tell(queue, &ICanvasElement::OnRebuilt);
  tell(queue, &ICanvasElement::OnLayoutCompleted);
  Graphic::FollowMoves();
  auto draw = [](Canvas& canvas) {
    if (!canvas._painter->IsAtRest() && !canvas.IsPartOfAnother()) canvas._painter->Update();
  };
  uint32_t page = GlyphPage::Get().Version();
  // Those below others hear in the first round what these do to them.
  for (int round = 0; round < 2; ++round) forEachCanvas(draw);
  if (GlyphPage::Get().Version() != page) {  // it was emptied: all letters have moved
    forEachCanvas([](Canvas& canvas) { canvas._painter->TextsChanged(); });
    forEachCanvas(draw);
  }
  tell(queue, &ICanvasElement::OnGraphicsCompleted);
}

void Canvas::Collect(DrawList& list, const Camera& camera) {
  if (IsPartOfAnother() || IsOverlay()) return;
  _painter->Hand(list, &camera, list.Order(_sortLayer, _sortOrder, OwnObject().Position()));
}

void Canvas::CollectOverlay(DrawList& list) {
  if (IsPartOfAnother() || !IsOverlay()) return;
  _painter->Hand(list, nullptr, list.Order(_sortLayer, _sortOrder, OwnObject().Position()));
}
