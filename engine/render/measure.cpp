#include "render/measure.h"

#include "render/mesh.h"
#include "render/renderer.h"
#include "scene/scene_object.h"

namespace {
void Include(const SceneObject& object, const Mat4& toTop, std::optional<Bounds>& all) {
  for (const Ref<MeshRenderer>& renderer : object.GetComponents<MeshRenderer>()) {
    if (!renderer->GetMesh()) continue;
    for (const Vec3& vertex : renderer->GetMesh()->Vertices()) {
      const Vec3 point = toTop * Vec4(vertex, 1);
      if (!all) all = Bounds{point, {}};
      all->Include(point);
    }
  }
  for (int i = 0; i < object.ChildCount(); ++i)
    if (const SceneObject& child = object.Child(i); child.IsActiveItself())
      Include(child, toTop * child.LocalPose().ToMatrix(), all);
}
}  // namespace

std::optional<Bounds> MeasureMeshes(const SceneObject& object) {
  std::optional<Bounds> all;
  Include(object, Mat4(1), all);
  return all;
}
