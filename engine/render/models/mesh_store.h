#pragma once
// What the device keeps of a mesh.
#include <array>
#include <span>
#include <vector>

#include "render/draw_list.h"
#include "render/gl.h"

struct MeshStore {
  // Triangles that lie side by side.
  struct Run {
    GLsizei Count = 0;  // indices
    Bounds Box;
  };
  struct Part {
    GLenum Shape = GL_TRIANGLES;
    GLsizei Count = 0;
    size_t First = 0;       // byte of the index buffer
    int Vertices = 0;       // that it needs
    std::vector<Run> Runs;  // all of it, in a mesh as large as a room
    // Without a graphics chip: small boxes that hold all of a large thing, to tell where a shadow falls on it.
    std::vector<Bounds> Cells;
  };
  // Without a graphics chip: a vertex before bones move it.
  struct Resting {
    Vec3 Position, Normal;
    std::array<float, 4> Weights;
    std::array<uint8_t, 4> Bones;
  };
  GLuint Arrays = 0, Vertices = 0, Indices = 0;
  GLenum IndexType = GL_UNSIGNED_SHORT;
  std::vector<Part> Parts;  // those of the mesh itself, then those of each coarse form
  std::vector<Resting> Skin;
  bool HasSkin = false, HasLightmapUvs = false;
  const uint64_t Number;  // no other store ever has it

  MeshStore();
  ~MeshStore();
  const Part& PartOf(const DrawItem& item, int form) const;
  static void ReadInstances(GLuint buffer);           // the bound arrays take their poses from it; 0: no longer
  void Count(size_t vertexBytes, size_t indexBytes);  // what its buffers were just given

 private:
  size_t _bytes = 0;
};

// The same mesh with its vertices moved.
struct PosedArrays {
  struct Vertex {
    Vec3 Position, Normal;
  };
  GLuint Arrays = 0, Vertices = 0;

  explicit PosedArrays(const MeshStore& of);
  PosedArrays(const PosedArrays&) = delete;
  ~PosedArrays();
  void Set(std::span<const Vertex> vertices);

 private:
  size_t _bytes = 0;
};
