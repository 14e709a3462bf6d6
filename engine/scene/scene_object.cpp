#include "scene/scene_object.h"

#include <algorithm>

#include "object/guard.h"
#include "object/type.h"
#include "object/value.h"
#include "scene/component.h"
#include "scene/object_life.h"
#include "scene/object_tree.h"
#include "scene/scene_data.h"

TYPE(SceneObject, "Vantor.Engine.SceneObject") { type.Method("SetActive", &SceneObject::SetActive); }

SceneObject::SceneObject(std::string name) : _name(std::move(name)) {}
SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Create(std::string name, Ref<SceneObject> parent) {
  return ObjectTree::Plant(ObjectTree::Make(std::move(name)), {.Parent = parent});
}

void SceneObject::SetLayer(int layer) {
  if (layer < 0 || layer >= Layers::Count) throw RangeError("layer");
  if (layer == _layer) return;
  _layer = uint8_t(layer);
  MovedList::Note(*this);
}

void SceneObject::SetActive(bool active) {
  if (active == _isActive) return;
  _isActive = active;
  MovedList::Note(*this);
  ObjectLife::Update(*this);
}

// Tree

Scene SceneObject::GetScene() const {
  const SceneObject* root = this;
  while (root->_parent) root = root->_parent;
  return root->_scene ? root->_scene->Value() : Scene();
}

void SceneObject::SetParent(Ref<SceneObject> parent, Keep keep) {
  SceneObject* const to = parent.Get();
  SceneObject* const from = _parent;
  if (to == from || _isDying) return;
  if (to && to->IsBelow(*this)) throw ArgumentError("parent", "It lies below " + _name);
  SceneData* const scene = to ? nullptr : SceneData::Find(GetScene());
  if (!ObjectTree::Siblings(*this) || (!to && !scene)) throw InvalidOperationError(_name + " has no scene to stand in");

  const Pose world = WorldPose();
  std::unique_ptr<SceneObject> self = ObjectTree::Take(*this);
  ObjectTree::Join(std::move(self), to, scene);
  if (keep == Keep::World) SetWorldPose(world);
  ObjectLife::Update(*this);
  ObjectLife::TellParentChanged(*this);
  ObjectLife::TellChildrenChanged(from);
  ObjectLife::TellChildrenChanged(to);
}

bool SceneObject::IsBelow(const SceneObject& top) const {
  const SceneObject* object = this;
  while (object && object != &top) object = object->_parent;
  return object;
}

std::vector<Ref<SceneObject>> SceneObject::Children() const { return {_children.begin(), _children.end()}; }

SceneObject& SceneObject::Child(int index) const {
  if (index < 0 || index >= ChildCount()) throw RangeError("index");
  return *_children[size_t(index)];
}

int SceneObject::Index() const {
  const auto* siblings = ObjectTree::Siblings(*this);
  if (!siblings) return 0;
  return int(std::find_if(siblings->begin(), siblings->end(), [&](auto& one) { return one.get() == this; }) -
             siblings->begin());
}

void SceneObject::SetIndex(int index) {
  auto* siblings = ObjectTree::Siblings(*this);
  if (!siblings) return;
  const int from = Index(), to = std::clamp(index, 0, int(siblings->size()) - 1);
  if (from == to) return;
  const auto first = siblings->begin();
  if (from < to) {
    std::rotate(first + from, first + from + 1, first + to + 1);
  } else {
    std::rotate(first + to, first + from, first + from + 1);
  }
  ObjectLife::TellChildrenChanged(_parent);
}

// Names may be any text, also with a slash in it, and several children may bear the same.
Ref<SceneObject> SceneObject::Find(std::string_view path) const {
  for (const auto& child : _children) {
    if (!path.starts_with(child->_name)) continue;
    if (path.size() == child->_name.size()) return child;
    if (path[child->_name.size()] != '/') continue;
    if (auto found = child->Find(path.substr(child->_name.size() + 1))) return found;
  }
  return {};
}

// Pose

void SceneObject::SetUnsoundPose(const Pose& pose) {
  if (!IsFinite(pose.Position) || !IsFinite(pose.Rotation) || !IsFinite(pose.Scale))
    return Log::Error("A pose that is not finite is refused", this);
  const float length = glm::length(pose.Rotation);
  _local = {pose.Position, length > 0 ? pose.Rotation / length : Quat(), pose.Scale};
  Moved();
}

