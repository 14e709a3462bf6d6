#pragma once
// A sound card for runs that are not stepped: it writes what it gets into a file, at its own pace.
#include <SDL.h>

#include <cstdlib>
#include <string>

struct CardFixture {
  // `pause`: milliseconds between two blocks; a real card has 10.7.
  explicit CardFixture(const std::string& file = "/dev/null", int pause = 10) {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIODELAY", std::to_string(pause).c_str(), 1);
    UseFile(file);
    SDL_InitSubSystem(SDL_INIT_AUDIO);
    SDL_AudioInit("disk");  // an earlier run of this process may have found another
  }
  ~CardFixture() { RemoveSpare(); }

  // Of the card that is opened next.
  static void UseFile(const std::string& file) { setenv("SDL_DISKAUDIOFILE", file.c_str(), 1); }
  static void RemoveSpare() { UseFile("/missing/card"); }
};
