#pragma once
// What fingers, mouse and keys do, as the device (or a play script) tells it.
#include <cstdint>
#include <string>

#include "object/maths.h"

enum class Key { Back, Enter, Erase, Delete, Left, Right, Up, Down, Home, End, Tab };  // Back: Escape on a PC

struct DeviceEvent {
  enum Kind {
    TouchBegan,
    TouchMoved,
    TouchEnded,
    TouchCanceled,
    MouseMoved,
    MousePressed,
    MouseReleased,
    MouseCanceled,
    Wheel,
    KeyPressed,
    KeyReleased,
    Text
  };

  Kind Is;
  Vec2 Position{};     // touches and mouse: pixels from the bottom left
  int64_t Finger = 0;  // the system's own number; any value, reused at will
  Vec2 Scroll{};       // wheel: notches, up and right are positive
  Key Pressed{};
  std::string Typed{};  // UTF-8
};
