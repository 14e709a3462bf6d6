#include "scene/copy.h"

#include "object/field_copy.h"
#include "scene/object_tree.h"

struct ObjectTree::Twins {
  FieldCopy Fields;
  std::vector<std::pair<const Component*, Component*>> Components;
};

// Everything is made before anything is filled, so that references can point at what comes later in the tree.
std::unique_ptr<SceneObject> ObjectTree::MakeTwin(const SceneObject& source, Twins& twins) {
  std::unique_ptr<SceneObject> twin = Make(source._name);
  twins.Fields.Pair(source, *twin);
  twin->_local = source._local;
  twin->_isActive = source._isActive;
  twin->_layer = source._layer;
  twin->_hideFlags = source._hideFlags;
  std::unique_ptr<Component>* place = &twin->_components;
  ForEachComponent(source, [&](const Component& component) {
    Component& made = *(*place = ComponentClass::Of(component).Make());
    made._object = twin.get();
    made._class = component._class;
    made._isEnabled = component._isEnabled;
    twins.Fields.Pair(component, made);
    twins.Components.emplace_back(&component, &made);
    place = &made._next;
  });
  twin->_children.reserve(source._children.size());
  for (const auto& child : source._children) {
    twin->_children.push_back(MakeTwin(*child, twins));
    twin->_children.back()->_parent = twin.get();
  }
  return twin;
}

SceneObject& Copy(const SceneObject& source, const Placement& placement) {
  ObjectTree::Twins twins;
  twins.Components.reserve(64);  // few trees have more
  std::unique_ptr<SceneObject> copy = ObjectTree::MakeTwin(source, twins);
  for (const auto& [from, to] : twins.Components)
    twins.Fields.Fields(ComponentClass::Of(*from).Type(), dynamic_cast<const void*>(from), dynamic_cast<void*>(to));
  twins.Fields.Finish();
  if (placement.Pose == Keep::World) copy->SetLocalPose(source.WorldPose());
  return ObjectTree::Plant(std::move(copy), placement);
}
