#include "device/display_watch.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <poll.h>

#include <cstdlib>

#include "device/app.h"
#include "object/log.h"

namespace {
Display* s_display = nullptr;  // none where the desktop has another kind, of which the window library tells

// The display's library lets nobody return from here.
int EndWithIt(Display*) {
  Log::Error("The display is gone; the game keeps everything and ends");
  App::QuitNow();
  std::_Exit(EXIT_FAILURE);
}
}  // namespace

void DisplayWatch::Begin(SDL_Window* window) {
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  s_display = SDL_GetWindowWMInfo(window, &info) && info.subsystem == SDL_SYSWM_X11 ? info.info.x11.display : nullptr;
  if (s_display) XSetIOErrorHandler(&EndWithIt);
}

void DisplayWatch::Look() {
  if (!s_display) return;
  pollfd connection{ConnectionNumber(s_display), POLLIN, 0};
  if (poll(&connection, 1, 0) > 0 && connection.revents & POLLHUP) XPending(s_display);
}
