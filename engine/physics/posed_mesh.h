#pragma once
// PosedMesh: the triangles of a mesh where they stand in the world, for rays. Both sides count.
//
// A skinned one is found by a box for each bone, around the vertices that it moves. In there, only those vertices are
// placed that a ray comes near, and once for each pose.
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
  // A few triangles, which mostly are neighbours.
  struct Group {
    Vec3 Low, High;  // a box around them in the world
    // Of a skinned mesh:
    Bounds Rest;                       // around them before bones move them
    std::vector<int> Vertices, Bones;  // that they have, and that move them
    bool IsPlaced = true;              // in this pose
  };

  void MeasureBones(const Mesh& mesh);
  void MeasureGroups();
  void PoseGroups(const SkinnedMeshRenderer& renderer);
  void PlaceVertices(Group& group, const Mesh& shape);

  int32_t _mesh;
  uint32_t _meshVersion;
  std::vector<Vec3> _vertices;                 // as in the mesh; a skinned one needs none
  std::vector<int> _corners;                   // three for each triangle
  std::vector<Vec2> _uvs;                      // of the vertices, or none
  std::vector<std::pair<int, Bounds>> _bones;  // around what each moves, in its own space

  std::vector<Vec3> _places;   // of the vertices, in the world
  std::vector<Mat4> _toWorld;  // what each bone does to them
  std::vector<Group> _groups;
  ShapeLimits _limits;
  uint64_t _state = 0;        // of the bones that count, when _limits were found
  uint64_t _placedState = 0;  // of the renderer, when _groups were
};
