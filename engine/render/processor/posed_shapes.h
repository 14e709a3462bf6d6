#pragma once
// Shapes that bones move, worked out once a frame for the shadow, the picture and its outlines. Only without a graphics
// chip: there the vertex stage takes ten times as long for it.
#include <map>
#include <optional>
#include <vector>

#include "render/models/mesh_store.h"

class PosedShapes {
 public:
  // The vertex arrays that stand for the item's own, in the world; 0: its bones are left to the vertex stage.
  GLuint ArraysFor(const DrawItem& item);
  // Around its vertices in the world: feet may hang out of a renderer's own bounds. None where that is 0.
  std::optional<Bounds> BoxOf(const DrawItem& item);
  void Age();  // once a frame: forgets those that were not drawn for a while
  void Clear() { _all.clear(); }

  bool IsOn = true;

 private:
  struct Posed {
    explicit Posed(const MeshStore& of) : Arrays(of) {}
    PosedArrays Arrays;
    std::vector<Mat4> Bones;
    Bounds Box;
    int Unused = 0;  // frames
  };
  Posed* Find(const DrawItem& item);

  std::map<std::pair<const void*, uint64_t>, Posed> _all;  // by bones and mesh
  std::vector<PosedArrays::Vertex> _vertices;
};
