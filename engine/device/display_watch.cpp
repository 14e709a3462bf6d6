#include "device/display_watch.h"

#include <X11/Xlib.h>

#include <cstdlib>

#include "device/app.h"
#include "object/log.h"

void WatchDisplay() {
  XSetIOErrorHandler([](Display*) -> int {
    Log::Error("The display is gone; the game keeps everything and ends");
    App::QuitNow();
    std::_Exit(EXIT_FAILURE);  // nobody may return from here
  });
}
