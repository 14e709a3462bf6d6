#pragma once
// Meshes that were asked to be drawn at many poses, in one frame only.
#include <vector>

#include "render/draw_list.h"
#include "render/gl.h"
#include "render/material.h"
#include "render/mesh.h"

class InstancedDraws : public IDrawn {
 public:
  ~InstancedDraws() override;
  void Add(Handle<Mesh> mesh, Handle<Material> material, std::span<const Mat4> poses);
  void Collect(DrawList& list, const Camera& camera) override;
  void LetGo();  // at the end of the frame

 private:
  struct Batch {
    Handle<Mesh> Shape;
    Handle<Material> Look;
    int Count = 0;
    GLuint Buffer = 0;
  };
  std::vector<Batch> _batches;
};
