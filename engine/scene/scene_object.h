#pragma once
// SceneObject: a named node of a room, with its place in space, a layer, a switch, children and components.
//
//   SceneObject& lamp = SceneObject::Create("Lamp", table);
//   lamp.SetLocalPosition({0, 0.7f, 0});
//   lamp.AddComponent<Light>().Intensity = 2;           // wakes inside the call
//   if (Ref<SceneObject> bulb = lamp.Find("Shade/Bulb")) bulb->SetActive(false);
//
// Scenes own their root objects, objects their children and components. Everybody else keeps a Ref.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "object/maths.h"
#include "object/object.h"
#include "scene/component_class.h"
#include "scene/layers.h"
#include "scene/moved_list.h"
#include "scene/pose.h"
#include "scene/recycled.h"

class Scene;
class Value;
struct SceneData;

enum class Keep { World, Local };       // which pose stays the same under a new parent
enum class Inactive { Skip, Include };  // for look-ups: branches that are switched off

class SceneObject final : public Object, public Recycled {
 public:
  // Joins its parent's scene, or the active one.
  static SceneObject& Create(std::string name, Ref<SceneObject> parent = {});
  ~SceneObject() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  int Layer() const { return _layer; }  // 0 to 31; its children have their own
  void SetLayer(int layer);
  int32_t HideFlags() const { return _hideFlags; }  // only kept
  void SetHideFlags(int32_t flags) { _hideFlags = flags; }
  Scene GetScene() const;

  // Switching on wakes everything below inside the call, parents first.
  void SetActive(bool active);
  bool IsActiveItself() const { return _isActive; }
  bool IsActive() const { return _isActiveInTree; }  // with all its ancestors, in a scene

  // Tree. Without a parent it stays in the scene that it was in.
  Ref<SceneObject> Parent() const { return _parent; }
  void SetParent(Ref<SceneObject> parent, Keep keep);
  bool IsBelow(const SceneObject& top) const;  // true for `top` itself
  std::vector<Ref<SceneObject>> Children() const;
  int ChildCount() const { return int(_children.size()); }
  SceneObject& Child(int index) const;
  int Index() const;  // among its parent's children, or the scene's roots
  void SetIndex(int index);
  Ref<SceneObject> Find(std::string_view path) const;  // "Shade/Bulb", below this one; the first that fits

  // Pose. In the world unless it says Local; angles in degrees. All children follow inside the call.
  Vec3 Position() const { return WorldPose().Position; }
  Quat Rotation() const { return WorldPose().Rotation; }
  Vec3 Angles() const { return ToAngles(Rotation()); }
  Vec3 Scale() const { return WorldPose().Scale; }
  Mat4 ToWorld() const { return WorldPose().ToMatrix(); }
  Vec3 LocalPosition() const { return _local.Position; }
  Quat LocalRotation() const { return _local.Rotation; }
  Vec3 LocalAngles() const { return ToAngles(_local.Rotation); }
  Vec3 LocalScale() const { return _local.Scale; }
  const Pose& LocalPose() const { return _local; }
  const Pose& WorldPose() const {
    Refresh();
    return _world;
  }
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetAngles(Vec3 degrees) { SetRotation(FromAngles(degrees)); }
  void SetScale(Vec3 scale);  // where the parent's is 0, it stays as it is
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalAngles(Vec3 degrees) { SetLocalRotation(FromAngles(degrees)); }
  void SetLocalScale(Vec3 scale);
  void SetLocalPose(const Pose& pose) {
    if (pose == _local) return;
    if (!pose.IsSound()) return SetUnsoundPose(pose);
    _local = pose;
    Moved();
  }
  void SetWorldPose(const Pose& pose);
  uint32_t PoseVersion() const {  // another one after every move of this object or an ancestor
    Refresh();
    return _version;
  }

  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(ComponentClass::Of<T>()));
  }
  Component& AddComponent(const ComponentClass& type);

  // By class or interface; for several, in authored order.
  template <class T>
  Ref<T> GetComponent() const {
    return Cast<T>(FindHere(ComponentTest::For<T>()));
  }
  template <class T>
  std::vector<Ref<T>> GetComponents() const {
    std::vector<Component*> found;
    AllHere(ComponentTest::For<T>(), found);
    return CastAll<T>(found);
  }
  // This one, then everything below, depth first. Whether this one is active itself does not matter.
  template <class T>
  Ref<T> GetBelow(Inactive inactive = Inactive::Skip) const {
    return Cast<T>(FindBelow(ComponentTest::For<T>(), inactive));
  }
  template <class T>
  std::vector<Ref<T>> GetAllBelow(Inactive inactive = Inactive::Skip) const {
    std::vector<Component*> found;
    AllBelow(ComponentTest::For<T>(), inactive, found);
    return CastAll<T>(found);
  }
  // This one, then its ancestors, active or not.
  template <class T>
  Ref<T> GetAbove() const {
    return Cast<T>(FindAbove(ComponentTest::For<T>()));
  }

  // Calls a described method on each component that has it; false if none has.
  bool Call(std::string_view operation, const Value& argument);
  bool Call(std::string_view operation);

 private:
  friend struct ObjectLife;
  friend struct ObjectTree;
  friend class MovedList;
  explicit SceneObject(std::string name);

  template <class T>
  static Ref<T> Cast(Component* found) {
    if (!found) return {};
    return Ref<T>(static_cast<T*>(ComponentTest::For<T>().As(*found)), ComponentTest::AsObject(*found));
  }
  template <class T>
  static std::vector<Ref<T>> CastAll(const std::vector<Component*>& found) {
    std::vector<Ref<T>> all;
    all.reserve(found.size());
    for (Component* component : found) all.push_back(Cast<T>(component));
    return all;
  }
  Component* FindHere(ComponentTest& test) const;
  Component* FindBelow(ComponentTest& test, Inactive inactive) const;
  Component* FindAbove(ComponentTest& test) const;
  void AllHere(ComponentTest& test, std::vector<Component*>& found) const;
  void AllBelow(ComponentTest& test, Inactive inactive, std::vector<Component*>& found) const;

  void Refresh() const {
    if (_checkedAt != s_poseChanges) Recompute();
  }
  void Recompute() const;
  void SetUnsoundPose(const Pose& pose);
  void Moved() {
    _isMoved = true;
    ++s_poseChanges;
    if (_watchersBelow & ~_listed) MovedList::Note(*this);
  }

  // What a frame touches stands together. The world pose is worked out when it is asked for. s_poseChanges counts all
  // moves anywhere: while it stands still, what was checked stays true.
  static inline constinit uint32_t s_poseChanges = 1;
  SceneObject* _parent = nullptr;
  Pose _local;
  mutable Pose _world;
  mutable uint32_t _version = 0, _parentVersion = 0, _checkedAt = 0;
  mutable bool _isMoved = true;
  uint8_t _watchers = 0, _watchersBelow = 0, _listed = 0, _visited = 0;  // a bit for each MovedList

  bool _isActive = true, _isActiveInTree = false, _isDying = false;
  uint8_t _layer = 0;
  int32_t _hideFlags = 0;
  std::string _name;
  SceneData* _scene = nullptr;  // of a root only; a tree without one never wakes
  std::vector<std::unique_ptr<SceneObject>> _children;
  std::unique_ptr<Component> _components;  // the first; each holds the next
};
