#pragma once
// The end of the display, as when its user logs out: the game keeps everything and ends with it.
struct SDL_Window;

namespace DisplayWatch {
void Begin(SDL_Window* window);
void Look();  // before drawing on it: without a display the software renderer hangs for half a minute
}  // namespace DisplayWatch
