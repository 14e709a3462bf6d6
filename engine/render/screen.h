#pragma once
// The screen: what the cameras and canvases have drawn, and the window it goes to.
//
// Without a window everything is drawn just the same, into memory.
#include <string>

#include "object/event.h"
#include "object/maths.h"

struct Picture;

// A window with an OpenGL ES 3.0 context, which is current from before the first drawing until the end of the program.
struct IScreenWindow {
  virtual ~IScreenWindow() = default;
  virtual Int2 PixelSize() = 0;
  virtual void Present() = 0;  // shows what was drawn into framebuffer 0
};

namespace Screen {
// Call it before anything is drawn: without a window the engine makes a context of its own.
void UseWindow(IScreenWindow& window);
bool HasWindow();

Int2 Size();
void SetSize(Int2 size);  // without a window; 1280 x 720 until then
extern Event<> Resized;

Picture Read();  // the last finished frame, with overlays
// Saves the finished frame as a PNG in the persistent folder, a few frames later.
void Save(std::string file);
}  // namespace Screen
