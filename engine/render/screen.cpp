#include "render/screen.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <thread>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/guard.h"
#include "render/counters.h"
#include "render/frame/camera_render.h"
#include "render/frame/screen_image.h"
#include "render/frame/screenshot.h"
#include "render/frame/world.h"
#include "render/kept_picture.h"
#include "render/processor/cpu_copies.h"
#include "render/quality.h"

Event<> Screen::Resized;
IWindow* Screen::Window = nullptr;
bool Screen::IsDrawn = true;
bool Screen::IsCovered = false;
bool Screen::IsChangingRooms = false;

namespace {
struct State {
  Int2 Size{1280, 720};
  Handle<RenderTexture> Image;     // what the cameras drew
  Vec2 Part{1, 1};                 // the part of it that is in use
  Handle<RenderTexture> Finished;  // with overlays, at full resolution
  KeptPicture Kept;                // how the image is drawn
  PictureParts Changed;            // of it, and then of the finished one, in this frame
  float DrawnShare = 1;            // of the image, in the last frame
  PictureChanges Overlays;
  std::unique_ptr<CpuCopies> Copies = std::make_unique<CpuCopies>();
  bool IsClearedThisFrame = false;
  bool HasOverlays = false;
  bool IsFrameDrawn = false;  // this one
  std::chrono::steady_clock::time_point NextFrame, NextOfOverlays;
};
State s_state;
const EnginePart s_screenPart(
    PartOrder::Screen, [] { s_state = {}; },
    [] {
      s_state = {}, Screen::Resized.Clear(), Screen::IsDrawn = true, Screen::IsCovered = false,
      Screen::IsChangingRooms = false;
    });

void Follow(Int2 size) {
  if (size == s_state.Size || size.x < 1 || size.y < 1) return;
  s_state.Size = size;
  Screen::Resized();
}

Rect WholeOf(const RenderTexture& image) { return {0, 0, float(image.Width()), float(image.Height())}; }

bool CanEnlargeInPlace(const RenderTexture& image) { return Gl::IsOnCpu() && image.Info().Samples == 1; }

// Draws this lower left part of a picture over a whole target.
void Enlarge(const RenderTexture& from, const Rect& part, RenderTexture& to) {
  const float far = 1;
  if (CanEnlargeInPlace(from) && to.Info().Samples == 1) {
    const GLuint source = from.DeviceSource(), target = to.DeviceTarget();
    s_state.Copies->Enlarge(source, {part.Width, part.Height}, to.DeviceTexture(), {to.Width(), to.Height()});
    Gl::BindTarget(target);
    return Gl::Clear(nullptr, &far);
  }
  // Copying does it in half the time. Of a part it would also mix in what lies beside it, left from other frames.
  if (part == WholeOf(from) && from.Info().Samples == 1 && to.Info().Samples == 1) {
    const GLuint source = from.DeviceSource();
    Gl::BindTarget(to.DeviceTarget());
    Gl::Clear(nullptr, &far);
    return Gl::Stretch(source, {from.Width(), from.Height()}, {to.Width(), to.Height()});
  }
  Gl::BindTarget(to.DeviceTarget());
  Gl::SetViewport(WholeOf(to));
  Gl::Clear(nullptr, &far);
  Painter::Get().SetView({}, {});
  Painter::Get().Copy(from, part);
}
}  // namespace

Rect Scaled(const Rect& pixels, Vec2 scale) {
  Vec2 from = glm::round(Vec2(pixels.X, pixels.Y) * scale), to = glm::round(Vec2(pixels.Right(), pixels.Top()) * scale);
  return {from.x, from.y, std::max(1.0f, to.x - from.x), std::max(1.0f, to.y - from.y)};
}

Int2 Screen::Size() {
  if (IWindow* window = Screen::Window) Follow(window->DrawingSize());
  return s_state.Size;
}

void Screen::SetSize(Int2 size) {
  if (IWindow* window = Screen::Window) window->SetSize(size);
  Follow(size);
}

