#include "scene/template.h"

#include "scene/object_tree.h"

namespace {
void CopyInto(SceneObject& copy, const SceneObject& source) {
  copy.SetActive(source.IsActiveItself());
  copy.SetLayer(source.Layer());
  copy.SetHideFlags(source.HideFlags());
  copy.SetLocalPose(source.LocalPose());
  ObjectTree::ForEachComponent(source, [&](const Component& component) {
    copy.AddComponent(ComponentClass::Of(component)).SetEnabled(component.IsEnabled());
  });
  for (int i = 0; i < source.ChildCount(); ++i) {
    const SceneObject& child = source.Child(i);
    CopyInto(SceneObject::Create(child.Name(), copy), child);
  }
}
}  // namespace

const SceneObject& Template::Root() const {
  if (!_root) throw MissingObjectError("The template " + Name() + " is empty");
  return *_root;
}

void Template::SetRoot(std::unique_ptr<SceneObject> root) { _root = std::move(root); }

SceneObject& Copy(const SceneObject& source, const Placement& placement) {
  std::unique_ptr<SceneObject> copy = ObjectTree::Make(source.Name());
  CopyInto(*copy, source);
  if (placement.Pose == Keep::World) copy->SetLocalPose(source.WorldPose());
  return ObjectTree::Plant(std::move(copy), placement);
}
