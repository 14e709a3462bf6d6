#include "render/frame/instanced_draws.h"

#include <glm/gtc/matrix_access.hpp>

#include "render/camera.h"
#include "render/command_list.h"
#include "render/frame/world.h"

InstancedDraws::~InstancedDraws() { LetGo(); }

void InstancedDraws::LetGo() {
  for (Batch& batch : _batches) glDeleteBuffers(1, &batch.Buffer);
  _batches.clear();
}

void InstancedDraws::Add(Handle<Mesh> mesh, Handle<Material> material, std::span<const Mat4> poses) {
  std::vector<Vec4> rows;
  rows.reserve(poses.size() * 3);
  for (const Mat4& pose : poses) {
    if (!IsFinite(Vec3(pose * Vec4(1)))) continue;
    for (int row = 0; row < 3; ++row) rows.push_back(glm::row(pose, row));
  }
  if (rows.empty()) return;
  Gl::Need();
  Batch& batch = _batches.emplace_back(Batch{std::move(mesh), std::move(material), int(rows.size() / 3)});
  glGenBuffers(1, &batch.Buffer);
  glBindBuffer(GL_ARRAY_BUFFER, batch.Buffer);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(rows.size() * sizeof(Vec4)), rows.data(), GL_STREAM_DRAW);
}

void InstancedDraws::Collect(DrawList& list, const Camera& camera) {
  if (!camera.Mask.Has(0)) return;
  for (Batch& batch : _batches) {
    if (!batch.Shape || !batch.Look) continue;
    DrawItem item;
    item.Shape = batch.Shape.Get();
    item.Look = batch.Look.Get();
    item.InstanceCount = batch.Count;
    item.InstanceBuffer = batch.Buffer;
    list.Add(item);
  }
}

void DrawThisFrame(Handle<Mesh> mesh, Handle<Material> material, std::span<const Mat4> poses) {
  if (mesh && material) RenderWorld::Get().Instanced().Add(mesh, material, poses);
}
