/*
 * Fits canvases to their view and runs the canvas step, which turns queued changes into layout and
 * then into pictures. UpdateAll takes over the whole queue, fits the enabled canvases, lays out,
 * tells the elements in two passes, paints, and tells them once more; what is queued meanwhile
 * waits for the next step. A canvas below another takes mode and camera from the outermost enabled
 * one, and its own painter is used only if it has an order of its own.
 */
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
  type.Method("SetMode", &Canvas::SetMode);
  type.Method("SetWorldCamera", &Canvas::SetWorldCamera);
  type.Method("SetPlaneDistance", &Canvas::SetPlaneDistance);
  type.Method("SetSortLayer", &Canvas::SetSortLayer);
  type.Method("SetSortOrder", &Canvas::SetSortOrder);
}

namespace {
using Elements = std::vector<Ref<ICanvasElement>>;

struct CanvasState {
  std::vector<Canvas*> Enabled;
  Elements Queued, Told;  // for the next step; in the one that runs
  std::vector<Ref<Graphic>> Fading;
  bool IsStepping = false;
};
CanvasState s_state;
const EnginePart s_canvasPart(
    PartOrder::Canvases, [] {}, [] { s_state = {}; });
}  // namespace

struct CanvasStep {
  // Time passes once a frame, however often somebody asks for the step.
  static void RunForFrame() {
    // A graphic drops out once it is gone or StepFade returns false. Fades come before the step,
    // so it can show their changes in the same frame.
    std::erase_if(s_state.Fading, [](const Ref<Graphic>& graphic) { return !graphic || !graphic->StepFade(); });
    Canvas::UpdateAll();
  }

  static void Run() {
    LayOut();
    Tell(&ICanvasElement::OnRebuilt);
    Tell(&ICanvasElement::OnLayoutCompleted);
    Layout::Run();  // what these have changed is not drawn half done
    Paint();
    Tell(&ICanvasElement::OnGraphicsCompleted);
  }

  static void LayOut() {
    // By number here and below: listeners may switch canvases on and off.
    for (size_t i = 0; i < s_state.Enabled.size(); ++i) s_state.Enabled[i]->Fit();
    Layout::Run();
  }

  static void PaintAll() {
    for (size_t i = 0; i < s_state.Enabled.size(); ++i)
      if (!s_state.Enabled[i]->IsPartOfAnother()) s_state.Enabled[i]->_painter->Update();
  }

  // Again, because canvases below others hear only now what those do to them; and as often as the glyph page was
  // emptied on the way, which moves all letters.
  static void Paint() {
    Graphic::FollowMoves();
    PaintAll();
    // Ends with the first pass that leaves the version as it was: if one pass turns 3 into 4, the
    // next starts and ends at 4 and is the last.
    for (int attempt = 0; attempt < GlyphPage::MostAttempts; ++attempt) {
      const uint32_t page = GlyphPage::Get().Version();
      PaintAll();
      if (GlyphPage::Get().Version() == page) return;
    }
  }

  // Told keeps its length while this loop runs: Queue writes to the other list, and Unqueue only
  // blanks entries, which are skipped here. So listeners may call both.
  static void Tell(void (ICanvasElement::*call)()) {
    for (const Ref<ICanvasElement>& element : s_state.Told)
      if (element) Guarded(element.As<Component>(), [&] { (*element.*call)(); });
  }
};

static const EngineEntry s_step(typeid(Phases::Canvas), EngineOrder::Layout, typeid(CanvasStep),
                                &CanvasStep::RunForFrame);

Canvas::Canvas() : _painter(std::make_unique<CanvasPainter>(*this)) {}
Canvas::~Canvas() = default;

Ref<Canvas> Canvas::Above(const SceneObject& object) { return object.GetAbove<Canvas>(); }