const Handle<RenderTexture>& Screen::Image() {
  Int2 size = Size();
  const int samples = Quality::SamplesDrawn();
  Handle<RenderTexture>& image = s_state.Image;
  if (image && image->Width() == size.x && image->Height() == size.y && image->Info().Samples == samples) return image;
  Handle<RenderTexture> old = image;
  image = RenderTexture::Make({.Width = size.x, .Height = size.y, .DepthBits = 24, .Samples = samples});
  image->SetName("Screen");
  if (old) {  // the old picture stays until something is drawn
    Enlarge(*old, Scaled(WholeOf(*old), s_state.Part), *image);
  } else {
    const Color black{0, 0, 0, 1};
    const float far = 1;
    Gl::BindTarget(image->DeviceTarget());
    Gl::Clear(&black, &far);
  }
  s_state.Part = Vec2(1);
  return image;
}

Vec2 ScreenImage::PrepareFor(const Camera& camera) {
  RenderTexture& image = *Screen::Image();
  const bool isWhole = camera.PixelRect() == WholeOf(image);
  if (camera.Clear == ClearMode::Color && (isWhole || !s_state.IsClearedThisFrame)) {
    s_state.IsClearedThisFrame = true;
    s_state.Part = camera.FollowsScale ? Quality::RenderScale() : Vec2(1);
    if (!isWhole) {  // the bars beside it
      const Color black{0, 0, 0, 1};
      Gl::BindTarget(image.DeviceTarget());
      Gl::Clear(&black, nullptr);
    }
  } else if (!camera.FollowsScale && s_state.Part != Vec2(1)) {
    const Rect part = Scaled(WholeOf(image), s_state.Part);
    s_state.Part = Vec2(1);
    if (CanEnlargeInPlace(image)) {
      Enlarge(image, part, image);
      return s_state.Part;
    }
    Handle<RenderTexture> copy = RenderTexture::Temporary({.Width = int(part.Width), .Height = int(part.Height)});
    image.CopyInto(*copy);
    Enlarge(*copy, WholeOf(*copy), image);
  }
  return s_state.Part;
}

