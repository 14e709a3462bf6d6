#pragma once
// A screen of 400 x 300 pixels with an event system and a canvas, touched by fed fingers.
#include "canvas/canvas_raycaster.h"
#include "canvas/label.h"
#include "canvas/selectable.h"
#include "input/event_system.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "render/screen.h"

struct CanvasFixture {
  explicit CanvasFixture(bool isDrawn = false) {
    Screen::IsDrawn = isDrawn;
    Screen::SetSize({400, 300});
    SceneObject& system = SceneObject::Create("Events");
    system.AddComponent<PointerModule>();
    system.AddComponent<EventSystem>();
    Top = MakeCanvas("Canvas");
  }
  ~CanvasFixture() { Screen::IsDrawn = true; }

  static Ref<Canvas> MakeCanvas(std::string name) {
    SceneObject& object = SceneObject::Create(std::move(name));
    Canvas& canvas = object.AddComponent<Canvas>();
    object.AddComponent<CanvasRaycaster>();
    return canvas;
  }

  // A rectangle whose lower left corner stands there in the one above.
  template <class T = CanvasRect>
  static T& Add(std::string name, SceneObject& parent, Rect place) {
    SceneObject& object = SceneObject::Create(std::move(name), parent);
    CanvasRect& rect = CanvasRect::Of(object);
    rect.SetAnchorMin({0, 0});
    rect.SetAnchorMax({0, 0});
    rect.SetPivot({0, 0});
    rect.SetSizeDelta({place.Width, place.Height});
    rect.SetAnchoredPosition({place.X, place.Y});
    if constexpr (std::is_same_v<T, CanvasRect>) {
      return rect;
    } else {
      return object.AddComponent<T>();
    }
  }
  SceneObject& Root() const { return Top->OwnObject(); }

  static void Frame(float seconds = 1 / 60.0f) { FrameLoop::RunFrame(seconds); }
  static void Touch(DeviceEvent::Kind kind, Vec2 at, int64_t finger = 1) {
    Input::Feed({.Is = kind, .Position = at, .Finger = finger});
    Frame();
  }
  static void Tap(Vec2 at) {
    Touch(DeviceEvent::TouchBegan, at);
    Touch(DeviceEvent::TouchEnded, at);
  }
  // In steps of a frame each.
  static void Drag(Vec2 from, Vec2 to, int steps = 5) {
    Touch(DeviceEvent::TouchBegan, from);
    for (int i = 1; i <= steps; ++i) Touch(DeviceEvent::TouchMoved, glm::mix(from, to, float(i) / float(steps)));
    Touch(DeviceEvent::TouchEnded, to);
  }
  static std::array<int, 4> Pixel(int x, int y) {
    Picture picture = Screen::Read();
    const uint8_t* p = &picture.Pixels[(size_t(y) * size_t(picture.Width) + size_t(x)) * 4];
    return {p[0], p[1], p[2], p[3]};
  }

  Session Run;
  Ref<Canvas> Top;
};
