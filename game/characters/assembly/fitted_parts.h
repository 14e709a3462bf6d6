#pragma once
// What the models of dolls and clothes carry to fit together, on their roots.
#include <string>
#include <vector>

#include "game/visuals/meshes/mesh_data.h"
#include "game/visuals/meshes/skinned_mesh_utility.h"
#include "object/described.h"
#include "scene/component.h"

// Bones of a piece's own that belong below one of the body: a bow's below the neck.
class BoneReparent : public Component {
 public:
  struct BoneData {
    std::string ParentName;
    Ref<SceneObject> Bone;
  };
  std::vector<BoneData> BoneDatas;

  void Reparent(const BoneMap& bones);
};

// What a hat or a cape swallows: horns, tufts and tails that would barely stick out of it, triangles of one of the
// doll's meshes.
class HeadCover : public Component {
 public:
  std::string Covered = "Head";
  Handle<PolygonIndexListAsset> Hidden;
};

// Objects that stand where a bone of the body is, in every frame, and stay in the tree of their piece.
class TransformSync : public Component {
  DESCRIBED;

 public:
  struct TransformData {
    std::string SourceName;  // the bone, when the piece itself does not have it
    Ref<SceneObject> SourceTransform, DrivenTransform;
  };

  void Initialize(const BoneMap& bones);

 private:
  void OnLateUpdate() override;
  std::vector<TransformData> _transforms;
};
