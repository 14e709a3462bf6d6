#include "render/screenshot.h"

#include "render/screen.h"

namespace {
struct Wanted {
  std::string File;
  int Frames = 1;
};
std::vector<Wanted> s_wanted;
}  // namespace

void Screen::Save(std::string file) { s_wanted.push_back({std::move(file)}); }

void Screenshots::Take() {}
