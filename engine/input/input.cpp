#include "input/input.h"

#include <algorithm>
#include <bitset>
#include <optional>
#include <vector>

#include "device/app.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"

namespace {
constexpr double LongestTapPause = 0.3;
constexpr float WidestTapStep = 40;
constexpr size_t KeyCount = size_t(Key::Tab) + 1;

struct Finger {
  int64_t SystemId;
  Touch Seen;
  bool HasChanged = false;  // went down or up in this frame
};

struct Tap {
  Vec2 Position;
  double Time = -1;
  int Count = 0;
};

struct InputState : Object {  // an object, so that it can listen
  std::vector<DeviceEvent> Waiting;
  std::vector<Finger> Fingers;
  std::vector<Touch> Touches;
  PointerButton Mouse, Primary;
  std::bitset<KeyCount> Down, Up;
  std::string Typed;
  Vec2 Wheel;
  Tap LastTap;
  double Now = 0;

  void OnPaused(bool isPaused) {
    if (isPaused) Input::CancelTouches();
  }
};
std::optional<InputState> s_state;

int FreeFinger() {
  for (int id = 0;; ++id)
    if (std::none_of(s_state->Fingers.begin(), s_state->Fingers.end(), [&](auto& f) { return f.Seen.Finger == id; }))
      return id;
}

int CountTap(Vec2 position) {
  Tap& last = s_state->LastTap;
  bool follows = last.Time >= 0 && s_state->Now - last.Time < LongestTapPause &&
                 glm::distance(last.Position, position) < WidestTapStep;
  last = {position, s_state->Now, follows ? last.Count + 1 : 1};
  return last.Count;
}

// Whether the event counts in this frame; false: its finger has had its change, it waits for the next one.
bool TakeTouch(const DeviceEvent& event) {
  auto& fingers = s_state->Fingers;
  auto finger = std::find_if(fingers.begin(), fingers.end(), [&](auto& f) { return f.SystemId == event.Finger; });
  if (event.Is == DeviceEvent::TouchBegan) {
    if (finger != fingers.end()) return false;
    Touch touch;
    touch.Finger = FreeFinger();
    touch.Position = event.Position;
    touch.Taps = CountTap(event.Position);
    fingers.push_back({event.Finger, touch, true});
    Input::HasTouch = true;
    return true;
  }
  if (finger == fingers.end()) return true;  // unknown fingers are ignored
  if (finger->HasChanged && event.Is != DeviceEvent::TouchMoved) return false;
  Touch& touch = finger->Seen;
  if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled) return true;
  if (touch.Phase != TouchPhase::Began) touch.Delta += event.Position - touch.Position;
  touch.Position = event.Position;
  if (event.Is == DeviceEvent::TouchMoved) {
    if (touch.Phase == TouchPhase::Stationary) touch.Phase = TouchPhase::Moved;
  } else {
    touch.Phase = event.Is == DeviceEvent::TouchEnded ? TouchPhase::Ended : TouchPhase::Canceled;
    finger->HasChanged = true;
  }
  return true;
}

bool TakeMouse(const DeviceEvent& event) {
  PointerButton& mouse = s_state->Mouse;
  if (event.Is == DeviceEvent::MousePressed && !mouse.Held) {
    if (mouse.WentUp) return false;
    mouse.WentDown = mouse.Held = true;
  } else if (event.Is == DeviceEvent::MouseReleased && mouse.Held) {
    if (mouse.WentDown) return false;
    mouse.WentUp = true;
    mouse.Held = false;
  }
  mouse.Position = event.Position;
  return true;
}

bool TakeKey(const DeviceEvent& event) {
  size_t key = size_t(event.Pressed);
  if (key >= KeyCount) return true;
  if (event.Is == DeviceEvent::KeyPressed) {
    s_state->Down.set(key);
    return true;
  }
  if (s_state->Down.test(key)) return false;
  s_state->Up.set(key);
  return true;
}

bool Take(const DeviceEvent& event) {
  switch (event.Is) {
    case DeviceEvent::TouchBegan:
    case DeviceEvent::TouchMoved:
    case DeviceEvent::TouchEnded:
    case DeviceEvent::TouchCanceled: return TakeTouch(event);
    case DeviceEvent::MouseMoved:
    case DeviceEvent::MousePressed:
    case DeviceEvent::MouseReleased: return TakeMouse(event);
    case DeviceEvent::KeyPressed:
    case DeviceEvent::KeyReleased: return TakeKey(event);
    case DeviceEvent::Wheel: s_state->Wheel += event.Scroll; return true;
    case DeviceEvent::Text: s_state->Typed += event.Typed; return true;
  }
  return true;
}

