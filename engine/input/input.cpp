#include "input/input.h"

#include <algorithm>
#include <bitset>
#include <optional>
#include <vector>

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

  bool HasEnded() const { return Seen.Phase == TouchPhase::Ended || Seen.Phase == TouchPhase::Canceled; }
  void Cancel() {
    Seen.Phase = TouchPhase::Canceled;
    HasChanged = true;
  }
};

struct Tap {
  Vec2 Position;
  double Time = -1;
  int Count = 0;
};

struct InputState {
  std::vector<DeviceEvent> Waiting;
  std::vector<Finger> Fingers;
  std::vector<Touch> Touches;
  PointerButton Mouse, Primary;
  std::bitset<KeyCount> Down, Up, Claimed;
  std::string Typed;
  Vec2 Wheel;
  Tap LastTap;
  double Now = 0;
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

bool TakeNewFinger(const DeviceEvent& event) {
  auto& fingers = s_state->Fingers;
  if (!Input::MultiTouch && !fingers.empty()) return !fingers.front().HasEnded();  // ignored, unless it is the next
  Touch touch;
  touch.Finger = FreeFinger();
  touch.Position = event.Position;
  touch.Taps = CountTap(event.Position);
  fingers.push_back({event.Finger, touch, true});
  return true;
}

// Whether the event counts in this frame; false: its finger has had its change, it waits for the next one. So a press
// is seen where the finger landed, however fast it moves on.
bool TakeTouch(const DeviceEvent& event) {
  auto& fingers = s_state->Fingers;
  auto finger = std::find_if(fingers.begin(), fingers.end(), [&](auto& f) { return f.SystemId == event.Finger; });
  if (finger == fingers.end()) return event.Is != DeviceEvent::TouchBegan || TakeNewFinger(event);
  if (finger->HasChanged) return false;
  if (event.Is == DeviceEvent::TouchBegan) {  // its end was never told
    finger->Cancel();
    return false;
  }
  Touch& touch = finger->Seen;
  touch.Delta += event.Position - touch.Position;
  touch.Position = event.Position;
  touch.Phase = event.Is == DeviceEvent::TouchMoved   ? TouchPhase::Moved
                : event.Is == DeviceEvent::TouchEnded ? TouchPhase::Ended
                                                      : TouchPhase::Canceled;
  finger->HasChanged = finger->HasEnded();
  return true;
}

bool TakeMouse(const DeviceEvent& event) {
  PointerButton& mouse = s_state->Mouse;
  if (mouse.WentDown || mouse.WentUp) return false;
  mouse.Position = event.Position;
  if (event.Is == DeviceEvent::MouseMoved) return true;
  const bool isHeld = event.Is == DeviceEvent::MousePressed;
  if (isHeld == mouse.Held) return true;
  mouse.WentDown = mouse.Held = isHeld;
  mouse.WentUp = !isHeld;
  mouse.WasCanceled = event.Is == DeviceEvent::MouseCanceled;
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

enum class Source { Touch, Mouse, Key, Other };

Source SourceOf(const DeviceEvent& event) {
  if (event.Is <= DeviceEvent::TouchCanceled) return Source::Touch;
  if (event.Is <= DeviceEvent::MouseCanceled) return Source::Mouse;
  return event.Is == DeviceEvent::KeyPressed || event.Is == DeviceEvent::KeyReleased ? Source::Key : Source::Other;
}

bool Take(const DeviceEvent& event) {
  switch (SourceOf(event)) {
    case Source::Touch: return TakeTouch(event);
    case Source::Mouse: return TakeMouse(event);
    case Source::Key: return TakeKey(event);
    case Source::Other: break;
  }
  s_state->Wheel += event.Scroll;
  s_state->Typed += event.Typed;
  return true;
}

// Of one finger, button or key, what follows a waiting event waits too.
bool IsSameSource(const DeviceEvent& a, const DeviceEvent& b) {
  const Source source = SourceOf(a);
  if (source != SourceOf(b)) return false;
  return source == Source::Touch ? a.Finger == b.Finger : source == Source::Mouse || a.Pressed == b.Pressed;
}

void ForgetLastFrame() {
  auto& fingers = s_state->Fingers;
  std::erase_if(fingers, [](const Finger& finger) { return finger.HasEnded(); });
  for (Finger& finger : fingers) {
    finger.HasChanged = false;
    finger.Seen.Delta = {};
    finger.Seen.Phase = TouchPhase::Stationary;
    if (!Input::MultiTouch && &finger != &fingers.front()) finger.Cancel();
  }
  s_state->Mouse = {.Position = s_state->Mouse.Position, .Held = s_state->Mouse.Held};
  s_state->Down.reset();
  s_state->Claimed &= ~s_state->Up;  // a key that is held repeats its press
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
  }
  s_state->Primary = s_state->Mouse;
  if (touches.empty()) return;
  const Touch& first = touches.front();
  const bool hasEnded = s_state->Fingers.front().HasEnded();
  s_state->Primary = {first.Position, first.Phase == TouchPhase::Began, !hasEnded, hasEnded,
                      first.Phase == TouchPhase::Canceled};
}

const EnginePart s_inputPart(
    PartOrder::Input,
    [] {
      s_state.emplace();
      Input::MultiTouch = true;
    },
    [] { s_state.reset(); });

struct InputEntry {};
const EngineEntry s_inputEntry(typeid(Phases::Events), EngineOrder::InputSnapshot, typeid(InputEntry),
                               [] { Input::BeginFrame(Time::RawDelta()); });
}  // namespace

namespace Input {
bool MultiTouch = true;
std::function<bool(const DeviceEvent&)> Intercept;

std::span<const Touch> Touches() { return s_state->Touches; }
const PointerButton& Mouse() { return s_state->Mouse; }
const PointerButton& Primary() { return s_state->Primary; }
Vec2 Wheel() { return s_state->Wheel; }
bool WentDown(Key key) { return s_state->Down.test(size_t(key)) && !s_state->Claimed.test(size_t(key)); }
bool WentUp(Key key) { return s_state->Up.test(size_t(key)) && !s_state->Claimed.test(size_t(key)); }
void Claim(Key key) { s_state->Claimed.set(size_t(key)); }
std::string_view Typed() { return s_state->Typed; }

void CancelTouches() {
  auto& waiting = s_state->Waiting;  // not by way of Feed: whatever intercepts must not keep these from the game
  std::erase_if(waiting, [](const DeviceEvent& event) { return SourceOf(event) <= Source::Mouse; });
  for (const Finger& finger : s_state->Fingers)
    waiting.push_back({.Is = DeviceEvent::TouchCanceled, .Position = finger.Seen.Position, .Finger = finger.SystemId});
  if (s_state->Mouse.Held) waiting.push_back({.Is = DeviceEvent::MouseCanceled, .Position = s_state->Mouse.Position});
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
