#include "scene/object_tree.h"

#include "scene/moved_list.h"
#include "scene/object_life.h"
#include "scene/scene_data.h"

std::unique_ptr<SceneObject> ObjectTree::Make(std::string name) {
  return std::unique_ptr<SceneObject>(new SceneObject(std::move(name)));
}

SceneObject& ObjectTree::Plant(std::unique_ptr<SceneObject> root, const Placement& placement) {
  SceneObject& planted = *root;
  const Pose pose = planted.LocalPose();
  Join(std::move(root), placement.Parent.Get(), placement.Parent ? nullptr : &SceneData::Active());
  if (placement.Pose == Keep::World) planted.SetWorldPose(pose);
  if (placement.Position) planted.SetPosition(*placement.Position);
  if (placement.Rotation) planted.SetRotation(*placement.Rotation);
  ObjectLife::Update(planted);
  ObjectLife::TellChildrenChanged(planted._parent);
  return planted;
}

void ObjectTree::Plant(Scene scene, std::vector<std::unique_ptr<SceneObject>> roots) {
  SceneData* data = SceneData::Find(scene);
  if (!data) throw ArgumentError("scene", "It is not open");
  std::vector<SceneObject*> planted;
  for (auto& root : roots) {
    planted.push_back(root.get());
    Join(std::move(root), nullptr, data);
  }
  ObjectLife::Update(planted);
}

std::vector<std::unique_ptr<SceneObject>>* ObjectTree::Siblings(const SceneObject& object) {
  if (object._parent) return &object._parent->_children;
  return object._scene ? &object._scene->Roots : nullptr;
}

bool ObjectTree::IsInScene(const SceneObject& object) {
  const SceneObject* root = &object;
  while (root->_parent) root = root->_parent;
  return root->_scene;
}

void ObjectTree::Join(std::unique_ptr<SceneObject> object, SceneObject* parent, SceneData* scene) {
  SceneObject& joined = *object;
  joined._parent = parent;
  joined._scene = scene;
  Siblings(joined)->push_back(std::move(object));
  joined.Moved();
  MovedList::TellAbove(joined);
}

std::unique_ptr<SceneObject> ObjectTree::Take(SceneObject& object) {
  auto& siblings = *Siblings(object);
  size_t place = siblings.size() - 1;  // the youngest go most often
  while (siblings[place].get() != &object) --place;
  std::unique_ptr<SceneObject> taken = std::move(siblings[place]);
  siblings.erase(siblings.begin() + ptrdiff_t(place));
  return taken;
}