// Marks the canvases from the nearest to the outermost, since an outer one may draw what lies
// below an inner one. The search goes on from the parent, because Above would find the same canvas
// again.
void Canvas::TreeChanged(const SceneObject& object) {
  for (Ref<Canvas> canvas = Above(object); canvas;) {
    canvas->_painter->TreeChanged();
    Ref<SceneObject> parent = canvas->OwnObject().Parent();
    canvas = parent ? Above(*parent) : nullptr;
  }
}

// Climbs to the root, so the last enabled canvas found wins: with A above B above C and B switched
// off, the top of C is A. An order of its own does not end the climb.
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

// In the world, measures on the screen how far one unit reaches along the camera's up, so a tilted
// canvas does not count as smaller. A scale of 0.01 at 200 pixels to a world unit gives 2.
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
  // Fit divides by the factor, so zero, negative, infinite and NaN input all become 1.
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
  // Such a canvas is not fitted. If it was driven before, it is let go once, and later calls leave
  // it alone.
  if (_mode == CanvasMode::WorldSpace || &Top() != this) {
    if (!rect._isDriven) return;
    rect._isDriven = false;
    return rect.Update();
  }
  Rect pixels = PixelArea();
  Vec2 size(pixels.Width, pixels.Height);
  Pose pose;
  // On 1280 by 720 pixels with a factor of 2 the middle is (640, 360), the scale 2 and the
  // rectangle 640 by 360 units, which covers the screen again.
  if (IsOverlay()) {
    pose.Position = Vec3(size / 2.0f, 0);
    pose.Scale = Vec3(_scaleFactor);
  } else {
    // IsOverlay has ruled out a missing camera. The height is that of the view at the plane
    // distance: an orthographic size of 5 gives 10, which over 720 pixels is a scale of about
    // 0.0139.
    const SceneObject& eye = _camera->OwnObject();
    float height = _camera->IsOrthographic ? 2 * _camera->OrthographicSize
                                           : 2 * _planeDistance * std::tan(glm::radians(_camera->FieldOfView) / 2);
    pose.Rotation = eye.Rotation();
    pose.Position = eye.Position() + pose.Rotation * Vec3(0, 0, _planeDistance);
    pose.Scale = Vec3(height / std::max(size.y, 1.0f) * _scaleFactor);
  }
  SceneObject& object = OwnObject();
  // Fit runs in every step, so an unchanged pose is not written again.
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
  const Ref<ICanvasElement> queued(element);
  if (std::find(s_state.Queued.begin(), s_state.Queued.end(), queued) == s_state.Queued.end())
    s_state.Queued.push_back(queued);
}

void Canvas::Unqueue(ICanvasElement& element) {
  const Ref<ICanvasElement> queued(element);
  std::erase(s_state.Queued, queued);
  std::replace(s_state.Told.begin(), s_state.Told.end(), queued, Ref<ICanvasElement>());
}

void Canvas::Fading(Ref<Graphic> graphic) {
  if (std::find(s_state.Fading.begin(), s_state.Fading.end(), graphic) == s_state.Fading.end())
    s_state.Fading.push_back(graphic);
}

void Canvas::UpdateAll() {
  if (std::exchange(s_state.IsStepping, true)) return CanvasStep::LayOut();  // asked by an element; the rest follows
  s_state.Told = std::exchange(s_state.Queued, {});
  // Whatever happens in the step, the two lines after it must run: with the flag left on, every
  // later call would only lay out.
  Guarded({}, &CanvasStep::Run);
  s_state.Told.clear();
  s_state.IsStepping = false;
}

// A canvas that is drawn on its own goes into one of the two collections, never both: IsOverlay
// decides between this one and CollectOverlay.
void Canvas::Collect(DrawList& list, const Camera& camera) {
  if (IsPartOfAnother() || IsOverlay()) return;
  _painter->Hand(list, &camera, list.Order(_sortLayer, _sortOrder, OwnObject().Position()));
}

void Canvas::CollectOverlay(DrawList& list) {
  if (IsPartOfAnother() || !IsOverlay()) return;
  _painter->Hand(list, nullptr, list.Order(_sortLayer, _sortOrder, OwnObject().Position()));
}
