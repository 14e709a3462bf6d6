#include "render/processor/cpu_copies.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "render/gl.h"

namespace {
size_t AreaOf(Int2 size) { return size_t(size.x) * size_t(size.y); }

// Four pixels at once: each lane holds two of their bytes.
constexpr int AtOnce = 4;
using Lanes [[gnu::vector_size(16)]] = uint16_t;

Lanes Load(const uint32_t* from) {
  Lanes lanes;
  std::memcpy(&lanes, from, sizeof lanes);
  return lanes;
}

// In 256ths, and rounded like the driver does it.
Lanes Mix(Lanes a, Lanes b, Lanes share) {
  const Lanes rest = 256 - share;
  const Lanes low = ((a & 255) * rest + (b & 255) * share + 128) >> 8;
  const Lanes high = ((a >> 8) * rest + (b >> 8) * share + 128) & 0xff00;
  return low | high;
}

// The two old pixels that a new one lies between, and how near it is to the second one.
struct Between {
  int First, Second;
  uint16_t Share;
};
Between PlaceOf(int pixel, int old, int size) {
  const int place = int(std::lrint((double(pixel) + 0.5) * old / size * 256 - 128));
  const int first = place >> 8;
  return {std::clamp(first, 0, old - 1), std::clamp(first + 1, 0, old - 1), uint16_t(place & 255)};
}

void Widen(const uint32_t* row, const std::vector<Between>& places, std::vector<uint32_t>& into) {
  for (size_t x = 0; x < places.size(); x += AtOnce) {
    const Between *a = &places[x], *b = a + 1, *c = a + 2, *d = a + 3;
    const uint32_t first[] = {row[a->First], row[b->First], row[c->First], row[d->First]};
    const uint32_t second[] = {row[a->Second], row[b->Second], row[c->Second], row[d->Second]};
    const Lanes share = {a->Share, a->Share, b->Share, b->Share, c->Share, c->Share, d->Share, d->Share};
    const Lanes mixed = Mix(Load(first), Load(second), share);
    std::memcpy(&into[x], &mixed, sizeof mixed);
  }
}
}  // namespace

CpuCopies::~CpuCopies() { FreeTurned(); }

bool CpuCopies::CanShow() {
  static const bool s_can = Gl::IsOnCpu() && Gl::Has("GL_EXT_texture_format_BGRA8888") &&
                            Gl::Has("GL_EXT_read_format_bgra") && Gl::Has("GL_ANGLE_pack_reverse_row_order");
  return s_can;
}

void CpuCopies::FreeTurned() {
  if (!_turned) return;
  glDeleteFramebuffers(1, &_framebuffer);
  glDeleteTextures(1, &_turned);
  Gl::Deleted(_turned, _framebuffer);
  --Gl::Held.Targets;
  Gl::Held.TargetBytes -= AreaOf(_size) * 4;
}

void CpuCopies::MakeTurned(Int2 size) {
  if (size == _size) return;
  FreeTurned();
  _size = size;
  ++Gl::Held.Targets;
  Gl::Held.TargetBytes += AreaOf(size) * 4;
  glGenTextures(1, &_turned);
  Gl::BindTextureForChange(_turned);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, size.x, size.y, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE, nullptr);
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
  glGenFramebuffers(1, &_framebuffer);
  Gl::BindTarget(_framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _turned, 0);
  Gl::CheckTarget(size, "Bgra8");
}

void CpuCopies::ShowInWindow(GLuint from, Int2 size) {
  MakeTurned(size);
  _pixels.resize(AreaOf(size));
  Gl::BindTarget(from);
  glPixelStorei(GL_PACK_REVERSE_ROW_ORDER_ANGLE, GL_TRUE);
  glReadPixels(0, 0, size.x, size.y, GL_BGRA_EXT, GL_UNSIGNED_BYTE, _pixels.data());
  glPixelStorei(GL_PACK_REVERSE_ROW_ORDER_ANGLE, GL_FALSE);
  Gl::BindTextureForChange(_turned);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, size.x, size.y, GL_BGRA_EXT, GL_UNSIGNED_BYTE, _pixels.data());
  Gl::DrawEverywhere();
  Gl::BindTarget(0);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
  glBlitFramebuffer(0, size.y, size.x, 0, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
}

void CpuCopies::Enlarge(GLuint from, Int2 part, GLuint to, Int2 size) {
  _part.resize(AreaOf(part));
  Gl::BindTarget(from);
  glReadPixels(0, 0, part.x, part.y, GL_RGBA, GL_UNSIGNED_BYTE, _part.data());

  const int padded = (size.x + AtOnce - 1) / AtOnce * AtOnce;
  std::vector<Between> columns;
  for (int x = 0; x < padded; ++x) columns.push_back(PlaceOf(std::min(x, size.x - 1), part.x, size.x));
  std::vector<uint32_t> low(size_t(padded), 0), high = low;
  int lowRow = -1, highRow = -1;
  _pixels.resize(AreaOf(size) + AtOnce);  // the last row ends beyond it
  for (int y = 0; y < size.y; ++y) {
    const Between place = PlaceOf(y, part.y, size.y);
    if (place.First == highRow) std::swap(low, high), std::swap(lowRow, highRow);
    if (place.First != lowRow) Widen(&_part[size_t(place.First) * size_t(part.x)], columns, low);
    if (place.Second != highRow) Widen(&_part[size_t(place.Second) * size_t(part.x)], columns, high);
    lowRow = place.First, highRow = place.Second;
    const Lanes share = Lanes{} + place.Share;
    uint32_t* into = &_pixels[size_t(y) * size_t(size.x)];
    for (int x = 0; x < padded; x += AtOnce) {
      const Lanes mixed = Mix(Load(&low[size_t(x)]), Load(&high[size_t(x)]), share);
      std::memcpy(into + x, &mixed, sizeof mixed);
    }
  }
  Gl::BindTextureForChange(to);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, _pixels.data());
}