namespace {
// What a window shows of an overlay that hides everything.
bool IsTimeForOverlays() {
  constexpr std::chrono::milliseconds pause(33);
  const auto now = std::chrono::steady_clock::now();
  if (now < s_state.NextOfOverlays) return false;
  s_state.NextOfOverlays = now + pause;
  return true;
}

// Without cameras, overlays and a window no graphics device is needed.
bool IsNeeded() {
  const RenderWorld& world = RenderWorld::Get();
  if (Screen::Window && Screen::IsCovered && !IsTimeForOverlays()) return false;
  return Screen::IsDrawn && (!world.Cameras.empty() || !world.Overlays.empty() || s_state.Image || Screen::Window);
}

void DrawCameras() {
  Painter::Get().Posed.Age();  // dolls are also pictured in frames that nobody sees
  s_state.IsFrameDrawn = IsNeeded();
  if (!s_state.IsFrameDrawn) return;
  Painter::Reset();
  s_state.IsClearedThisFrame = false;
  if (Screen::IsCovered) {
    s_state.Changed = PictureParts(Screen::Size());
    if (s_state.Part != Vec2(1)) s_state.Changed.MarkAll();  // it is enlarged as a whole
    return;
  }
  // Mirrors come first: others show them.
  std::vector<Ref<Camera>> onScreen;
  for (const Ref<Camera>& camera : Camera::AllEnabled()) {
    if (!camera) continue;
    camera->Target() ? void(Guarded(camera, [&] { camera->Render(); })) : onScreen.push_back(camera);
  }
  std::erase(onScreen, Ref<Camera>());
  s_state.Changed = s_state.Kept.Draw(onScreen);
  s_state.DrawnShare = s_state.Changed.Share();
}

void DrawOverlays() {
  if (!s_state.IsFrameDrawn) return;
  RenderTexture& image = *Screen::Image();
  DrawList list({}, {0, 0, 1});
  for (IOverlay* overlay : RenderWorld::Get().Overlays) overlay->CollectOverlay(list);
  list.Sort();
  const bool hadOverlays = s_state.HasOverlays;
  s_state.HasOverlays = !list.Transparent().empty() || !list.Opaque().empty() || s_state.Part != Vec2(1);
  PictureParts& changed = s_state.Changed;
  if (hadOverlays != s_state.HasOverlays) changed.MarkAll();
  if (!s_state.HasOverlays) return;

  Int2 size = s_state.Size;
  Handle<RenderTexture>& finished = s_state.Finished;
  if (!finished) finished = RenderTexture::Make({.Width = size.x, .Height = size.y, .DepthBits = 24});
  finished->Resize(size.x, size.y);
  ViewPoint view;
  view.Projection = glm::orthoLH_NO(0.0f, float(size.x), 0.0f, float(size.y), -10000.0f, 10000.0f);
  view.IsPerspective = false;
  std::vector<DrawItem> items;
  for (const auto* some : {&list.Opaque(), &list.Transparent()})
    for (const DrawItem* item : *some) items.push_back(*item);
  Gl::IsOnCpu() ? s_state.Overlays.Find(items, view, changed) : changed.MarkAll();
  if (changed.IsEmpty()) return;

  Painter& painter = Painter::Get();
  const std::vector<PixelBox> parts = changed.Boxes();
  const float far = 1;
  if (s_state.Part == Vec2(1)) {
    image.CopyInPlace(*finished, parts);
  } else {
    Enlarge(image, Scaled(WholeOf(image), s_state.Part), *finished);
  }
  Gl::BindTarget(finished->DeviceTarget());
  Gl::SetViewport(0, 0, size.x, size.y);
  for (const PixelBox& part : parts) Gl::Clear(nullptr, &far, part.AsRect());
  painter.SetView(view, {});
  painter.Within = parts;
  painter.WithinSize = size;
  for (const DrawItem& item : items)
    if (painter.IsWithin(item.Place)) painter.Draw(item, *item.Look);
  painter.Within = {};
  Gl::DrawEverywhere();
}

const RenderTexture& Shown() { return s_state.HasOverlays ? *s_state.Finished : *Screen::Image(); }

// A frame that came late is not made up for.
void KeepPace(int framesPerSecond) {
  if (framesPerSecond <= 0) return;
  s_state.NextFrame = std::max(s_state.NextFrame + std::chrono::nanoseconds(1'000'000'000 / framesPerSecond),
                               std::chrono::steady_clock::now());
  std::this_thread::sleep_until(s_state.NextFrame);
}

void Present() {
  constexpr int whileCovered = 4000;  // the other threads need the processor more than frames that nobody sees
  const int pace = Screen::IsCovered ? whileCovered : Quality::TargetFrameRate;
  if (!s_state.IsFrameDrawn) {
    if (Screen::Window) KeepPace(pace);
    return;
  }
  Screenshots::Take();
  Counters::EndFrame();
  IWindow* window = Screen::Window;
  if (!window) return;
  if (s_state.Changed.IsEmpty() && !window->NeedsPicture()) {  // the system still shows the last one
    constexpr int asOftenAsInputIsRead = 60;
    return KeepPace(pace > 0 ? pace : asOftenAsInputIsRead);
  }
  const GLuint shown = Shown().DeviceSource();
  CpuCopies::CanShow() ? s_state.Copies->ShowInWindow(shown, s_state.Size) : Gl::Copy(shown, 0, {0, 0}, s_state.Size);
  Gl::BindTarget(0);
  window->Present();
  KeepPace(pace);
}

struct CamerasEntry {};
struct OverlaysEntry {};
struct PresentEntry {};
const EngineEntry s_cameras(typeid(Phases::Render), EngineOrder::Cameras, typeid(CamerasEntry), &DrawCameras);
const EngineEntry s_overlays(typeid(Phases::Render), EngineOrder::Overlays, typeid(OverlaysEntry), &DrawOverlays);
const EngineEntry s_present(typeid(Phases::Render), EngineOrder::Presenting, typeid(PresentEntry), &Present);
}  // namespace

float Screen::DrawnShare() { return s_state.DrawnShare; }

Picture Screen::Read() { return Shown().Pixels(); }