// Of one finger, button or key, what follows a waiting event waits too.
bool IsSameSource(const DeviceEvent& a, const DeviceEvent& b) {
  auto kind = [](const DeviceEvent& event) {
    return event.Is <= DeviceEvent::TouchCanceled ? 0 : event.Is <= DeviceEvent::MouseReleased ? 1 : 2;
  };
  if (kind(a) != kind(b)) return false;
  return kind(a) == 0 ? a.Finger == b.Finger : kind(a) == 1 || a.Pressed == b.Pressed;
}

void ForgetLastFrame() {
  auto& fingers = s_state->Fingers;
  std::erase_if(fingers, [](const Finger& finger) {
    return finger.Seen.Phase == TouchPhase::Ended || finger.Seen.Phase == TouchPhase::Canceled;
  });
  for (Finger& finger : fingers) {
    finger.HasChanged = false;
    finger.Seen.Delta = {};
    finger.Seen.Phase = TouchPhase::Stationary;
  }
  s_state->Mouse.WentDown = s_state->Mouse.WentUp = false;
  s_state->Down.reset();
  s_state->Up.reset();
  s_state->Typed.clear();
  s_state->Wheel = {};
}

void BuildTouches(float seconds) {
  auto& touches = s_state->Touches;
  touches.clear();
  for (Finger& finger : s_state->Fingers) {
    finger.Seen.Seconds = seconds;
    touches.push_back(finger.Seen);
    if (!Input::MultiTouch) break;
  }
  s_state->Primary = s_state->Mouse;
  if (touches.empty()) return;
  const Touch& first = touches.front();
  bool hasEnded = first.Phase == TouchPhase::Ended || first.Phase == TouchPhase::Canceled;
  s_state->Primary = {first.Position, first.Phase == TouchPhase::Began, !hasEnded, hasEnded};
}

const EnginePart s_part(
    50,
    [] {
      s_state.emplace();
      Input::MultiTouch = true;
      Input::HasTouch = false;
      App::Paused.Add(&*s_state, &InputState::OnPaused);
    },
    [] { s_state.reset(); });

struct InputEntry {};
const EngineEntry s_entry(typeid(Phases::Events), EngineOrder::InputSnapshot, typeid(InputEntry),
                          [] { Input::BeginFrame(Time::RawDelta()); });
}  // namespace

namespace Input {
bool MultiTouch = true, HasTouch = false;
std::function<bool(const DeviceEvent&)> Intercept;

std::span<const Touch> Touches() { return s_state->Touches; }
const PointerButton& Mouse() { return s_state->Mouse; }
const PointerButton& Primary() { return s_state->Primary; }
Vec2 Wheel() { return s_state->Wheel; }
bool WentDown(Key key) { return s_state->Down.test(size_t(key)); }
bool WentUp(Key key) { return s_state->Up.test(size_t(key)); }
std::string_view Typed() { return s_state->Typed; }

void CancelTouches() {
  for (const Finger& finger : s_state->Fingers)
    Feed({.Is = DeviceEvent::TouchCanceled, .Position = finger.Seen.Position, .Finger = finger.SystemId});
  if (s_state->Mouse.Held) Feed({.Is = DeviceEvent::MouseReleased, .Position = s_state->Mouse.Position});
}

void Feed(const DeviceEvent& event) {
  if (Intercept && Intercept(event)) return;
  if (s_state) s_state->Waiting.push_back(event);
}

void BeginFrame(float seconds) {
  s_state->Now += double(seconds);
  ForgetLastFrame();
  std::vector<DeviceEvent> postponed;
  for (DeviceEvent& event : s_state->Waiting) {
    bool mustWait = std::any_of(postponed.begin(), postponed.end(), [&](auto& e) { return IsSameSource(e, event); });
    if (mustWait || !Take(event)) postponed.push_back(std::move(event));
  }
  s_state->Waiting = std::move(postponed);
  BuildTouches(seconds);
}
}  // namespace Input