void SceneObject::SetLocalPosition(Vec3 position) { SetLocalPose({position, _local.Rotation, _local.Scale}); }
void SceneObject::SetLocalRotation(Quat rotation) { SetLocalPose({_local.Position, rotation, _local.Scale}); }
void SceneObject::SetLocalScale(Vec3 scale) { SetLocalPose({_local.Position, _local.Rotation, scale}); }

void SceneObject::SetWorldPose(const Pose& pose) {
  if (!_parent) return SetLocalPose(pose);
  const Pose& parent = _parent->WorldPose();
  const Quat back = glm::conjugate(parent.Rotation);
  SetLocalPose({DivideOr(back * (pose.Position - parent.Position), parent.Scale, _local.Position), back * pose.Rotation,
                DivideOr(pose.Scale, parent.Scale, _local.Scale)});
}

void SceneObject::SetPosition(Vec3 position) {
  if (!_parent) return SetLocalPosition(position);
  const Pose& parent = _parent->WorldPose();
  SetLocalPosition(
      DivideOr(glm::conjugate(parent.Rotation) * (position - parent.Position), parent.Scale, _local.Position));
}

void SceneObject::SetRotation(Quat rotation) {
  if (rotation == Quat(0, 0, 0, 0)) rotation = Quat();
  SetLocalRotation(_parent ? glm::conjugate(_parent->Rotation()) * rotation : rotation);
}

void SceneObject::SetScale(Vec3 scale) {
  SetLocalScale(_parent ? DivideOr(scale, _parent->Scale(), _local.Scale) : scale);
}

void SceneObject::Recompute() const {
  if (_parent) {
    _parent->Refresh();
    if (_isMoved || _parentVersion != _parent->_version) {
      _world = _parent->_world * _local;
      _parentVersion = _parent->_version;
      ++_version;
    }
  } else if (_isMoved) {
    _world = _local;
    ++_version;
  }
  _isMoved = false;
  _checkedAt = s_poseChanges;
}

// Components

Component& SceneObject::AddComponent(const ComponentClass& type) {
  std::unique_ptr<Component> made = type.Make();
  Component& component = *made;
  component._object = this;
  component._class = uint16_t(type.Index());
  std::unique_ptr<Component>* place = &_components;
  while (*place) place = &(*place)->_next;
  *place = std::move(made);
  ObjectLife::Settle(component);
  return component;
}

Component* SceneObject::FindHere(ComponentTest& test) const {
  for (Component* component = _components.get(); component; component = component->_next.get())
    if (test.As(*component)) return component;
  return nullptr;
}

Component* SceneObject::FindBelow(ComponentTest& test, Inactive inactive) const {
  if (Component* found = FindHere(test)) return found;
  for (const auto& child : _children)
    if (child->_isActive || inactive == Inactive::Include)
      if (Component* found = child->FindBelow(test, inactive)) return found;
  return nullptr;
}

Component* SceneObject::FindAbove(ComponentTest& test) const {
  for (const SceneObject* object = this; object; object = object->_parent)
    if (Component* found = object->FindHere(test)) return found;
  return nullptr;
}

void SceneObject::AllHere(ComponentTest& test, std::vector<Component*>& found) const {
  for (Component* component = _components.get(); component; component = component->_next.get())
    if (test.As(*component)) found.push_back(component);
}

void SceneObject::AllBelow(ComponentTest& test, Inactive inactive, std::vector<Component*>& found) const {
  AllHere(test, found);
  for (const auto& child : _children)
    if (child->_isActive || inactive == Inactive::Include) child->AllBelow(test, inactive, found);
}

bool SceneObject::Call(std::string_view operation) { return Call(operation, Value()); }

bool SceneObject::Call(std::string_view operation, const Value& argument) {
  bool isKnown = false;
  std::vector<Component*> all;
  AllHere(ComponentTest::For<Component>(), all);
  for (Component* component : all)
    Guarded(component, [&] { isKnown |= !component->IsRetired() && CallMethod(*component, operation, argument); });
  return isKnown;
}
