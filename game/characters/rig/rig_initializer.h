#pragma once
// Lays the rig that is authored once for all dolls over the bones of one of them.
#include <string_view>

#include "game/visuals/meshes/skinned_mesh_utility.h"

class Animator;

namespace RigInitializer {
// Constraints refer to a stand-in skeleton, the rig's child `stubName`; from then on they refer to the doll's bones of
// the same names. Then the rig stands below the animator's object and works. To be called once for each rig.
void InitializeRig(SceneObject& rigRoot, Animator& animator, const BoneMap& bonesMap, std::string_view stubName);
void MapBones(SceneObject& rigRoot, const BoneMap& bonesMap, std::string_view stubName);
}  // namespace RigInitializer
