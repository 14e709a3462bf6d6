#pragma once
// What the device keeps of a mesh.
#include <vector>

#include "render/gl.h"

struct MeshStore {
  struct Part {
    GLenum Shape = GL_TRIANGLES;
    GLsizei Count = 0;
    size_t First = 0;  // byte of the index buffer
    int Vertices = 0;  // that it needs
  };
  GLuint Arrays = 0, Vertices = 0, Indices = 0;
  GLenum IndexType = GL_UNSIGNED_SHORT;
  std::vector<Part> Parts;  // those of the mesh itself, then those of each coarse form
  bool HasSkin = false, HasLightmapUvs = false;

  MeshStore();
  ~MeshStore();
  static void ReadInstances(GLuint buffer);           // the bound arrays take their poses from it; 0: no longer
  void Count(size_t vertexBytes, size_t indexBytes);  // what its buffers were just given

 private:
  size_t _bytes = 0;
};
