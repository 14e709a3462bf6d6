#include "game/visuals/meshes/skinned_mesh_utility.h"

#include "object/error.h"
#include "object/log.h"
#include "render/renderer.h"
#include "scene/scene_object.h"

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
    for (int i = 0; i < renderer->GetMesh()->SubMeshCount(); ++i) {
      const Handle<Material> look =
          materials.empty() ? Handle<Material>() : materials[std::min(size_t(i), materials.size() - 1)];
      auto group = std::ranges::find(groups, look, &Group::Look);
      if (group == groups.end()) group = groups.insert(groups.end(), Group{look, {}, {}});
      group->Parts.push_back({renderer->GetMesh(), i});
      group->Bones.insert(group->Bones.end(), renderer->Bones.begin(), renderer->Bones.end());
    }
  }

  std::vector<MeshPart> merged;
  std::vector<Handle<Material>> materials;
  root.Bones.clear();
  for (const Group& group : groups) {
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
