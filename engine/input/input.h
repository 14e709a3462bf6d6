#pragma once
// What fingers, mouse and keys did, as one snapshot that stands still for a frame.
//
//   for (const Touch& touch : Input::Touches()) ...
//   if (Input::WentDown(Key::Back)) ...
//
// Each finger and key changes its state once a frame at most: a tap between two frames is Began in one and Ended in the
// next. Positions are pixels from the bottom left.
#include <cstdint>
#include <functional>
#include <span>
#include <string_view>

#include "input/device_event.h"
#include "object/maths.h"

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  int Finger = 0;  // small; free again once it has lifted
  Vec2 Position, Delta;
  float Seconds = 0;  // that the delta took
  int Taps = 1;       // how many taps in short order, this one included
  TouchPhase Phase = TouchPhase::Began;
  bool Indirect = false;  // not on the screen itself
};

struct PointerButton {
  Vec2 Position;
  bool WentDown = false, Held = false, WentUp = false;
  bool WasCanceled = false;  // it went up because the system took it away
};

namespace Input {
// In the order they went down; one that has ended is listed once more. The mouse is never among them.
std::span<const Touch> Touches();
const PointerButton& Mouse();
const PointerButton& Primary();  // the first finger, else the mouse
Vec2 Wheel();                    // notches turned in this frame

bool WentDown(Key key);
bool WentUp(Key key);
void Claim(Key key);       // whoever has answered its press keeps it: nobody else sees that, nor how it goes up
std::string_view Typed();  // UTF-8

void CancelTouches();    // and the mouse, in the next frame; done whenever the app is paused
extern bool MultiTouch;  // true; else only the first finger counts, and others that are down are canceled

void Feed(const DeviceEvent& event);  // from the window or a play script, any number a frame
// Asked first, for what lies over the game; true: the event is not for the game.
extern std::function<bool(const DeviceEvent&)> Intercept;
void BeginFrame(float seconds);  // called by the loop
}  // namespace Input
