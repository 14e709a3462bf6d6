#pragma once
// PosedMesh: the triangles of a mesh where they stand in the world, for rays. Both sides count.
//
// A skinned one is found by a box for each bone, around the vertices that it moves; vertices are placed only when a ray
// reaches those boxes, and once for each pose.
#include <vector>

#include "object/maths.h"
#include "physics/shape.h"
#include "scene/pose.h"

class Mesh;
class SkinnedMeshRenderer;

class PosedMesh {
 public:
  explicit PosedMesh(const Mesh& mesh);
  bool IsOf(const Mesh& mesh) const;  // and that has not changed since

  ShapeLimits Place(const Pose& pose);
  ShapeLimits Follow(const SkinnedMeshRenderer& renderer);

  // After one of the two; `followed` is none after Place.
  std::optional<ShapeMeeting> Meet(const RayPath& ray, const SkinnedMeshRenderer* followed);

 private:
  void MeasureBones(const Mesh& mesh);
  void MeasureGroups();

  int32_t _mesh;
  uint32_t _meshVersion;
  std::vector<Vec3> _vertices;                 // as in the mesh; a skinned one needs none
  std::vector<int> _corners;                   // three for each triangle
  std::vector<std::pair<int, Bounds>> _bones;  // around what each moves, in its own space

  struct Group {  // a box around a few triangles, which mostly are neighbours
    Vec3 Low, High;
  };
  std::vector<Vec3> _places;  // of the vertices, in the world
  std::vector<Group> _groups;
  ShapeLimits _limits;
  uint64_t _state = 0;        // of the bones that count, when _limits were found
  uint64_t _placedState = 0;  // of the renderer, when _places were
};
