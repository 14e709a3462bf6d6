#pragma once
// What the device keeps of a mesh.
#include <vector>

#include "render/gl.h"

struct MeshStore {
  struct Part {
    GLenum Shape = GL_TRIANGLES;
    GLsizei Count = 0;
    size_t First = 0;  // byte of the index buffer
  };
  GLuint Arrays = 0, Vertices = 0, Indices = 0;
  GLenum IndexType = GL_UNSIGNED_SHORT;
  std::vector<Part> Parts;
  bool HasSkin = false, HasLightmapUvs = false;
  GLuint Instances = 0;  // the buffer that its arrays read poses from

  MeshStore();
  ~MeshStore();
  void ReadInstances(GLuint buffer);
  void Count(size_t bytes);  // what its buffers hold now

 private:
  size_t _bytes = 0;
};
