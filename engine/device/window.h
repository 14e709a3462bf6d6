#pragma once
// The game's window on a desktop, with an OpenGL ES 3.0 context that is current on the main thread. Headless runs
// have none.
//
//   Window window({.Title = "Doll House", .Size = {1280, 720}});
//   App::Run();                                  // the window feeds it until it is closed
//
// It turns what the system reports into App's events and hands input to TakeInput. F11 and Alt+Enter switch to the full
// screen and back, and the preferences keep which.
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "data/picture.h"
#include "input/device_event.h"
#include "object/maths.h"
#include "render/screen.h"

struct SDL_KeyboardEvent;

struct WindowOptions {
  std::string Title;
  std::optional<Int2> Size;     // none: 1280x720, or as much of that shape as the screen has room for
  std::optional<Picture> Icon;  // in colour
  Color Background;             // until the first picture is drawn
  void (*Leave)() = nullptr;    // when the game sends itself to the back; else it quits: a desktop has no home button
};

class Window : public IWindow {
 public:
  explicit Window(const WindowOptions& options);  // throws NotSupportedError where there is no display
  virtual ~Window();
  Window(const Window&) = delete;

  static Window* Current();  // none in headless runs

  void SetTitle(const std::string& title);
  Int2 DrawingSize() const override;
  void SetSize(Int2 pixels) override;
  void SetFullScreen(bool isFull);
  bool IsFullScreen() const;
  Int2 SystemSize() const;  // of the display it stands on
  float Dpi() const;        // 160 if the system knows none

  void SetTextInput(bool on);  // off at first; a phone shows its keyboard while it is on

  void Present() override;
  bool NeedsPicture() const override;

  // Input in the order it happened. Set by whoever wants it; until then it is dropped.
  std::function<void(const DeviceEvent&)> TakeInput;
  std::function<void()> SizeChanged;

 private:
  struct System;
  void Gather(bool wait);
  bool SwitchesFullScreen(const SDL_KeyboardEvent& key);
  Vec2 FromWindow(float x, float y) const;  // from window units, counted from the top

  std::unique_ptr<System> _system;
};
