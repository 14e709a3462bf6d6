#pragma once
// What the device keeps of a texture.
#include <cstddef>

#include "render/gl.h"
#include "render/texture.h"

// How a texture is read; told to the device when it changes.
class Sampling {
 public:
  void Set(GLuint texture, Wrap wrap, Filter filter, int mips, int skippedMips);

 private:
  Wrap _wrap{};
  Filter _filter{};
  int _mips = -1, _first = -1;
};

struct TextureStore {
  GLuint Name = 0;
  Sampling Reading;
  int Skipped = 0;  // the texture's largest mips, which are not here
  ~TextureStore();

  void Make(int width, int height, int channels, int mips, bool isMask);
  bool Fits(int width, int height, int channels, int mips, bool isMask) const {
    return width == _width && height == _height && channels == _channels && mips == _levels && isMask == _isMask;
  }
  size_t Bytes() const { return size_t(_width) * _height * _channels * (_levels > 1 ? 4 : 3) / 3; }

 private:
  int _width = 0, _height = 0, _channels = 0, _levels = 0;
  bool _isMask = false;
};

bool IsTooLarge(int width, int height);  // for the device; asks it only about large ones
GLuint PlainTexture(const Vec4& color);  // one pixel, kept for ever
