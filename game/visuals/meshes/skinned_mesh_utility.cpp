/*
 * Fits skinned pieces to another skeleton and merges several into one renderer. RemapBones swaps
 * bones by name. Combine first strips each piece of bones that carry no weight, then sorts its
 * sub-meshes into groups by material, and finally joins the groups into one mesh. The bone list
 * must keep the order in which parts and their bind poses are joined, or vertices would follow the
 * wrong bones.
 */
#include "game/visuals/meshes/skinned_mesh_utility.h"

#include "object/error.h"
#include "object/log.h"
#include "render/renderer.h"
#include "scene/scene_object.h"

namespace {
// The renderer's mesh with only those bones that move it, since one mesh can have no more than 256 of them.
Handle<Mesh> WithoutIdleBones(const SkinnedMeshRenderer& renderer, std::vector<Ref<SceneObject>>& bones) {
  // A copy, since the weights are rewritten and the piece keeps its own mesh.
  const Handle<Mesh> mesh = renderer.GetMesh()->Copy();
  std::vector<BoneWeights> weights = mesh->Weights();
  std::vector<Mat4> bindPoses;
  // From the old number of a bone to its new one, given out in order of first use: if bone 5 comes
  // first and then 2, they become 0 and 1.
  std::map<uint8_t, uint8_t> places;
  for (BoneWeights& vertex : weights)
    for (size_t i = 0; i < vertex.Bones.size(); ++i) {
      // Slots without weight are left at 0, as their old number may lie beyond the shortened list.
      const uint8_t bone = std::exchange(vertex.Bones[i], uint8_t(0));
      if (vertex.Weights[i] <= 0) continue;
      const auto [place, isNew] = places.emplace(bone, uint8_t(bindPoses.size()));
      vertex.Bones[i] = place->second;
      if (!isNew) continue;
      // Bind poses and bones grow together, so a bone that the renderer lacks gets a null entry
      // instead of being skipped.
      bindPoses.push_back(mesh->BindPoses().at(bone));
      bones.push_back(bone < renderer.Bones.size() ? renderer.Bones[bone] : nullptr);
    }
  mesh->SetSkin(std::move(weights), std::move(bindPoses));
  return mesh;
}
}  // namespace

void SkinnedMeshRendererUtility::RemapBones(SkinnedMeshRenderer& renderer, const BoneMap& bones) {
  for (Ref<SceneObject>& bone : renderer.Bones) {
    if (!bone) continue;
    if (const auto found = bones.find(bone->Name()); found != bones.end()) {
      bone = found->second;
    } else {
      Log::Warning("Cannot find bone " + bone->Name() + " to remap " + renderer.OwnObject().Name(), bone);
    }
  }
  if (!renderer.RootBone) return;
  // A root bone that the map lacks stays without a warning.
  if (const auto root = bones.find(renderer.RootBone->Name()); root != bones.end()) renderer.RootBone = root->second;
}

void SkinnedMeshRendererUtility::Combine(SkinnedMeshRenderer& root,
                                         const std::vector<Ref<SkinnedMeshRenderer>>& renderers) {
  struct Group {  // of one material
    Handle<Material> Look;
    std::vector<MeshPart> Parts;
    std::vector<Ref<SceneObject>> Bones;
  };
  std::vector<Group> groups;
  for (const Ref<SkinnedMeshRenderer>& renderer : renderers) {
    if (!renderer || !renderer->IsEnabled() || !renderer->GetMesh()) continue;
    const std::vector<Handle<Material>>& materials = renderer->Materials();
    std::vector<Ref<SceneObject>> bones;
    const Handle<Mesh> mesh = WithoutIdleBones(*renderer, bones);
    for (int i = 0; i < mesh->SubMeshCount(); ++i) {
      // A piece with fewer materials than sub-meshes uses its last one for the rest; one without
      // any goes into the group of the empty material.
      const Handle<Material> look =
          materials.empty() ? Handle<Material>() : materials[std::min(size_t(i), materials.size() - 1)];
      auto group = std::ranges::find(groups, look, &Group::Look);
      if (group == groups.end()) group = groups.insert(groups.end(), Group{look, {}, {}});
      group->Parts.push_back({mesh, i});
      // Added for each part, even when the same mesh already gave its bones to this group, since
      // every part brings its own set of bind poses.
      group->Bones.insert(group->Bones.end(), bones.begin(), bones.end());
    }
  }

  std::vector<MeshPart> merged;
  std::vector<Handle<Material>> materials;
  // Cleared only after the groups are gathered, so root may itself be one of the renderers.
  root.Bones.clear();
  for (const Group& group : groups) {
    // Two steps: false melts the parts of one material into a single sub-mesh, and true below
    // keeps the groups apart, in the same order as the materials.
    merged.push_back({Mesh::Combine(group.Parts, false)});
    materials.push_back(group.Look);
    root.Bones.insert(root.Bones.end(), group.Bones.begin(), group.Bones.end());
  }
  const Handle<Mesh> all = Mesh::Combine(merged, true);
  all->MeasureBounds();
  root.LocalBounds = all->LocalBounds();
  root.SetMaterials(std::move(materials));
  root.SetMesh(all);
  all->Upload(true);
}
