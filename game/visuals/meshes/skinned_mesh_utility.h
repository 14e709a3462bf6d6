#pragma once
// Skinned meshes that were made apart and are worn together: a shirt follows the bones of the body that has it on.
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "object/object.h"

class SceneObject;
class SkinnedMeshRenderer;

using BoneMap = std::map<std::string, Ref<SceneObject>, std::less<>>;  // by name

namespace SkinnedMeshRendererUtility {
// Each bone gives way to the one of that name. One that the map lacks stays, with a warning.
void RemapBones(SkinnedMeshRenderer& renderer, const BoneMap& bones);

// All of them become one mesh on `root`, with one part for each material. Missing and switched off ones are left out.
void Combine(SkinnedMeshRenderer& root, const std::vector<Ref<SkinnedMeshRenderer>>& renderers);
}  // namespace SkinnedMeshRendererUtility
