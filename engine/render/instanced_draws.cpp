#include "render/instanced_draws.h"

#include <glm/gtc/matrix_access.hpp>

#include "loop/time.h"
#include "render/camera.h"
#include "render/command_list.h"
#include "render/world.h"

InstancedDraws::~InstancedDraws() {
  for (Batch& batch : _batches) glDeleteBuffers(1, &batch.Buffer);
}

void InstancedDraws::Add(Handle<Mesh> mesh, Handle<Material> material, std::span<const Mat4> poses) {
  Gl::Need();
  auto batch = std::find_if(_batches.begin(), _batches.end(), [](Batch& b) { return b.Frame < Time::Frame(); });
  if (batch == _batches.end()) {
    batch = _batches.emplace(_batches.end());
    glGenBuffers(1, &batch->Buffer);
  }
  batch->Shape = std::move(mesh);
  batch->Look = std::move(material);
  batch->Frame = Time::Frame();
  batch->Count = int(poses.size());
  std::vector<Vec4> rows;
  rows.reserve(poses.size() * 3);
  for (const Mat4& pose : poses)
    for (int row = 0; row < 3; ++row) rows.push_back(glm::row(pose, row));
  glBindBuffer(GL_ARRAY_BUFFER, batch->Buffer);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(rows.size() * sizeof(Vec4)), rows.data(), GL_STREAM_DRAW);
}

void InstancedDraws::Collect(DrawList& list, const Camera& camera) {
  if (!camera.Mask.Has(0)) return;
  for (Batch& batch : _batches) {
    if (batch.Frame != Time::Frame() || !batch.Shape || !batch.Look) continue;
    DrawItem item;
    item.Shape = batch.Shape.Get();
    item.Look = batch.Look.Get();
    item.InstanceCount = batch.Count;
    item.InstanceBuffer = batch.Buffer;
    list.Add(item);
  }
}

void DrawThisFrame(Handle<Mesh> mesh, Handle<Material> material, std::span<const Mat4> poses) {
  if (mesh && material && !poses.empty()) RenderWorld::Get().Instanced().Add(mesh, material, poses);
}
