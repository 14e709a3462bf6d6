#pragma once
// OutlineBlur: the soft blur that rims are made with, as wide in a small picture as in a large one.
#include "object/described.h"
#include "render/command_list.h"

struct OutlineBlur {
  int Iterations = 4;
  float Offset =
      1.6f;           // how far the first pass reaches, in pixels of a picture of 800 x 480; each goes a pixel further
  int Downscale = 2;  // it works in a picture that many times smaller

  // How far colours spread by it, in pixels of the whole picture; `size` is that of the smaller one.
  int Reach(Int2 size) const;

  // Records the passes from one texture into the other and back, both of that size; the result is in the one returned.
  DrawTarget Record(CommandList& commands, DrawTarget picture, DrawTarget other, Int2 size) const;
};
