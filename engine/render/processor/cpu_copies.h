#pragma once
// Copies of whole pictures where the processor draws. Its driver works out each of their pixels with a shader, unless
// both pictures are laid out alike; here they cost a fifth of that, and come out the same, bit for bit.
#include <epoxy/gl.h>

#include <vector>

#include "object/maths.h"

class CpuCopies {
 public:
  CpuCopies() = default;
  CpuCopies(const CpuCopies&) = delete;
  ~CpuCopies();

  static bool CanShow();
  void ShowInWindow(GLuint from, Int2 size);  // of a framebuffer
  // Softly, from the lower left part of a framebuffer over a whole texture: the same one, too.
  void Enlarge(GLuint from, Int2 part, GLuint to, Int2 size);

 private:
  void MakeTurned(Int2 size);
  void FreeTurned();

  std::vector<uint32_t> _pixels, _part;
  Int2 _size{0, 0};  // of the picture that is laid out like the window's own: blue first, from the top
  GLuint _turned = 0, _framebuffer = 0;
};
