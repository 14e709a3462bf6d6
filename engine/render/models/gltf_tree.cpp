#include "render/gltf_reader.h"
#include "render/renderer.h"
#include "scene/object_tree.h"
#include "scene/scene_object.h"

static void AddRenderer(const GltfModel& model, const GltfNode& node, SceneObject& object,
                        const std::vector<SceneObject*>& objects, const std::vector<Handle<Material>>& materials) {
  const GltfMesh& mesh = model.Meshes[size_t(node.Mesh)];
  std::vector<Handle<Material>> own;
  for (int material : mesh.Materials)
    own.push_back(material >= 0 && size_t(material) < materials.size() ? materials[size_t(material)] : nullptr);
  if (node.Skin < 0) {
    MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMesh(mesh.Shape);
    renderer.SetMaterials(std::move(own));
    return;
  }
  const GltfSkin& skin = model.Skins[size_t(node.Skin)];
  SkinnedMeshRenderer& renderer = object.AddComponent<SkinnedMeshRenderer>();
  renderer.SetMesh(mesh.Shape);
  renderer.SetMaterials(std::move(own));
  for (int joint : skin.Joints) renderer.Bones.emplace_back(objects[size_t(joint)]);
  if (skin.Root >= 0) renderer.RootBone = objects[size_t(skin.Root)];
}

std::unique_ptr<SceneObject> BuildTree(const GltfModel& model, const std::vector<Handle<Material>>& materials,
                                       std::string name) {
  int roots = 0;
  for (const GltfNode& node : model.Nodes) roots += node.Parent < 0;
  std::unique_ptr<SceneObject> root;
  if (roots != 1) root = ObjectTree::Make(std::move(name));
  std::vector<SceneObject*> objects;
  for (const GltfNode& node : model.Nodes) {
    if (node.Parent < 0 && roots == 1) {
      root = ObjectTree::Make(node.Name);
      objects.push_back(root.get());
    } else {
      SceneObject& parent = node.Parent < 0 ? *root : *objects[size_t(node.Parent)];
      objects.push_back(&SceneObject::Create(node.Name, parent));
    }
    objects.back()->SetLocalPose(node.Local);
  }
  for (size_t i = 0; i < model.Nodes.size(); ++i)
    if (model.Nodes[i].Mesh >= 0) AddRenderer(model, model.Nodes[i], *objects[i], objects, materials);
  return root;
}
